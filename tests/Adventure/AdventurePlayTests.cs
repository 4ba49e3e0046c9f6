/*
 * Runs the client against a server in the same process and checks what the player sees, through
 * keys, clicks and the texts of the views. A test enters the lobby, sets out for the cove with
 * SetOut and then advances with Play, which runs frames and moves the server's clock until a
 * condition holds. Scene and Captain are of use only once a scene is loaded, so that order
 * matters. Where a rule depends on the order of messages, the test hands them straight to the
 * receiving entity; where it needs company, a RawClient plays the second player.
 */
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Server;
using Oxnyl.Tests.GameWorld;
using Oxnyl.Tests.Server;
using Xunit;
using ZqNetWork;
using static Oxnyl.Tests.Adventure.BattleFixture;
using static Oxnyl.Tests.ClientFixture;
using MsgId = Q7GameMessage.MsgId;

namespace Oxnyl.Tests.Adventure;

/// <summary>The game played through its keys and screens. The server's clock goes with the game's, frame by frame.</summary>
public sealed class AdventurePlayTests : IDisposable
{
    /// <summary>
    /// Ids of views, as TextOf, Click, Find and IsShown take them; the paths beside them in the
    /// tests are relative to the view.
    /// </summary>
    const int Controls = 2031, Hud = 4031, Offer = 280031, Arena = 281031, Outcome = 282031;

    /// <summary>
    /// xUnit creates the class anew for each test case, so no case inherits a game or server from
    /// another. Seed and starting time are fixed, and the server's clock moves on when Hurry is
    /// called.
    /// </summary>
    readonly ClientFixture _game = new(server: new ServerOptions { Seed = 2, StoppedAt = DateTimeOffset.UnixEpoch.AddYears(60) });

    /// <summary>
    /// Looked up at each use, because travelling replaces the scene. The cast throws if the current
    /// scene is of another kind.
    /// </summary>
    static AdventureScene Scene => (AdventureScene)Stage.Game.SceneMgr.currentScene!;

    static NylUnit Captain => Stage.Master;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_cove_is_won_by_hand_and_begins_anew_at_the_next_visit()
    {
        _game.EnterLobby();
        SetOut();
        _game.RunUntil(() => Gate.Instance.PlayerAvatar!.FightValue == 100);
        Assert.Equal("2", _game.TextOf(Controls, "Heal/consumption/gemNun/gemNum"));
        WalkIntoWave(4);
        Assert.True(NylCamController.Instance!.Transform.Position.X > 5);

        // The skill on key 3 is used only when a crab is within 3, so that the damage expected
        // below can come about.
        Play(() => NylFactoryMgr.monsterComponents.Exists(crab => NylEngineCommon.GetHorizontalDis(crab, Captain) < 3));
        _game.Input.Type("3");
        Play(() => _game.TextOf(Controls, "C/cooling/1") == "12");
        Play(() => NylFactoryMgr.monsterComponents.Exists(crab => crab.Hp < crab.MaxHp));
        // The key is typed before each step, since one blow does not clear the wave.
        Play(() => Scene.Cleared == 1, () => _game.Input.Type(" "));
        Assert.Equal(4, Scene.Kills);

        WalkIntoWave(4);
        // The life is lowered on the server, which decides the fight here; with 1 left, the next
        // blow that hurts fells him.
        _game.OnServer((world, role) => world.Feature<Battles>().HeroOf(role)!.Attributes.Hp = 1);
        Play(() => IsShown(Hud, "Fallen"));
        _game.Click(Hud, "Fallen/Way2/Go");
        // Way2 brings him back near the start with 500 life, half of the 1000 that is his maximum.
        // The wave he fell to must still stand there with its four crabs.
        Play(() => Captain.Hp == 500 && Captain.NetPosition.X < 1);
        Play(() => IsShown(Hud, "Onward") && Scene.Monsters == 4);

        MakeMighty();
        _game.Click(Controls, "Auto");
        // A press during one of its blows is not lost.
        Play(() => Captain.GetCustomComponent<NylSkillMgr>()!.CurrentSkill is { IsBreak: false, AttackType: ZqSkillAttackType.Normel });
        _game.Input.Type("2");
        Play(() => _game.TextOf(Controls, "B/cooling/1") != "");
        Play(() => Scene.Cleared == 2);
        // With half of his life he has taken balm by himself.
        Assert.True(Captain.Hp > 500);
        // He goes on by himself, too.
        Play(() => Scene.Cleared == 3 && Find(Hud, "Drops/Lying") != null);
        // While loot is lying about, leaving asks first and mentions the treasure. Cancelling must
        // keep him in the scene, so that the outcome can still appear.
        _game.Input.Press(ControlKeys.Escape);
        Play(() => Says(Prompt, "treasure"));
        _game.Click(Prompt, "CANCEL");
        Play(() => NylUiMgr.Instance.GetViewActive(Outcome));
        Assert.True(Gate.Instance.PlayerAvatar!.GambleGold > 20_800);
        Assert.False(Captain.GetCustomComponent<NylAutoAttack>()!.AutoAttack, "he would still buy balm");
        Assert.False(NylUiMgr.Instance.GetViewTransform(Controls)!.Find("Auto/Dial")!.Object.IsActive);
        _game.Input.Press(ControlKeys.Enter);
        _game.RunUntil(() => Stage.IsIn(Stage.Lobby));

        SetOut(() => _game.TextOf(Offer, "Panel/Records/First/Names").StartsWith("Visitor"));
        // Opened before the walk, so that the completions which the first wave of this visit
        // brings are counted.
        using var completed = new Raised(EventTriggerType.TriggerComplete);
        WalkIntoWave(4);
        // Cleared is back at 0 although the visit before ended at 3: progress belongs to the visit
        // and not to the player.
        Assert.Equal((0, 4, 1000), (Scene.Cleared, completed.Count, Captain.MaxHp));
        Stage.AssertNone(_game.Errors);
    }

