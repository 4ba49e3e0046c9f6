namespace Oxnyl.Engine;

/// <summary>The templates of a scene's root objects.</summary>
public sealed class SceneAsset(string name, IReadOnlyList<SceneObject> roots) : Asset(name)
{
    /// <summary>What lies between two scenes, while neither is there.</summary>
    public static SceneAsset Empty { get; } = new("Empty", []);

    public IReadOnlyList<SceneObject> Roots => roots;
}
