/*
 * Turns the tag of a record into an action or a condition, taking an idle object from a queue
 * before making a new one. OnInit must run first, since actions are found through the table that
 * it fills, while conditions are picked by a fixed switch. Idle actions are queued by class and
 * idle conditions by name. The two push methods put them there for a later create call.
 */
using System.Text.Json;

namespace Oxnyl.Client;

/// <summary>Knows the kinds of actions and conditions by the tags of their records, and keeps those that are not in use.</summary>
public static class NylTriggerDataTools
{
    public const string CreateMonster = "CreateMonster", CreatePlayer = "CreatePlayer", TriggerTiming = "TriggerTiming";
    public const string CompleteAction = "CreateCompleteActionTrigger";
    public const string KillMonster = "KillMonster", ReceivedMesg = "ReceivedMesgCondition", ActionComplete = "CompleteCondition";

    static readonly JsonSerializerOptions json = new() { IncludeFields = true, PropertyNameCaseInsensitive = true };
    static readonly Dictionary<string, Type> triggerTypes = [];
    static readonly Dictionary<Type, Queue<NylTriggerBase>> emptyTriggerMap = [];
    /// <summary>
    /// Keyed by name and not by class, because names without a class of their own all use
    /// NylConditionBase and would otherwise be handed each other's objects.
    /// </summary>
    static readonly Dictionary<string, Queue<NylConditionBase>> emptyMap = [];

    public static void OnInit()
    {
        triggerTypes[CreateMonster] = typeof(NylCreateMonster);
        triggerTypes[CreatePlayer] = typeof(NylCreatePlayer);
        triggerTypes[TriggerTiming] = typeof(NylTriggerBase);
        triggerTypes[CompleteAction] = typeof(NylCompleteAction);
    }

    public static Type? GetTriggerType(string name) => triggerTypes.GetValueOrDefault(name);

    /// <summary>None for a kind that the game does not know.</summary>
    public static NylTriggerBase? CreateEmptyTrigger(string name)
    {
        if (GetTriggerType(name) is not { } type)
            return null;
        // There is no queue until the first push of this class; the lookup then gives null, which
        // is not true, and a new action is made below. An idle action still bears the name it was
        // made with, which fits because each class is registered under one tag.
        if (emptyTriggerMap.GetValueOrDefault(type)?.TryDequeue(out var idle) == true)
            return idle;
        var action = (NylTriggerBase)Activator.CreateInstance(type)!;
        action.TriggerName = name;
        return action;
    }

    public static NylConditionBase CreateEmpty(string conditionName) =>
        emptyMap.GetValueOrDefault(conditionName)?.TryDequeue(out var idle) == true ? idle : CreateZqCondition(conditionName);

    public static NylConditionBase CreateZqCondition(string name)
    {
        var condition = name switch
        {
            KillMonster => new NylKillMonster(),
            ReceivedMesg => new NylReceivedMesg(),
            ActionComplete => new NylActionComplete(),
            _ => new NylConditionBase(),
        };
        condition.ConditionName = name;
        return condition;
    }

    public static void PushEmpty(NylConditionBase condition) => Keep(emptyMap, condition.ConditionName, condition);

    public static void PushEmptyTrigger(NylTriggerBase action) => Keep(emptyTriggerMap, action.GetType(), action);

    /// <summary>
    /// The JSON text null gives a fresh T, while malformed text throws a JsonException.
    /// </summary>
    internal static T Parse<T>(string text) where T : new() => JsonSerializer.Deserialize<T>(text, json) ?? new T();

    static void Keep<TKey, T>(Dictionary<TKey, Queue<T>> queues, TKey key, T idle) where TKey : notnull
    {
        if (!queues.TryGetValue(key, out var queue))
            queues[key] = queue = [];
        queue.Enqueue(idle);
    }
}
