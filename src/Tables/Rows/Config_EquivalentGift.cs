namespace Oxnyl.Client;

/// <summary>Gifts that can be had as other items of the same worth.</summary>
[Table(0)]
public sealed class Config_EquivalentGift : ConfigRow<Config_EquivalentGift>
{
    public int Id;
    public string GiftName;
    [IdOf<Config_Props>] public int ItemId;
    public ClassEquivalentItemColl EquivalentItemColl;
    public int AddPrivilege;

    public sealed class ClassEquivalentItemColl
    {
        public ClassUnit[] Unit;

        public sealed class ClassUnit
        {
            [IdOf<Config_Props>] public int ItemId;
            public int ItemNum;
        }
    }
}
