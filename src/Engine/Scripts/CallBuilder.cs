/*
 * Generates small dynamic methods that join .NET members to Lua, in both directions. For calls
 * from scripts, Method, Getter and Setter give Build a body that reads arguments by stack index
 * with Crossing's readers, uses the member and pushes the results with Crossing's writers.
 * Callback goes the other way and wraps a script function in a delegate of a given type. Readers
 * take host, state and index, while writers take the value first and then host and state, so the
 * order in which the code loads them matters throughout.
 */
using System.Reflection;
using System.Reflection.Emit;
using System.Runtime.CompilerServices;

namespace Oxnyl.Engine;

/// <summary>One call from a script: reads the arguments from the stack, leaves the results there and returns their number.</summary>
delegate int NativeCall(ScriptHost host, nint state);

/// <summary>Writes the code that carries a call over the border, once for each member at its first use.</summary>
static class CallBuilder
{
    const BindingFlags Any = BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    /// <summary>
    /// Has to match the parameters of NativeCall, since the written code takes the host from
    /// argument 0 and the Lua state from argument 1.
    /// </summary>
    static readonly Type[] _arguments = [typeof(ScriptHost), typeof(nint)];

    /// <summary>A method or constructor whose arguments begin at a stack index; an instance method's object lies at 1.</summary>
    public static NativeCall Method(MethodBase method, int first)
    {
        var result = method is MethodInfo info ? info.ReturnType : method.DeclaringType!;
        return Build(method.Name, il =>
        {
            // A constructor does not count as static by reflection, but newobj makes the object
            // itself, so there is none to read at index 1.
            bool isStatic = method.IsStatic || method is ConstructorInfo;
            if (!isStatic)
                WriteSelf(il, method.ReflectedType!);
            var written = new List<LocalBuilder>();
            int at = first;
            foreach (var parameter in method.GetParameters())
                WriteArgument(il, parameter, ref at, written);
            if (method is ConstructorInfo constructor)
                il.Emit(OpCodes.Newobj, constructor);
            else
                WriteCall(il, (MethodInfo)method);
            if (result != typeof(void))
                WriteResult(il, result);
            // By-reference values follow the return value in the order of their parameters. A
            // method bool M(string a, out int b) with first = 2 reads a at 2, pushes the bool and
            // then b, and returns 2.
            foreach (var local in written)
            {
                il.Emit(OpCodes.Ldloc, local);
                WriteResult(il, local.LocalType);
            }
            return written.Count + (result == typeof(void) ? 0 : 1);
        });
    }

    public static NativeCall Getter(FieldInfo field) => Build(field.Name, il =>
    {
        // A constant has no storage that ldsfld could load, so its value is written into the code.
        if (field.IsLiteral)
        {
            WriteConstant(il, field.FieldType, field.GetRawConstantValue());
        }
        else
        {
            if (!field.IsStatic)
                WriteSelf(il, field.ReflectedType!);
            il.Emit(field.IsStatic ? OpCodes.Ldsfld : OpCodes.Ldfld, field);
        }
        WriteResult(il, field.FieldType);
        return 1;
    });

    public static NativeCall Setter(FieldInfo field) => Build(field.Name, il =>
    {
        if (!field.IsStatic)
            WriteSelf(il, field.ReflectedType!);
        // The new value is read at index 2 for static fields as well, so index 1 has to be filled
        // in both cases.
        WriteRead(il, field.FieldType, 2);
        il.Emit(field.IsStatic ? OpCodes.Stsfld : OpCodes.Stfld, field);
        return 0;
    });

