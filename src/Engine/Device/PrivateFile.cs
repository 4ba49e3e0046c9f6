namespace Oxnyl.Engine;

/// <summary>
/// Files that only their owner reads, and that are never half written. Other programs, such as virus scanners, may hold one for a moment: that is waited
/// for, up to a second.
/// </summary>
static class PrivateFile
{
    /// <summary>Null when there is none.</summary>
    public static byte[]? Read(string path)
    {
        byte[]? bytes = null;
        Insist(() => bytes = File.Exists(path) ? File.ReadAllBytes(path) : null);
        return bytes;
    }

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
        Insist(() => File.Move(half, path, overwrite: true));
    }

    static void Insist(Action access)
    {
        for (int attempt = 0; ; attempt++)
        {
            try
            {
                access();
                return;
            }
            // Elsewhere than on Windows it is no other program that denies access, but the owner, for good.
            catch (Exception e) when (attempt < 100 && (e is IOException || (e is UnauthorizedAccessException && OperatingSystem.IsWindows())))
            {
                Thread.Sleep(10);
            }
        }
    }
}
