using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Moves, skills, damage and healing.</summary>
public partial class Avatar
{
    public void SendAIRunningSuccess() => BaseCall(MsgId.CcAirunningSuccess, Gate.BuildMsg<NoneReq>());

    void RegisterBattleMsg()
    {
        var typed = EntityEventDispatcher.Instance;
        if (IsPlayerAvatar)
            On<NoneResp>(MsgId.CcReliveReq, HandlePlayerReliveResult);
        On<CC_CharacterAttrSync>(MsgId.CcCharacterAttrSync, HandleAttrSync);
        On<CC_PlayerFightValueSync>(MsgId.CcPlayerFightValue, HandlePlayerFightValueSync);
        On<CC_BanDebuffDataSync>(MsgId.CcBanDebuffDataSync, HandleBanDebuffDataSync);
        On<CC_BanOperateDataSync>(MsgId.CcBanOperateDataSync, HandleBanOperateDataSync);
        On<CC_IgnoreDmgSync>(MsgId.CcIgnoreDmgSync, HandleIgnoreDmgSync);
        On<CC_ShieldHpSync>(MsgId.CcShieldHpSync, HandleShieldHpSync);
        On<CC_ShieldHpFractureSync>(MsgId.CcShieldHpFractureSync, _ => typed.Dispatch(EntityEventType.AvatarShieldHpFracture, this));
    }

    void HandlePlayerReliveResult(NoneResp reply)
    {
        if (Dbg.Succeeded(reply.Ret))
            EntityDeal.Instance.Implementation(EntityEventType.MyReliveResult, this, reply.Ret);
    }

    void HandleAttrSync(CC_CharacterAttrSync push)
    {
        AttrInfo.ConvertFromPbInfo(push.AttrInfo, this, false);
        AttrBaseInfo.ConvertFromPbInfo(push.AttrBaseInfo, this, true);
    }

    void HandlePlayerFightValueSync(CC_PlayerFightValueSync push)
    {
        int before = FightValue;
        (FightValue, Equipvalue, Skillvalue, GuardianValue, LevelValue) =
            (push.Value, push.EquipValue, push.SkillValue, push.GuardianValue, push.LevelValue);
        if (FightValue != before && push.ShowChange)
            EntityDeal.Instance.Implementation(EntityEventType.MyFightScoreChange, null, before, FightValue);
    }

    /// <summary>Changes single bans; one that is lifted stays with the value 0.</summary>
    void HandleBanDebuffDataSync(CC_BanDebuffDataSync push)
    {
        for (int i = 0; i < push.BanDebuffData.Count; i++)
            BanDebuff[push.BanDebuffData[i].DebuffType] = Math.Max(push.BanDebuffData[i].DebuffValue, 0);
    }

    void HandleBanOperateDataSync(CC_BanOperateDataSync push)
    {
        for (int i = 0; i < push.BanOperateData.Count; i++)
        {
            var ban = push.BanOperateData[i];
            BanOperate[ban.BanType] = Math.Max(ban.BanValue, 0);
            EntityEventDispatcher.Instance.Dispatch(EntityEventType.AvatarBanOperate, this, ban.BanType, ban.BanValue > 0);
        }
    }

    void HandleIgnoreDmgSync(CC_IgnoreDmgSync push)
    {
        IgnoreDamage = Math.Max(push.IgnoreDamage, 0);
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.AvatarIgnoreSync, this, IgnoreDamage);
    }

    void HandleShieldHpSync(CC_ShieldHpSync push)
    {
        SetShield(push.ShieldHpData);
        EntityDeal.Instance.Implementation(EntityEventType.AvatarChangeProperty, this);
    }
}
