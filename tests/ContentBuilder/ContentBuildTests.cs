/*
 * Runs whole content builds in a temporary folder. The constructor puts down a small set of
 * content that builds without errors, Put adds or replaces files in it, and Build runs a new
 * ContentBuild from content to out and returns its errors. Some tests then open the bundles in
 * out/Res through a World to see what the game would load; the others check that a mistake is told
 * once, with its file and mostly its line.
 */
using System.Numerics;
using Oxnyl.ContentBuilder;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.ContentBuilder;

public sealed class ContentBuildTests : IDisposable
{
    /// <summary>
    /// Drawn at 20 by 10 with a scale of 2, so its texture is 40 wide while the sprite's size and
    /// border stay in unscaled units.
    /// </summary>
    const string Square = """
        <svg xmlns="http://www.w3.org/2000/svg" width="20" height="10" data-border="4 4 4 4" data-scale="2"><rect width="20" height="10" fill="#f00"/></svg>
        """;

    /// <summary>
    /// xUnit makes a new instance for each test case, so no two cases share a folder.
    /// </summary>
    readonly string _folder = Directory.CreateTempSubdirectory("oxnyl").FullName;

    public ContentBuildTests()
    {
        Put("data/HeadCode.json", "{}");
        Directory.CreateDirectory(Path.Combine(_folder, "content/tables"));
        Put("resourcesx/explorer/ui/common/red.svg", Square);
        // The sprite is named without a path and is found beside the tree.
        Put("resourcesx/explorer/ui/common/card.tree", "+ Card\n  Rect size=(100, 50)\n  Image sprite=red\n  + Title\n    Text content=Card size=30");
    }

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void A_view_begins_as_another_and_brings_its_pictures_along()
    {
        // Repeats only what differs from card: the picture's colour, the title's words and one
        // more child.
        Put("resourcesx/explorer/ui/lobby/room.tree", "+ Room : ui/common/card\n  Image color=#00ff00\n  + Title\n    Text content=Reef\n  + Extra");
        Assert.Empty(Build());
        using var world = new World();
        world.Bundles.Folders.Add(Path.Combine(_folder, "out/Res"));
        // The inherited picture stays in the bundle of its own folder, so the lobby's bundle has
        // to name that one as a dependency.
        Assert.Equal(["explorer_ui_common"], world.Bundles.Find("Res")!.Load<BundleManifest>("AssetBundleManifest")!.DependenciesOf("explorer_ui_lobby"));

        var room = world.Bundles.Find("explorer_ui_lobby")!.Load<SceneObject>("room")!;

        var sprite = room.GetComponent<Image>()!.Sprite!;
        Assert.Equal((new Vector2(20, 10), new Vector4(4), 40), (sprite.Size, sprite.Border, sprite.Texture.Width));
        Assert.Equal(new Color(0, 1, 0), room.GetComponent<Image>()!.Color);
        var title = room.Transform.Find("Title")!.Object.GetComponent<Text>()!;
        // The words are the room's own, while size 30 still comes from card.
        Assert.Equal(("Reef", 30), (title.Content, title.Size));
        // Title was merged into the one from card and not added beside it, which leaves Title and
        // Extra.
        Assert.Equal(2, room.Transform.ChildCount);
    }

    [Fact]
    public void A_template_within_another_one_still_points_at_its_own_objects()
    {
        // A name after @ is looked up from the tree in which it is written: Fill lies within bar,
        // whereas End lies in slot, next to Life.
        Put("resourcesx/explorer/ui/common/bar.tree", "+ Bar\n  Rect\n  ProgressBar fill=@Fill\n  + Fill");
        Put("resourcesx/explorer/ui/common/slot.tree", "+ Slot\n  Rect\n  + Life : bar\n    ProgressBar handle=@End\n  + End");
        Put("resourcesx/explorer/ui/lobby/team.tree", "+ Team\n  Rect\n  + First : ui/common/slot\n  + Second : ui/common/slot");
        Assert.Empty(Build());
        using var world = new World();
        world.Bundles.Folders.Add(Path.Combine(_folder, "out/Res"));
        var team = world.Bundles.Find("explorer_ui_lobby")!.Load<SceneObject>("team")!;
        // Looks into the second copy, since references that were not carried over to each copy
        // would point into the first.
        var bar = team.Transform.Find("Second/Life")!.Object.GetComponent<ProgressBar>()!;
        Assert.Equal((team.Transform.Find("Second/Life/Fill"), team.Transform.Find("Second/End")), (bar.Fill, bar.Handle));
    }

