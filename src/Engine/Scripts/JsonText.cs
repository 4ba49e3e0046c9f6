/*
 * Converts between JSON text and Lua values on the stack. Marks, Null, Encode and Decode find
 * their arguments from index 1 and return how many results they pushed. Decode walks the tokens
 * with the recursive PushValue, while Encode recurses through Write and WriteTable. Both
 * directions share two conventions: a null pointer stands for JSON null, and two metatables kept
 * in the registry mark tables as arrays or objects, so that a decoded empty list is written as a
 * list again.
 */
using System.Buffers;
using System.Globalization;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Oxnyl.Engine;

/// <summary>JSON text from and to script values: the native half of the module "rapidjson".</summary>
static class JsonText
{
    /// <summary>
    /// Bounds the recursion both ways, as PushValue and Write call themselves for nested values.
    /// Encoding accepts 128 tables inside each other and refuses the next.
    /// </summary>
    const int MostLevels = 128;

    /// <summary>The metatables that tell an empty list from an empty object.</summary>
    public static int Marks(ScriptHost host, nint state)
    {
        // The order of the pushes is the order of the results: the array mark, then the object
        // mark.
        Lua.RawGet(state, Lua.Registry, RegistrySlot.JsonArray);
        Lua.RawGet(state, Lua.Registry, RegistrySlot.JsonObject);
        return 2;
    }

    /// <summary>
    /// Nil cannot be stored in a Lua table, so null needs a value of its own. PushValue pushes the
    /// same pointer and Write turns it back into null.
    /// </summary>
    public static int Null(ScriptHost host, nint state)
    {
        Lua.PushPointer(state, 0);
        return 1;
    }

    /// <summary>Arguments: value, pretty, sorted keys, empty tables as lists.</summary>
    public static int Encode(ScriptHost host, nint state)
    {
        var text = new ArrayBufferWriter<byte>();
        var options = new JsonWriterOptions
        {
            Indented = Lua.ToBoolean(state, 2),
            IndentSize = 4,
            Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
            MaxDepth = MostLevels,
        };
        // The writer must be disposed before the text is read, since that flushes what it still
        // buffers. Arguments that were left out read as false.
        using (var writer = new Utf8JsonWriter(text, options))
            Write(host, state, 1, writer, Lua.ToBoolean(state, 3), Lua.ToBoolean(state, 4), 0);
        Lua.Push(state, text.WrittenSpan);
        return 1;
    }

    /// <summary>Answers the value, or nil and what is wrong with the text.</summary>
    public static int Decode(ScriptHost host, nint state)
    {
        if (Lua.Type(state, 1) != LuaType.String)
            throw new CrossingException(1, $"string expected, got {Crossing.Describe(host, state, 1)}");
        // The reader works directly on Lua's memory, so the string has to stay at index 1 until
        // decoding ends.
        var reader = new Utf8JsonReader(Lua.ToBytes(state, 1), new JsonReaderOptions { MaxDepth = MostLevels });
        try
        {
            reader.Read();
            PushValue(state, ref reader);
            // Reading on to the end makes text after the value, as in "{} x", raise an exception
            // instead of being ignored.
            while (reader.Read()) { }
            return 1;
        }
        // The reader has another exception for letters that are none.
        catch (Exception e) when (e is JsonException or InvalidOperationException)
        {
            // Drops tables left half built, so that nil and the message are the two values on top.
            Lua.SetTop(state, 1);
            Lua.PushNil(state);
            Lua.Push(state, e.Message);
            return 2;
        }
    }

    /// <summary>
    /// On entry the reader stands on the first token of a value, on return on its last, and the
    /// stack has grown by one. The reader is a struct and goes by reference, or the caller would
    /// lose the progress made in nested values.
    /// </summary>
    static void PushValue(nint state, ref Utf8JsonReader reader)
    {
        Lua.CheckStack(state, 10);
        switch (reader.TokenType)
        {
            case JsonTokenType.StartArray:
                Lua.NewTable(state, 0, 0);
                // Items count from 1 as in Lua. A null item is stored as a pointer, so [1,null,3]
                // keeps its length of 3.
                for (int i = 1; reader.Read() && reader.TokenType != JsonTokenType.EndArray; i++)
                {
                    PushValue(state, ref reader);
                    Lua.RawSet(state, -2, i);
                }
                Mark(state, RegistrySlot.JsonArray);
                break;
            case JsonTokenType.StartObject:
                Lua.NewTable(state, 0, 0);
                while (reader.Read() && reader.TokenType != JsonTokenType.EndObject)
                {
                    Lua.Push(state, reader.GetString()!);
                    reader.Read();
                    PushValue(state, ref reader);
                    // Takes the key and value off the stack; when a name occurs twice, the later
                    // value replaces the earlier.
                    Lua.RawSet(state, -3);
                }
                Mark(state, RegistrySlot.JsonObject);
                break;
            case JsonTokenType.String: Lua.Push(state, reader.GetString()!); break;
            // 5 becomes a Lua integer, while 5.0, 1e3 and numbers beyond 64 bits fail this test
            // and become floats.
            case JsonTokenType.Number when reader.TryGetInt64(out long whole): Lua.Push(state, whole); break;
            case JsonTokenType.Number: Lua.Push(state, reader.GetDouble()); break;
            case JsonTokenType.True: Lua.Push(state, true); break;
            case JsonTokenType.False: Lua.Push(state, false); break;
            default: Lua.PushPointer(state, 0); break;
        }
    }

