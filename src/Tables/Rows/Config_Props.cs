/*
 * Describes each item once, so that other tables need only its id. Config_Recharge, Config_Store,
 * Config_Relive and several reward tables point here through fields marked IdOf, which means that
 * removing a row or changing its ID affects them too. Ways to get the item and its terms of sale
 * sit in nested objects.
 */
namespace Oxnyl.Client;

/// <summary>Everything that can be owned: money, guns, materials.</summary>
[Table(118)]
public sealed class Config_Props : ConfigRow<Config_Props>
{
    public int ID;
    public string ItemName;
    public ZqMaterialMajorType ItemType;
    public ZqMaterialSubType ItemSmall;
    public int ItemLevel, NeedLevel;
    public ZqQualityType Quality;
    [PathOf(PathKind.Picture)] public string ImagePath, RewardPath;
    [PathOf(PathKind.Template)] public string ModelPath;
    [IdOf<Config_DropEffect>] public int DropEffect;
    public string ItemDescription;
    public int SalePrice, StackLimit, GetWayItemId;
    /// <summary>
    /// Null until filled, as is the array inside it, so both levels matter when walking the ways to
    /// get an item.
    /// </summary>
    public ClassGetWay GetWay;
    public int ExtraPropertyId;
    public string RoleLimit;
    public int PropsEvent;
    public bool AdminEnable, IsAutoUse, IsQuickUse, CanBeGiving, CanBeRecycle;
    public int ProcessTime;
    public bool IsCloseBag;
    public ClassBourseConfig BourseConfig;

    public sealed class ClassGetWay
    {
        public ClassGetWayUnit[] GetWayUnit;

        public sealed class ClassGetWayUnit
        {
            public string GetWayInfo;
            public int GetWayId;
        }
    }

    public sealed class ClassBourseConfig
    {
        public bool CanSale, IsTreasure;
        public int DefaultPrice, MinPrice, MaxPrice;
    }
}

public enum ZqMaterialMajorType
{
    Equip, Consumable, Synthetic, RawMaterial, Diamond, Mission, Rune, Currency,
}

/// <summary>
/// Numbered by position, apart from other enums with the same names: Gold is 40 here but 3 in
/// ZqCfgCashType, so convert between them by name and not by a cast.
/// </summary>
public enum ZqMaterialSubType
{
    None, Arms, Clothes, Pants, HandGuard, Head, Pauldrons, Necklace, Ring, Plant, Fish, Medicine, Cooking, Material, Daisan, Diwang, Haihun, Heiyao, Huilong,
    Huoou, Flower, Tree, TitleDeed, HomeMaterial, AttackRune, DefenseRune, AssistRune, BigRune, Antique, Halidom, BloodCrystal, WaterCraystal, IdentifyScroll,
    BloodPureSpirit, OneSkillBook, TwoSkillBook, ElementFragment, gift, DragonCrystal, BindDragonCrystal, Gold, Exp, ArenaCash, GoldenCash, GambleGold,
    GambleGem, GambleEnvelope, WechatEnvelope, Physical, PeloIntegral, PeloTicket, Coralal, Pearl, MonsterFragment, Mixture, BlessTicket, VipExp, NewbieScore,
    Bonus,
}

/// <summary>
/// The order is not a ranking to rely on: White comes last with 5, after Red with 4, and the
/// default 0 is Green.
/// </summary>
public enum ZqQualityType
{
    Green, Blue, Purple, Orange, Red, White,
}
