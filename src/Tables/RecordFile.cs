namespace Oxnyl.Client;

/// <summary>How rows and other records are stored: the name of their class, the header that describes them, their number, then the records.</summary>
public static class RecordFile
{
    /// <exception cref="InvalidDataException">It holds no such records.</exception>
    public static T[] Read<T>(ReadOnlySpan<byte> bytes)
        where T : class
    {
        using var reader = new BinaryReader(new MemoryStream(bytes.ToArray()));
        string name = reader.ReadString();
        var type = typeof(T).Assembly.GetType($"{typeof(T).Namespace}.{name}");
        if (type == null || type.IsAbstract || !type.IsSubclassOf(typeof(T)))
            throw new InvalidDataException($"{name} is no class of such records");
        var header = new HeadNode();
        header.Construct(reader);
        int count = reader.ReadInt32();
        if (count < 0 || count > bytes.Length)
            throw new InvalidDataException($"there cannot be {count} records");
        var records = new T[count];
        for (int i = 0; i < count; i++)
            header.Read(reader, records[i] = (T)Activator.CreateInstance(type)!);
        return records;
    }
}
