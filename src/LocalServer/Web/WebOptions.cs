namespace Oxnyl.Server;

/// <summary>What the version service tells, and the updates that it has to give.</summary>
public sealed record WebOptions
{
    /// <summary>The version of the clients that are served. Patches found in <see cref="UpdateFolder"/> count on from it.</summary>
    public string Version { get; init; } = "1.0.0";

    /// <summary>The clients' key for the version record: 16, 24 or 32 characters.</summary>
    public string Key { get; init; } = "";

    /// <summary>Holds "zipfiles.txt" with the archives that it lists. Without it nothing is to be updated.</summary>
    public string UpdateFolder { get; init; } = "";

    /// <summary>Where a client that is too old for patches finds the new package: an address to show, or one that ends in ".apk".</summary>
    public string PackageAddress { get; init; } = "";

    /// <summary>How long a client may stand still in the middle of a request or its answer.</summary>
    public TimeSpan Patience { get; init; } = TimeSpan.FromSeconds(30);
}
