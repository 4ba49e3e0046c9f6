/*
 * Checks the game client's side of battle: pushes from the server must raise the right entity
 * events with the right arguments, and the automatic attack must keep up its chase. The stage is
 * shared by the tests of the class and cleared after each one. Most tests hand it a message
 * through Tell or Hear and compare the text of the event that comes out, where null means that
 * none was raised.
 */
using Google.Protobuf;
using Oxnyl.Client;
using Oxnyl.Tests.GameWorld;
using Q7GameMessage;
using Xunit;
using ZqNetWork;
using static Oxnyl.Tests.GameWorld.Stage;

namespace Oxnyl.Tests.Adventure;

public sealed class BattleMessageTests(Stage stage) : IClassFixture<Stage>, IDisposable
{
    static Avatar Self => Gate.Instance.PlayerAvatar!;

    public void Dispose() => stage.Clear();

    [Fact]
    public void Each_behaviour_raises_the_event_of_its_name()
    {
        var events = Enum.GetValues<EntityEventType>();
        // The range runs from -1 to 54, so it covers both edges: ids below 1, above 52 and the gap
        // at 19 must raise nothing.
        foreach (int id in Enumerable.Range(-1, 56))
        {
            List<string> raised = [];
            // One listener hangs on each event type, so a wrong or a second event shows up in the
            // joined names as well as a missing one. They are taken off before the check, or a
            // failure would leave them behind.
            var listeners = events.Select(type => (type, call: (EntityDeal.EntityCallBack)((_, _) => raised.Add(type.ToString())))).ToList();
            listeners.ForEach(listener => EntityDeal.Instance.AddMoreCall(listener.type, listener.call));
            // Empty bytes are a valid protobuf record with default values, so no behaviour may log
            // an error over them.
            Self.OnAIBehavior(id, ByteString.Empty);
            listeners.ForEach(listener => EntityDeal.Instance.RemoveMoreCall(listener.type, listener.call));
            Assert.Equal(id is < 1 or 19 or > 52 ? "" : ((BhvID)id).ToString(), string.Join(' ', raised), ignoreCase: true);
        }
        AssertNone(stage.Errors);
    }

    /// <summary>
    /// The event numbers are values of EntityEventType. The order is that of the event and not of
    /// the record: for behaviour 46 the monster 2 comes before the expression 1. The Lua id must
    /// arrive as plain text.
    /// </summary>
    [Fact]
    public void A_behaviour_passes_its_arguments_in_their_order()
    {
        long monster = stage.Add(Record(Small));
        (int Id, IMessage Record, int Event, string Arguments)[] cases =
        [
            (3, new BhvArg_AddMonsterBuff { MonsterId = 1, BuffIds = { 2, 3 } }, 74, "1 [ 2, 3 ]"),
            (10, new BhvArg_CallLua { LuaId = "os.exit()" }, 81, "os.exit()"),
            (28, new BhvArg_LoseHP { MonsterId = 1, LoseHp = 2 }, 99, "1 2"),
            (35, new BhvArg_SelectAttacker { HasEnemy = true, EnemyEntityId = 2 }, 106, "True 2"),
            (41, new BhvArg_UseBoilSkillPromptlyWait { BoilSkillSlotType = 1, BoilSkillUid = 2, TargetGuid = 3 }, 112, "1 2 3"),
            (44, new BhvArg_WarningWaitTime { SkillSlotType = 1, SkillUid = 2, TargetGuid = 3 }, 115, "1 2 3"),
            (45, new BhvArg_FindEnemy { EnemyEntityId = 2 }, 116, "2"),
            (46, new BhvArg_DelMonsterExpressionID { ExpressionId = 1, MonsterId = 2 }, 117, "2 1"),
            (50, new BhvArg_RunningUntilSuccess { ActionName = "Roar" }, 131, "Roar"),
        ];
        foreach (var (id, record, type, arguments) in cases)
        {
            // Ret 9 is set to show that a behaviour is passed on whatever that field says.
            var push = new MonsterAIBehavior { Ret = 9, BehaviorId = id, BehaviorArgs = record.ToByteString() };
            Assert.Equal($"{monster} {arguments}", stage.Hear((EntityEventType)type, monster, MsgId.CcMonsterAibehavior, push));
        }
    }

