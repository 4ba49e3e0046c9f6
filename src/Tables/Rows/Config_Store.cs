/*
 * Describes goods by the item in Config_Props, the shop, up to two prices and optional limits.
 */
namespace Oxnyl.Client;

/// <summary>What the shops sell.</summary>
[Table(32)]
public sealed class Config_Store : ConfigRow<Config_Store>
{
    public int ID;
    public string ItemName;
    public ZqShopType ShopType;
    [IdOf<Config_Props>] public int UIDProp;
    public ZqGoodsType ItemType;
    public ZqPartType PartName;
    public bool isShopping;
    /// <summary>
    /// Each price has its own currency, so PrimePrice goes with PrimeCashType and SecondPrice with
    /// SecondCashType. Don't compare the two amounts without looking at the currencies.
    /// </summary>
    public ZqCfgCashType PrimeCashType;
    public int PrimePrice;
    public ZqCfgCashType SecondCashType;
    public int SecondPrice;
    public bool isDiscount;
    public int DiscountValue;
    public bool isTimeLimit;
    public ClassTimeLimitConfig TimeLimitConfig;
    public bool isLimitCount;
    public int LimitCount;
    public bool isBind;

    public sealed class ClassTimeLimitConfig
    {
        public string TimeLimitStart, TimeLimitEnd;
    }
}

public enum ZqShopType
{
    None, DiamondShop, ArenaShop, FamilyShop, NPCShop, SundryShop, HomeShop,
}

public enum ZqGoodsType
{
    NewProduct, EquipMaterial, Treasure, Pets, Appearance, OneLevelRune, TwoLevelRune, ThreeLevelRune, SeniorMaterials, BestProduct,
}

public enum ZqPartType
{
    None, Hair, Body, Wings, Mount, Weapon,
}

/// <summary>
/// None is 0, so an unset currency differs from every real one.
/// </summary>
public enum ZqCfgCashType
{
    None, DragonCrystal, BindDragonCrystal, Gold, Exp, ArenaCash, GambleGold, GambleGem, GambleEnvelope, GoldenCash, Pearl,
}
