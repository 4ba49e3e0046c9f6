/*
 * Ties each fighting room to a Battle and each role in it to a Hero. The events of the rooms drive
 * this: opening makes the battle, arriving makes the hero, leaving and closing remove them.
 * Requests registered through On are answered with the caller's hero, and each tick of the world
 * is passed on to all battles. Other features join in through Begun, Arriving, Entered and Left.
 */
using Oxnyl.Client;
using Q7GameMessage;
using Vector2 = System.Numerics.Vector2;

namespace Oxnyl.Server;

/// <summary>The rooms in which players walk and fight: where they appear, their steps, and their return to life.</summary>
public sealed class Battles : Feature
{
    /// <summary>What a client says of moves that it has led. This server leads all monsters itself, and waits for none of it.</summary>
    static readonly MsgId[] _reports =
    [
        MsgId.CcStageTransit, MsgId.CcEndGoBornLocation, MsgId.CcEndGoToAttackLocation, MsgId.CcEndGoToEnemy, MsgId.CcEndMotionTo,
        MsgId.CcStartClientControlMove, MsgId.CcStopClientControlMove, MsgId.CcClientEntityReady,
    ];

    /// <summary>
    /// A battle is listed from the opening of its room to its closing.
    /// </summary>
    readonly Dictionary<Room, Battle> _battles = [];
    /// <summary>
    /// A hero is listed from Arrive to Leave. The answers to requests in a battle look him up
    /// without a check, so nobody may be in such a room without an entry here.
    /// </summary>
    readonly Dictionary<Role, Hero> _heroes = [];

    public Battles(GameWorld world)
        : base(world)
    {
        // It tells the skills of the tables at each arrival, and has to come first.
        world.Feature<SkillFeature>();
        Rooms.Opened += Open;
        Rooms.Arriving += Arrive;
        Rooms.Describing += Describe;
        Rooms.Entered += Show;
        Rooms.Leaving += Leave;
        Rooms.Closed += room => _battles.Remove(room);
        World.Ticked += Tick;
        On<CC_UpdatePostionSync>(MsgId.CcUpdateVolatileData, Move);
        On<CharacterRunReq>(MsgId.CcCharacterRun, Run);
        On<Character_NavAgentReq>(MsgId.CcNavAgent, (hero, request) =>
            hero.Role.Tell(MsgId.CcNavAgent, new Character_NavAgentResp { DestPos = request.DestPos, State = request.State && hero.IsAlive }));
        On<PlayerRandomMoveReq>(MsgId.CcPlayerRandomMove, (hero, _) => hero.Role.Tell(MsgId.CcPlayerRandomMove,
            new PlayerRandomMoveResp { Postion = hero.Role.Position, Direction = Ground.InSpace(Course.Direction(World.Chance.Between(0, 360))) }));
        On<CC_ClientReliveReq>(MsgId.CcReliveReq, (hero, request) => Revive(hero, request.ReliveId));
        // The same return to life as the request above, but in the way that the scene names as its
        // default.
        Base.OnIn<CC_PlayerChooseRebornReq>(IsBattle, MsgId.CcPlayerChooseReborn, (call, _) =>
            Revive(_heroes[call.Role], call.Role.Room!.Scene!.DefaultReliveId));
        Base.OnIn<NoneReq>(IsBattle, MsgId.CcAirunningSuccess, (_, _) => { });
        Base.On<NoneReq>(MsgId.CbBackToLastCityScene, (call, _) => Rooms.ToLobby(call.Player));
        Base.On<CB_RoleSelectAvatarReq>(MsgId.CbRoleSelectAvatar, SelectHero);
        foreach (var report in _reports)
            Cell.OnIn<NoneReq>(IsBattle, report, (_, _) => { });
    }

    public event Action<Battle>? Begun;

    /// <summary>Nobody has been told of him yet: the time to give him another place or more strength.</summary>
    public event Action<Hero>? Arriving;

    public event Action<Hero>? Entered;

    /// <summary>He is no longer among the heroes of his battle.</summary>
    public event Action<Hero>? Left;

    /// <summary>
    /// A room without a scene is no battle, so code behind this check can rely on the scene.
    /// </summary>
    public static bool IsBattle(Room room) =>
        room.Scene?.SceneType is ZqSceneType.BattleScene or ZqSceneType.EnvelopeBattleScene or ZqSceneType.PvpScene or ZqSceneType.Dome;

    public Hero? HeroOf(Role role) => _heroes.GetValueOrDefault(role);

    /// <summary>Registers the answer to what a player asks in a battle.</summary>
    public void On<T>(MsgId id, Action<Hero, T> answer) where T : class, Google.Protobuf.IMessage<T>, new() =>
        Cell.OnIn<T>(IsBattle, id, (call, request) => answer(_heroes[call.Role], request));

    /// <summary>
    /// Spreads arrivals to both sides of the middle: number 0 stands at 0, 1 at -1.6, 2 at 1.6 and
    /// 3 at -3.2. The halving is a whole division.
    /// </summary>
    static Vector2 Entrance(int number) => new(0, (number + 1) / 2 * (number % 2 == 0 ? 1.6f : -1.6f));

    static bool Step(Hero hero, Vector3? place)
    {
        // The sum is finite only if both numbers are, so one test keeps NaN and infinity out of
        // the hero's place.
        if (!hero.IsAlive || place == null || !float.IsFinite(place.X + place.Z))
            return false;
        hero.WalkTo(Battle.Within(Ground.Flat(place)));
        return true;
    }