    [Fact]
    public void Healing_that_cannot_be_paid_says_so_and_does_not_begin_to_cool()
    {
        _game.EnterLobby();
        SetOut();
        // The first pass has 0 gems and 2 gold, the second 2 gems and 0 gold. Healing costs 2
        // gems, so the first must leave the cooling text empty and the second must fill it, while
        // the message begins alike in both.
        foreach (int gems in new[] { 0, 2 })
        {
            (Gate.Instance.PlayerAvatar!.GambleGem, Gate.Instance.PlayerAvatar.GambleGold) = (gems, 2 - gems);
            _game.Click(Controls, "Heal");
            Play(() => _game.TextOf(Tip, "Panel/Message").StartsWith("You have no balm"));
            Assert.Equal(gems == 0, _game.TextOf(Controls, "Heal/cooling/1") == "");
        }
    }

    [Fact]
    public void A_latecomer_sees_the_other_walk_and_fight_and_goes_on_alone_when_he_has_left()
    {
        using var other = MeetFirstWave();
        _game.EnterLobby();
        SetOut();
        // The wave was called before this player came, so the crabs and the resting friend can be
        // known to him only from what the server tells newcomers.
        Play(() => Stage.Unit(other.RoleGuid) is { isRest: true } && Scene.Monsters == 4);
        var friend = Stage.Unit(other.RoleGuid)!;

        other.Call(MsgId.CcCharacterRun, new Q7GameMessage.CharacterRunReq { Run = true, Direction = Stage.At(1, 0), Postion = Stage.At(10, 0) });
        // The friend has sent one message, from x = 10. That he passes 11 shows that his unit
        // keeps walking here between messages.
        Play(() => friend.NetPosition.X > 11);
        // Run is left out and is therefore false, as protobuf has it: he stops, and x = 12 is
        // where his unit must settle.
        other.Call(MsgId.CcCharacterRun, new Q7GameMessage.CharacterRunReq { Direction = Stage.At(1, 0), Postion = Stage.At(12, 0) });
        Cast(other, Harpoon);
        var crab = NylFactoryMgr.monsterComponents[0];
        other.Call(crab.NetId, MsgId.CcMakeDamage, new Q7GameMessage.MakeDamageReq { SkillId = Harpoon });
        other.Settle();
        Play(() => crab.Hp < crab.MaxHp && friend.GetCustomComponent<NylAnimatorMgr>()!.IsName("Attack", 0));
        Play(() => Math.Abs(friend.NetPosition.X - 12) < 0.2);

        _game.Input.Hold(Vector2.UnitX);
        Play(() => Captain.NetPosition.X > 2);
        _game.Input.Hold(default);
        List<bool> runs = [];
        // Collects what the other client is told of the captain's running. The pattern wants at
        // least two reports, the first of a start and the last of a stop, with anything between
        // them.
        Play(() => runs is [true, .., false], () => runs.AddRange(other.Settle()
            .Where(told => told.Id == MsgId.CcCharacterRun && told.EntityId == Captain.NetId)
            .Select(told => Q7GameMessage.CharacterRunResp.Parser.ParseFrom(told.Body).Run)));

        // The captain has to go on without him, so he leaves here already; the using at the top
        // then disposes him a second time.
        other.Dispose();
        Play(() => !friend.Exists());
        MakeMighty();
        _game.Click(Controls, "Lock");
        // Touching himself must not make the captain his own target. The lock then has to find
        // another, and setting it again must not lose that one.
        NylEventTrigger.Diepatch(EventTriggerType.TouchTarget, Captain);
        var auto = Captain.GetCustomComponent<NylAutoAttack>()!;
        Assert.NotSame(Captain, auto.lockTarget);
        Play(() => auto.lockTarget != null);
        auto.OnSettingLockTarget(true, 0);
        Assert.NotNull(auto.lockTarget);
        Play(() => Scene.Cleared == 1);
        WalkIntoWave(4);
        Stage.AssertNone(_game.Errors);
    }

