/*
 * Sends chat and item queries to the server, and turns what comes back into events.
 * RegisterChatMsg ties each message to its handler; HandleChat copies a push into a pooled line
 * and dispatches it with the player's avatar.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Chat channels and tips.</summary>
public partial class Gate
{
    [ForOthers]
    public void SendChat(int channel, string text) => SendChatWithHyperlink(channel, text, null);

    /// <summary>A game master's order goes its own way, and is never heard as chat.</summary>
    public void SendChatWithHyperlink(int channel, string text, List<BaseChatLinkInfo?>? links)
    {
        // CheckGMCmd has already dealt with an order when it returns true: "/level 5" goes out as
        // a cell command and nothing is sent here.
        if (!GmCmdManager.CheckGMCmd(text))
            BaseRPC<ChatSync>(MsgId.CbChat, m => (m.Channel, m.Content) = (channel, ChatLinkManager.BuildContent(text, links)));
    }

    public void ChatQueryItemLink(long owner, long itemGuid) =>
        BaseRPC<CB_ChatSystemQueryItemLinkReq>(MsgId.CbChatQueryItem, m => (m.Owner, m.ItemGuid) = (owner, itemGuid));

    void RegisterChatMsg()
    {
        On<ChatSync>(MsgId.CbChat, HandleChat);
        On<ChatSync>(MsgId.CcChatSync, HandleChat);
        On<BC_ChatSystemQueryItemLinkResp>(MsgId.CbChatQueryItem, HandleChatQueryItem);
        On<PbCommonTips>(MsgId.CbcCommonTips, HandleCommonTips);
    }

    /// <summary>Of a channel's line only the text is read; link records count in talks alone.</summary>
    void HandleChat(ChatSync push)
    {
        // Checked before a line is drawn, so a push that arrives without an avatar takes nothing
        // from the pool.
        if (PlayerAvatar is not { } self)
            return;
        var line = ChatMsgInfoPool.Instance.NewData();
        // Keeps the low 32 bits instead of throwing: 2147483648 becomes -2147483648.
        line.Index = unchecked((int)push.Index);
        line.ChannelType = (ZqChatChannelType)push.Channel;
        line.Sender = push.SendGuid;
        line.SenderName = push.SendNick;
        line.SenderHeroId = push.SendHeroId;
        line.Recver = push.RecvGuid;
        line.SendTime = push.SendTime;
        line.CopyId = push.CopyId;
        line.TipsType = (ZqChatTipType)push.TipsType;
        line.Content.Text = push.Content?.Text ?? "";
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.ReceiveChatMessage, self, line);
    }

    void HandleChatQueryItem(BC_ChatSystemQueryItemLinkResp reply)
    {
        if (PlayerAvatar is not { } self)
            return;
        // A refused query raises no event.
        if (Dbg.Succeeded(reply.Ret))
            EntityDeal.Instance.Implementation(EntityEventType.QueryItemInfo, self, [BagInfo.ConvertFromPbInfo(reply.Item)!]);
    }

    /// <summary>
    /// Unlike the handlers above, this one also passes tips on while there is no avatar.
    /// </summary>
    void HandleCommonTips(PbCommonTips push) => EntityDeal.Instance.Implementation(EntityEventType.CommonTipSync, PlayerAvatar, push.Content);
}
