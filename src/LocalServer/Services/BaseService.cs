using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>The base server: accounts and roles, and the way from scene to scene.</summary>
public sealed class BaseService : GameService
{
    public BaseService(GameWorld world)
        : base(world, MsgId.CbGmcmdReq)
    {
        On<Account_ListRoleReq>(MsgId.CbListRole, ListRoles);
        On<Account_SelectRoleReq>(MsgId.CbSelectRole, SelectRole);
        On<CB_ClientChangeSceneReq>(MsgId.CbChangeScene, ChangeScene);
        OnOrder("/gotoscene", GoToScene);
    }

    void GoToScene(Player player, int[] numbers)
    {
        if (numbers is [> 0, ..])
            World.Travel(player, numbers[0], 0);
    }

    /// <summary>A new visitor gets his role before the answer: the client takes an empty list for a failed registration.</summary>
    void ListRoles(Call call, Account_ListRoleReq request)
    {
        var account = call.Player.Account;
        var last = account.LastRole ?? World.CreateRole(account);
        call.Reply(new Account_ListRoleRep { Infos = { account.Roles.Select(role => role.Summary()) }, LastLoginRoleGuid = last.Guid });
    }

    void SelectRole(Call call, Account_SelectRoleReq request)
    {
        var player = call.Player;
        var role = player.Account.Roles.Find(r => r.Guid == request.Guid);
        if (role == null)
        {
            call.Reply(new Account_SelectRoleRep { Ret = (int)GameError.NoSuchRole });
            return;
        }
        World.Leave(player);
        player.Role = player.Account.LastRole = role;
        call.Reply(new Account_SelectRoleRep { RoleType = role.RoleType, NickName = role.Name });
        player.Push(MsgId.CbBaseRoleFullDataSync, new BC_BaseRoleFullInfo { BaseRoleInfo = new() { Guid = role.Guid, ChangeInfoEnable = true } });
        World.Travel(player, World.Options.LobbyScene, 0);
    }

    void ChangeScene(Call call, CB_ClientChangeSceneReq request)
    {
        bool possible = call.Player.Role != null && request.SceneId > 0;
        call.Reply(new BC_ClientChangeSceneResp { Ret = possible ? 0 : (int)GameError.NoSuchScene });
        if (possible)
            World.Travel(call.Player, request.SceneId, request.CopyId);
    }
}