    [Fact]
    public void A_latecomer_is_not_told_of_waves_that_others_have_won()
    {
        using var other = MeetFirstWave();
        var world = _game.Server.World;
        // The test's thread reaches into the server's world, so it takes the world's lock to keep
        // the server from working on it meanwhile.
        lock (world.Sync)
        {
            var hero = world.Feature<Battles>().HeroOf(world.Roles.Find(other.RoleGuid)!)!;
            hero.Attributes.MinAttack = hero.Attributes.MaxAttack = 5000;
            // ToList makes a copy to walk over, so that foes which drop out of the battle when
            // struck do not disturb the loop. With 5000 attack the wave is won before the game
            // enters.
            hero.Battle.Foes.ToList().ForEach(foe => hero.Battle.Strike(hero, foe, world.Tables.Row<Config_UnitsSkillBasis>(Harpoon)!));
        }
        _game.EnterLobby();
        SetOut();
        Play(() => _game.TextOf(Hud, "Goal/Label").StartsWith("Wave 2"));
        // The goal already speaks of wave 2, but the banner would announce a victory that this
        // player had no part in.
        Assert.NotEqual("Wave cleared!", _game.TextOf(Hud, "Banner"));
    }

    [Fact]
    public void One_who_was_first_in_an_area_and_is_cut_off_does_not_hold_its_wave_back()
    {
        using var other = RawClient.Enter(_game.Server, "first");
        other.Travel(Cove);
        _game.EnterLobby();
        SetOut();
        // He runs into the area first but, unlike in MeetFirstWave, never asks for the trigger.
        // The wave is thus still to be called when his connection ends.
        other.Call(MsgId.CcCharacterRun, new Q7GameMessage.CharacterRunReq { Run = true, Direction = Stage.At(1, 0), Postion = Stage.At(0, 0) });
        // While his unit is not known the left side is null, and null > 8 is false, so the wait
        // also covers his arrival.
        Play(() => Stage.Unit(other.RoleGuid)?.NetPosition.X > 8);
        _game.Input.Hold(Vector2.UnitX);
        Play(() => Captain.NetPosition.X > 8);
        _game.Input.Hold(default);
        other.Dispose();
        Play(() => Scene.Monsters == 4);
    }

