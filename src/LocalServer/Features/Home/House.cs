namespace Oxnyl.Server;

/// <summary>An address in the town.</summary>
public sealed class House(int community, int street, int index)
{
    public int Community { get; } = community;

    public int Street { get; } = street;

    /// <summary>Its place in the street, from 0.</summary>
    public int Index { get; } = index;

    public Role? Owner { get; set; }

    public long Deed { get; set; }
}
