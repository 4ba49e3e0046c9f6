/*
 * Checks when the client's scene triggers fire, what they report to the room and when their
 * actions count as complete. A test describes a trigger with Add, which fills the record tables of
 * ExplorerMgr and has the factory build the agent, then moves units, dispatches words or advances
 * the clock with stage.Run. Reports are read back with stage.Sent, and Answer plays the room's
 * reply. The stage and the game's managers are shared between tests, so Dispose has to put back
 * what a test changed.
 */
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Tests.GameWorld;
using Xunit;
using static Oxnyl.Tests.GameWorld.Stage;
using CellTriggerOffReq = Q7GameMessage.CellTriggerOffReq;
using MsgId = Q7GameMessage.MsgId;

namespace Oxnyl.Tests.Adventure;

public sealed class TriggerTests(Stage stage) : IClassFixture<Stage>, IDisposable
{
    readonly SceneObject _group = new("Triggers");

    static NylSceneEmpty Here => Game.SceneMgr.currentScene!;

    /// <summary>
    /// Undoes stand-alone mode, the registered triggers and the player's position, as the next test
    /// runs on the same stage.
    /// </summary>
    public void Dispose()
    {
        Game.NetMgr.StandAlone(false);
        Here.TriggerMap!.Clear();
        Master.RestNetPosition(default);
        _group.Destroy();
        stage.Clear();
    }

    /// <summary>
    /// Words 11 and 12 meet the two conditions; 0 goes out in place of a word that is held back and
    /// matches neither. With needsAll a lone 11 leaves the trigger unfired, without it 11 or 12
    /// alone will do.
    /// </summary>
    [Theory]
    [InlineData(false, false, false, false)]
    [InlineData(false, false, true, true)]
    [InlineData(false, true, false, true)]
    [InlineData(true, true, false, false)]
    [InlineData(true, false, true, false)]
    [InlineData(true, true, true, true)]
    public void One_condition_is_enough_unless_all_are_asked_for(bool needsAll, bool first, bool second, bool fires)
    {
        var agent = Add(1, new ZqTriggerTiming { IsConditionAlso = needsAll }, [], [Word(11), Word(12)]);
        foreach (int word in (int[])[first ? 11 : 0, second ? 12 : 0])
            NylEventTrigger.Diepatch(EventTriggerType.AIActuate, word);
        Assert.Equal(fires, agent.IsTrigger());
    }

    [Fact]
    public void An_area_is_reported_once_and_acts_on_the_answer()
    {
        var agent = Add(1, new ZqTriggerTiming { IsEnter = true }, [], box: new Vector3(10, 0, 0));
        Assert.Equal(new Vector3(4), agent.obstacle!.Size);
        // The box is 4 wide around x = 10 and so spans 8 to 12: 7.9 is outside, 8.1 inside. The
        // return to 10 brings no second report, as this trigger does not loop.
        foreach (var (x, reports) in (List<(float, int)>)[(7.9f, 0), (8.1f, 1), (0, 0), (10, 0)])
        {
            Master.RestNetPosition(new Vector3(x, 0, 0));
            stage.Run(0.1f);
            // Sent gives what came since it was last read; otherwise the report of 8.1 would show
            // up again in the next step.
            Assert.Equal(Enumerable.Repeat((1, Master.NetId), reports), stage.Sent<CellTriggerOffReq>().Select(sent => (sent.TriggerId, sent.EntityId)));
        }
        Assert.False(agent.TriggerBase[0].IsComplete);
        Answer(1);
        Assert.True(agent.TriggerBase[0].IsComplete);
    }

    [Fact]
    public void A_monster_that_ends_in_an_area_has_left_it_and_the_next_one_on_its_object_has_not()
    {
        Add(7, new ZqTriggerTiming { IsEnter = true, IsExit = true, CurLoop = true }, [], box: new Vector3(0, 0, 10));
        var monster = stage.AddGrown();
        stage.Say(room => Kill(room, monster.NetId, At(0, 10)));
        stage.Run(1.5f);
        Assert.Equal(monster.NetId, Assert.Single(stage.Sent<CellTriggerOffReq>()).EntityId);

        // The pool hands out the oldest first.
        while (stage.AddGrown(x: 20) != monster)
            Assert.InRange(NylFactoryMgr.AllUnits.Count, 1, 300);
        // The loop above ends when the pool returns the object of the dead monster, and its bound
        // of 300 units makes it fail rather than run on. The unit now on that object stands at x =
        // 20, outside the box, and must not inherit its predecessor's place in the area.
        Assert.Empty(stage.Sent<CellTriggerOffReq>());
        long next = stage.AddGrown().NetId;
        Assert.Equal(next, Assert.Single(stage.Sent<CellTriggerOffReq>()).EntityId);
    }

    [Fact]
    public void A_looping_trigger_without_an_area_waits_for_each_answer()
    {
        Add(2, new ZqTriggerTiming { CurLoop = true }, []);
        // One report goes out in each round, then the trigger is held until Answer, which also
        // raises FinishMap[2]: two rounds leave it at 2.
        for (int round = 0; round < 2; round++)
        {
            stage.Run(0.2f);
            Assert.Single(stage.Sent<CellTriggerOffReq>());
            Answer(2);
        }
        Assert.Equal(2, Here.FinishMap![2]);
        stage.Run(0.1f);
    }

