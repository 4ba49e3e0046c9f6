/*
 * Sends the avatar's guild requests to the server and hands replies and pushes to the scripts as
 * entity events. A request returns nothing: it goes out through BaseCall under a MsgId, and its
 * reply comes back under the same id to the handler that RegisterGuildMsg has tied to it. Handlers
 * that change Guild, GuildPresident or GuildContribution do so before they raise their event, so a
 * listener that reads the avatar sees the new values. A Guild of 0 means that the avatar is in
 * none.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Guilds. The avatar keeps which one it is in; all else goes to the scripts as it comes, results too.</summary>
public partial class Avatar
{
    /// <summary>
    /// HandleGuildCreate passes on the result and does not touch Guild, so the event alone does not
    /// tell that Guild is set.
    /// </summary>
    public void OnCreateGuild(string name, int needVip) => BaseCall<CB_GuildCreateReq>(MsgId.CbGuildCreate, m => (m.Name, m.VipLevel) = (name, needVip));

    /// <summary>
    /// Guild stays as it is until the reply comes; HandleGuildLeave clears it then.
    /// </summary>
    public void OnLeaveGuild() => BaseCall(MsgId.CbGuildLeave, Gate.BuildMsg<CB_GuildLeaveReq>());

    /// <summary>
    /// The type comes back in the reply and is raised with the list, so a listener can tell which
    /// ranking it got.
    /// </summary>
    public void OnFetchGuildRank(int type, string name) =>
        BaseCall<CB_GuildFetchRankListReq>(MsgId.CbGuildFetchRankList, m => (m.Type, m.NamePattern) = (type, name));

    /// <summary>
    /// Takes the id of any guild, but only a summary of the avatar's own changes GuildContribution.
    /// </summary>
    public void OnSummaryGuild(long guildId) => BaseCall<CB_GuildSummaryReq>(MsgId.CbGuildSummary, m => m.GuildId = guildId);

    public void OnEditGuildNotice(string content) => BaseCall<CB_GuildEditNoticeReq>(MsgId.CbGuildEditNotice, m => m.Content = content);

    public void OnEditGuildDeclaration(string content) => BaseCall<CB_GuildEditDeclarationReq>(MsgId.CbGuildEditDeclaration, m => m.Content = content);

    public void OnSetGuildVipLimit(int needVip) => BaseCall<CB_GuildSetVipLimitReq>(MsgId.CbGuildSetVipLimit, m => m.VipLevel = needVip);

    public void OnFetchGuildMember() => BaseCall(MsgId.CbGuildFetchMemberList, Gate.BuildMsg<CB_GuildFetchMemberListReq>());

    public void OnSearchGuildMember(long userId) => BaseCall<CB_GuildSearchMemberReq>(MsgId.CbGuildSearchMember, m => m.UserId = userId);

    /// <param name="userId">The member's role guid.</param>
    public void OnKickMemberOut(long userId) => BaseCall<CB_GuildKickOutReq>(MsgId.CbGuildKickOut, m => m.TargetGuid = userId);

    public void OnGetGuildBag() => BaseCall(MsgId.CbGuildBag, Gate.BuildMsg<CB_GuildBagReq>());

    /// <summary>
    /// Answers share their message id with news that the server sends unasked;
    /// HandleGuildDynamicMsg tells them apart.
    /// </summary>
    public void OnGetDynamicMsg(long lastMsgId, int count) =>
        BaseCall<CB_GuildDynamicMsgReq>(MsgId.CbGuildDynamicMsg, m => (m.LastMsgId, m.Count) = (lastMsgId, count));

    /// <summary>
    /// The guid is an item's here, not a player's as in the chat calls.
    /// </summary>
    public void OnPresentGuild(long guid, bool inOrOut, int count) =>
        BaseCall<CB_GuildPresentReq>(MsgId.CbGuildPresent, m => (m.ItemGuid, m.InOrOut, m.ItemCount) = (guid, inOrOut, count));

    /// <summary>
    /// The reply gives only a result. Membership begins with HandleGuildApplyAnswerPush, which may
    /// come much later or not at all.
    /// </summary>
    public void OnApplyGuild(long guild) => BaseCall<CB_GuildApplyReq>(MsgId.CbGuildApply, m => m.GuildId = guild);

    /// <summary>
    /// Names the application by its message id, not by the player who applied.
    /// </summary>
    public void OnApplyAnswer(long msgId, bool agree) => BaseCall<CB_GuildApplyAnswerReq>(MsgId.CbGuildApplyAnswer, m => (m.MsgId, m.Agree) = (msgId, agree));

    public void OnSendChatMsg(long guid, string content) => BaseCall<CB_GuildChatReq>(MsgId.CbGuildChat, m => (m.TargetGuid, m.Content) = (guid, content));

    /// <summary>
    /// The count stands before the message id here, but after it in OnGetDynamicMsg. Small literals
    /// compile in either order, so check them when calling.
    /// </summary>
    public void OnPullChatMsg(long guid, int count, long msgId) =>
        BaseCall<CB_GuildChatPullReq>(MsgId.CbGuildChatPull, m => (m.TargetGuid, m.Count, m.LastMsgIndex) = (guid, count, msgId));

    /// <summary>
    /// Ties each message id to the type it is read as and to its handler. A new request needs a
    /// line here too, with the id it is sent under; the last three are pushes, which have no
    /// request.
    /// </summary>
    void RegisterGuildMsg()
    {
        On<CB_GuildCreateResp>(MsgId.CbGuildCreate, HandleGuildCreate);
        On<CB_GuildLeaveResp>(MsgId.CbGuildLeave, HandleGuildLeave);
        On<CB_GuildFetchRankListResp>(MsgId.CbGuildFetchRankList, HandleGuildFetchRankList);
        On<CB_GuildSummaryResp>(MsgId.CbGuildSummary, HandleGuildSummary);
        On<CB_GuildEditNoticeResp>(MsgId.CbGuildEditNotice, HandleGuildEditNotice);
        On<CB_GuildEditDeclarationResp>(MsgId.CbGuildEditDeclaration, HandleGuildEditDeclaration);
        On<CB_GuildSetVipLimitResp>(MsgId.CbGuildSetVipLimit, HandleGuildSetVipLimit);
        On<CB_GuildFetchMemberListResp>(MsgId.CbGuildFetchMemberList, HandleGuildFetchMemberList);
        On<CB_GuildSearchMemberResp>(MsgId.CbGuildSearchMember, HandleGuildSearchMember);
        On<CB_GuildKickOutRep>(MsgId.CbGuildKickOut, HandleGuildKickOut);
        On<CB_GuildBagResp>(MsgId.CbGuildBag, HandleGuildBag);
        On<CB_GuildDynamicMsgResp>(MsgId.CbGuildDynamicMsg, HandleGuildDynamicMsg);
        On<CB_GuildPresentResp>(MsgId.CbGuildPresent, HandleGuildPresent);
        On<CB_GuildApplyResp>(MsgId.CbGuildApply, HandleGuildApply);
        On<CB_GuildApplyAnswerResp>(MsgId.CbGuildApplyAnswer, HandleGuildApplyAnswer);
        On<CB_GuildChatResp>(MsgId.CbGuildChat, HandleGuildChat);
        On<CB_GuildChatPullResp>(MsgId.CbGuildChatPull, HandleGuildChatPull);
        On<CB_GuildChatPush>(MsgId.CbGuildChatPush, HandleGuildChatPush);
        On<CB_GuildApplyAnswerPush>(MsgId.CbGuildApplyAnswerPush, HandleGuildApplyAnswerPush);
        On<CB_GuildKickOutPush>(MsgId.CbGuildKickOutPush, HandleGuildKickOutPush);
    }

    void HandleGuildCreate(CB_GuildCreateResp reply) => Raise(EntityEventType.CreateGuildTask, reply.Ret);

    /// <summary>
    /// A result of 0 or less counts as success. With 0 the guild is forgotten and then the event
    /// raised; with 5 the guild stays and the event is raised all the same, so listeners must look
    /// at the result.
    /// </summary>
    void HandleGuildLeave(CB_GuildLeaveResp reply)
    {
        // Who is refused is still a member.
        if (reply.Ret <= 0)
            ForgetGuild();
        Raise(EntityEventType.LeaveGuildTask, reply.Ret);
    }

    void HandleGuildFetchRankList(CB_GuildFetchRankListResp reply) => Raise(EntityEventType.FetchGuildRankTask, reply.Type, reply.Data);

    void HandleGuildSummary(CB_GuildSummaryResp reply)
    {
        // The test for Guild > 0 keeps an avatar without a guild from matching a reply whose id is
        // 0 as well. In guild 7, a summary of guild 9 goes to the listeners but leaves the
        // contribution alone.
        if (Guild > 0 && reply.GuildId == Guild)
            GuildContribution = reply.Contribution;
        // Listeners get these values by position, so their order must stay as it is.
        Raise(EntityEventType.SummaryGuildTask, reply.Contribution, reply.GuildPresidentName, reply.MemberCnt, reply.MemberMaxCnt, reply.Notice,
            reply.Declaration, reply.VipLevelLimit, reply.Wealth, reply.GuildName);
    }

    void HandleGuildEditNotice(CB_GuildEditNoticeResp reply) => Raise(EntityEventType.EditNoticeGuildTask, reply.Ret);

    void HandleGuildEditDeclaration(CB_GuildEditDeclarationResp reply) => Raise(EntityEventType.DeclarationGuildTask, reply.Ret);

    void HandleGuildSetVipLimit(CB_GuildSetVipLimitResp reply) => Raise(EntityEventType.SetVipLimitGuildTask, reply.Ret);

    void HandleGuildFetchMemberList(CB_GuildFetchMemberListResp reply) => Raise(EntityEventType.FetchMemberListTask, reply.Members);

    void HandleGuildSearchMember(CB_GuildSearchMemberResp reply) => Raise(EntityEventType.SearchMemberGuildTask, [reply.Member]);

    void HandleGuildKickOut(CB_GuildKickOutRep reply) => Raise(EntityEventType.KickOutGuildTask, reply.Ret);

    void HandleGuildBag(CB_GuildBagResp reply) => Raise(EntityEventType.BagGuildTask, reply.Info);

    /// <summary>
    /// One message type serves both as answer and as push; its Push flag picks the event, so a
    /// listener for answers is not woken by news.
    /// </summary>
    void HandleGuildDynamicMsg(CB_GuildDynamicMsgResp reply) =>
        Raise(reply.Push ? EntityEventType.PushGuildDynamicMsgTask : EntityEventType.DynamicMsgGuildTask, reply.Msgs);

    void HandleGuildPresent(CB_GuildPresentResp reply) => Raise(EntityEventType.PresentGuildTask, reply.Ret);

    void HandleGuildApply(CB_GuildApplyResp reply) => Raise(EntityEventType.ApplyGuildTask, reply.Ret);

    void HandleGuildApplyAnswer(CB_GuildApplyAnswerResp reply) => Raise(EntityEventType.ApplyAnswerGuildTask, reply.Ret);

    void HandleGuildChat(CB_GuildChatResp reply) => Raise(EntityEventType.GuildChatTask, reply.Ret, reply.Content);

    void HandleGuildChatPull(CB_GuildChatPullResp reply) =>
        Raise(EntityEventType.GuildChatPull, reply.Ret, reply.TargetGuid, reply.TargetNick, reply.TargetHeadImgUrl, reply.Msgs);

    /// <summary>
    /// Names the sender, where the answer to OnPullChatMsg names the target of the chat.
    /// </summary>
    void HandleGuildChatPush(CB_GuildChatPush push) =>
        Raise(EntityEventType.GuildChatPush, push.SourceGuid, push.SourceNick, push.SourceHeadImgUrl, push.Msgs);

    /// <summary>
    /// Sets guild and president together, as the push brings both. The contribution is not in it
    /// and waits for the next summary of this guild.
    /// </summary>
    void HandleGuildApplyAnswerPush(CB_GuildApplyAnswerPush push)
    {
        (Guild, GuildPresident) = (push.GuildId, push.PresidentGuid);
        Raise(EntityEventType.ApplyAnswerPushTask, push.GuildId, push.PresidentGuid);
    }

    void HandleGuildKickOutPush(CB_GuildKickOutPush push)
    {
        // The push can name another member too; the avatar's own guild is forgotten only if the
        // guid is its own.
        if (push.TargetGuid == Guid)
            ForgetGuild();
        // Raised for whoever was removed, so listeners compare the guid themselves.
        Raise(EntityEventType.GuildKickOutPushTask, push.TargetGuid);
    }

    /// <summary>
    /// Clears the three together, so that no president or contribution outlives the membership.
    /// </summary>
    void ForgetGuild() => Guild = GuildContribution = GuildPresident = 0;
}
