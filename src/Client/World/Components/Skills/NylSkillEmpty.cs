using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// One skill of one unit. After a cast it is locked, then may be broken by another, and is ready again when it has cooled. What a cast does is up to
/// the servers. Times are in milliseconds.
/// </summary>
public sealed class NylSkillEmpty
{
    /// <summary>The times of a normal attack while the player holds the stick.</summary>
    const int SteeredBeforeDelay = 500, SteeredDuration = 530;

    static readonly object[] casts = [ZqUnitState.State_Skill];

    /// <summary>Counts the owners: timers that one of them has left behind do not concern the next.</summary>
    int life;
    Func<bool> cool = null!;
    Func<bool> unlock = null!;

    /// <summary>Of <see cref="Config_UnitsSkillBasis"/>.</summary>
    public int id { get; private set; }

    public Config_UnitsSkillBasis DeployBasis { get; private set; } = null!;

    public Config_UnitsSkill Deploy { get; private set; } = null!;

    public Config_Break? BreakDeploy { get; private set; }

    public NylUnit Own { get; private set; } = null!;

    public NylUnit? mTarget { get; private set; }

    /// <summary>The whole cooldown while it runs, else 0: it does not count down.</summary>
    public int cd { get; set; }

    public float SkillCd => cd;

    public float Cooling => DeployBasis.SkillCd;

    public int SkillConsume => DeployBasis.SkillConsume;

    public ZqSkillAttackType AttackType { get; private set; }

    /// <summary>A cast needs a living target.</summary>
    public bool IsTarget { get; set; }

    /// <summary>When it was put into a slot to follow another skill, in seconds of the game; 0 for never.</summary>
    public float Binding { get; set; }

    public bool IsStop { get; private set; }

    /// <summary>Another cast may interrupt it.</summary>
    public bool IsBreak { get; private set; }

    public int ExtraDamage { get; set; }

    /// <summary>Where the cast aims.</summary>
    public Vector3 Offset { get; set; }

    public ZqSkillData SkillData { get; private set; }

    public ZqBoilValue? BoilValue { get; private set; }

    public int InitialBoil { get; private set; }

    NylNetAgent? Agent => Own.GetCustomComponent<NylNetAgent>();

    bool IsNormal => AttackType == ZqSkillAttackType.Normel;

    /// <summary>The id must have its rows.</summary>
    public void OnInit(int skillId, NylUnit own, ZqBoilValue? boil, NylSkillMgr manager)
    {
        (id, Own, BoilValue, InitialBoil) = (skillId, own, boil, boil?.InitialBoil ?? 0);
        DeployBasis = Config_UnitsSkillBasis.GetData(id)!;
        Deploy = Config_UnitsSkill.GetData(DeployBasis.SkillId)!;
        BreakDeploy = Config_Operate.GetData(Deploy.SelectId) is { } operate ? Config_Break.GetData(operate.Break) : null;
        (cd, Binding, Offset, mTarget) = (0, 0, default, null);
        IsStop = IsBreak = true;
        (AttackType, IsTarget) = (Deploy.AttackType, Deploy.IsTarget);
        ReadTimes();
        PrepareTimers(++life);
        if (!own.IsPlayer || !IsNormal)
            return;
        NylEventTrigger.AddListener(EventTriggerType.StartRockerController, OnStartRocker);
        NylEventTrigger.AddListener(EventTriggerType.StopRockerController, OnStopRocker);
    }

    /// <summary>The skill leaves its owner.</summary>
    public void PushEmpty()
    {
        life++;
        NylEventTrigger.RemoveEvent(EventTriggerType.StartRockerController, OnStartRocker);
        NylEventTrigger.RemoveEvent(EventTriggerType.StopRockerController, OnStopRocker);
    }

    /// <summary>A ban does not keep a unit from purifying itself.</summary>
    public bool CanCast(NylUnit? target, bool noneCd) =>
        OnCanCast(target, noneCd) && (AttackType == ZqSkillAttackType.Purify || !(Own.GetBeBanType(ZqEBanType.Skill) || Own.GetBeBanType(ZqEBanType.All)));

