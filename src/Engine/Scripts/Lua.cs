using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

namespace Oxnyl.Engine;

enum LuaType
{
    None = -1,
    Nil,
    Boolean,
    LightUserdata,
    Number,
    String,
    Table,
    Function,
    Userdata,
    Thread,
}

/// <summary>
/// The functions of the Lua library that the border uses. Only such as raise no error are called outside of <see cref="Call"/>: an error leaves
/// the library by a long jump, which must never cross managed frames. Those that neither allocate nor call back go without the usual
/// preparations for the garbage collector.
/// </summary>
static unsafe partial class Lua
{
    const string Library = "lua54";

    public const int Registry = -1_001_000;

    const int EachStep = 1 << 3;
    const int GcCollect = 2;
    const int GcCount = 3;

    /// <summary>In the message of a script that was stopped, in place of a reason.</summary>
    public const string StoppedMark = "\u0003";

    static readonly nint _raise = NativeLibrary.GetExport(NativeLibrary.Load(Library, typeof(Lua).Assembly, null), "luaL_error");

    /// <summary>The index of a value that a native function carries with it.</summary>
    public static int Carried(int number) => Registry - number;

    [LibraryImport(Library, EntryPoint = "luaL_newstate")]
    public static partial nint NewState();

    [LibraryImport(Library, EntryPoint = "lua_close")]
    public static partial void Close(nint state);

    [LibraryImport(Library, EntryPoint = "luaL_openlibs")]
    public static partial void OpenLibraries(nint state);

    [LibraryImport(Library, EntryPoint = "lua_gc")]
    private static partial int Gc(nint state, int what);

