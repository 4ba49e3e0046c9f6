namespace Oxnyl.ContentBuilder;

/// <summary>The paths that tables may name although there is no such asset yet. The list only shrinks: an entry that excuses nothing is a mistake.</summary>
sealed class PathsToCome
{
    readonly string _file;
    readonly List<string> _errors;
    readonly List<(string Path, int Line)> _entries;
    readonly HashSet<string> _needed = new(StringComparer.OrdinalIgnoreCase);

    public PathsToCome(string content, List<string> errors)
    {
        (_file, _errors) = (Path.Combine(content, "to-come.txt"), errors);
        string[] lines = File.Exists(_file) ? File.ReadAllLines(_file) : [];
        _entries = [.. lines.Select((text, index) => (Path: text.Trim(), index + 1)).Where(entry => entry.Path is not ("" or ['#', ..]))];
    }

    public bool Excuses(string path)
    {
        _needed.Add(path);
        return _entries.Exists(entry => entry.Path.Equals(path, StringComparison.OrdinalIgnoreCase));
    }

    public void ReportTheRest()
    {
        foreach (var (path, line) in _entries.Where(entry => !_needed.Contains(entry.Path)))
            _errors.Add($"{_file}({line}): error: \"{path}\" is there by now, or no table names it any more: delete this line");
    }
}
