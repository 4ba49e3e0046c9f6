/*
 * Runs the chat orders of game masters. The constructor hands Take two tables of orders, one for
 * the Base service and one for Cell, so an order is known only to the service whose table holds
 * it. Take checks the right, finds the order by its first word, turns the other words into Numbers
 * and shows the refusal that comes back; null means that it is done.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>What game masters order by chat: a word, and numbers after it. Each order is about the one who gives it.</summary>
public sealed class Orders : Feature
{
    const int MostPieces = 1000;

    public Orders(GameWorld world)
        : base(world)
    {
        Take(Base, MsgId.CbGmcmdReq, new()
        {
            ["/gotoscene"] = (role, n) => Rooms.Travel(role.Player!, n.First, n.Second(0)),
            ["/homelevel"] = (role, n) => RaiseHome(role, n.First),
            ["/getfurniture"] = (role, n) => GiveFurniture(role, n.First, n.Second(1)),
            ["/sendmail"] = (role, n) => SendMail(role, n.All),
            ["/addguide"] = (role, n) => With<Config_Guide>(n.First, row => World.Feature<GuideFeature>().AddGuide(role, row.UID)),
        });
        Take(Cell, MsgId.CcGmcmdReq, new()
        {
            ["/level"] = (role, n) => RaiseLevel(role, n.First),
            ["/addexp"] = (role, n) => Belongings.Give(role, Belongings.Money(ZqCurrencyType.Exp, n.First)),
            ["/addgold"] = (role, n) => AddMoney(role, ZqCurrencyType.GambleGold, n.First),
            ["/adddc"] = (role, n) => AddMoney(role, ZqCurrencyType.DragonCrystal, n.First),
            ["/addbinddc"] = (role, n) => AddMoney(role, ZqCurrencyType.BindDragonCrystal, n.First),
            ["/additem"] = (role, n) => Belongings.Give(role, new Goods(n.First, n.Second(1))),
            ["/clearbag"] = (role, _) => Bags.Spend(role, [.. Bags.Of(role).Normal.Items.Select(item => (item, item.Count))], []),
            ["/addbuff"] = (role, n) => AtTable(role, n.First, World.Feature<Charms>().Begin),
            ["/delbuff"] = (role, n) => AtTable(role, n.First, Charms.End),
            ["/recvtask"] = (role, n) => With<Config_GrowMission>(n.First, row => TaskFeature.Assign(role, row)),
            ["/gettitle"] = (role, n) => With<Config_Title>(n.First, row => World.Feature<Honours>().Grant(role, row.UID)),
        });
    }

    BagFeature Bags => World.Feature<BagFeature>();

    /// <param name="orders">Each answers why not, or with none when it is done.</param>
    static void Take(GameService service, MsgId id, Dictionary<string, Func<Role, Numbers, Enum?>> orders) => service.On<CBC_PbGMCmd>(id, (call, request) =>
    {
        // The right is checked before the word, so nobody else is told which orders exist. Later
        // words keep their places even when they are no numbers: "/getfurniture 12 x" asks for 0
        // pieces and is refused, while "/getfurniture 12" asks for 1.
        if (!call.Player.Account.IsGameMaster)
            call.Player.ShowError(GameError.NoRight);
        else if (orders.TryGetValue(request.ParamList.FirstOrDefault(""), out var order))
            call.ShowIfRefused(order(call.Role, new([.. request.ParamList.Skip(1).Select(word => int.TryParse(word, out int number) ? number : 0)])));
        else
            call.Player.ShowError(GameError.NotThere);
    });

    /// <summary>Below zero it takes, as far as he has any.</summary>
    static Enum? AddMoney(Role role, ZqCurrencyType currency, int amount)
    {
        // Who holds 300 and orders -500 is left with 0. At the other end Belongings.Most is the
        // ceiling.
        role[currency] = Math.Clamp(role[currency] + amount, 0, Belongings.Most);
        role.Show(currency);
        return null;
    }

    /// <summary>
    /// Looks up the row first and runs the action only when there is one, so the action need not
    /// handle an unknown id.
    /// </summary>
    Enum? With<TRow>(int id, Action<TRow> use) where TRow : NetBaseDataReader
    {
        if (Tables.Row<TRow>(id) is not { } row)
            return GameError.NotThere;
        use(row);
        return null;
    }

    /// <summary>Only a seat keeps account of its buffs.</summary>
    Enum? AtTable(Role role, int buffId, Action<Seat, Config_Buff> change) =>
        role.Of<Angler>().Seat is { } seat ? With<Config_Buff>(buffId, buff => change(seat, buff)) : GameError.NoRight;

    /// <summary>By the experience that he lacks, so that all follows which a level brings. Nobody is lowered.</summary>
    Enum? RaiseLevel(Role role, int level)
    {
        // A level without a row in Config_Exp is refused here, before anything is summed or given.
        if (level <= role.Level || Tables.Row<Config_Exp>(level) == null)
            return GameError.WrongAmount;
        // From level 3 to 6 this adds the needs of rows 3, 4 and 5, not that of row 6. If they are
        // 100, 200 and 300 and he already has 50, he is given 550.
        long needed = Enumerable.Range(role.Level, level - role.Level).Sum(step => (long)Tables.Row<Config_Exp>(step)!.RoleLevelUpNeedExp);
        return Belongings.Give(role, Belongings.Money(ZqCurrencyType.Exp, needed - role[ZqCurrencyType.Exp]));
    }

    Enum? RaiseHome(Role role, int level)
    {
        if (Homes.Of(role) is not { } home)
            return HomeError.NoOwnHome;
        if (level <= home.Level || level > Tables.Value(HomeConstant.MostLevel))
            return GameError.WrongAmount;
        // The loop ends only because Raise lifts the level of this same home; a Raise that could
        // leave it unchanged would hang here. The figures are shown once, after the last step.
        while (home.Level < level)
            World.Feature<Homes>().Raise(role);
        Homes.ShowFigures(role);
        return null;
    }

    Enum? GiveFurniture(Role role, int id, int count)
    {
        if (Homes.Of(role) == null)
            return HomeError.NoOwnHome;
        // A missing row and a Halidom both fail this pattern and get the same answer.
        if (Tables.Row<Config_Furniture>(id) is not { Kind: not FurnitureKind.Halidom } row)
            return HomeError.NoSuchPiece;
        if (count is < 1 or > MostPieces)
            return GameError.WrongAmount;
        Homes.Stock(role, row, count);
        Homes.ShowFigures(role);
        return null;
    }

    /// <param name="numbers">Items and their amounts, in turns.</param>
    Enum? SendMail(Role role, int[] numbers)
    {
        // The numbers 5 2 7 become 2 of item 5 and 1 of item 7, since a last item without an
        // amount counts once. Amounts of 0 or less are dropped. With nothing left, Send still
        // delivers the letter, without goods.
        World.Feature<MailFeature>().Send(role, "From the game master", "As you have ordered.",
            numbers.Chunk(2).Select(pair => new Goods(pair[0], pair is [_, var count] ? count : 1)).Where(goods => goods.Count > 0));
        return null;
    }

    /// <summary>A word that is no number counts as 0.</summary>
    readonly record struct Numbers(int[] All)
    {
        public int First => All.FirstOrDefault();

        /// <summary>
        /// The other value is used only when the second number is missing; a 0 that was given stays
        /// 0.
        /// </summary>
        public int Second(int otherwise) => All is [_, var second, ..] ? second : otherwise;
    }
}
