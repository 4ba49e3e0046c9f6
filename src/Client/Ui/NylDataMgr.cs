namespace Oxnyl.Client;

/// <summary>The bridge to the data that the scripts keep.</summary>
public sealed class NylDataMgr : NylSingleton<NylDataMgr>;
