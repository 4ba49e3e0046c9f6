namespace Oxnyl.Engine;

/// <summary>An object as the text of a template has it.</summary>
public sealed class TreeNode(string name, int line)
{
    public string Name => name;

    public int Line => line;

    /// <summary>Another template that this object begins as; what stands below changes or adds to it.</summary>
    public string? Base { get; set; }

    /// <summary>What stands behind the name: layer, tag, hidden.</summary>
    public List<TreeSetting> Settings { get; init; } = [];

    public List<TreeComponent> Components { get; init; } = [];

    public List<TreeNode> Children { get; init; } = [];
}

public sealed record TreeComponent(string Kind, int Line, List<TreeSetting> Settings);

/// <summary>A key with its value; a key alone means true.</summary>
public sealed record TreeSetting(string Key, TreeValue Value, int Line);

public enum TreeValueKind
{
    /// <summary>A number, a colour, a name of an enumeration, a path of an asset.</summary>
    Word,
    Quoted,

    /// <summary>"@Panel/Title": an object of the same tree, or a component on it.</summary>
    Reference,

    /// <summary>"(1, 2, 3)"</summary>
    Tuple,

    /// <summary>"[a, b]"</summary>
    List,
}

public sealed record TreeValue(TreeValueKind Kind, string Text, TreeValue[] Items)
{
    public static readonly TreeValue True = new(TreeValueKind.Word, "true", []);
}
