/*
 * Picks, among the methods sharing a name, the one that a script's call goes to, and runs it. Make
 * hands out the compiled call directly for a lone method without type parameters; otherwise each
 * call goes through Choose, which asks every Overload for a score and runs the highest. An
 * Overload adds up what its Tastes say of the arguments, and a single 0 rules it out. Stack
 * indexes count from 1: first the object, if the method needs one, then the type arguments, then
 * the arguments proper.
 */
using System.Reflection;

namespace Oxnyl.Engine;

/// <summary>The methods of one name. The call goes to the one that fits number and type of the arguments best.</summary>
sealed class Overloads
{
    readonly Overload[] _all;

    public Overloads(IEnumerable<MethodBase> methods)
    {
        _all = [.. methods.Where(method => Array.TrueForAll(method.GetParameters(), CallBuilder.CanRead)).Select(method => new Overload(method))];
        // Choose replaces its best only for a strictly higher score, so on a tie the method of the
        // more derived class wins. Methods of equal depth come in no set order, as this sort isn't
        // stable.
        Array.Sort(_all, static (a, b) => b.Depth - a.Depth);
    }

    public int Count => _all.Length;

    public bool HasManyResults => Array.Exists(_all, overload => overload.HasManyResults);

    /// <summary>The code for the one method, or the choice between several.</summary>
    public NativeCall Make() => _all is [{ IsGeneric: false } only] ? only.Compiled : Choose;

    int Choose(ScriptHost host, nint state)
    {
        int given = Lua.Top(state);
        Overload? best = null;
        int bestFit = 0;
        foreach (var overload in _all)
        {
            int fit = overload.Fit(host, state, given);
            if (fit > bestFit)
                (best, bestFit) = (overload, fit);
        }
        if (best != null)
            return best.Run(host, state);
        // Make sends a lone method here only when it is generic. Running it although it doesn't
        // fit lets the reading of the arguments raise a more exact error, such as the one from
        // TypeAt with its index.
        if (_all is [var only])
            return only.Run(host, state);
        throw Unfit(host, state, given);
    }

    static CrossingException Unfit(ScriptHost host, nint state, int given)
    {
        var types = Enumerable.Range(1, given).Select(index => Crossing.Describe(host, state, index));
        // Index 0 belongs to no argument, so the host's message names just the method.
        return new CrossingException(0, $"no form of it takes ({string.Join(", ", types)})");
    }
}

sealed class Overload
{
    readonly MethodBase _method;
    readonly int _self;
    readonly int _types;
    readonly Taste[] _tastes;
    readonly int _required;
    readonly bool _takesRest;
    readonly Dictionary<(Type, Type?), NativeCall> _forTypes = [];
    NativeCall? _compiled;

    public Overload(MethodBase method)
    {
        _method = method;
        // A constructor isn't static, yet no object comes before its arguments.
        _self = method.IsStatic || method is ConstructorInfo ? 0 : 1;
        _types = method.IsGenericMethodDefinition ? method.GetGenericArguments().Length : 0;
        var parameters = method.GetParameters();
        _takesRest = parameters is [.., var last] && CallBuilder.IsRest(last);
        // An out parameter takes nothing from the script, so a method with (string, out int) has
        // one taste; a ref parameter is still given.
        _tastes = [.. parameters.Where(p => !p.IsOut || !p.ParameterType.IsByRef).Select(p => new Taste(p))];
        _required = _tastes.Count(taste => !taste.IsOptional);
        HasManyResults = parameters.Any(p => p.ParameterType.IsByRef && !p.IsIn);
        for (var type = method.DeclaringType; type != null; type = type.BaseType)
            Depth++;
    }

    /// <summary>How far the declaring class is from the root: the nearest class hides the same form of its bases.</summary>
    public int Depth { get; }

    public bool HasManyResults { get; }

    public bool IsGeneric => _types > 0;

    public NativeCall Compiled => _compiled ??= CallBuilder.Method(_method, _self + 1);

    public int Run(ScriptHost host, nint state)
    {
        if (!IsGeneric)
            return Compiled(host, state);
        // The closed method is compiled once for each pair of types; the second is null when there
        // is one type parameter.
        var key = (TypeAt(host, state, _self + 1), _types > 1 ? TypeAt(host, state, _self + 2) : null);
        if (!_forTypes.TryGetValue(key, out var call))
        {
            var closed = ((MethodInfo)_method).MakeGenericMethod(key.Item2 == null ? [key.Item1] : [key.Item1, key.Item2]);
            _forTypes[key] = call = CallBuilder.Method(closed, _self + _types + 1);
        }
        return call(host, state);
    }

    /// <summary>How well the arguments fit, or 0 when they don't.</summary>
    public int Fit(ScriptHost host, nint state, int given)
    {
        // For an instance method with one type parameter, 1 is the object, 2 the type and first is
        // 3; with 4 values on the stack, count is 2.
        int first = _self + _types + 1;
        int count = given - first + 1;
        if (count > _tastes.Length && !_takesRest || _types > 2)
            return 0;
        for (int i = 0; i < _types; i++)
        {
            if (Crossing.ReadNative(host, state, _self + 1 + i) is not Type)
                return 0;
        }
        // A form that uses all arguments goes before one that fills up with its defaults.
        int total = 1000 - Math.Abs(_tastes.Length - count);
        for (int i = 0; i < _tastes.Length; i++)
        {
            if (i >= count)
                return i >= _required || _tastes[i].TakesNone ? total : 0;
            int fit = _tastes[i].Fit(host, state, first + i);
            if (fit == 0)
                return 0;
            // One point of fit weighs as much as ten missing arguments. Given one integer, a form
            // with (int) gets 1000 + 100 = 1100, and one with (int, int = 0) gets 999 + 100 =
            // 1099.
            total += fit * 10;
        }
        return total;
    }

