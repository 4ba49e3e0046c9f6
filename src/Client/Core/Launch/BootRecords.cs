using System.Text.Json;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>What came with the program: its version, the key of its scripts, and where it asks for news.</summary>
public sealed class ZqGameHeadCode
{
    public int Channel { get; set; }

    /// <summary>"major.minor.patch"</summary>
    public string Version { get; set; } = "";

    /// <summary>16, 24 or 32 bytes in UTF-8: the key of the version record and of the scripts.</summary>
    public string HeadCodePassword { get; set; } = "";

    public string HeadCodeWebUrl { get; set; } = "";

    /// <summary>Asked when the first address fails; may be empty.</summary>
    public string HeadCodeBakWebUrl { get; set; } = "";

    /// <summary>The preference that holds the installed version.</summary>
    public string GameVersionKey { get; set; } = "";

    public string PackageName { get; set; } = "";

    public int GamePlatform { get; set; }

    /// <summary>Asked for new packages when the version record names no other service; ends in "/".</summary>
    public string PackageUrl { get; set; } = "";
}

/// <summary>What the shop that gave out the package adds to it.</summary>
public sealed class NetGameHeadCode
{
    public int Channel { get; set; }

    [ForOthers]
    public string DownloadUrl { get; set; } = "";

    /// <summary>Asked for the version record in place of <see cref="ZqGameHeadCode.HeadCodeWebUrl"/> when it is not empty.</summary>
    public string HeadCodePreWebUrl { get; set; } = "";
}

/// <summary>The newest version, as the version service tells it. A text that it gives as null counts as empty.</summary>
public sealed class ZqGameCodeConfig
{
    public string Version { get; set => field = value ?? ""; } = "";

    /// <summary>Patches lead from the last versions to this one.</summary>
    public bool Hotfix { get; set; }

    /// <summary>Where the list of patches and the archives lie, without a "/" at its end.</summary>
    public string PatchAndroidWebUrl { get; set => field = value ?? ""; } = "";

    /// <summary>The service for new packages, with a "/" at its end.</summary>
    public string ForceHotfixUrl { get; set => field = value ?? ""; } = "";

    /// <summary>The version that the archive of all resources brings.</summary>
    public string mainResVer { get; set => field = value ?? ""; } = "";
}

public static class BootRecords
{
    static ZqGameHeadCode? _headCode;

    /// <summary>Whoever starts the game may put another record in place of the one that came with the program.</summary>
    public static ZqGameHeadCode HeadCode
    {
        get => _headCode ??= Read<ZqGameHeadCode>(World.Current.Application, "HeadCode.json");
        set => _headCode = value;
    }

    /// <summary>A record from the program's data; an empty one when it cannot be read, which the log tells.</summary>
    public static T Read<T>(Application application, string name)
        where T : new()
    {
        try
        {
            // A stream may begin with a byte order mark, bytes may not.
            using var file = File.OpenRead(Path.Combine(application.DataFolder, name));
            return JsonSerializer.Deserialize<T>(file) ?? new T();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or JsonException)
        {
            Log.Error($"{name}: {e.Message}");
            return new T();
        }
    }
}
