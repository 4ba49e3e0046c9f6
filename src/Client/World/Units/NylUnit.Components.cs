/*
 * Lends a unit its components and drives them. When a unit begins, TakeComponentStores borrows a
 * map and two slot arrays; adding a component takes it from the pool, files it under a key, wakes
 * it and gives it tick slots. OnUpdate and OnLateUpdate then run through those slots, and
 * ReturnComponents hands components and stores back when the unit ends. Adding before the stores
 * are taken, or after they are returned, yields null.
 */
namespace Oxnyl.Client;

/// <summary>The components of a unit. At most five of them are ticked in each pass, in the order in which they came; more are kept, but not ticked.</summary>
public partial class NylUnit
{
    static readonly Map<string, Type> componentTypes = new();

    /// <summary>
    /// Taken and given back together with CustomMap, so a map that is not null vouches for both
    /// arrays.
    /// </summary>
    NylCustomBase?[]? UpCustom;
    NylCustomBase?[]? LateUpCustom;

    /// <summary>None between two units.</summary>
    public Map<Type, NylCustomBase>? CustomMap { get; private set; }

    /// <summary>The unit's component of this class; taken from the pool when it has none yet.</summary>
    public T? AddCustomComponent<T>()
        where T : NylCustomBase => AddCustomComponent(typeof(T)) as T;

    /// <summary>The same for a component that stands in for one of another class.</summary>
    public T? AddCustomComponent<T>(Type key)
        where T : NylCustomBase => AddCustomComponent(key, typeof(T)) as T;

    public NylCustomBase? AddCustomComponent(Type type) => AddCustomComponent(type, type);

    public NylCustomBase? AddCustomComponent(string type)
    {
        // The first call fills the table by bare class name; of two classes with the same name,
        // the later one counts.
        if (componentTypes.Count == 0)
        {
            foreach (var known in GameTypes.All.Where(known => known.IsSubclassOf(typeof(NylCustomBase))))
                componentTypes[known.Name] = known;
        }
        return componentTypes.TryGetValue(type, out var found) ? AddCustomComponent(found) : null;
    }

    public NylCustomBase? AddCustomComponent(Type key, Type type)
    {
        if (CustomMap == null)
            return null;
        // The key alone decides: a component already there is returned even if its class is not
        // the one asked for.
        if (CustomMap.TryGetValue(key, out var component))
            return component;
        component = NylCustomComponentPool.CreateEmpty(type);
        // Filed before it wakes, so a lookup of this key from its OnAwake finds it instead of
        // making a second one.
        CustomMap.Add(key, component);
        OnCustomAwake(component);
        return component;
    }

    public void OnCustomAwake(NylCustomBase? component)
    {
        if (component == null)
            return;
        component.OnAwake(this);
        // Read after OnAwake, which may set the flags. Raising one later gives no slot; lowering
        // one only pauses the ticks.
        if (component.IsUpdate)
            Place(component, UpCustom!);
        if (component.IsLateUpdate)
            Place(component, LateUpCustom!);
    }

    public T? GetCustomComponent<T>()
        where T : NylCustomBase => GetCustomComponent(typeof(T)) as T;

    public NylCustomBase? GetCustomComponent(Type type) =>
        CustomMap != null && CustomMap.TryGetValue(type, out var component) ? component : null;

    [ForOthers]
    public void RemoveCustomComponent<T>()
        where T : NylCustomBase => RemoveCustomComponent(typeof(T));

    [ForOthers]
    public void RemoveCustomComponent(Type type)
    {
        if (GetCustomComponent(type) is not { } component)
            return;
        // Out of the map first: during its Destroy the component can no longer be looked up.
        CustomMap!.Remove(type);
        component.Destroy();
        component.IsUpdate = component.IsLateUpdate = false;
        Remove(component, UpCustom!);
        Remove(component, LateUpCustom!);
        NylCustomComponentPool.Push(component);
    }

    public void OnUpdate()
    {
        if (!isRest || !CheckActive)
            return;
        // A component may end the unit, and with it the slots.
        for (int i = 0; i < UpCustom?.Length; i++)
        {
            if (UpCustom[i] is { IsUpdate: true } component)
                component.OnUpdate();
        }
    }

    public void OnLateUpdate()
    {
        if (!isRest || !CheckActive)
            return;
        for (int i = 0; i < LateUpCustom?.Length; i++)
        {
            if (LateUpCustom[i] is { IsLateUpdate: true } component)
                component.OnLateUpdate();
        }
    }

    /// <summary>
    /// Takes the first gap: with A, none, C in the slots, a new D lands second and is ticked before
    /// C.
    /// </summary>
    static void Place(NylCustomBase component, NylCustomBase?[] slots)
    {
        int free = Array.IndexOf(slots, null);
        if (free >= 0)
            slots[free] = component;
    }

    /// <summary>
    /// Leaves a gap rather than moving the others up, so a removal during a tick makes the running
    /// loop skip nobody.
    /// </summary>
    static void Remove(NylCustomBase component, NylCustomBase?[] slots)
    {
        int at = Array.IndexOf(slots, component);
        if (at >= 0)
            slots[at] = null;
    }

    void TakeComponentStores()
    {
        UpCustom = NylCircularData.GetCustomUpQueue();
        LateUpCustom = NylCircularData.GetCustomLateUpQueue();
        CustomMap = NylCircularData.GetCustomCircularQueue();
        CustomMap.Clear();
    }

    void ReturnComponents()
    {
        // A second call ends here, so nothing goes into the pools twice.
        if (CustomMap is not { } components)
            return;
        for (components.Begin(); components.Next();)
        {
            components.Value.Destroy();
            NylCustomComponentPool.Push(components.Value);
        }
        // Emptied before they go back, since the next unit to borrow them must not find these
        // components.
        components.Clear();
        Array.Clear(UpCustom!);
        Array.Clear(LateUpCustom!);
        NylCircularData.Enquene(components);
        NylCircularData.EnqueneCustomUpQueue(UpCustom!);
        NylCircularData.EnqueneCustomLateUpQueue(LateUpCustom!);
        (CustomMap, UpCustom, LateUpCustom) = (null, null, null);
    }
}
