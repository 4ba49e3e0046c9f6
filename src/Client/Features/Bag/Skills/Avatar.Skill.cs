/*
 * Sends the player's skill requests and takes in what the servers tell about skills.
 * RegisterSkillMsg binds the incoming messages to the handlers, and has to run before any of them
 * can arrive here. It also creates the two skill managers, but only for the player's own avatar.
 * The handlers then fill a manager or raise an event.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Skills and life skills.</summary>
public partial class Avatar
{
    BasisSkillMgr? m_BasisSkill;
    LifeSkillInfoMgr? m_LifeSkill;

    /// <summary>Only the player's own avatar has it.</summary>
    public BasisSkillMgr? BasisSkill => m_BasisSkill;

    /// <summary>Only the player's own avatar has it.</summary>
    public LifeSkillInfoMgr? LifeSkill => m_LifeSkill;

    public void DoSkillOnceLevelUp(int skillId) => CellCall<CC_SkillOnceLevelUpReq>(MsgId.CcSkillOnceLevelUp, m => m.Skillid = skillId);

    public void DoSkillAutoLevelUp() => CellCall(MsgId.CcSkillAutoLevelUp, Gate.BuildMsg<CC_SkillAutoLevelUpReq>());

    /// <summary>Moves a skill to another button.</summary>
    public void SwapSkill(int srcSkillId, int targetBtnType)
    {
        // Skill ids count from 1 and buttons from 0, so (5, 0) is sent while (0, 2) is dropped
        // without a word.
        if (srcSkillId >= 1 && targetBtnType >= 0)
            CellCall<CC_SwapSkillReq>(MsgId.CcSkillSwap, m => (m.SrcSkillId, m.TargerBtnType) = (srcSkillId, targetBtnType));
    }

    public void DoLifeSkillLevelUp(int type) => CellCall<CC_PlayerLifeSkillUpReq>(MsgId.CcPlayerLifeSkillUp, m => m.Type = type);

    void RegisterSkillMsg()
    {
        if (AvatarType == ZqAvatarType.Self)
        {
            (m_LifeSkill, m_BasisSkill) = (new(), new());
            // A reset empties the managers but keeps the objects, so references to them stay good.
            Resetting += m_LifeSkill.Reset;
            Resetting += m_BasisSkill.Reset;
        }
        On<CC_SkillLevelUpResultResp>(MsgId.CcSkillLevelUpResult, HandleSkillLevelUpResult);
        On<CC_SkillAllSyncToClientSync>(MsgId.CcSkillSyncAllToClient, HandleSkillSyncAll);
        On<CC_CharacterEquipSkillSync>(MsgId.CcCharacterEquipSkillSync, HandleCharacterEquipSkillSync);
    }

    void HandleSkillLevelUpResult(CC_SkillLevelUpResultResp reply)
    {
        // A refused level-up is only logged; listeners hear of it when the code is 0.
        if (reply.Ret != 0)
            Dbg.LogErrorCode(reply.Ret);
        else
            Raise(EntityEventType.SkillUpResult, reply.Result);
    }

    void HandleSkillSyncAll(CC_SkillAllSyncToClientSync push)
    {
        if (m_BasisSkill == null)
            return;
        // InitSkill replaces the whole set, and must come before the event, whose listeners read
        // BasisSkill.
        m_BasisSkill.InitSkill(push);
        Raise(EntityEventType.MyEquipedSkillChange);
    }

    void HandleCharacterEquipSkillSync(CC_CharacterEquipSkillSync push) => SetEquipSkills(push.EquipSkills);
}
