namespace ZqNetWork;

/// <summary>The bus that scripts listen to: loosely typed arguments, one primary callback and any number of further ones for each event.</summary>
public sealed class EntityDeal
{
    static readonly object[] _none = [];

    readonly Dictionary<EntityEventType, EntityCallBack> EntityMap = new(300);
    readonly Dictionary<EntityEventType, EntityCallBack?> MoreEntityMap = new(300);

    EntityDeal() { }

    public delegate void EntityCallBack(Entity? entity, object[] args);

    public static EntityDeal Instance { get; } = new();

    /// <summary>Sets the event's primary callback in place of an earlier one.</summary>
    public void AddCall(EntityEventType type, EntityCallBack? call)
    {
        if (call != null)
            EntityMap[type] = call;
    }

    public void RemoveCall(EntityEventType type) => EntityMap.Remove(type);

    /// <summary>Adds a further callback; one that is there already stays once.</summary>
    public void AddMoreCall(EntityEventType type, EntityCallBack? call)
    {
        if (call != null)
            MoreEntityMap[type] = Without(type, call) + call;
    }

    public void RemoveMoreCall(EntityEventType type, EntityCallBack? call) => MoreEntityMap[type] = Without(type, call);

    public bool IsHeard(EntityEventType type) => EntityMap.ContainsKey(type) || MoreEntityMap.GetValueOrDefault(type) != null;

    /// <summary>Calls the event's callbacks as they are registered at this moment. One that throws is logged and ends the event.</summary>
    public void Implementation(EntityEventType type, Entity? entity, params object[]? args)
    {
        try
        {
            EntityMap.GetValueOrDefault(type)?.Invoke(entity, args ?? _none);
            MoreEntityMap.GetValueOrDefault(type)?.Invoke(entity, args ?? _none);
        }
        catch (Exception e)
        {
            Failures.Report($"EntityDeal \t{Failures.Whole(e)}");
        }
    }

    EntityCallBack? Without(EntityEventType type, EntityCallBack? call) => MoreEntityMap.GetValueOrDefault(type) - call;
}
