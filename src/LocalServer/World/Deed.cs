namespace Oxnyl.Server;

/// <summary>Something that a role has done and that other features count: tasks, ranks, achievements.</summary>
/// <param name="Id">The row that it is about, if any.</param>
public readonly record struct Deed(DeedKind Kind, long Amount = 1, int Id = 0);

public enum DeedKind
{
    /// <summary>The amount is the bet, the id the gun.</summary>
    Shot,

    /// <summary>The amount is the gold won, the id the monster.</summary>
    Catch,

    /// <summary>The amount is the new level.</summary>
    LevelUp,

    /// <summary>The id is the item.</summary>
    UseItem,

    /// <summary>The id is the item.</summary>
    Buy,

    /// <summary>A monster of an adventure; the id is the monster.</summary>
    Kill,

    /// <summary>An adventure was won; the id is the scene.</summary>
    Finish,
}
