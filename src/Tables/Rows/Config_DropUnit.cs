/*
 * Holds the items that a unit can drop, with their chances and counts, and limits for each person
 * and for the server.
 */
namespace Oxnyl.Client;

/// <summary>Drops with their chances.</summary>
[Table(9)]
public sealed class Config_DropUnit : ConfigRow<Config_DropUnit>
{
    public int Id;
    public string Name;
    public int PersonalDropMax, ServerDropMax, ServerDropCd;
    public ClassDropItemList DropItemList;

    public sealed class ClassDropItemList
    {
        /// <summary>
        /// Here each drop is an object of its own; the arrays below have the same five columns, one
        /// array for each column.
        /// </summary>
        public ClassDropItem[] DropItem;
        [IdOf<Config_Props>] public int[] ItemId;
        public string[] ItemName;
        public int[] Prob;
        public bool[] IsPseudo;
        public int[] Count;

        public sealed class ClassDropItem
        {
            [IdOf<Config_Props>] public int ItemId;
            public string ItemName;
            public int Prob;
            public bool IsPseudo;
            public int Count;
        }
    }
}
