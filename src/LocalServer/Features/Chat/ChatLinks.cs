using Google.Protobuf;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Links in chat lines. A player links only his own items and his own team, and the server writes each link anew.</summary>
public sealed class ChatLinks : Feature
{
    const int MostInLine = 3;

    /// <summary>No player's text holds it, so what follows it is the server's word.</summary>
    const char Separator = '\u001f';

    public ChatLinks(GameWorld world)
        : base(world) => Base.On<CB_ChatSystemQueryItemLinkReq>(MsgId.CbChatQueryItem, ShowItem);

    public static PbChatLinkInfo Link(ZqChatLinkType kind, IMessage record) => new() { ChatLinkType = (int)kind, LinkData = record.ToByteString() };

    /// <summary>Clients read only the text of a channel's line, so there the links ride at its end.</summary>
    public static string AsText(PbChatContentInfo content) => string.Concat(content.Links.Select(link => (ZqChatLinkType)link.ChatLinkType switch
    {
        ZqChatLinkType.Item when PbItemChatLinkInfo.Parser.ParseFrom(link.LinkData) is var item => $"{Separator}item:{item.ItemGuid}:{item.ItemId}",
        _ => $"{Separator}team:{PbTeamInviteChatLinkInfo.Parser.ParseFrom(link.LinkData).TeamGuid}",
    }));

    /// <summary>What is passed on of a line; none when that is nothing.</summary>
    public PbChatContentInfo? Vouch(Role speaker, PbChatContentInfo? said) => PlayerText.Clean(said?.Text) is { Length: > 0 } text
        ? new() { Text = text, Links = { said!.Links.Take(MostInLine).Select(link => Vouch(speaker, link)).OfType<PbChatLinkInfo>() } }
        : null;

    PbChatLinkInfo? Vouch(Role speaker, PbChatLinkInfo link)
    {
        try
        {
            return (ZqChatLinkType)link.ChatLinkType switch
            {
                ZqChatLinkType.Item => Vouch(speaker, Incoming.Parse<PbItemChatLinkInfo>(link.LinkData.Span)),
                ZqChatLinkType.TeamInvite => Vouch(speaker, Incoming.Parse<PbTeamInviteChatLinkInfo>(link.LinkData.Span)),
                _ => null,
            };
        }
        catch (InvalidProtocolBufferException)
        {
            return null;
        }
    }

    PbChatLinkInfo? Vouch(Role speaker, PbItemChatLinkInfo link)
    {
        if (World.Feature<BagFeature>().Of(speaker).All.FirstOrDefault(item => item.Guid == link.ItemGuid) is not { } item)
            return null;
        speaker.Of<Shown>()[link.ItemGuid] = item.Record();
        (link.OwnerGuid, link.ItemId, link.Name) = (speaker.Guid, item.Id, item.Row.ItemName);
        return Link(ZqChatLinkType.Item, link);
    }

    static PbChatLinkInfo? Vouch(Role speaker, PbTeamInviteChatLinkInfo link)
    {
        (link.ChatLinkType, link.Name) = ((int)ZqChatLinkType.TeamInvite, PlayerText.Clean(link.Name, PlayerText.Name));
        return Team.Of(speaker)?.Guid == link.TeamGuid ? Link(ZqChatLinkType.TeamInvite, link) : null;
    }

    /// <summary>Nobody looks into another's bag: only what he has shown can be seen, as it was then.</summary>
    void ShowItem(Call call, CB_ChatSystemQueryItemLinkReq request)
    {
        var item = Roles.Find(request.Owner)?.Find<Shown>()?.GetValueOrDefault(request.ItemGuid);
        call.Reply(new BC_ChatSystemQueryItemLinkResp { Ret = item == null ? SocialError.ItemNotShown.Ret() : 0, Item = item });
    }

    sealed class Shown : Dictionary<long, PbItemInfo>;
}
