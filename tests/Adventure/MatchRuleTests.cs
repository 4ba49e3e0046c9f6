/*
 * Covers the matches that a captain must be called to, the arena and the dome, together with the
 * runes worn in the arena. The usual path is to ask for a match, let the clock run until the call,
 * enter the prepare room, arrive in the scene and then fight or leave. Results are read from the
 * finish messages and checked against the role's gold, gems and counts. Small local functions send
 * one request and return its error code, with 0 for success.
 */
using Oxnyl.Client;
using Oxnyl.Server;
using Oxnyl.Tests.Server;
using Q7GameMessage;
using Xunit;
using static Oxnyl.Tests.Adventure.BattleFixture;

namespace Oxnyl.Tests.Adventure;

public sealed class MatchRuleTests : IAsyncLifetime
{
    const int Arena = 281001, Heart = 281001, Lance = 285001;

    readonly BattleFixture _sea = new();

    public Task InitializeAsync() => Task.CompletedTask;

    public async Task DisposeAsync() => await _sea.DisposeAsync();

    /// <summary>
    /// Going straight to the arena scene is refused. A second request does not queue him twice, and
    /// one cancel is enough to take him out.
    /// </summary>
    [Fact]
    public void Only_those_who_were_called_get_into_a_match()
    {
        var client = _sea.Enter();
        client.Call(MsgId.CbChangeScene, new CB_ClientChangeSceneReq { SceneId = Arena });
        Assert.Equal((int)BattleError.NotMatched, client.Settle().One<BC_ClientChangeSceneResp>(MsgId.CbChangeScene).Ret);

        client.Call(MsgId.CbChaosArenaMatch, new CB_MatchChaosArenaReq());
        client.Call(MsgId.CbChaosArenaMatch, new CB_MatchChaosArenaReq());
        client.Call(MsgId.CbChaosArenaCancelMatch, new CB_CancelMatchChaosArenaReq());
        Assert.Equal([0, (int)BattleError.AlreadyMatching], client.Settle().All<BC_MatchChaosArenaResp>(MsgId.CbChaosArenaMatch).Select(reply => reply.Ret));
        // Five seconds is longer than the four after which the other tests are called, so the
        // missing notice means that the cancel held.
        _sea.Wait(5);
        client.Call(MsgId.CbChaosArenaEnterPrepareRoom, new CB_EnterChaosArenaPrepareRoomReq { Enter = true });
        var heard = client.Settle();
        Assert.Empty(heard.All<BC_StartChaosArenaNotice>(MsgId.CbChaosArenaStartNotice));
        Assert.Equal([(int)BattleError.NotMatched], heard.Errors);
    }

    [Fact]
    public void Nobody_waits_for_one_who_has_logged_out_and_who_comes_after_the_end_is_sent_home()
    {
        var (slow, gone) = (_sea.Enter(), _sea.Enter());
        var role = _sea.World.Roles.Find(gone.RoleGuid)!;
        Assert.Equal([0, 0], [Ask(slow), Ask(gone)]);
        _sea.Wait(4);
        // A second login under the name of the second captain takes over the same role. He must be
        // free to ask again at once, and not still be held by the old match. This client is not
        // kept by the fixture, so the test disposes of it.
        using var again = RawClient.Enter(_sea.Server, "captain 1");
        Assert.Equal((role.Guid, 0), (again.RoleGuid, Ask(again)));

        slow.Call(MsgId.CbChaosArenaEnterPrepareRoom, new CB_EnterChaosArenaPrepareRoomReq { Enter = true });
        slow.Settle();
        // The slow captain accepts but does not report that he has loaded until the match is over,
        // and must then be told to enter the lobby.
        _sea.Wait(45);
        slow.ReportLoaded();
        slow.Settle();
        _sea.Wait(1);
        Assert.Equal(_sea.World.Options.LobbyScene, slow.Settle().One<BC_ClientEnterRoomResultPsh>(MsgId.CbPshEnterRoomResult).SceneId);

        static int Ask(RawClient client)
        {
            client.Call(MsgId.CbChaosArenaMatch, new CB_MatchChaosArenaReq());
            return client.Settle().One<BC_MatchChaosArenaResp>(MsgId.CbChaosArenaMatch).Ret;
        }
    }

