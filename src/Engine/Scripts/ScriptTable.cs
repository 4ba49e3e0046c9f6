using System.Reflection;

namespace Oxnyl.Engine;

/// <summary>A table of the scripts in native hands.</summary>
public sealed class ScriptTable : ScriptReference
{
    internal ScriptTable(ScriptHost host, int id)
        : base(host, id) { }

    /// <summary>The length of the list part.</summary>
    public int Length => (int)With(0, static (_, state, _) => (long)Lua.RawLength(state, -1));

    public object? this[object key]
    {
        get => Get<object>(key);
        set => Set(key, value);
    }

    /// <summary>A value as a type; also one that the table inherits.</summary>
    public T? Get<T>(object key) => With(key, static (host, state, key) =>
    {
        Lua.RawGet(state, Lua.Registry, RegistrySlot.Read);
        Lua.PushCopy(state, -2);
        Crossing.PushAny(key, host, state);
        host.Call(state, 2, 1);
        return Crossing.Convert<T?>.Read(host, state, -1);
    });

    public void Set<T>(object key, T value) => With((key, value), static (host, state, entry) =>
    {
        if (entry.key is null or double.NaN or float.NaN)
            throw new ArgumentException("A table's key must be a value");
        Crossing.PushAny(entry.key, host, state);
        Crossing.Convert<T>.Push(entry.value, host, state);
        Lua.RawSet(state, -3);
        return true;
    });

    /// <summary>
    /// The table seen through an interface: each method calls the function of its name, with the table as first argument. An array of objects
    /// in the last place is spread.
    /// </summary>
    public T As<T>()
        where T : class
    {
        var proxy = DispatchProxy.Create<T, TableProxy>();
        ((TableProxy)(object)proxy).Table = this;
        return proxy;
    }

    /// <summary>Calls the function of a name with the table as first argument.</summary>
    public object? Call(string name, params ReadOnlySpan<object?> arguments) => Call(typeof(object), name, arguments, []);

    internal object? Call(Type result, string name, ReadOnlySpan<object?> arguments, ReadOnlySpan<object?> more)
    {
        nint state = Host.Enter(out int top);
        if (state == 0)
            return result.IsValueType && result != typeof(void) ? Activator.CreateInstance(result) : null;
        try
        {
            Lua.CheckStack(state, arguments.Length + more.Length + 8);
            Lua.RawGet(state, Lua.Registry, RegistrySlot.CallMember);
            Push(state);
            Lua.Push(state, name);
            foreach (var argument in arguments)
                Crossing.PushAny(argument, Host, state);
            foreach (var argument in more)
                Crossing.PushAny(argument, Host, state);
            Host.Call(state, 2 + arguments.Length + more.Length, 1);
            return result == typeof(void) ? null : Crossing.ReadAs(result, Host, state, -1);
        }
        finally
        {
            Lua.SetTop(state, top);
        }
    }

    TResult With<TArgument, TResult>(TArgument argument, Func<ScriptHost, nint, TArgument, TResult> work)
    {
        nint state = Host.Enter(out int top);
        if (state == 0)
            throw new ObjectDisposedException(nameof(ScriptHost));
        try
        {
            Lua.CheckStack(state, 8);
            Push(state);
            return work(Host, state, argument);
        }
        finally
        {
            Lua.SetTop(state, top);
        }
    }
}

/// <summary>Stands behind an interface that a script table fulfils.</summary>
public class TableProxy : DispatchProxy
{
    internal ScriptTable Table { get; set; } = null!;

    protected override object? Invoke(MethodInfo? method, object?[]? arguments)
    {
        arguments ??= [];
        return arguments is [.. var first, object?[] spread] && method!.GetParameters()[^1].ParameterType == typeof(object[])
            ? Table.Call(method.ReturnType, method.Name, first, spread)
            : Table.Call(method!.ReturnType, method.Name, arguments, []);
    }
}
