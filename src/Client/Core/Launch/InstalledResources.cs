using System.Collections;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// What updates have brought, in a folder of their own below the player's. Each of them makes a new set there, of all bundles that stand in for the
/// program's, and no set is ever changed: a running copy keeps the one with which it began. A seal names the newest set, the program that it belongs
/// to, and what its files add up to; what it does not vouch for is dropped. Copies of the program take turns at changing anything.
/// </summary>
public sealed class InstalledResources(Application application, ZqGameHeadCode program) : IDisposable
{
    const string FirstStart = "IsFirstStartGame", NoSet = "none";

    /// <summary>Of the file beside a set that is open for as long as somebody needs the set.</summary>
    const string HoldEnding = ".hold";

    readonly string _own = Path.Combine(application.DataFolder, "Res"), _program = Identify(application, program);

    /// <summary>The seal as this copy has last checked or written it.</summary>
    string? _seal;

    /// <summary>The set that this copy reads, which is not removed meanwhile.</summary>
    string? _used;
    IDisposable? _hold;

    public static InstalledResources Current { get; set; } = null!;

    /// <summary>Whatever belongs to updates lies here.</summary>
    public string Folder { get; } = Path.Combine(application.UserFolder, "Updates");

    /// <summary>The program's own version, until patches have raised it.</summary>
    public string Version => application.Preferences.GetString(program.GameVersionKey) is { Length: > 0 } stored ? stored : program.Version;

    /// <summary>No start has been through its update yet.</summary>
    public bool IsFirstStart => application.Preferences.GetInt(FirstStart) == 0;

    /// <summary>This copy reads the newest set.</summary>
    public bool IsNewest => _used == Newest;

    string SealPath => Path.Combine(Folder, "seal");

    string Newest => Path.Combine(Folder, _seal!.Split(' ')[0]);

    public void Dispose() => _hold?.Dispose();

    /// <summary>Null while another copy has the turn. It ends when it is disposed, and with the process.</summary>
    public IDisposable? TryTakeTurn()
    {
        var turn = FileLock.TryTake(Path.Combine(Folder, "turn"));
        if (turn != null)
            Check();
        return turn;
    }

    /// <summary>A routine that takes some steps in a turn of their own.</summary>
    /// <param name="waiting">Called each frame until the turn comes.</param>
    public IEnumerator InTurn(IEnumerator steps, Action? waiting = null)
    {
        IDisposable? turn;
        while ((turn = TryTakeTurn()) == null)
        {
            waiting?.Invoke();
            yield return null;
        }
        using (turn)
            yield return steps;
    }

    /// <summary>Whether updates have brought a bundle that this copy reads.</summary>
    public bool Has(string bundle) => _used != null && File.Exists(Path.Combine(_used, bundle));

    /// <summary>Has the newest set stand in for the program's own bundles, and removes those that nobody reads. Takes a turn.</summary>
    /// <param name="bundles">Where the game finds its bundles.</param>
    /// <param name="closes">Closes what is open, which may be out of date.</param>
    public void Use(BundleStore bundles, bool closes = true)
    {
        if (IsNewest)
            return;
        if (closes)
            bundles.CloseAll(destroyAssets: false);
        bundles.Folders.Clear();
        bundles.Folders.AddRange([Newest, _own]);
        _hold?.Dispose();
        (_used, _hold) = (Newest, Hold(Newest));
        RemoveUnused();
    }

    /// <summary>Makes room for the next set. Takes a turn.</summary>
    /// <exception cref="IOException">The folder cannot be written, as with an <see cref="UnauthorizedAccessException"/>.</exception>
    public string MakeSet()
    {
        int number = 1;
        while (Directory.Exists(Path.Combine(Folder, $"{number}")))
            number++;
        string set = Path.Combine(Folder, $"{number}");
        Directory.CreateDirectory(Folder);
        File.WriteAllBytes(set + HoldEnding, []);
        return Directory.CreateDirectory(set).FullName;
    }

    /// <summary>Keeps a set from being removed. Any thread may call it.</summary>
    public static IDisposable? Hold(string set) => FileLock.TryTake(set + HoldEnding, isShared: true);

    /// <summary>Begins a set as a copy of the newest one. Any thread may call it while the turn lasts.</summary>
    /// <returns>False when there is no room for it.</returns>
    public bool Fill(string set)
    {
        try
        {
            foreach (string file in FilesIn(Newest))
                File.Copy(file, Path.Combine(set, Path.GetFileName(file)));
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error(e.Message);
            return false;
        }
    }

    /// <summary>Makes this set the newest, unless the game could not start with it, nor be mended by the next one. Takes a turn.</summary>
    public bool Adopt(string set)
    {
        if (!ResourceCheck.Passes(set, _own))
            return false;
        Seal(Path.GetFileName(set));
        return true;
    }

    public void KeepVersion(string version)
    {
        application.Preferences.Set(program.GameVersionKey, version);
        application.Preferences.Set(FirstStart, 1);
    }

    /// <summary>Back to what came with the program. Takes a turn.</summary>
    public void Drop()
    {
        foreach (string key in (string[])[FirstStart, program.GameVersionKey])
        {
            if (application.Preferences.Has(key))
                application.Preferences.Delete(key);
        }
        Seal(NoSet);
    }

    /// <summary>Learns what other copies have done, and drops a set that is damaged or belongs to another program.</summary>
    void Check()
    {
        application.Preferences.Reload();
        try
        {
            string seal = File.ReadAllText(SealPath);
            if (seal != _seal && seal != Describe(seal.Split(' ')[0]))
                Drop();
            else
                _seal = seal;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // There is none yet, or nobody knows what it has sealed.
            Drop();
        }
    }

    void Seal(string set)
    {
        _seal = Describe(set);
        try
        {
            Directory.CreateDirectory(Folder);
            File.WriteAllText(SealPath + ".new", _seal);
            File.Move(SealPath + ".new", SealPath, overwrite: true);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The updates will be fetched again at the next start: {e.Message}");
        }
    }

    void RemoveUnused()
    {
        foreach (string hold in Directory.Exists(Folder) ? Directory.GetFiles(Folder, "*" + HoldEnding) : [])
        {
            string set = hold[..^HoldEnding.Length];
            try
            {
                using (var alone = FileLock.TryTake(hold))
                {
                    if (set == Newest || alone == null)
                        continue;
                    if (Directory.Exists(set))
                        Directory.Delete(set, recursive: true);
                }
                File.Delete(hold);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                Log.Warning($"The old updates in {set} stay for now: {e.Message}");
            }
        }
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

    static IEnumerable<string> FilesIn(string folder) => Directory.Exists(folder) ? Directory.EnumerateFiles(folder).Order(StringComparer.Ordinal) : [];

    static string Sum(IEnumerable<string> lines) => ZqTools.SHA5Value(string.Join('\n', lines));

    string Describe(string set) =>
        $"{set} {_program} {Sum(FilesIn(Path.Combine(Folder, set)).Select(path => $"{Path.GetFileName(path)}|{ZqTools.Md5File(path)}"))}";
}
