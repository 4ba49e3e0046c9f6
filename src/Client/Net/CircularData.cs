using System.Numerics;
using Oxnyl.Client;

namespace ZqNetWork;

/// <summary>The free records and byte arrays that all connections share, so that steady traffic allocates nothing.</summary>
public sealed class CircularData
{
    const int Levels = 4, SendRecords = 128, ReceiveRecords = 300;

    readonly CircularQueue<byte[]>[] BytesPool = new CircularQueue<byte[]>[Levels];

    CircularData()
    {
        for (int level = 0; level < Levels; level++)
        {
            int count = 4096 >> (2 * level);
            BytesPool[level] = new(count);
            for (int i = 0; i < count; i++)
                BytesPool[level].Enquene(new byte[LevelToSizeMax(level)]);
        }
        for (int i = 0; i < SendRecords; i++)
            SendQueue.Enquene(new CircularSendData());
        for (int i = 0; i < ReceiveRecords; i++)
            ReceiveDataQueue.Enquene(new CircularReceiveData());
    }

    public static CircularData Instance { get; } = new();

    public CircularQueue<CircularSendData> SendQueue { get; } = new(SendRecords);

    public CircularQueue<CircularReceiveData> ReceiveDataQueue { get; } = new(ReceiveRecords);

    /// <summary>An array of at least this size, all zero. Sizes above the largest level are made for the one use.</summary>
    public byte[] AllocBytes(int size)
    {
        int level = SizeToLevel(size);
        if (level >= Levels)
        {
            Dbg.LogWarn($"AllocBytes too long: {size}");
            return new byte[size];
        }
        if (BytesPool[level].Dequeue() is { } bytes)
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
            BytesPool[level].Enquene(bytes);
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

    /// <summary>The smallest power of two that is not below the value; 0 for 0.</summary>
    [ForOthers]
    public static int NextPowOf2(int value) => (int)BitOperations.RoundUpToPowerOf2((uint)value);

    /// <summary>Rounded up; 0 below 2.</summary>
    [ForOthers]
    public static int Log4(int value) => value < 2 ? 0 : BitOperations.Log2((uint)value - 1) / 2 + 1;
}
