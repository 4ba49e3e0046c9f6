using System.Runtime.CompilerServices;

namespace Oxnyl.Client;

/// <summary>
/// A hash map with one built-in cursor, so that a walk makes no iterator and may remove entries, its own included:
/// <c>map.Begin(); while (map.Next()) Use(map.Key, map.Value);</c>. Entries come in the order of their slots: that of insertion, but a new
/// entry takes the slot freed last. There is one cursor a map: never walk a map inside its own walk.
/// </summary>
public sealed partial class Map<TKey, TValue>
    where TKey : notnull
{
    const int INITIAL_SIZE = 10;
    const float DEFAULT_LOAD_FACTOR = 0.9f;
    const int NO_SLOT = -1;
    const int HASH_FLAG = int.MinValue;

    /// <summary>For each bucket the first slot of its chain, plus one; zero when empty.</summary>
    int[] table = null!;
    Link[] linkSlots = null!;
    TKey[] keySlots = null!;
    TValue[] valueSlots = null!;

    /// <summary>Null stands for the key type's own comparison, which the compiler can then call directly.</summary>
    IEqualityComparer<TKey>? hcp;
    int touchedSlots;
    int emptySlot;
    int count;
    int threshold;
    int generation;
    int iteratorIndex = NO_SLOT;
    bool iteratorState;

    public Map()
        : this(INITIAL_SIZE) { }

    /// <summary>A map that takes <paramref name="capacity"/> entries before it grows.</summary>
    public Map(int capacity)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(capacity);
        InitArrays(capacity);
    }

    public int Count => count;

    /// <summary>The key under the cursor.</summary>
    public TKey Key => keySlots[CursorSlot("Key must access in iterator")];

    /// <summary>The value under the cursor.</summary>
    public TValue Value => valueSlots[CursorSlot("Value must access in iterator")];

    public TValue this[TKey key]
    {
        get => Find(key, out _) is var slot and not NO_SLOT ? valueSlots[slot] : throw new KeyNotFoundException();
        set
        {
            int slot = Find(key, out int previous);
            if (slot == NO_SLOT)
            {
                Insert(key, value);
                return;
            }
            if (previous != NO_SLOT)
            {
                ref var link = ref linkSlots[slot];
                linkSlots[previous].Next = link.Next;
                Chain(ref link, slot);
            }
            valueSlots[slot] = value;
            generation++;
        }
    }

    public void Add(TKey key, TValue value)
    {
        if (Find(key, out _) != NO_SLOT)
            throw new ArgumentException("An element with the same key already exists in the mapContainer.");
        Insert(key, value);
    }

    public bool TryGetValue(TKey key, [System.Diagnostics.CodeAnalysis.MaybeNullWhen(false)] out TValue value)
    {
        int slot = Find(key, out _);
        value = slot == NO_SLOT ? default : valueSlots[slot];
        return slot != NO_SLOT;
    }

    public bool ContainsKey(TKey key) => Find(key, out _) != NO_SLOT;

    public bool Remove(TKey key)
    {
        int slot = Find(key, out int previous);
        if (slot == NO_SLOT)
            return false;
        count--;
        ref var link = ref linkSlots[slot];
        if (previous == NO_SLOT)
            table[Bucket(link.HashCode)] = link.Next + 1;
        else
            linkSlots[previous].Next = link.Next;
        link = new Link { Next = emptySlot };
        emptySlot = slot;
        keySlots[slot] = default!;
        valueSlots[slot] = default!;
        generation++;
        return true;
    }

    /// <summary>Removes all entries and keeps the storage.</summary>
    public void Clear()
    {
        count = 0;
        Array.Clear(table);
        Array.Clear(linkSlots);
        Array.Clear(keySlots);
        Array.Clear(valueSlots);
        touchedSlots = 0;
        emptySlot = NO_SLOT;
        generation++;
    }

    /// <summary>Starts a walk: <see cref="Next"/> leads to the first entry.</summary>
    public void Begin()
    {
        iteratorIndex = NO_SLOT;
        iteratorState = true;
    }

    /// <summary>Leads to the next entry; false at the end, which ends the walk.</summary>
    public bool Next()
    {
        if (!iteratorState)
            return false;
        int touched = touchedSlots;
        while (++iteratorIndex < touched)
        {
            if (IsUsed(iteratorIndex))
                return true;
        }
        iteratorIndex = NO_SLOT;
        iteratorState = false;
        return false;
    }

    int CursorSlot(string outside)
    {
        if (!iteratorState)
            throw new InvalidOperationException(outside);
        return iteratorIndex >= 0 && iteratorIndex < touchedSlots ? iteratorIndex : throw new IndexOutOfRangeException("iterator invalid");
    }

    void InitArrays(int capacity)
    {
        int size = (int)(capacity / DEFAULT_LOAD_FACTOR) + 1;
        table = new int[size];
        linkSlots = new Link[size];
        keySlots = new TKey[size];
        valueSlots = new TValue[size];
        emptySlot = NO_SLOT;
        threshold = Math.Max(1, (int)(size * DEFAULT_LOAD_FACTOR));
    }

    /// <summary>The slot that holds the key, and the slot before it in its chain.</summary>
    int Find(TKey key, out int previous)
    {
        // Asked of a number, the second question alone would make an object of it in a build for tests.
        if (!typeof(TKey).IsValueType && key is null)
            throw new ArgumentNullException(nameof(key));
        int hash = Hash(key);
        previous = NO_SLOT;
        int slot = table[Bucket(hash)] - 1;
        while (slot != NO_SLOT)
        {
            ref var link = ref linkSlots[slot];
            if (link.HashCode == hash && Same(keySlots[slot], key))
                return slot;
            previous = slot;
            slot = link.Next;
        }
        return NO_SLOT;
    }

    void Insert(TKey key, TValue value)
    {
        if (count == threshold)
            Resize();
        int slot = emptySlot;
        if (slot == NO_SLOT)
            slot = touchedSlots++;
        else
            emptySlot = linkSlots[slot].Next;
        count++;
        ref var link = ref linkSlots[slot];
        link.HashCode = Hash(key);
        Chain(ref link, slot);
        keySlots[slot] = key;
        valueSlots[slot] = value;
        generation++;
    }

    /// <summary>The map grows only when every slot taken so far is in use, so the list of free slots is empty.</summary>
    void Resize()
    {
        int size = HashPrimeNumbers.ToPrime((table.Length << 1) | 1);
        table = new int[size];
        Array.Resize(ref linkSlots, size);
        Array.Resize(ref keySlots, size);
        Array.Resize(ref valueSlots, size);
        for (int slot = 0; slot < touchedSlots; slot++)
            Chain(ref linkSlots[slot], slot);
        threshold = (int)(size * DEFAULT_LOAD_FACTOR);
    }

    /// <summary>Puts a slot at the head of its bucket's chain.</summary>
    void Chain(ref Link link, int slot)
    {
        ref int head = ref table[Bucket(link.HashCode)];
        link.Next = head - 1;
        head = slot + 1;
    }

    int Bucket(int hash) => (hash & ~HASH_FLAG) % table.Length;

    bool IsUsed(int slot) => linkSlots[slot].HashCode < 0;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    int Hash(TKey key) => (hcp == null ? EqualityComparer<TKey>.Default.GetHashCode(key) : hcp.GetHashCode(key)) | HASH_FLAG;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    bool Same(TKey a, TKey b) => hcp == null ? EqualityComparer<TKey>.Default.Equals(a, b) : hcp.Equals(a, b);

    struct Link
    {
        /// <summary>The key's hash with the top bit set; zero while the slot is free.</summary>
        public int HashCode;

        /// <summary>The next slot of the chain, or of the list of free slots.</summary>
        public int Next;
    }
}
