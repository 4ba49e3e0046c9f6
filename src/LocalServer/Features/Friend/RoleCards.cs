using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>What everybody may know of a role.</summary>
public sealed class RoleCards : Feature
{
    public RoleCards(GameWorld world)
        : base(world) => Base.On<CB_QueryRoleShowInfoReq>(MsgId.CbQueryRoleShowInfo, Query);

    /// <summary>Features add what they know: team, guild, home, title.</summary>
    public event Action<Role, PbRoleShowInfo>? Describing;

    void Query(Call call, CB_QueryRoleShowInfoReq request)
    {
        var reply = new BC_QueryRoleShowInfoResp { QuerySrc = request.QuerySrc };
        if (Find(request.Key.Trim()) is { } role)
            reply.RoleShowInfo = Describe(role, call.Role);
        else
            reply.Ret = SocialError.NoSuchPlayer.Ret();
        call.Reply(reply);
    }

    /// <summary>By guid, by the number in the profile, by name, or by the beginning of a name.</summary>
    Role? Find(string key) => (long.TryParse(key, out long number) ? Roles.Find(number) ?? Roles.FindUser(number) : null) ?? Roles.Find(key)
        ?? Roles.All.FirstOrDefault(role => key != "" && role.Name.StartsWith(key, StringComparison.OrdinalIgnoreCase));

    PbRoleShowInfo Describe(Role role, Role asker)
    {
        var info = new PbRoleShowInfo
        {
            Guid = role.Guid,
            Nick = role.Name,
            HeroId = role.RoleType,
            Level = role.Level,
            VipLv = role.VipLevel,
            IsOnline = role.IsOnline,
            CurSceneId = role.Room?.SceneId ?? 0,
            DressOnroleData = { FashionFeature.WornBy(role) },
            IsFriend = Contacts.AreFriends(asker, role),
        };
        Describing?.Invoke(role, info);
        return info;
    }
}
