namespace ZqNetWork;

/// <summary>A ring of fixed capacity, safe for any thread. A full one refuses, an empty one gives nothing; both say so in the log.</summary>
public sealed class CircularQueue<T>(int capacity) where T : class
{
    readonly T?[] _queue = new T?[capacity];
    readonly Lock _lock = new();
    int _head, _count;

    public bool IsFull => _count == _queue.Length;

    public bool IsEmpty => _count == 0;

    public void Enquene(T item)
    {
        lock (_lock)
        {
            if (!IsFull)
            {
                _queue[(_head + _count++) % _queue.Length] = item;
                return;
            }
        }
        Dbg.LogError($"{typeof(T).Name} CircularQueue:Enquene Queue is Full!");
    }

    public T? Dequeue()
    {
        lock (_lock)
        {
            if (!IsEmpty)
            {
                var item = _queue[_head];
                _queue[_head] = null;
                _head = (_head + 1) % _queue.Length;
                _count--;
                return item;
            }
        }
        Dbg.LogError($"{typeof(T).Name} CircularQueue:Dequene Queue is Empty!");
        return null;
    }
}
