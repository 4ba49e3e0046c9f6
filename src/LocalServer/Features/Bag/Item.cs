using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>A stack of things, or one piece of equipment.</summary>
public sealed class Item(long guid, Config_Props row, int count)
{
    public long Guid { get; } = guid;

    public Config_Props Row { get; } = row;

    public int Id => Row.UID;

    /// <summary>At 0 its place in the bag is free.</summary>
    public int Count { get; internal set; } = count;

    /// <summary>It cannot pass to another player.</summary>
    public bool IsBound { get; init; }

    /// <summary>What makes a piece of equipment unlike others of its row.</summary>
    public Gear? Gear { get; init; }

    public Goods Goods => new(Id, Count);

    /// <summary>Stones must come out before their piece is sold or used up.</summary>
    public bool HasStones => Gear?.Stones.Count > 0;

    internal int StackLimit => StackLimitOf(Row);

    /// <summary>The event that its use was prepared with.</summary>
    internal int PreparedEvent { get; set; }

    public PbItemInfo Record(int place = 0) => new()
    {
        Bagpos = place,
        Itemguid = Guid,
        Itemid = Id,
        Count = Count,
        Isbind = IsBound,
        Equipscore = Gear?.Score ?? 0,
        Attribute = { Gear?.AttributeRecords() ?? [] },
        Diamonddata = { Gear?.StoneRecords() ?? [] },
    };

    internal static int StackLimitOf(Config_Props row) => Gear.IsWorn(row) ? 1 : Math.Max(1, row.StackLimit);

    /// <summary>So many of the same, under another guid.</summary>
    internal Item Part(long guid, int count) => new(guid, Row, count) { IsBound = IsBound, Gear = Gear };

    internal bool StacksWith(Item other) => Id == other.Id && IsBound == other.IsBound && Gear == null;
}
