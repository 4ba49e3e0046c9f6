namespace Oxnyl.Engine;

/// <summary>The templates of a scene's root objects.</summary>
public sealed class SceneAsset(string name, IReadOnlyList<SceneObject> roots) : Asset(name)
{
    public IReadOnlyList<SceneObject> Roots => roots;
}
