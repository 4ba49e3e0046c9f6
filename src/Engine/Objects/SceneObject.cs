namespace Oxnyl.Engine;

/// <summary>
/// A named node of a scene with its components. A template is such a tree outside of every scene: its components never wake, it is never
/// drawn, and <see cref="Copy"/> makes living objects of it.
/// </summary>
public sealed class SceneObject : EngineObject
{
    readonly List<Component> _components = [];
    bool _isActive = true;

    /// <summary>Most objects only mark a place, and need not be searched in every frame for something to draw.</summary>
    bool _mayDraw;

    /// <summary>A new living object in the current scene, or under a parent.</summary>
    public SceneObject(string name, Transform? parent = null, bool rect = false)
        : this(name, rect, World.Current)
    {
        Transform.SetParent(parent.OrNone(), keepWorldPose: false);
        Transform.Create();
    }

    SceneObject(string name, bool rect, World? world)
    {
        Name = name;
        TemplateWorld = world;
        Transform = rect ? new RectTransform() : new Transform();
        Transform.Object = this;
        _components.Add(Transform);
    }

    /// <summary>An object for a template tree.</summary>
    public static SceneObject NewTemplate(string name, bool rect = false) => new(name, rect, null);

    World? TemplateWorld { get; }

    internal World World => TemplateWorld ?? throw new InvalidOperationException($"\"{Name}\" is a template: copy it first");

    public bool IsTemplate => TemplateWorld == null;

    public Transform Transform { get; }

    /// <summary>The transform of an interface object, null for others.</summary>
    public RectTransform? Rect => Transform as RectTransform;

    public IReadOnlyList<Component> Components => _components;

    /// <summary>The same, walked without allocation.</summary>
    internal List<Component> ComponentList => _components;

    public string Tag { get; set; } = "";

    /// <summary>The number of a layer of <see cref="Layers"/>; cameras and physics choose by it.</summary>
    public int Layer { get; set; }

    /// <summary>The scene of a root object; null below a root.</summary>
    public Scene? Scene { get; internal set; }

    public bool IsActive
    {
        get => _isActive;
        set
        {
            if (_isActive == value)
                return;
            _isActive = value;
            Transform.RefreshActive();
        }
    }

    public bool IsActiveInHierarchy => Transform.ActiveInHierarchy;

    public T AddComponent<T>()
        where T : Component, new() => (T)Add(new T());

    public Component AddComponent(Type type) =>
        Add((Component)(Activator.CreateInstance(type) ?? throw new ArgumentException($"{type} cannot be created")));

    /// <summary>The first component of a class or interface, or null.</summary>
    public T? GetComponent<T>()
        where T : class
    {
        foreach (var component in _components)
        {
            if (component is T found)
                return found;
        }
        return null;
    }

    public Component? GetComponent(Type type) => _components.Find(type.IsInstanceOfType);

    public T GetOrAddComponent<T>()
        where T : Component, new() => GetComponent<T>() ?? AddComponent<T>();

    /// <summary>The first component on this object or on one below it, depth first.</summary>
    public T? GetComponentBelow<T>(bool includeInactive = false)
        where T : class
    {
        if (!includeInactive && !_isActive)
            return null;
        if (GetComponent<T>() is { } own)
            return own;
        foreach (var child in Transform.Children)
        {
            if (child.Object.GetComponentBelow<T>(includeInactive) is { } found)
                return found;
        }
        return null;
    }

    /// <summary>All components on this object and below it, depth first, added to a list that the caller may reuse.</summary>
    public List<T> GetComponentsBelow<T>(bool includeInactive = true, List<T>? into = null)
        where T : class
    {
        into ??= [];
        if (!includeInactive && !_isActive)
            return into;
        foreach (var component in _components)
        {
            if (component is T found)
                into.Add(found);
        }
        foreach (var child in Transform.Children)
            child.Object.GetComponentsBelow(includeInactive, into);
        return into;
    }

    /// <summary>The component on this object, or on its nearest ancestor that has one.</summary>
    public T? GetComponentAbove<T>()
        where T : class
    {
        for (var at = Transform; at != null; at = at.Parent)
        {
            if (at.Object.GetComponent<T>() is { } found)
                return found;
        }
        return null;
    }

    /// <summary>A living copy with all below it. References inside the tree point into the copy.</summary>
    public SceneObject Copy(Transform? parent = null) => ObjectCopier.Copy(this, parent);

    /// <summary>Keeps a root object, and all below it, when other scenes are loaded.</summary>
    public void SurviveSceneLoads()
    {
        Transform.SetParent(null, keepWorldPose: true);
        World.Scenes.Lasting.Add(this);
    }

    /// <summary>Adds a component without waking it: a copy is wired up first.</summary>
    internal T Attach<T>(T component)
        where T : Component
    {
        component.Object = this;
        _components.Add(component);
        _mayDraw |= component is DrawComponent;
        return component;
    }

    internal void VisitDrawing(ref DrawContext context, DrawList list)
    {
        if (!_mayDraw)
            return;
        // What changes the picture of others comes first, wherever it stands among the components.
        for (int i = 0; i < _components.Count; i++)
        {
            if (_components[i] is DrawComponent { Enabled: true } and not Visual)
                ((DrawComponent)_components[i]).Visit(ref context, list);
        }
        for (int i = 0; i < _components.Count; i++)
        {
            if (_components[i] is Visual { Enabled: true } visual)
                visual.Visit(ref context, list);
        }
    }

    internal void WakeTree()
    {
        for (int i = 0; i < _components.Count; i++)
            _components[i].Create();
        var children = Transform.Children;
        for (int i = 0; i < children.Count; i++)
            children[i].Object.WakeTree();
    }

    internal void RemoveComponent(Component component)
    {
        component.End();
        _components.Remove(component);
    }

    internal void Tear()
    {
        if (IsDestroyed)
            return;
        EndTree();
        Transform.Detach();
        Scene?.Remove(this);
    }

    void EndTree()
    {
        var children = Transform.Children;
        for (int i = children.Count - 1; i >= 0; i--)
        {
            if (i < children.Count)
                children[i].Object.EndTree();
        }
        for (int i = _components.Count - 1; i >= 0; i--)
            _components[i].End();
        IsDestroyed = true;
    }

    Component Add(Component component)
    {
        if (component is Transform)
            throw new InvalidOperationException("An object has one transform, from its creation on");
        Attach(component);
        if (!IsTemplate)
            component.Create();
        return component;
    }
}
