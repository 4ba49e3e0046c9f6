using System.Globalization;
using System.Text.Json;

namespace Oxnyl.Engine;

/// <summary>
/// Small values that last from one start to the next. Each change is written at once under a lock and on top of what the file holds by then,
/// so that two running copies of the program lose nothing of each other's.
/// </summary>
public sealed class Preferences
{
    readonly string _path;
    Dictionary<string, string> _values = [];

    public Preferences(string path)
    {
        _path = path;
        Reload();
    }

    /// <summary>A value that a script has set to nothing counts as none.</summary>
    public string GetString(string key, string otherwise = "") => _values.GetValueOrDefault(key) ?? otherwise;

    public int GetInt(string key, int otherwise = 0) =>
        _values.TryGetValue(key, out string? text) && int.TryParse(text, CultureInfo.InvariantCulture, out int value) ? value : otherwise;

    public void Set(string key, string value) => Change(values => values[key] = value);

    public void Set(string key, int value) => Set(key, value.ToString(CultureInfo.InvariantCulture));

    public void Delete(string key) => Change(values => values.Remove(key));

    /// <summary>Sets several values in one step: they are saved together, or nothing changes.</summary>
    public bool TrySet(params (string Key, string Value)[] changed) => TrySave(values => Array.ForEach(changed, one => values[one.Key] = one.Value));

    /// <summary>Takes over what other copies of the program have changed.</summary>
    /// <returns>False when the file is there, but cannot be read.</returns>
    public bool Reload()
    {
        try
        {
            if (File.Exists(_path))
                _values = Read();
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The settings cannot be read: {e.Message}");
            return false;
        }
    }

    void Change(Action<Dictionary<string, string>> change)
    {
        // What cannot be saved still holds for this run.
        if (!TrySave(change))
            change(_values);
    }

    bool TrySave(Action<Dictionary<string, string>> change)
    {
        try
        {
            using var held = FileLock.Take(_path + ".lock");
            var values = Read();
            change(values);
            PrivateFile.Write(_path, JsonSerializer.SerializeToUtf8Bytes(values));
            _values = values;
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The settings cannot be saved: {e.Message}");
            return false;
        }
    }

    Dictionary<string, string> Read()
    {
        try
        {
            return PrivateFile.Read(_path) is { } bytes ? JsonSerializer.Deserialize<Dictionary<string, string>>(bytes) ?? [] : [];
        }
        catch (JsonException e)
        {
            Log.Error($"{_path} is damaged and begins anew: {e.Message}");
            return [];
        }
    }
}