    [Fact]
    public void In_the_arena_players_fight_each_other_and_rank_as_they_fall()
    {
        RawClient[] clients = [_sea.Enter(), _sea.Enter()];
        var (first, second) = (clients[0], clients[1]);
        // The worn rune shows in the life at the start: 1150 against 1000.
        first.Call(MsgId.CcEquipArenaRuneReq, new CC_EquipArenaRuneReq { RuneSlotId = 1, RuneId = Heart });
        Array.ForEach(clients, client => client.Call(MsgId.CbChaosArenaMatch, new CB_MatchChaosArenaReq()));
        Array.ForEach(clients, client => client.Settle());
        _sea.Wait(4);
        foreach (var client in clients)
        {
            client.Call(MsgId.CbChaosArenaEnterPrepareRoom, new CB_EnterChaosArenaPrepareRoomReq { Enter = true });
            client.Arrive();
            // Both stand on the same spot, so only the opening truce can keep the first Thrust
            // from wounding.
            _sea.Put(client, 0);
            client.Settle();
        }
        var (winner, loser) = (_sea.HeroOf(first), _sea.HeroOf(second));
        Assert.Equal((1150, 1000), (winner.Attributes.Hp, loser.Attributes.Hp));
        Assert.False(Wounds());
        // After 5.5 seconds the same cast and hit must count, as the fight has begun.
        _sea.Wait(5.5);
        Assert.True(Wounds());

        _sea.Fell(winner, winner.Battle, loser);
        // The first to fall ranks fourth although only two captains joined, since the other two
        // places are held by foes. That is also why the winner has 3 kills in the end. The arena
        // allows no revival.
        Assert.Equal(4, second.Settle().One<CC_ArenaFinishSync>(MsgId.CcArenaFinishSync).Rank);
        second.Call(MsgId.CcReliveReq, new CC_ClientReliveReq { ReliveId = 2 });
        Assert.Equal((int)GameError.NotAllowed, second.Settle().One<NoneResp>(MsgId.CcReliveReq).Ret);

        // Only Lance is among the choices. A refused skill before it must not spoil the choice,
        // and the one after it must not replace it.
        foreach (int skill in (int[])[220401, Lance, 286001])
            first.Call(MsgId.CcArenaSwapSkillReq, new CC_ArenaSwapSkillReq { SkillId = skill, BtnType = (int)ZqSkillBtnType.ArenaA });
        Assert.Equal([(int)BattleError.NoChoice, (int)BattleError.NoChoice], first.Settle().Errors);
        Assert.Equal(Lance, winner.Skills[^1].SkillId);

        _sea.Fell(winner, winner.Battle, winner.Battle.Foes);
        _sea.Wait(1);
        var result = first.Settle().One<CC_ArenaFinishSync>(MsgId.CcArenaFinishSync);
        Assert.Equal((1, 3, 1), (result.Rank, result.KillCount, result.AwardItems.Count));
        Assert.Equal(_sea.World.Options.FirstGold + result.GoldNum, winner.Role.Gold);
        // The result itself says how long the room stays open. After that he is back in the lobby,
        // and the skill chosen in the arena is not kept by his role.
        _sea.Wait(result.AutoLeaveSec);
        first.Arrive();
        Assert.Equal(_sea.World.Options.LobbyScene, winner.Role.Room!.SceneId);
        Assert.DoesNotContain(SkillFeature.Of(winner.Role), skill => skill.SkillId == Lance);

        first.Call(MsgId.CbGetBpersonalArenaInfo, new CB_GetBPersonalArenaInfoReq());
        var counts = first.Settle().One<BC_GetBPersonalArenaInfoResp>(MsgId.CbGetBpersonalArenaInfo);
        Assert.Equal((1, 1, 3), (counts.TotalFightCount, counts.TotalWinCount, counts.MostKillCount));
        // The list is evaluated in order: the first claim pays, the second is told so, and the
        // loser has not done the task. The gems below rise by 5 only once.
        Assert.Equal([0, (int)GameError.AlreadyCollected, (int)BattleError.TaskNotDone], [Claim(first, 3), Claim(first, 3), Claim(second, 3)]);
        Assert.Equal(_sea.World.Options.FirstGems + 5, winner.Role.Gems);
        _sea.World.Hurry(TimeSpan.FromDays(1), TimeSpan.FromHours(6));
        Assert.Equal([(int)BattleError.TaskNotDone, (int)BattleError.TaskNotDone], [Claim(first, 1), Claim(first, 9)]);

        // Compares with 1000, the loser's full life, so it answers true for good once he has been
        // wounded.
        bool Wounds()
        {
            Cast(first, Thrust);
            Hit(first, loser, Thrust);
            first.Settle();
            return loser.Attributes.Hp < 1000;
        }

        static int Claim(RawClient client, int slot)
        {
            client.Call(MsgId.CcGetArenaTaskAward, new CC_GetArenaTaskAwardReq { TaskSlotId = slot });
            // No error gives 0, which stands for a claim that was paid.
            return client.Settle().Errors.FirstOrDefault();
        }
    }

