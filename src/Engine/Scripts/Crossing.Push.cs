/*
 * Puts .NET values on the Lua stack, one value for each call. The typed methods serve types known
 * when the code is written, while PushAny looks at the value at run time and hands boxed structs
 * to PushBoxed. The value comes first in the parameters because code from CallBuilder already has
 * it on the evaluation stack when it loads host and state.
 */
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Oxnyl.Engine;

/// <summary>From native code to scripts.</summary>
static partial class Crossing
{
    [MethodImpl(Apart)]
    public static void PushBool(bool value, ScriptHost host, nint state) => Lua.Push(state, value);

    [MethodImpl(Apart)]
    public static void PushFloat(float value, ScriptHost host, nint state) => Lua.Push(state, (double)value);

    [MethodImpl(Apart)]
    public static void PushDouble(double value, ScriptHost host, nint state) => Lua.Push(state, value);

    [MethodImpl(Apart)]
    public static void PushChar(char value, ScriptHost host, nint state) => Lua.Push(state, value.ToString());

    /// <summary>
    /// Values beyond the range of long keep their low 64 bits, so ulong.MaxValue arrives as -1.
    /// </summary>
    [MethodImpl(Apart)]
    public static void PushInteger<T>(T value, ScriptHost host, nint state)
        where T : unmanaged, IBinaryInteger<T> => Lua.Push(state, long.CreateTruncating(value));

    [MethodImpl(Apart)]
    public static void PushString(string? value, ScriptHost host, nint state)
    {
        if (value == null)
            Lua.PushNil(state);
        else
            Lua.Push(state, value);
    }

    [MethodImpl(Apart)]
    public static void PushBytes(byte[]? value, ScriptHost host, nint state)
    {
        if (value == null)
            Lua.PushNil(state);
        else
            Lua.Push(state, value);
    }

    [MethodImpl(Apart)]
    public static void PushValue<T>(T value, ScriptHost host, nint state)
        where T : unmanaged => ValueKind<T>.Instance.Push(host, state, value);

    [MethodImpl(Apart)]
    public static void PushNullable<T>(T? value, ScriptHost host, nint state)
        where T : struct
    {
        // The value inside goes the way of its own type, so an int? of 5 arrives just as an int of
        // 5 does.
        if (value is { } known)
            Convert<T>.Push(known, host, state);
        else
            Lua.PushNil(state);
    }

    [MethodImpl(Apart)]
    public static void PushAny<T>(T value, ScriptHost host, nint state)
    {
        // The order counts: null and destroyed engine objects become nil before anything else is
        // tried. References, proxies and delegates made from a script function go back as the
        // script's own values, and only what no case knows is left to the host's objects.
        switch (value)
        {
            case null or EngineObject { IsDestroyed: true }: Lua.PushNil(state); break;
            case string text: Lua.Push(state, text); break;
            case byte[] bytes: Lua.Push(state, bytes); break;
            case ScriptReference reference: reference.Push(state); break;
            case TableProxy proxy: proxy.Table.Push(state); break;
            case Delegate { Target: ScriptFunction function }: function.Push(state); break;
            case ValueType boxed: PushBoxed(boxed, host, state); break;
            default:
                // The lookup goes by the exact run-time type, so a derived class does not match an
                // entry for its base.
                if (_byteLike.TryGetValue(value.GetType(), out var like))
                    Lua.Push(state, like.ToBytes(value));
                else
                    host.Objects.Push(state, value);
                break;
        }
    }

    static void PushBoxed(ValueType value, ScriptHost host, nint state)
    {
        switch (value)
        {
            case bool flag: Lua.Push(state, flag); break;
            case int number: Lua.Push(state, (long)number); break;
            case long number: Lua.Push(state, number); break;
            case float number: Lua.Push(state, (double)number); break;
            case double number: Lua.Push(state, number); break;
            case ulong number: Lua.Push(state, (long)number); break;
            case char letter: Lua.Push(state, letter.ToString()); break;
            default:
                // Only types without a case above pay for these checks. Remaining integers widen
                // to long, plain values go through their ValueKind, and other structs are handed
                // over as boxed objects.
                var type = value.GetType();
                if (IsInteger(type))
                    Lua.Push(state, ((IConvertible)value).ToInt64(null));
                else if (ValueKind.IsPlain(type))
                    ValueKind.For(type).PushBoxed(host, state, value);
                else
                    host.Objects.Push(state, value);
                break;
        }
    }
}
