namespace Oxnyl.Client;

/// <summary>Keeps ended magic by its kind.</summary>
public sealed class NylMagicPool
{
    readonly Dictionary<ZqMagicState, Queue<NylMagicEmpty>> EmptyMap = new(20);

    /// <summary>None for the kinds that only the servers work out.</summary>
    public NylMagicEmpty? CreateEmpty(ZqMagicState state) =>
        EmptyMap.TryGetValue(state, out var idle) && idle.TryDequeue(out var magic) ? magic
        : state == ZqMagicState.Function ? new NylFunctionMagic()
        : null;

    public void PushEmpty(NylMagicEmpty magic)
    {
        if (!EmptyMap.TryGetValue(magic.MagicType, out var idle))
            EmptyMap[magic.MagicType] = idle = [];
        idle.Enqueue(magic);
    }

    public void UnInit() => EmptyMap.Clear();
}
