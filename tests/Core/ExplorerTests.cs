/*
 * Checks loading through NylExplorerMgr against small bundles written to a temporary folder. The
 * constructor writes the bundles and their manifest first, then adds the manager and lets it read
 * the manifest, so that dependencies are known before a test loads anything. Paths such as "A/one"
 * name a bundle and an asset in it, without regard to case. Requests that have to wait are
 * answered while a frame runs, so the tests compare what has arrived before and after RunFrame.
 */
using System.Text;
using Oxnyl.Client;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Core;

public sealed class ExplorerTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("oxnyl").FullName;
    readonly World _world = new();
    readonly NylExplorerMgr _explorer;

    public ExplorerTests()
    {
        _world.Bundles.Folders.Add(_folder);
        Write("explorer_common", ("explorer/common/text.txt", "common"));
        Write("explorer_a", ("explorer/a/one.txt", "1"), ("explorer/a/two.txt", "2"), ("explorer/a/view.tree", "+ View"));
        Write("explorer_b", ("explorer/b/one.txt", "b"));
        // Both explorer_a and explorer_b depend on explorer_common, which is what the test of open
        // bundles builds on.
        Write("Res", ("assetbundlemanifest.data", """{"explorer_a":["explorer_common"],"explorer_b":["explorer_common"],"explorer_common":[]}"""));
        _explorer = new SceneObject("root").AddComponent<NylExplorerMgr>();
        _explorer.OnLoadAssetManifest();
    }

    public void Dispose()
    {
        _world.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void An_asset_arrives_in_a_later_frame_and_then_at_once()
    {
        var texts = new List<string>();
        _explorer.Load<TextAsset>("A/one", Add);
        Assert.Empty(texts);
        _world.RunFrame(0.1f);
        // The asset is loaded by now, so the answer comes within the call. Asking for it as
        // another type gives null, and LoadNoSync needs no frame even for an asset not asked for
        // before.
        _explorer.Load<TextAsset>("A/one", Add);
        _explorer.Load<SceneObject>("A/one", wrong => texts.Add(wrong == null ? "none" : "wrong"));
        _explorer.LoadNoSync<TextAsset>("A/two", Add);
        Assert.Equal(["1", "1", "none", "2"], texts);
        _explorer.Load<TextAsset>("A/three", Add);
        _explorer.Load<TextAsset>("Nowhere/three", Add);
        Assert.Equal(4, texts.Count);
        _world.RunFrame(0.1f);
        // An unknown asset in a known bundle and an unknown bundle end alike: the callback gets
        // null, and not before the next frame.
        Assert.Equal(["none", "none"], texts[4..]);

        void Add(TextAsset? asset) => texts.Add(asset?.Text ?? "none");
    }

    [Fact]
    public void A_bundle_stays_open_while_another_needs_it()
    {
        var common = _world.Bundles.Find("explorer_common")!;
        _explorer.LoadNoSync<TextAsset>("A/one", null);
        _explorer.LoadNoSync<TextAsset>("B/one", null, isUnload: false);
        var a = _world.Bundles.Find("explorer_a")!;
        _explorer.UnLoad("B/one");
        // Unloading leaves explorer_b open because it was loaded with isUnload false. So
        // explorer_a closes here, but the common bundle stays open for b until MustUnLoad releases
        // it.
        _explorer.UnAsset();
        Assert.Equal((false, true), (a.IsOpen, common.IsOpen));
        _explorer.MustUnLoad("B/one");
        Assert.False(common.IsOpen);
    }

    [Fact]
    public void A_whole_bundle_is_found_by_its_names_in_any_case()
    {
        int calls = 0;
        _explorer.LoadAll<TextAsset>("A", () => calls++, unload: true, isOverride: true);
        // Nothing may be visible before the frame, neither the callback nor the asset. The second
        // LoadAll finds the bundle loaded and calls back at once, which makes the count 2.
        Assert.Equal((0, null), (calls, _explorer.GetAsset<TextAsset>("A/One")));
        _world.RunFrame(0.1f);
        _explorer.LoadAll<TextAsset>("A", () => calls++, unload: true, isOverride: true);
        Assert.Equal((2, "1"), (calls, _explorer.GetAsset<TextAsset>("A/One")?.Text));
        Assert.Equal(["1", "2"], _explorer.GetAssets<TextAsset>("A")!.Select(asset => asset!.Text));
        // The list keeps a place for both loaded texts, with null where the type does not fit. A
        // bundle that was not loaded gives null in place of a list.
        Assert.Equal([null, null], _explorer.GetAssets<SceneObject>("A")!);
        Assert.Null(_explorer.GetAssets<TextAsset>("B"));
    }

    [Fact]
    public void Times_of_skills_end_at_the_first_empty_line()
    {
        Write("explorer_fighting", ("explorer/fighting/skill.txt", """
            {"SkillId":1,"Duration":5}
            {"SkillId":1,"Duration":7}

            {"SkillId":2,"Duration":9}
            """));
        _explorer.Load<TextAsset>("Fighting/Skill", text => NylExplorerMgr.ParsingData(text, _explorer.SkillDatas));
        _world.RunFrame(0.1f);
        // Of two lines for the same skill the later one counts, hence 7. Skill 2 stands after the
        // empty line, so it is not read and gives the default value.
        Assert.Equal((7, default), (_explorer.GetSkillData(1).Duration, _explorer.GetSkillData(2)));
    }

    /// <summary>
    /// Puts the common prefix before each name, so the tests can write the shorter path.
    /// </summary>
    void Write(string bundle, params (string Name, string Text)[] entries) => BundleFile.Write(
        Path.Combine(_folder, bundle), entries.Select(entry => ("content/resourcesx/" + entry.Name, "", Encoding.UTF8.GetBytes(entry.Text))));
}
