using System.Collections;
using ZqNetWork;

namespace Oxnyl.Tests.Teams;

/// <summary>Notes the events for scripts and the error codes, each in a few words.</summary>
sealed class HeardEvents : IDisposable
{
    readonly List<string> _heard = [];
    readonly Dictionary<EntityEventType, EntityDeal.EntityCallBack> _calls = [];

    public HeardEvents()
    {
        Dbg.ErrorCodeOut += OnError;
        foreach (var type in Enum.GetValues<EntityEventType>().Distinct())
        {
            _calls[type] = (entity, args) => _heard.Add(string.Join(' ', [$"{type}{(entity == null ? "*" : "")}", .. args.Select(Describe)]));
            EntityDeal.Instance.AddMoreCall(type, _calls[type]);
        }
    }

    /// <summary>What was heard since the last time. A star marks an event without an entity.</summary>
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

    void OnError(int code) => _heard.Add($"error {code}");
}
