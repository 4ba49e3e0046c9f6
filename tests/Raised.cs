using Oxnyl.Client;

namespace Oxnyl.Tests;

/// <summary>Gathers the arguments of one event of the client for as long as it lives.</summary>
sealed class Raised : List<object?[]>, IDisposable
{
    readonly EventTriggerType _type;

    public Raised(EventTriggerType type) => NylEventTrigger.AddListener(_type = type, Add);

    public void Dispose() => NylEventTrigger.RemoveEvent(_type, Add);
}
