using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>All items of a role.</summary>
public sealed class Inventory
{
    /// <summary>By their type; made at first use.</summary>
    public Bag[] Bags { get; internal set; } = [];

    public Bag Normal => Bags[(int)RoleBagType.BagNormal];

    public Bag Warehouse => Bags[(int)RoleBagType.BagWarehouse];

    public SortedDictionary<ZqMaterialSubType, Item> Worn { get; } = [];

    public IEnumerable<Item> All => Bags.SelectMany(bag => bag.Items).Concat(Worn.Values);

    /// <summary>The score of all that is worn.</summary>
    public int Score => Worn.Values.Sum(piece => piece.Gear!.Score);

    /// <summary>Where things of this row arrive, and are taken from.</summary>
    public Bag BagFor(Config_Props row) => row.ItemType == ZqMaterialMajorType.Mission ? Bags[(int)RoleBagType.BagTask] : Normal;
}
