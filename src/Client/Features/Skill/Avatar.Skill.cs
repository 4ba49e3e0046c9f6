/*
 * Routes the equipped-skill push into SetEquipSkills, starting when RegisterSkillMsg has bound it.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Skills and life skills.</summary>
public partial class Avatar
{
    void RegisterSkillMsg() => On<CC_CharacterEquipSkillSync>(MsgId.CcCharacterEquipSkillSync, m => SetEquipSkills(m.EquipSkills));
}