    /// <summary>
    /// Four captains fill the arena, so they can enter without the wait that the smaller matches
    /// need.
    /// </summary>
    [Fact]
    public void The_last_one_of_a_full_arena_wins_when_the_others_leave_before_the_fight()
    {
        var clients = Enumerable.Range(0, 4).Select(_ => _sea.Enter()).ToList();
        clients.ForEach(client => client.Call(MsgId.CbChaosArenaMatch, new CB_MatchChaosArenaReq()));
        clients.ForEach(client => client.Settle());
        foreach (var client in clients)
        {
            client.Call(MsgId.CbChaosArenaEnterPrepareRoom, new CB_EnterChaosArenaPrepareRoomReq { Enter = true });
            client.Arrive();
            client.Settle();
        }
        _sea.Wait(1);
        foreach (var client in clients[1..])
        {
            // The same message without Enter means leaving, as false is the default in protobuf.
            // The three go one second in, before the fight opens.
            client.Call(MsgId.CbChaosArenaEnterPrepareRoom, new CB_EnterChaosArenaPrepareRoomReq());
            client.Settle();
        }
        _sea.Wait(6);
        var result = clients[0].Settle().One<CC_ArenaFinishSync>(MsgId.CcArenaFinishSync);
        // He wins without a blow and still gets the gold and an award.
        Assert.Equal((1, 1200, 1), (result.Rank, result.GoldNum, result.AwardItems.Count));
    }

    /// <summary>
    /// He owns one Heart. While it is in slot 1 it can be neither put into slot 2 nor sold. Rune 0
    /// empties the slot; slot 4 is refused even then, and the sale pays 300 just once.
    /// </summary>
    [Fact]
    public void A_rune_is_worn_or_sold_but_never_both()
    {
        var client = _sea.Enter();
        Assert.Equal([0, (int)BattleError.NoSuchRune, (int)BattleError.NoSuchRune], [Wear(1, Heart), Wear(2, Heart), Sell()]);
        Assert.Equal([0, (int)BattleError.NoSuchRune, 0, (int)BattleError.NoSuchRune], [Wear(1, 0), Wear(4, Heart), Sell(), Sell()]);
        Assert.Equal(_sea.World.Options.FirstGold + 300, _sea.World.Roles.Find(client.RoleGuid)!.Gold);

        int Wear(int slot, int rune)
        {
            client.Call(MsgId.CcEquipArenaRuneReq, new CC_EquipArenaRuneReq { RuneSlotId = slot, RuneId = rune });
            return client.Settle().Errors.FirstOrDefault();
        }

        int Sell()
        {
            client.Call(MsgId.CcSellArenaRune, new CC_SellArenaRuneReq { RuneId = Heart, SellAll = true });
            return client.Settle().One<CC_SellArenaRuneResp>(MsgId.CcSellArenaRune).Ret;
        }
    }

    [Fact]
    public void The_dome_sends_monsters_until_the_captain_falls_and_counts_his_seconds()
    {
        var client = _sea.Enter();
        client.Ask(MsgId.CbDomeMatchReq, new NoneReq());
        client.Settle();
        _sea.Wait(4);
        client.Ask(MsgId.CbEnterDomeRoomReq, new NoneReq());
        client.Arrive();
        client.Settle();
        // The captain never strikes, so a minute must be enough for the monsters to fell him. The
        // states must come as 1, 2, 3 with none repeated, and the result shows no kills but a
        // score.
        _sea.Wait(60);
        var heard = client.Settle();
        Assert.Equal([1, 2, 3], heard.All<BC_DomeStateSync>(MsgId.BcDomeStateSync).Select(push => push.State));
        var result = heard.One<CC_DomeFinishSync>(MsgId.CcDomeFinishSync);
        Assert.Equal((1, 0), (result.Rank, result.KillCount));
        Assert.InRange(result.Score, 100, 500);
    }
}