    [Fact]
    public void The_cove_is_won_without_any_server()
    {
        // Nothing of the last player may be left over.
        _game.EnterLobby();
        // Plays with the server first, so that the practice that follows would show anything that
        // stays behind from that player.
        _game.RunUntil(() => Stage.IsIn(Stage.Lobby));
        Stage.Game.SceneMgr.BackToChose();
        _game.Await(LoginView);
        _game.Click(LoginView, "Practise");
        _game.RunUntil(() => Stage.Game.SceneMgr.IsLoadOver && NylCamController.Instance!.mCam.Enabled);
        Assert.Equal((0, 5), (Captain.NetId, Captain.GetCustomComponent<NylMoveMgr>()!.Speed));
        WalkIntoWave(4);
        Play(() => Captain.Hp < Captain.MaxHp);
        // Without a server the client's unit holds the life itself, so it is set there and not
        // through OnServer.
        Captain.Hp = 1;
        Play(() => IsShown(Hud, "Fallen"));
        _game.Click(Hud, "Fallen/Way1/Go");
        // Way1 restores the full life, and within the click: no frame is run before the check.
        // Way2 in the first test gave half.
        Assert.Equal(Captain.MaxHp, Captain.Hp);

        // Among the crabs, where one blow follows the other and the balm has to find its gap.
        _game.Click(Controls, "Auto");
        Play(() => Captain.GetCustomComponent<NylSkillMgr>()!.CurrentSkill is { IsBreak: false, AttackType: ZqSkillAttackType.Normel });
        // Half of the life makes him take balm. Above 600 with one buff shows that the balm works,
        // though it was due in the middle of a blow.
        Captain.Hp = 500;
        Play(() => Captain.Hp > 600 && Captain.GetCustomComponent<NylBuffMgr>()!.BuffList.Count == 1);

        // The numbers are the sizes of the waves still to come. The first pass clears the wave at
        // hand and walks into 4, the second into 3, and the 0 ends the loop after the last wave.
        foreach (int next in (int[])[4, 3, 0])
        {
            Play(() => Scene.Monsters == 0, () => NylFactoryMgr.monsterComponents.ForEach(monster => monster.Hp = 1));
            if (next > 0)
                WalkIntoWave(next);
        }
        Play(() => NylUiMgr.Instance.GetViewActive(Outcome));
        _game.RunUntil(() => !_game.Server.World.Roles.Playing.Any());
        _game.Click(Outcome, "Panel/Leave");
        _game.EnterLobby();
        // Back with the server the flag is false, whatever its name suggests. Play relies on this
        // to tell a game with a server from one without.
        Assert.False(Stage.Game.NetMgr.IsConnectedToInternet);
        Stage.AssertNone(_game.Errors);
    }

    [Fact]
    public void A_match_is_found_fought_and_paid_through_the_screens()
    {
        _game.EnterLobby();
        _game.Open("Left/Arena", Arena);
        _game.Click(Arena, "Panel/Arena/Go");
        Play(() => Stage.IsIn(281001));
        MakeMighty();
        _game.Click(Controls, "Auto");
        Play(() => IsShown(Hud, "Choice"));
        // The button is a toggle: automatic fighting goes off here, so that the choice is made by
        // hand, and on again once the prize is shown.
        _game.Click(Controls, "Auto");
        _game.Click(Hud, "Tide Lance");
        Play(() => IsShown(Controls, "Prize") && !IsShown(Hud, "Choice"));
        _game.Click(Controls, "Auto");
        Play(() => NylUiMgr.Instance.GetViewActive(Outcome));
        Assert.Equal("Victory!", _game.TextOf(Outcome, "Panel/Ribbon/Title"));
        // Nothing is clicked on the outcome, so the way back to the lobby has to come by itself.
        Play(() => Stage.IsIn(Stage.Lobby));
        _game.Open("Left/Arena", Arena);
        _game.RunUntil(() => _game.TextOf(Arena, "Panel/Arena/Facts/Values").Contains("\n1\n1\n1\n"));
        // Two runes must be in the bag after the one match.
        Assert.Equal(2, Gate.Instance.PlayerAvatar!.ArenaData!.RuneBag.Values.Sum());
        Stage.AssertNone(_game.Errors);
    }

