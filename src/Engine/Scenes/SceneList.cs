namespace Oxnyl.Engine;

/// <summary>The loaded scenes. New root objects go to the active one.</summary>
public sealed class SceneList
{
    readonly List<Scene> _scenes = [];

    internal SceneList()
    {
        Active = new Scene("");
        _scenes.Add(Active);
    }

    public IReadOnlyList<Scene> All => _scenes;

    public Scene Active { get; private set; }

    /// <summary>Holds the objects that no scene load destroys.</summary>
    public Scene Lasting { get; } = new("Lasting");

    /// <summary>
    /// Puts a copy of a scene's template into the world; its objects are awake on return. Unless it is additive, all other scenes are
    /// destroyed first.
    /// </summary>
    public Scene Load(SceneAsset asset, bool additive = false)
    {
        if (!additive)
        {
            foreach (var old in _scenes)
                old.DestroyAll();
            _scenes.Clear();
        }
        var scene = new Scene(asset.Name);
        _scenes.Add(scene);
        var before = Active;
        Active = scene;
        foreach (var root in asset.Roots)
            root.Copy();
        if (additive)
            Active = before;
        return scene;
    }

    /// <summary>The same in a later frame.</summary>
    public SceneRequest LoadLater(SceneAsset asset, bool additive = false) => new(this, asset, additive);

    public void Unload(Scene scene)
    {
        if (!_scenes.Remove(scene))
            return;
        scene.DestroyAll();
        if (_scenes.Count == 0)
            _scenes.Add(new Scene(""));
        if (Active == scene)
            Active = _scenes[^1];
    }

    public Scene? Find(string name) => _scenes.Find(scene => string.Equals(scene.Name, name, StringComparison.OrdinalIgnoreCase));

    /// <summary>An active object of any scene by its path from a root: "Canvas/Registered". Null when there is none.</summary>
    public SceneObject? FindObject(string path)
    {
        int slash = path.IndexOf('/');
        string rootName = slash < 0 ? path : path[..slash];
        for (int i = -1; i < _scenes.Count; i++)
        {
            foreach (var root in (i < 0 ? Lasting : _scenes[i]).Roots)
            {
                if (root.Name != rootName)
                    continue;
                var found = slash < 0 ? root : root.Transform.Find(path[(slash + 1)..])?.Object;
                if (found is { IsActiveInHierarchy: true })
                    return found;
            }
        }
        return null;
    }

    internal void DestroyAll()
    {
        foreach (var scene in _scenes)
            scene.DestroyAll();
        Lasting.DestroyAll();
    }
}
