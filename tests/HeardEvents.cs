using System.Collections;
using ZqNetWork;

namespace Oxnyl.Tests;

/// <summary>Notes events as a script would get them, and the error codes.</summary>
sealed class HeardEvents : IDisposable
{
    readonly List<string> _heard = [];
    readonly Dictionary<EntityEventType, EntityDeal.EntityCallBack> _calls = [];

    /// <param name="types">None for all.</param>
    public HeardEvents(params EntityEventType[] types)
    {
        Dbg.ErrorCodeOut += OnError;
        foreach (var type in types.Length > 0 ? types : Enum.GetValues<EntityEventType>().Distinct())
            EntityDeal.Instance.AddMoreCall(type, _calls[type] = (entity, args) => OnEvent(type, entity, args));
    }

    /// <summary>Each event with its arguments in full.</summary>
    public List<string> Events { get; } = [];

    /// <summary>The arguments of the last one.</summary>
    public object[] Last { get; private set; } = [];

    /// <summary>What was heard since the last time, in a few words. A star marks an event without an entity.</summary>
    public string Take()
    {
        string all = string.Join(", ", _heard);
        _heard.Clear();
        return all;
    }

    public void Dispose()
    {
        Dbg.ErrorCodeOut -= OnError;
        foreach (var (type, call) in _calls)
            EntityDeal.Instance.RemoveMoreCall(type, call);
    }

    static string Describe(object? argument) => argument switch
    {
        ICollection list => $"[{list.Count}]",
        string or ValueType => argument.ToString()!,
        _ => argument?.GetType().Name ?? "null",
    };

    void OnEvent(EntityEventType type, Entity? entity, object[] args)
    {
        Last = args;
        Events.Add($"{type} {string.Join(", ", args.Select(arg => arg ?? "none"))}");
        _heard.Add(string.Join(' ', [$"{type}{(entity == null ? "*" : "")}", .. args.Select(Describe)]));
    }

    void OnError(int code) => _heard.Add($"error {code}");
}
