using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Oxnyl.Engine;

/// <summary>
/// One entry of a bundle file: its project path in lower case, the settings that its kind understands, and where its bytes lie, with the
/// first half of their MD5 sum.
/// </summary>
public sealed record BundleEntry(string Name, string Settings, long Offset, int Length, ulong Checksum);

/// <summary>The file form of bundles: a mark, the table of entries, then their bytes one after another.</summary>
public static class BundleFile
{
    const int Mark = 0x3142584f;

    public static void Write(string path, IEnumerable<(string Name, string Settings, byte[] Bytes)> entries)
    {
        var all = entries.OrderBy(entry => entry.Name, StringComparer.Ordinal).ToList();
        using var table = new MemoryStream();
        using var writer = new BinaryWriter(table, Encoding.UTF8);
        writer.Write(all.Count);
        foreach (var (name, settings, bytes) in all)
        {
            writer.Write(name);
            writer.Write(settings);
            writer.Write(bytes.Length);
            writer.Write(Sum(bytes));
        }
        // A reader never sees half a file: the old one stays until the new one is whole.
        string half = path + ".new";
        using (var file = new BinaryWriter(File.Create(half)))
        {
            file.Write(Mark);
            file.Write((int)table.Length);
            file.Write(table.GetBuffer(), 0, (int)table.Length);
            foreach (var entry in all)
                file.Write(entry.Bytes);
        }
        File.Move(half, path, overwrite: true);
    }

    public static List<BundleEntry> ReadTable(FileStream file)
    {
        Span<byte> head = stackalloc byte[8];
        file.ReadExactly(head);
        int length = BinaryPrimitives.ReadInt32LittleEndian(head[4..]);
        if (BinaryPrimitives.ReadInt32LittleEndian(head) != Mark || length < 4 || length > file.Length)
            throw new InvalidDataException("it is not a bundle");
        var table = new byte[length];
        file.ReadExactly(table);
        using var reader = new BinaryReader(new MemoryStream(table), Encoding.UTF8);
        int count = reader.ReadInt32();
        var entries = new List<BundleEntry>();
        long offset = 8 + length;
        for (int i = 0; i < count; i++)
        {
            var entry = new BundleEntry(reader.ReadString(), reader.ReadString(), offset, reader.ReadInt32(), reader.ReadUInt64());
            offset += entry.Length;
            if (entry.Length < 0 || offset > file.Length)
                throw new InvalidDataException("its end is missing");
            entries.Add(entry);
        }
        return entries;
    }

    public static byte[] Read(FileStream file, BundleEntry entry)
    {
        var bytes = new byte[entry.Length];
        for (int done = 0; done < bytes.Length;)
        {
            int read = RandomAccess.Read(file.SafeFileHandle, bytes.AsSpan(done), entry.Offset + done);
            if (read == 0)
                throw new InvalidDataException($"the end of {entry.Name} is missing");
            done += read;
        }
        if (Sum(bytes) != entry.Checksum)
            throw new InvalidDataException($"{entry.Name} is damaged");
        return bytes;
    }

    static ulong Sum(ReadOnlySpan<byte> bytes)
    {
        Span<byte> sum = stackalloc byte[MD5.HashSizeInBytes];
        MD5.HashData(bytes, sum);
        return BinaryPrimitives.ReadUInt64LittleEndian(sum);
    }
}