    /// <summary>The code behind a native callback: hands its arguments to the script function and brings back the result.</summary>
    public static Delegate Callback(ScriptFunction function, Type type)
    {
        var invoke = type.GetMethod("Invoke")!;
        var parameters = invoke.GetParameters();
        // The script function is the leading parameter and becomes the delegate's target, so
        // callers see only the parameters of the delegate type. Crossing.PushAny relies on that
        // target to recognise such a delegate.
        var callback = new DynamicMethod("Script" + type.Name, invoke.ReturnType, [typeof(ScriptFunction), .. parameters.Select(p => p.ParameterType)],
            typeof(CallBuilder).Module, skipVisibility: true);
        var il = callback.GetILGenerator();
        bool answers = invoke.ReturnType != typeof(void);
        // Starts out zeroed, so the callback returns the default value when Begin gives no state.
        var result = answers ? il.DeclareLocal(invoke.ReturnType) : null;
        var state = il.DeclareLocal(typeof(nint));
        var top = il.DeclareLocal(typeof(int));
        var end = il.DefineLabel();
        il.Emit(OpCodes.Ldarg_0);
        il.Emit(OpCodes.Ldloca, top);
        WriteCall(il, typeof(ScriptFunction).GetMethod(nameof(ScriptFunction.Begin), Any)!);
        il.Emit(OpCodes.Stloc, state);
        il.Emit(OpCodes.Ldloc, state);
        // The jump comes before the try block, so without a state neither the call nor the
        // resetting of the stack runs.
        il.Emit(OpCodes.Brfalse, end);
        il.BeginExceptionBlock();
        for (int i = 0; i < parameters.Length; i++)
        {
            var given = parameters[i].ParameterType;
            // Argument 0 is the script function, so the delegate's own arguments start at 1. For a
            // by-reference argument the value behind the address is pushed.
            il.Emit(OpCodes.Ldarg, i + 1);
            if (given.IsByRef)
                il.Emit(OpCodes.Ldobj, given = given.GetElementType()!);
            WriteHost(il);
            il.Emit(OpCodes.Ldloc, state);
            il.Emit(OpCodes.Call, Crossing.Writer(given));
        }
        WriteHost(il);
        il.Emit(OpCodes.Ldloc, state);
        il.Emit(OpCodes.Ldc_I4, parameters.Length);
        il.Emit(OpCodes.Ldc_I4, answers ? 1 : 0);
        il.Emit(OpCodes.Call, typeof(ScriptHost).GetMethod(nameof(ScriptHost.Call), Any)!);
        // The one result lies on top of the Lua stack, at -1. It has to go into a local, because
        // leaving a try block empties the evaluation stack.
        if (result != null)
        {
            WriteHost(il);
            il.Emit(OpCodes.Ldloc, state);
            il.Emit(OpCodes.Ldc_I4_M1);
            il.Emit(OpCodes.Call, Crossing.Reader(invoke.ReturnType));
            il.Emit(OpCodes.Stloc, result);
        }
        // Puts the Lua stack back to the height that Begin reported, even when the script or a
        // conversion throws.
        il.BeginFinallyBlock();
        il.Emit(OpCodes.Ldloc, state);
        il.Emit(OpCodes.Ldloc, top);
        il.Emit(OpCodes.Call, typeof(Lua).GetMethod(nameof(Lua.SetTop), Any)!);
        il.EndExceptionBlock();
        il.MarkLabel(end);
        if (result != null)
            il.Emit(OpCodes.Ldloc, result);
        il.Emit(OpCodes.Ret);
        return callback.CreateDelegate(type, function);

        static void WriteHost(ILGenerator il)
        {
            il.Emit(OpCodes.Ldarg_0);
            il.Emit(OpCodes.Call, typeof(ScriptReference).GetProperty(nameof(ScriptReference.Host), Any)!.GetMethod!);
        }
    }

    /// <summary>
    /// Params arrays carry the first attribute, other params collections such as spans the second.
    /// </summary>
    public static bool IsRest(ParameterInfo parameter) =>
        parameter.IsDefined(typeof(ParamArrayAttribute)) || parameter.IsDefined(typeof(ParamCollectionAttribute));

    /// <summary>Whether scripts can give the parameter at all.</summary>
    public static bool CanRead(ParameterInfo parameter)
    {
        var type = parameter.ParameterType;
        if (type.IsByRef)
            type = type.GetElementType()!;
        // A ref struct is accepted only as a rest parameter, where WriteArgument can make it from
        // an array: params ReadOnlySpan<string> passes, a plain Span<byte> does not.
        return !type.IsPointer && !type.IsFunctionPointer && (!type.IsByRefLike || IsRest(parameter));
    }

    static NativeCall Build(string name, Func<ILGenerator, int> write)
    {
        var method = new DynamicMethod(name, typeof(int), _arguments, typeof(CallBuilder).Module, skipVisibility: true);
        var il = method.GetILGenerator();
        // The argument is evaluated before Emit runs, so write puts out the whole body first, and
        // the number it returns then becomes the constant that the method returns.
        il.Emit(OpCodes.Ldc_I4, write(il));
        il.Emit(OpCodes.Ret);
        return method.CreateDelegate<NativeCall>();
    }

    static void WriteSelf(ILGenerator il, Type type)
    {
        il.Emit(OpCodes.Ldarg_0);
        il.Emit(OpCodes.Ldarg_1);
        il.Emit(OpCodes.Ldc_I4_1);
        il.Emit(OpCodes.Call, typeof(Crossing).GetMethod(nameof(Crossing.ReadSelf))!.MakeGenericMethod(type));
        if (!type.IsValueType)
            return;
        // Instance methods of a value type expect an address as their object, so the value goes
        // into a local and the address of that is loaded.
        var self = il.DeclareLocal(type);
        il.Emit(OpCodes.Stloc, self);
        il.Emit(OpCodes.Ldloca, self);
    }

