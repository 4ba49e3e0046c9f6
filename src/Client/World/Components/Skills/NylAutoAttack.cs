using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Fights for the player while he does not steer: against whoever is nearest, or against one enemy that it keeps to.</summary>
public sealed class NylAutoAttack : NylCustomBase
{
    const float FullRadius = 50, ChaseShare = 0.7f;
    const double HealShare = 0.6;

    /// <summary>Milliseconds between two requests, less the unit's speed.</summary>
    const int BaseGap = 100;

    static readonly object[] heal = [ZqSkillBtnType.Treatment];

    float mTimeLastCast;
    int lockEffect, expIndex, lockLife;
    bool chase;

    public bool AutoAttack { get; private set; }

    /// <summary>Goes before <see cref="AutoAttack"/>.</summary>
    public bool LockAttack { get; private set; }

    /// <summary>How near an enemy has to be for a blow.</summary>
    public float NormalRadius { get; set; }

    /// <summary>Tells where to go on while nobody is left to fight.</summary>
    public Func<Vector3?>? Ahead { get; set; }

    /// <summary>None once its object serves another unit.</summary>
    public NylUnit? lockTarget
    {
        get => field?.Lasts(lockLife) == true ? field : null;
        private set => (field, lockLife) = (value, value?.Life ?? 0);
    }

    NylSkillMgr? skillMgr => Own.GetCustomComponent<NylSkillMgr>();

    NylAStar? aStar => Own.GetCustomComponent<NylAStar>();

    NylMoveMgr? moveMgr => Own.GetCustomComponent<NylMoveMgr>();

    public override void OnAwake(NylUnit own)
    {
        base.OnAwake(own);
        (lockEffect, expIndex, mTimeLastCast, NormalRadius, lockTarget, Ahead) = (0, 0, 0, 0, null, null);
        chase = AutoAttack = LockAttack = false;
        IsLateUpdate = true;
        NylEventTrigger.AddListener(EventTriggerType.TouchTarget, OnLockTouchTarget);
    }

    public override void Destroy() => NylEventTrigger.RemoveEvent(EventTriggerType.TouchTarget, OnLockTouchTarget);

    public override void OnLateUpdate()
    {
        if (!(AutoAttack || LockAttack) || moveMgr is { IsOperationControl: true } || !Own.IsAlive)
            return;
        if (LockAttack)
            FightLocked();
        else
            FightNearest();
        if ((float)Own.Hp / Own.MaxHp <= HealShare)
            NylEventTrigger.Diepatch(EventTriggerType.ReleaseSkill, heal);
    }

    public void OnSettingAuto(bool isOn)
    {
        AutoAttack = isOn;
        if (!isOn)
            aStar?.StopSearch();
    }

    public void OnStopAttack()
    {
        OnSettingAuto(false);
        OnSettingLockTarget(false, 0);
    }

    /// <param name="effect">The expression that marks the enemy.</param>
    public void OnSettingLockTarget(bool lockEnemy, int effect)
    {
        Own.IgnoreTarget = LockAttack = lockEnemy;
        lockEffect = effect;
        // A search that finds nobody leaves him with the enemy that he has.
        Lock(lockEnemy ? lockTarget : null);
        if (lockEnemy)
            SearchLock(NormalRadius, effect);
    }

    public void OnLockTouchTarget(object?[] args)
    {
        // In a crowd a click easily meets a friend, or the player himself.
        if (!LockAttack || args is not [NylUnit touched, ..] || !Own.EnemyFilter(touched))
            return;
        Lock(touched);
        chase = false;
    }

    public void OnChaseComplete()
    {
        chase = false;
        OnAutoNormal();
    }

    public void OnAutoNormal()
    {
        float now = (float)World.Current.Time.Now;
        if ((now - mTimeLastCast) * 1000 < BaseGap - (skillMgr?.NormalSpeed ?? 0))
            return;
        mTimeLastCast = now;
        skillMgr?.CastNormalSkill(ZqSkillSlotType.Normal);
    }

    void Lock(NylUnit? enemy)
    {
        lockTarget?.Expression.UnLoad(expIndex);
        lockTarget = enemy;
        expIndex = enemy?.Expression.Load(lockEffect, Vector3.Zero, false, ZqExpressionQueueType.None) ?? 0;
    }

    void SearchLock(float radius, int effect)
    {
        (Own.CurrentLockTarget, lockEffect) = (Own.SearchAttackTarget(radius), effect);
        if (Own.CurrentLockTarget != null)
            Lock(Own.CurrentLockTarget);
    }

    void FightLocked()
    {
        // The servers, or a cast, may have ended the path without a word.
        chase &= aStar is { StartSearchPath: true, IsStopPath: false };
        if (chase)
            return;
        if (lockTarget is not { IsAlive: true })
            SearchLock(FullRadius, lockEffect);
        if (lockTarget is not { IsAlive: true } enemy)
        {
            GoOn();
            return;
        }
        Own.CurrentLockTarget = enemy;
        chase = NylEngineCommon.GetHorizontalDis(Own, enemy) >= NormalRadius;
        if (chase)
            aStar?.SearchPoint(enemy.NetPosition, ChaseShare * NormalRadius, null, OnChaseComplete);
        else
            OnAutoNormal();
    }

    void FightNearest()
    {
        if ((Own.CurrentLockTarget = Own.SearchAttackTarget(NormalRadius)) != null)
            OnAutoNormal();
        else if ((Own.CurrentLockTarget = Own.SearchAttackTarget(FullRadius)) is { } enemy)
            aStar?.SearchPoint(enemy.NetPosition, NormalRadius, null, null);
        else
            GoOn();
    }

    void GoOn()
    {
        if (Ahead?.Invoke() is { } place)
            aStar?.SearchPoint(place, NormalRadius, null, null);
    }
}
