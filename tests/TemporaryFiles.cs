using System.Runtime.CompilerServices;

namespace Oxnyl.Tests;

/// <summary>All temporary files of a test process lie in one folder, which goes when the process ends. What a killed one has left goes when the next starts.</summary>
static class TemporaryFiles
{
    const string Mark = "in-use";

    [ModuleInitializer]
    internal static void Gather()
    {
        string all = Directory.CreateDirectory(Path.Combine(Path.GetTempPath(), "oxnyl-tests")).FullName;
        foreach (string left in Directory.GetDirectories(all))
            Remove(left);
        string own = Directory.CreateDirectory(Path.Combine(all, Path.GetRandomFileName())).FullName;
        var mark = new FileStream(Path.Combine(own, Mark), FileMode.Create, FileAccess.Write, FileShare.None);
        Environment.SetEnvironmentVariable(OperatingSystem.IsWindows() ? "TMP" : "TMPDIR", own);
        AppDomain.CurrentDomain.ProcessExit += (_, _) =>
        {
            mark.Dispose();
            Remove(own);
        };
    }

    /// <summary>Only what no process holds any more.</summary>
    static void Remove(string folder)
    {
        try
        {
            File.Open(Path.Combine(folder, Mark), FileMode.Open, FileAccess.Write, FileShare.None).Dispose();
            Directory.Delete(folder, recursive: true);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
        }
    }
}
