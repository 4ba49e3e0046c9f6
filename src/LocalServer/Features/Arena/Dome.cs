/*
 * Runs a shared fight against waves of monsters that come by the clock, whether or not the earlier
 * ones are dead. The base class queues the players, moves the match through its states and calls
 * Fight, which starts a chain of Round calls that stops once the match is no longer fighting.
 * Heroes are scored as they fall, leave or outlast the time.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Side by side against ever more monsters, for as long as one lasts. Kills and seconds make the score.</summary>
public sealed class Dome : Matches
{
    const int Crab = 280027, Angler = 281027, RoundSeconds = 9, KillScore = 100, SecondScore = 10;

    public Dome(GameWorld world)
        : base(world, ZqSceneType.Dome)
    {
        Base.On<NoneReq>(MsgId.CbDomeMatchReq, (call, _) => call.Reply(new NoneResp { Ret = Queue(call.Role).Ret() }));
        Base.On<NoneReq>(MsgId.CbDomeCancelMatch, (call, _) =>
        {
            Cancel(call.Role);
            call.Reply(new NoneResp());
        });
        Base.On<NoneReq>(MsgId.CbEnterDomeRoomReq, (call, _) => Enter(call.Player));
    }

    protected override int FightSeconds => 90;

    protected override void TellCall(Role role, int seconds) => role.Push(MsgId.BcStartDomeNotice, new BC_StartDomeNotice { LastSeconds = seconds });

    protected override void TellState(Role role, ZqChaosArenaState state, int seconds) =>
        role.Push(MsgId.BcDomeStateSync, new BC_DomeStateSync { State = (int)state, LastSeconds = seconds });

    protected override void TellStanding(Match match) =>
        match.Battle!.Room.Push(MsgId.CcDomeLastPlayerCountSync, new CC_DomeLastPlayerCountSync { LastCount = match.Standing.Count });

    protected override void Fight(Match match) => Round(match, 1);

    protected override bool IsDecided(Match match) => false;

    protected override void Rank(Match match, Hero hero, int rank)
    {
        // The clock of a match that is over has been set anew.
        double left = match.State == ZqChaosArenaState.Fighting ? (match.Until - Clock.Now).TotalSeconds : 0;
        // The cast drops the broken second before multiplying: five kills and a fall after 30.7
        // seconds give 500 + 300 = 800. Whoever outlasts the fight gets 900 for time.
        int score = hero.Kills * KillScore + (int)(FightSeconds - left) * SecondScore;
        hero.Role.Push(MsgId.CcDomeFinishSync, new CC_DomeFinishSync { Rank = rank, KillCount = hero.Kills, Score = score, AutoLeaveSec = LeaveSeconds });
    }

    void Round(Match match, int round)
    {
        if (match.State != ZqChaosArenaState.Fighting)
            return;
        // With four standing, round 1 brings 5 and round 6 brings 4 + 1 + 3 = 8, two of them
        // anglers. When the scene is full the loop adds nothing, but the next round is still set.
        int count = Math.Min(match.Standing.Count + 1 + round / 2, match.Battle!.Room.Scene!.MaxMonsterNum - match.Battle.Foes.Count);
        for (int i = 0; i < count; i++)
            match.Battle.Add(i < round / 3 ? Angler : Crab, OnRing(i, count, 11), 180);
        Clock.After(TimeSpan.FromSeconds(RoundSeconds), () => Round(match, round + 1));
    }
}