    static Type TypeAt(ScriptHost host, nint state, int index) =>
        Crossing.ReadNative(host, state, index) as Type ?? throw new CrossingException(index, $"class expected, got {Crossing.Describe(host, state, index)}");
}

/// <summary>What a parameter likes to be given: 0 is refused, 10 fits exactly.</summary>
readonly struct Taste
{
    readonly Type _type;
    readonly TypeCode _code;
    readonly bool _isInteger;
    readonly bool _isFunction;
    readonly bool _isList;

    public Taste(ParameterInfo parameter)
    {
        _type = parameter.ParameterType;
        if (_type.IsByRef)
            _type = _type.GetElementType()!;
        bool isRest = CallBuilder.IsRest(parameter);
        if (isRest)
            _type = _type.IsArray ? _type.GetElementType()! : _type.GetGenericArguments()[0];
        IsOptional = parameter.IsOptional || isRest;
        _type = Nullable.GetUnderlyingType(_type) ?? _type;
        // By now _type has lost its Nullable wrapper, so it differs from the declared type for
        // int?, which takes nil where a plain int doesn't.
        TakesNone = IsOptional || !parameter.ParameterType.IsValueType || _type != parameter.ParameterType || _type == typeof(bool);
        // GetTypeCode answers for an enum with the code of its underlying type, which would make
        // it look like a plain number.
        _code = _type.IsEnum ? TypeCode.Object : Type.GetTypeCode(_type);
        _isInteger = Crossing.IsInteger(_type);
        _isFunction = _type.IsSubclassOf(typeof(Delegate)) || _type == typeof(ScriptFunction);
        _isList = Crossing.ListElement(_type) != null || Crossing.IsCollection(_type);
    }

    public bool IsOptional { get; }

    public bool TakesNone { get; }

    public int Fit(ScriptHost host, nint state, int index)
    {
        bool takesAny = _type == typeof(object);
        switch (Lua.Type(state, index))
        {
            case LuaType.None or LuaType.Nil:
                return !TakesNone ? 0 : takesAny ? 2 : 1;
            case LuaType.Boolean:
                return _code == TypeCode.Boolean ? 10 : takesAny ? 2 : 0;
            case LuaType.String:
                return _code == TypeCode.String ? 10 : Crossing.IsByteLike(_type) ? 5 : takesAny ? 2 : 0;
            case LuaType.Table:
                return _type == typeof(ScriptTable) ? 10 : _isList ? 7 : _type.IsInterface ? 3 : takesAny ? 2 : 0;
            case LuaType.Function:
                return _isFunction ? 10 : takesAny ? 2 : 0;
            case LuaType.Number:
                return takesAny ? 2 : _code == TypeCode.String ? 1 : _type.IsEnum ? Lua.IsInteger(state, index) ? 3 : 0 : FitNumber(state, index);
            case LuaType.Userdata:
                var value = Crossing.ReadNative(host, state, index);
                if (value == null)
                    return !TakesNone || _code != TypeCode.Object ? 0 : takesAny ? 2 : 1;
                if (value is Enum && _isInteger)
                    return 5;
                // The exact class gets 10, a base class 9 to 5, an interface 4 and object 2, so
                // the most specific parameter wins.
                return value.GetType() == _type ? 10 : !_type.IsInstanceOfType(value) ? 0 : takesAny ? 2 : _type.IsInterface ? 4 : Nearness(value.GetType());
            default:
                return 0;
        }
    }

    unsafe int FitNumber(nint state, int index)
    {
        // A Lua integer prefers integer parameters: 5 gives int 10, long 9, double 6 and float 5.
        // A Lua float such as 2.5 gives double 10 and float 9.
        if (!_isInteger)
            return _code == TypeCode.Double ? Lua.IsInteger(state, index) ? 6 : 10 : _code == TypeCode.Single ? Lua.IsInteger(state, index) ? 5 : 9 : 0;
        int whole;
        long value = Lua.ToInteger(state, index, &whole);
        if (whole == 0)
            return 0;
        // A value that the cast changes is refused: 3000000000 gives int 0, long 9 and uint 8.
        int fit = _code switch
        {
            TypeCode.Int32 => value == (int)value ? 10 : 0,
            TypeCode.Int64 => 9,
            TypeCode.UInt32 => value == (uint)value ? 8 : 0,
            _ => 7,
        };
        // A float with a whole value, such as 2.0, may still go to an integer parameter, but stays
        // behind double and float.
        return Lua.IsInteger(state, index) ? fit : Math.Min(fit, 4);
    }

    int Nearness(Type given)
    {
        // The direct base gets 9 and the next one 8; the floor of 5 keeps even a distant base
        // above an interface.
        int fit = 9;
        for (var type = given.BaseType; type != null && type != _type && fit > 5; type = type.BaseType)
            fit--;
        return fit;
    }
}