    /// <summary>The others are not told: they play his runs.</summary>
    static void Move(Hero hero, CC_UpdatePostionSync report)
    {
        // He turns only with a step that was accepted, so a fallen hero keeps his direction.
        if (Step(hero, report.Postion) && float.IsFinite(report.Dir))
            hero.Role.Direction = report.Dir;
    }

    static void Run(Hero hero, CharacterRunReq request)
    {
        // The way is divided by its length below, so one too short for that is dropped; NaN fails
        // both comparisons.
        if (request.Direction is not { } way || Ground.Flat(way).Length() is not (> 0.01f and < float.MaxValue and var length))
            return;
        // A start needs a valid step, but a stop is passed on even without one, or the others
        // would see him run on after a fall.
        if (!Step(hero, request.Postion ?? hero.Role.Position) && request.Run)
            return;
        // The direction is brought to length 1: (3, 4) becomes (0.6, 0.8). The position is the one
        // that the server holds, not the one reported.
        var run = new CharacterRunResp { Run = request.Run, Direction = new Vector3(way.X / length, 0, way.Z / length), Postion = hero.Role.Position };
        hero.Battle.Room.PushTo(hero.Guid, MsgId.CcCharacterRun, run, except: hero.Role.Player);
    }

    void Open(Room room)
    {
        if (!IsBattle(room))
            return;
        // Stored before Begun is raised, so the battle is already listed when the other features
        // hear of it.
        _battles[room] = new Battle(room, World);
        Begun?.Invoke(_battles[room]);
    }

    void Arrive(Player player)
    {
        if (!_battles.TryGetValue(player.Room!, out var battle))
            return;
        // Members of Chaos are enemies even of each other, which lets players fight one another in
        // a PvP scene; elsewhere they share a camp.
        var camp = battle.Room.Scene!.SceneType == ZqSceneType.PvpScene ? ZqCamp.Chaos : ZqCamp.Friend;
        // The count is read before he joins the list, so the first to come gets place 0.
        var hero = _heroes[player.Role!] = new Hero(player.Role!, battle, camp) { Place = Entrance(battle.Heroes.Count) };
        hero.Role.Direction = 90;
        battle.Heroes.Add(hero);
        Arriving?.Invoke(hero);
        // Comes after Arriving, so the skills are told once the other features have made their
        // changes to him.
        hero.TellSkills();
    }

    void Describe(Role role, Room room, PbPlayerInfo info)
    {
        if (HeroOf(role) is { } hero)
            (info.CampId, info.AttrInfo, info.AttrBaseInfo) = ((int)hero.Camp, hero.Attributes, hero.Attributes);
    }

    void Show(Player player)
    {
        if (HeroOf(player.Role!) is not { } hero)
            return;
        // Tells the newcomer how the monsters are moving, since he missed the messages sent before
        // he came.
        foreach (var foe in hero.Battle.Foes)
            player.PushTo(foe.Guid, MsgId.CcCharacterRun, foe.Movement());
        Entered?.Invoke(hero);
    }

    void Leave(Player player)
    {
        // Rooms that are no battles have no hero for the role, and end here.
        if (!_heroes.Remove(player.Role!, out var hero))
            return;
        hero.Battle.Heroes.Remove(hero);
        // Raised while he still has his place, which is reset only afterwards.
        Left?.Invoke(hero);
        (hero.Place, hero.Role.Direction) = (default, 0);
    }

    void Tick(TimeSpan time)
    {
        // The copy keeps the loop valid if a battle is added or removed during a tick.
        foreach (var battle in _battles.Values.ToArray())
            battle.Tick((float)time.TotalSeconds);
    }

    void Revive(Hero hero, int reliveId)
    {
        // Only the ways that the scene lists are open; without a list there is none.
        var way = hero.Battle.Room.Scene!.ReliveIdList?.Contains(reliveId) == true ? Tables.Row<Config_Relive>(reliveId) : null;
        // Payment is the last check, so a hero who is alive or asks for a closed way loses
        // nothing. A price of zero is free.
        var refusal = hero.IsAlive ? BattleError.NotFallen : way == null ? GameError.NotAllowed
            : way.CostItemPrice > 0 ? Belongings.Take(hero.Role, new Goods(way.CostItemId, way.CostItemPrice)) : null;
        hero.Role.Tell(MsgId.CcReliveReq, new NoneResp { Ret = refusal.Ret() });
        if (refusal != null)
            return;
        // Only this way takes him back to the middle of the entrance; with others he rises where
        // he fell.
        if (way!.ReliveType == ZqReliveType.EntrancePos)
        {
            hero.Place = Entrance(0);
            hero.Battle.Room.PushTo(hero.Guid, MsgId.CcPshOnUpdatePosDir,
                new CC_UpdatePostionSync { EntityId = hero.Guid, Postion = hero.Role.Position, Dir = 90 });
        }
        // With 350 at most and 50 percent he rises with 175.
        hero.Attributes.Hp = hero.Attributes.MaxHp * way.HpPercent / 100;
        hero.Battle.ShowLife(hero);
    }

    void SelectHero(Call call, CB_RoleSelectAvatarReq request)
    {
        // An unknown avatar has no row, and a comparison with null is false, so it is refused.
        // Nobody can change during a battle.
        bool may = request.Guid == call.Role.Guid && HeroOf(call.Role) == null && Tables.Row<Config_UnitsBasis>(request.AvatarId)?.VipLv <= call.Role.VipLevel;
        if (may)
            call.Role.RoleType = request.AvatarId;
        call.Reply(new CB_RoleSelectAvatarResp { Ret = may ? 0 : (int)GameError.NotAllowed });
    }
}
