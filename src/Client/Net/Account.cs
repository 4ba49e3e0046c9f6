using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The account that the gate names after the login: lists its roles and selects one.</summary>
public sealed class Account : Entity
{
    /// <summary>The selections that the servers have not answered yet.</summary>
    readonly Queue<long> selected = [];

    /// <summary>Who the player is if they refuse them all.</summary>
    long own;

    Account() => RegisterMsg();

    /// <summary>The list of roles or the selection of one was refused, with this code: the login leads no further.</summary>
    public static event Action<int>? Refused;

    public static void RegAccount() => EntityFactory.Instance.RegisterEntity("Account", Create);

    public static Entity Create() => new Account();

    public override void OnInit() => ListAvatar();

    public void ListAvatar()
    {
        Dbg.LogError($"{Gate.Instance.AccountId}::ListAvatar: error=获取账号列表");
        BaseCall<Account_ListRoleReq>(MsgId.CbListRole, m => m.AccountId = Gate.Instance.AccountId);
    }

    /// <summary>Selects a role; its guid is the player's entity id from now on, unless the servers refuse it.</summary>
    public void SelectAvatar(long guid)
    {
        if (selected.Count == 0)
            own = Gate.Instance.PlayerEntityID;
        selected.Enqueue(guid);
        Gate.Instance.SetPlayerEntityId(guid);
        BaseCall<Account_SelectRoleReq>(MsgId.CbSelectRole, m => (m.AccountId, m.Guid) = (Gate.Instance.AccountId, guid));
    }

    void RegisterMsg()
    {
        On<Account_ListRoleRep>(MsgId.CbListRole, HandleListAvatarResult);
        On<Account_CreateRoleRep>(MsgId.CbCreateRole, HandleCreateAvatarResult);
        On<Account_SelectRoleRep>(MsgId.CbSelectRole, HandleSelectAvatarResult);
    }

    void HandleListAvatarResult(Account_ListRoleRep reply)
    {
        if (!Dbg.Succeeded(reply.Ret))
        {
            Gate.Instance.Close();
            Refused?.Invoke(reply.Ret);
        }
        else
            EntityEventDispatcher.Instance.Dispatch(EntityEventType.AccountInfo, this, reply.Infos, reply.LastLoginRoleGuid);
    }

    void HandleCreateAvatarResult(Account_CreateRoleRep reply)
    {
        if (Dbg.Succeeded(reply.Ret))
            EntityEventDispatcher.Instance.Dispatch(EntityEventType.CreateAccount, this, reply.Info);
    }

    void HandleSelectAvatarResult(Account_SelectRoleRep reply)
    {
        selected.TryDequeue(out long guid);
        if (Dbg.Succeeded(reply.Ret))
        {
            own = guid;
            EntityEventDispatcher.Instance.Dispatch(EntityEventType.SelectAccount, reply.RoleType, reply.NickName);
            return;
        }
        // He may have selected another one since, and the servers may have named one.
        if (selected.Count == 0 && Gate.Instance.PlayerEntityID == guid)
            Gate.Instance.SetPlayerEntityId(own);
        Refused?.Invoke(reply.Ret);
    }
}
