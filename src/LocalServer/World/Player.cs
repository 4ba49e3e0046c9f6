using Front.Gate;
using Google.Protobuf;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>A client that the gate has let in.</summary>
public sealed class Player
{
    readonly Connection _connection;

    internal Player(Connection connection, Account account)
    {
        _connection = connection;
        Account = account;
    }

    public Account Account { get; }

    /// <summary>The role that he has selected.</summary>
    public Role? Role { get; internal set; }

    public Room? Room { get; internal set; }

    /// <summary>The scene that his client is loading, and which copy of it.</summary>
    internal (int SceneId, int CopyId)? Destination { get; set; }

    /// <summary>Sends to the client itself.</summary>
    public void Push(MsgId id, IMessage message) =>
        Send((int)MsgId.CgClientPush, new ClientPush { PshId = (int)id, PshBody = message.ToByteString() });

    /// <summary>Sends to an entity that the client knows: his account, his role, or another one in the room.</summary>
    public void PushTo(long entityId, MsgId id, IMessage message) =>
        Send((int)MsgId.CgClientEntityRpc, new ClientEntityRpcPsh { EntityId = entityId, RpcId = (int)id, RpcBody = message.ToByteString() });

    internal void Send(int id, IMessage message) => _connection.Send(id, message);

    /// <summary>Whether the player may speak for this entity.</summary>
    internal bool Owns(long entityId) => entityId == Account.UserId || entityId == Role?.Guid;

    /// <summary>Tells the player what he owns; due after every change.</summary>
    public void ShowMoney()
    {
        foreach (var (type, amount) in (ReadOnlySpan<(ZqCurrencyType, long)>)[(ZqCurrencyType.GambleGold, Role!.Gold), (ZqCurrencyType.GambleGem, Role.Gems)])
            PushTo(Role.Guid, MsgId.CcCurrencySync, new CC_SyncCurrency { CurrencyType = (int)type, CurrencyValue = amount });
    }

    /// <summary>What the client must be told on entering a room, in this order: himself, the others, and last that the room is ready.</summary>
    internal void ShowRoom()
    {
        Push(MsgId.CcPlayerEnterRoomResult, new PlayerEnterRoomResult
        {
            SceneId = Room!.SceneId,
            SelfPlayerInfo = Snapshot(),
            SelfRoleInfo = new PbCellRoleFullInfo
            {
                Guid = Role!.Guid,
                HeroId = Role.RoleType,
                NickName = Role.Name,
                Level = Role.Level,
                UserId = Account.UserId,
            },
        });
        ShowMoney();
        foreach (var other in Room.Players)
        {
            if (other != this)
                Push(MsgId.CcPshOnPlayerEnterWorld, new PlayerEnter { PlayerInfo = other.Snapshot() });
        }
        Push(MsgId.CcPshOnEnableTriggers, new OnEnableTriggersPsh { Enable = true, Controller = Room.Controller!.Role!.Guid });
    }

    internal void ShowToOthers() => Room!.Push(MsgId.CcPshOnPlayerEnterWorld, new PlayerEnter { PlayerInfo = Snapshot() }, this);

    PbPlayerInfo Snapshot() => new()
    {
        Guid = Role!.Guid,
        RoleType = Role.RoleType,
        NickName = Role.Name,
        Level = Role.Level,
        Positon = Role.Position,
        Rotaion = new Vector3 { Y = Role.Direction },
        AttrInfo = Role.Attributes,
        AttrBaseInfo = Role.Attributes,
    };
}
