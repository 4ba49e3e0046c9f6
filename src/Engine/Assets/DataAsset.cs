namespace Oxnyl.Engine;

/// <summary>An asset of the game's own kind, which fills itself when it is loaded.</summary>
public abstract class DataAsset() : Asset("")
{
    public abstract void Read(ReadOnlySpan<byte> bytes);
}
