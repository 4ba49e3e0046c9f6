/*
 * Mirrors the player's team from server messages and tells the rest of the client through events.
 * RegisterTeamMsg must run first: it creates the simple record, hooks the clearing of state and
 * binds the handlers, including those for gold groups. Whole records replace m_SelfTeamInfo,
 * partial pushes change it in place, and leaving or being kicked out sets it to null. Many replies
 * merely report success through AnnounceTeamReply, leaving the model to the pushes. Changes in
 * following the captain are found by comparing IsFollowingCaptain before and after an update.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The player's team, kept as the servers tell it. The model has changed by the time that an event says so.</summary>
public partial class Avatar
{
    /// <summary>
    /// Handlers replace this reference or set it to null, so a copy held across messages can go
    /// stale. Partial pushes need it to be set and are dropped otherwise.
    /// </summary>
    public TeamInfo? m_SelfTeamInfo;
    public SimpleTeamInfo? m_SimpleTeamData;

    /// <summary>Null without a team. Every whole record brings a new one.</summary>
    public TeamInfo? SelfTeamInfo { get => m_SelfTeamInfo; set => m_SelfTeamInfo = value; }

    /// <summary>Known of every player in the room; null for a monster.</summary>
    public SimpleTeamInfo? SimpleTeamData { get => m_SimpleTeamData; set => m_SimpleTeamData = value; }

    /// <summary>
    /// Worked out from the model on each read, so it is false without a team or when the player's
    /// Guid is not among the members. Callers that want the earlier state must read it before they
    /// change the team.
    /// </summary>
    bool IsFollowingCaptain => m_SelfTeamInfo?.GetMember(Guid)?.IsFollowing ?? false;

    void RegisterTeamMsg()
    {
        // Created at registration, so the simple record exists before the first push.
        // HandleSimpleTeamDataSync creates it again if it has been set to null since.
        m_SimpleTeamData = new SimpleTeamInfo();
        // Filling in the base info drops the full team, which then stays null until a whole record
        // arrives; the simple record is kept.
        FillingBaseInfo += _ => m_SelfTeamInfo = null;
        Resetting += () =>
        {
            m_SelfTeamInfo = null;
            // Emptied in place instead of set to null, so holders of the simple record keep a
            // valid object.
            m_SimpleTeamData?.Reset();
        };
        On<CC_TeamDataSync>(MsgId.CcTeamDataSync, HandleSimpleTeamDataSync);
        On<BC_CreateTeamResp>(MsgId.CbCreateTeam, HandleCreateTeam);
        On<BC_SelfTeamInfoSync>(MsgId.CbGetSelfTeamInfo, HandleSelfTeamInfoSync);
        On<BC_ApplyTeamResp>(MsgId.CbTeamApply, HandleApplyJoinTeam);
        On<BC_TeamApplySync>(MsgId.CbTeamApplySync, HandleTeamApplySync);
        On<BC_TeamApplyAnalysisResp>(MsgId.CbTeamApplyAnalysis, HandleTeamApplyAnalysis);
        On<BC_TeamApplyAnalysisSync>(MsgId.CbTeamApplyAnalysisSync, HandleTeamApplyAnalysisSync);
        On<BC_TeamMemberSync>(MsgId.CbTeamMemberSync, HandleTeamMemberSync);
        // Has the same message type as the self-team push, but a handler of its own that does not
        // store the team.
        On<BC_SelfTeamInfoSync>(MsgId.CbTeamMemberChangeSite, HandleTeamMemberChangeSite);
        On<BC_GetTeamListResp>(MsgId.CbGetTeamList, HandleGetTeamList);
        On<BC_TeamChangeToGroupResp>(MsgId.CbTeamChangeNormalToGroup, HandleTeamChangeToGroup);
        On<BC_LeaveTeamResp>(MsgId.CbLeaveTeam, HandleLeaveTeam);
        On<BC_TeamTransforCaptainResp>(MsgId.CbTeamTransforCaptain, HandleTeamTransforCaptain);
        On<BC_TeamEditDescResp>(MsgId.CbTeamDescEdit, HandleteamEditDesc);
        On<BC_TeamBaseInfoSync>(MsgId.CbTeamBaseInfoSync, HandleTeamBaseInfoSync);
        On<BC_TeamKickMemberResp>(MsgId.CbTeamKickmember, HandleTeamKickMember);
        On<BC_TeamSetSoulPartnerResp>(MsgId.CbTeamSetSoulPartner, HandleTeamSetSoulPartner);
        On<BC_TeamSoulInfoSync>(MsgId.CbTeamSoulInfoSync, HandleTeamSoulInfoSync);
        On<BC_TeamMemberKickoutSync>(MsgId.CbTeamMemberKickoutSync, HandleTeamKickMemberSync);
        On<BC_TeamMemberPrepardResp>(MsgId.CbTeamMemberPrepare, HandleTeamMemberPrepare);
        // Several gold group replies share this message type, so only the message id decides which
        // handler gets them. A wrong id here would still compile and report the wrong request.
        On<BC_GroupBossSelectDepositeResp>(MsgId.CbGroupBossSelectDeposite, HandleGroupBossSelectDeposite);
        On<BC_GroupDepositeInfoSync>(MsgId.CbGroupDeppositeSync, HandleGroupDepositeSync);
        On<BC_GroupBossSelectDepositeResp>(MsgId.CbGroupCaptainSet, HandleGroupCaptainSet);
        On<CB_GroupCaptainSetSync>(MsgId.CbGroupCaptainSetSync, HandleGroupCaptainSetSync);
        On<BC_GroupBossSelectDepositeResp>(MsgId.CbGroupSetIncomeRatio, HandleGroupIncomeRatioSet);
        On<BC_GroupBossSelectDepositeResp>(MsgId.CbGroupEnter, HandleEnterGoldGroup);
        On<BC_TeamInviteSync>(MsgId.CbTeamInviteSync, HandleTeamInviteSync);
        On<BC_TeamInviteAnswerSync>(MsgId.CbTeamInviteAnswerSync, HandleTeamInviteAnswerSync);
        On<BC_TeamBidItemsSync>(MsgId.CbGroupBidItemSync, HandleGroupBidItemSync);
        On<NoneResp>(MsgId.CbGroupBidItemReq, HandleGroupBidItemResult);
        On<BC_TeamJoinMatchResp>(MsgId.CbTeamJoinMatch, HandleTeamJoinMatch);
        On<BC_TeamCancelMatchResp>(MsgId.CbTeamCancelMatch, HandleTeamCancelMatch);
        On<BC_TeamRoleJoinMatchResp>(MsgId.CbTeamRoleJoinMatch, HandleTeamRoleJoinMatch);
        On<BC_TeamRoleCancelMatchResp>(MsgId.CbTeamRoleCancelMatch, HandleTeamRoleCancelMatch);
        On<CB_TeamChangeSettingsResp>(MsgId.CbTeamChangeSettings, HandleTeamChangeSettings);
        On<BC_TeamEnterRoomConfirmSync>(MsgId.CbTeamEnterRoomConfirm, HandleTeamEnterRoomConfirm);
        On<BC_TeamEnterRoomConfirmEndSync>(MsgId.CbTeamEnterRoomConfirmEnd, HandleTeamEnterRoomConfirmEnd);
        On<BC_TeamMemberFollowCaptaimResp>(MsgId.CbTeamMemberFollowCaption, HandleTeamMemberFollowCaption);
        On<BC_TeamSpecialDataChangeSync>(MsgId.CbTeamSpecialDataChange, HandleTeamSpecialDataChange);
        On<CC_TeamMemberAskFollowSync>(MsgId.CcTeamMemberAskFollow, HandleTeamMemberAskFollow);
        On<BC_TeamEnterRoomConfirmResultSync>(MsgId.CbTeamEnterRoomConfirmResult, HandleTeamEnterRoomConfirmResult);
        On<BC_TeamEnterRoomConfirmCancelSync>(MsgId.CbTeamEnterRoomConfirmCancel, HandleTeamEnterRoomConfirmCancel);
        On<NoneResp>(MsgId.CbTeamMemberFollowCancel, HandleCbTeamMemberFollowCancel);
        On<NoneResp>(MsgId.BcTeamCaptainSummonShow, HandleTeamCaptainSummonShow);
    }

    /// <summary>Without a record he has no team any more.</summary>
    void HandleSimpleTeamDataSync(CC_TeamDataSync push) => (m_SimpleTeamData ??= new SimpleTeamInfo()).ConvertFromPb(push.TeamData ?? new());

    void HandleCreateTeam(BC_CreateTeamResp reply)
    {
        // A refusal leaves whatever team is already held untouched.
        if (!Dbg.Succeeded(reply.Ret))
            return;
        m_SelfTeamInfo = TeamInfo.ConvertFromPbInfo(reply.Team);
        // The event carries the server's record, not the TeamInfo built from it; listeners who
        // want the model read SelfTeamInfo, which is set by now.
        Raise(EntityEventType.CreateGroupTeam, [reply.Team]);
    }

    void HandleSelfTeamInfoSync(BC_SelfTeamInfoSync push)
    {
        if (!Dbg.Succeeded(push.Ret))
            return;
        // Must be read before the team is replaced, since the property looks at the current model
        // and the old answer would be lost.
        bool wasFollowing = IsFollowingCaptain;
        m_SelfTeamInfo = TeamInfo.ConvertFromPbInfo(push.Team);
        AnnounceFollowing(wasFollowing);
        Raise(EntityEventType.QueryGroupInfo);
        // NewAdd adds a further notice through EntityDeal, after the model and the ordinary events
        // are done.
        if (push.NewAdd)
            EntityDeal.Instance.Implementation(EntityEventType.MyHaveTeam, null);
    }

    void HandleApplyJoinTeam(BC_ApplyTeamResp reply) => AnnounceTeamReply(reply.Ret, EntityEventType.GoldGroupApplyResult, reply.TeamGuid);

    void HandleTeamApplySync(BC_TeamApplySync push)
    {
        if (!Dbg.Succeeded(push.Ret) || m_SelfTeamInfo == null)
            return;
        // Analysis 0 adds or refreshes an application; any other value means it has been dealt
        // with and is taken off the list by the applicant's guid.
        if (push.Analysis == 0)
            m_SelfTeamInfo.AddOrUpdateApply(push.ApplyInfo);
        else if (push.ApplyInfo != null)
            m_SelfTeamInfo.RemoveApply(push.ApplyInfo.MemberGuid);
        // The first event carries the push itself for those who follow applications; the second
        // tells team views to read the model again.
        Raise(EntityEventType.GoldGroupJoinApply, push);
        Raise(EntityEventType.TeamMemberChange);
    }

    void HandleTeamApplyAnalysis(BC_TeamApplyAnalysisResp reply) => AnnounceTeamReply(reply.Ret, EntityEventType.GoldGroupApplyAccepResult, reply);

    /// <summary>
    /// Success means that the message is valid, not that the player was let in: the answer is the
    /// argument of the event.
    /// </summary>
    void HandleTeamApplyAnalysisSync(BC_TeamApplyAnalysisSync push) => AnnounceTeamReply(push.Ret, EntityEventType.MyJoinGroupResult, push.Accpet);

    void HandleTeamMemberSync(BC_TeamMemberSync push)
    {
        if (!Dbg.Succeeded(push.Ret))
            return;
        // With no team there is nothing to merge into, so the members are ignored, but listeners
        // are still told that the player follows nobody.
        if (m_SelfTeamInfo is not { } team)
        {
            Raise(EntityEventType.OnFollowingChange, false);
            return;
        }
        bool wasFollowing = IsFollowingCaptain;
        foreach (var member in push.MemberInfo)
        {
            // As with applications, Analysis 0 adds or updates and any other value removes. It
            // holds for the whole push, so one push cannot mix the two.
            if (push.Analysis == 0)
                team.AddOrUpdateMember(member);
            else
                team.RemoveMember(member.MemberGuid);
        }
        // Called once after all members are merged. If the player was following and this push
        // removes him, the property turns from true to false and OnFollowingChange is raised with
        // false.
        AnnounceFollowing(wasFollowing);
        // Skipped when the player is no longer among the members; leaving and being kicked out
        // raise TeamMemberChange in their own handlers.
        if (team.GetMember(Guid) != null)
            Raise(EntityEventType.TeamMemberChange);
    }

    /// <summary>
    /// Reports success only; the team in the reply is not read, so the new places must come from
    /// another push.
    /// </summary>
    void HandleTeamMemberChangeSite(BC_SelfTeamInfoSync reply) => AnnounceTeamReply(reply.Ret, EntityEventType.ChangeSlot);

    void HandleGetTeamList(BC_GetTeamListResp reply) => AnnounceTeamReply(reply.Ret, EntityEventType.FetchGoldGroupList, reply.Teams);

    void HandleLeaveTeam(BC_LeaveTeamResp reply)
    {
        if (!Dbg.Succeeded(reply.Ret))
            return;
        // Cleared before the events, so listeners that look at SelfTeamInfo find null and not the
        // team just left.
        m_SelfTeamInfo = null;
        // Raised whether or not he was following, unlike AnnounceFollowing, which reports only a
        // change.
        Raise(EntityEventType.OnFollowingChange, false);
        Raise(EntityEventType.LeaveGoldGroup);
        Raise(EntityEventType.TeamMemberChange);
    }

    /// <summary>
    /// The captain is not changed in the model here; the event merely tells views to look again.
    /// </summary>
    void HandleTeamTransforCaptain(BC_TeamTransforCaptainResp reply) => AnnounceTeamReply(reply.Ret, EntityEventType.TeamMemberChange);

    void HandleteamEditDesc(BC_TeamEditDescResp reply) => AnnounceTeamReply(reply.Ret, EntityEventType.TeamMemberChange);

    void HandleTeamBaseInfoSync(BC_TeamBaseInfoSync push)
    {
        if (m_SelfTeamInfo == null)
            return;
        m_SelfTeamInfo.UpdatebaseInfoFromPbInfo(push.TeamBaseInfo);
        // Both events follow each base record without comparing old and new values, so listeners
        // must cope with being told when nothing of theirs has changed.
        Raise(EntityEventType.TeamMatchChange);
        Raise(EntityEventType.TeamAimChange);
    }

    static void HandleTeamKickMember(BC_TeamKickMemberResp reply) => Dbg.Succeeded(reply.Ret);

    static void HandleTeamSetSoulPartner(BC_TeamSetSoulPartnerResp reply) => Dbg.Succeeded(reply.Ret);

    void HandleTeamSoulInfoSync(BC_TeamSoulInfoSync push)
    {
        if (m_SelfTeamInfo == null)
            return;
        // Soul partners belong to the team object, so the check above drops the push when there is
        // no team to hold them.
        m_SelfTeamInfo.SetSoulPartners(push.SoulInfos);
        Raise(EntityEventType.TeamSoulmateChange);
    }

    void HandleTeamKickMemberSync(BC_TeamMemberKickoutSync push)
    {
        // Nothing in the push is read: its arrival alone ends the team, and the events then follow
        // as in HandleLeaveTeam, without LeaveGoldGroup.
        m_SelfTeamInfo = null;
        Raise(EntityEventType.OnFollowingChange, false);
        Raise(EntityEventType.TeamMemberChange);
    }

    static void HandleTeamMemberPrepare(BC_TeamMemberPrepardResp reply) => Dbg.Succeeded(reply.Ret);

    void HandleTeamInviteSync(BC_TeamInviteSync push) => Raise(EntityEventType.TeamInvitation, push.TeamGuid, push.InviterGuid, push.InviterName);

    void HandleTeamInviteAnswerSync(BC_TeamInviteAnswerSync push) => Raise(EntityEventType.MyTeamInvitationResult, push.Nickname, push.Accept);

    void HandleTeamJoinMatch(BC_TeamJoinMatchResp reply) => AnnounceTeamReply(reply.Ret, EntityEventType.TeamMatchChange);

    /// <summary>
    /// Success raises no event here; TeamMatchChange is raised when a base record arrives in
    /// HandleTeamBaseInfoSync.
    /// </summary>
    static void HandleTeamCancelMatch(BC_TeamCancelMatchResp reply) => Dbg.Succeeded(reply.Ret);

    void HandleTeamRoleJoinMatch(BC_TeamRoleJoinMatchResp reply)
    {
        if (!Dbg.Succeeded(reply.Ret))
            return;
        // The target is set before the event, so listeners can read from it what is being matched
        // for. This is the player's own match, apart from the team's.
        TeamMatchTargetId = reply.TargetId;
        Raise(EntityEventType.MyMatchChange);
    }

    void HandleTeamRoleCancelMatch(BC_TeamRoleCancelMatchResp reply)
    {
        if (!Dbg.Succeeded(reply.Ret))
            return;
        // Target 0 means that the player is not matching.
        TeamMatchTargetId = 0;
        // A successful cancel may still carry a reason to show. It is logged, and the match ends
        // either way.
        if (reply.Showreason > 0)
            Dbg.LogErrorCode(reply.Showreason);
        Raise(EntityEventType.MyMatchChange);
    }

    void HandleTeamChangeSettings(CB_TeamChangeSettingsResp reply) => AnnounceTeamReply(reply.Ret, EntityEventType.TeamAimChange);

    static void HandleTeamEnterRoomConfirm(BC_TeamEnterRoomConfirmSync push) => EntityDeal.Instance.Implementation(EntityEventType.TeamEnterBegin, null);

    /// <summary>
    /// Like the begin and cancel notices, this goes through EntityDeal with no data, whereas the
    /// members' results are raised on the avatar with theirs.
    /// </summary>
    static void HandleTeamEnterRoomConfirmEnd(BC_TeamEnterRoomConfirmEndSync push) => EntityDeal.Instance.Implementation(EntityEventType.TeamStillEnter, null);

    void HandleTeamEnterRoomConfirmResult(BC_TeamEnterRoomConfirmResultSync push) => Raise(EntityEventType.TeamEnterChange, push.Data);

    static void HandleTeamEnterRoomConfirmCancel(BC_TeamEnterRoomConfirmCancelSync push)
    {
        // The reason is optional: 0 logs nothing, and TeamEnterEnd is sent in both cases.
        if (push.Reason > 0)
            Dbg.LogErrorCode(push.Reason);
        EntityDeal.Instance.Implementation(EntityEventType.TeamEnterEnd, null);
    }

    /// <summary>
    /// Following and its cancelling share one event, told apart by the flag. The member's
    /// IsFollowing is not set here, so OnFollowingChange waits for a push that changes the model.
    /// </summary>
    void HandleTeamMemberFollowCaption(BC_TeamMemberFollowCaptaimResp reply) => AnnounceTeamReply(reply.Ret, EntityEventType.TeamMemberFollowCaption, true);

    void HandleCbTeamMemberFollowCancel(NoneResp reply) => AnnounceTeamReply(reply.Ret, EntityEventType.TeamMemberFollowCaption, false);

    void HandleTeamCaptainSummonShow(NoneResp push) => Raise(EntityEventType.TeamCaptainSummonShow);

    /// <summary>It only announces: the team's flag comes with the base record.</summary>
    void HandleTeamSpecialDataChange(BC_TeamSpecialDataChangeSync push)
    {
        // Other types of special data are ignored.
        if (push.Type == ZqTeamSpecialDataType.IsGroup)
            Raise(EntityEventType.SwitchGroupResult);
    }

    /// <summary>The servers may send it; nothing in the client depends on it.</summary>
    static void HandleTeamMemberAskFollow(CC_TeamMemberAskFollowSync push) { }

    /// <summary>
    /// Takes the state read before an update and must be called after it. With before true and the
    /// property now false, it raises false; if both are equal it raises nothing.
    /// </summary>
    void AnnounceFollowing(bool before)
    {
        // As the two values differ here, the opposite of the old one is the new state.
        if (IsFollowingCaptain != before)
            Raise(EntityEventType.OnFollowingChange, !before);
    }

    /// <summary>
    /// The common path for replies that need no change to the model: success raises the event with
    /// the given arguments, a refusal raises nothing. Handlers that do change the model check the
    /// result themselves, so that the change comes before the event.
    /// </summary>
    void AnnounceTeamReply(int ret, EntityEventType type, params object[] args)
    {
        if (Dbg.Succeeded(ret))
            Raise(type, args);
    }
}
