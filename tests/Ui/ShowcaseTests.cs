/*
 * Checks the stages on which models stand before a camera of their own, whose picture a Showcase
 * displays. Start brings the client into the world, New makes a component on the popup layer, and
 * Staged also waits for the stage to load. Models load over several frames, so the tests wait with
 * WaitFor or RunUntil before they look, and OnShow lists the bodies visible at an anchor. The
 * first showcase uses the shared NylExhibitionMgr, and another one beside it gets a stage of its
 * own.
 */
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Ui;

public sealed class ShowcaseTests : IDisposable
{
    const int Profile = 39031, Captain = 1011, Clownfish = 1027, Leviathan = 8027, Crown = 228001, Seahorse = 228004;

    readonly ClientFixture _game = new();

    static NylExhibitionMgr Exhibition => NylExhibitionMgr.Instance;

    /// <summary>
    /// Some tests add entries to these static tables, which would otherwise still be there for
    /// later tests.
    /// </summary>
    public void Dispose()
    {
        _game.Dispose();
        Config_Props.CleanData();
        Config_UnitsBasis.CleanData();
    }

    [Fact]
    public void The_profile_shows_the_captain_who_turns_and_dresses_beside_another_showcase()
    {
        Start();
        NylUiMgr.Instance.Show(Profile);
        var showcase = NylUiMgr.Instance.GetViewTransform(Profile)!.Object.GetComponentBelow<Showcase>()!;
        var captain = WaitFor(showcase);
        Assert.Equal("Appear", captain.Object.GetComponent<Animator>()!.CurrentState.Name);
        Assert.Equal((new Vector3(0, 0.8f, 0.7f), 8), (Exhibition.camera!.Transform.LocalPosition, Math.Round(Exhibition.camera.Transform.LocalAngles.X)));
        Assert.Same(Exhibition.camera.TargetTexture, showcase.Texture);

        var pixel = NylUiMgr.Instance.ViewCamera!.WorldToPixels(showcase.Transform.Position);
        // The pointer comes, presses, drags 40 pixels to the right and lets go. The captain turns
        // by half a degree per pixel, so he ends at -20, which reads as 340.
        foreach (var (way, isDown) in (ReadOnlySpan<(int, bool)>)[(0, false), (0, true), (40, true), (40, false)])
        {
            _game.Input.Point(pixel + new Vector2(way, 0), isDown);
            _game.RunFrame();
        }
        Assert.Equal(340, captain.LocalAngles.Y, 0.1);

        showcase.Wear((int)ZqPartType.Hair, Crown);
        showcase.Wear((int)ZqPartType.Mount, Seahorse);
        // Nothing can be put on for this number, so the captain has to keep his own weapon, unlike
        // the hair, whose own part is hidden under the crown.
        showcase.Wear((int)ZqPartType.Weapon, 1);
        WaitFor(showcase);
        var hair = captain.Find("Rig/Rider/Hips/Head/Hair")!;
        Assert.Equal((false, true), (hair.Find("Own")!.Object.IsActive, hair.Find($"{Crown}")!.Object.IsActive));
        Assert.True(captain.Find("Rig/Rider/Hips/Right/Weapon/Own")!.Object.IsActive);
        Assert.True(captain.Find("Rig/Rider")!.LocalPosition.Y > 0);

        var other = New<Showcase>();
        other.ShowFish(Leviathan);
        WaitFor(other);
        Assert.Equal(["Leviathan"], OnShow("Monster/MonsterExhibition/Monster", other));
        Assert.True(captain.Object.IsActiveInHierarchy);
        Assert.NotSame(showcase.Texture, other.Texture);
        // The other model stands more than a whole picture's width to either side of what the
        // first camera sees, so neither can slip into the wrong picture.
        Assert.False(Exhibition.camera.WorldToViewport(other.Model!.Position).X is > -1 and < 2);
        // Kept because the showcase is about to be destroyed, while its stage has to be switched
        // off and used again.
        var second = other.Exhibition!;
        other.Object.Destroy();
        WaitFor(showcase);
        Assert.False(second.father!.IsActive);

        // Its stages go on to the next one, empty.
        other = New<Showcase>();
        other.ShowFish(Clownfish);
        WaitFor(other);
        // The stage is the same object as before, and the Leviathan from its last use must not be
        // on it.
        Assert.Same(second, other.Exhibition);
        Assert.Equal(["Clownfish"], OnShow("Monster/MonsterExhibition/Monster", other));

        NylUiMgr.Instance.Hide(Profile);
        _game.RunFrames(3);
        Assert.False(Exhibition.father!.IsActive);
        // The stage goes dark first and the captain is destroyed some time later, so this waits
        // for him and not for a fixed number of frames.
        _game.RunUntil(() => !captain.Exists());
        Assert.Equal(ExhibitionModelType.None, Exhibition.curShowType);
        Assert.Empty(_game.Errors);
    }

