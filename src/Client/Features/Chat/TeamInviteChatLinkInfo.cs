/*
 * Holds the guid of the team that a player is invited to, and converts it to and from the bytes of
 * a link record.
 */
using Google.Protobuf;
using Oxnyl.Protocol;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>An invitation into a team.</summary>
public sealed class TeamInviteChatLinkInfo : BaseChatLinkInfo
{
    public long TeamGuid;

    public TeamInviteChatLinkInfo() => ChatLinkType = ZqChatLinkType.TeamInvite;

    public override byte[] ToPbByteArray() => new PbTeamInviteChatLinkInfo
    {
        ChatLinkType = (int)ChatLinkType,
        TeamGuid = TeamGuid,
        Name = Name,
        Index = Index,
    }.ToByteArray();

    public override void FromPbByteArray(byte[]? bytes)
    {
        ChatLinkType = ZqChatLinkType.TeamInvite;
        // Null or empty bytes are no error: the guid, name and index stay as they were.
        if (bytes is not { Length: > 0 })
            return;
        var record = Received<PbTeamInviteChatLinkInfo>.Parse(bytes);
        TeamGuid = record.TeamGuid;
        (Name, Index) = (record.Name, record.Index);
    }

    public override void Reset()
    {
        base.Reset();
        // Cleared so that the next user of this pooled link does not inherit the team.
        TeamGuid = 0;
    }
}
