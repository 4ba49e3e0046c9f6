using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Everything that the server knows, in memory. One thread at a time: hold <see cref="Sync"/>.</summary>
public sealed class GameWorld(ServerOptions options)
{
    /// <summary>Clients tell players from monsters by this: players' ids begin here.</summary>
    const long FirstRole = 10_000_000_000;

    readonly Dictionary<long, Account> _accounts = [];
    readonly Dictionary<string, Account> _visitors = [];
    readonly List<Room> _rooms = [];
    long _lastUser = 100_000, _lastRole = FirstRole;

    public Lock Sync { get; } = new();

    public ServerOptions Options { get; } = options;

    /// <summary>A player has entered a room and sees it. Features add here what is in it.</summary>
    public event Action<Player>? Entered;

    public event Action<Player>? Leaving;

    /// <summary>Raised ten times a second, with the time since the last.</summary>
    public event Action<TimeSpan>? Ticked;

    public Account? FindAccount(long userId) => _accounts.GetValueOrDefault(userId);

    /// <summary>The account of the visitor with this device, made at his first visit.</summary>
    public Account Visitor(string device)
    {
        if (_visitors.TryGetValue(device, out var known))
            return known;
        var account = new Account(++_lastUser, LoginMethod.Visitor) { IsGameMaster = Options.GameMasters.Contains(device) };
        return _accounts[account.UserId] = _visitors[device] = account;
    }

    public Role CreateRole(Account account)
    {
        var role = new Role(++_lastRole, $"Visitor {account.UserId}", Options.RoleType) { Gold = Options.FirstGold, Gems = Options.FirstGems };
        account.Roles.Add(role);
        account.LastRole = role;
        return role;
    }

    /// <summary>Sends the player on his way to a scene; his client loads it and reports back.</summary>
    public void Travel(Player player, int sceneId, int copyId)
    {
        Leave(player);
        player.Destination = (sceneId, copyId);
        player.Push(MsgId.CbPshEnterRoomResult, new BC_ClientEnterRoomResultPsh
        {
            SceneId = sceneId,
            CopyId = copyId,
            RoomOwner = player.Role!.Guid,
            TimeStamp = DateTimeOffset.UtcNow.ToUnixTimeSeconds(),
        });
    }

    /// <summary>
    /// Puts the player into the room where he was sent, and tells his client what is there. The report of a scene that he left while it loaded looks just
    /// like that of the new one, so a client that reports again is told again.
    /// </summary>
    internal void Enter(Player player)
    {
        if (player.Destination is { } place)
        {
            player.Destination = null;
            var room = _rooms.Find(r => (r.SceneId, r.CopyId) == place);
            if (room == null)
                _rooms.Add(room = new Room(place.SceneId, place.CopyId));
            room.Add(player);
            player.Room = room;
            player.ShowToOthers();
        }
        if (player.Room == null)
            return;
        player.ShowRoom();
        Entered?.Invoke(player);
    }

    internal void Leave(Player player)
    {
        if (player.Room is not { } room)
            return;
        Leaving?.Invoke(player);
        room.Remove(player);
        player.Room = null;
        if (room.Players.Count == 0)
            _rooms.Remove(room);
    }

    internal void Tick(TimeSpan time) => Ticked?.Invoke(time);
}
