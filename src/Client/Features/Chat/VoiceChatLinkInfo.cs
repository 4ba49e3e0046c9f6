/*
 * Holds a recording's bytes and its VoiceSec, and converts both to and from the bytes of a link
 * record without looking into the sound.
 */
using Google.Protobuf;
using Oxnyl.Protocol;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>A recording, passed on as it is.</summary>
public sealed class VoiceChatLinkInfo : BaseChatLinkInfo
{
    /// <summary>
    /// Must not be null, since ByteString.CopyFrom throws on null; a link without sound has an
    /// empty array.
    /// </summary>
    public byte[] VoiceData = [];
    public int VoiceSec;

    public VoiceChatLinkInfo() => ChatLinkType = ZqChatLinkType.Voice;

    /// <summary>
    /// The recording is copied into the record, so the link keeps its own array.
    /// </summary>
    public override byte[] ToPbByteArray() => new PbVoiceChatLinkInfo
    {
        ChatLinkType = (int)ChatLinkType,
        VoiceData = ByteString.CopyFrom(VoiceData),
        VoiceSec = VoiceSec,
        Name = Name,
        Index = Index,
    }.ToByteArray();

    public override void FromPbByteArray(byte[]? bytes)
    {
        ChatLinkType = ZqChatLinkType.Voice;
        if (bytes is not { Length: > 0 })
            return;
        var record = Received<PbVoiceChatLinkInfo>.Parse(bytes);
        (VoiceData, VoiceSec) = (record.VoiceData.ToByteArray(), record.VoiceSec);
        (Name, Index) = (record.Name, record.Index);
    }

    public override void Reset()
    {
        base.Reset();
        (VoiceData, VoiceSec) = ([], 0);
    }
}
