/*
 * Names the kinds of unit event under which listeners are registered and called.
 */
namespace Oxnyl.Client;

public enum ZqUnitEventType
{
    None, CheckSkillBuff, CheckDamageBuff, CheckAttackBuff, CheckMasterBuff, CheckAttachMaster, CheckCureMaster, CheckRebornBuff, BanAll, StartMove,
    CastSkill, BeginAutomatic, ChangeState, ChangeRenderState,
}
