namespace Oxnyl.Client;

/// <summary>Keeps the flying effects of skills for their next use.</summary>
public sealed class NylMagicPool;