    /// <summary>
    /// Paths start at content/resourcesx, so ".." leads to the data, tables and triggers beside it.
    /// The number in brackets is the line, counted from 1; some mistakes are told without one.
    /// </summary>
    [Theory]
    [InlineData("../data/HeadCode.json", "{\n \"Version\" 1 }", "HeadCode.json(2): error: ")]
    [InlineData("explorer/ui/x/bad.tree", "+ A\n  Image sprite=blue", "bad.tree(2): error: there is no \"blue\"")]
    [InlineData("explorer/ui/x/bad.tree", "+ A : bad", "begins as itself")]
    [InlineData("explorer/ui/x/bad.tree", "+ A\n  Rect\n  NylBigFishDie top=1", "bad.tree(3): error: NylBigFishDie needs the setting \"txtAward\"")]
    [InlineData("explorer/ui/x/bad.svg", "<svg", "bad.svg(1): error: ")]
    [InlineData("explorer/ui/x/bad.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='1' height='1' data-scale='big'/>", "bad.svg: error: ")]
    [InlineData("explorer/ui/x/bad.font", "# Bold\nface Nowhere-Bold", "bad.font(2): error: there is no face")]
    [InlineData("lua/view/Bad.lua", "local a = 1\n\nif a = 2 then end", "Bad.lua(3): error: 'then' expected near '='")]
    [InlineData("../tables/Effect.txt", "UID | Path\n1 | UI/Common/Card\n2 | UI/Common/Red", "Effect.txt(3): error: Path: there is no template \"UI/Common/Red\"")]
    [InlineData("../tables/sea/Sound.txt", "UID | Path\n1 | Sound/Plop", "Sound.txt(2): error: Path: there is no sound")]
    [InlineData("../tables/Scene.txt", "UID | MapName\n1 | sce_nowhere", "Scene.txt(2): error: MapName: there is no scene")]
    [InlineData("../tables/Scene.txt", "UID | LoadingShow\n1 | UI/Common/Red, UI/Common/Blue", "Scene.txt(2): error: LoadingShow: there is no picture")]
    [InlineData("../tables/UnitsBasis.txt", "UID | BattlePrefab\n1 | {Path: Model/Diver}", "UnitsBasis.txt(2): error: BattlePrefab.Path: there is no template")]
    [InlineData("../tables/UI.txt", "UID | Path | bLuaView\n1 | UI/Common/Card | no\n2 | UI/Common/Card | yes", "UI.txt(3): error: UI/Common/Card has no script")]
    [InlineData("../tables/UnitsSkill.txt", "UID | LuaPath\n1 | UI/Common/Card", "UnitsSkill.txt(2): error: LuaPath: there is no script")]
    [InlineData("../triggers/actions/OverScene.txt", "DataIndex | VictoryPath | FailurePath\n1 | UI/Common/Red | Lost", "FailurePath: there is no asset")]
    [InlineData("../triggers/actions/CreateMonsterTrigger.txt", "MonsterId\n5", "(2): error: MonsterId: Config_MonsterBasis has no row 5")]
    [InlineData("lua/Bad.lua", "-- It's here.\nlocal a, b = require 'Bad', require 'part/Gone'", "Bad.lua(2): error: there is no script \"part/Gone\"")]
    [InlineData("lua/Bad.lua", "return require('view/' .. self.name)", "Bad.lua(1): error: there is no script \"view/\"")]
    [InlineData("lua/Bad.lua", "\nself:Picture('Icon', \"UI/Common/Blue\")", "Bad.lua(2): error: there is no asset \"UI/Common/Blue\"")]
    [InlineData("lua/Bad.lua", "self:Load('UI/Common/blue' .. 1)", "Bad.lua(1): error: there is no asset \"UI/Common/blue\"")]
    [InlineData("lua/Bad.lua", "local word = 'a'\nreturn 'b'\n  .. wrod .. word", "Bad.lua(3): error: \"wrod\" is declared nowhere in this script")]
    [InlineData("lua/Bad.lua", "local View = {}\nfunction Veiw:Show() end", "Bad.lua(2): error: \"Veiw\" is declared")]
    [InlineData("explorer/ui/x/bad.doc", "", "no kind of content ends with \".doc\"")]
    public void A_mistake_names_its_file_and_leaves_the_last_build_in_place(string path, string text, string message)
    {
        // A first good build is needed, so that there is an output for the failing one to leave
        // alone.
        Assert.Empty(Build());
        Put($"resourcesx/{path}", text);
        // Single also rejects follow-up errors: one mistake must give one message.
        Assert.Contains(message, Assert.Single(Build()));
        // The bundle from the first build must still be there after the second has failed.
        Assert.True(File.Exists(Path.Combine(_folder, "out/Res/explorer_ui_common")));
    }

