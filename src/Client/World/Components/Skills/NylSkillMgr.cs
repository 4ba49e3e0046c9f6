using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// The skills of a unit, by the ids of <see cref="Config_UnitsSkillBasis"/>. Each lies in a slot, and a slot casts the one that was put there last: so a
/// skill makes way for the one that follows it.
/// </summary>
public sealed partial class NylSkillMgr : NylCustomBase
{
    const float BoilInterval = 0.2f;

    readonly Map<int, NylSkillEmpty> mapSkills = new();
    readonly Dictionary<int, List<int>> bindList = [];

    /// <summary>For each following skill, the timer that takes it out of its slot again.</summary>
    readonly Dictionary<int, int> mapTimer = [];

    public Map<int, NylSkillEmpty> SkillEmpties => mapSkills;

    /// <summary>Scripts mark the slots here, with a positive value, whose next skill is to follow by itself.</summary>
    public Dictionary<int, int> autoMap { get; } = [];

    /// <summary>The one cast last.</summary>
    public NylSkillEmpty? CurrentSkill { get; set; }

    /// <summary>The target of the cast that is being made.</summary>
    public NylUnit? mTarget { get; set; }

    public bool IsAuto { get; set; }

    public bool Cancel { get; set; }

    /// <summary>Cooldowns do not count.</summary>
    public bool noneCd { get; set; }

    public int BoilValueTimer { get; private set; } = -1;

    /// <summary>By how many milliseconds a gun fires sooner.</summary>
    public int NormalSpeed { get; set; }

    public bool IsRunFight { get; set; }

    public NylAStar? Astar => Own.GetCustomComponent<NylAStar>();

    public NylAutoAttack? AutoAttack => Own.GetCustomComponent<NylAutoAttack>();

    /// <summary>What <see cref="NormalSpeed"/> is without a buff.</summary>
    public static int BaseSpeed => (int)MathF.Round(NylGameCommon.GetConstantConfValue(ZqConstantType.NormalSpeed));

    static NylBattlePool Pool => NylSingle.GetSingle<NylBattlePool>()!;

    public override void OnAwake(NylUnit own)
    {
        base.OnAwake(own);
        IsUpdate = IsLateUpdate = true;
        IsAuto = Cancel = noneCd = IsRunFight = false;
        autoMap.Clear();
        NormalSpeed = BaseSpeed;
    }

    public override void Destroy()
    {
        Timers.RemoveTimer(BoilValueTimer);
        BoilValueTimer = -1;
        foreach (var (_, skill) in mapSkills)
            Pool.PushEmptySkill(skill);
        mapSkills.Clear();
        bindList.Clear();
        mapTimer.Clear();
        (CurrentSkill, mTarget) = (null, null);
    }

    public override void OnBan(ZqEBanType code, BanChange change)
    {
        if (code == ZqEBanType.All && change == BanChange.Added)
            StopSkill();
    }

    /// <summary>The unit's skill of this id, new if need be; none for an id without its rows.</summary>
    public NylSkillEmpty? AddSkill(int id, ZqBoilValue? boil)
    {
        if (GetStopSkill(id) is { } known)
            return known;
        if (id < 1 || Config_UnitsSkillBasis.GetData(id) is not { } row || !Config_UnitsSkill.HasData(row.SkillId))
            return null;
        var skill = Pool.CreateEmptySkill(id);
        skill.OnInit(id, Own, boil, this);
        BindSkill(id, skill.Deploy.SlotType);
        mapSkills.Add(id, skill);
        return skill;
    }

    [ForOthers]
    public void DeleteSkill(int id)
    {
        if (GetStopSkill(id) is not { } skill)
            return;
        Drop(skill);
        RemoveBindSkill(id);
        mapSkills.Remove(id);
    }

    public void ClearSkill()
    {
        foreach (var (_, skill) in mapSkills)
            Drop(skill);
        mapSkills.Clear();
        bindList.Clear();
    }

    /// <summary>Gives the unit its skills anew: the player's own what he has learned, a monster those of its row.</summary>
    public void InitDefaultSkill(bool bPlayer)
    {
        ClearSkill();
        if (bPlayer)
        {
            if (Own.GetCustomComponent<NylNetAgent>() is { IsMaster: true, AvatarAgent.BasisSkill: { } learned })
            {
                foreach (var (_, skill) in learned.Skills)
                    AddLearnedSkill(skill.SkillId, skill.SkillBtnType);
            }
            return;
        }
        foreach (var entry in Own.MonsterBasisData?.Skills?.SkillBoil ?? [])
        {
            if (entry.SkillId < 1)
                continue;
            var boil = Pool.CreateBoilValue();
            (boil.InitialBoil, boil.BoilAdd, boil.BoilMin, boil.BoilMax) = (entry.InitialBoil, entry.BoilAdd, entry.BoilMin, entry.BoilMax);
            AddSkill(entry.SkillId, boil);
        }
    }

