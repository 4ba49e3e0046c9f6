/*
 * Stores each slow result in a file named by a hash of the source's bytes, the converting module's
 * version and the ending, so a change to any of them leads to a fresh conversion. GetOrConvert
 * also notes the paths of this run; DropUnused deletes all others, so it must come after the last
 * conversion.
 */
using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;

namespace Oxnyl.ContentBuilder;

/// <summary>Keeps slow conversions from one build to the next, by the source's content and the version of the code that does the work.</summary>
sealed class ConversionCache(string folder)
{
    /// <summary>By path in the folder. Drawings of the same content are converted once.</summary>
    readonly ConcurrentDictionary<string, Lazy<(byte[] Bytes, string Settings)>> _used = [];

    public (byte[] Bytes, string Settings) GetOrConvert(SourceFile file, Converter converter, string key)
    {
        var source = File.ReadAllBytes(file.FullPath);
        // The key is not part of the hashed name, so a converter whose result depends on it must
        // have no SlowPart, as with ".lua".
        if (converter.SlowPart is not { } slowPart)
            return converter.Convert(source, key);
        Directory.CreateDirectory(folder);
        byte[] version = slowPart.Module.ModuleVersionId.ToByteArray();
        string name = Convert.ToHexString(SHA256.HashData([.. source, .. version, .. Encoding.UTF8.GetBytes(file.Ending)]));
        string path = Path.Combine(folder, name);
        // Threads may race to add a Lazy, but only the stored one runs, so each path is converted
        // and written once.
        return _used.GetOrAdd(path, _ => new(() => ReadOrConvert(path, () => converter.Convert(source, key)))).Value;
    }

    static (byte[] Bytes, string Settings) ReadOrConvert(string path, Func<(byte[] Bytes, string Settings)> convert)
    {
        if (File.Exists(path))
        {
            using var reader = new BinaryReader(File.OpenRead(path));
            string settings = reader.ReadString();
            return (reader.ReadBytes((int)(reader.BaseStream.Length - reader.BaseStream.Position)), settings);
        }
        var result = convert();
        using (var writer = new BinaryWriter(File.Create(path + ".new")))
        {
            writer.Write(result.Settings);
            writer.Write(result.Bytes);
        }
        // Moving the finished file keeps a half-written one from being read as a result.
        File.Move(path + ".new", path, overwrite: true);
        return result;
    }

    public void DropUnused()
    {
        if (!Directory.Exists(folder))
            return;
        foreach (string path in Directory.EnumerateFiles(folder))
        {
            if (!_used.ContainsKey(path))
                File.Delete(path);
        }
    }
}