    [Fact]
    public void What_only_looks_like_a_mistake_in_a_script_passes()
    {
        // Gives the script's 'Home/Hut' something to find, although the case differs.
        Put("resourcesx/explorer/home/hut.svg", Square);
        // Blue and Green do not exist, but here they stand in comments or inside a longer text,
        // where they do not count as paths. 'UI/Common/r' is joined to something else, so it is
        // enough that red begins with it. Total passes because the script assigns it itself.
        Put("resourcesx/lua/home/Garden.lua", """
            -- Was 'UI/Common/Blue'.
            --[[ And
            'UI/Common/Green' ]]
            local json <const>, places = require 'rapidjson', { 'home/Garden', 'Home/Hut', ending = 'UI/Common/r' .. 1 }
            Total = 0x1F + 1e3
            local function add(one, ...)
                for row in pairs(places) do goto next_row ::next_row:: end
                return places.ending..one, Total, ...
            end
            self:Write('Home/Name', 'He said \'UI/Common/Blue\' and/or less')
            return self.parts['Panel/Title'], add
            """);
        Assert.Empty(Build());
    }

    [Theory]
    [InlineData("+ Basis\n  Image sprite=red\n  + Part\n      wrong", 4)]
    [InlineData("+ Basis\n  Image sprite=blue", 2)]
    [InlineData("+ Basis\n  Image sprite=red\n  Text colour=#ffffff", 3)]
    public void A_mistake_in_a_template_is_told_where_it_stands_and_not_by_those_that_begin_with_it(string basis, int line)
    {
        Put("resourcesx/explorer/ui/common/basis.tree", basis);
        Put("resourcesx/explorer/ui/lobby/first.tree", "+ First : ui/common/basis");
        Put("resourcesx/explorer/ui/lobby/second.tree", "+ Second\n  + Part : ui/common/basis");
        // Two trees begin with basis, one at its root and one in a child, yet the error must come
        // once and under basis.tree.
        Assert.Contains($"basis.tree({line}): error: ", Assert.Single(Build()));
    }

    [Fact]
    public void A_view_passes_once_its_template_is_there_and_its_script_leads_it()
    {
        // The steps build on each other: a row without its template, then a template whose script
        // the row does not mention, then a row that fits both.
        Put("tables/UI.txt", "UID | Path\n1 | UI/Shop/Main");
        Assert.Contains("there is no template", Assert.Single(Build()));
        Put("resourcesx/explorer/ui/shop/Main.tree", "+ ShopView");
        // The script is matched to the name of the template's root object, ShopView, and not to
        // its file, Main.tree.
        Put("resourcesx/lua/view/ShopView.lua", "return {}");
        Assert.Contains("UI.txt(2): error: UI/Shop/Main has a script, lua/view/ShopView.lua, so its row needs", Assert.Single(Build()));
        // The line above the heading sets bLuaView for the rows below it, which is what the last
        // message asked for.
        Put("tables/UI.txt", "bLuaView = yes\nUID | Path\n1 | UI/Shop/Main");
        Assert.Empty(Build());
    }

    [Fact]
    public void A_script_key_of_the_wrong_length_is_refused_with_a_word()
    {
        // The key lies beside the output folder and is named after it, with .key at the end.
        string key = Path.Combine(_folder, "out.key");
        File.WriteAllText(key, "too short");
        // A bad key stops the build with an exception that names the key file, instead of adding
        // to Errors.
        Assert.Contains(key, Assert.Throws<InvalidOperationException>(Build).Message);
        // Sixteen characters are accepted, and the line break after them does not count towards
        // the length.
        File.WriteAllText(key, "0123456789abcdef\n");
        Assert.Empty(Build());
    }

    /// <summary>
    /// Takes a path below content, makes the folders it needs and overwrites a file that is there,
    /// which lets a test spoil or mend what the constructor has put down.
    /// </summary>
    void Put(string path, string text)
    {
        path = Path.Combine(_folder, "content", path);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, text);
    }

    IReadOnlyList<string> Build()
    {
        // A new ContentBuild for each run keeps errors of an earlier one out of the result, while
        // the output folder carries over.
        var build = new ContentBuild(Path.Combine(_folder, "content"), Path.Combine(_folder, "out"));
        build.Run();
        return build.Errors;
    }
}
