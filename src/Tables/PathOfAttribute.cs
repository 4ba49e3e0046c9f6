namespace Oxnyl.Client;

/// <summary>The column names an asset, which the build looks for. An empty cell names none.</summary>
/// <param name="folder">What the game puts before the cell's text.</param>
[AttributeUsage(AttributeTargets.Field)]
public sealed class PathOfAttribute(PathKind kind, string folder = "") : Attribute
{
    public PathKind Kind => kind;

    public string Folder => folder;
}

public enum PathKind
{
    Template, Picture, Sound, Scene, Script,

    /// <summary>Of whichever kind.</summary>
    Asset,
}
