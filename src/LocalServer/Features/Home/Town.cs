/*
 * Keeps the fixed list of houses in memory and lets owners of a home buy one or give it up. Buy
 * and GiveUp do the checks and the payment, then both go through HandOver. It keeps House.Owner
 * and Home.House pointing at each other and tells those who are playing. Map and Describe just
 * read the list.
 */
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>The communities, in which a home may have one house. Given up, it turns into a title deed, which pays for another.</summary>
public sealed class Town : HomeFeature
{
    /// <summary>
    /// Makes 2 * 3 * 6 = 36 houses.
    /// </summary>
    const int Communities = 2, Streets = 3, HousesAStreet = 6;

    public Town(GameWorld world)
        : base(world)
    {
        // Communities and streets count from 1, places in a street from 0; Find expects the same
        // numbering from requests.
        Houses = [.. from community in Enumerable.Range(1, Communities)
                     from street in Enumerable.Range(1, Streets)
                     from index in Enumerable.Range(0, HousesAStreet)
                     select new House(community, street, index)];
        Base.On<CB_GetHomeCommunityInfoReq>(MsgId.CbGetHomeCommunityInfo, (call, _) => call.Reply(Map()));
        Base.On<CB_GetCommunityHouseInfoReq>(MsgId.CbGetCommunityHouseInfo, Describe);
        OnAnswered<CB_BuyCommunityHouseReq>(MsgId.CbBuyCommunityHouse, Buy);
        OnAnswered<CB_HomeChangeToTitleDeedReq>(MsgId.CbHomeChangeToTitleDeed, (role, _) => GiveUp(role));
    }

    public IReadOnlyList<House> Houses { get; }

    Goods TitleDeed => new(Value(HomeConstant.TitleDeed), 1);

    /// <summary>
    /// Passing null as owner vacates the house. A new owner must have no other house, as Buy makes
    /// sure, because this does not clear the Owner of one that he held before.
    /// </summary>
    public void HandOver(House house, Role? owner)
    {
        // The old link is cut while house.Owner still names the previous owner. Then the new one
        // is set, with a fresh deed guid, or 0 for an empty house.
        house.Owner?.Of<Home>().House = null;
        owner?.Of<Home>().House = house;
        (house.Owner, house.Deed) = (owner, owner == null ? 0 : World.NewGuid());
        // Built after the change, so it carries the new deed, and shared by all who receive it.
        var push = new CB_CommunityHouseChangeSync
        {
            Communitynumber = house.Community,
            Streetnumber = house.Street,
            Houseindex = house.Index,
            Ownerguid = owner?.Guid ?? 0,
            Titledeedguid = house.Deed,
        };
        foreach (var role in Roles.Playing)
            role.Push(MsgId.CbSendCommunityHouseChange, push);
    }

    /// <summary>
    /// The number shown joins street and place: street 2, index 4 gives 2 * 100 + 4 + 1 = 205.
    /// </summary>
    static PbHomeStreetInfo Record(IGrouping<int, House> street) => new()
    {
        Streetnumber = street.Key,
        Streetdata =
        {
            street.Select(house => new PbHomeHouseInfo
            {
                Housenumber = house.Street * 100 + house.Index + 1,
                Ownerguid = house.Owner?.Guid ?? 0,
                Belongarea = house.Community,
                Titledeedguid = house.Deed,
            }),
        },
    };

    House? Find(int community, int street, int index) =>
        Houses.FirstOrDefault(house => (house.Community, house.Street, house.Index) == (community, street, index));

    CB_GetHomeCommunityInfoResp Map() => new()
    {
        Data =
        {
            Houses.GroupBy(house => house.Community).Select(community =>
                new PbHomeCommunityInfo { Communitynumber = community.Key, Communitydata = { community.GroupBy(house => house.Street).Select(Record) } }),
        },
    };

    void Describe(Call call, CB_GetCommunityHouseInfoReq request)
    {
        // An address that does not exist and a house without an owner both end as null, and so as
        // NoHome.
        var owner = Find(request.CommunityNumber, request.StreetNumber, request.HouseIndex)?.Owner;
        call.Reply(Homes.Of(owner) is not { } home ? new CB_GetCommunityHouseInfoResp { Ret = HomeError.NoHome.Ret() } : new CB_GetCommunityHouseInfoResp
        {
            HomeUid = home.Level,
            OwnerName = owner!.Name,
            FurnitureCount = home.Pieces.Count,
            Charm = home.Charm,
            Prosperity = home.Prosperity,
        });
    }

    Enum? Buy(Role role, CB_BuyCommunityHouseReq request)
    {
        if (Homes.Of(role) is not { } home)
            return HomeError.NoOwnHome;
        if (home.House != null)
            return HomeError.HasHouse;
        // The pattern fails for a house that is owned and for an address that is not in the list,
        // so both are reported as taken.
        if (Find(request.Communitynumber, request.Streetnumber, request.Houseindex) is not { Owner: null } house)
            return HomeError.HouseTaken;
        // A title deed is tried first. If Take accepts it, the result is null and the gold is left
        // alone; if not, the price is due in gold, and it is the refusal of the gold that the
        // player gets.
        if (Belongings.Take(role, TitleDeed) != null && Belongings.Take(role, Gold(Value(HomeConstant.HousePrice))) is { } refusal)
            return refusal;
        HandOver(house, role);
        return null;
    }

    Enum? GiveUp(Role role)
    {
        if (Homes.Of(role)?.House is not { } house)
            return HomeError.NoHouse;
        // The deed is given first: if it is refused, he keeps the house instead of losing it for
        // nothing.
        if (Belongings.Give(role, TitleDeed) is { } refusal)
            return refusal;
        HandOver(house, null);
        return null;
    }
}
