namespace Oxnyl.Server;

/// <summary>Something about which features keep data of their own.</summary>
public abstract class Holder
{
    readonly Dictionary<Type, object> _data = [];

    /// <summary>A feature's data, made when they are first asked for.</summary>
    public T Of<T>() where T : class, new()
    {
        if (!_data.TryGetValue(typeof(T), out object? data))
            _data[typeof(T)] = data = new T();
        return (T)data;
    }

    /// <summary>The same, if they have been made.</summary>
    public T? Find<T>() where T : class => (T?)_data.GetValueOrDefault(typeof(T));
}
