/*
 * Describes an offer by joining the item, the price, optional limits and a privilege.
 * Config_ManleyTask and Config_TreasurePot refer to these rows, which in turn lead to Config_Props
 * and Config_RechargePrivilege.
 */
namespace Oxnyl.Client;

/// <summary>What is sold for real money.</summary>
[Table(107)]
public sealed class Config_Recharge : ConfigRow<Config_Recharge>
{
    public int ID;
    public string ItemName;
    [PathOf(PathKind.Picture)] public string IcomPath;
    public string SellingTips;
    public NylShoppingType ShopType;
    [IdOf<Config_Props>] public int UIDProp;

    /// <summary>Whether the shop lists it.</summary>
    public bool isShopping;
    public int SecondPrice, VipValue, ItemNum, FirstCharge, SendNum;
    public bool isDiscount;
    public int DiscountValue;
    /// <summary>
    /// The flag and the config below are separate fields: setting one leaves the other as it was,
    /// and the config may be null.
    /// </summary>
    public bool isTimeLimit;
    public ClassTimeLimitConfig TimeLimitConfig;
    public bool isLimitCount;
    public int LimitCount;
    [IdOf<Config_RechargePrivilege>] public int RechargePrivilege;
    public ClassProducts Products;
    public int BalanceCategory;
    public ActivityCateg ActivityCateg;
    public bool AutoCalcOnDuplicate, Enable;

    public sealed class ClassTimeLimitConfig
    {
        /// <summary>
        /// Kept as text, so they must be parsed before they can be compared with a clock.
        /// </summary>
        public string TimeLimitStart, TimeLimitEnd;
    }

    public sealed class ClassProducts
    {
        public string ProductsId;
        public int ProductsType;
    }
}

public enum NylShoppingType
{
    None, GoldShop, GemShop,
}

public enum ActivityCateg
{
    None, Manley, TreasurePot, ShakeOut, WelcomeBless,
}
