namespace Oxnyl.Client;

/// <summary>
/// The list of patches: a line each, with its number, "|" and the MD5 sum of its archive. "TotalRes" stands for the archive of all resources.
/// </summary>
public sealed class PatchList(string text)
{
    public const string Total = "TotalRes", FileName = "zipfiles.txt";

    readonly List<(string Name, string Md5)> _lines =
        [.. text.Split('\n').Select(line => line.TrimEnd('\r').Split('|')).Where(fields => fields.Length > 1).Select(fields => (fields[0], fields[1]))];

    /// <summary>The list of the last update; an empty one when there was none.</summary>
    public static PatchList ReadKept(string folder) =>
        new(File.Exists(Path.Combine(folder, FileName)) ? File.ReadAllText(Path.Combine(folder, FileName)) : "");

    public void Keep(string folder) => File.WriteAllText(Path.Combine(folder, FileName), text);

    /// <summary>The sum of an archive by its name without the ending; null when it is not listed.</summary>
    public string? Md5Of(string name) => _lines.Find(line => line.Name == name).Md5;

    /// <summary>
    /// The archives that lead from an installed version towards the newest one, in the order in which they are unpacked, and the version that they
    /// reach. A number that the list lacks between others was withdrawn; a list that ends before the newest one is still to be completed.
    /// </summary>
    /// <param name="installed">The version that is there.</param>
    /// <param name="newest">The version that is wanted, and where its archives lie.</param>
    /// <param name="savePath">Where they are downloaded to.</param>
    /// <param name="unZipPath">Where their files belong.</param>
    /// <param name="withTotal">Nothing is installed yet: all resources come first.</param>
    public (List<HttpResInfo> Archives, string Version) Select(
        string installed, ZqGameCodeConfig newest, string savePath, string unZipPath, bool withTotal)
    {
        int last = NylVersion.Patch(newest.Version), patch = NylVersion.IsSameRelease(installed, newest.Version) ? NylVersion.Patch(installed) : 1;
        // A version beyond the newest one would be kept, and bar the patches that are still to come.
        if (withTotal)
            patch = Math.Min(NylVersion.Patch(newest.mainResVer), last);
        var patches = _lines.Select(line => (Number: int.TryParse(line.Name, out int number) ? number : 0, line.Name, line.Md5))
            .Where(line => line.Number > patch && line.Number <= last).DistinctBy(line => line.Number).OrderBy(line => line.Number).ToList();
        string reached = NylVersion.WithPatch(newest.Version, patches.Count > 0 ? patches[^1].Number : last);
        if (!NylVersion.IsUpToDate(reached, installed))
            return withTotal ? Select(installed, newest, savePath, unZipPath, withTotal: false) : ([], installed);
        var archives = patches.ConvertAll(line => Archive(line.Name, line.Md5));
        if (withTotal)
            archives.Insert(0, Archive(Total, Md5Of(Total)));
        return (archives, reached);

        HttpResInfo Archive(string name, string? md5) => new($"{newest.PatchAndroidWebUrl}/{name}.7z", savePath, unZipPath, name + ".7z", md5);
    }
}
