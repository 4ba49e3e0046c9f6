using Front.Gate;
using Google.Protobuf;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>A client that the gate has let in.</summary>
public sealed class Player
{
    internal Player(Connection connection, Account account)
    {
        Send = connection.Send;
        Account = account;
    }

    public Account Account { get; }

    /// <summary>The role that he has selected.</summary>
    public Role? Role { get; internal set; }

    public Room? Room { get; internal set; }

    /// <summary>The room whose scene his client is loading; a place is kept for him there.</summary>
    public Room? Destination { get; internal set; }

    /// <summary>Sends a packet. <see cref="Contrariness"/> puts itself in between.</summary>
    internal Action<int, IMessage> Send { get; set; }

    /// <summary>Sends to the client itself.</summary>
    public void Push(MsgId id, IMessage message) =>
        Send((int)MsgId.CgClientPush, new ClientPush { PshId = (int)id, PshBody = message.ToByteString() });

    /// <summary>Sends to an entity that the client knows: his account, his role, or another one in the room.</summary>
    public void PushTo(long entityId, MsgId id, IMessage message) =>
        Send((int)MsgId.CgClientEntityRpc, new ClientEntityRpcPsh { EntityId = entityId, RpcId = (int)id, RpcBody = message.ToByteString() });

    /// <summary>Has the client show the text of an error code.</summary>
    public void ShowError(Enum error) => Push(MsgId.CcbCommonError, new NoneResp { Ret = Convert.ToInt32(error) });

    /// <summary>Whether the player may speak for this entity.</summary>
    internal bool Owns(long entityId) => entityId == Account.UserId || entityId == Role?.Guid;
}
