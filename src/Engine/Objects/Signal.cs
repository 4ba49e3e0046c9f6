namespace Oxnyl.Engine;

/// <summary>Something that happens, with its listeners. One that throws is logged, and the next is called.</summary>
public sealed class Signal
{
    readonly Listeners<Action> _listeners = new();

    public void Add(Action listener) => _listeners.Add(listener);

    public void Remove(Action listener) => _listeners.Remove(listener);

    public void RemoveAll() => _listeners.Clear();

    public void Raise() => _listeners.Call(0, static (listener, _) => listener());
}

/// <summary>The same with a value.</summary>
public class Signal<T>
{
    readonly Listeners<Action<T>> _listeners = new();

    public bool HasListeners => _listeners.Count > 0;

    public void Add(Action<T> listener) => _listeners.Add(listener);

    public void Remove(Action<T> listener) => _listeners.Remove(listener);

    public void RemoveAll() => _listeners.Clear();

    public void Raise(T value) => _listeners.Call(value, static (listener, value) => listener(value));
}

/// <summary>A list that may change while it is called: new ones wait for the next time, removed ones are called no more.</summary>
sealed class Listeners<TListener>
    where TListener : Delegate
{
    TListener[] _items = [];

    public int Count => _items.Length;

    public void Add(TListener listener) => _items = [.. _items, listener];

    public void Remove(TListener listener)
    {
        int at = Array.IndexOf(_items, listener);
        if (at >= 0)
            _items = [.. _items[..at], .. _items[(at + 1)..]];
    }

    public void Clear() => _items = [];

    public void Call<T>(T value, Action<TListener, T> call)
    {
        foreach (var listener in _items)
        {
            if (Array.IndexOf(_items, listener) < 0)
                continue;
            try
            {
                call(listener, value);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
        }
    }
}
