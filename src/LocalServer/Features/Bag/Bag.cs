using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>One bag of a role: so many places, each empty or with one item.</summary>
public sealed class Bag(RoleBagType type, int size)
{
    readonly List<Item?> _places = [.. new Item?[size]];

    /// <summary>What the client has been told of each place, so that no change can be forgotten.</summary>
    readonly List<PbItemInfo> _told = [];

    public RoleBagType Type { get; } = type;

    public int Size => _places.Count;

    public IEnumerable<Item> Items => _places.OfType<Item>().Where(item => item.Count > 0);

    public Item? Find(long guid) => Items.FirstOrDefault(item => item.Guid == guid);

    public long CountOf(int itemId) => Items.Where(item => item.Id == itemId).Sum(item => (long)item.Count);

    /// <summary>The same items, to try a change on.</summary>
    internal Bag Copy()
    {
        var copy = new Bag(Type, 0);
        copy._places.AddRange(_places.Select(item => item?.Part(item.Guid, item.Count)));
        return copy;
    }

    /// <summary>The client appends what comes into the first of the new places, so it need not hear of empty ones.</summary>
    internal void Grow(int places)
    {
        _places.AddRange(new Item?[places]);
        _told.AddRange(Enumerable.Range(_told.Count, places).Select(Record));
    }

    /// <summary>How many more of this kind fit.</summary>
    internal long RoomFor(Item item) =>
        (Size - Items.Count()) * (long)item.StackLimit + Items.Where(item.StacksWith).Sum(stack => (long)stack.StackLimit - stack.Count);

    /// <summary>Fills the stacks of its kind; what is left takes the first free place. There must be room, and it must be one stack at most.</summary>
    internal void Add(Item item)
    {
        foreach (var stack in Items.Where(item.StacksWith))
        {
            int moved = Math.Min(item.Count, stack.StackLimit - stack.Count);
            stack.Count += moved;
            item.Count -= moved;
        }
        if (item.Count > 0)
            _places[_places.FindIndex(place => place is not { Count: > 0 })] = item;
    }

    internal void Remove(Item item) => _places[_places.IndexOf(item)] = null;

    /// <summary>Takes those first that are worth least to their owner, and no piece with stones in it. False when there were too few.</summary>
    internal bool Remove(Goods goods)
    {
        long rest = goods.Count;
        foreach (var item in Items.Where(item => item.Id == goods.ItemId && !item.HasStones).OrderBy(item => (!item.IsBound, item.Gear?.Score, item.Count)))
        {
            int taken = (int)Math.Min(rest, item.Count);
            item.Count -= taken;
            rest -= taken;
        }
        return rest == 0;
    }

    /// <summary>By kind, the best first, with stacks filled up.</summary>
    internal void Sort()
    {
        var items = Items.OrderBy(item => (item.Row.ItemType, item.Row.ItemSmall, -item.Row.ItemLevel, item.Id, -item.Gear?.Score, -item.Count)).ToList();
        for (int i = 0; i < Size; i++)
            _places[i] = null;
        items.ForEach(Add);
    }

    /// <summary>Clients take the position of a record for its place, so empty places have one too.</summary>
    internal CC_AllItemToClientSync TellAll()
    {
        _told.Clear();
        _told.AddRange(Enumerable.Range(0, Size).Select(Record));
        return new() { AllIteminfo = new PbBagItemInfo { Type = Type, Bagitem = { _told } }, MaxSize = Size };
    }

    /// <summary>None when nothing has changed.</summary>
    internal CC_ItemChangeToClientSync? TellChanges()
    {
        var changes = new PbBagItemInfo { Type = Type };
        for (int i = 0; i < _told.Count; i++)
        {
            if (Record(i) is var now && !now.Equals(_told[i]))
                changes.Bagitem.Add(_told[i] = now);
        }
        return changes.Bagitem.Count > 0 ? new() { ItemChanges = changes } : null;
    }

    PbItemInfo Record(int place) => _places[place] is { Count: > 0 } item ? item.Record(place) : new PbItemInfo { Bagpos = place };
}
