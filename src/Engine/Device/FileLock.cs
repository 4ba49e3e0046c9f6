namespace Oxnyl.Engine;

/// <summary>Keeps other copies of the program out while a file is read and written.</summary>
public static class FileLock
{
    /// <summary>Null while another one holds it. Where the file cannot be made, nobody writes either: there is nothing to wait for.</summary>
    /// <param name="path">A file for this alone.</param>
    /// <param name="isShared">Several may hold it like this at a time.</param>
    public static IDisposable? TryTake(string path, bool isShared = false)
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            return new FileStream(path, FileMode.OpenOrCreate, FileAccess.Read, isShared ? FileShare.Read : FileShare.None);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return e is IOException && File.Exists(path) ? null : Stream.Null;
        }
    }

    /// <summary>The same, but waits up to a second for the other one to end.</summary>
    /// <exception cref="IOException">It has not.</exception>
    internal static IDisposable Take(string path)
    {
        for (int attempt = 0; attempt < 200; attempt++)
        {
            if (TryTake(path) is { } held)
                return held;
            Thread.Sleep(5);
        }
        throw new IOException($"Another copy of the program holds {path}");
    }
}
