using System.Globalization;
using System.Text.Json;

namespace Oxnyl.Engine;

/// <summary>
/// Small values that last from one start to the next. Each change is written at once under a lock and on top of what the file holds by then,
/// so that two running copies of the program lose nothing of each other's.
/// </summary>
public sealed class Preferences(string path)
{
    readonly string _path = path;
    Dictionary<string, string> _values = Read(path);

    public string GetString(string key, string otherwise = "") => _values.GetValueOrDefault(key, otherwise);

    public int GetInt(string key, int otherwise = 0) =>
        _values.TryGetValue(key, out string? text) && int.TryParse(text, CultureInfo.InvariantCulture, out int value) ? value : otherwise;

    public bool Has(string key) => _values.ContainsKey(key);

    public void Set(string key, string value) => Change(values => values[key] = value);

    public void Set(string key, int value) => Set(key, value.ToString(CultureInfo.InvariantCulture));

    public void Delete(string key) => Change(values => values.Remove(key));

    /// <summary>Takes over what other copies of the program have changed.</summary>
    public void Reload()
    {
        if (File.Exists(_path))
            _values = Read(_path);
    }

    void Change(Action<Dictionary<string, string>> change)
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(_path)!);
            using var held = FileLock.Take(_path + ".lock");
            _values = Read(_path);
            change(_values);
            PrivateFile.Write(_path, JsonSerializer.SerializeToUtf8Bytes(_values));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // The value still holds for this run.
            change(_values);
            Log.Error($"The settings cannot be saved: {e.Message}");
        }
    }

    static Dictionary<string, string> Read(string path)
    {
        try
        {
            return File.Exists(path) ? JsonSerializer.Deserialize<Dictionary<string, string>>(File.ReadAllBytes(path)) ?? [] : [];
        }
        catch (Exception e) when (e is JsonException or IOException or UnauthorizedAccessException)
        {
            Log.Error($"{path} is damaged and begins anew: {e.Message}");
            return [];
        }
    }
}

/// <summary>Keeps other copies of the program out while a file is read and written.</summary>
public static class FileLock
{
    /// <summary>Null while another one holds it. Where the file cannot be made, nobody writes either: there is nothing to wait for.</summary>
    public static IDisposable? TryTake(string path)
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            return new FileStream(path, FileMode.OpenOrCreate, FileAccess.Read, FileShare.None);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return e is IOException && File.Exists(path) ? null : Stream.Null;
        }
    }

    internal static FileStream Take(string path)
    {
        for (int attempt = 0; ; attempt++)
        {
            try
            {
                return new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException) when (attempt < 200)
            {
                Thread.Sleep(5);
            }
        }
    }
}

/// <summary>Files that only their owner reads, and that are never half written.</summary>
static class PrivateFile
{
    public static void Write(string path, ReadOnlySpan<byte> bytes)
    {
        string half = path + ".new";
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using (var file = new FileStream(half, options))
        {
            file.Write(bytes);
            file.Flush(flushToDisk: true);
        }
        File.Move(half, path, overwrite: true);
    }
}
