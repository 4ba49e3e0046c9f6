using Google.Protobuf;
using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Something that the servers know by an id: the account, a role in a scene, a monster.</summary>
public abstract class Entity
{
    /// <summary>Its own handlers by message number. They stay when the entity is reset for its next use.</summary>
    public readonly MsgDispatcher m_Dispatcher = new();

    public readonly Vector3 position = new(), rotation = new();

    public long ID { get; set; }

    public int ModelId { get; set; }

    public string ClassName { get; set; } = "";

    /// <summary>Where the server has it.</summary>
    public Vector3 Position => position;

    /// <summary>Where the server has it turned to, in degrees; only the heading, y, is used.</summary>
    public Vector3 Rotation => rotation;

    /// <summary>Where this client has moved it.</summary>
    public Avatar.MoveNetData ClientPos { get; set; }

    public Avatar.MoveNetData ClientRot { get; set; }

    /// <summary>This and the next two are the scripts' to use; the game only clears them.</summary>
    public float Velocity { get; set; }

    public object? RenderObj { get; set; }

    public bool IsControlled { get; set; }

    public bool IsOnGround { get; set; } = true;

    public bool InWorld { get; set; }

    public bool Inited { get; set; }

    public bool IsPlayer => ID == Gate.Instance.PlayerEntityID;

    public virtual void Reset()
    {
        ID = 0;
        ModelId = 0;
        ClassName = "";
        position.Set(0, 0, 0);
        rotation.Set(0, 0, 0);
        Velocity = 0;
        RenderObj = null;
        IsOnGround = Inited = InWorld = IsControlled = false;
    }

    public virtual void OnInit() { }

    public virtual void OnDestroy() => EntityEventDispatcher.Instance.Dispatch(EntityEventType.DestroyEntity, this, ID);

    public virtual void OnEnterWorld() { }

    public virtual void OnLeaveWorld() { }

    [ForOthers]
    public virtual void DispEntityData(byte[] data) { }

    public virtual void OnClientEntityRPC(int id, ByteString body) => m_Dispatcher.OnServerMsg((MsgId)id, body);

    [ForOthers]
    public void ClientEntityRPC(int id, ByteString body) => OnClientEntityRPC(id, body);

    public void EnterWorld()
    {
        InWorld = true;
        Guard(OnEnterWorld, "onEnterWorld");
    }

    public void LeaveWorld()
    {
        InWorld = false;
        Guard(OnLeaveWorld, "onLeaveWorld");
    }

    /// <summary>Sends the message to this entity on the base server.</summary>
    public void BaseCall(MsgId id, IMessage message) => Gate.Instance.BaseEntityRPC(ID, id, message);

    public void BaseCall<T>(MsgId id, Action<T> fill) where T : class, BaseMsgReset, new() => BaseCall(id, Gate.BuildMsg(fill));

    /// <summary>Sends the message to this entity on the cell server.</summary>
    public void CellCall(MsgId id, IMessage message) => Gate.Instance.CellEntityRPC(ID, id, message);

    public void CellCall<T>(MsgId id, Action<T> fill) where T : class, BaseMsgReset, new() => CellCall(id, Gate.BuildMsg(fill));

    /// <summary>Registers a handler. The message is the one received instance of its type: copy what is kept.</summary>
    protected void On<T>(MsgId id, Action<T> handler) where T : class, IMessage<T>, new() => m_Dispatcher.On(id, handler);

    /// <summary>Tells the scripts, in this entity's name.</summary>
    protected void Raise(EntityEventType type, params object[] args) => EntityDeal.Instance.Implementation(type, this, args);

    void Guard(Action action, string name)
    {
        try
        {
            action();
        }
        catch (Exception e)
        {
            Failures.Report($"{ClassName}::{name}: error={Failures.Whole(e)}");
        }
    }
}
