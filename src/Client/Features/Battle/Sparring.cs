/*
 * Runs a battle on the client: Step passes each resting monster to Lead, which strikes with a
 * usable skill or walks the monster toward the captain. Strike books the waiting times in readyAt
 * and delays the blow; Wound takes the life, removes a dead monster and calls cleared once none is
 * left. The captain's own blows come in through Hit and end in the same Wound. While the captain
 * is down no monster starts anything, until Revive fills his life again.
 */
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Stands in for the servers in a game without them: monsters close in and strike, and each blow does what its row says. Nothing is won.</summary>
sealed class Sparring
{
    static readonly (int Id, ZqSkillBtnType Button)[] kit =
    [
        (280001, ZqSkillBtnType.BtnAtk), (220001, ZqSkillBtnType.BtnA), (221001, ZqSkillBtnType.BtnB), (222001, ZqSkillBtnType.BtnC),
        (284001, ZqSkillBtnType.Treatment),
    ];

    readonly NylUnit captain;
    readonly Action cleared;

    /// <summary>When a monster's skill can be used again; under skill 0, when the monster is free for the next.</summary>
    readonly Dictionary<(NylUnit Monster, int Skill), double> readyAt = [];

    /// <param name="cleared">Called when the last monster of a wave has died.</param>
    public Sparring(NylUnit captain, Action cleared)
    {
        (this.captain, this.cleared) = (captain, cleared);
        // MaxHp is assigned before Hp, as a chain of assignments runs from the right.
        captain.Hp = captain.MaxHp = captain.UnitRoleData!.HPInit;
        captain.GetCustomComponent<NylMoveMgr>()!.Speed = captain.UnitRoleData.RunSpeedInit;
    }

    static double Now => World.Current.Time.Now;

    public void Teach(NylSkillMgr skills)
    {
        foreach (var (id, button) in kit)
            skills.AddLearnedSkill(id, (int)button);
    }

    public void Hit(NylUnit unit, NylSkillEmpty skill)
    {
        // The captain is only ever hit by his own cures, so for him SkillDamage is added instead
        // of taken.
        if (unit != captain)
        {
            Wound(unit, skill.DeployBasis);
            return;
        }
        int before = unit.Hp;
        unit.Hp += skill.DeployBasis.SkillDamage;
        // Shows what Hp really gained, which need not be the row's whole amount.
        FightShow.Cure(unit, unit.Hp - before);
    }

    public void Revive()
    {
        captain.RestNetPosition(captain.Born);
        captain.Hp = captain.MaxHp;
        captain.GetCustomComponent<NylAnimatorMgr>()?.PlayAction("Idle", 0, 0);
    }

    public void Step()
    {
        foreach (var monster in NylFactoryMgr.monsterComponents)
        {
            // A monster without an entry reads as 0, so it need not wait before its first skill.
            if (monster.isRest && captain.IsAlive && readyAt.GetValueOrDefault((monster, 0)) <= Now)
                Lead(monster);
        }
    }

    static Config_UnitsSkill RowOf(Config_UnitsSkillBasis skill) => Config_UnitsSkill.GetData(skill.SkillId)!;

    void Lead(NylUnit monster)
    {
        var path = monster.GetCustomComponent<NylAStar>()!;
        float distance = NylEngineCommon.GetHorizontalDis(monster, captain);
        // The order of AllSkillID is the priority: the first skill that is in range and ready is
        // used.
        foreach (int id in monster.MonsterBasisData!.AllSkillID)
        {
            var skill = Config_UnitsSkillBasis.GetData(id)!;
            if (distance > skill.SkillRange || readyAt.GetValueOrDefault((monster, id)) > Now)
                continue;
            path.DropPath();
            Strike(monster, skill);
            return;
        }
        // Within reach of the last skill in the list the monster waits where it is for a cooldown,
        // rather than walk on.
        if (distance <= Config_UnitsSkillBasis.GetData(monster.MonsterBasisData.AllSkillID[^1])!.SkillRange)
            return;
        // Each comes from a side of its own.
        var side = Vector3.Transform(Vector3.UnitZ, Angles.ToRotation(new Vector3(0, 20 + monster.index * 75, 0)));
        monster.GetCustomComponent<NylMoveMgr>()!.Speed = monster.UnitRoleData!.RunSpeedInit;
        FightShow.Walk(monster);
        // The angle is 20 for index 0 and 95 for index 1, and the goal lies 1.6 from the captain
        // on that side.
        path.SearchPoint(captain.NetPosition + side * 1.6f, 0, null, null);
    }

    void Strike(NylUnit monster, Config_UnitsSkillBasis skill)
    {
        var row = RowOf(skill);
        int warning = (int)(row.WarningTime * 1000);
        readyAt[(monster, skill.UID)] = Now + skill.SkillCd / 1000.0;
        // With a WarningTime of 0.5 and a Duration of 1200, warning is 500 and the monster is free
        // again after 1.7 seconds.
        readyAt[(monster, 0)] = Now + (warning + row.Duration) / 1000.0;
        if (warning > 0)
            FightShow.Warn(monster, skill.UID);
        monster.After(warning, () => FightShow.Strike(monster.IsAlive ? monster : null, skill.UID, captain));
        // Range is measured when the blow lands, so the captain can walk out of it during the
        // warning. A SkillRange of 3 and a radius of 0.5 reach 3.5.
        monster.After(warning + row.BeforeDelay, () =>
        {
            if (monster.IsAlive && captain.IsAlive && NylEngineCommon.GetHorizontalDis(monster, captain) <= skill.SkillRange + captain.CharacterRadius)
                Wound(captain, skill);
        });
    }

    void Wound(NylUnit unit, Config_UnitsSkillBasis skill)
    {
        FightShow.Wound(unit, skill.SkillDamage, false, unit != captain);
        // Life stops at zero: a blow of 50 on 30 leaves 0, though 50 is shown.
        unit.Hp = Math.Max(0, unit.Hp - skill.SkillDamage);
        if (unit.IsAlive || unit == captain)
            return;
        // Must come before the count below, or the last monster would still be in the list and
        // cleared would not be called.
        NylFactoryMgr.RemoveComponentsSort(unit);
        unit.GetCustomComponent<NylLifeMgr>()!.DoDie();
        if (NylFactoryMgr.monsterComponents.Count == 0)
            cleared();
    }
}
