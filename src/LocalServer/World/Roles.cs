using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>All accounts and their roles, here or away.</summary>
public sealed class Roles
{
    /// <summary>Clients tell players from monsters by this: players' ids begin here.</summary>
    const long FirstRole = 10_000_000_000;

    const long FirstUser = 100_000, FirstInhabitant = 9_000_000;

    static readonly (string Name, int Level)[] _inhabitants = [("Finn", 12), ("Pearl", 9), ("Marlin", 17), ("Isla", 6), ("Kai", 4), ("Luna", 14)];

    readonly GameWorld _world;
    readonly Dictionary<long, Account> _accounts = [];
    readonly Dictionary<string, Account> _visitors = [];
    readonly Dictionary<long, Role> _roles = [];
    long _lastUser = FirstUser, _lastRole = FirstRole;

    internal Roles(GameWorld world)
    {
        _world = world;
        Inhabitants = [.. _inhabitants.Select((who, i) => AddInhabitant(i + 1, who.Name, who.Level))];
    }

    /// <summary>A visitor has got his role: the time to give him what everybody begins with. Not raised for inhabitants.</summary>
    public event Action<Role>? Created;

    /// <summary>The role has been selected, and its client takes messages for its avatar. It is in no room yet.</summary>
    public event Action<Role>? LoggedIn;

    /// <summary>Its client is gone, and it has left its room.</summary>
    public event Action<Role>? LoggedOut;

    /// <summary>The server's own players, so that one who plays alone finds somebody. Their names say what they are.</summary>
    public IReadOnlyList<Role> Inhabitants { get; }

    public IReadOnlyCollection<Role> All => _roles.Values;

    /// <summary>Those that a client plays now.</summary>
    public IEnumerable<Role> Playing => _roles.Values.Where(role => role.Player != null);

    public Role? Find(long guid) => _roles.GetValueOrDefault(guid);

    public Role? Find(string name) => _roles.Values.FirstOrDefault(role => string.Equals(role.Name, name, StringComparison.OrdinalIgnoreCase));

    /// <summary>By the number that the profile shows.</summary>
    public Role? FindUser(long userId) => FindAccount(userId)?.LastRole;

    public Account? FindAccount(long userId) => _accounts.GetValueOrDefault(userId);

    /// <summary>The account of the visitor with this device, made at his first visit.</summary>
    internal Account Visitor(string device)
    {
        if (_visitors.TryGetValue(device, out var known))
            return known;
        var account = new Account(++_lastUser, LoginMethod.Visitor) { IsGameMaster = _world.Options.GameMasters.Contains(device) };
        return _accounts[account.UserId] = _visitors[device] = account;
    }

    internal Role Create(Account account)
    {
        var options = _world.Options;
        var role = Add(new Role(++_lastRole, account, $"Visitor {account.UserId}", options.RoleType) { Gold = options.FirstGold, Gems = options.FirstGems });
        Created?.Invoke(role);
        return role;
    }

    internal void LogIn(Player player, Role role)
    {
        player.Role = player.Account.LastRole = role;
        role.Player = player;
        player.Push(MsgId.CbBaseRoleFullDataSync, new BC_BaseRoleFullInfo { BaseRoleInfo = new() { Guid = role.Guid, ChangeInfoEnable = true } });
        LoggedIn?.Invoke(role);
    }

    internal void LogOut(Player player)
    {
        if (player.Role is not { } role)
            return;
        _world.Rooms.Leave(player);
        (player.Role, role.Player) = (null, null);
        LoggedOut?.Invoke(role);
    }

    Role AddInhabitant(int number, string name, int level)
    {
        var account = _accounts[FirstInhabitant + number] = new Account(FirstInhabitant + number, LoginMethod.Visitor);
        return Add(new Role(FirstRole + account.UserId, account, $"{name} (bot)", _world.Options.RoleType)
        {
            IsInhabitant = true,
            Level = level,
            Gold = 25_000L * level,
            Gems = 40 * level,
            Photo = $"UI/Icon/HeadIcon/head{2 + number % 5}",
        });
    }

    Role Add(Role role)
    {
        role.Account.Roles.Add(role);
        return _roles[role.Guid] = role.Account.LastRole = role;
    }
}
