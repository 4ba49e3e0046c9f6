using Google.Protobuf;
using ox.vez;

namespace ZqNetWork;

/// <summary>The client of one server: at most one connection, and the handlers of what comes in on it.</summary>
public abstract class ServiceAgent
{
    protected ClientNetAdapter? mClient;

    protected ServiceAgent() => mProtocol.ErrorHandler = OnMsgHandleError;

    /// <summary>The connection failed, or a packet on it could not be handled.</summary>
    public event Action<Exception>? ErrorSocket;

    /// <summary>The connection has ended before its time: by itself, or after a packet that could not be handled.</summary>
    public event Action? CloseSocket;

    /// <summary>How long the server has left everything unanswered; none without a connection.</summary>
    public TimeSpan Silence => mClient?.Silence ?? default;

    protected Protocol mProtocol { get; } = new();

    /// <summary>Ends the connection; <see cref="CloseSocket"/> is not raised.</summary>
    public virtual void Close()
    {
        mClient?.Close();
        mClient = null;
    }

    /// <summary>Delivers what came in since the last frame.</summary>
    public void UpMessager() => mClient?.Update();

    protected void Open(string host, int port, Action onClosed)
    {
        mClient?.Close();
        mClient = new ClientNetAdapter { ProtocolHandler = mProtocol };
        mClient.OnConnected += OnConnected;
        mClient.OnError += OnSocketError;
        mClient.OnClosed += onClosed;
        mClient.Connect(host, port);
    }

    /// <summary>Sends the message under a transport id. Without a connection it is dropped.</summary>
    protected void SendMsg(int id, IMessage message, PacketHandler? onReply = null)
    {
        if (mClient != null)
            SendMsg(id, CircularSendData.Alloc(), message, onReply);
    }

    /// <summary>The same with a record that already holds the body which the message embeds.</summary>
    protected void SendMsg(int id, CircularSendData data, IMessage message, PacketHandler? onReply = null)
    {
        data.MsgType = (ushort)id;
        data.BufStream.WriteTo(message);
        mClient!.SendMessage(data, 0, onReply);
    }

    protected abstract void OnConnected();

    protected void OnLost()
    {
        mClient?.Close();
        mClient = null;
        CloseSocket?.Invoke();
    }

    void OnSocketError(Exception e)
    {
        ErrorSocket?.Invoke(e);
        Dbg.LogError($"network error {e.Message} {e.StackTrace}");
    }

    /// <summary>What was asked for will not come any more, so this counts as a lost connection too.</summary>
    void OnMsgHandleError(Exception e)
    {
        Close();
        ErrorSocket?.Invoke(e);
        CloseSocket?.Invoke();
        // These packets are the login's and the authentication's, whose content the exception's text might quote.
        Failures.Report($"Client msg handle error {e.GetType()} {e.StackTrace}");
    }
}
