namespace Oxnyl.Client;

/// <summary>The guns of the fishing tables.</summary>
[Table(46)]
public sealed class Config_FishGun : ConfigRow<Config_FishGun>
{
    public int ID;
    [IdOf<Config_Props>] public int ItemId;
    public int GunGroup;
    public string GunName;
    public NylGunType GunType;

    /// <summary>The gun, its base, its bullet and the net where the bullet hits.</summary>
    [IdOf<Config_Effect>] public int GunPrefab, GunChassis, BallisticId, HitId;
    public int AudioId, Speed;
    [IdOf<Config_Recharge>] public int RechargeId;
    [IdOf<Config_Store>] public int StoreId;
    public int LifeSpan;
    public ClassNeedProp NeedProp;
    public int BonusPoolAdditional;

    public sealed class ClassNeedProp
    {
        public ClassProp[] Prop;

        public sealed class ClassProp
        {
            [IdOf<Config_Props>] public int PropId;
            public int PropCount;
        }
    }
}

public enum NylGunType
{
    NormalGun, LaserGun, ThroughGun, ScatteringGun, BombGun, SpecialGun, UnLockGun,
}
