using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Casting and stopping. A unit does one thing at a time: a cast pauses its path, and ends the skill before it.</summary>
public partial class NylSkillMgr
{
    /// <summary>Asks the skill, and changes nothing.</summary>
    public bool IsCastSkill(NylSkillEmpty? skill) => skill?.CanCast(mTarget, noneCd) == true;

    public bool IsCanCastSkill(int id, out NylSkillEmpty? skill) => IsCanCastSkill(skill = GetSkill(id));

    /// <summary>Whether the skill can be cast; if so, all is made ready for it.</summary>
    public bool IsCanCastSkill(NylSkillEmpty? skill)
    {
        if (skill == null)
            return false;
        if (skill.IsTarget || Own.IsPlayer)
            mTarget = Own.CurrentLockTarget;
        if (!SkillIsBreak(skill) || !skill.CanCast(mTarget, noneCd))
            return false;
        CurrentSkill = skill;
        BindNextSkill(skill);
        OnStopAster(true);
        return true;
    }

    /// <summary>A button casts.</summary>
    public bool CastSkill(ZqSkillSlotType slot)
    {
        bool can = IsCanCastSkill(GetSkill(slot), out var skill);
        if (can)
        {
            if (Own.IsPlayer && skill!.Deploy.AttackType != ZqSkillAttackType.Normel)
                NylEventTrigger.Diepatch(EventTriggerType.CastSkillByUi, skill.id);
            CastAtLockTarget(skill!);
        }
        ResetSkill();
        return can;
    }

    /// <summary>The unit fights by itself.</summary>
    public void CastNormalSkill(ZqSkillSlotType slot)
    {
        if (GetSkillEmpty(slot) is not { } skill || !IsCanCastSkill(skill))
            return;
        CastAtLockTarget(skill);
        RemoveBindSkill(skill);
    }

    public bool CastSkill(int id, Vector3 position)
    {
        bool can = IsCanCastSkill(id, out var skill);
        if (can)
            skill!.CastSkill(position, mTarget);
        ResetSkill();
        return can;
    }

    /// <summary>Casts the skill that has heated up most.</summary>
    public bool CastSkill()
    {
        bool can = IsCanCastSkill(GetSkill(), out var skill);
        if (can)
            skill!.CastSkill(mTarget);
        ResetSkill();
        return can;
    }

    [ForOthers]
    public void AutoNextSkill(int id, ZqSkillSlotType slot, Vector3 offset)
    {
        if (autoMap.GetValueOrDefault((int)slot) > 0)
            CastSkill(id, offset);
        autoMap[(int)slot] = -1;
    }

    /// <summary>Shows a cast that the servers have reported: nothing is checked.</summary>
    public NylSkillEmpty? SyncCastSkill(int id, Vector3 position)
    {
        if ((GetSkill(id) ?? AddSkill(id, null)) is not { } skill)
            return null;
        BindNextSkill(skill);
        SyncCastSkill(skill, position, Own.CurrentLockTarget);
        OnStopAster(true);
        ResetSkill();
        NylEventTrigger.Diepatch(EventTriggerType.FishingSkill, ZqSkillBtnType.NoBtn, skill);
        return skill;
    }

    public void SyncCastSkill(NylSkillEmpty? skill, Vector3 position, NylUnit? target)
    {
        CurrentSkill = skill;
        skill?.CastSkill(position, target);
    }

    [ForOthers]
    public void BreakSkill() => StopCurrentSkill();

    public void StopCurrentSkill() => CurrentSkill?.StopSkill();

    public void StopSkill() => StopSkill(CurrentSkill);

    public void StopSkill(int id) => StopSkill(GetStopSkill(id));

    public void StopSkill(NylSkillEmpty? skill)
    {
        skill?.StopSkill();
        OnStopAster(false);
    }

    /// <summary>Ends the present skill for another one; false while it is locked.</summary>
    public bool SkillIsBreak(NylSkillEmpty? skill)
    {
        if (CurrentSkill is { IsBreak: false })
            return false;
        if (CurrentSkill is { IsStop: false })
            StopSkill();
        return true;
    }

    /// <summary>The unit runs off: its chain of normal attacks begins anew.</summary>
    public void StopSkillAndBreakContinuous()
    {
        if (CurrentSkill?.Deploy.SlotType == ZqSkillSlotType.Normal && bindList.GetValueOrDefault((int)ZqSkillSlotType.Normal) is { Count: > 0 } chain)
        {
            foreach (int id in chain)
                Timers.RemoveTimer(mapTimer.GetValueOrDefault(id));
            chain.RemoveRange(1, chain.Count - 1);
        }
        OnStopAster(false);
        autoMap.Clear();
    }

    public void OnStopAster(bool stop) => Astar?.IsStopPath = stop;

    public void ResetSkill() => (mTarget, IsAuto) = (null, false);

    void CastAtLockTarget(NylSkillEmpty skill)
    {
        mTarget = Own.CurrentLockTarget.OrNone();
        if (mTarget != null)
            Own.LockTargetPoint = skill.Offset = mTarget.NetPosition;
        skill.CastSkill(mTarget);
    }
}