    [Fact]
    public void Models_are_kept_by_their_id_and_the_last_wish_counts()
    {
        Start();
        var fish = Staged<NylUiCustomCopyModelShow>();
        fish.LoadShowModel(Leviathan);
        fish.LoadShowModel(Clownfish);
        fish.LoadShowModel(Leviathan);
        // Three wishes for two models leave two children, as the Leviathan is not loaded twice.
        // The last wish decides which one is seen, whatever order they arrive in.
        _game.RunUntil(() => fish.target?.Parent!.ChildCount == 2);
        Assert.Equal(["Leviathan"], OnShow("Monster/MonsterExhibition/Monster"));
        // No frame passes before the check, since a kept model only has to be switched on.
        fish.LoadShowModel(Clownfish);
        Assert.Equal(["Clownfish"], OnShow("Monster/MonsterExhibition/Monster"));

        const int Plant = 205999;
        var plants = Staged<NylUiPlantModelShow>();
        plants.LoadShowModel(Plant);
        Assert.Single(_game.Lines, line => line.Contains($"植物 Id:{Plant}模型不存在"));
        Config_Props.Datas[Plant] = new Config_Props { ModelPath = "Fish/Manta" };
        plants.LoadShowModel(Plant);
        _game.RunUntil(() => plants.target != null);
        // Clearing a kind that is not on show must leave the plant alone.
        Exhibition.Clear(ExhibitionModelType.Monster);
        Assert.Equal(ExhibitionModelType.Plant, Exhibition.curShowType);

        var talk = Staged<NylUiTalkModelShow>();
        talk.LoadShowRoleModel();
        talk.LoadShowModel(7, "Fish/Manta", Vector3.One, "Dead", false);
        _game.RunUntil(() => talk.target?.Parent!.ChildCount == 2);
        // The parent is taken before the event, because the event removes the model through which
        // it is found.
        var stage = talk.target!.Parent!;
        Assert.Equal((Vector3.One, "Dead"), (talk.target.LocalPosition, talk.target.Object.GetComponentBelow<Animator>()!.CurrentState.Name));
        NylEventTrigger.Diepatch(EventTriggerType.EnterWorldScene);
        _game.RunFrame();
        // Entering the world drops the model that was loaded by path and keeps the role.
        Assert.Equal((1, "Captain"), (stage.ChildCount, stage.GetChild(0).Name));
    }

    [Fact]
    public void A_showcase_that_was_closed_while_it_loaded_or_lacks_its_model_leaves_nothing_in_the_next_picture()
    {
        const string anchor = "Monster/MonsterExhibition/Monster";
        Start();
        var (first, second) = (New<Showcase>(), New<Showcase>());
        first.ShowFish(Clownfish);
        // Closed while the load is still under way. The model arrives all the same, but its stage
        // has to stay dark.
        first.Object.IsActive = false;
        _game.RunUntil(() => first.Model != null);
        second.ShowFish(Leviathan);
        WaitFor(second);
        Assert.Equal(["Leviathan"], OnShow(anchor, second));
        Assert.False(first.Exhibition!.father!.IsActive);

        // There is no model for 77. The second stage goes dark, and this accounts for the single
        // error expected at the end.
        second.ShowFish(77);
        first.Object.IsActive = true;
        first.ShowFish(Clownfish);
        WaitFor(first);
        Assert.Equal(["Clownfish"], OnShow(anchor, first));
        Assert.False(second.Exhibition!.father!.IsActive);
        // Giving up the second showcase must not take the picture of the first with it.
        second.Object.Destroy();
        _game.RunFrames(3);
        WaitFor(first);
        Assert.Single(_game.Errors);
    }

