namespace Oxnyl.Server;

/// <summary>Someone who can log in, with his roles.</summary>
public sealed class Account(long userId, int method)
{
    public long UserId { get; } = userId;

    /// <summary>How this account logs in; a stored token stands for it.</summary>
    public int Method { get; } = method;

    /// <summary>May give orders to the servers by chat.</summary>
    public bool IsGameMaster { get; init; }

    /// <summary>Lets the client log in again without asking the player.</summary>
    public Token LoginToken { get; } = new();

    /// <summary>Lets the client through the gate, once, after a login.</summary>
    public Token GateToken { get; } = new();

    public List<Role> Roles { get; } = [];

    public Role? LastRole { get; set; }
}
