/*
 * Answers the account's requests for its roles and a player's request to change scenes. A client
 * lists the roles, selects one and is sent to the lobby; only then does ChangeScene answer, as it
 * alone needs a role.
 */
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>The base server: accounts and roles, and the way from scene to scene.</summary>
public sealed class BaseService : GameService
{
    public BaseService(GameWorld world)
        : base(world)
    {
        On<Account_ListRoleReq>(MsgId.CbListRole, ListRoles, needsRole: false);
        On<Account_SelectRoleReq>(MsgId.CbSelectRole, SelectRole, needsRole: false);
        On<CB_ClientChangeSceneReq>(MsgId.CbChangeScene, ChangeScene);
    }

    /// <summary>A new visitor gets his role before the answer: the client takes an empty list for a failed registration.</summary>
    void ListRoles(Call call, Account_ListRoleReq request)
    {
        var account = call.Player.Account;
        var last = account.LastRole ?? World.Roles.Create(account);
        call.Reply(new Account_ListRoleRep { Infos = { account.Roles.Select(role => role.Summary()) }, LastLoginRoleGuid = last.Guid });
    }

    void SelectRole(Call call, Account_SelectRoleReq request)
    {
        var player = call.Player;
        // The search covers only the account's own roles, so another account's guid is refused
        // like an unknown one.
        var role = player.Account.Roles.Find(r => r.Guid == request.Guid);
        if (role == null)
        {
            call.Reply(new Account_SelectRoleRep { Ret = (int)GameError.NoSuchRole });
            return;
        }
        // The player's earlier role leaves before the new one enters. The reply goes out ahead of
        // whatever LogIn and ToLobby send.
        World.Roles.LogOut(player);
        call.Reply(new Account_SelectRoleRep { RoleType = role.RoleType, NickName = role.Name });
        World.Roles.LogIn(player, role);
        World.Rooms.ToLobby(player);
    }

    void ChangeScene(Call call, CB_ClientChangeSceneReq request)
    {
        var journey = new Journey(call.Player, request.SceneId, request.CopyId) { Request = request };
        // Plan only decides; the client gets its answer either way, and Go follows only without a
        // refusal.
        var refusal = World.Rooms.Plan(journey);
        call.Reply(new BC_ClientChangeSceneResp { Ret = refusal.Ret() });
        if (refusal == null)
            World.Rooms.Go(journey);
    }
}
