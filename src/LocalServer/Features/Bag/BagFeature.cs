using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>
/// The bags. Goods by their row come and go through <see cref="Belongings"/>; one very item, with its guid and its qualities, through
/// <see cref="TakeOut"/> and <see cref="Put"/>.
/// </summary>
public sealed class BagFeature : Feature, IItemStore
{
    public BagFeature(GameWorld world)
        : base(world)
    {
        Cell.On<CC_PlayerSortItemReq>(MsgId.CcBagItemSort, Sort);
        Cell.On<CC_BagEnlargeGridReq>(MsgId.CcBagEnlargeGrid, (call, request) => call.ShowIfRefused(Enlarge(call, request)));
        Cell.On<CC_BagItemRecycleReq>(MsgId.CcBagItemRecycle, (call, request) => call.ReplyResult(Sell(call.Role, request.Itemlist)));
        Cell.On<CC_MoveBagItemToWarehouseReq>(MsgId.CcMoveBagItemToWarehouse,
            (call, request) => call.ShowIfRefused(Move(call.Role, request.ItemGuid, toWarehouse: true)));
        Cell.On<CC_MoveBagItemFromWarehouseReq>(MsgId.CcMoveBagItemFromWarehouse,
            (call, request) => call.ShowIfRefused(Move(call.Role, request.ItemGuid, toWarehouse: false)));
        Roles.Created += role => Belongings.Give(role, Gift(Tables.Value(BagConstant.FirstGift)));
        Roles.LoggedIn += role => Array.ForEach(Of(role).Bags, bag => role.Tell(MsgId.CcAllItemInBagSync, bag.TellAll()));
    }

    public Inventory Of(Role role)
    {
        var inventory = role.Of<Inventory>();
        if (inventory.Bags.Length == 0)
            inventory.Bags = [.. Enumerable.Range(0, (int)RoleBagType.BagMax).Select(type => new Bag((RoleBagType)type, Tables.Value(BagConstant.FirstSize)))];
        return inventory;
    }

    /// <summary>How many he has at hand: what is worn or lies in the warehouse does not count.</summary>
    public long CountOf(Role role, int itemId) => Tables.Row<Config_Props>(itemId) is { } row ? Of(role).BagFor(row).CountOf(itemId) : 0;

    /// <summary>A new item that belongs to nobody yet.</summary>
    public Item Make(Config_Props row, int count = 1, bool isBound = false) =>
        new(World.NewGuid(), row, count) { IsBound = isBound, Gear = Gear.IsWorn(row) ? new Gear(row, World.Chance) : null };

