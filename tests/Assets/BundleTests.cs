/*
 * Writes small bundle files into a temporary folder and checks what the world's bundles load from
 * them and what they log. The constructor sends the log into a list and sets up two search
 * folders, patched before packaged; Write fills them, and Dispose restores the log and removes the
 * folder.
 */
using System.Text;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Assets;

public sealed class BundleTests : IDisposable
{
    readonly World _world = new();
    readonly string _folder = Directory.CreateTempSubdirectory("oxnyl").FullName;
    readonly List<string> _log = [];
    /// <summary>
    /// Taken by the initialiser, before the constructor replaces the output, so that Dispose can
    /// give the old one back.
    /// </summary>
    readonly Action<LogLevel, string> _output = Log.Output;

    public BundleTests()
    {
        Log.Output = (_, line) => _log.Add(line);
        _world.Bundles.Folders.AddRange([Path.Combine(_folder, "patched"), Path.Combine(_folder, "packaged")]);
        foreach (string folder in _world.Bundles.Folders)
            Directory.CreateDirectory(folder);
    }

    public void Dispose()
    {
        Log.Output = _output;
        // The world goes before the folder, so that no file it may hold open hinders the deletion.
        _world.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void A_template_finds_its_parts_in_other_bundles_and_a_patched_file_wins()
    {
        Write("packaged/ui_view", ("content/resourcesx/ui/view/login.tree", "+ Login\n Rect size=(300,200)\n + Name\n  Text content=\"old\""));
        Write("patched/ui_view", ("content/resourcesx/ui/view/login.tree", "+ Login\n Rect size=(300,200)\n + Name\n  Text content=\"new \\\"name\\\"\" size=40"));
        // Both folders hold a ui_view. The earlier folder wins, and the hidden packaged copy is
        // not worth a line in the log.
        var view = _world.Bundles.Find("ui_view")!.Load<SceneObject>("Login")!.Copy();
        var text = view.Transform.Find("Name")!.Object.GetComponent<Text>()!;
        Assert.Equal(("new \"name\"", 40), (text.Content, text.Size));
        Assert.Empty(_log);
    }

    [Theory]
    [InlineData("cut")]
    [InlineData("changed")]
    [InlineData("foreign")]
    [InlineData("empty")]
    public void A_damaged_bundle_gives_one_clear_line_and_nothing_else(string damage)
    {
        Write("packaged/texts", ("content/resourcesx/texts/a.txt", new string('a', 5000)));
        string path = Path.Combine(_folder, "packaged", "texts");
        var bytes = File.ReadAllBytes(path);
        // The changed file keeps its length and differs in its last byte alone, so a check of the
        // size would not notice it.
        File.WriteAllBytes(path, damage switch
        {
            "cut" => bytes[..^100],
            "changed" => [.. bytes[..^1], (byte)'b'],
            "foreign" => Encoding.UTF8.GetBytes("<html>not found</html>"),
            _ => [],
        });
        // Either step may be the one that gives nothing; what counts is no asset and a single line
        // with the file's path.
        Assert.Null(_world.Bundles.Find("texts")?.Load<TextAsset>("a"));
        Assert.Contains(path, Assert.Single(_log));
    }

    [Fact]
    public void What_is_missing_is_none()
    {
        Write("packaged/texts", ("content/resourcesx/texts/a.txt", "a"));
        Assert.Null(_world.Bundles.Find("elsewhere"));
        Assert.Null(_world.Bundles.Find("texts")!.Load<TextAsset>("b"));
        // An asset that exists under the name but is of another type counts as missing. Case does
        // not matter, as the next line shows.
        Assert.Null(_world.Bundles.Find("texts")!.Load<Sprite>("a"));
        Assert.Equal("a", _world.Bundles.Find("texts")!.Load<TextAsset>("A")!.Text);
    }

    void Write(string file, params (string Name, string Text)[] entries) =>
        BundleFile.Write(Path.Combine(_folder, file), entries.Select(entry => (entry.Name, "", Encoding.UTF8.GetBytes(entry.Text))));
}
