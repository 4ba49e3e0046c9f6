using Google.Protobuf;
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Players who are together in a scene, and its monsters. One of the players has his client move them. It ends when the last one has gone.</summary>
public sealed class Room : Holder
{
    readonly Rooms _rooms;
    readonly List<Player> _players = [];
    readonly List<Role> _guests = [];
    readonly Dictionary<long, Monster> _monsters = [];

    internal Room(Rooms rooms) => _rooms = rooms;

    public required int Id { get; init; }

    public required int SceneId { get; init; }

    public required Config_Scene? Scene { get; init; }

    public required int CopyId { get; init; }

    /// <summary>The guid of the role or team that it belongs to; 0 where everybody may come.</summary>
    public required long Owner { get; init; }

    public required int Capacity { get; set; }

    public IReadOnlyList<Player> Players => _players;

    /// <summary>The server's own players here. They take no place: the feature that brings them has them give way.</summary>
    public IReadOnlyList<Role> Guests => _guests;

    public IReadOnlyDictionary<long, Monster> Monsters => _monsters;

    public Player? Controller => _players.FirstOrDefault();

    /// <summary>Places that nobody has or is on his way to.</summary>
    public int FreePlaces => Capacity - _players.Count - Coming;

    public bool IsOpen { get; internal set; }

    internal int Coming { get; set; }

    /// <summary>Sends the push to everyone here, but the one given.</summary>
    public void Push(MsgId id, IMessage message, Player? except = null)
    {
        foreach (var player in _players)
        {
            if (player != except)
                player.Push(id, message);
        }
    }

    /// <summary>The same to the handlers of a role or monster that they see.</summary>
    public void PushTo(long entityId, MsgId id, IMessage message, Player? except = null)
    {
        foreach (var player in _players)
        {
            if (player != except)
                player.PushTo(entityId, id, message);
        }
    }

    /// <summary>Gives the monster a guid and shows it to all.</summary>
    public void Add(Monster monster)
    {
        monster.Info.Guid = _rooms.NewMonsterGuid();
        _monsters.Add(monster.Guid, monster);
        Push(MsgId.CcPshOnNpcEnterWorld, new NpcEnter { NpcInfo = monster.Describe() });
    }

    /// <param name="tell">False when the clients learn of its end in another way.</param>
    public void Remove(Monster monster, bool tell = true)
    {
        if (_monsters.Remove(monster.Guid) && tell)
            PushLeave(monster.Guid);
    }

    public void AddGuest(Role inhabitant)
    {
        _guests.Add(inhabitant);
        Push(MsgId.CcPshOnPlayerEnterWorld, new PlayerEnter { PlayerInfo = _rooms.Describe(inhabitant, this) });
    }

    public void RemoveGuest(Role inhabitant)
    {
        if (_guests.Remove(inhabitant))
            PushLeave(inhabitant.Guid);
    }

    internal void Add(Player player)
    {
        Push(MsgId.CcPshOnPlayerEnterWorld, new PlayerEnter { PlayerInfo = _rooms.Describe(player.Role!, this) });
        _players.Add(player);
    }

    internal void Remove(Player player)
    {
        var controller = Controller;
        _players.Remove(player);
        PushLeave(player.Role!.Guid);
        if (player == controller && Controller != null)
            Push(MsgId.CcBeRoomControler, new CC_BeRoomControler { Guid = Controller.Role!.Guid });
    }

    void PushLeave(long guid) => Push(MsgId.CcPshOnPlayerLeaveWorld, new CharacterLeave { Guid = guid });
}
