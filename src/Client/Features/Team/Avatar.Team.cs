using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Teams and gold groups.</summary>
public partial class Avatar
{
    /// <summary>Calls the members to their captain.</summary>
    public void TeamCaptianSummon() => BaseCall(MsgId.CbTeamCaptainSummon, Gate.BuildMsg<NoneReq>());

    void RegisterTeamMsg()
    {
        var loose = EntityDeal.Instance;
        On<NoneResp>(MsgId.CbGroupBidItemReq, m => Dbg.Succeeded(m.Ret));
        On<NoneResp>(MsgId.CbTeamMemberFollowCancel, _ => loose.Implementation(EntityEventType.TeamMemberFollowCaption, this, false));
        On<NoneResp>(MsgId.BcTeamCaptainSummonShow, _ => loose.Implementation(EntityEventType.TeamCaptainSummonShow, this));
    }
}