    /// <summary>Takes some of an item that belongs to nobody off it, as an item of their own.</summary>
    public Item Split(Item item, int count)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(count);
        ArgumentOutOfRangeException.ThrowIfGreaterThan(count, item.Count);
        item.Count -= count;
        return item.Part(World.NewGuid(), count);
    }

    /// <summary>Takes so many of an item out of the normal bag; they belong to the caller then. Whether they may change hands, he decides.</summary>
    public Enum? TakeOut(Role role, long guid, int count, out Item taken)
    {
        taken = Of(role).Normal.Find(guid)!;
        if (taken == null)
            return GameError.NoSuchItem;
        if (count <= 0 || count > taken.Count)
            return GameError.WrongAmount;
        taken = Split(taken, count);
        TellChanges(role);
        Belongings.Report(role, new Goods(taken.Id, -count));
        return null;
    }

    /// <summary>Whether his bag takes so many of this item; all of them, if no number is given.</summary>
    public bool HasRoom(Role role, Item item, int? count = null) => Of(role).BagFor(item.Row).RoomFor(item) >= (count ?? item.Count);

    /// <summary>Gives him the item, which the caller must let go of, or nothing of it.</summary>
    public Enum? Put(Role role, Item item)
    {
        if (!HasRoom(role, item))
            return GameError.BagFull;
        var (bag, goods) = (Of(role).BagFor(item.Row), item.Goods);
        while (item.Count > item.StackLimit)
            bag.Add(Split(item, item.StackLimit));
        bag.Add(item);
        TellChanges(role);
        Belongings.Report(role, goods);
        return null;
    }

    /// <summary>Uses up so many of these very items and gives the goods, or does neither.</summary>
    public Enum? Spend(Role role, IReadOnlyList<(Item Item, int Count)> spent, IEnumerable<Goods> given)
    {
        foreach (var (item, count) in spent)
            item.Count -= count;
        var refusal = Belongings.Give(role, given);
        foreach (var (item, count) in spent)
        {
            if (refusal != null)
                item.Count += count;
            else
                Belongings.Report(role, new Goods(item.Id, -count));
        }
        TellChanges(role);
        return refusal;
    }

    /// <summary>What a row of the gifts holds.</summary>
    public IEnumerable<Goods> Gift(int id) => Tables.Row<Config_Gift>(id)?.GiftGroup.Unit.Select(unit => new Goods(unit.ItemUid, unit.ItemCount)) ?? [];

    /// <summary>Has his client show what he has just got.</summary>
    public static void ShowGains(Role role, params IEnumerable<Goods> gains) => role.Tell(MsgId.CcNewItemToClientShow, new CC_NewItemToClientShowSync
    {
        ShowType = 1,
        NewIteminfo =
        {
            gains.GroupBy(goods => goods.ItemId, goods => goods.Count)
                .Select(same => new PbNewItemToShowInfo { Itemid = same.Key, Itemnum = (int)Math.Min(same.Sum(), int.MaxValue) }),
        },
    });

    Enum? IItemStore.Check(Role role, IReadOnlyList<Goods> taken, IReadOnlyList<Goods> given)
    {
        var trial = new Inventory { Bags = [.. Of(role).Bags.Select(bag => bag.Copy())] };
        foreach (var goods in taken)
        {
            if (!trial.BagFor(Row(goods)).Remove(goods))
                return CountOf(role, goods.ItemId) >= goods.Count ? BagError.HasStones : BagError.NotEnough;
        }
        return given.All(goods => Add(trial, goods, (row, count) => new Item(0, row, count))) ? null : GameError.BagFull;
    }

    void IItemStore.Apply(Role role, IReadOnlyList<Goods> taken, IReadOnlyList<Goods> given)
    {
        foreach (var goods in taken)
            Of(role).BagFor(Row(goods)).Remove(goods);
        foreach (var goods in given)
            Add(Of(role), goods, (row, count) => Make(row, count));
        TellChanges(role);
    }

    /// <summary>Due after every change to an item in a bag.</summary>
    internal void TellChanges(Role role)
    {
        foreach (var bag in Of(role).Bags)
        {
            if (bag.TellChanges() is { } changes)
                role.Tell(MsgId.CcItemChangeSync, changes);
        }
    }

    Config_Props Row(Goods goods) => Tables.Row<Config_Props>(goods.ItemId)!;

    /// <summary>False, with nothing added, when they do not fit.</summary>
    bool Add(Inventory inventory, Goods goods, Func<Config_Props, int, Item> make)
    {
        var sample = new Item(0, Row(goods), 0);
        var bag = inventory.BagFor(sample.Row);
        if (bag.RoomFor(sample) < goods.Count)
            return false;
        for (long rest = goods.Count; rest > 0; rest -= sample.StackLimit)
            bag.Add(make(sample.Row, (int)Math.Min(rest, sample.StackLimit)));
        return true;
    }

    void Sort(Call call, CC_PlayerSortItemReq request)
    {
        if (Of(call.Role).Bags.ElementAtOrDefault((int)request.Bagtype) is not { } bag)
            return;
        bag.Sort();
        call.Role.Tell(MsgId.CcAllItemInBagSync, bag.TellAll());
    }

    Enum? Enlarge(Call call, CC_BagEnlargeGridReq request)
    {
        int step = Tables.Value(BagConstant.Step), largest = Tables.Value(BagConstant.LargestSize);
        var bag = Of(call.Role).Bags.ElementAtOrDefault((int)request.Bagtype);
        if (bag == null || bag.Type == RoleBagType.BagTask || bag.Size >= largest)
            return BagError.LargestSize;
        int steps = request.ActiveAll ? (largest - bag.Size + step - 1) / step : 1;
        if (Belongings.Take(call.Role, Gems(steps * Tables.Value(BagConstant.StepPrice))) is { } refusal)
            return refusal;
        bag.Grow(Math.Min(steps * step, largest - bag.Size));
        call.Reply(new CC_BagEnlargeGridSync { BagType = bag.Type, MaxSize = bag.Size });
        return null;
    }

    Enum? Sell(Role role, IEnumerable<long> guids)
    {
        List<(Item Item, int Count)> sold = [];
        foreach (long guid in guids.Distinct())
        {
            if (Of(role).Normal.Find(guid) is not { } item)
                return GameError.NoSuchItem;
            if (item.Row is not { CanBeRecycle: true, SalePrice: > 0 })
                return BagError.NotForSale;
            if (item.HasStones)
                return BagError.HasStones;
            sold.Add((item, item.Count));
        }
        return Spend(role, sold, [Gold(sold.Sum(part => (long)part.Count * part.Item.Row.SalePrice))]);
    }

    Enum? Move(Role role, long guid, bool toWarehouse)
    {
        var own = Of(role);
        var (from, to) = toWarehouse ? (own.Normal, own.Warehouse) : (own.Warehouse, own.Normal);
        if (from.Find(guid) is not { } item)
            return GameError.NoSuchItem;
        // The tables look for guns in the bag, and would sell him another.
        if (Gear.IsGun(item.Row))
            return BagError.StaysInBag;
        if (to.RoomFor(item) < item.Count)
            return toWarehouse ? BagError.WarehouseFull : GameError.BagFull;
        from.Remove(item);
        to.Add(item);
        TellChanges(role);
        return null;
    }
}
