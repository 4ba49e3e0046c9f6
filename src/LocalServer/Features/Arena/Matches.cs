/*
 * Gathers waiting players into a match and moves it from entering through preparing and fighting
 * to its end, leaving the rules of the fight to derived classes. Queue fills _waiting, CallWaiting
 * turns it into a match, and Enter sends a called player to a room owned by the match's guid.
 * Events of the battle then tie it to the match, seat the heroes and drop those who fall or leave.
 * Tick decides when a state is over, Advance enters the next one, and Drop takes fighters out of
 * Standing and has heroes ranked.
 */
using Oxnyl.Client;
using Q7GameMessage;
using Vector2 = System.Numerics.Vector2;

namespace Oxnyl.Server;

/// <summary>
/// What arena and dome have in common. Those who ask within a few seconds are called together, come in, wait for the start, and get their ranks in the
/// order in which they fall. Nobody comes in uncalled, and nobody gets up again.
/// </summary>
public abstract class Matches : Feature
{
    protected const int Places = 4, LeaveSeconds = 20;
    protected const float StartRadius = 3.8f;
    const int GatherSeconds = 3, EnterSeconds = 20, PrepareSeconds = 5;

    static readonly Vector2 _middle = new(32, 0);

    readonly ZqSceneType _kind;
    readonly List<Role> _waiting = [];
    readonly List<Match> _matches = [];

    protected Matches(GameWorld world, ZqSceneType kind)
        : base(world)
    {
        _kind = kind;
        var battles = world.Feature<Battles>();
        battles.Begun += Begin;
        battles.Arriving += Arrive;
        battles.Entered += Show;
        battles.Left += hero => Drop(MatchOf(hero.Battle), hero);
        Rooms.Planning += Plan;
        Rooms.Leaving += player => _waiting.Remove(player.Role!);
        Roles.LoggedOut += Cancel;
        // Goes over a copy, as Advance takes an ended match out of the list.
        World.Ticked += _ => _matches.ToList().ForEach(Tick);
    }

    protected abstract int FightSeconds { get; }

    /// <summary>One of so many places on a ring of this width about the middle of the level.</summary>
    protected static Vector2 OnRing(int number, int count, float radius) =>
        Battle.Within(_middle + Course.Direction(270 + 360f * number / count) * new Vector2(radius, StartRadius));

    protected Match? MatchOf(Battle? battle) => battle == null ? null : _matches.Find(match => match.Battle == battle);

    /// <returns>Why not, or none.</returns>
    protected Enum? Queue(Role role)
    {
        if (role.Room?.SceneId != World.Options.LobbyScene)
            return GameError.NotAllowed;
        if (_waiting.Contains(role) || CallFor(role) != null)
            return BattleError.AlreadyMatching;
        _waiting.Add(role);
        // The fourth player ends the gathering at once; otherwise the timer set by the first calls
        // whoever is there after 3 seconds, even him alone.
        if (_waiting.Count == Places)
            CallWaiting();
        else if (_waiting.Count == 1)
            Clock.After(TimeSpan.FromSeconds(GatherSeconds), CallWaiting);
        return null;
    }

    /// <summary>He neither waits nor is called any more, whichever he was.</summary>
    protected void Cancel(Role role)
    {
        _waiting.Remove(role);
        CallFor(role)?.Called.Remove(role);
    }

    protected void Enter(Player player)
    {
        var scene = Tables.Rows<Config_Scene>().First(row => row.SceneType == _kind);
        // Plan checks this Owner, and Begin later finds the match by it.
        var refusal = CallFor(player.Role!) is { } match ? Rooms.Travel(new Journey(player, scene.UID) { Owner = match.Guid }) : BattleError.NotMatched;
        if (refusal != null)
            player.ShowError(refusal);
    }

    protected abstract void TellCall(Role role, int seconds);

    protected abstract void TellState(Role role, ZqChaosArenaState state, int seconds);

    protected abstract void TellStanding(Match match);

    /// <summary>All who come are there.</summary>
    protected virtual void Prepare(Match match) { }

    protected abstract void Fight(Match match);

    protected virtual void OnKill(Match match, Hero killer) { }

    protected abstract bool IsDecided(Match match);

    protected abstract void Rank(Match match, Hero hero, int rank);

    Match? CallFor(Role role) => _matches.Find(match => match.Called.Contains(role));

    void CallWaiting()
    {
        // The timer may find nobody, when a full group was called before it ran out or those
        // waiting have cancelled or left.
        if (_waiting.Count == 0)
            return;
        _matches.Add(new Match(World.NewGuid(), [.. _waiting]) { Until = Clock.Now.AddSeconds(EnterSeconds) });
        _waiting.ForEach(role => TellCall(role, EnterSeconds));
        _waiting.Clear();
    }

