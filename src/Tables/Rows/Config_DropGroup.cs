/*
 * Gathers drop units into a group, with a rule for who picks the drops up.
 */
namespace Oxnyl.Client;

/// <summary>Groups of drops.</summary>
[Table(8)]
public sealed class Config_DropGroup : ConfigRow<Config_DropGroup>
{
    public int Id;
    public string Name, SetName;
    public ZqDropPickType PickType;
    public ClassDropUnitList DropUnitList;

    public sealed class ClassDropUnitList
    {
        public ClassDropUnit[] DropUnit;

        public sealed class ClassDropUnit
        {
            /// <summary>
            /// Several units can share one entry, and then its single Prob and Count stand for them
            /// together.
            /// </summary>
            public int[] UnitId;
            public int Prob, Count;
        }
    }
}

/// <summary>
/// AutoPick is 0, so a row with no rule set has this one.
/// </summary>
public enum ZqDropPickType
{
    AutoPick, TeamPick, FreePick, LuckyDicePick, BidPick,
}
