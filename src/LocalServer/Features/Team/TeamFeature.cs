using Google.Protobuf;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>What the features of teams share: requests that only a member may make, or only the captain.</summary>
public abstract class TeamFeature(GameWorld world) : Feature(world)
{
    /// <summary>The rule answers why not, or with none. The team learns what has changed before the reply, which tells nothing but the refusal.</summary>
    protected void OnMember<T>(MsgId id, Func<TeamMember, T, Enum?> rule) where T : class, IMessage<T>, new() => Base.On<T>(id, (call, request) =>
    {
        var member = Team.MemberOf(call.Role);
        var refusal = member == null ? TeamError.NoTeam : rule(member, request);
        member?.Team.Publish();
        Reply(call, refusal);
    });

    protected void OnCaptain<T>(MsgId id, Func<Team, T, Enum?> rule) where T : class, IMessage<T>, new() =>
        OnMember<T>(id, (member, request) => member.IsCaptain ? rule(member.Team, request) : TeamError.NotCaptain);

    /// <summary>Under some numbers clients read no reply, or something else: there a refusal comes as the common error.</summary>
    protected static void Reply(Call call, Enum? refusal)
    {
        if (call.Id is not (MsgId.CbTeamInviteReq or MsgId.CbTeamInviteAnswer or MsgId.CbTeamFastInvite or MsgId.CbTeamCaptainSummon
            or MsgId.CbTeamEnterRoomConfirm or MsgId.CbTeamEnterRoomConfirmEnd or MsgId.CbTeamAnswerCaptainEnterScene
            or MsgId.CbBidItemGivePrice or MsgId.CbBidItemGiveUp))
            call.Reply(new NoneResp { Ret = refusal.Ret() });
        else
            call.ShowIfRefused(refusal);
    }
}