    /// <summary>What the player can do something about, such as a lack of gold, is announced.</summary>
    public bool OnCanCast(NylUnit? target, bool noneCd)
    {
        if (!Own.IsAlive || !IsStop || (!noneCd && cd > 0) || (IsTarget && !(target.Exists() && target.IsAlive)))
            return false;
        if (Binding > 0 && Binding + Deploy.OutTime * 0.001 < World.Current.Time.Now)
            return false;
        long gold = Agent?.GetGoldCount ?? 0;
        int cost = IsNormal ? NylGameCore.Instance?.NormelConsume ?? 0 : SkillConsume;
        if (cost > 0 && gold < cost)
        {
            OnGuideRecharge(NylShoppingType.GoldShop);
            return false;
        }
        if (IsNormal && Own.IsForbidAttack)
        {
            NylEventTrigger.Diepatch(EventTriggerType.ForbidAttack);
            return false;
        }
        if (DeployBasis.ItemConsume is not { ItemId: > 0, GemConsume: > 0 } price || Agent?.GetItemCount(price.ItemId) >= price.ItemCount
            || Agent?.GetGemCount >= price.GemConsume)
        {
            return true;
        }
        OnGuideRecharge(NylShoppingType.GemShop);
        return false;
    }

    public void CastSkill(Vector3 position, NylUnit? target)
    {
        Offset = position;
        CastSkill(target);
    }

    /// <summary>Casts without any check.</summary>
    public void CastSkill(NylUnit? target)
    {
        (ExtraDamage, IsStop, IsBreak, mTarget) = (0, false, false, target);
        NylUnitTools.Diepatch(ZqUnitEventType.ChangeState, Own, casts);
        if (Agent is not { } agent)
            return;
        foreach (var (_, component) in Own.CustomMap!)
            component.OnCast(this);
        agent.OnCastSkill(id, mTarget, Offset, false);
        Own.GetCustomComponent<NylBuffMgr>()?.AddBuff(DeployBasis.Buff, null);
        cd = DeployBasis.SkillCd + SkillData.FreeDelay;
        var timers = NylSingle.GetSingle<NylTimerMgr>()!;
        timers.AddIntsTimer(cool, cd, 0, 0);
        timers.AddIntsTimer(unlock, SkillData.BeforeDelay, 0, 0);
    }

    /// <summary>The cooldown goes on.</summary>
    public void StopSkill()
    {
        if (IsStop || !Own.Exists())
            return;
        Own.GetCustomComponent<NylAnimatorMgr>()?.SetBool("BreakSkill", true);
        IsStop = IsBreak = true;
        Offset = default;
        if (Deploy.EffectDisappear is ZqRecoveryType.Buff or ZqRecoveryType.All)
            RemoveBuff();
    }

    /// <summary>Kept for scripts: a skill brings no bans of its own.</summary>
    [ForOthers]
    public void RemoveBan() { }

    public void RemoveBuff() => Own.GetCustomComponent<NylBuffMgr>()?.RemoveBuff(DeployBasis.Buff, null);

    public void UpBoilValue() => BoilValue?.InitialBoil += BoilValue.BoilAdd;

    public void StopBoilValue() => BoilValue?.InitialBoil = InitialBoil;

    public void ResetSkill() => cd = 0;

    public void OnGuideRecharge(NylShoppingType shop) => NylEventTrigger.Diepatch(EventTriggerType.GuideRecharge, shop);

    /// <summary>The skill's row stands in for the times that were not measured.</summary>
    void ReadTimes()
    {
        var times = NylSingle.GetSingle<NylExplorerMgr>()!.GetSkillData(DeployBasis.SkillId);
        times.BeforeInitial = times.BeforeDelay = Either(times.BeforeDelay, Either(Deploy.BeforeDelay, Deploy.FreeDelay));
        times.DurationInitial = times.Duration = Either(times.Duration, Deploy.Duration);
        times.FreeDelay = Either(times.FreeDelay, Deploy.FreeDelay);
        SkillData = times;

        static int Either(int time, int other) => time > 0 ? time : other;
    }

    void PrepareTimers(int owner)
    {
        cool = () =>
        {
            if (life == owner)
            {
                cd = 0;
                StopSkill();
            }
            return false;
        };
        unlock = () =>
        {
            IsBreak |= life == owner;
            return false;
        };
    }

    void OnStartRocker(object?[] args) => SkillData = SkillData with { BeforeDelay = SteeredBeforeDelay, Duration = SteeredDuration };

    void OnStopRocker(object?[] args) => SkillData = SkillData with { BeforeDelay = SkillData.BeforeInitial, Duration = SkillData.DurationInitial };
}
