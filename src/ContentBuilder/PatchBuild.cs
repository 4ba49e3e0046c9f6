using System.Text.Json;
using Oxnyl.Client;

namespace Oxnyl.ContentBuilder;

/// <summary>
/// Makes a patch that leads from one build of the data to another, whatever earlier patches a player has, and the archive of all resources for new
/// players, and lists both.
/// </summary>
public static class PatchBuild
{
    const string Unfinished = ".new";

    /// <returns>The names of the bundles in the patch.</returns>
    /// <exception cref="InvalidOperationException">The patch would not reach all players, or their program could not read the new scripts.</exception>
    public static List<string> Run(string oldData, string newData, int number, string updateFolder)
    {
        if (KeyOf(newData) != KeyOf(oldData))
        {
            throw new InvalidOperationException(
                $"The scripts in {newData} are under another key than those in {oldData}: players could not start the game with them. Build the data with the key that their program was built with.");
        }
        string list = Path.Combine(updateFolder, PatchList.FileName);
        var lines = File.Exists(list) ? File.ReadAllLines(list).ToList() : [];
        int last = lines.Select(NumberOf).DefaultIfEmpty().Max();
        if (number < last && !lines.Exists(line => NumberOf(line) == number))
        {
            throw new InvalidOperationException(
                $"Patch {number} would come before patch {last}, and new players begin with the data of that one: it would never reach them. Build it as patch {last + 1}.");
        }
        Directory.CreateDirectory(updateFolder);
        var files = Directory.EnumerateFiles(Path.Combine(newData, "Res")).Order(StringComparer.Ordinal).ToList();
        // Players may have any patch in the folder, also a withdrawn one, or this one as it was. What these have changed comes again.
        var brought = Directory.EnumerateFiles(updateFolder)
            .Where(file => PatchList.IsArchive(file) && Path.GetFileNameWithoutExtension(file) != PatchList.Total).SelectMany(Util_Zip.NamesIn).ToHashSet();
        var changed = files.FindAll(file =>
            brought.Contains(Path.GetFileName(file)) || ZqTools.Md5File(file) != ZqTools.Md5File(Path.Combine(oldData, "Res", Path.GetFileName(file))));
        var made = new List<string>();
        Add(number.ToString(), changed);
        // An earlier patch that is built again must not take new players back to its data.
        if (number >= last)
            Add(PatchList.Total, files);
        File.WriteAllLines(Begin(list), lines.OrderBy(NumberOf));
        // All at once, as players may be fetching from the folder: what they download has to fit the list.
        made.ForEach(file => File.Move(file + Unfinished, file, overwrite: true));
        return changed.ConvertAll(file => Path.GetFileName(file));

        static string KeyOf(string data) =>
            JsonSerializer.Deserialize<ZqGameHeadCode>(File.ReadAllBytes(Path.Combine(data, ContentBuild.BootRecordName)))!.HeadCodePassword;

        static int NumberOf(string line) => int.TryParse(line.Split('|')[0], out int patch) ? patch : 0;

        string Begin(string file)
        {
            made.Add(file);
            return file + Unfinished;
        }

        void Add(string name, List<string> content)
        {
            string archive = Begin(Path.Combine(updateFolder, name + ".7z"));
            Util_Zip.Pack(archive, content.Select(file => (Path.GetFileName(file), file)));
            lines.RemoveAll(line => line.StartsWith(name + "|"));
            lines.Add($"{name}|{ZqTools.Md5File(archive)}");
        }
    }
}
