namespace Oxnyl.Server;

/// <summary>Where a role keeps what is no money.</summary>
public interface IItemStore
{
    /// <summary>Why the role cannot give up the one and then hold the other, or none. Each item is named once a side, and has a row.</summary>
    Enum? Check(Role role, IReadOnlyList<Goods> taken, IReadOnlyList<Goods> given);

    /// <summary>Does what has passed the check, and tells the role's client.</summary>
    void Apply(Role role, IReadOnlyList<Goods> taken, IReadOnlyList<Goods> given);
}
