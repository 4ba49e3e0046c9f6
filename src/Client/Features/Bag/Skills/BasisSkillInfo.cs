namespace ZqNetWork;

/// <summary>A skill that the player has learned, and the button that it sits on.</summary>
public sealed class BasisSkillInfo
{
    public int SkillId, SkillBtnType, SkillLv, SkillIndex;

    internal BasisSkillInfo(int skillId, int btnType, int lv, int index) => (SkillId, SkillBtnType, SkillLv, SkillIndex) = (skillId, btnType, lv, index);
}