    /// <summary>Adds a skill of the player, and tells the button that is to cast it.</summary>
    /// <param name="button">A <see cref="ZqSkillBtnType"/>.</param>
    public void AddLearnedSkill(int id, int button)
    {
        if (AddSkill(id, Pool.CreateBoilValue())?.Deploy is not { } row)
            return;
        NylEventTrigger.Diepatch(EventTriggerType.BindingNetSkill, button, this, id, row.AttackType, row.SkillIcon, row.SlotType);
        if (button == (int)ZqSkillBtnType.ArenaBottle)
            NylEventTrigger.Diepatch(EventTriggerType.AreanSkill, button, this, id, row.AttackType, row.SkillIcon, row.SlotType);
    }

    /// <summary>The skill of this id itself, whatever its slot casts.</summary>
    public NylSkillEmpty? GetStopSkill(int id) => mapSkills.TryGetValue(id, out var skill) ? skill : null;

    /// <summary>What the slot of this skill casts now.</summary>
    public NylSkillEmpty? GetSkill(int id) => Resolve(GetStopSkill(id));

    /// <summary>The id that the slot casts now; 0 for none.</summary>
    public int GetSkill(ZqSkillSlotType slot) => bindList.GetValueOrDefault((int)slot) is [.., int last] ? last : 0;

    /// <summary>The id of the skill that has heated up most; 0 for none.</summary>
    public int GetSkill() => GetSkillEmpty()?.id ?? 0;

    public NylSkillEmpty? GetSkillEmpty(ZqSkillSlotType slot) => GetStopSkill(GetSkill(slot));

    /// <param name="skillId">Of <see cref="Config_UnitsSkill"/>.</param>
    public NylSkillEmpty? GetSkillEmpty(int skillId)
    {
        foreach (var (_, skill) in mapSkills)
        {
            if (skill.Deploy.UID == skillId)
                return Resolve(skill);
        }
        return null;
    }

    public NylSkillEmpty? GetSkillEmpty()
    {
        NylSkillEmpty? hottest = null;
        foreach (var (_, skill) in mapSkills)
        {
            if (skill.BoilValue?.InitialBoil > (hottest?.BoilValue!.InitialBoil ?? 0))
                hottest = skill;
        }
        return hottest;
    }

    public bool IsCooling(ZqSkillSlotType slot) => !noneCd && GetSkillEmpty(slot) is { cd: > 0 };

    [ForOthers]
    public void ResetAllSkill()
    {
        if (!Own.Exists() || !Own.IsAlive)
            return;
        foreach (var (_, skill) in mapSkills)
            skill.ResetSkill();
        NylEventTrigger.Diepatch(EventTriggerType.ResetSkillCd, Own);
    }

    public void BindSkill(int id, ZqSkillSlotType slot)
    {
        if (!bindList.TryGetValue((int)slot, out var ids))
            bindList[(int)slot] = ids = [];
        if (!ids.Contains(id))
            ids.Add(id);
    }

    [ForOthers]
    public bool IsBindSkill(int id, ZqSkillSlotType slot) => bindList.GetValueOrDefault((int)slot)?.Contains(id) == true;

    /// <summary>For a while the skill's slot casts the skill that follows it.</summary>
    public void BindNextSkill(NylSkillEmpty skill)
    {
        int id = skill.Deploy.NextSkill;
        if (AddSkill(id, null) is not { } next)
            return;
        var slot = skill.Deploy.SlotType;
        BindSkill(id, slot);
        next.Binding = (float)World.Current.Time.Now;
        mapTimer[id] = Own.After(next.Deploy.OutTime, () =>
        {
            RemoveBindSkill(id);
            // A follower may be at home in another slot; left in this one, it would block it for good.
            bindList.GetValueOrDefault((int)slot)?.Remove(id);
        });
    }

    public void RemoveBindSkill(int id)
    {
        if (GetSkill(id) is not { } skill)
            return;
        bindList.GetValueOrDefault((int)skill.Deploy.SlotType)?.Remove(id);
        mapTimer.Remove(id);
    }

    /// <summary>Takes a following skill out of its slot; others stay.</summary>
    public void RemoveBindSkill(NylSkillEmpty? skill)
    {
        if (skill != null && mapTimer.Remove(skill.id))
            bindList.GetValueOrDefault((int)skill.Deploy.SlotType)?.Remove(skill.id);
    }

    /// <summary>Lets the skills heat up, for as long as the unit lives.</summary>
    [ForOthers]
    public void UpBoilValue()
    {
        if (BoilValueTimer != -1)
            return;
        BoilValueTimer = Timers.AddTimer(() =>
        {
            if (!Own.Exists() || !Own.IsAlive)
            {
                BoilValueTimer = -1;
                return false;
            }
            foreach (var (_, skill) in mapSkills)
                skill.UpBoilValue();
            return true;
        }, 0, BoilInterval, 0);
    }

    [ForOthers]
    public void ResetBoilValue()
    {
        if (BoilValueTimer == -1)
            return;
        Timers.RemoveTimer(BoilValueTimer);
        BoilValueTimer = -1;
        foreach (var (_, skill) in mapSkills)
            skill.StopBoilValue();
    }

    static void Drop(NylSkillEmpty skill)
    {
        skill.StopSkill();
        skill.PushEmpty();
    }

    NylSkillEmpty? Resolve(NylSkillEmpty? skill) =>
        skill != null && GetSkill(skill.Deploy.SlotType) is > 0 and int last ? GetStopSkill(last) ?? skill : null;
}
