using System.Collections;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// What updates have brought, in a folder of their own below the player's. Each of them makes a new set there, of all bundles that stand in for the
/// program's, and no set is ever changed: a running copy keeps the one with which it began. What is installed stands in the player's settings alone,
/// and changes there in one step: a seal that names the set, the program that it belongs to, what its files add up to, and the version. Where these do
/// not agree with the seal, nothing is installed. Copies of the program take turns at changing anything.
/// </summary>
public sealed class InstalledResources(Application application, ZqGameHeadCode program) : IDisposable
{
    const string FirstStart = "IsFirstStartGame", Seal = "InstalledSet", NoSet = "none";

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
    public string Folder { get; } = Path.GetFullPath(Path.Combine(application.UserFolder, "Updates"));

    /// <summary>The program's own version, until patches have raised it.</summary>
    public string Version { get; private set; } = program.Version;

    /// <summary>No start has been through its update yet.</summary>
    public bool IsFirstStart { get; private set; } = true;

    /// <summary>The list of patches that led to the newest set; null when there is none.</summary>
    public PatchList? Patches => PatchList.ReadKept(Newest);

    /// <summary>The last patch whose content came with the program.</summary>
    public int OwnPatch => NylVersion.Patch(program.Version);

    /// <summary>Whether the list of patches is worth a look. What it lacked at the last update may be listed by now.</summary>
    public bool IsBehind(string newest) =>
        IsFirstStart || !NylVersion.IsUpToDate(Version, newest) || Patches?.HasGaps(OwnPatch, NylVersion.Patch(Version)) == true;

    /// <summary>This copy reads the newest set.</summary>
    public bool IsNewest => _used == Newest;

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

    /// <summary>Where the next set will lie. Takes a turn.</summary>
    public string NextSet()
    {
        int number = 1;
        while (Path.Exists(Path.Combine(Folder, $"{number}")) || Path.Exists(Path.Combine(Folder, $"{number}{HoldEnding}")))
            number++;
        return Path.Combine(Folder, $"{number}");
    }

    /// <summary>Begins a set, and keeps it from being removed until the result is disposed. Any thread may call it while the turn lasts.</summary>
    /// <exception cref="IOException">The folder cannot be written, as with an <see cref="UnauthorizedAccessException"/>.</exception>
    public IDisposable? MakeSet(string set)
    {
        // It comes first: a folder without it counts as somebody else's.
        var hold = Hold(set);
        Directory.CreateDirectory(set);
        return hold;
    }

    /// <summary>Fills a set with what the newest one holds, and with the content of archives over it. Any thread may call it while the turn lasts.</summary>
    /// <param name="progress">The entries done and the entries in the archive that is being unpacked.</param>
    /// <exception cref="IOException">There is no room for it.</exception>
    /// <exception cref="InvalidDataException">An archive is not sound.</exception>
    public void Fill(string set, IEnumerable<string> archives, int[] progress, CancellationToken stop)
    {
        foreach (string file in FilesIn(Newest))
            File.Copy(file, Path.Combine(set, Path.GetFileName(file)));
        foreach (string archive in archives)
            Util_Zip.ExtractLzma(archive, set, progress, stop);
    }

    /// <summary>Makes a set the newest once it is filled, and good enough to start the game with. Takes a turn.</summary>
    /// <returns>
    /// Why all stays as it was; null after success. An <see cref="InvalidDataException"/> is the update's fault, any other that of the player's folder.
    /// </returns>
    public Exception? Adopt(string set, Task filled, string version)
    {
        try
        {
            filled.GetAwaiter().GetResult();
            ResourceCheck.Check(set, _own);
            if (!Keep(Path.GetFileName(set), version))
                throw new IOException("the settings cannot be saved");
            return null;
        }
        catch (Exception e) when (e is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            RemoveUnused();
            return e;
        }
    }

    /// <summary>A start has been through its update: nothing that was downloaded is needed any more. Takes a turn.</summary>
    public void Settle()
    {
        // It is missing after a first start, and in what the game's last version has sealed.
        if (!_seal!.EndsWith($" {Version}", StringComparison.Ordinal))
            Keep(Path.GetFileName(Newest), Version);
        // The last two are what earlier versions of the game have left.
        foreach (string file in FilesIn(Folder).Where(file => PatchList.IsArchive(file) || Path.GetFileName(file) is "seal" or PatchList.FileName))
            Remove(file, () => File.Delete(file));
    }

    /// <summary>Back to what came with the program. Takes a turn.</summary>
    public void Drop()
    {
        application.Preferences.Delete(Seal);
        Check();
    }

    /// <summary>Learns what is installed, also by other copies.</summary>
    void Check()
    {
        var preferences = application.Preferences;
        preferences.Reload();
        string seal = preferences.GetString(Seal);
        var parts = seal.Split(' ');
        // The game's last version has sealed all but the version.
        if (seal.Length > 0 && (seal == _seal || string.Join(' ', parts.Take(4)) == Describe(parts[0])))
            (_seal, Version, IsFirstStart) = (seal, parts.ElementAtOrDefault(4) ?? preferences.GetString(program.GameVersionKey, program.Version), false);
        else
            (_seal, Version, IsFirstStart) = (Describe(NoSet), program.Version, true);
    }

    bool Keep(string set, string version)
    {
        string seal = $"{Describe(set)} {version}";
        if (!application.Preferences.TrySet((Seal, seal), (program.GameVersionKey, version), (FirstStart, "1")))
            return false;
        (_seal, Version, IsFirstStart) = (seal, version, false);
        return true;
    }

    void RemoveUnused()
    {
        foreach (string hold in FilesIn(Folder).Where(file => file.EndsWith(HoldEnding)))
        {
            string set = hold[..^HoldEnding.Length];
            Remove(set, () =>
            {
                using (var alone = FileLock.TryTake(hold))
                {
                    if (set == Newest || alone == null)
                        return;
                    if (Directory.Exists(set))
                        Directory.Delete(set, recursive: true);
                }
                File.Delete(hold);
            });
        }
    }

    static IDisposable? Hold(string set) => FileLock.TryTake(set + HoldEnding, isShared: true);

    static void Remove(string what, Action remove)
    {
        try
        {
            remove();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{what} is out of use, but stays for now: {e.Message}");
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
