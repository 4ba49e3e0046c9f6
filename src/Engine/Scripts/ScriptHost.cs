using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

namespace Oxnyl.Engine;

/// <summary>
/// The machine that runs the scripts, and their border to native code. Scripts reach the exposed classes through the table <c>CS</c>, and every
/// public member of the objects they are handed; there is no way to files, processes or the rest of the runtime. A script's error arrives here
/// as a <see cref="ScriptException"/>, a native one in the script as its error. All calls belong to the main thread.
/// </summary>
public sealed unsafe class ScriptHost : IDisposable
{
    /// <summary>Answered instead of results when a native call fails.</summary>
    const nint Failed = 1;

    readonly nint _main;
    readonly GCHandle _handle;
    readonly List<Func<string, byte[]?>> _loaders = [];
    readonly RunawayGuard _guard;
    NativeEntry[] _calls = new NativeEntry[256];
    int _callCount;
    int _depth;
    int _thread;
    bool _hasEnded;

    public ScriptHost()
    {
        Settle();
        _main = State = Lua.NewState();
        _handle = GCHandle.Alloc(this);
        // The machine copies the pointer before its state to every coroutine.
        *(nint*)(_main - sizeof(nint)) = GCHandle.ToIntPtr(_handle);
        Lua.OpenLibraries(_main);
        _guard = new RunawayGuard(_main);
        References = new ReferenceTable(this, RegistrySlot.References, RegistrySlot.FunctionNumbers);
        Objects = new ObjectTable(this, RegistrySlot.Objects);
        Shapes = new ShapeTable(this);
        MakeTable(RegistrySlot.EnumValues);
        MakeTable(RegistrySlot.Shapes);
        MakeTable(RegistrySlot.References);
        MakeTable(RegistrySlot.JsonArray);
        MakeTable(RegistrySlot.JsonObject);
        MakeTable(RegistrySlot.FunctionNumbers, "k");
        MakeTable(RegistrySlot.Objects, "v");
        OpenBorder();
    }

    /// <summary>Kilobytes in use by the scripts.</summary>
    public int KilobytesInUse
    {
        get
        {
            Settle();
            return _hasEnded ? 0 : Lua.Kilobytes(_main);
        }
    }

    /// <summary>How many native objects scripts hold, and how many script values native code holds.</summary>
    public (int Objects, int References) Held => (Objects.Count, References.Count);

    /// <summary>A script that works longer than this without a pause is stopped with an error.</summary>
    public TimeSpan LongestRun
    {
        get => _guard.Limit;
        set => _guard.Limit = value;
    }

    /// <summary>Which classes scripts know.</summary>
    public ClassList Classes { get; } = new();

    internal ObjectTable Objects { get; }

    internal ReferenceTable References { get; }

    internal ShapeTable Shapes { get; }

    /// <summary>The coroutine that runs, or the main one.</summary>
    internal nint State { get; private set; }

    /// <summary>Adds a source of modules for <c>require</c>: the text of a script by its name, or null to ask the next source.</summary>
    public void AddLoader(Func<string, byte[]?> loader) => _loaders.Add(loader);

    /// <summary>The names of the modules that come with the engine.</summary>
    public static IReadOnlyList<string> BuiltInModules { get; } = ["rapidjson", "lpeg", "pb", "ffi"];

    /// <summary>Offers a built-in module to <c>require</c>: "rapidjson" whole; of "lpeg", "pb" and "ffi" a little.</summary>
    public void AddLibrary(string name) => CallOwn(RegistrySlot.AddLibrary, name, static (_, _) => true);

    /// <summary>Lets a type cross as a string of bytes.</summary>
    public static void TreatAsBytes<T>(Func<T, byte[]> toBytes, Func<byte[], T> fromBytes)
        where T : class => Crossing.TreatAsBytes(toBytes, fromBytes);

    /// <summary>Makes an object of a type out of the string that a script gives in its place; null for types that cannot be made so.</summary>
    public static Func<Type, byte[], object?> FromBytes { get; set; } = static (_, _) => null;

    /// <summary>Runs a piece of script; its name appears in messages.</summary>
    public void Run(string text, string name) => Run(Encoding.UTF8.GetBytes(text), name);

    public void Run(ReadOnlySpan<byte> text, string name)
    {
        Settle();
        nint state = Enter(out int top);
        ObjectDisposedException.ThrowIf(state == 0, this);
        try
        {
            if (!Lua.Load(state, text, "@" + name))
                throw TakeError(state);
            Call(state, 0, 0);
        }
        finally
        {
            Lua.SetTop(state, top);
        }
    }

    /// <summary>
    /// A global value by its names joined with ".": a function as a delegate, a table as an interface, anything else as its type. Null when there
    /// is none.
    /// </summary>
    public T? Get<T>(string path) => CallOwn(RegistrySlot.ReadPath, path, static (host, state) => Crossing.Convert<T?>.Read(host, state, -1));

