namespace ZqNetWork;

/// <summary>A skill that worn equipment grants, with its cool-down.</summary>
public readonly record struct EquipSkillInfo(int SkillId, int SkillCd);
