using Oxnyl.Engine;

namespace Oxnyl.Client;

public delegate void EventTriggerBackCall(object?[] args);

/// <summary>
/// Announces events by number to all who listen, inside the call. Listeners are called from a copy: one added meanwhile hears the next event,
/// one removed meanwhile still hears this one. The same method of the same object is one listener.
/// </summary>
public static class NylEventTrigger
{
    /// <summary>How many events can be under way at once, each announced by a listener of the one before.</summary>
    const int DataSize = 10;

    const int MostListeners = 128;

    static readonly Map<uint, HashSet<EventTriggerBackCall>> call = new(500);
    static readonly Map<uint, EventTriggerInfo> AllCall = new(10);
    static readonly NylCircularQueue<EventTriggerInfo> EventDataQueue = new(DataSize);

    public static void OnInit()
    {
        EventDataQueue.Clear();
        for (int i = 0; i < DataSize; i++)
            EventDataQueue.Enquene(new EventTriggerInfo());
    }

    public static void AddListener(EventTriggerType type, EventTriggerBackCall? listener) => AddListener((uint)type, listener);

    public static void AddListener(uint type, EventTriggerBackCall? listener)
    {
        if (type == 0 || listener == null)
            return;
        if (!call.TryGetValue(type, out var listeners))
            call.Add(type, listeners = []);
        listeners.Add(listener);
    }

    public static void RemoveEvent(EventTriggerType type, EventTriggerBackCall? listener) => RemoveEvent((uint)type, listener);

    public static void RemoveEvent(uint type, EventTriggerBackCall? listener)
    {
        if (listener != null && call.TryGetValue(type, out var listeners))
            listeners.Remove(listener);
    }

    public static void Diepatch(EventTriggerType type, params object?[] args) => Diepatch((uint)type, args);

    public static void Diepatch(uint type, params object?[] args)
    {
        if (type == 0 || !call.TryGetValue(type, out var listeners) || listeners.Count == 0)
            return;
        if (EventDataQueue.Dequeue() is not { } info)
        {
            Log.Warning("ZqEventTrigger事件分发系统错误Diepatch队列已满,需要检查:" + type);
            return;
        }
        info.Copy(listeners);
        AllCall.TryGetValue(type, out var outer);
        AllCall[type] = info;
        info.Call(args);
        if (outer == null)
            AllCall.Remove(type);
        else
            AllCall[type] = outer;
        EventDataQueue.Enquene(info);
    }

    /// <summary>The arguments as one list, which may be a script's table.</summary>
    public static void Diepatch(EventTriggerType type, List<object?> args) => Diepatch((uint)type, args);

    public static void Diepatch(uint type, List<object?> args) => Diepatch(type, args.ToArray());

    /// <summary>Drops all listeners of one event.</summary>
    public static void ClearEvent(EventTriggerType type) => call.Remove((uint)type);

    /// <summary>Drops all listeners of all events.</summary>
    public static void ClearEvent()
    {
        call.Begin();
        while (call.Next())
            call.Value.Clear();
    }

    /// <summary>Stops an event that is under way: who has not heard it yet never will.</summary>
    [ForOthers]
    public static void ClearTempEvent(EventTriggerType type)
    {
        if (AllCall.TryGetValue((uint)type, out var info))
            info.Clear();
    }

    /// <summary>The listeners of one event under way.</summary>
    sealed class EventTriggerInfo
    {
        readonly EventTriggerBackCall?[] backCall = new EventTriggerBackCall?[MostListeners];
        int maxIndex;

        public void Copy(HashSet<EventTriggerBackCall> listeners)
        {
            maxIndex = 0;
            foreach (var listener in listeners)
            {
                if (maxIndex == MostListeners)
                    break;
                backCall[maxIndex++] = listener;
            }
        }

        public void Call(object?[] args)
        {
            for (int i = 0; i < maxIndex; i++)
            {
                try
                {
                    backCall[i]?.Invoke(args);
                }
                catch (Exception e)
                {
                    Log.Error("事件分发系统错误Diepatch:" + e);
                }
            }
            Clear();
        }

        public void Clear() => Array.Clear(backCall, 0, maxIndex);
    }
}
