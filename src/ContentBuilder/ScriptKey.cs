using System.Security.Cryptography;

namespace Oxnyl.ContentBuilder;

/// <summary>
/// The key of scripts and version record. A release sets it in OXNYL_SCRIPT_KEY (16, 24 or 32 characters); otherwise each checkout makes its own.
/// </summary>
static class ScriptKey
{
    public static string ReadOrCreate(string path)
    {
        if (Environment.GetEnvironmentVariable("OXNYL_SCRIPT_KEY") is { Length: > 0 } set)
            return set.Length is 16 or 24 or 32 ? set : throw new InvalidOperationException("OXNYL_SCRIPT_KEY has 16, 24 or 32 characters");
        if (!File.Exists(path))
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllText(path, RandomNumberGenerator.GetHexString(32, lowercase: true));
        }
        return File.ReadAllText(path);
    }
}
