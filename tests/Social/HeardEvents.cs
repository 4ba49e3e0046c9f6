/*
 * Subscribes to the given event types on the shared EntityDeal and writes each event down as text,
 * until disposal takes the listeners off again.
 */
using ZqNetWork;

namespace Oxnyl.Tests.Social;

/// <summary>Notes events with their arguments, as a script would get them.</summary>
sealed class HeardEvents : IDisposable
{
    readonly Dictionary<EntityEventType, EntityDeal.EntityCallBack> _calls = [];

    public HeardEvents(params IEnumerable<EntityEventType> types)
    {
        foreach (var type in types)
        {
            // The delegate is kept because removal needs the same one.
            EntityDeal.Instance.AddMoreCall(type, _calls[type] = (_, args) =>
            {
                // Holds the raw arguments, for tests that need more than text.
                Last = args;
                Events.Add($"{type} {string.Join(", ", args.Select(arg => arg ?? "none"))}");
            });
        }
    }

    public List<string> Events { get; } = [];

    public object[] Last { get; private set; } = [];

    public void Dispose()
    {
        foreach (var (type, call) in _calls)
            EntityDeal.Instance.RemoveMoreCall(type, call);
    }
}
