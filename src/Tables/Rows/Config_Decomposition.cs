/*
 * Maps one item, CurItemId, to the list of items and counts that it yields when broken down.
 */
namespace Oxnyl.Client;

/// <summary>What an item breaks down to.</summary>
[Table(3)]
public sealed class Config_Decomposition : ConfigRow<Config_Decomposition>
{
    public int ID;
    [IdOf<Config_Props>] public int CurItemId;
    public string DecompositionDes;
    public ClassDecompositionSrcList DecompositionSrcList;

    public sealed class ClassDecompositionSrcList
    {
        /// <summary>
        /// One entry for each kind of item yielded; Count says how many of it.
        /// </summary>
        public ClassDecompositionSrcInfo[] DecompositionSrcInfo;

        public sealed class ClassDecompositionSrcInfo
        {
            [IdOf<Config_Props>] public int ItemId;
            /// <summary>
            /// Text beside the id; ItemId is what points to the item's row in Config_Props.
            /// </summary>
            public string ItemName;
            public int Count;
        }
    }
}
