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

    /// <summary>The archives that lead from an installed version to the newest one, in the order in which they are unpacked.</summary>
    /// <param name="withTotal">Nothing is installed yet: all resources come first.</param>
    public List<HttpResInfo> Select(string installed, ZqGameCodeConfig newest, string folder, bool withTotal)
    {
        var archives = new List<HttpResInfo>();
        int from = NylVersion.IsSameRelease(installed, newest.Version) ? NylVersion.Patch(installed) : 1;
        if (withTotal)
        {
            from = NylVersion.Patch(newest.mainResVer);
            Add(Total, Md5Of(Total));
        }
        foreach (var (name, md5) in _lines)
        {
            if (int.TryParse(name, out int number) && number > from && number <= NylVersion.Patch(newest.Version))
                Add(name, md5);
        }
        return archives;

        void Add(string name, string? md5)
        {
            string file = name + ".7z", url = $"{newest.PatchAndroidWebUrl}/{file}";
            if (!archives.Exists(other => other.url == url))
                archives.Add(new HttpResInfo(url, folder, Path.Combine(folder, "Res"), file, md5));
        }
    }
}
