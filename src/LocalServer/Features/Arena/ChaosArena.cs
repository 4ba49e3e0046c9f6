/*
 * Fills the free places of a match with computer-run rivals and lets it run until fewer than two
 * are standing, no hero is left or the time is up. The base class drives the phases and calls the
 * overrides here: Prepare adds the rivals, Fight sets a timer for the jellies, OnKill raises the
 * grade and may open a skill choice, and Rank pays out. Requests from clients reach the base's
 * Queue, Cancel and Enter through the handlers set in the constructor. Open skill choices are kept
 * in _choosing.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Everybody against everybody, with rivals of the server's on the free places. A first kill wins a skill; jellies end a long fight.</summary>
public sealed class ChaosArena : Matches
{
    const int Rival = 283027, Jelly = 284027, JellySeconds = 40, Grades = 4;

    static readonly int[] _prizeSkills = [285001, 286001];

    /// <summary>By rank.</summary>
    static readonly int[] _gold = [1200, 600, 300, 100];

    /// <summary>
    /// Heroes with an open skill choice, from whichever match. Choose accepts a skill only from a
    /// hero in here, so he must go once he has chosen, given up or left.
    /// </summary>
    readonly HashSet<Hero> _choosing = [];

    public ChaosArena(GameWorld world)
        : base(world, ZqSceneType.PvpScene)
    {
        Base.On<CB_MatchChaosArenaReq>(MsgId.CbChaosArenaMatch, (call, _) => call.Reply(new BC_MatchChaosArenaResp { Ret = Queue(call.Role).Ret() }));
        Base.On<CB_CancelMatchChaosArenaReq>(MsgId.CbChaosArenaCancelMatch, (call, _) =>
        {
            Cancel(call.Role);
            call.Reply(new BC_CancelMatchChaosArenaResp());
        });
        Base.On<CB_EnterChaosArenaPrepareRoomReq>(MsgId.CbChaosArenaEnterPrepareRoom, EnterOrLeave);
        var battles = world.Feature<Battles>();
        battles.On<CC_ArenaSwapSkillReq>(MsgId.CcArenaSwapSkillReq, Choose);
        battles.On<CC_GiveUpArenaSkillReq>(MsgId.CcGiveUpArenaSkill, (hero, _) => EndChoice(hero));
        battles.Left += hero => _choosing.Remove(hero);
    }

    protected override int FightSeconds => 120;

    protected override void TellCall(Role role, int seconds) =>
        role.Tell(MsgId.CbChaosArenaStartNotice, new BC_StartChaosArenaNotice { LastSeconds = seconds });

    protected override void TellState(Role role, ZqChaosArenaState state, int seconds) =>
        role.Tell(MsgId.CbChaosArenaStateSync, new BC_ChaosArenaStateSync { State = (int)state, LastSeconds = seconds });

    protected override void TellStanding(Match match) =>
        match.Battle!.Room.Push(MsgId.CcArenaLastPlayerCountSync, new CC_ArenaLastPlayerCountSync { LastCount = match.Standing.Count });

    protected override void Prepare(Match match)
    {
        // Heroes took the ring places in the order they came, so with one hero the rivals get
        // places 1, 2 and 3. Being in Standing, rivals count for the ranks and for IsDecided as
        // heroes do.
        for (int place = match.Standing.Count; place < Places; place++)
            match.Standing.Add(match.Battle!.Add(Rival, OnRing(place, Places, StartRadius), 180));
        TellStanding(match);
    }

    protected override void Fight(Match match) => Clock.After(TimeSpan.FromSeconds(JellySeconds), () =>
    {
        // The timer is not called off when a match ends early, so one decided after 30 seconds
        // still gets here.
        if (match.State != ZqChaosArenaState.Fighting)
            return;
        // Jellies stay out of Standing: they take no rank and do not keep the match going.
        for (int i = 0; i < 2; i++)
            match.Battle!.Add(Jelly, OnRing(i, 2, 12), 180);
        match.Battle!.Room.Push(MsgId.CcPoisonNpcSync, new CC_ArenaPoisonNpcListSync { PoisonNpcList = { Jelly } });
    });

    protected override void OnKill(Match match, Hero killer)
    {
        // One kill gives grade 2, three give grade 4, and more leave it there.
        int grade = Math.Min(1 + killer.Kills, Grades);
        killer.Role.Tell(MsgId.CcArenaFightingDataSync, new CC_ArenaFightingDataSync { ArenaLevel = grade, ArenaExp = killer.Kills });
        killer.Battle.Room.PushTo(killer.Guid, MsgId.CcArenaLvSync, new CC_ArenaLvSync { ArenaLevel = grade });
        if (killer.Kills == 1 && _choosing.Add(killer))
            killer.Role.Tell(MsgId.CcArenaSkillChoiceSync,
                new CC_SyncArenaSkillChoice { SkillChoices = { new PbArenaSkillChoiceInfo { SkillIds = { _prizeSkills } } } });
    }

    protected override bool IsDecided(Match match) => match.Standing.Count < 2;

    protected override void Rank(Match match, Hero hero, int rank)
    {
        var result = new CC_ArenaFinishSync { Rank = rank, KillCount = hero.Kills, AutoLeaveSec = LeaveSeconds };
        var records = World.Feature<ArenaRecords>();
        // Comes before the check below, so a hero who walks out still has his result counted.
        records.Count(hero.Role, rank, hero.Kills);
        // Walking out wins nothing.
        if (!hero.Battle.Heroes.Contains(hero))
            return;
        // Ranks start at 1: rank 1 reads index 0 for 1200, rank 4 index 3 for 100.
        result.GoldNum = _gold[Math.Min(rank, _gold.Length) - 1];
        Belongings.Give(hero.Role, Gold(result.GoldNum));
        if (rank <= 2)
            result.AwardItems.Add(new PbSimlpeItemInfo { ItemId = records.GiveRune(hero.Role), ItemCount = 1 });
        hero.Role.Tell(MsgId.CcArenaFinishSync, result);
    }

    void EnterOrLeave(Call call, CB_EnterChaosArenaPrepareRoomReq request)
    {
        // Without Enter the request means leaving: from inside the arena back to the lobby, from
        // elsewhere by giving up the wait or the call.
        if (request.Enter)
            Enter(call.Player);
        else if (call.Role.Room?.Scene?.SceneType == ZqSceneType.PvpScene)
            Rooms.ToLobby(call.Player);
        else
            Cancel(call.Role);
    }

    void Choose(Hero hero, CC_ArenaSwapSkillReq request)
    {
        if (!_choosing.Contains(hero) || !_prizeSkills.Contains(request.SkillId) || request.BtnType != (int)ZqSkillBtnType.ArenaA)
        {
            hero.Role.Player!.ShowError(BattleError.NoChoice);
            return;
        }
        hero.Learn(request.SkillId, ZqSkillBtnType.ArenaA);
        hero.TellSkills();
        EndChoice(hero);
    }

    void EndChoice(Hero hero)
    {
        _choosing.Remove(hero);
        hero.Role.Tell(MsgId.CcArenaSkillChoiceSync, new CC_SyncArenaSkillChoice());
    }
}
