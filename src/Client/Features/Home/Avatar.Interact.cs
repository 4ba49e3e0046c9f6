using Q7GameMessage;

namespace ZqNetWork;

/// <summary>What the player does with things and others in a room.</summary>
public partial class Avatar
{
    void RegisterInteractMsg() => On<CC_PlayerLifeSkillSync>(MsgId.CcPlayerLifeSkillSync, HandleLifeSkill);

    void HandleLifeSkill(CC_PlayerLifeSkillSync push)
    {
        if (LifeSkill == null)
            return;
        LifeSkill.UpdateLifeSkillInfo(push);
        Raise(EntityEventType.BhvLifeSkill);
    }
}