    /// <summary>Gives the scripts a global value.</summary>
    public void Set<T>(string name, T value) => CallOwn(RegistrySlot.ReadPath, "_G", (host, state) =>
    {
        Lua.Push(state, name);
        Crossing.Convert<T>.Push(value, host, state);
        Lua.RawSet(state, -3);
        return true;
    });

    /// <summary>A full collection of the scripts' garbage, and of script values that native code has dropped.</summary>
    public void Collect()
    {
        if (_hasEnded)
            return;
        Objects.ForgetDestroyed();
        References.ReleaseDropped();
        Lua.Collect(State);
    }

    /// <summary>Ends the machine. Callbacks that native code still holds do nothing from now on.</summary>
    public void Dispose()
    {
        if (_hasEnded)
            return;
        _hasEnded = true;
        if (_depth == 0)
            Close();
        else
            MainThread.Post(Close);
    }

    /// <summary>The state to work on and its height, to be restored afterwards; 0 when the scripts have ended.</summary>
    internal nint Enter(out int top)
    {
        top = 0;
        if (_hasEnded)
            return 0;
        if (Environment.CurrentManagedThreadId != _thread)
            throw new InvalidOperationException("Scripts run on the main thread only");
        top = Lua.Top(State);
        Lua.CheckStack(State, 40);
        return State;
    }

    /// <summary>Calls the function below its arguments on the stack.</summary>
    internal void Call(nint state, int arguments, int results)
    {
        if (_depth++ == 0)
            _guard.Begin();
        bool done = Lua.Call(state, arguments, results);
        if (--_depth == 0)
            _guard.End();
        if (!done)
            throw TakeError(state);
    }

    /// <param name="state">Where the function goes.</param>
    /// <param name="call">What it does.</param>
    /// <param name="name">Its name in messages.</param>
    /// <param name="before">How many stack values come before the arguments; -1 when there is but one to speak of.</param>
    internal void PushCall(nint state, NativeCall call, string name, int before = 0) => PushCall(state, () => call, name, before);

    /// <summary>The same for a call whose code is made when it is first used.</summary>
    internal void PushCall(nint state, Func<NativeCall> make, string name, int before = 0)
    {
        if (_callCount == _calls.Length)
            Array.Resize(ref _calls, _callCount * 2);
        _calls[_callCount] = new NativeEntry(make, name, before);
        Lua.Push(state, (long)_callCount++);
        Lua.PushFunction(state, &Invoke, 1);
    }

    internal static void PushFinalizer(nint state) => Lua.PushFunction(state, &Finalize, 0);

    /// <summary>Whoever runs scripts and watches their memory is the main thread; callbacks from any other are refused.</summary>
    void Settle() => _thread = Environment.CurrentManagedThreadId;

    static ScriptHost Of(nint state) => Unsafe.As<ScriptHost>(GCHandle.FromIntPtr(*(nint*)(state - sizeof(nint))).Target!);

