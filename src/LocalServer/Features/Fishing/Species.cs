using Oxnyl.Client;

namespace Oxnyl.Server;

/// <summary>A kind of fish with what it pays in one room, as multiples of the bet.</summary>
public sealed record Species(Config_MonsterBasis Row, int Least, int Most)
{
    public double Mean => (Least + Most) / 2.0;

    /// <summary>Units a second: the richer, the slower.</summary>
    public float Speed => 1.95f * MathF.Pow((float)Mean, -0.15f);

    /// <summary>It comes in shoals, and it is what lightning and whirlpools take along.</summary>
    public bool IsSmall => Row.FishType == MonsterType.Normal;

    public bool IsBoss => Row.FishType == MonsterType.Boss;

    public static Species Of(int monsterId, int copyId, Tables tables)
    {
        var row = tables.Row<Config_MonsterBasis>(monsterId)!;
        var here = tables.Rows<Config_MonsterCopyMultiple>().FirstOrDefault(other => other.CopyID == copyId && other.MonsteID == monsterId);
        return new Species(row, here?.MinMultiple ?? row.MinMultiple, here?.MaxMultiple ?? row.MaxMultiple);
    }
}
