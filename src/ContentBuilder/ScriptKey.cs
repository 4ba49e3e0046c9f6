using System.Security.Cryptography;
using System.Text;

namespace Oxnyl.ContentBuilder;

/// <summary>
/// The key of scripts and version record. A release sets it in OXNYL_SCRIPT_KEY (16, 24 or 32 letters and digits); otherwise each checkout makes its own.
/// </summary>
static class ScriptKey
{
    const string Variable = "OXNYL_SCRIPT_KEY";

    /// <exception cref="InvalidOperationException">The key has the wrong length.</exception>
    public static string ReadOrCreate(string path)
    {
        if (Environment.GetEnvironmentVariable(Variable) is { Length: > 0 } set)
            return Check(set, Variable);
        if (!File.Exists(path))
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllText(path, RandomNumberGenerator.GetHexString(32, lowercase: true));
        }
        // Whoever has written it by hand may have ended the line.
        return Check(File.ReadAllText(path).Trim(), path);
    }

    static string Check(string key, string origin) => Encoding.UTF8.GetByteCount(key) is 16 or 24 or 32
        ? key
        : throw new InvalidOperationException($"The key in {origin} has {key.Length} characters: it must have 16, 24 or 32 letters and digits");
}
