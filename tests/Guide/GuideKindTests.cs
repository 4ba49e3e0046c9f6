/*
 * Checks the condition kinds and action kinds of guides one by one, each as a line in a table of
 * cases that share one running game. For a condition, a near miss must leave the guide in Start
 * and the right event must complete it. For an action, the guide waits on a trigger, is launched,
 * and is then compared with the expected state before and after it is brought to its end. Guide 1
 * is begun anew for every case, but views and scene carry over, so the order of the cases matters.
 */
using Google.Protobuf;
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Tests.GameWorld;
using Q7GameMessage;
using Xunit;
using ZqNetWork;
using static Oxnyl.Tests.ClientFixture;
using static Oxnyl.Tests.Guide.Guided;
using Event = Oxnyl.Client.EventTriggerType;
using State = Oxnyl.Client.NylGuideMgr.GuideStateType;

namespace Oxnyl.Tests.Guide;

public sealed class GuideKindTests
{
    /// <summary>
    /// The misses mark the borders. HpPercentage 500 fails at 501 of 1000 and holds at 500.
    /// KillMonster 0 2 takes fish of any kind, but counts the player's own kills alone: one fish,
    /// then one rich fish. WaitTrigger 7 ignores the text "7" but accepts 7.0. GoldConsumption
    /// reads the first argument, even beyond the range of int, and ConsumptionPosition the second.
    /// OnlyView holds when closing Profile leaves Settings alone.
    /// </summary>
    [Fact]
    public void Each_condition_waits_for_its_own_event()
    {
        using var stage = new Stage();
        // Declared after the stage and therefore disposed before it.
        using var guided = new Guided(stage.Client);
        var me = Gate.Instance.PlayerAvatar!;
        var (fish, rich) = (stage.AddGrown(), stage.AddGrown(Stage.Rich));
        // Attribute events carry the agent they concern; the player's own must meet the condition
        // and that of a fish must not.
        var agent = Stage.Master.GetCustomComponent<NylNetAgent>();
        (string Condition, Action Misses, Action Meets)[] cases =
        [
            ("MaxLevel 5", () => Attributes(4, 1000), () => Attributes(5, 1000)),
            ("HpPercentage 500", () => Attributes(1, 501), () => Attributes(1, 500)),
            ("HpPercentage 1000", Raise(Event.AvatarUpAttribute, fish.GetCustomComponent<NylNetAgent>()), Raise(Event.AvatarUpAttribute, agent)),
            ("GuideComplete 12", Raise(Event.CompleteGuide, 11) + Raise(Event.BeginGuide, 12), Raise(Event.CompleteGuide, 12)),
            ("GuideBegin 12", Raise(Event.CompleteGuide, 12), Raise(Event.BeginGuide, 12)),
            ("ViewOpen 3031", () => guided.Open(Profile), () => guided.Open(Settings)),
            ("ViewClose 3031", () => Views.Hide(Profile), () => Views.Hide(Settings)),
            ("ViewNodeOn 3031 Panel", () => { SetPanel(false); guided.Open(Settings); guided.Run(0.1f); Views.RemoveFromStage(Settings); }, () => guided.Open(Settings)),
            ("OnlyView 3031", () => { Views.Clear(); guided.Open(Settings); guided.Open(Profile); guided.Open(21031); Views.Hide(21031); }, () => Views.Hide(Profile)),
            ("TriggerComplete 7001 2", Fire(7001, 1) + Fire(7002, 2), Fire(7001, 2)),
            ("PutComplete 7", Raise(Event.PutFurniture, 8), Raise(Event.PutFurniture, 7L)),
            ("GetTask 7", Raise(Event.AvatarGetTask, 8) + Raise(Event.AvatarGetTask), Raise(Event.AvatarGetTask, 7)),
            ("WaitTrigger 7", Raise(Event.LaunchGuide, "7"), Raise(Event.LaunchGuide, 7.0)),
            ("KillMonster 0 2", Raise(Event.BeKill, me, fish) + Raise(Event.BeKill, new Avatar(), fish) + Raise(Event.BeKill, Stage.Master, fish),
                Raise(Event.BeKill, me, rich)),
            ($"KillMonster {Stage.Rich} 1", Raise(Event.BeKill, me, fish), Raise(Event.BeKill, me, rich)),
            ("GoldConsumption 500", Raise(Event.NetGoldConsume, 499L, 500), Raise(Event.NetGoldConsume, 5_000_000_000, 0)),
            ("ConsumptionPosition 2", Raise(Event.NetGoldConsume, 2L, 3), Raise(Event.NetGoldConsume, 0L, 2)),
            ("GetTask 7", Told(MsgId.CcTaskReceive, new CC_TaskReceiveResp { TaskId = 7, Ret = 1 }), Told(MsgId.CcTaskReceive, new CC_TaskReceiveResp { TaskId = 7 })),
            ("DrawEnvelope", Told(MsgId.CcRedpacketDraw, new CC_RedpacketDrawResp { Ret = 1 }), Told(MsgId.CcRedpacketDraw, new CC_RedpacketDrawResp())),
            ("PutComplete 7", Placed(me.Guid + 1), Placed(me.Guid)),
            ("DrawEnvelope", Raise(Event.LaunchGuide, 0), Raise(Event.DrawEnvelope)),
            ("ReleaseSkill 13", Raise(Event.ReleaseSkill, ZqSkillBtnType.Violent), Raise(Event.ReleaseSkill, ZqSkillBtnType.Treatment)),
            ("TaskComplete 7", Raise(Event.AvatarGetTask, 7), () => NylLuaUtils.OnGotoCompleteGuide(1)),
            ("IntoScene 1001", Raise(Event.LoadSceneOver, Stage.Game.SceneMgr.currentScene), () => stage.Travel(Stage.Lobby)),
        ];
        // IntoScene stands last in the table because meeting it travels to the lobby, away from
        // the scene in which the other cases run.
        foreach (var (condition, misses, meets) in cases)
        {
            // Earlier cases have already opened Settings. Its panel is switched off before the
            // guide starts, so that a leftover panel cannot meet the condition ahead of the miss.
            if (condition.StartsWith("ViewNodeOn"))
                SetPanel(false);
            guided.Begin(Row(1, condition: condition));
            misses();
            guided.Run(0.1f);
            // The condition is part of the compared pair so that a failure names its case.
            Assert.Equal((condition, State.Start), (condition, StateOf(1)));
            meets();
            guided.Run(0.1f);
            Assert.Equal((condition, State.Complete), (condition, StateOf(1)));
        }
        Stage.AssertNone(stage.Errors);

        // Arguments are evaluated while the table is being built; the event goes out when the
        // returned action is called. Actions joined with + run one after the other.
        static Action Raise(Event type, params object?[] args) => () => NylEventTrigger.Diepatch(type, args);

        // Builds a real trigger on an agent of its own, since the condition compares both its id
        // and its serial number: 7001 with 1 and 7002 with 2 each miss "7001 2".
        static Action Fire(int trigger, int number)
        {
            var action = new NylTriggerBase();
            action.OnInit(trigger, SceneObject.NewTemplate("Trigger").AddComponent<NylTriggerAgent>(), new ZqAddAI { SerialNumber = number }, false, null);
            return Raise(Event.TriggerComplete, action);
        }

        // Goes through the client's handling of server messages instead of raising the event
        // directly. An answer with Ret 1 is a refusal and must not count; without it Ret is 0.
        Action Told(MsgId id, IMessage message) => () => stage.Tell(me.ID, id, message);

        // Furniture counts in the player's own home, so the owner is set before the change is
        // dispatched.
        static Action Placed(long owner) => () =>
        {
            Gate.Instance.m_HomeLandInfo = new HomeLandInfo { m_OwnGuid = owner };
            EntityEventDispatcher.Instance.Dispatch(EntityEventType.ChangeHomeItems, new FurnitureInfo { m_FurnitureId = 7 });
        };

        static void SetPanel(bool isActive) => Node("Panel", Settings).Object.IsActive = isActive;

        // The level is written straight to the avatar, and before the message, so that whatever
        // the message sets off already sees it.
        void Attributes(int level, int hp)
        {
            me.Level = level;
            stage.Tell(me.ID, MsgId.CcCharacterAttrSync,
                new CC_CharacterAttrSync { AttrInfo = Stage.Attributes(hp), AttrBaseInfo = Stage.Attributes(hp) });
        }
    }

