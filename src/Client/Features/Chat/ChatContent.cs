using Q7GameMessage;

namespace ZqNetWork;

/// <summary>What a chat line says. It owns its links.</summary>
public sealed class ChatContent
{
    public string Text = "";
    public readonly List<BaseChatLinkInfo?> Links = [];

    /// <summary>Links that are there already stay.</summary>
    public void ConvertFromPb(PbChatContentInfo? record)
    {
        if (record == null)
            return;
        Text = record.Text;
        foreach (var link in record.Links)
            Links.Add(ChatLinkManager.ConvertChatLinkInfoFromPb(link));
    }

    public void Reset()
    {
        Text = "";
        foreach (var link in Links)
        {
            if (link == null)
                continue;
            // A reset link calls itself a tip.
            int kind = (int)link.ChatLinkType;
            link.Reset();
            ChatLinkInfoPool.Instance.RecyleData(kind, link);
        }
        Links.Clear();
    }
}
