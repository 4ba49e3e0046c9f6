using Oxnyl.Engine;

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

    public void Keep(string folder)
    {
        try
        {
            Directory.CreateDirectory(folder);
            File.WriteAllText(Path.Combine(folder, FileName), text);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The list of patches cannot be kept: {e.Message}");
        }
    }

    /// <summary>The sum of an archive by its name without the ending; null when it is not listed.</summary>
    public string? Md5Of(string name) => _lines.Find(line => line.Name == name).Md5;

    /// <summary>
    /// The archives that lead from an installed version towards the newest one, in the order in which they are unpacked, and the version that they
    /// reach. Each patch builds on the one before it, so they end where the list lacks one; and they never lead downwards.
    /// </summary>
    /// <param name="withTotal">Nothing is installed yet: all resources come first.</param>
    public (List<HttpResInfo> Archives, string Version) Select(string installed, ZqGameCodeConfig newest, string folder, bool withTotal)
    {
        var archives = new List<HttpResInfo>();
        int patch = NylVersion.IsSameRelease(installed, newest.Version) ? NylVersion.Patch(installed) : 1;
        if (withTotal)
        {
            // A version beyond the newest one would be kept, and bar the patches that are still to come.
            patch = Math.Min(NylVersion.Patch(newest.mainResVer), NylVersion.Patch(newest.Version));
            Add(Total, Md5Of(Total));
        }
        for (; patch < NylVersion.Patch(newest.Version) && Numbered(patch + 1) is ({ } name, var md5); patch++)
            Add(name, md5);
        string reached = NylVersion.WithPatch(newest.Version, patch);
        if (archives.Count > 0 && NylVersion.IsUpToDate(reached, installed))
            return (archives, reached);
        return withTotal ? Select(installed, newest, folder, withTotal: false) : ([], installed);

        void Add(string name, string? md5) =>
            archives.Add(new HttpResInfo($"{newest.PatchAndroidWebUrl}/{name}.7z", folder, Path.Combine(folder, "Res"), name + ".7z", md5));
    }

    (string? Name, string? Md5) Numbered(int patch) => _lines.Find(line => int.TryParse(line.Name, out int number) && number == patch);
}
