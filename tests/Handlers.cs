using System.Runtime.CompilerServices;
using Google.Protobuf;
using Q7GameMessage;
using ZqNetWork;

namespace Oxnyl.Tests;

/// <summary>Hands a message to the client's handlers as if a server had sent it.</summary>
static class Handlers
{
    public static void Receive(this Entity entity, MsgId id, IMessage message) => entity.ClientEntityRPC((int)id, message.ToByteString());

    public static void Receive(this Gate gate, MsgId id, IMessage message) => gate.Receive(id, message.ToByteString());

    public static void Receive(this Gate gate, MsgId id, ByteString body) => DispatcherOf(gate).OnServerMsg(id, body);

    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "m_Dispatcher")]
    static extern ref MsgDispatcher DispatcherOf(Gate gate);
}