    static void WriteCall(ILGenerator il, MethodInfo method)
    {
        // A struct can inherit a method from a class, as with ToString from Object. Its address is
        // then on the stack where callvirt expects a reference, and the constrained prefix bridges
        // that. For classes, callvirt also throws on a null object.
        bool isDirect = method.IsStatic || method.DeclaringType!.IsValueType;
        if (!isDirect && method.ReflectedType!.IsValueType)
            il.Emit(OpCodes.Constrained, method.ReflectedType);
        il.Emit(isDirect ? OpCodes.Call : OpCodes.Callvirt, method);
    }

    static void WriteArgument(ILGenerator il, ParameterInfo parameter, ref int at, List<LocalBuilder> written)
    {
        // The index moves on only for parameters that take a slot. With at = 2, (int a, out int b,
        // ref int c) reads a at 2 and c at 3, and b and c are added to the results; an in
        // parameter is read but not handed back.
        var type = parameter.ParameterType;
        if (type.IsByRef)
        {
            var local = il.DeclareLocal(type.GetElementType()!);
            if (!parameter.IsOut)
            {
                WriteRead(il, local.LocalType, at++);
                il.Emit(OpCodes.Stloc, local);
            }
            il.Emit(OpCodes.Ldloca, local);
            if (!parameter.IsIn)
                written.Add(local);
        }
        else if (IsRest(parameter))
        {
            var element = type.IsArray ? type.GetElementType()! : type.GetGenericArguments()[0];
            // ReadRest gets the index where the rest begins and yields an array; for a span or the
            // like, the type's own implicit conversion from an array follows.
            WriteRead(il, typeof(Crossing).GetMethod(nameof(Crossing.ReadRest))!.MakeGenericMethod(element), at++);
            if (!type.IsArray)
                il.Emit(OpCodes.Call, type.GetMethod("op_Implicit", [element.MakeArrayType()])!);
        }
        else if (parameter.IsOptional)
        {
            var given = il.DefineLabel();
            var done = il.DefineLabel();
            // Lua's type number is -1 for a missing argument and 0 for nil, so anything greater
            // was given. The index is counted while the code is written, so an explicit nil still
            // holds its place and later arguments keep theirs.
            il.Emit(OpCodes.Ldarg_1);
            il.Emit(OpCodes.Ldc_I4, at);
            il.Emit(OpCodes.Call, typeof(Lua).GetMethod(nameof(Lua.Type), Any)!);
            il.Emit(OpCodes.Ldc_I4, (int)LuaType.Nil);
            il.Emit(OpCodes.Bgt, given);
            WriteConstant(il, type, parameter.RawDefaultValue);
            il.Emit(OpCodes.Br, done);
            il.MarkLabel(given);
            WriteRead(il, type, at++);
            il.MarkLabel(done);
        }
        else
        {
            WriteRead(il, type, at++);
        }
    }

    static void WriteRead(ILGenerator il, Type type, int index) => WriteRead(il, Crossing.Reader(type), index);

    static void WriteRead(ILGenerator il, MethodInfo reader, int index)
    {
        il.Emit(OpCodes.Ldarg_0);
        il.Emit(OpCodes.Ldarg_1);
        il.Emit(OpCodes.Ldc_I4, index);
        il.Emit(OpCodes.Call, reader);
    }

    static void WriteResult(ILGenerator il, Type type)
    {
        // A member that returns by reference leaves an address; the value behind it is what gets
        // pushed.
        if (type.IsByRef)
            il.Emit(OpCodes.Ldobj, type = type.GetElementType()!);
        il.Emit(OpCodes.Ldarg_0);
        il.Emit(OpCodes.Ldarg_1);
        il.Emit(OpCodes.Call, Crossing.Writer(type));
    }

    static void WriteConstant(ILGenerator il, Type type, object? value)
    {
        switch (value)
        {
            case string text: il.Emit(OpCodes.Ldstr, text); break;
            case float number: il.Emit(OpCodes.Ldc_R4, number); break;
            case double number: il.Emit(OpCodes.Ldc_R8, number); break;
            case ulong number: il.Emit(OpCodes.Ldc_I8, (long)number); break;
            case long number: il.Emit(OpCodes.Ldc_I8, number); break;
            case uint number: il.Emit(OpCodes.Ldc_I4, (int)number); break;
            case bool or char or sbyte or byte or short or ushort or int: il.Emit(OpCodes.Ldc_I4, Convert.ToInt32(value)); break;
            default:
                // A null value ends here: a cleared local is null for a class and all zeros for a
                // struct, which is also a nullable without a value.
                var empty = il.DeclareLocal(type);
                il.Emit(OpCodes.Ldloca, empty);
                il.Emit(OpCodes.Initobj, type);
                il.Emit(OpCodes.Ldloc, empty);
                break;
        }
        // A constant for a nullable type has been loaded as the bare value and still needs
        // wrapping: for int? with 5, the code loads 5 and calls the constructor of Nullable<int>.
        if (value != null && Nullable.GetUnderlyingType(type) != null)
            il.Emit(OpCodes.Newobj, type.GetConstructors()[0]);
    }
}
