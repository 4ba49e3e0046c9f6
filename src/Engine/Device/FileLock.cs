namespace Oxnyl.Engine;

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
