using Google.Protobuf;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>A request, and the way back: to the client itself, or to the entity that was called.</summary>
public sealed record Call(Player Player, MsgId Id, long? EntityId = null)
{
    /// <summary>Who asks. Only the requests of the account come without a role.</summary>
    public Role Role => Player.Role!;

    /// <summary>What has been replied.</summary>
    internal IMessage? Answer { get; private set; }

    public void Reply(IMessage message)
    {
        Answer = message;
        if (EntityId is { } entity)
            Player.PushTo(entity, Id, message);
        else
            Player.Push(Id, message);
    }
}
