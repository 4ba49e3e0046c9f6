/*
 * Reads a cell by recursive descent, where the expected type rather than the text decides what
 * comes next. Read makes one reader for a cell, and its methods share the position in the text:
 * each starts there and leaves it behind what it has taken. ReadWhole handles the outermost level,
 * where brackets may be left out, ReadValue the levels below, and ReadWord the plain values. A
 * mistake at any depth leaves as a FormatException, which TableText reports with the line of the
 * row.
 */
using System.Globalization;

namespace Oxnyl.ContentBuilder;

/// <summary>
/// Reads the value of one cell. Lists are written <c>1, 2, 3</c>, records <c>{ItemId: 1, ItemNum: 5}</c>; a list within a record stands in
/// brackets. A record of a single column is written as that column's value. Texts that hold one of these signs stand in quotes.
/// </summary>
public sealed class CellReader
{
    readonly string _text;
    int _at;

    CellReader(string text) => _text = text;

    /// <exception cref="FormatException">The text is no such value; the message tells why.</exception>
    public static object Read(string text, Type type)
    {
        // A text that fills the cell is taken as it stands, with commas and even quotes kept;
        // quotes are only removed from texts within lists and records.
        if (type == typeof(string))
            return text;
        var reader = new CellReader(text);
        object value = reader.ReadWhole(type);
        return reader.Next() == '\0' ? value : throw new FormatException($"'{text[reader._at..]}' is too much");
    }

    /// <summary>Lists and records that fill the cell need no brackets.</summary>
    object ReadWhole(Type type)
    {
        if (type.IsArray)
            return ReadList(type.GetElementType()!, '\0');
        // The && binds first: a record of several columns goes to ReadValue only if it opens with
        // a brace. "ItemId: 1, ItemNum: 5" without braces falls through to ReadRecord, which then
        // ends with the text.
        if (!Columns.IsRecord(type) || Next() == '{' && Columns.Of(type).Length > 1)
            return ReadValue(type);
        // A single column is read as a whole cell too, so if it is a list, that list needs no
        // brackets here either.
        return Columns.Of(type) is [var only] ? Wrap(type, ReadWhole(only.FieldType)) : ReadRecord(type, '\0');
    }

    object ReadValue(Type type)
    {
        // Below the outermost level a list must show its ends, as its commas could not be told
        // from those of the list or record around it.
        if (type.IsArray)
        {
            Expect('[');
            return ReadList(type.GetElementType()!, ']');
        }
        if (!Columns.IsRecord(type))
            return ReadWord(type);
        if (Columns.Of(type) is [var only])
            return Wrap(type, ReadValue(only.FieldType));
        Expect('{');
        return ReadRecord(type, '}');
    }

    static object Wrap(Type type, object value)
    {
        object record = Activator.CreateInstance(type)!;
        Columns.Of(type)[0].SetValue(record, value);
        return record;
    }

    /// <summary>
    /// The end sign is a closing bracket, or zero for the end of the text. An empty list gives an
    /// array of length zero. After a comma a value is read in any case, so "1," fails for numbers,
    /// on an empty word.
    /// </summary>
    Array ReadList(Type type, char end)
    {
        var values = new List<object>();
        while (!Skip(end))
        {
            if (values.Count > 0)
                Expect(',');
            values.Add(ReadValue(type));
        }
        // The array gets the exact element type, because a field of type int[] would not accept an
        // object[].
        var array = Array.CreateInstance(type, values.Count);
        for (int i = 0; i < values.Count; i++)
            array.SetValue(values[i], i);
        return array;
    }

    object ReadRecord(Type type, char end)
    {
        // Columns that the text leaves out keep what the constructor gave them; those named may
        // come in any order.
        object record = Activator.CreateInstance(type)!;
        for (bool first = true; !Skip(end); first = false)
        {
            if (!first)
                Expect(',');
            string name = ReadWord();
            var column = Columns.Of(type).FirstOrDefault(field => field.Name == name) ??
                throw new FormatException($"there is no '{name}' here, but {string.Join(", ", Columns.Of(type).Select(field => field.Name))}");
            Expect(':');
            column.SetValue(record, ReadValue(column.FieldType));
        }
        return record;
    }

    object ReadWord(Type type)
    {
        string word = ReadWord();
        if (type == typeof(string))
            return word;
        if (type == typeof(int) && int.TryParse(word, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int number))
            return number;
        if (type == typeof(float) && float.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out float real))
            return real;
        if (type == typeof(bool) && word is "yes" or "no")
            return word == "yes";
        if (!type.IsEnum)
            throw new FormatException($"'{word}' is {(type == typeof(bool) ? "neither yes nor no" : type == typeof(int) ? "no whole number" : "no number")}");
        // Enum.Parse alone would also take numbers; IsDefined lets only declared names through, in
        // their exact case.
        return Enum.IsDefined(type, word) ? Enum.Parse(type, word) : throw new FormatException($"{type.Name} has no '{word}'");
    }

    string ReadWord()
    {
        int start;
        if (Next() == '"')
        {
            // In "a, b" with its quotes, start becomes 1 and the closing quote is found at 5; the
            // text between is returned and the position moves on to 6.
            start = ++_at;
            _at = _text.IndexOf('"', start);
            if (_at < 0)
                throw new FormatException("a quote is not closed");
            return _text[start.._at++];
        }
        // Blanks within a word stay and those after it are trimmed. The word may be empty, if a
        // sign or the end comes at once.
        start = _at;
        while (_at < _text.Length && !",:[]{}\"".Contains(_text[_at]))
            _at++;
        return _text[start.._at].TrimEnd();
    }

    /// <summary>The next sign that is no blank; zero at the end.</summary>
    char Next()
    {
        while (_at < _text.Length && _text[_at] == ' ')
            _at++;
        return _at < _text.Length ? _text[_at] : '\0';
    }

    /// <summary>
    /// Takes the sign if it comes next. A text that ends while a bracket is still open, like "[1,
    /// 2", fails here, which also keeps the loops of lists and records from running on.
    /// </summary>
    bool Skip(char sign)
    {
        char next = Next();
        if (next == '\0' && sign != '\0')
            throw new FormatException($"'{sign}' is missing at the end");
        if (next != sign)
            return false;
        // For the zero sign this steps one past the length, which Next allows for by comparing
        // with "<".
        _at++;
        return true;
    }

    void Expect(char sign)
    {
        if (Next() != sign)
            throw new FormatException($"'{sign}' is missing before '{_text[_at..]}'");
        _at++;
    }
}
