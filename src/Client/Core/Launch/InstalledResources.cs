using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// What updates have put into the player's folder. A seal beside it names the program that it belongs to and what its files add up to; whatever
/// the seal does not vouch for is dropped. Copies of the program take turns at it: all but <see cref="TryTakeTurn"/> is for whoever has the turn.
/// </summary>
public sealed class InstalledResources(Application application, ZqGameHeadCode program)
{
    const string FirstStart = "IsFirstStartGame";

    readonly string _program = Identify(application, program);

    /// <summary>The seal as this copy has last checked or written it.</summary>
    volatile string? _known;

    public static InstalledResources Current { get; set; } = null!;

    public string Folder { get; } = Path.Combine(application.UserFolder, "Res");

    /// <summary>The program's own version, until patches have raised it.</summary>
    public string Version => application.Preferences.GetString(program.GameVersionKey) is { Length: > 0 } stored ? stored : program.Version;

    /// <summary>No start has been through its update yet.</summary>
    public bool IsFirstStart => application.Preferences.GetInt(FirstStart) == 0;

    string SealPath => Folder + ".seal";

    /// <summary>Null while another copy has the turn. It ends when it is disposed, and with the process.</summary>
    public IDisposable? TryTakeTurn() => FileLock.TryTake(Folder + ".lock");

    /// <summary>Has sound resources of this program stand in for its own bundles, and drops any others.</summary>
    /// <exception cref="IOException">They cannot be deleted.</exception>
    public void Use(BundleStore bundles)
    {
        application.Preferences.Reload();
        string seal = File.Exists(SealPath) ? File.ReadAllText(SealPath) : "";
        if (seal == _known)
            return;
        // What is open may be out of date, and some systems delete no open file.
        bundles.CloseAll(destroyAssets: false);
        if (seal == Describe())
            _known = seal;
        else
            Drop();
        if (!bundles.Folders.Contains(Folder))
            bundles.Folders.Insert(0, Folder);
    }

    public void KeepVersion(string version)
    {
        application.Preferences.Set(program.GameVersionKey, version);
        application.Preferences.Set(FirstStart, 1);
    }

    /// <summary>Vouches for the files as they are now. Any thread may call it.</summary>
    public void Seal()
    {
        _known = Describe();
        try
        {
            Directory.CreateDirectory(application.UserFolder);
            File.WriteAllText(SealPath, _known);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The updates will be fetched again at the next start: {e.Message}");
        }
    }

    /// <summary>Back to what came with the program. Half-loaded archives go too: another program's have the same names.</summary>
    /// <exception cref="IOException">The files cannot be deleted.</exception>
    public void Drop()
    {
        try
        {
            if (Directory.Exists(Folder))
                Directory.Delete(Folder, recursive: true);
            if (Directory.Exists(application.UserFolder))
            {
                foreach (string pattern in (string[])["*.7z", PatchList.FileName])
                    Array.ForEach(Directory.GetFiles(application.UserFolder, pattern), File.Delete);
            }
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            throw new IOException($"The old updates in {Folder} cannot be deleted. Please close other copies of the game. {e.Message}", e);
        }
        foreach (string key in (string[])[FirstStart, program.GameVersionKey])
        {
            if (application.Preferences.Has(key))
                application.Preferences.Delete(key);
        }
        Seal();
    }

    /// <summary>Patches are differences to one build's data, with scripts under its key: the version alone does not tell it from another.</summary>
    static string Identify(Application application, ZqGameHeadCode program)
    {
        var bundles = FilesIn(Path.Combine(application.DataFolder, "Res")).Select(path =>
        {
            try
            {
                using var file = File.OpenRead(path);
                return string.Join(',', BundleFile.ReadTable(file).Select(entry => entry.Checksum));
            }
            catch (Exception e) when (e is IOException or InvalidDataException or UnauthorizedAccessException)
            {
                // Whoever loads the bundle tells of it.
                return "";
            }
        });
        return $"{program.Version} {Sum(bundles.Prepend(program.HeadCodePassword))}";
    }

    static IEnumerable<string> FilesIn(string folder) => Directory.Exists(folder)
        ? Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories)
            .Where(path => !Path.GetRelativePath(folder, path).StartsWith('.')).Order(StringComparer.Ordinal)
        : [];

    static string Sum(IEnumerable<string> lines) => ZqTools.SHA5Value(string.Join('\n', lines));

    string Describe() => $"{_program} {Sum(FilesIn(Folder).Select(path => $"{Path.GetRelativePath(Folder, path)}|{ZqTools.Md5File(path)}"))}";
}
