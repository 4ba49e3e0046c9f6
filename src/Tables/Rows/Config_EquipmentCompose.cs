/*
 * Leads from one item to the next, with a list of the materials and counts that the step takes.
 */
namespace Oxnyl.Client;

/// <summary>What equipment is made of.</summary>
[Table(3)]
public sealed class Config_EquipmentCompose : ConfigRow<Config_EquipmentCompose>
{
    public int ID;
    /// <summary>
    /// The attribute holds for both fields, so each is an id in Config_Props.
    /// </summary>
    [IdOf<Config_Props>] public int CurItemId, NextItemId;
    public ClassComposeSrcList ComposeSrcList;

    public sealed class ClassComposeSrcList
    {
        public ClassComposeSrcInfo[] ComposeSrcInfo;

        public sealed class ClassComposeSrcInfo
        {
            [IdOf<Config_Props>] public int ItemId;
            public string ItemName;
            public int Count;
        }
    }
}