    [Fact]
    public void The_screens_show_what_the_servers_say_of_a_fight_and_no_more()
    {
        _game.EnterLobby();
        SetOut();
        var avatar = Gate.Instance.PlayerAvatar!;
        // Neither result is a hit: each must show its word on the screen, and the captain must not
        // play the animation of being hurt.
        foreach (string result in (string[])["Miss", "Immune"])
        {
            avatar.Receive(MsgId.CcRecvDamage, new Q7GameMessage.MakeDamageResp { AtkRetType = (int)Enum.Parse<Q7GameMessage.ZqAtkRetType>(result) });
            Play(() => NylUiMgr.Instance.GetViewRoot(ZqUILayer.Window)!.Object.GetComponentsBelow<Text>().Any(text => text.Content == result));
            Assert.False(Captain.GetCustomComponent<NylAnimatorMgr>()!.IsName("Hurt", 0));
        }
        Gate.Instance.Receive(MsgId.CcDropItemSync, new Q7GameMessage.CC_DropItemSync { DropItem = new() { Guid = 1, ItemId = 1001, ItemCount = 1 } });
        Play(() => Find(Hud, "Drops/Lying") != null);

        Gate.Instance.Receive(MsgId.CcPoisonNpcSync, new Q7GameMessage.CC_ArenaPoisonNpcListSync { PoisonNpcList = { 0 } });
        Assert.Equal("", _game.TextOf(Hud, "Banner"));
        avatar.Receive(MsgId.CcArenaSkillChoiceSync, new Q7GameMessage.CC_SyncArenaSkillChoice
        {
            SkillChoices = { new Q7GameMessage.PbArenaSkillChoiceInfo { SkillIds = { 285001, 286001 } }, new Q7GameMessage.PbArenaSkillChoiceInfo { SkillIds = { 222001 } } },
        });
        // The first choice offers two skills and the second one, so 2 + 1 makes three rows.
        Play(() => Rows(Hud, "Choice/List/Grid").Count == 3);
        _game.OnServer((world, role) => world.Belongings.Give(role, new Goods(280001, 3)));
        Play(() => _game.TextOf(Controls, "Heal/consumption/propsNum") == "3");

        avatar.Receive(MsgId.CbRoomBattleEndResultSync, new Q7GameMessage.CB_RoomBattleEndResultSync { BattleResult = (int)Q7GameMessage.ZqBattleResult.Lost });
        Play(() => _game.TextOf(Outcome, "Panel/Ribbon/Title") == "Defeat");
        Stage.AssertNone(_game.Errors);
    }

    /// <summary>
    /// A blow takes 60 of the 100 life. With 0 left it is a kill in either order of the messages;
    /// with 40 left the crab lives and nothing may count.
    /// </summary>
    [Theory]
    [InlineData(false, 0, 1)]
    [InlineData(true, 0, 1)]
    [InlineData(true, 40, 0)]
    public void A_kill_counts_whichever_of_blow_and_life_is_told_first(bool isLifeFirst, int life, int kills)
    {
        _game.EnterLobby();
        SetOut();
        var crab = MeetCrab();
        if (isLifeFirst)
            TellLife(crab, life);
        Strike(crab, Self.Guid);
        if (!isLifeFirst)
            TellLife(crab, life);
        // Both messages come before this single frame, so the scene has to join them within it.
        _game.RunFrame();
        Assert.Equal(kills, Scene.Kills);
    }

