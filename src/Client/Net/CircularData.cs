namespace ZqNetWork;

/// <summary>The free send records and byte arrays that all connections share, so that steady traffic allocates nothing.</summary>
public sealed class CircularData
{
    const int Levels = 4;

    readonly CircularQueue<byte[]>[] _bytesPool = new CircularQueue<byte[]>[Levels];

    CircularData()
    {
        for (int level = 0; level < Levels; level++)
        {
            int count = 4096 >> (2 * level);
            _bytesPool[level] = new(count);
            for (int i = 0; i < count; i++)
                _bytesPool[level].Enquene(new byte[LevelToSizeMax(level)]);
        }
        for (int i = 0; i < 128; i++)
            SendQueue.Enquene(new CircularSendData());
    }

    public static CircularData Instance { get; } = new();

    public CircularQueue<CircularSendData> SendQueue { get; } = new(128);

    /// <summary>An array of at least this size, all zero. Sizes above the largest level are made for the one use.</summary>
    public byte[] AllocBytes(int size)
    {
        int level = SizeToLevel(size);
        if (level >= Levels)
        {
            Dbg.LogWarn($"AllocBytes too long: {size}");
            return new byte[size];
        }
        if (_bytesPool[level].Dequeue() is { } bytes)
        {
            Array.Clear(bytes);
            return bytes;
        }
        Dbg.LogWarn($"AllocBytes pool empty: {LevelToSizeMax(level)}");
        return new byte[LevelToSizeMax(level)];
    }

    public void FreeBytes(byte[] bytes)
    {
        int level = SizeToLevel(bytes.Length);
        if (level < Levels && bytes.Length == LevelToSizeMax(level))
            _bytesPool[level].Enquene(bytes);
    }

    /// <summary>The smallest level whose arrays hold the size; each level's are four times as long as those before.</summary>
    public static int SizeToLevel(int size)
    {
        int level = 0;
        for (int rest = (size - 1) / 64; rest > 0; rest /= 4)
            level++;
        return level;
    }

    public static int LevelToSizeMax(int level) => 64 << (2 * (level % 16));
}
