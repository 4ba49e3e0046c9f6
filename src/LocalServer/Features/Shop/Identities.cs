using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Who a role is: changing its name, finding it by name or number, and moving its wealth, which would need a phone.</summary>
public sealed class Identities : Feature
{
    const int ShortestName = 2;

    public Identities(GameWorld world)
        : base(world)
    {
        Base.On<CB_RoleChangeInfoReq>(MsgId.CbRoleChangeInfo, (call, m) => call.Reply(new CB_RoleChangeInfoResp
        {
            Ret = Rename(call.Role, m).Ret(),
            NickName = call.Role.Name,
            RoleType = call.Role.RoleType,
            HeadImgUrl = call.Role.Photo,
        }));
        Base.On<CB_QueryRoleShowInfoSimpleReq>(MsgId.CbQueryRoleShowInfoSimple, Find);
        Cell.On<CC_AccountWealthMigrateReq>(MsgId.CcAccountWealthMigrate, (call, _) => call.Reply(new CC_AccountWealthMigrateRep { Ret = ShopError.NoPhones.Ret() }));
    }

    /// <summary>A name passes neither for a player's number, nor for one that the server gives to visitors and to its own players.</summary>
    Enum? Rename(Role role, CB_RoleChangeInfoReq request)
    {
        string name = PlayerText.Clean(request.NickName, PlayerText.Name + 1);
        // There is only one kind of role to be.
        if (request.RoleType != 0 && request.RoleType != role.RoleType)
            return GameError.NotAllowed;
        if (name == role.Name)
            return null;
        if (name.EnumerateRunes().Count() is < ShortestName or > PlayerText.Name || !name.Any(char.IsLetter) || name.AsSpan().ContainsAny("<>()"))
            return ShopError.UnfitName;
        if ((Roles.Find(name) ?? role) != role || name.StartsWith("Visitor ", StringComparison.OrdinalIgnoreCase))
            return ShopError.NameTaken;
        role.Name = name;
        return null;
    }

    /// <summary>Gold is sent to whom this finds, so only the whole name counts.</summary>
    void Find(Call call, CB_QueryRoleShowInfoSimpleReq request)
    {
        var reply = new BC_QueryRoleShowInfoSimpleResp { QuerySrc = request.QuerySrc };
        string key = request.Key.Trim();
        if ((long.TryParse(key, out long number) ? Roles.FindUser(number) ?? Roles.Find(number) : Roles.Find(key)) is { } role)
            reply.RoleShowInfo.Add(new PbRoleShowInfoSimple { UserId = role.Account.UserId, RoleGuid = role.Guid, Nick = role.Name, HeadImgUrl = role.Photo });
        else
            reply.Ret = GameError.NoSuchRole.Ret();
        call.Reply(reply);
    }
}