    [Fact]
    public void Of_two_characters_asked_for_at_once_the_second_is_shown()
    {
        Start();
        const int Other = 205011;
        // The prefab differs from the captain's, so the name Manta tells which of the two wishes
        // has won.
        Config_UnitsBasis.Datas[Other] = new Config_UnitsBasis { Multiple = 7, BattlePrefab = new() { Path = "Fish/Manta" } };
        var role = Staged<NylUiRoleModelShow>();
        role.OnLoadHeroModel(Captain, true);
        role.OnLoadHeroModel(Other, true);
        _game.RunUntil(() => role.Target.Exists() && role.Target.Name == "Manta");
        var shown = role.Target;
        // Asking for the character already shown must not load a new copy, so the same object has
        // to remain.
        role.OnLoadHeroModel(Other, true);
        _game.RunFrames(3);
        Assert.Same(shown, role.Target.OrNone());
        Assert.Equal((Other, 7), (NylGameCore.Instance!.PlayerId, NylLuaUtils.GetMaxMultiple()));
        // With false the character is taken away: the id goes back to 0 and the object is gone a
        // frame later.
        role.OnLoadHeroModel(Other, false);
        _game.RunFrame();
        Assert.Equal((0, false), (role.HeroId, shown.Exists()));
    }

    [Fact]
    public void The_end_of_a_run_ends_nothing_else_that_the_captain_does()
    {
        Start();
        SceneObject? captain = null;
        NylGameCore.Instance!.ExplorerMgr.LoadNoSync<SceneObject>("Model/Captain/Captain", template => captain = template!.Copy());
        var animator = captain!.GetComponent<Animator>()!;
        // Set once for the three states. Run has to give way to Idle, while Attack and Die must
        // not be cut short by it.
        animator.SetBool("StopRun", true);
        foreach (var (played, after) in (ReadOnlySpan<(string, string)>)[("Run", "Idle"), ("Attack", "Attack"), ("Die", "Die")])
        {
            animator.Play(played, 0, 0);
            _game.RunFrames(15);
            Assert.Equal(after, animator.CurrentState.Name);
        }
    }

    static T New<T>()
        where T : Component, new()
    {
        var image = new SceneObject("image", NylUiMgr.Instance.GetViewRoot(ZqUILayer.Popup), rect: true) { Layer = Layers.Number("UI") };
        return image.AddComponent<T>();
    }

    /// <summary>
    /// Inactive bodies are left out, so models that are kept but hidden do not count. Without a
    /// showcase, or before it has a stage, the shared stage is searched.
    /// </summary>
    static List<string> OnShow(string anchor, Showcase? showcase = null) =>
        [.. (showcase?.Exhibition ?? Exhibition).father!.Transform.Find(anchor)!.Object.GetComponentsBelow<Capsule>(includeInactive: false).Select(body => body.Name)];

    void Start()
    {
        bool hasEntered = false;
        _game.RunToLogin();
        // Listens before the lobby is entered, or the event could pass unnoticed and the wait
        // below would not end.
        NylEventTrigger.AddListener(EventTriggerType.EnterWorldScene, _ => hasEntered = true);
        _game.EnterLobby();
        _game.RunUntil(() => hasEntered);
        _game.RunFrames(3);
    }

    T Staged<T>()
        where T : NylExhibitionBase, new()
    {
        var showcase = New<T>();
        bool isReady = false;
        // Models can be asked for once this has called back, so callers get the component only
        // then.
        showcase.LoadAssetBundle(() => isReady = true);
        _game.RunUntil(() => isReady);
        return showcase;
    }

    /// <summary>Until its model is on show, with all its parts within the picture.</summary>
    Transform WaitFor(Showcase showcase)
    {
        _game.RunUntil(() => showcase.Model is { Object.IsActiveInHierarchy: true });
        // Gives the model and camera time to settle before the parts are measured.
        _game.RunFrames(20);
        foreach (var part in showcase.Model!.Object.GetComponentsBelow<ModelVisual>(includeInactive: false))
        {
            // Viewport coordinates run from 0 to 1 across the picture, and a positive Z lies in
            // front of the camera. The middle of each visible part is tested, not its outline.
            var place = showcase.Exhibition!.camera!.WorldToViewport(part.Transform.ToWorld(part.Model!.Center));
            Assert.True(place is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 }, $"{part.Name} is at {place}");
        }
        return showcase.Model;
    }
}