    /// <summary>
    /// Expects the table on top and leaves it there, as setting the metatable pops it.
    /// </summary>
    static void Mark(nint state, int slot)
    {
        Lua.RawGet(state, Lua.Registry, slot);
        Lua.SetMetatable(state, -2);
    }

    /// <summary>
    /// The index must be absolute, because WriteTable pushes keys and values while it still uses
    /// it.
    /// </summary>
    static void Write(ScriptHost host, nint state, int index, Utf8JsonWriter writer, bool isSorted, bool emptyIsList, int level)
    {
        switch (Lua.Type(state, index))
        {
            case LuaType.None or LuaType.Nil or LuaType.LightUserdata: writer.WriteNullValue(); break;
            case LuaType.Boolean: writer.WriteBooleanValue(Lua.ToBoolean(state, index)); break;
            case LuaType.String: writer.WriteStringValue(Lua.ToBytes(state, index)); break;
            case LuaType.Number when Lua.IsInteger(state, index): writer.WriteNumberValue(Crossing.ToInteger(state, index)); break;
            case LuaType.Number: WriteFraction(state, index, writer); break;
            case LuaType.Table when level < MostLevels: WriteTable(host, state, index, writer, isSorted, emptyIsList, level + 1); break;
            case LuaType.Table: throw new CrossingException(0, $"the table is nested deeper than {MostLevels} levels");
            default: throw new CrossingException(0, $"JSON has no form for {Crossing.Describe(host, state, index)}");
        }
    }

    /// <summary>
    /// 3.0 is written as "3.0", which PushValue does not take for an integer; 0.5 goes the ordinary
    /// way. NaN and the infinities throw.
    /// </summary>
    static unsafe void WriteFraction(nint state, int index, Utf8JsonWriter writer)
    {
        double value = Lua.ToNumber(state, index, null);
        if (!double.IsFinite(value))
            throw new CrossingException(0, $"JSON has no form for {value}");
        // A script's float stays one when it is read back.
        if (value == Math.Floor(value) && Math.Abs(value) < 1e15)
            writer.WriteRawValue($"{value:0.0}");
        else
            writer.WriteNumberValue(value);
    }

    static void WriteTable(ScriptHost host, nint state, int index, Utf8JsonWriter writer, bool isSorted, bool emptyIsList, int level)
    {
        Lua.CheckStack(state, 10);
        var keys = ReadKeys(host, state, index);
        long length = (long)Lua.RawLength(state, index);
        // Three keys and length 3 make a list; an extra named key makes 4 against 3, hence an
        // object. A mark overrides this count, and an unmarked empty table follows the caller's
        // choice.
        bool isList = keys.Count == length && (length > 0 || emptyIsList);
        if (IsMarked(state, index, RegistrySlot.JsonArray) || isList && !IsMarked(state, index, RegistrySlot.JsonObject))
        {
            writer.WriteStartArray();
            for (long i = 1; i <= length; i++)
            {
                Lua.RawGet(state, index, i);
                WriteTop();
            }
            writer.WriteEndArray();
            return;
        }
        // Lua walks a table in no fixed order, so sorting makes the output repeatable. Numbers
        // sort by their text: 1, 10, 2.
        if (isSorted)
            keys.Sort(static (a, b) => string.CompareOrdinal(a.ToString(), b.ToString()));
        writer.WriteStartObject();
        foreach (object key in keys)
        {
            writer.WritePropertyName(string.Create(CultureInfo.InvariantCulture, $"{key}"));
            // The name is written as text, but the lookup needs the key in its own type, as 1 and
            // "1" are different keys in Lua. RawGet then replaces the key with its value.
            Crossing.PushAny(key, host, state);
            Lua.RawGet(state, index);
            WriteTop();
        }
        writer.WriteEndObject();

        void WriteTop()
        {
            Write(host, state, Lua.Top(state), writer, isSorted, emptyIsList, level);
            Lua.Pop(state);
        }
    }

    static List<object> ReadKeys(ScriptHost host, nint state, int index)
    {
        var keys = new List<object>();
        Lua.PushNil(state);
        while (Lua.Next(state, index))
        {
            // Removes the value but leaves the key, from which Next continues. ReadAny reads a
            // number without turning it into text, which would upset the walk.
            Lua.Pop(state);
            keys.Add(Lua.Type(state, -1) is LuaType.String or LuaType.Number
                ? Crossing.ReadAny(host, state, -1)!
                : throw new CrossingException(0, $"JSON has no form for a key that is a {Crossing.Describe(host, state, -1)}"));
        }
        return keys;
    }

    static bool IsMarked(nint state, int index, int slot)
    {
        // Nothing was pushed in this case, so there is nothing to pop.
        if (!Lua.PushMetatable(state, index))
            return false;
        Lua.RawGet(state, Lua.Registry, slot);
        bool isSame = Lua.RawEqual(state, -1, -2) != 0;
        Lua.Pop(state, 2);
        return isSame;
    }
}
