using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>Announces the lines of the chat channels among the game's own events.</summary>
public sealed class ChatFeature : GameFeature
{
    public override Dictionary<EntityEventType, Delegate> Listeners => new() { [EntityEventType.ReceiveChatMessage] = OnReceiveChatMessage };

    static void OnReceiveChatMessage(Avatar self, ChatMsgInfo line) =>
        NylEventTrigger.Diepatch(EventTriggerType.ReceiveChatMessage, (int)line.ChannelType, (int)line.TipsType, line.Index, line.Content.Text, line.CopyId);
}
