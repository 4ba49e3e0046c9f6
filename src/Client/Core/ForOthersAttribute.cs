namespace Oxnyl.Client;

/// <summary>Scripts and what lies around the game may count on this, though nothing here uses it. A test tells when that changes.</summary>
[AttributeUsage(AttributeTargets.Method | AttributeTargets.Property)]
public sealed class ForOthersAttribute : Attribute;
