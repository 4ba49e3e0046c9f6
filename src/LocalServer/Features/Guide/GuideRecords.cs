namespace Oxnyl.Server;

/// <summary>How far a role has been led.</summary>
public sealed class GuideRecords
{
    public SortedSet<int> Guides { get; } = [];

    /// <summary>The functions that have opened.</summary>
    public SortedSet<int> Parts { get; } = [];

    /// <summary>0 for none.</summary>
    public int QuickUseItem { get; set; }
}