    /// <summary>
    /// The state is read 0.4 seconds after the launch, which tells actions that finish at once from
    /// those that last. A tip of 2.5 seconds is still in Execute then and gone after 0.4 + 2.2 +
    /// 0.1 = 2.7. A tip of 0 seconds completes its guide at once, yet stays visible until a tap.
    /// </summary>
    [Fact]
    public void Each_action_does_its_work()
    {
        using var game = new ClientFixture();
        using var guided = new Guided(game);
        game.EnterLobby();
        game.RunUntil(() => Stage.IsIn(Stage.Lobby));
        var clip = Stage.Game.mTransform.Find("EnterSceneView")!.Object;
        // Node and pixel are taken once for all cases. A case that failed to put the button back
        // would make later taps miss.
        var settings = Node("Settings");
        var pixel = ClientFixture.PixelOf(settings);
        Action nothing = () => { };

        // What holds before the action, its state after it, what brings it to its end, and what holds then.
        (string Action, Func<bool> Before, State State, Action Then, Func<bool> After)[] cases =
        [
            ("AutoSelectNpc 1", () => true, State.Start, () => NylLuaUtils.OnGotoCompleteGuide(1), () => true),
            ("UnlockSkill Skills/Two", () => Guides.UnlockPathMap[1] == "Skills/Two", State.Start, () => NylLuaUtils.OnGotoCompleteGuide(1), () => true),
            ("AutoSelectFurniture 1", () => true, State.Complete, nothing, () => true),
            ("AutoSelectObject 1", () => true, State.Complete, nothing, () => true),
            ("AutoSelectInteraction 1", () => true, State.Complete, nothing, () => true),
            ("OpenView 3031", () => !Opens(Settings), State.Complete, nothing, () => Opens(Settings)),
            ("OpenViewNode 1031 Settings", () => !settings.Object.IsActive && Guides.IsUnlockNode(settings.Object), State.Complete, nothing,
                () => settings.Object.IsActive && !Guides.IsUnlockNode(settings.Object)),
            ("SelectView 1031 Settings", () => true, State.Execute, () => guided.Tap(pixel), () => Views.GetViewActive(Settings)),
            ("AddPrefab 1031 211016 Settings", () => true, State.Execute, () => { game.RunUntil(() => settings.Find("211016") != null); guided.Tap(pixel); },
                () => settings.Find("211016") == null),
            ("OpenViewTips 270001 2.5 0", () => true, State.Execute, () => guided.Run(2.2f), () => Guides.ViewTipsData!.TipsDes.Content.Contains("Ahoy")),
            ("OpenViewTips 270001 60 0", () => true, State.Execute, () => guided.Tap(pixel), () => !Views.GetViewActive(Settings)),
            ("OpenViewTips 270001 0 0", () => true, State.Complete, () => { Assert.Equal(1, Guides.ViewTipsData!.ViewGroup.Alpha); guided.Tap(pixel); }, () => true),
            ("OpenViewTips 0 1 0", () => true, State.Execute, () => guided.Run(1), () => true),
            ("OpenAction 272001", () => !Node("Bottom/Guild").Object.IsActive, State.Execute, () => game.RunUntil(() => !Guides.IsEnterAni),
                () => Node("Bottom/Guild").Object.IsActive),
            ("AutoNextScene 0 x", () => !clip.IsActive, State.Complete, () => { Assert.True(clip.IsActive); guided.Run(3); }, () => !clip.IsActive),
            ("CallMethod 3031 Close", () => { guided.Open(Settings); return true; }, State.Complete, nothing, () => !Views.GetViewActive(Settings)),
            ("SubmitGuideGroup 9", () => !Reported.Contains(2), State.Complete, () => game.RunUntil(() => Reported.Contains(2)), () => StateOf(2) == State.Start),
            ("AutoGotoCopy 5001028 x", () => true, State.Complete, () => game.RunUntil(() => Stage.IsIn(2001)), () => Views.GetViewActive(40031)),
            ("UnlockSkillDamage 2001", () => Guides.IsUnlockDamage(2001), State.Complete, WaitForDamage, () => !Guides.IsUnlockDamage(2001)),
        ];
        foreach (var (action, before, state, then, after) in cases)
        {
            // Guide 1 waits for its trigger, so that the state before the action can be checked.
            // Guide 2 belongs to StartGuide 9, which SubmitGuideGroup reports to the server
            // without completing the guide here.
            guided.Begin(Row(1, action, "WaitTrigger 1"), Row(2, condition: "WaitTrigger 2", change: row => row.StartGuide = 9));
            Views.Hide(Settings);
            // The lobby is the ground for most targets, but AutoGotoCopy leaves it for the table,
            // and the damage case after it runs there.
            if (Stage.IsIn(Stage.Lobby))
                Views.Show(Lobby);
            Assert.True(before(), $"before {action}");
            Launch(1);
            guided.Run(0.4f);
            Assert.Equal((action, state), (action, StateOf(1)));
            then();
            guided.Run(0.1f);
            // An action may also end its guide in the wrong way, so being over and having the
            // right effect are checked together.
            Assert.True(Guides.GetGuideData(1)!.IsOver && after(), $"after {action}");
            AssertNothingIsLeft(action);
        }
        Stage.AssertNone(game.Errors);

        // Removes the view first, because an instance left from an earlier case would make a
        // locked view look opened. False means that the lock has refused it.
        static bool Opens(int view)
        {
            Views.RemoveFromStage(view);
            Views.Show(view);
            return Views.GetViewSurvive(view);
        }

        // The lock falls SkillCd / 2000 seconds after the launch. With a SkillCd of 6000 that is 3
        // seconds: the first run ends at 0.4 + 2 = 2.4, still locked, and the check after the case
        // comes at 3.5. A SkillCd of 2000 or less would leave the first run no time.
        void WaitForDamage()
        {
            guided.Run(Config_UnitsSkillBasis.GetData(2001)!.SkillCd / 2000f - 1);
            Assert.True(Guides.IsUnlockDamage(2001));
            guided.Run(1);
        }
    }
}
