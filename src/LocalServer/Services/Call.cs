using Google.Protobuf;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>A request, and the way back: to the client itself, or to the entity that was called.</summary>
public sealed record Call(Player Player, MsgId Id, long? EntityId = null)
{
    /// <summary>Who asks. Only the requests of the account come without a role.</summary>
    public Role Role => Player.Role!;

    public void Reply(IMessage message)
    {
        if (EntityId is { } entity)
            Player.PushTo(entity, Id, message);
        else
            Player.Push(Id, message);
    }
}

public static class Refusals
{
    /// <summary>What a reply says of a refusal: its error code, or 0 for none.</summary>
    public static int Ret(this Enum? refusal) => refusal == null ? 0 : Convert.ToInt32(refusal);

    /// <summary>Where no reply has a place for the refusal, the common error tells it.</summary>
    public static void ShowIfRefused(this Call call, Enum? refusal)
    {
        if (refusal != null)
            call.Player.ShowError(refusal);
    }
}