    void Plan(Journey journey)
    {
        // The journey must carry no Request and must name the match that called this role. A
        // refusal set earlier is kept.
        if (journey.Scene!.SceneType == _kind && (journey.Request != null || CallFor(journey.Role)?.Guid != journey.Owner))
            journey.Refusal ??= BattleError.NotMatched;
    }

    void Begin(Battle battle)
    {
        if (_matches.Find(match => match.Guid == battle.Room.Owner) is not { } match)
            return;
        (match.Battle, battle.IsTruce) = (battle, true);
        battle.Fallen += (fallen, killer) =>
        {
            if (killer is Hero hero)
                OnKill(match, hero);
            Drop(match, fallen);
        };
    }

    void Arrive(Hero hero)
    {
        if (hero.Battle.Room.Scene!.SceneType != _kind)
            return;
        World.Feature<ArenaRecords>().Strengthen(hero);
        // The count includes the hero himself, so the first to arrive gets place 0.
        hero.Place = OnRing(hero.Battle.Heroes.Count - 1, Places, StartRadius);
        if (MatchOf(hero.Battle) is not { } match)
        {
            // It has ended while his scene loaded.
            SendHome(hero, 0);
            return;
        }
        match.Called.Remove(hero.Role);
        match.Standing.Add(hero);
    }

    void Show(Hero hero)
    {
        if (MatchOf(hero.Battle) is not { } match)
            return;
        TellState(hero.Role, match.State, (int)(match.Until - Clock.Now).TotalSeconds);
        TellStanding(match);
    }

    void Tick(Match match)
    {
        bool isDue = Clock.Now >= match.Until;
        // One whose scene still loads is waited for, but not for ever.
        bool areAllIn = match.Battle?.Room.Coming > 0 ? Clock.Now >= match.Until.AddSeconds(EnterSeconds) : isDue || match.Called.Count == 0;
        switch (match.State)
        {
            // A scene still loading stretches the 20 seconds for entering to 40 at most. With
            // nobody standing, the match ends unfought.
            case ZqChaosArenaState.Entering when areAllIn:
                match.Called.Clear();
                Advance(match, match.Standing.Count == 0 ? ZqChaosArenaState.End : ZqChaosArenaState.Prepare, PrepareSeconds);
                break;
            case ZqChaosArenaState.Prepare when isDue:
                Advance(match, ZqChaosArenaState.Fighting, FightSeconds);
                break;
            // Rivals alone do not keep a fight going: without a hero in Standing it ends before
            // its time.
            case ZqChaosArenaState.Fighting when isDue || IsDecided(match) || !match.Standing.OfType<Hero>().Any():
                Advance(match, ZqChaosArenaState.End, 0);
                break;
        }
    }

    void Advance(Match match, ZqChaosArenaState state, int seconds)
    {
        (match.State, match.Until) = (state, Clock.Now.AddSeconds(seconds));
        match.Battle?.IsTruce = state != ZqChaosArenaState.Fighting;
        match.Battle?.Heroes.ForEach(hero => TellState(hero.Role, state, seconds));
        if (state == ZqChaosArenaState.Prepare)
            Prepare(match);
        else if (state == ZqChaosArenaState.Fighting)
            Fight(match);
        else
        {
            // Of those who are left, the less hurt is the better.
            foreach (var one in match.Standing.OrderBy(one => (float)one.Attributes.Hp / one.Attributes.MaxHp).ToList())
                Drop(match, one);
            // From here on MatchOf finds nothing, so a late arrival is sent home and a later
            // leaver is ignored.
            _matches.Remove(match);
        }
    }

    void Drop(Match? match, ICombatant one)
    {
        // Remove is false for one already dropped, so a hero who falls and then leaves is ranked
        // once. Monsters that were never in Standing stop here too.
        if (match == null || !match.Standing.Remove(one))
            return;
        if (match.Standing.Count > 0)
            TellStanding(match);
        // Who leaves before the start has not taken part.
        if (one is not Hero hero || match.State < ZqChaosArenaState.Fighting)
            return;
        // He is out of Standing by now, so the first of four to fall leaves three and gets rank 4.
        // When time runs out, heroes at 20, 50 and 90 percent health drop in that order and get
        // ranks 3, 2 and 1.
        Rank(match, hero, match.Standing.Count + 1);
        SendHome(hero, LeaveSeconds);
    }

    void SendHome(Hero hero, int seconds) => Clock.After(TimeSpan.FromSeconds(seconds), () =>
    {
        // He may have left by himself during the wait, and must not be pulled out of another room.
        if (hero.Role.Room == hero.Battle.Room)
            Rooms.ToLobby(hero.Role.Player!);
    });
}
