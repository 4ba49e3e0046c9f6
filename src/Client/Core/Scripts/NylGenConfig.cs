using Google.Protobuf;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// The classes that scripts know by name: <c>CS.Avatar</c>. All public members of them are open, and those of every object that they hand out.
/// The engine's objects and components are always known.
/// </summary>
public static class NylGenConfig
{
    static readonly string[] tables =
    [
        "Config_CardReward", "Config_Carnival", "Config_Constant", "Config_CopyType", "Config_Decomposition", "Config_Dict", "Config_DrawReward",
        "Config_DropEffect", "Config_EquipmentCompose", "Config_Exp", "Config_FishGun", "Config_GrowMission", "Config_LuckyBag", "Config_ManleyTask",
        "Config_MonsterBasis", "Config_MonsterCopyMultiple", "Config_Multiple", "Config_NewSign", "Config_NewbieCarnival", "Config_ObtainEnvelope",
        "Config_OnlineReward", "Config_Props", "Config_Recharge", "Config_RechargePrivilege", "Config_RedeemEnvelope", "Config_Scene",
        "Config_SevenDaysRewards", "Config_ShareReward", "Config_SuperCost", "Config_SystemGivingReward", "Config_TextMessage", "Config_TreasurePot",
        "Config_UnitsSkill", "Config_UnitsSkillBasis", "Config_Vip", "Config_WelfareReward",
    ];

    static readonly string[] network =
    [
        "Avatar", "BagManager", "BasisSkillInfo", "Gate", "ItemInfo", "RankRow",
    ];

    static readonly string[] messages =
    [
        "BankOp", "CB_WarehouseTransferRecordItem", "ChargePrivilegeInfoItem", "GuildItemInfo", "GuildMemberSimpleInfo", "ItemLuckyDipItem", "ZqRankType",
        "ZqWelfareType", "PbBindMobilePhoneData", "PbDailyLuckyDip", "PbDailyLuckyDipItem", "PbFetchPoolDivideUpRecord", "PbFunctionItem", "PbGuildChatMsg",
        "PbGuildDynamicMsg", "PbGuildRankData", "PbItemPresentRecordItem", "PbKoiRecord", "PbMailSimpleInfo", "PbManleyData", "PbManleyDataEx",
        "PbManleyDataItem", "PbManleyDataItemEx", "PbMonthlyCardData", "PbNewItemToShowInfo", "PbNewbieData", "PbOnlineData", "PbPrizePoolRankRowData",
        "PbRedpacketConvertInfoItem", "PbRelieveData", "PbRoleShowInfoSimple", "PbSevenDaysData", "PbSimlpeItemInfo", "PbSkillLevelUpInfo",
        "PbTreasurePotData", "PbVipDailyReward", "PbWelfareData", "PbWelfareRewardItem", "RedpacketConvertRecordItem", "Role",
    ];

    static readonly string[] client =
    [
        "ActivityCateg", "BonusBossGrade", "CouponObtainMissionType", "DeadKind", "DrawConsumptionType", "DrawRewardType", "EventTriggerType",
        "GrowMissionConditionType", "ZqBattleDamgeType", "ZqBuffType", "ZqCamp", "ZqCfgCashType", "ZqDeBuffType", "ZqDropPickType", "ZqGoodsType",
        "ZqGuideActionType", "ZqGuideConditionType", "ZqGuidePosType", "ZqGuideType", "ZqItemEventType", "ZqLuaExtensions", "ZqMagicAttributeType",
        "ZqMagicState", "ZqMaterialMajorType", "ZqMaterialSubType", "ZqOccupationType", "ZqOpenFunctionType", "ZqPartType", "ZqProgressType",
        "ZqQualityType", "ZqRecoveryType", "ZqRelationType", "ZqReliveType", "ZqSceneType", "ZqShopType", "ZqSkillAttackType", "ZqSkillBtnType",
        "ZqSkillSlotType", "ZqSpeciesType", "ZqSystemType", "ZqTargetType", "ZqUICopyType", "ZqUILayer", "ZqUIReleaseType", "ZqUIType", "ZqUnitEventType",
        "MonsterType", "NetCarnivalActionType", "NetCarnivalConditionType", "NetTouchScreenKeyboard", "NewLineRendererAnim", "PoolBonusType",
        "NylCamController", "NylConfigProvider", "NylCoreSetting", "NylCountdown", "NylCountup", "NylDataMgr", "NylEnvelopeType", "NylEventListener",
        "NylEventTrigger", "NylExhibitionBase", "NylGameCommon", "NylGameCore", "NylGradualColor", "NylGunType", "NylIpConfig", "NylLuaUtils",
        "NylLuckyType", "NylNetMgr", "NylReceiveType", "NylRechargePrivilegeCategory", "NylRedeemType", "NylSceneMgr", "NylShoppingType", "NylSingle",
        "NylSkillMgr", "NylUiMgr", "NylUiRoleModelShow", "NylWelfareRewardType", "TalkType", "TouchIgnore", "UIGroup", "NylEmptyRaycast",
    ];

    public static void Expose(ScriptHost scripts)
    {
        var own = typeof(NylGenConfig);
        scripts.Classes.Add(own.Assembly, own.Namespace!, [.. tables, .. client]);
        scripts.Classes.Add(own.Assembly, "ZqNetWork", network);
        scripts.Classes.Add(typeof(Q7GameMessage.Vector3).Assembly, "Q7GameMessage", messages);
        scripts.Classes.AddExtensions(typeof(ZqLuaExtensions));
        ScriptHost.TreatAsBytes<ByteString>(static bytes => bytes.ToByteArray(), ByteString.CopyFrom);
    }
}
