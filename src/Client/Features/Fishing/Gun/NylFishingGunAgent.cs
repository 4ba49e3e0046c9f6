using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Which way a seat's gun fires in the window.</summary>
public enum WeaponUpType
{
    Forward = -1,
    Up = 1,
}

/// <summary>
/// The gun of one seat. The player's own aims, fires and reports its hits; the others only show again what their players did. A far seat's battery is
/// turned round, so that a direction means the same to every gun.
/// </summary>
public sealed partial class NylFishingGunAgent : Component, IEffectUser
{
    Dictionary<NylUnit, FishAgentData> FishAgentMap = [];
    NylFishingShooting FishingShooting = null!;
    NylSkillMgr? SkillMgr;
    NylNetAgent? netAgent;
    NylSoundPool sound = null!;
    Camera ViewCamera = null!;
    int sitting;

    [Setting]
    public WeaponUpType UpType { get; set; } = WeaponUpType.Up;

    /// <summary>The muzzle.</summary>
    [Setting]
    public Transform WeaponGun { get; set; } = null!;

    /// <summary>The part that turns; it fires along its up axis.</summary>
    [Setting]
    public Transform WeaponNode { get; set; } = null!;

    [Setting]
    public RectTransform BatteryNode { get; set; } = null!;

    /// <summary>Where a won envelope comes up.</summary>
    [Setting]
    public Transform avatar { get; set; } = null!;

    /// <summary>Where coins and goods fly to.</summary>
    [Setting]
    public Transform goldEnd { get; set; } = null!;

    /// <summary>Somebody sits here.</summary>
    public bool IsInit { get; private set; }

    public NylUnit? Own { get; private set; }

    /// <summary>It is the player at this machine.</summary>
    public bool Oneself { get; private set; }

    /// <summary>Where the gun points in the window.</summary>
    public Vector2 Direction => WeaponNode.Up.AsVector2();

    int IEffectUser.Sitting => sitting;

    int toward => (int)UpType;

    static double Now => World.Current.Time.Now;

    (EventTriggerType, EventTriggerBackCall)[] Listeners =>
    [
        (EventTriggerType.ActiveLockTarget, OnLockTarget),
        (EventTriggerType.TouchTarget, OnLockTouchTarget),
        (EventTriggerType.ActiveAutoAttack, OnAutoAttack),
        (EventTriggerType.FishingSwitchGun, OnFishingSwitchGun),
        (EventTriggerType.ReleaseFishingGun, OnReleaseFishingGun),
        (EventTriggerType.FishingSkill, OnFishingSkill),
        (EventTriggerType.FishingSuccessful, OnFishingSuccessful),
    ];

    /// <summary>A player sits down. His gun comes when the scripts name it.</summary>
    public void OnInit(Transform lockTag, NylUnit own, NylFishingShooting shooting)
    {
        // The servers may give a seat away before they tell that it was left.
        OnExit();
        (Own, IsInit, LockTag, FishingShooting) = (own, true, lockTag, shooting);
        ViewCamera = NylUiMgr.Instance.ViewCamera!;
        SkillMgr = own.GetCustomComponent<NylSkillMgr>();
        netAgent = own.GetCustomComponent<NylNetAgent>();
        Oneself = netAgent is { IsMaster: true };
        NormalSkill = null;
        sound = TableEffects.Pools.LoadPoolMgr<NylSoundPool>();
        InitAim();
        foreach (var (type, listener) in Listeners)
            NylEventTrigger.AddListener(type, listener);
    }

    /// <summary>The seat is free again, and nothing of it stays on the table.</summary>
    public void OnExit()
    {
        if (!IsInit)
            return;
        (Own, IsInit, Oneself) = (null, false, false);
        sitting++;
        foreach (var (type, listener) in Listeners)
            NylEventTrigger.RemoveEvent(type, listener);
        TakeDownGun();
        GunNets = FishingGun = GunBallistic = -1;
        foreach (var bullet in battleHashSet)
            bullet.OnPushBallistic();
        battleHashSet.Clear();
        EndRewards();
    }

    /// <summary>Shares the table's fish with the seat.</summary>
    public void OnGenerateAgent(Dictionary<NylUnit, FishAgentData> map)
    {
        if (Own != null)
            FishAgentMap = map;
    }

    public void OnLateUpdate()
    {
        if (!IsInit)
            return;
        OnAutoLockEnemy();
        OnUpdateBattle();
        OnCastSkill();
        OnUpdateLockTag();
        OnUpdateChat();
        OnUpdateFlights();
    }

    /// <summary>A fish has left. Its unit will serve another fish, which nobody has aimed at.</summary>
    internal void Forget(NylUnit fish)
    {
        if (lockFishing == fish)
            lockFishing = null;
        foreach (var bullet in battleHashSet)
        {
            if (bullet.lockFishing == fish)
                bullet.Unlock();
        }
    }
}
