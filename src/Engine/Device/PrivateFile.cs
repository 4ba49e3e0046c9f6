namespace Oxnyl.Engine;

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
