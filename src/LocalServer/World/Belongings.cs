/*
 * Moves goods in and out of a role, where the item's row decides whether it is money on the role
 * or a thing in the item store. Give and Take are an Exchange with one side empty. Exchange sums
 * up each side, lets Refusal look at everything, and only then changes anything, so a refusal
 * leaves the role as it was. Things go first, then money through AddMoney, which may also raise
 * the level, and Changed is raised at the end. Callers hold the world's Sync, as nothing here
 * locks.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>The one way to give and take goods: all or nothing, for roles here or away. Its methods answer why not, or with none when it is done.</summary>
public sealed class Belongings(GameWorld world)
{
    /// <summary>Nobody holds more of a currency, so no sum overflows.</summary>
    public const long Most = 1_000_000_000_000_000;

    /// <summary>The money that clients count beside the bag.</summary>
    static readonly Dictionary<ZqMaterialSubType, ZqCurrencyType> _currencies = new()
    {
        [ZqMaterialSubType.DragonCrystal] = ZqCurrencyType.DragonCrystal,
        [ZqMaterialSubType.BindDragonCrystal] = ZqCurrencyType.BindDragonCrystal,
        [ZqMaterialSubType.Gold] = ZqCurrencyType.Gold,
        [ZqMaterialSubType.Exp] = ZqCurrencyType.Exp,
        [ZqMaterialSubType.ArenaCash] = ZqCurrencyType.ArenaCash,
        [ZqMaterialSubType.GoldenCash] = ZqCurrencyType.GoldCash,
        [ZqMaterialSubType.GambleGold] = ZqCurrencyType.GambleGold,
        [ZqMaterialSubType.GambleGem] = ZqCurrencyType.GambleGem,
        [ZqMaterialSubType.GambleEnvelope] = ZqCurrencyType.GambleEnvelope,
        [ZqMaterialSubType.VipExp] = ZqCurrencyType.VipExp,
    };

    /// <summary>
    /// Filled by Money on first use. A currency without a row is remembered as 0, so the table is
    /// searched only once for it.
    /// </summary>
    readonly Dictionary<ZqCurrencyType, int> _moneyIds = [];

    /// <summary>A role has more or, below zero, less of something.</summary>
    public event Action<Role, Goods>? Changed;

    /// <summary>
    /// Looked up late because the world makes its Belongings before its features; until a store is
    /// found, each use looks again.
    /// </summary>
    IItemStore? Items => field ??= world.Features.OfType<IItemStore>().FirstOrDefault();

    /// <summary>An amount of a currency, as goods.</summary>
    public Goods Money(ZqCurrencyType currency, long count) => new(_moneyIds.TryGetValue(currency, out int id) ? id : _moneyIds[currency] = FindId(currency), count);

    /// <summary>None for a thing.</summary>
    public ZqCurrencyType CurrencyOf(int itemId) => world.Tables.Row<Config_Props>(itemId) is { } row ? _currencies.GetValueOrDefault(row.ItemSmall) : 0;

    public Enum? Give(Role role, params IEnumerable<Goods> goods) => Exchange(role, [], goods);

    public Enum? Take(Role role, params IEnumerable<Goods> goods) => Exchange(role, goods, []);

    public Enum? Exchange(Role role, IEnumerable<Goods> taken, IEnumerable<Goods> given)
    {
        if (Sum(taken) is not { } take || Sum(given) is not { } give)
            return GameError.WrongAmount;
        if (Refusal(role, take, give) is { } refusal)
            return refusal;
        // Refusal has already turned away things when there is no store, so Items is not null
        // here.
        if (take.Concat(give).Any(IsThing))
            Items!.Apply(role, take.FindAll(IsThing), give.FindAll(IsThing));
        // Paying 50 gold for 2 of a thing gives the changes -50 and +2. The two sides are not
        // offset against each other.
        List<Goods> changes = [.. take.Select(goods => goods with { Count = -goods.Count }), .. give];
        foreach (var change in changes.Where(change => !IsThing(change)))
            AddMoney(role, CurrencyOf(change.ItemId), change.Count);
        // A separate loop, so that handlers see the role with the whole exchange done and not half
        // of it.
        foreach (var change in changes)
            Changed?.Invoke(role, change);
        return null;
    }

    /// <summary>What <see cref="Exchange"/> would answer. A trade between two roles asks for both before it changes either.</summary>
    public Enum? Check(Role role, IEnumerable<Goods> taken, IEnumerable<Goods> given) =>
        Sum(taken) is { } take && Sum(given) is { } give ? Refusal(role, take, give) : GameError.WrongAmount;

    /// <summary>For the bags, when one very item has come or gone.</summary>
    internal void Report(Role role, Goods change) => Changed?.Invoke(role, change);

    /// <summary>Each item once; none when an amount cannot be.</summary>
    static List<Goods>? Sum(IEnumerable<Goods> all)
    {
        var sums = new OrderedDictionary<int, long>();
        foreach (var (id, count) in all)
        {
            // Two entries of 30 for one item become 60. Count is checked before it is added, so a
            // sum stays within twice Most, far below the limit of a long. Zero and negative counts
            // are refused, so giving cannot be used to take.
            if (count is <= 0 or > Most || (sums[id] = sums.GetValueOrDefault(id) + count) > Most)
                return null;
        }
        return [.. sums.Select(sum => new Goods(sum.Key, sum.Value))];
    }

    int FindId(ZqCurrencyType currency) => world.Tables.Rows<Config_Props>().FirstOrDefault(row => CurrencyOf(row.UID) == currency)?.UID ?? 0;

    bool IsThing(Goods goods) => CurrencyOf(goods.ItemId) == ZqCurrencyType.None;

    Enum? Refusal(Role role, List<Goods> take, List<Goods> give)
    {
        // Must come first: CurrencyOf answers none for an id without a row, which would pass for a
        // thing below.
        if (take.Concat(give).Any(goods => world.Tables.Row<Config_Props>(goods.ItemId) == null))
            return GameError.NoSuchItem;
        foreach (var price in take.Where(goods => !IsThing(goods)))
        {
            var currency = CurrencyOf(price.ItemId);
            if (role[currency] < price.Count)
                return currency switch
                {
                    ZqCurrencyType.GambleGold => GameError.NotEnoughGold,
                    ZqCurrencyType.GambleGem => GameError.NotEnoughGems,
                    _ => GameError.NotEnoughMoney,
                };
        }
        // Measured against the balance before the price is taken, so a role that holds Most is
        // refused more of that currency even if it pays some in the same exchange.
        if (give.Exists(goods => !IsThing(goods) && role[CurrencyOf(goods.ItemId)] + goods.Count > Most))
            return GameError.WrongAmount;
        if (!take.Concat(give).Any(IsThing))
            return null;
        return Items == null ? GameError.BagFull : Items.Check(role, take.FindAll(IsThing), give.FindAll(IsThing));
    }

    void AddMoney(Role role, ZqCurrencyType currency, long count)
    {
        role[currency] += count;
        int level = role.Level;
        // Experience is used up level by level. With 350 held, and 100 needed at level 1 and 200
        // at level 2, the role reaches level 3 and keeps 50. The last level in the table has no
        // next row, so experience piles up there.
        while (currency == ZqCurrencyType.Exp && NeededExp(role.Level) is { } needed && role[currency] >= needed && NeededExp(role.Level + 1) != null)
        {
            role[currency] -= needed;
            role.Level++;
        }
        role.Show(currency);
        // Several levels gained at once are announced as one change, with the final level.
        if (role.Level == level)
            return;
        role.TellRoom(MsgId.CcRoleInfoChangeSync, new CC_RoleInfoChange { Type = ZqRoleInfoChangeType.RoleLevel, Value = role.Level });
        role.Tell(MsgId.CcAssetChangeToClientShow, new CC_AssetChangeToClientShowSync { Type = ZqAssetType.RoleLevelUp, Value = role.Level });
        world.Report(role, new Deed(DeedKind.LevelUp, role.Level));
    }

    /// <summary>
    /// None where the table has no such level, which is how AddMoney knows the end.
    /// </summary>
    int? NeededExp(int level) => world.Tables.Row<Config_Exp>(level)?.RoleLevelUpNeedExp;
}
