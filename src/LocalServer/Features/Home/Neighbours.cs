/*
 * Lets a role follow other homes and give flowers to their owners. Both handlers look up the
 * target by guid and pass it through Refusal before changing anything. Follow edits the caller's
 * own list, while Present writes to the owner's record of presents, which Homes includes in its
 * description.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Following the homes of others, and bringing them flowers.</summary>
public sealed class Neighbours : HomeFeature
{
    /// <summary>
    /// Following is refused at a count of 50, so the fiftieth is still accepted.
    /// </summary>
    const int MostFollowed = 50;

    public Neighbours(GameWorld world)
        : base(world)
    {
        Base.On<CB_HomeAddAttentReq>(MsgId.CbHomeAddAttent, Follow);
        Base.OnUnanswered<CB_HomePresentReq>(MsgId.CbHomePresent, Present);
    }

    /// <summary>
    /// An unknown guid arrives as null, for which Homes.Of gives null too; it ends as NoHome, and
    /// past this check the owner is known to exist.
    /// </summary>
    static Enum? Refusal(Role role, Role? owner) => Homes.Of(owner) == null ? HomeError.NoHome : owner == role ? HomeError.NotOneself : null;

    void Follow(Call call, CB_HomeAddAttentReq request)
    {
        var (owner, followed) = (Roles.Find(request.TargetGuid)!, call.Role.Of<Home>().Followed);
        // The client would list him twice.
        if (request.Attent && followed.Contains(owner))
            return;
        // The limit applies to following alone, so one with a full list can still unfollow.
        if ((Refusal(call.Role, owner) ?? (request.Attent && followed.Count >= MostFollowed ? HomeError.FollowsEnough : null)) is { } refusal)
        {
            call.Reply(new CB_HomeAddAttentResp { Ret = refusal.Ret() });
            return;
        }
        if (request.Attent)
            followed.Add(owner);
        else
            followed.Remove(owner);
        call.Reply(new CB_HomeAddAttentResp { Attent = request.Attent, Adddata = Homes.Summary(owner) });
    }

    /// <summary>The flowers stay at the home: handed on, the same ones could be given to and fro for ever.</summary>
    Enum? Present(Role giver, CB_HomePresentReq request)
    {
        var owner = Roles.Find(request.TargetGuid)!;
        if (Tables.Row<Config_Props>(request.ItemId) is not { ItemSmall: ZqMaterialSubType.Flower } flower)
            return HomeError.NoPresent;
        // The flowers are taken last: ?? skips Take when the target is refused, so the giver keeps
        // them.
        if ((Refusal(giver, owner) ?? Belongings.Take(giver, new Goods(flower.UID, request.ItemNum))) is { } refusal)
            return refusal;
        var presents = owner.Of<Home>().Presents;
        presents.TryAdd(giver, []);
        // Counts are kept by giver and then by flower: 3 and later 2 of the same make 5.
        presents[giver][flower.UID] = presents[giver].GetValueOrDefault(flower.UID) + request.ItemNum;
        Homes.ShowFigures(owner);
        return null;
    }
}
