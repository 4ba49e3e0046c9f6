using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>A ring of fixed capacity that never allocates: a store of records for reuse. What does not fit is dropped with a warning.</summary>
public sealed class NylCircularQueue<T>(int capacity)
{
    readonly T?[] _queue = new T?[capacity];
    readonly int _capacity = capacity;
    int _head;
    int _tail;
    int _count;

    public int Count => _count;

    [ForOthers]
    public int Capacity => _capacity;

    public bool IsFull => _count == _capacity;

    public bool IsEmpty => _count == 0;

    public void Enquene(T item)
    {
        if (IsFull)
        {
            Log.Warning("CircularQueue:Enquene Queue is Full!");
            return;
        }
        _queue[_tail] = item;
        _tail = (_tail + 1) % _capacity;
        _count++;
    }

    public T? Dequeue()
    {
        if (IsEmpty)
        {
            Log.Warning("CircularQueue:Dequene Queue is Empty!");
            return default;
        }
        var item = _queue[_head];
        _head = (_head + 1) % _capacity;
        _count--;
        return item;
    }

    [ForOthers]
    public T? Peek() => IsEmpty ? default : _queue[_head];

    public void Clear()
    {
        Array.Clear(_queue);
        _head = _tail = _count = 0;
    }

    [ForOthers]
    public bool Contains(T item)
    {
        for (int i = 0; i < _count; i++)
        {
            if (EqualityComparer<T>.Default.Equals(item, _queue[(_head + i) % _capacity]))
                return true;
        }
        return false;
    }

    /// <summary>Kept for callers that know it; it shows nothing.</summary>
    [ForOthers]
    public void DisPlay() { }
}