    [Fact]
    public void A_kill_of_which_only_the_death_is_told_counts_for_whoever_struck_last()
    {
        _game.EnterLobby();
        SetOut();
        // The captain strikes in both passes, but in the first player 5 strikes after him. Only
        // the second death is his, which makes the sum 1.
        foreach (long last in (long[])[5, Self.Guid])
        {
            var crab = MeetCrab();
            Strike(crab, Self.Guid);
            Strike(crab, last);
            Gate.Instance.Receive(MsgId.CcMonsterDeadSync, new Q7GameMessage.MonsterDeadSync { Guid = crab.ID, Postion = new() });
            // MeetCrab waits for exactly one monster, so the dead crab has to be gone before the
            // next pass.
            Play(() => Scene.Monsters == 0);
        }
        Assert.Equal(1, Scene.Kills);
    }

    [Fact]
    public void What_leaves_alive_or_falls_to_another_player_is_no_kill()
    {
        _game.EnterLobby();
        SetOut();
        var crab = MeetCrab();
        Strike(crab, Self.Guid);
        // The crab leaves the world with no word of its death, so the captain's blow on it earns
        // nothing.
        Gate.Instance.Receive(MsgId.CcPshOnPlayerLeaveWorld, new Q7GameMessage.CharacterLeave { Guid = crab.ID });
        Play(() => Scene.Monsters == 0);
        crab = MeetCrab();
        Strike(crab, Self.Guid);
        TellLife(crab, 0);
        // Up to here it goes as in the first case of the theory above, which counts a kill after
        // this frame. The blow of player 5 that is told later must leave the count at 0.
        _game.RunFrame();
        Strike(crab, 5);
        _game.RunFrame();
        Assert.Equal(0, Scene.Kills);
    }

    [Fact]
    public void The_camera_finds_back_from_a_place_that_is_no_number()
    {
        _game.EnterLobby();
        SetOut();
        // Whatever is added to NaN stays NaN, so a camera that moves on from its last position
        // would never recover by itself. The 2 gives it a sound place to return to.
        foreach (float x in (float[])[float.NaN, 2])
        {
            Self.Receive(MsgId.CcPshOnUpdatePosDir, new Q7GameMessage.CC_UpdatePostionSync { Postion = Stage.At(x, 0) });
            _game.Run(0.5);
        }
        Assert.True(float.IsFinite(NylCamController.Instance!.Transform.Position.X));
    }

    [Fact]
    public void The_dice_fall_for_one_thing_after_the_other()
    {
        _game.EnterLobby();
        SetOut();
        // Things 1 and 3 are the same item and thing 2 is another, so a change of the name shows
        // that the panel has moved on.
        foreach (var (guid, item) in (List<(long, int)>)[(1, 1001), (2, 1002), (3, 1001)])
        {
            Gate.Instance.Receive(MsgId.CcDropItemSync, new Q7GameMessage.CC_DropItemSync
            {
                DropItem = new() { Guid = guid, ItemId = item, ItemCount = 1, PickType = (int)ZqDropPickType.LuckyDicePick, CanPickGuids = { Self.Guid, 5 } },
            });
        }
        string first = _game.TextOf(Hud, "Dice/Name");
        // The result for thing 2 comes while thing 1 is still on show. It must not push that
        // aside, but be kept until its turn, when the 70 appears.
        Gate.Instance.Receive(MsgId.CcDiceForDropItemResultSync, new Q7GameMessage.CC_DiceForDropItemResultSync { ItemGuid = 2, RoleGuid = 5, DiceNum = 70 });
        _game.Run(3);
        Assert.Equal(first, _game.TextOf(Hud, "Dice/Name"));
        _game.Click(Hud, "Dice/Roll");
        Gate.Instance.Receive(MsgId.CcDropItemDisappear, new Q7GameMessage.CC_DropItemDisappear { ItemGuid = 1, PickPlayerGuid = Self.Guid });
        Assert.Equal("You got it.", _game.TextOf(Hud, "Dice/Throws"));
        _game.RunUntil(() => _game.TextOf(Hud, "Dice/Throws") == "Somebody won with 70.");
        Assert.NotEqual(first, _game.TextOf(Hud, "Dice/Name"));
        // PickPlayerGuid is left out and so is 0, which stands for nobody having picked it up.
        Gate.Instance.Receive(MsgId.CcDropItemDisappear, new Q7GameMessage.CC_DropItemDisappear { ItemGuid = 3 });
        _game.RunUntil(() => _game.TextOf(Hud, "Dice/Throws") == "Nobody got it.");
        Assert.False(Find(Hud, "Dice/Roll")!.GetComponent<Button>()!.Interactable);
        _game.RunUntil(() => !IsShown(Hud, "Dice"));
    }

