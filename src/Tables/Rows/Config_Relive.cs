/*
 * Joins a kind of revival with its cost in items and a list of positions.
 */
namespace Oxnyl.Client;

/// <summary>Ways back to life, and their price.</summary>
[Table(7)]
public sealed class Config_Relive : ConfigRow<Config_Relive>
{
    public int ID;
    public string Desc;
    public bool ShowUI;
    public ZqReliveType ReliveType;
    /// <summary>
    /// The item is named by its Config_Props id; how many are needed is in CostItemCount.
    /// </summary>
    [IdOf<Config_Props>] public int CostItemId;
    public int CostItemCount, CostItemPrice, HpPercent;
    public ClassPostions Postions;

    public sealed class ClassPostions
    {
        public ClassPostion[] Postion;

        public sealed class ClassPostion
        {
            public float X, Y, Z;
        }
    }
}

/// <summary>
/// An unset type is 0, which means OriginalPos.
/// </summary>
public enum ZqReliveType
{
    OriginalPos, EntrancePos, AssignPos, ArenaRelive, RandPos,
}