    [LibraryImport(Library, EntryPoint = "luaL_loadbufferx", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int LoadBuffer(nint state, byte* text, nuint length, string name, string mode);

    [LibraryImport(Library, EntryPoint = "lua_pcallk")]
    private static partial int ProtectedCall(nint state, int arguments, int results, int handler, nint context, nint continuation);

    [LibraryImport(Library, EntryPoint = "lua_sethook")]
    private static partial void SetHook(nint state, nint hook, int mask, int steps);

    [LibraryImport(Library, EntryPoint = "luaL_where")]
    private static partial void PushPlace(nint state, int level);

    [LibraryImport(Library, EntryPoint = "lua_gettop"), SuppressGCTransition]
    public static partial int Top(nint state);

    [LibraryImport(Library, EntryPoint = "lua_settop"), SuppressGCTransition]
    public static partial void SetTop(nint state, int index);

    [LibraryImport(Library, EntryPoint = "lua_absindex"), SuppressGCTransition]
    public static partial int AbsoluteIndex(nint state, int index);

    [LibraryImport(Library, EntryPoint = "lua_checkstack"), SuppressGCTransition]
    public static partial int CheckStack(nint state, int more);

    [LibraryImport(Library, EntryPoint = "lua_rotate"), SuppressGCTransition]
    private static partial void Rotate(nint state, int index, int steps);

    [LibraryImport(Library, EntryPoint = "lua_type"), SuppressGCTransition]
    public static partial LuaType Type(nint state, int index);

    [LibraryImport(Library, EntryPoint = "lua_isinteger"), SuppressGCTransition]
    private static partial int IsIntegerFlag(nint state, int index);

    [LibraryImport(Library, EntryPoint = "lua_toboolean"), SuppressGCTransition]
    private static partial int ToBooleanFlag(nint state, int index);

    [LibraryImport(Library, EntryPoint = "lua_tointegerx"), SuppressGCTransition]
    public static partial long ToInteger(nint state, int index, int* ok);

    [LibraryImport(Library, EntryPoint = "lua_tonumberx"), SuppressGCTransition]
    public static partial double ToNumber(nint state, int index, int* ok);

    [LibraryImport(Library, EntryPoint = "lua_tolstring")]
    private static partial byte* ToStringPointer(nint state, int index, nuint* length);

    [LibraryImport(Library, EntryPoint = "lua_touserdata"), SuppressGCTransition]
    public static partial void* ToUserdata(nint state, int index);

    [LibraryImport(Library, EntryPoint = "lua_tothread"), SuppressGCTransition]
    public static partial nint ToThread(nint state, int index);

    [LibraryImport(Library, EntryPoint = "lua_rawlen"), SuppressGCTransition]
    public static partial ulong RawLength(nint state, int index);

    [LibraryImport(Library, EntryPoint = "lua_rawequal"), SuppressGCTransition]
    public static partial int RawEqual(nint state, int a, int b);

    [LibraryImport(Library, EntryPoint = "lua_pushvalue"), SuppressGCTransition]
    public static partial void PushCopy(nint state, int index);

    [LibraryImport(Library, EntryPoint = "lua_pushnil"), SuppressGCTransition]
    public static partial void PushNil(nint state);

    [LibraryImport(Library, EntryPoint = "lua_pushinteger"), SuppressGCTransition]
    public static partial void Push(nint state, long value);

    [LibraryImport(Library, EntryPoint = "lua_pushnumber"), SuppressGCTransition]
    public static partial void Push(nint state, double value);

    [LibraryImport(Library, EntryPoint = "lua_pushboolean"), SuppressGCTransition]
    private static partial void PushFlag(nint state, int value);

    [LibraryImport(Library, EntryPoint = "lua_pushlightuserdata"), SuppressGCTransition]
    public static partial void PushPointer(nint state, nint value);

    [LibraryImport(Library, EntryPoint = "lua_pushlstring")]
    private static partial byte* PushBytes(nint state, byte* text, nuint length);

    [LibraryImport(Library, EntryPoint = "lua_pushcclosure")]
    public static partial void PushFunction(nint state, delegate* unmanaged[Cdecl]<nint, int> function, int carried);

    [LibraryImport(Library, EntryPoint = "lua_newuserdatauv")]
    public static partial void* NewUserdata(nint state, nuint size, int values);

    [LibraryImport(Library, EntryPoint = "lua_createtable")]
    public static partial void NewTable(nint state, int items, int fields);

    [LibraryImport(Library, EntryPoint = "lua_rawget"), SuppressGCTransition]
    public static partial LuaType RawGet(nint state, int table);

    [LibraryImport(Library, EntryPoint = "lua_rawgeti"), SuppressGCTransition]
    public static partial LuaType RawGet(nint state, int table, long key);

    [LibraryImport(Library, EntryPoint = "lua_rawset")]
    public static partial void RawSet(nint state, int table);

    [LibraryImport(Library, EntryPoint = "lua_rawseti")]
    public static partial void RawSet(nint state, int table, long key);

    [LibraryImport(Library, EntryPoint = "lua_next")]
    private static partial int NextFlag(nint state, int table);

    [LibraryImport(Library, EntryPoint = "lua_getmetatable"), SuppressGCTransition]
    private static partial int MetatableFlag(nint state, int index);

    [LibraryImport(Library, EntryPoint = "lua_setmetatable"), SuppressGCTransition]
    public static partial int SetMetatable(nint state, int index);

    /// <summary>Script and line where the scripts that were last stopped had come to.</summary>
    public static string StoppedAt { get; private set; } = "";

    /// <summary>Makes a running script fail at its next steps; the one call that another thread may make.</summary>
    public static void Stop(nint state) => SetHook(state, (nint)(delegate* unmanaged[Cdecl]<nint, nint, void>)&NotePlace, EachStep, 1);

    /// <summary>The same for the script that had called a stopped one.</summary>
    public static void StopCaller(nint state) => SetHook(state, _raise, EachStep, 1);

    public static void AllowSteps(nint state) => SetHook(state, 0, 0, 0);

    /// <summary>
    /// The first step notes the place, the second raises the error. That hook is the library's own function, as no managed one may raise errors:
    /// it takes the hook's record, which begins with the event's number, for its message.
    /// </summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void NotePlace(nint state, nint record)
    {
        PushPlace(state, 0);
        StoppedAt = ToText(state, -1);
        Pop(state);
        SetHook(state, _raise, EachStep, 1);
    }

    public static int Kilobytes(nint state) => Gc(state, GcCount);

    public static void Collect(nint state) => Gc(state, GcCollect);

    public static bool IsInteger(nint state, int index) => IsIntegerFlag(state, index) != 0;

    public static bool ToBoolean(nint state, int index) => ToBooleanFlag(state, index) != 0;

    public static void Push(nint state, bool value) => PushFlag(state, value ? 1 : 0);

    public static bool Next(nint state, int table) => NextFlag(state, table) != 0;

    /// <summary>Pushes the metatable of a value, when it has one.</summary>
    public static bool PushMetatable(nint state, int index) => MetatableFlag(state, index) != 0;

    public static void Pop(nint state, int count = 1) => SetTop(state, -count - 1);

    /// <summary>Drops the value below the top one.</summary>
    public static void DropBelowTop(nint state)
    {
        Rotate(state, -2, 1);
        SetTop(state, -2);
    }

    /// <summary>The bytes of a string or number; valid while the value stays on the stack.</summary>
    public static ReadOnlySpan<byte> ToBytes(nint state, int index)
    {
        nuint length;
        var text = ToStringPointer(state, index, &length);
        return new ReadOnlySpan<byte>(text, (int)length);
    }

    public static string ToText(nint state, int index) => Encoding.UTF8.GetString(ToBytes(state, index));

    public static void Push(nint state, ReadOnlySpan<byte> bytes)
    {
        fixed (byte* first = bytes)
            PushBytes(state, first, (nuint)bytes.Length);
    }

    public static void Push(nint state, string text)
    {
        const int Short = 512;
        int most = Encoding.UTF8.GetMaxByteCount(text.Length);
        if (most > Short)
        {
            Push(state, Encoding.UTF8.GetBytes(text));
            return;
        }
        Span<byte> bytes = stackalloc byte[Short];
        Push(state, bytes[..Encoding.UTF8.GetBytes(text, bytes)]);
    }

    /// <summary>Turns source text into a function on the stack; compiled chunks are refused. False: the message is there instead.</summary>
    public static bool Load(nint state, ReadOnlySpan<byte> text, string name)
    {
        fixed (byte* first = text)
            return LoadBuffer(state, first, (nuint)text.Length, name, "t") == 0;
    }

    /// <summary>Calls the function below its arguments. False: the error value is on the stack instead of the results.</summary>
    public static bool Call(nint state, int arguments, int results) => ProtectedCall(state, arguments, results, 0, 0, 0) == 0;
}
