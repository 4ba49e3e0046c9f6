namespace Oxnyl.Client;

/// <summary>Opens, stacks, covers and closes the views that the interface table lists.</summary>
public sealed class NylUiMgr : NylSingleton<NylUiMgr>;
