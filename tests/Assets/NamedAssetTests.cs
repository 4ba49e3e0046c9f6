/*
 * Searches the client's source for asset paths and checks them against the files in the content
 * folder, and checks on a running client how a name plate picks its grade icon. The first test
 * needs the source tree at the place where it was compiled, since Folder starts from there.
 */
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;
using Oxnyl.Client;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Assets;

/// <summary>The build checks the paths in tables, templates and scripts. These are the ones that the game's code names.</summary>
public sealed class NamedAssetTests
{
    [Fact]
    public void Every_asset_that_the_code_names_is_there()
    {
        string explorer = Folder("content/resourcesx/explorer");
        var assets = Directory.GetFiles(explorer, "*", SearchOption.AllDirectories).Select(file => Path.GetRelativePath(explorer, file).Replace('\\', '/')).ToList();
        // The file that declares the constants is left out, so a constant counts just when other
        // code uses it.
        string code = string.Concat(Directory.GetFiles(Folder("src/Client"), "*.cs", SearchOption.AllDirectories)
            .Where(file => Path.GetFileName(file) != nameof(ZqResPath) + ".cs").Select(File.ReadAllText));
        // The lookup expects a public field and fails on any other member; OfType drops constants
        // that are not strings.
        var constants = Regex.Matches(code, @"ZqResPath\.(\w+)").Select(use => typeof(ZqResPath).GetField(use.Groups[1].Value)!.GetValue(null)).OfType<string>();
        // The lookbehind skips literals in documentation comments.
        var literals = Regex.Matches(code, "(?<!///.*)\"((?:UI|Fx|Fighting|Effects|Exhibition|Sound)/[\\w/-]*)\"").Select(literal => literal.Groups[1].Value);
        var paths = constants.Concat(literals).ToList();
        // Guards against a search that finds nothing, which the check of all paths would pass.
        Assert.Contains(ZqResPath.NamePath, paths);
        // Many are the beginning of a path that is put together.
        Assert.All(paths, path => Assert.True(assets.Exists(asset => asset.StartsWith(path, StringComparison.OrdinalIgnoreCase)), path));
    }

    [Fact]
    public void A_plate_shows_a_grade_that_has_a_picture_and_no_other()
    {
        using var game = new ClientFixture();
        game.RunToLogin();
        var plate = new SceneObject("plate", rect: true).AddComponent<NylRoleFollow>();
        // Builds the three nested objects one inside the other and puts the image on the
        // innermost.
        var icon = "roleInfo/icon/cp_rolegrade1".Split('/').Aggregate(plate.Object, (parent, name) => new SceneObject(name, parent.Transform, rect: true))
            .AddComponent<Image>();
        plate.SetArenaLevel(1);
        game.RunUntil(() => icon.Sprite != null);
        Assert.True(icon.Enabled);
        Assert.Empty(game.Errors);
        plate.SetArenaLevel(99);
        game.RunUntil(() => !icon.Enabled);
    }

    /// <summary>
    /// The compiler fills in source; two folders up from tests/Assets is the root.
    /// </summary>
    static string Folder(string path, [CallerFilePath] string source = "") => Path.GetFullPath("../../" + path, Path.GetDirectoryName(source)!);
}
