namespace Oxnyl.Client;

/// <summary>The rooms that the lobby offers, each a scene with its own rules. The ids end in 028.</summary>
[Table(23)]
public sealed class Config_CopyType : ConfigRow<Config_CopyType>
{
    public int ID;
    public ZqUICopyType CopyType;
    public string CopyTypeName, CopyTypeDes;

    /// <summary>The gold that a player must own, and the lowest bet.</summary>
    public int EnterGold, Multiple;
    public int EnterLevel, PreUnlockSceneId, RecommendPower;
    [PathOf(PathKind.Picture)] public string DungeonImagePath;
    public int CopyTypeTime;
    [IdOf<Config_Scene>] public int SceneID;
    public int StockReference, BossStock;

    /// <summary>The pool that the boss pays from; 0 for none.</summary>
    public int BossBonusPoolId;
    public PoolBonusType PoolBonusType;
    public bool CoralOn, KickTimeout;
    public ClassCouponMonTriggers CouponMonTriggers;
    public ClassBossTriggers BossTriggers;
    public ClassSpecialMonTriggers SpecialMonTriggers;
    public int ReservedRoomNum;
    public bool AdminEnable;
    [PathOf(PathKind.Script)] public string MinGameModule;
    public int WinTaxRate;

    public sealed class ClassCouponMonTriggers
    {
        public ClassUnit[] Unit;

        public sealed class ClassUnit
        {
            public int Trigger, Index;
        }
    }

    public sealed class ClassBossTriggers
    {
        public ClassUnit[] Unit;

        public sealed class ClassUnit
        {
            public int MonsterId, Trigger, Index;
        }
    }

    public sealed class ClassSpecialMonTriggers
    {
        public ClassUnit[] Unit;

        public sealed class ClassUnit
        {
            public int MonsterId, Trigger, Index;
        }
    }
}

public enum ZqUICopyType
{
    RpgCopyType, HuntingCopyType, LeisureCopyType, HideCopyType, MinGameCopyType, CardGameCopyType,
}

public enum PoolBonusType
{
    None, Gold, Coupon,
}