    /// <summary>Every call from a script. No exception leaves it: the error is raised on the other side, by the script that called.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int Invoke(nint state)
    {
        var host = Of(state);
        var entry = host._calls[Lua.ToInteger(state, Lua.Carried(1), null)];
        nint before = host.State;
        host.State = state;
        try
        {
            return (entry.Call ??= entry.Make())(host, state);
        }
        catch (Exception e)
        {
            Lua.SetTop(state, 0);
            Lua.PushPointer(state, Failed);
            Lua.Push(state, Describe(e, entry));
            return 2;
        }
        finally
        {
            host.State = before;
        }
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int Finalize(nint state)
    {
        var head = Crossing.Head(state, 1);
        if (head != null && head->Kind == 0)
            Of(state).Objects.Free(head->Slot);
        return 0;
    }

    static string Describe(Exception e, NativeEntry entry)
    {
        switch (e)
        {
            case ScriptException:
                return e.Message;
            case CrossingException crossing:
                int argument = crossing.Index - entry.Before;
                return entry.Before < 0 || crossing.Index <= 0 || argument <= 0
                    ? $"{entry.Name}: {e.Message}"
                    : $"{entry.Name}, argument {argument}: {e.Message}";
            default:
                var place = new StackTrace(e).GetFrames().Select(frame => frame.GetMethod()).FirstOrDefault(method => method?.DeclaringType != null);
                return $"{entry.Name}: {e.Message} ({e.GetType().Name} in {place?.DeclaringType!.Name}.{place?.Name})";
        }
    }

    static ScriptException TakeError(nint state) => new(Lua.Type(state, -1) switch
    {
        LuaType.String or LuaType.Number => Lua.ToText(state, -1).Replace(Lua.StoppedMark, Lua.StoppedAt + "stopped, as it did not come to an end"),
        var type => $"the error is a value of type {type.ToString().ToLowerInvariant()}",
    });

    void OpenBorder()
    {
        nint state = _main;
        using var stream = typeof(ScriptHost).Assembly.GetManifestResourceStream("Border.lua")!;
        var text = new byte[stream.Length];
        stream.ReadExactly(text);
        if (!Lua.Load(state, text, "=border"))
            throw TakeError(state);
        Lua.NewTable(state, 0, 16);
        foreach (var (name, call) in (ReadOnlySpan<(string, NativeCall)>)[
            ("load", LoadModule), ("class", FindClass), ("exists", Exists), ("print", Print), ("text", Text), ("same", Same),
            ("switch", Switch), ("walk", ScriptWalk.Start), ("step", ScriptWalk.Step),
            ("json_encode", JsonText.Encode), ("json_decode", JsonText.Decode), ("json_marks", JsonText.Marks), ("json_null", JsonText.Null)])
        {
            Lua.Push(state, name);
            PushCall(state, call, name);
            Lua.RawSet(state, -3);
        }
        Lua.PushPointer(state, Failed);
        int[] slots = [RegistrySlot.MakeShape, RegistrySlot.ReadPath, RegistrySlot.CallMember, RegistrySlot.Read, RegistrySlot.AddLibrary];
        Call(state, 2, slots.Length);
        for (int i = slots.Length - 1; i >= 0; i--)
            Lua.RawSet(state, Lua.Registry, slots[i]);
    }

    void MakeTable(int slot, string? weak = null)
    {
        Lua.NewTable(_main, 0, 0);
        if (weak != null)
        {
            Lua.NewTable(_main, 0, 1);
            Lua.Push(_main, "__mode");
            Lua.Push(_main, weak);
            Lua.RawSet(_main, -3);
            Lua.SetMetatable(_main, -2);
        }
        Lua.RawSet(_main, Lua.Registry, slot);
    }

    T CallOwn<T>(int function, string argument, Func<ScriptHost, nint, T> read)
    {
        nint state = Enter(out int top);
        ObjectDisposedException.ThrowIf(state == 0, this);
        try
        {
            Lua.RawGet(state, Lua.Registry, function);
            Lua.Push(state, argument);
            Call(state, 1, 1);
            return read(this, state);
        }
        finally
        {
            Lua.SetTop(state, top);
        }
    }

    void Close()
    {
        _guard.Dispose();
        Lua.Close(_main);
        _handle.Free();
    }

    static int LoadModule(ScriptHost host, nint state)
    {
        string name = Lua.ToText(state, 1);
        foreach (var loader in host._loaders)
        {
            if (loader(name) is not { } text)
                continue;
            Lua.Push(state, text.AsSpan().StartsWith(Encoding.UTF8.Preamble) ? text.AsSpan(Encoding.UTF8.Preamble.Length) : text);
            return 1;
        }
        return 0;
    }

    static int FindClass(ScriptHost host, nint state)
    {
        if (host.Classes.Find(Lua.ToText(state, 1)) is not { } type)
            return 0;
        host.Objects.Push(state, type);
        return 1;
    }

    static int Switch(ScriptHost host, nint state)
    {
        host._guard.Switch(Lua.ToThread(state, 1));
        return 0;
    }

    static int Exists(ScriptHost host, nint state)
    {
        Lua.Push(state, Lua.Type(state, 1) == LuaType.Userdata ? Crossing.ReadNative(host, state, 1) != null : Lua.Type(state, 1) > LuaType.Nil);
        return 1;
    }

    static int Print(ScriptHost host, nint state)
    {
        var line = new StringBuilder();
        for (int i = 1; i <= Lua.Top(state); i++)
            line.Append(i > 1 ? "\t" : "").Append(TextOf(host, state, i));
        Log.Info(line.ToString());
        return 0;
    }

    static int Text(ScriptHost host, nint state)
    {
        Lua.Push(state, TextOf(host, state, 1));
        return 1;
    }

    static int Same(ScriptHost host, nint state)
    {
        Lua.Push(state, Equals(Crossing.ReadNative(host, state, 1), Crossing.ReadNative(host, state, 2)));
        return 1;
    }

    static string TextOf(ScriptHost host, nint state, int index) => Lua.Type(state, index) switch
    {
        LuaType.String or LuaType.Number => Lua.ToText(state, index),
        LuaType.Boolean => Lua.ToBoolean(state, index) ? "true" : "false",
        LuaType.Userdata when Crossing.ReadNative(host, state, index) is { } obj => obj is Type type ? Crossing.NameOf(type) : obj.ToString() ?? "",
        _ => Crossing.Describe(host, state, index),
    };

    sealed class NativeEntry(Func<NativeCall> make, string name, int before)
    {
        public NativeCall? Call;

        public Func<NativeCall> Make => make;

        public string Name => name;

        public int Before => before;
    }
}
