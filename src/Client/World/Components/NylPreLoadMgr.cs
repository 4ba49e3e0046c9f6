namespace Oxnyl.Client;

/// <summary>Has the effects and sounds of a unit's skills made in advance, so that its first cast does not wait for them.</summary>
public sealed class NylPreLoadMgr : NylCustomBase
{
    /// <summary>At a table and in a game of its view no unit casts in sight.</summary>
    static bool IsIdle => Scenes?.currentScene is NylMinGameScene or NylBattleScene { IsFishing: true };

    public override void OnAwake(NylUnit own)
    {
        base.OnAwake(own);
        if (IsIdle)
            return;
        if (own.IsPlayer && own.UnitBasisData is { } row)
        {
            foreach (var skill in row.Skills?.SkillBoil ?? [])
                PreLoadSkill(skill.SkillId);
            PreLoadExpression(row.RunExpression);
            return;
        }
        foreach (int skill in own.MonsterBasisData?.AllSkillID ?? [])
            PreLoadSkill(skill);
    }

    public static void PreLoadExpression(int id)
    {
        var expression = Config_Expression.GetData(id)?.Expression;
        foreach (int effect in expression?.Effect?.PathId ?? [])
            Pools.Create<NylEffectPool>(effect, null);
        foreach (var sound in expression?.Sound?.SoundSeting ?? [])
            Pools.Create<NylSoundPool>(sound.PathId, null);
    }

    /// <summary>With all that follow it. The last of a chain may lead back to the first.</summary>
    public void PreLoadSkill(int skillId)
    {
        using var seen = TempList<int>.Alloc();
        while (!seen.Contains(skillId) && Config_UnitsSkillBasis.GetData(skillId) is { } level && Config_UnitsSkill.GetData(level.SkillId) is { } skill)
        {
            seen.Add(skillId);
            PreLoadExpression(skill.Expression);
            PreLoadBuff(level.Buff);
            skillId = skill.NextSkill;
        }
    }

    public void PreLoadBuff(int[]? buffIds)
    {
        foreach (int id in buffIds ?? [])
            PreLoadExpression(Config_Buff.GetData(id)?.Expression ?? 0);
    }
}