    [Fact]
    public void What_the_servers_say_of_a_match_counts_also_while_its_scene_loads()
    {
        _game.EnterLobby();
        // Alters the row in the client's own table; the server goes on treating the cove as it
        // did.
        Config_Scene.GetData(Cove)!.SceneType = ZqSceneType.PvpScene;
        _game.OnServer((world, role) => world.Rooms.Travel(role.Player!, Cove));
        // Waits just until the scene is named, not until it is loaded, so that the next message
        // arrives in the midst of loading.
        _game.RunUntil(() => Stage.Game.SceneMgr.SceneDeploy?.UID == Cove);
        Self.Receive(MsgId.CbChaosArenaStateSync, new Q7GameMessage.BC_ChaosArenaStateSync { State = (int)Q7GameMessage.ZqChaosArenaState.Fighting, LastSeconds = 100 });
        _game.RunUntil(() => _game.TextOf(Hud, "Goal/Label").Contains("standing"));
        Self.Receive(MsgId.CcArenaFinishSync, new Q7GameMessage.CC_ArenaFinishSync { Rank = 6 });
        _game.RunUntil(() => _game.TextOf(Outcome, "Panel/Ribbon/Title") == "Place 6");
    }

    [Fact]
    public void A_level_loads_without_its_triggers_and_each_kind_of_scene_has_its_view()
    {
        _game.EnterLobby();
        _game.RunUntil(() => Stage.IsIn(Stage.Lobby));
        foreach (var (id, type, view, text, shown) in (List<(int, ZqSceneType, int, string, string)>)
            [(289001, ZqSceneType.EnvelopeBattleScene, 36031, "Envelopes/Amount", "0"), (288001, ZqSceneType.MinGameScene, 137031, "Title/Name", "Crab Cove")])
        {
            var row = Config_Scene.ClonedData(Cove)!;
            (row.UID, row.SceneType, row.TriggerGroup) = (id, type, "Nowhere");
            // Both sides look scenes up in tables of their own, so the new row has to go into the
            // client's here and into the server's below before anyone can travel there.
            Stage.Put(row);
            _game.OnServer((world, role) =>
            {
                world.Tables.Set(row);
                world.Rooms.Travel(role.Player!, id);
            });
            _game.RunUntil(() => Stage.IsIn(id) && NylUiMgr.Instance.GetViewActive(view));
            Assert.Equal(shown, _game.TextOf(view, text));
        }
        Assert.Contains(NylUiMgr.Instance.GetViewTransform(137031)!.Object.GetComponentsBelow<Text>(), text => text.Content.StartsWith("Visitor"));
        // Both rows name a trigger group that does not exist, yet the list must hold exactly this
        // one line.
        Assert.Equal(["Error: OnParsingTrigger:Nowhere"], _game.Errors);
    }

    /// <summary>
    /// The view must exist and have the path; otherwise this throws instead of returning false.
    /// </summary>
    static bool IsShown(int view, string path) => NylUiMgr.Instance.GetViewTransform(view)!.Find(path)!.Object.IsActive;

    static void Strike(Avatar monster, long attacker) => monster.Receive(MsgId.CcRecvDamage,
        new Q7GameMessage.MakeDamageResp { Attacker = attacker, Damage = 60, AtkRetType = (int)Q7GameMessage.ZqAtkRetType.Hit });

    static void TellLife(Avatar monster, int life)
    {
        var left = new Q7GameMessage.PbAttrInfo { MaxHp = 100, Hp = life };
        monster.Receive(MsgId.CcCharacterAttrSync, new Q7GameMessage.CC_CharacterAttrSync { AttrInfo = left, AttrBaseInfo = left });
    }

