/*
 * Answers requests about a role's home and holds the static helpers that the other home features
 * share. The constructor registers the handlers; each works on the role's Home state, reached
 * through Of when the home must be bought and through owner.Of<Home>() when it need not be. Buy
 * and LevelUp check, take the gold and then call Raise, which grants the level. A refusal is
 * returned as an error value and null means success. Changes reach the owner as pushes from Stock
 * and ShowFigures.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>A home as a whole: buying it, its level and figures, its warehouse, and what its owner says of it.</summary>
public sealed class Homes : HomeFeature
{
    const int AddressLetters = 30;

    public Homes(GameWorld world)
        : base(world)
    {
        // A role without a bought home still gets a full description, with IsAvailable false;
        // NoSuchRole is for an unknown guid.
        Base.On<CB_GetHomeBaseInfoReq>(MsgId.CbGetHomeBaseInfo, (call, request) => call.Reply(Roles.Find(request.Askguid) is { } owner
            ? Describe(owner, owner == call.Role)
            : new CB_GetHomeBaseInfoResp { Ret = GameError.NoSuchRole.Ret(), Ownerguid = request.Askguid }));
        Base.OnUnanswered<CB_BuyNewHomeReq>(MsgId.CbBuyNewHome, (role, _) => Buy(role));
        OnAnswered<CB_HomeLevelUpReq>(MsgId.CbHomeLevelUp, (role, _) => LevelUp(role));
        // The assignment inside the initializer stores the cleaned text and puts that same text in
        // the reply, so the client shows what was kept and not what it sent.
        Base.On<CB_HomeChangeDescriptionReq>(MsgId.CbHomeChangeDescription, (call, request) => call.Reply(Of(call.Role) is { } home
            ? new CB_HomeChangeDescriptionResp { Description = home.Description = PlayerText.Clean(request.Description) }
            : new CB_HomeChangeDescriptionResp { Ret = HomeError.NoOwnHome.Ret() }));
        // As with the description, but Clean is also given the limit of AddressLetters.
        Base.On<CB_HomeChangeLocationAddressReq>(MsgId.CbHomeChangeLocationAddress, (call, request) => call.Reply(Of(call.Role) is { } home
            ? new BC_HomeChangeLocationAddressResp { LocationAddress = home.Address = PlayerText.Clean(request.LocationAddress, AddressLetters) }
            : new BC_HomeChangeLocationAddressResp { Ret = HomeError.NoOwnHome.Ret() }));
        World.Feature<RoleCards>().Describing += (role, info) => info.HaveHome = Of(role) != null;
    }

    /// <summary>None until he has bought one.</summary>
    public static Home? Of(Role? role) => role?.Find<Home>() is { IsBought: true } home ? home : null;

    /// <summary>
    /// The short form of a role in the lists of visitors, followed homes and givers of presents;
    /// Neighbours sends it too when someone is followed.
    /// </summary>
    public static PbSimpleHomeRoleInfo Summary(Role role) => new() { Guid = role.Guid, Rolename = role.Name, Level = role.Level, Heroid = role.RoleType };

    /// <summary>Puts pieces into the warehouse or, below zero, takes them out.</summary>
    public static void Stock(Role owner, Config_Furniture row, int count)
    {
        // The count is added to what is there, and a missing row counts as 0. With 2 in store, 3
        // makes 5; -2 makes 0, and the row is removed so that no empty stack stays behind. Callers
        // must see to it that enough is there before taking out.
        var store = owner.Of<Home>().Store;
        if ((store[row] = store.GetValueOrDefault(row) + count) <= 0)
            store.Remove(row);
        // The message has no sign: the amount goes out as an absolute number and Isadd tells the
        // direction, so -2 becomes Num 2 with Isadd false.
        owner.Push(MsgId.CbHomeWarehouseChange, new CB_HomeWarehouseChangeSync { Furnitureid = row.UID, Num = Math.Abs(count), Isadd = count > 0 });
    }

    /// <summary>
    /// Sends four messages, one for each figure, with the home's level under HomeUid. Call it after
    /// a change, since it reads the values as they stand.
    /// </summary>
    public static void ShowFigures(Role owner)
    {
        var home = owner.Of<Home>();
        (ZqHomeBaseInfoType, int)[] figures =
        [
            (ZqHomeBaseInfoType.HomeUid, home.Level), (ZqHomeBaseInfoType.Prosperity, home.Prosperity),
            (ZqHomeBaseInfoType.Worth, home.Worth), (ZqHomeBaseInfoType.Charm, home.Charm),
        ];
        foreach (var (type, value) in figures)
            owner.Push(MsgId.CbSendHomeBaseInfoChange, new CB_HomeBaseInfoChangeSync { Type = type, Value = value });
    }

    /// <summary>The next level, with the halidoms that come with it.</summary>
    public void Raise(Role owner)
    {
        var home = owner.Of<Home>();
        // The level must go up before the search below, which matches the new level; the other way
        // round he would get the halidoms of the level he is leaving. Nothing is checked or paid
        // here: Buy and LevelUp have done so.
        home.Level++;
        foreach (var row in Tables.Rows<Config_Furniture>().Where(row => row.Kind == FurnitureKind.Halidom && row.HomeLevel == home.Level))
        {
            home.Halidoms.Add(new Halidom(World.NewGuid(), row));
            Halidoms.Show(owner, home.Halidoms[^1]);
        }
    }

    /// <summary>The warehouse is the owner's own affair.</summary>
    static CB_GetHomeBaseInfoResp Describe(Role owner, bool isOwn)
    {
        var home = owner.Of<Home>();
        // A visitor gets an empty furniture list and just the equipped halidoms, while the
        // figures, visitors, presents and labels are the same for both. Without a house the three
        // address numbers are 0; as Town counts communities and streets from 1 but houses from 0,
        // it is the first two that tell no house from the first in a street.
        return new CB_GetHomeBaseInfoResp
        {
            Ownerguid = owner.Guid,
            Ownername = owner.Name,
            OwnerLv = owner.Level,
            OwnerHeroId = owner.RoleType,
            IsAvailable = home.IsBought,
            ShowEnterinfo = !isOwn,
            Homeuid = home.Level,
            Prosperity = home.Prosperity,
            Worth = home.Worth,
            Charm = home.Charm,
            Description = home.Description,
            LocationAddress = home.Address,
            CommunityNumber = home.House?.Community ?? 0,
            StreetNumber = home.House?.Street ?? 0,
            HouseIndex = home.House?.Index ?? 0,
            WareHouse = new PbWarehouseInfo
            {
                Furnitures = { home.Store.Where(_ => isOwn).Select(stack => new PbSimpleFurnitureInfo { Furnitureid = stack.Key.UID, Count = stack.Value }) },
                Halidoms = { home.Halidoms.Where(halidom => isOwn || halidom.IsEquipped).Select(halidom => halidom.Record()) },
            },
            Visitedlist = { home.Visitors.Select(Summary) },
            Attentlist = { home.Followed.Select(Summary) },
            PresentData =
            {
                home.Presents.Select(given => new PbHomePresentInfo
                {
                    RoleData = Summary(given.Key),
                    PresentDict = { given.Value.Select(line => new PbHomePresentDict { ItemId = line.Key, ItemNum = line.Value }) },
                }),
            },
            VisitorLabels =
            {
                home.Labels.Select(label =>
                    new PbHomeVisitorLabelInfo { Content = label.Text, EditTime = label.Time, VisitorGuid = label.Visitor.Guid, Nick = label.Visitor.Name }),
            },
        };
    }

    Enum? Buy(Role role)
    {
        // Ownership is tested first, so that one who has a home is refused without paying.
        if ((Of(role) != null ? HomeError.HasHome : Belongings.Take(role, Gold(Value(HomeConstant.Price)))) is { } refusal)
            return refusal;
        Raise(role);
        // Sets the starting stock directly instead of through Stock, so no warehouse change is
        // pushed for these pieces.
        foreach (var row in Tables.Rows<Config_Furniture>().Where(row => row.FirstCount > 0))
            role.Of<Home>().Store[row] = row.FirstCount;
        World.Feature<MailFeature>().GiveOrSend(role, "For your new home", new Goods(Value(HomeConstant.Fertiliser), 3),
            new Goods(Value(HomeConstant.Crystal), 1));
        return null;
    }

    /// <summary>
    /// The checks run from ownership to level to prosperity, and payment is last because Take has
    /// an effect: a refusal by an earlier check costs nothing.
    /// </summary>
    Enum? LevelUp(Role role)
    {
        if (Of(role) is not { } home)
            return HomeError.NoOwnHome;
        if (home.Level >= Value(HomeConstant.MostLevel))
            return HomeError.Highest;
        // The need grows with the present level, as does the price below: going from 3 to 4 needs
        // 3 times LevelNeeds and costs 3 times LevelPrice.
        if (home.Prosperity < home.Level * Value(HomeConstant.LevelNeeds))
            return HomeError.TooLittleProsperity;
        if (Belongings.Take(role, Gold(home.Level * Value(HomeConstant.LevelPrice))) is { } refusal)
            return refusal;
        Raise(role);
        // Comes after Raise so that the pushed figures carry the new level.
        ShowFigures(role);
        return null;
    }
}