    /// <summary>
    /// One of 3 leaves 2, and the last one or a sale of all leaves none. With ret 5 the bag keeps
    /// its runes, but the event is still raised so that scripts hear of the refusal. A sale of a
    /// rune that is not in the bag raises nothing.
    /// </summary>
    [Theory]
    [InlineData(3, false, 0, 2, true)]
    [InlineData(1, false, 0, 0, true)]
    [InlineData(3, true, 0, 0, true)]
    [InlineData(2, false, 5, 2, true)]
    [InlineData(0, false, 0, 0, false)]
    public void Only_a_sale_that_succeeds_takes_runes_from_the_bag(int held, bool all, int ret, int left, bool isRaised)
    {
        // For a count of 0 the bag is given rune 8 instead, so that rune 7 is truly absent.
        stage.Tell(Self.ID, MsgId.CcArenaRuneItemsSync,
            new CC_ArenaRuneItemsSync { RuneItems = { new PbRuneItemUnit { RuneId = held > 0 ? 7 : 8, RuneCount = held } } });
        string? heard = stage.Hear(EntityEventType.SellArenaRuneResp, Self.ID, MsgId.CcSellArenaRune,
            new CC_SellArenaRuneResp { Ret = ret, RuneId = 7, SellAll = all });
        // A rune that is used up must lose its key and not stay with a count of 0.
        Assert.Equal((left, left > 0, isRaised), (Self.ArenaData!.RuneBag.GetValueOrDefault(7), Self.ArenaData.RuneBag.ContainsKey(7), heard != null));
    }

    /// <summary>
    /// Some notices go to the player's own id and others to 0. A failed match request stays silent,
    /// the arena's state passes on only its seconds while the dome's passes both values, and the
    /// list of poison NPCs drops 0 and -1.
    /// </summary>
    [Fact]
    public void Notices_of_matches_reach_the_scripts()
    {
        (long To, MsgId Id, IMessage Message, int Event, string? Arguments)[] cases =
        [
            (Self.ID, MsgId.CbChaosArenaMatch, new BC_MatchChaosArenaResp(), 146, "0"),
            (Self.ID, MsgId.CbChaosArenaMatch, new BC_MatchChaosArenaResp { Ret = 3 }, 146, null),
            (Self.ID, MsgId.CbChaosArenaStateSync, new BC_ChaosArenaStateSync { State = 1, LastSeconds = 2 }, 149, "2"),
            (Self.ID, MsgId.CcArenaLvSync, new CC_ArenaLvSync { ArenaLevel = 4 }, 150, "4"),
            (0, MsgId.CcPoisonNpcSync, new CC_ArenaPoisonNpcListSync { PoisonNpcList = { 0, 5, -1, 7 } }, 155, "5,7"),
            (0, MsgId.CbDomeCancelMatch, new NoneResp(), 254, "0"),
            (0, MsgId.BcDomeStateSync, new BC_DomeStateSync { State = 1, LastSeconds = 2 }, 256, "1 2"),
        ];
        foreach (var (to, id, message, type, arguments) in cases)
            Assert.Equal(arguments, stage.Hear((EntityEventType)type, to, id, message));
    }

    [Fact]
    public void The_lock_of_the_gun_does_not_start_a_fight_away_from_the_tables()
    {
        // This overload takes only the flag; the one with the entity, used in the next test, does
        // start a chase.
        NylLuaUtils.OnLockTarget(true);
        Assert.False(Master.GetCustomComponent<NylAutoAttack>()!.LockAttack);
    }

    [Fact]
    public void A_chase_that_the_servers_end_is_taken_up_again()
    {
        var (fish, auto) = (stage.AddGrown(Small, 0, 12), Master.GetCustomComponent<NylAutoAttack>()!);
        NylLuaUtils.OnLockTarget(Master, true, 0);
        stage.Run(0.5f);
        // The server's answer ends the walk halfway. The gap is measured after it, so the 1.5 to
        // 2.1 closed in the next second prove that the chase began anew.
        stage.Tell(Self.ID, MsgId.CcNavAgent, new Character_NavAgentResp());
        float gap = NylEngineCommon.GetHorizontalDis(Master, fish);
        stage.Run(1);
        Assert.Equal(fish, auto.lockTarget);
        Assert.InRange(gap - NylEngineCommon.GetHorizontalDis(Master, fish), 1.5, 2.1);

        using var heals = new Raised(EventTriggerType.ReleaseSkill);
        // The counter is never reset, so the row that must not ask has to come first. Life of 600
        // is still enough and 590 is not.
        foreach (var (life, asks) in (List<(int, bool)>)[(600, false), (590, true)])
        {
            Master.Hp = life;
            stage.Run(Frame);
            Assert.Equal(asks, heals.Count > 0);
        }
        NylLuaUtils.OnStopAutoAttack();
        gap = NylEngineCommon.GetHorizontalDis(Master, fish);
        stage.Run(0.5f);
        // After the stop the distance may not change at all in half a second, and the target is
        // forgotten.
        Assert.Equal((gap, null), (NylEngineCommon.GetHorizontalDis(Master, fish), auto.lockTarget));
    }
}
