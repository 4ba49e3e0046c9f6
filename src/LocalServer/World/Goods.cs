namespace Oxnyl.Server;

/// <summary>So many of a row of the item table: money as well as things.</summary>
public readonly record struct Goods(int ItemId, long Count);
