using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;

namespace Oxnyl.ContentBuilder;

/// <summary>Keeps slow conversions from one build to the next, by the source's content and the version of this program.</summary>
sealed class ConversionCache(string folder)
{
    readonly ConcurrentDictionary<string, bool> _used = [];

    public (byte[] Bytes, string Settings) GetOrConvert(SourceFile file, Converter converter, string key)
    {
        var source = File.ReadAllBytes(file.FullPath);
        if (!converter.IsSlow)
            return converter.Convert(source, key);
        Directory.CreateDirectory(folder);
        string name = Convert.ToHexString(SHA256.HashData([.. source, .. converter.GetType().Module.ModuleVersionId.ToByteArray(), .. Encoding.UTF8.GetBytes(file.Ending)]));
        string path = Path.Combine(folder, name);
        _used[path] = true;
        if (File.Exists(path))
        {
            using var reader = new BinaryReader(File.OpenRead(path));
            string settings = reader.ReadString();
            return (reader.ReadBytes((int)(reader.BaseStream.Length - reader.BaseStream.Position)), settings);
        }
        var result = converter.Convert(source, key);
        using (var writer = new BinaryWriter(File.Create(path + ".new")))
        {
            writer.Write(result.Settings);
            writer.Write(result.Bytes);
        }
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
