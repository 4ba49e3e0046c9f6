/*
 * Keeps a scene's root objects and each root's link back to its scene in step, whether a root
 * moves here from another scene, leaves or is destroyed.
 */
namespace Oxnyl.Engine;

/// <summary>A set of root objects that are loaded and destroyed together.</summary>
public sealed class Scene(string name)
{
    readonly List<SceneObject> _roots = [];

    public string Name => name;

    public IReadOnlyList<SceneObject> Roots => _roots;

    internal List<SceneObject> RootList => _roots;

    public bool IsLoaded { get; internal set; } = true;

    internal void Add(SceneObject root)
    {
        root.Scene?.Remove(root);
        root.Scene = this;
        _roots.Add(root);
    }

    internal void Remove(SceneObject root)
    {
        _roots.Remove(root);
        root.Scene = null;
    }

    internal void DestroyAll()
    {
        IsLoaded = false;
        // The loop ends only because destroying a root also takes it off this list.
        while (_roots.Count > 0)
            _roots[^1].DestroyNow();
    }
}
