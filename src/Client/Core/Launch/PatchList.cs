namespace Oxnyl.Client;

/// <summary>
/// The list of patches: a line each, with its number, "|" and the MD5 sum of its archive. "TotalRes" stands for the archive of all resources.
/// </summary>
public sealed class PatchList(string text)
{
    public const string Total = "TotalRes", FileName = "zipfiles.txt";

    /// <summary>The number is 0 where the name is none.</summary>
    readonly List<(int Number, string Name, string Md5)> _lines =
    [
        .. text.Split('\n').Select(line => line.TrimEnd('\r').Split('|')).Where(fields => fields.Length > 1)
            .Select(fields => (int.TryParse(fields[0], out int number) ? number : 0, fields[0], fields[1])),
    ];

    /// <summary>The list that was kept in a folder; null when there is none.</summary>
    public static PatchList? ReadKept(string folder) =>
        Path.Combine(folder, FileName) is var path && File.Exists(path) ? new(File.ReadAllText(path)) : null;

    /// <summary>Whether a file has the name of an archive that a list can offer.</summary>
    public static bool IsArchive(string path) =>
        Path.GetExtension(path) == ".7z" && Path.GetFileNameWithoutExtension(path) is var name && (name == Total || int.TryParse(name, out _));

    public void Keep(string folder) => File.WriteAllText(Path.Combine(folder, FileName), text);

    /// <summary>The sum of an archive by its name without the ending; null when it is not listed.</summary>
    public string? Md5Of(string name) => _lines.Find(line => line.Name == name).Md5;

    /// <summary>Whether numbers are missing between two patches: they were withdrawn, or are listed later than those after them.</summary>
    public bool HasGaps(int from, int to) => _lines.Where(line => line.Number > from && line.Number <= to).DistinctBy(line => line.Number).Count() < to - from;

    /// <summary>
    /// The archives that lead from an installed version towards the newest one, in the order in which they are unpacked, and the version that they
    /// reach: that of the last patch, or that which the archive of all resources brings. A patch that has been listed late, or replaced, comes with all
    /// that follow it.
    /// </summary>
    /// <param name="installed">The version that is there.</param>
    /// <param name="newest">The version that is wanted, and where its archives lie.</param>
    /// <param name="savePath">Where they are downloaded to.</param>
    /// <param name="withTotal">Nothing is installed yet: all resources come first.</param>
    /// <param name="former">The list that led to the installed version, if one did.</param>
    /// <param name="own">The last patch whose content came with the program.</param>
    public (List<HttpResInfo> Archives, string Version) Select(
        string installed, ZqGameCodeConfig newest, string savePath, bool withTotal, PatchList? former = null, int own = 0)
    {
        int last = NylVersion.Patch(newest.Version), present = NylVersion.IsSameRelease(installed, newest.Version) ? NylVersion.Patch(installed) : 1;
        if (withTotal)
            present = NylVersion.Patch(newest.mainResVer);
        var patches = _lines.Where(line => line.Number > 0 && line.Number <= last).DistinctBy(line => line.Number).OrderBy(line => line.Number).ToList();
        string reached = NylVersion.WithPatch(newest.Version, patches.LastOrDefault().Number);
        // A number above all that are listed has been raised too early. Stored, it would keep the patches up to it away for good.
        int listed = _lines.Select(line => line.Number).DefaultIfEmpty().Max();
        if (withTotal && !NylVersion.IsUpToDate(reached, newest.mainResVer) && (listed == 0 || listed >= present))
            reached = newest.mainResVer;
        if (!NylVersion.IsUpToDate(reached, installed))
            return ([], installed);
        var archives = patches.SkipWhile(line => line.Number <= present && (line.Number <= own || former?._lines.Contains(line) != false))
            .Select(line => Archive(line.Name, line.Md5)).ToList();
        if (withTotal)
            archives.Insert(0, Archive(Total, Md5Of(Total)));
        return (archives, reached);

        HttpResInfo Archive(string name, string? md5) => new($"{newest.PatchAndroidWebUrl}/{name}.7z", savePath, name + ".7z", md5);
    }
}
