using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Gives a captain's casts a body: he stands, turns and strikes. The player's own also finds whom he has hit, and says so.</summary>
public sealed class Striker : NylCustomBase
{
    /// <summary>Milliseconds into the swing at which it lands.</summary>
    const int Impact = 220;

    /// <summary>Unless he fights by himself, he aims at the nearest enemy within this distance.</summary>
    const float Sight = 7.5f;

    const int Footing = 280014;

    bool isDown;

    /// <summary>Called for each unit that the player's own hits.</summary>
    public Action<NylUnit, NylSkillEmpty>? Hit { get; set; }

    NylMoveMgr Mover => Own.GetCustomComponent<NylMoveMgr>()!;

    public override void OnAwake(NylUnit own)
    {
        base.OnAwake(own);
        (IsLateUpdate, isDown, Hit) = (true, false, null);
        own.Expression.Load(Footing, Vector3.Zero, false, ZqExpressionQueueType.None);
    }

    public override void OnLateUpdate()
    {
        if (isDown != (isDown = !Own.IsAlive) && isDown)
        {
            Mover.StopMove();
            Own.GetCustomComponent<NylSkillMgr>()?.StopSkill();
            Own.GetCustomComponent<NylAnimatorMgr>()?.PlayDie("Die");
        }
        if (!Own.IsMaster || isDown)
            return;
        if (Mover.IsOperationControl || Own.GetCustomComponent<NylAutoAttack>() is not ({ AutoAttack: true } or { LockAttack: true }))
            Own.CurrentLockTarget = Own.SearchAttackTarget(Sight);
    }

    public override void OnCast(NylSkillEmpty skill)
    {
        var target = skill.mTarget.OrNone();
        bool heals = skill.Deploy.DamageType == ZqBattleDamgeType.Cure;
        Mover.StopMove();
        if (!heals && target != null && (target.NetPosition - Own.NetPosition) with { Y = 0 } is var way && way != Vector3.Zero)
            Own.SetNetRotation(Angles.Look(way));
        Own.GetCustomComponent<NylAnimatorMgr>()?.PlayAction(skill.Deploy.Trigger, 0, 0);
        Own.Expression.Load(skill.Deploy.Expression, Vector3.Zero, false, ZqExpressionQueueType.Skill);
        if (!Own.IsMaster)
            return;
        int life = target?.Life ?? 0;
        // It goes the way that the servers were told, although a chase may turn him meanwhile.
        var aim = Own.Transform.Forward;
        Own.After(Impact, () => Land(skill, aim, heals ? Own : target?.Lasts(life) == true ? target : null));
    }

    void Land(NylSkillEmpty skill, Vector3 aim, NylUnit? target)
    {
        if (!Own.IsAlive)
            return;
        var (row, area) = (skill.DeployBasis, skill.DeployBasis.AoeRange);
        // A copy: a hit may end a unit, or begin another search.
        NylUnit?[] found = skill.AttackType switch
        {
            ZqSkillAttackType.Area => [.. Own.SearchCircleRange(area.Radii, Own.EnemyFilter)],
            ZqSkillAttackType.FanRange => [.. NylUnit.SearchFanRange(Own.NetPosition, aim, area.Radii, area.Angle, Own.EnemyFilter)],
            ZqSkillAttackType.Line => [.. NylUnit.SearchLineForward(Own.NetPosition, aim, area.Breadth, 2, area.Length, Own.EnemyFilter)],
            _ => target is { IsAlive: true } && NylEngineCommon.GetHorizontalDis(Own, target) <= row.SkillRange + target.CharacterRadius ? [target] : [],
        };
        foreach (var unit in found.OfType<NylUnit>())
            Hit?.Invoke(unit, skill);
    }
}