    [Fact]
    public void A_spawn_completes_with_its_last_monster_also_when_its_action_has_served_before()
    {
        // The second visit builds trigger 3 anew, and its action has to count from zero again: two
        // monsters are wanted, so completion reads false, then true, both times.
        for (int visit = 0; visit < 2; visit++)
        {
            var agent = Add(3, new ZqTriggerTiming { IsEnter = true }, [Spawn(2)]);
            List<bool> complete = [];
            for (int i = 0; i < 2; i++)
            {
                var record = Record(Small);
                record.TriggerId = 3;
                Assert.Equal(3, Unit(stage.Add(record))!.TriggerId);
                complete.Add(agent.TriggerBase[0].IsComplete);
            }
            Assert.Equal([false, true], complete);
            Here.TriggerMap!.Remove(3);
            agent.Object.DestroyNow();
        }
    }

    [Fact]
    public void Without_servers_a_chain_of_triggers_runs_by_itself()
    {
        Game.NetMgr.StandAlone(true);
        var waiting = Add(4, new ZqTriggerTiming { IsEnter = true }, [Spawn(1), Spawn(1)]);
        // Word 5 fires trigger 5, which marks the second action of trigger 4 complete; that meets
        // the condition of trigger 6, which spawns three monsters. Indexes count from 1, like
        // SerialNumber in Add.
        var completer = new ZqCompleteActionTrigger { DataTag = "CreateCompleteActionTrigger", triggers = [new() { triggerId = 4, actionIndexs = [2] }] };
        Add(5, new ZqTriggerTiming(), [completer], [Word(5)]);
        Add(6, new ZqTriggerTiming(), [Spawn(3)], [new ZqActionCompleteCondition { DataTag = "CompleteCondition", TriggerId = 4, Index = 2 }]);
        stage.Run(0.2f);
        Assert.Empty(NylFactoryMgr.monsterComponents);
        NylEventTrigger.Diepatch(EventTriggerType.AIActuate, 5);
        stage.Run(1);
        Assert.Equal([false, true], waiting.TriggerBase.Select(action => action.IsComplete));
        // No monster carries the 4, so completing an action from outside does not run it.
        Assert.Equal([6, 6, 6], NylFactoryMgr.monsterComponents.Select(monster => monster.TriggerId));
        Assert.Empty(stage.Sent<CellTriggerOffReq>());
        // The loop goes over a copy because RemoveComponentsSort takes monsters out of the list.
        foreach (var monster in NylFactoryMgr.monsterComponents.ToList())
        {
            NylFactoryMgr.RemoveComponentsSort(monster);
            monster.ReturnToPool();
        }
    }

    [Fact]
    public void A_record_can_come_as_text()
    {
        var action = (NylCreateMonster)NylTriggerDataTools.CreateEmptyTrigger("CreateMonster")!;
        // The y that is left out reads as 0.
        action.DisposeParam("""{ "MonsterId": 7, "Point": { "x": 1, "z": 3 } }""");
        Assert.Equal((7, new Vector3(1, 0, 3)), (action.MonsterTrigger!.MonsterId, action.MonsterTrigger.Point));
    }

    /// <summary>
    /// TriggerId holds the word to wait for here, not the id of a trigger: trigger 1 above waits
    /// for 11 and 12.
    /// </summary>
    static ZqReceivedMesgCondition Word(int id) => new() { DataTag = "ReceivedMesgCondition", MesgType = ZqMesgConditionType.AIMesg, TriggerId = id };

    static ZqCreateMonsterTrigger Spawn(int count) => new() { DataTag = "CreateMonster", MonsterId = Small, MonsetrCount = count, Delay = 0.3f };

    void Answer(int id) => stage.Say(room => room.Push(MsgId.CcTriggerOff, new Q7GameMessage.OnTriggerOffPsh { TriggerId = id }));

    NylTriggerAgent Add(int id, ZqTriggerTiming timing, List<ZqTriggerDataBase> actions, List<ZqTriggerDataBase>? conditions = null, Vector3? box = null)
    {
        timing.DataTag = "TriggerTiming";
        for (int i = 0; i < actions.Count; i++)
            actions[i].SerialNumber = i + 1;
        // Both tables have to be filled before the factory call, which is given no records, just
        // the id. The timing comes first in the list, then the actions in their serial order.
        Private<Dictionary<int, List<ZqTriggerDataBase>>>(Game.ExplorerMgr, "TriggerDataSerializers")[id] = [timing, .. actions];
        Private<Dictionary<int, List<ZqTriggerDataBase>>>(Game.ExplorerMgr, "ConditionDataSerializers")[id] = conditions ?? [];
        var place = new SceneObject(id.ToString(), _group.Transform);
        if (box is { } middle)
            (place.Transform.Position, place.AddComponent<BoxShape>().Size) = (middle, new Vector3(4));
        return Here.TriggerMap![id] = NylFactoryMgr.OnCreateSceneTriggerAgent(id, Here, _group.Transform, "", null, 0)!;
    }
}
