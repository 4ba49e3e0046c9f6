using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>A role of an account. Features keep what they know of it in <see cref="Of{T}"/>.</summary>
public sealed class Role(long guid, string name, int roleType)
{
    readonly Dictionary<Type, object> _features = [];

    public long Guid { get; } = guid;

    public string Name { get; set; } = name;

    public int RoleType { get; set; } = roleType;

    public int Level { get; set; } = 1;

    /// <summary>What he bets with.</summary>
    public long Gold { get; set; }

    public long Gems { get; set; }

    public Vector3 Position { get; } = new();

    /// <summary>The heading in degrees.</summary>
    public float Direction { get; set; }

    public PbAttrInfo Attributes { get; } = new() { MaxHp = 1000, Hp = 1000, MaxMp = 100, Mp = 100, WalkSpd = 2000, RunSpd = 5000, RotateSpd = 720_000 };

    /// <summary>A feature's own data about this role, made when it is first asked for.</summary>
    public T Of<T>() where T : class, new()
    {
        if (!_features.TryGetValue(typeof(T), out object? data))
            _features[typeof(T)] = data = new T();
        return (T)data;
    }

    public PbAccountRoleInfo Summary() => new() { Guid = Guid, Name = Name, RoleType = RoleType, Level = Level };
}