    /// <summary>
    /// Puts one crab into the battle on the server and returns the client's entity for it. It waits
    /// until there is exactly one monster and that one rests, so earlier crabs must be gone.
    /// </summary>
    Avatar MeetCrab()
    {
        _game.OnServer((world, role) => world.Feature<Battles>().HeroOf(role)!.Battle.Add(Crab, new(5, 0), 0));
        Play(() => NylFactoryMgr.monsterComponents is [{ isRest: true }]);
        return (Avatar)Gate.Instance.FindEntity(NylFactoryMgr.monsterComponents[0].NetId)!;
    }

    /// <summary>Another player, who has gone ahead and called the first wave.</summary>
    RawClient MeetFirstWave()
    {
        var other = RawClient.Enter(_game.Server, "first");
        other.Travel(Cove);
        Walk(other, 6);
        // He asks for the trigger himself, as a raw client has no scene that would do it on the
        // way.
        other.Ask(MsgId.CcTriggerOff, new Q7GameMessage.CellTriggerOffReq { TriggerId = 280101 });
        Walk(other, 10);
        other.Settle();
        // The server's clock does not run by itself, so a second is added by hand to let the wave
        // come.
        _game.Server.World.Hurry(TimeSpan.FromSeconds(1));
        return other;
    }

    /// <summary>
    /// Without a condition the wait is over at once. It returns when the attack button is shown,
    /// not merely when the scene has changed, so that callers may use the controls straight away.
    /// </summary>
    void SetOut(Func<bool>? isOffered = null)
    {
        _game.Open("Left/Adventure", Offer);
        _game.RunUntil(isOffered ?? (() => true));
        _game.Click(Offer, "Panel/Go");
        _game.RunUntil(() => Stage.IsIn(Cove) && IsShown(Controls, "Attack"));
    }

    /// <summary>
    /// Works on the server's hero, so he must be in a battle already. The high defence keeps him
    /// alive as the high attack ends fights soon.
    /// </summary>
    void MakeMighty() => _game.OnServer((world, role) =>
    {
        var attributes = world.Feature<Battles>().HeroOf(role)!.Attributes;
        attributes.MinAttack = attributes.MaxAttack = attributes.PhyDefence = 5000;
    });

    /// <summary>
    /// Walks along x until the number of monsters is exactly the one given, then lets go, or he
    /// would keep running. A wave of another size makes the wait fail.
    /// </summary>
    void WalkIntoWave(int monsters)
    {
        _game.Input.Hold(Vector2.UnitX);
        Play(() => Scene.Monsters == monsters);
        _game.Input.Hold(default);
    }

    /// <summary>
    /// The parameter what receives the source text of the condition from the compiler, so a failed
    /// wait names what it waited for.
    /// </summary>
    void Play(Func<bool> isOver, Action? each = null, [System.Runtime.CompilerServices.CallerArgumentExpression(nameof(isOver))] string what = "")
    {
        // False means that there is a server. RunUntil then does the waiting; otherwise the loop
        // below does, and fails after 60 seconds of game time.
        if (!Stage.Game.NetMgr.IsConnectedToInternet)
        {
            _game.RunUntil(Step, what);
            return;
        }
        // Without a server only the game's own time counts, however busy the machine is.
        for (double end = _game.World.Time.Now + 60; !Step();)
            Assert.True(_game.World.Time.Now < end, $"With {Captain.Hp} life at {Captain.NetPosition}, still not: {what}\n{string.Join('\n', _game.Lines)}");

        bool Step()
        {
            // Comes before the condition is looked at, so the action runs at least once even if
            // the condition already holds.
            each?.Invoke();
            // Three more frames for each that waits for the connection.
            for (int i = 0; i < 3 && !isOver(); i++)
                _game.World.RunFrame(1 / 60f);
            // With a server, the frame of RunUntil and these three make four, hence 4/60 of a
            // second. This keeps the server's clock in step with the game's.
            _game.Server.World.Hurry(TimeSpan.FromSeconds(4 / 60.0));
            return isOver();
        }
    }
}
