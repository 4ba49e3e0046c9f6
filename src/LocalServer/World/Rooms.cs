using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>The rooms that are open, and the players' way from one to the next. Its events come in the order in which they stand here.</summary>
public sealed class Rooms(GameWorld world)
{
    readonly List<Room> _rooms = [];
    int _lastRoom;
    long _lastMonster;

    /// <summary>A journey is being planned. Nothing may change yet: another feature can still refuse.</summary>
    public event Action<Journey>? Planning;

    /// <summary>The first player is on his way to a new room.</summary>
    public event Action<Room>? Opened;

    /// <summary>A player is about to appear in his <see cref="Player.Room"/>: the time to give him a seat or a place.</summary>
    public event Action<Player>? Arriving;

    /// <summary>Features add what everybody in the room sees of a role.</summary>
    public event Action<Role, Room, PbPlayerInfo>? Describing;

    /// <summary>Features add what only the player himself learns at each entry.</summary>
    public event Action<Role, PbCellRoleFullInfo>? DescribingSelf;

    /// <summary>His client has been told of the room, and takes messages about what is in it. One that reports its scene again is told again.</summary>
    public event Action<Player>? Entered;

    public event Action<Player>? Leaving;

    public event Action<Room>? Closed;

    public IReadOnlyList<Room> All => _rooms;

    /// <summary>Sends the player on his way, unless a feature refuses; his client loads the scene and reports back.</summary>
    /// <returns>Why not, or none.</returns>
    public Enum? Travel(Journey journey)
    {
        if (Plan(journey) is { } refusal)
            return refusal;
        Go(journey);
        return null;
    }

    public Enum? Travel(Player player, int sceneId, int copyId = 0) => Travel(new Journey(player, sceneId, copyId));

    public void ToLobby(Player player) => Travel(player, world.Options.LobbyScene);

    /// <summary>Why the journey would be refused, or none. Changes nothing.</summary>
    public Enum? Plan(Journey journey)
    {
        journey.Scene = world.Tables.Row<Config_Scene>(journey.SceneId);
        if (journey.Scene == null)
            return GameError.NoSuchScene;
        Planning?.Invoke(journey);
        if (journey.Room is { } room && !HasPlace(room, journey.Player))
            journey.Refusal ??= GameError.AllSeatsTaken;
        return journey.Refusal;
    }

    /// <summary>Begins a journey that was planned and not refused.</summary>
    public void Go(Journey journey)
    {
        var player = journey.Player;
        Leave(player);
        var room = journey.Room is { IsOpen: true } wanted ? wanted : _rooms.Find(room =>
            (room.SceneId, room.CopyId, room.Owner) == (journey.SceneId, journey.CopyId, journey.Owner) && room.FreePlaces > 0) ?? Open(journey);
        room.Coming++;
        player.Destination = room;
        player.Push(MsgId.CbPshEnterRoomResult, new BC_ClientEnterRoomResultPsh
        {
            SceneId = room.SceneId,
            CopyId = room.CopyId,
            RoomId = room.Id,
            RoomOwner = room.Owner != 0 ? room.Owner : journey.Role.Guid,
            TimeStamp = world.Clock.Seconds,
        });
    }

    /// <summary>
    /// Puts the player into the room where he was sent, and tells his client what is there. The report of a scene that he left while it loaded looks just
    /// like that of the new one, so a client that reports again is told again.
    /// </summary>
    internal void Enter(Player player)
    {
        if (player.Destination is { } room)
        {
            (player.Room, player.Destination) = (room, null);
            Arriving?.Invoke(player);
            room.Coming--;
            room.Add(player);
        }
        if (player.Room == null)
            return;
        ShowRoom(player, player.Role!, player.Room);
        Entered?.Invoke(player);
    }

    internal void Leave(Player player)
    {
        if (player.Destination is { } destination)
        {
            player.Destination = null;
            destination.Coming--;
            CloseIfEmpty(destination);
        }
        if (player.Room is not { } room)
            return;
        Leaving?.Invoke(player);
        room.Remove(player);
        player.Room = null;
        CloseIfEmpty(room);
    }

    internal long NewMonsterGuid() => ++_lastMonster;

    internal PbPlayerInfo Describe(Role role, Room room)
    {
        var info = new PbPlayerInfo
        {
            Guid = role.Guid,
            RoleType = role.RoleType,
            IsNpc = role.IsInhabitant ? 1 : 0,
            NickName = role.Name,
            HeadImgUrl = role.Photo,
            Level = role.Level,
            VipLv = role.VipLevel,
            Positon = role.Position,
            Rotaion = new Vector3 { Y = role.Direction },
            AttrInfo = role.Attributes,
            AttrBaseInfo = role.Attributes,
        };
        Describing?.Invoke(role, room, info);
        return info;
    }

    static bool HasPlace(Room room, Player player) => room.FreePlaces > 0 || player.Room == room || player.Destination == room;

    Room Open(Journey journey)
    {
        var room = new Room(this)
        {
            Id = ++_lastRoom,
            SceneId = journey.SceneId,
            Scene = journey.Scene,
            CopyId = journey.CopyId,
            Owner = journey.Owner,
            Capacity = journey.Scene is { PlayerMaxNum: > 0 and var most } ? most : int.MaxValue,
            IsOpen = true,
        };
        _rooms.Add(room);
        Opened?.Invoke(room);
        return room;
    }

    void CloseIfEmpty(Room room)
    {
        if (room.Players.Count + room.Coming > 0)
            return;
        room.IsOpen = false;
        _rooms.Remove(room);
        Closed?.Invoke(room);
    }

    /// <summary>What the client must be told on entering a room, in this order: himself, the others, the monsters, and last that the room is ready.</summary>
    void ShowRoom(Player player, Role role, Room room)
    {
        var self = new PbCellRoleFullInfo
        {
            Guid = role.Guid,
            HeroId = role.RoleType,
            NickName = role.Name,
            Level = role.Level,
            UserId = role.Account.UserId,
            VipLevel = role.VipLevel,
            VipExp = (int)Math.Min(role[ZqCurrencyType.VipExp], int.MaxValue),
            Exp = role[ZqCurrencyType.Exp],
            DragonCrystal = role[ZqCurrencyType.DragonCrystal],
            BindDracrystal = role[ZqCurrencyType.BindDragonCrystal],
            Gold = role[ZqCurrencyType.Gold],
            ArenaCash = role[ZqCurrencyType.ArenaCash],
            GoldenCash = role[ZqCurrencyType.GoldCash],
        };
        DescribingSelf?.Invoke(role, self);
        player.Push(MsgId.CcPlayerEnterRoomResult,
            new PlayerEnterRoomResult { SceneId = room.SceneId, RoomId = room.Id, SelfPlayerInfo = Describe(role, room), SelfRoleInfo = self });
        // The client does not take these from the record.
        foreach (var currency in (ReadOnlySpan<ZqCurrencyType>)[ZqCurrencyType.GambleGold, ZqCurrencyType.GambleGem, ZqCurrencyType.GambleEnvelope])
            role.Show(currency);
        foreach (var other in room.Players.Where(other => other != player).Select(other => other.Role!).Concat(room.Guests))
            player.Push(MsgId.CcPshOnPlayerEnterWorld, new PlayerEnter { PlayerInfo = Describe(other, room) });
        foreach (var monster in room.Monsters.Values)
            player.Push(MsgId.CcPshOnNpcEnterWorld, new NpcEnter { NpcInfo = monster.Describe() });
        player.Push(MsgId.CcPshOnEnableTriggers, new OnEnableTriggersPsh { Enable = true, Controller = room.Controller!.Role!.Guid });
    }
}
