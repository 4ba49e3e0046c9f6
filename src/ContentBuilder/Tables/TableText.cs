using System.Reflection;

namespace Oxnyl.ContentBuilder;

/// <summary>
/// Records as text. A heading names the columns of the records below it, one a line, with bars between the cells; an empty cell keeps the
/// column's default. Lines like <c>Camp = Enemy</c> above it hold for all of these. A heading such as "Chs, Eng" fills two columns alike.
/// "#" begins a comment; within a cell "\n" starts a new line and "\|" is a bar.
/// </summary>
public sealed class TableText
{
    readonly List<(FieldInfo Column, object Value)> _common = [];
    readonly List<string> _errors;
    List<(FieldInfo Column, object Value)> _rowStart = [];
    FieldInfo[][]? _heading;
    int _line;

    public TableText(string file, string[] lines, Type rowType, List<string> errors)
    {
        File = file;
        RowType = rowType;
        _errors = errors;
        foreach (string line in lines)
        {
            _line++;
            if (line.AsSpan().Trim() is not ("" or ['#', ..]))
                ReadLine(line);
        }
    }

    public string File { get; }

    public Type RowType { get; }

    public List<(object Row, int Line)> Rows { get; } = [];

    public void Report(int line, string message) => _errors.Add($"{File}({line}): error: {message}");

    void ReadLine(string line)
    {
        string[] cells = [.. line.Replace("\\|", "\0").Split('|').Select(cell => cell.Trim().Replace('\0', '|').Replace("\\n", "\n"))];
        if (cells[0].Length > 0 && (char.IsDigit(cells[0][0]) || cells[0][0] == '-'))
            ReadRow(cells);
        else if (line.Split('=', 2) is [var name, var value] && !name.Contains('|'))
            ReadCommon(name.Trim(), value.Trim());
        else
            ReadHeading(cells);
    }

    void ReadCommon(string name, string cell)
    {
        if (Find(name) is { } column)
            Read(cell, column, value => _common.Add((column, value)));
    }

    void ReadHeading(string[] cells)
    {
        _heading = [.. cells.Select(cell => cell.Split(',', StringSplitOptions.TrimEntries).Select(Find).OfType<FieldInfo>().ToArray())];
        _rowStart = [.. _common];
        _common.Clear();
    }

    void ReadRow(string[] cells)
    {
        if (_heading == null || cells.Length > _heading.Length)
        {
            Report(_line, _heading == null ? "a row needs a heading above it" : $"{cells.Length} cells, but only {_heading.Length} columns");
            return;
        }
        object row = Activator.CreateInstance(RowType)!;
        foreach (var (column, value) in _rowStart)
            column.SetValue(row, value);
        for (int i = 0; i < cells.Length; i++)
        {
            foreach (var column in _heading[i])
            {
                if (cells[i].Length > 0)
                    Read(cells[i], column, value => column.SetValue(row, value));
            }
        }
        Rows.Add((row, _line));
    }

    void Read(string cell, FieldInfo column, Action<object> use)
    {
        try
        {
            use(CellReader.Read(cell, column.FieldType));
        }
        catch (FormatException e)
        {
            Report(_line, $"{column.Name}: {e.Message}");
        }
    }

    FieldInfo? Find(string name)
    {
        var column = Columns.Of(RowType).FirstOrDefault(column => column.Name == name);
        if (column == null)
            Report(_line, $"{RowType.Name} has no column '{name}'");
        return column;
    }
}
