using Google.Protobuf;
using Q7GameMessage;

namespace ZqNetWork;

public delegate void ClientMsgHandler(ByteString body);

/// <summary>The handlers of the gate or of an entity by message number.</summary>
public sealed class MsgDispatcher
{
    readonly Dictionary<int, ClientMsgHandler> server_msg_handlers_ = [];

    /// <summary>The first handler of a number stays; another one is refused.</summary>
    public bool RegMsgHandler(MsgId id, ClientMsgHandler handler) => server_msg_handlers_.TryAdd((int)id, handler);

    /// <summary>Registers a handler that takes the message itself: the one received instance of its type, to be copied from.</summary>
    public bool On<T>(MsgId id, Action<T> handler) where T : class, IMessage<T>, new() => RegMsgHandler(id, body => handler(body.Unpack<T>()));

    public bool ContainsMsg(int id) => server_msg_handlers_.ContainsKey(id);

    /// <summary>Calls the number's handler, if any. What it throws is logged and goes no further.</summary>
    public void OnServerMsg(MsgId id, ByteString? body)
    {
        if (body == null)
        {
            Dbg.LogError("can't handle null msg");
            return;
        }
        if (!server_msg_handlers_.TryGetValue((int)id, out var handler))
            return;
        Failures.AreDiscreet = Failures.IsSecret(id);
        try
        {
            handler(body);
        }
        catch (Exception e)
        {
            Failures.Report($"Handle message [{(int)id}([{id})] Failed:{Failures.Reason(e)}\n{e.StackTrace}");
        }
        Failures.AreDiscreet = false;
    }
}
