/*
 * Sends the player's team requests, one message for each method, and returns nothing to the
 * caller. A request with values goes through the generic BaseCall, whose lambda fills the message;
 * a request without values passes a message from Gate.BuildMsg as it is. The methods share no
 * state and check no argument, so callers learn the outcome elsewhere, not from a return value. A
 * new request needs a message type and a MsgId that belong together.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>What the player asks for his team. The base server judges it all: nothing changes here before it has answered.</summary>
public partial class Avatar
{
    /// <summary>
    /// The level bounds go out as given, without a check of their order. They are LvMin and LvMax
    /// here, but MinLevel and MaxLevel in TeamChangeSettings.
    /// </summary>
    public void CreateTeam(int targetId, int lvMin, int lvMax, string desc) =>
        BaseCall<CB_CreateTeamReq>(MsgId.CbCreateTeam, m => (m.TargetId, m.LvMin, m.LvMax, m.Desc) = (targetId, lvMin, lvMax, desc));

    /// <summary>
    /// Names the team but not the applicant, whereas TeamApplyAnalysis names the applicant but not
    /// the team.
    /// </summary>
    public void ApplyJoinTeam(long teamGuid) => BaseCall<CB_ApplyTeamReq>(MsgId.CbTeamApply, m => m.TeamGuid = teamGuid);

    /// <summary>Decides on an application.</summary>
    public void TeamApplyAnalysis(long targetGuid, bool accept) =>
        BaseCall<CB_TeamApplyAnalysisReq>(MsgId.CbTeamApplyAnalysis, m => (m.TargetGuid, m.Accept) = (targetGuid, accept));

    public void GetSelfTeamInfo() => BaseCall(MsgId.CbGetSelfTeamInfo, Gate.BuildMsg<CB_GetSelfTeamInfo>());

    /// <summary>
    /// Works with places in the team, not with guids. Both are plain ints, so swapped arguments
    /// would still compile.
    /// </summary>
    public void TeamMemberChangeSite(int selfSite, int destSite) =>
        BaseCall<CB_TeamMemberChangeSiteReq>(MsgId.CbTeamMemberChangeSite, m => (m.SrcSite, m.DestSite) = (selfSite, destSite));

    /// <summary>
    /// The two flags stand side by side and have the same type; named arguments keep a call from
    /// mixing them up.
    /// </summary>
    public void GetTeamList(int targetId, bool wantLord, bool allTeam) =>
        BaseCall<CB_GetTeamListReq>(MsgId.CbGetTeamList, m => (m.TargetId, m.WantLord, m.AllTeam) = (targetId, wantLord, allTeam));

    public void LeaveTeam() => BaseCall(MsgId.CbLeaveTeam, Gate.BuildMsg<CB_LeaveTeamReq>());

    /// <summary>Makes another member the captain.</summary>
    public void TransorTeamCaptain(long targetGuid) =>
        BaseCall<CB_TeamTransforCaptainReq>(MsgId.CbTeamTransforCaptain, m => m.TargetGuid = targetGuid);

    public void TeamEditDesc(string desc) => BaseCall<CB_TeamEditDescReq>(MsgId.CbTeamDescEdit, m => m.Desc = desc);

    public void TeamKickMember(long guid) => BaseCall<CB_TeamKickMemberReq>(MsgId.CbTeamKickmember, m => m.Guid = guid);

    public void TeamSetSoulPartner(long guid) => BaseCall<CB_TeamSetSoulPartnerReq>(MsgId.CbTeamSetSoulPartner, m => m.Guid = guid);

    public void TeamMemberPrepare() => BaseCall(MsgId.CbTeamMemberPrepare, Gate.BuildMsg<CB_TeamMemberPrepareReq>());

    public void TeamInvitePlayer(long guid) => BaseCall<CB_TeamInviteReq>(MsgId.CbTeamInviteReq, m => m.TargetGuid = guid);

    /// <summary>Invites whoever reads the chat.</summary>
    public void TeamFastInvite() => BaseCall(MsgId.CbTeamFastInvite, Gate.BuildMsg<CB_TeamChatChannelFastInviteReq>());

    /// <summary>
    /// Carries the inviter as well as the team, and goes out for a refusal too, with accept false.
    /// </summary>
    public void TeamInvitePlayerAnswer(long teamGuid, long inviterGuid, bool accept) =>
        BaseCall<CB_TeamInviteAnswerReq>(MsgId.CbTeamInviteAnswer, m => (m.TeamGuid, m.InviterGuid, m.Accept) = (teamGuid, inviterGuid, accept));

    /// <summary>Whether the player comes along into the room.</summary>
    public void TeamEnterRoomConfirm(bool bEnter) => BaseCall<CB_TeamEnterRoomConfirmReq>(MsgId.CbTeamEnterRoomConfirm, m => m.BEnter = bEnter);

    /// <summary>Whether the team goes although not all come along.</summary>
    public void TeamEnterRoomConfirmEnd(bool bEnter) =>
        BaseCall<CB_TeamEnterRoomConfirmEndReq>(MsgId.CbTeamEnterRoomConfirmEnd, m => m.BEnter = bEnter);

    /// <summary>The team looks for members.</summary>
    public void TeamJoinMatch() => BaseCall(MsgId.CbTeamJoinMatch, Gate.BuildMsg<BC_TeamJoinMatchReq>());

    /// <summary>
    /// Takes no target, like TeamJoinMatch. These messages begin with BC_ although they are sent
    /// from here, so the prefix does not tell the direction.
    /// </summary>
    public void TeamCancelMatch() => BaseCall(MsgId.CbTeamCancelMatch, Gate.BuildMsg<BC_TeamCancelMatchReq>());

    /// <summary>The player looks for a team.</summary>
    public void TeamRoleJoinMatch(int targetId) => BaseCall<BC_TeamRoleJoinMatchReq>(MsgId.CbTeamRoleJoinMatch, m => m.TargetId = targetId);

    public void TeamRoleCancelMatch() => BaseCall(MsgId.CbTeamRoleCancelMatch, Gate.BuildMsg<BC_TeamRoleCancelMatchReq>());

    /// <summary>
    /// All four settings travel in one message, so a caller who changes one must pass the present
    /// values of the other three. The description is not among them and goes through TeamEditDesc.
    /// </summary>
    public void TeamChangeSettings(int targetId, int minLv, int maxLv, bool bJoinMatch) =>
        BaseCall<CB_TeamChangeSettingsReq>(MsgId.CbTeamChangeSettings, m =>
            (m.TargetId, m.MinLevel, m.MaxLevel, m.JoinMatch) = (targetId, minLv, maxLv, bJoinMatch));

    public void TeamMemberFollowCaption(bool bSetPosition) =>
        BaseCall<BC_TeamMemberFollowCaptainReq>(MsgId.CbTeamMemberFollowCaption, m => m.IsSetPosition = bSetPosition);

    public void TeamMemberFollowCancel() => BaseCall(MsgId.CbTeamMemberFollowCancel, Gate.BuildMsg<CB_TeamMemberFollowCancelReq>());

    /// <summary>Calls the members to their captain.</summary>
    public void TeamCaptianSummon() => BaseCall(MsgId.CbTeamCaptainSummon, Gate.BuildMsg<NoneReq>());
}
