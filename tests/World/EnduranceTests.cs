/*
 * Fills a room with fish, ends them in different ways and checks that the client keeps nothing of
 * them. The two long tests first run a short round, so that whatever is created once and kept
 * already exists, then take stock, run the long round and compare. The third stops the server in
 * the middle and looks for leftovers after the return to the login. Fill and End act on the
 * server's room through Say.
 */
using Oxnyl.Client;
using Oxnyl.Server;
using Q7GameMessage;
using Xunit;
using static Oxnyl.Tests.GameWorld.Stage;

namespace Oxnyl.Tests.GameWorld;

/// <summary>Nothing of a fish stays behind, however long the game runs and whenever it breaks off.</summary>
public sealed class EnduranceTests : IDisposable
{
    readonly Stage _stage = new();

    public void Dispose() => _stage.Dispose();

    [Fact]
    public void An_hour_of_fish_leaves_all_as_it_was()
    {
        _stage.Clear();
        Play(4);
        var before = TakeStock();
        Play(60);
        before.AssertSame(TakeStock());

        // Every minute the same: twelve fish come, speak and are hit; half die and half leave.
        void Play(int minutes)
        {
            // One round is 20 and 40 seconds, run in frames of half a second: 40 frames and then
            // 80.
            for (int minute = 0; minute < minutes; minute++)
            {
                var fish = Fill(12);
                Pass(20);
                foreach (long guid in fish)
                {
                    Unit(guid)!.GetCustomComponent<NylLifeMgr>()!.OnFlashWhite();
                    Unit(guid)!.GetCustomComponent<NylAutoChatMgr>()!.OnPlayBeHit();
                }
                _stage.Say(room => End(room, fish));
                Pass(40);
            }
        }

        void Pass(int seconds)
        {
            for (int i = 0; i < seconds * 2; i++)
                _stage.Client.World.RunFrame(0.5f);
        }
    }

    [Fact]
    public void Fifty_changes_of_scene_at_any_moment_leave_all_as_it_was()
    {
        _stage.Clear();
        Visit(4);
        var before = TakeStock();
        Visit(25);
        before.AssertSame(TakeStock());

        void Visit(int times)
        {
            for (int i = 0; i < times; i++)
            {
                // Seven and 25 share no factor, so 25 rounds take each multiple of 3 from 0 to 72
                // once: 0, 21, 42, 63, 9 and so on. The change of scene thus meets the fish at
                // ever different moments.
                Stir(i * 7 % 25 * 3);
                _stage.Travel(Lobby);
                Assert.Empty(NylFactoryMgr.AllUnits);
                Assert.DoesNotContain(Stock.AllObjects(), obj => obj.GetComponent<NylUnit>() != null);
                Assert.Empty(Plates());
                _stage.Travel(Stage.Scene);
                Assert.False(NylUiMgr.Instance.GetViewActive(ClientFixture.Lobby));
            }
            // Gives delayed removals time to happen before stock is taken.
            _stage.Run(30);
        }
    }

    [Theory]
    [InlineData(0)]
    [InlineData(30)]
    public void A_lost_connection_leaves_no_fish_behind(int frames)
    {
        _stage.Clear();
        // Must listen before the server stops, or the event could be missed.
        using var lost = new Raised(EventTriggerType.ExitToInternet);
        Stir(frames);
        _stage.Client.StopServer();
        _stage.Client.RunUntil(() => lost.Count > 0);
        Game.SceneMgr.BackToChose();
        _stage.Client.Await(ClientFixture.LoginView);
        _stage.Run(5);
        Assert.DoesNotContain(Stock.AllObjects(), obj => obj.GetComponent<NylUnit>() != null);
        Assert.Empty(Plates());
        AssertNone(_stage.Errors);
    }

    static void End(Room room, List<long> fish)
    {
        for (int i = 0; i < fish.Count; i++)
        {
            // Fill alternates the two kinds, so pairs are split: of each four fish, the first two
            // die and the last two leave, one of each kind both times.
            if (i % 4 < 2)
                Kill(room, fish[i], At(3, 10));
            else
                room.Remove(room.Monsters[fish[i]]);
        }
    }

    /// <summary>Leaves fish in every state: without a model yet, growing, swimming, on their way out, dying, in a whirlpool, in the pool.</summary>
    void Stir(int frames)
    {
        // These fish have had the given frames to develop when they end, while those of the second
        // Fill have only just come. With 0 frames, everything is in its first moment.
        var ending = Fill(8);
        _stage.Run(frames * Frame);
        var staying = Fill(4);
        _stage.Say(room =>
        {
            room.PushTo(staying[0], MsgId.CcMonsterDeadAffectSync, new CC_MonsterDeadAffectSync
            {
                DeadKind = (int)DeadKind.BlackHole,
                MasterGuid = staying[0],
                AffectedMonsters = { new MonsterDeadAffectItem { AffectedGuid = staying[1] } },
            });
            End(room, ending);
        });
        _stage.Run(frames * Frame);
    }

    List<long> Fill(int count)
    {
        // The list is made once, because the room and the returned ids must speak of the same
        // records. The ids keep this order, on which End and Stir depend.
        var records = Enumerable.Range(0, count).Select(i => Record(i % 2 == 0 ? Small : Rich, i - 6)).ToList();
        _stage.Say(room => records.ForEach(record =>
        {
            record.BuffData.Add(new PbBuffInfo { BuffGuid = 1, BuffId = 1026 });
            room.Add(new Puppet(record));
            room.PushTo(record.Guid, MsgId.CcCharacterRun, new CharacterRunResp { Run = true, Postion = record.Positon, Direction = At(0, 0.1f) });
        }));
        return records.ConvertAll(record => record.Guid);
    }

    Stock TakeStock()
    {
        // An error on the way fails the test here, before it could blur the comparison.
        AssertNone(_stage.Errors);
        return Stock.Take();
    }
}
