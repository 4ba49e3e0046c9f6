/*
 * Serves the generic and untyped collection interfaces on top of the map's own lookup, insertion
 * and removal. Walks here go through Enumerator, which keeps its own position and leaves the map's
 * built-in cursor alone; copies, key views and the untyped dictionary walk all build on it. It
 * compares the map's generation with the one it started from, so a change to the map ends it with
 * an error. A map made from stored state has no arrays until OnDeserialization builds them and
 * adds the pairs again.
 */
using System.Collections;
using System.Runtime.Serialization;

namespace Oxnyl.Client;

/// <summary>The map as the standard collections see it.</summary>
public sealed partial class Map<TKey, TValue> : IDictionary<TKey, TValue>, IDictionary, ISerializable, IDeserializationCallback
{
    /// <summary>
    /// Set only between the deserializing constructor and OnDeserialization; null means that there
    /// is nothing left to restore.
    /// </summary>
    SerializationInfo? serialization_info;

    /// <summary>Made from a stored state; usable once <see cref="OnDeserialization"/> has run.</summary>
    Map(SerializationInfo info, StreamingContext context) => serialization_info = info;

    /// <summary>A live view of the keys.</summary>
    public KeyCollection Keys => new(this);

    bool ICollection<KeyValuePair<TKey, TValue>>.IsReadOnly => false;

    bool IDictionary.IsReadOnly => false;

    bool IDictionary.IsFixedSize => false;

    bool ICollection.IsSynchronized => false;

    object ICollection.SyncRoot => this;

    ICollection IDictionary.Keys => Keys;

    ICollection<TKey> IDictionary<TKey, TValue>.Keys => Keys;

    /// <summary>
    /// A snapshot, unlike Keys: later changes to the map do not show in it.
    /// </summary>
    ICollection IDictionary.Values => CopyValues();

    ICollection<TValue> IDictionary<TKey, TValue>.Values => CopyValues();

    object? IDictionary.this[object key]
    {
        // A missing key, a null key or one of another type gives null here, where the typed
        // indexer throws for a missing key.
        get => key is TKey k && TryGetValue(k, out var value) ? value : null;
        set => this[ToTKey(key)] = ToTValue(value);
    }

    public Enumerator GetEnumerator() => new(this);

    IEnumerator<KeyValuePair<TKey, TValue>> IEnumerable<KeyValuePair<TKey, TValue>>.GetEnumerator() => GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    /// <summary>
    /// Untyped dictionary walks must yield DictionaryEntry as Current, while Enumerator yields a
    /// KeyValuePair there; the shim makes the difference.
    /// </summary>
    IDictionaryEnumerator IDictionary.GetEnumerator() => new ShimEnumerator(this);

    void ICollection<KeyValuePair<TKey, TValue>>.Add(KeyValuePair<TKey, TValue> pair) => Add(pair.Key, pair.Value);

    bool ICollection<KeyValuePair<TKey, TValue>>.Contains(KeyValuePair<TKey, TValue> pair) => ContainsKeyValuePair(pair);

    /// <summary>
    /// Removes only when the value matches too; a pair with the right key and another value stays
    /// and gives false.
    /// </summary>
    bool ICollection<KeyValuePair<TKey, TValue>>.Remove(KeyValuePair<TKey, TValue> pair) => ContainsKeyValuePair(pair) && Remove(pair.Key);

    TValue[] CopyValues()
    {
        var values = new TValue[count];
        int to = 0;
        foreach (var pair in this)
            values[to++] = pair.Value;
        return values;
    }

    void IDictionary.Add(object key, object? value) => Add(ToTKey(key), ToTValue(value));

    /// <summary>
    /// A key of another type cannot be in the map, so it gives false; only null is an error.
    /// </summary>
    bool IDictionary.Contains(object key) => key is null ? throw new ArgumentNullException(nameof(key)) : key is TKey k && ContainsKey(k);

    void IDictionary.Remove(object key)
    {
        // Null and keys of other types are passed over in silence.
        if (key is TKey k)
            Remove(k);
    }

    public void CopyTo(KeyValuePair<TKey, TValue>[] array, int index)
    {
        CopyToCheck(array, index);
        foreach (var pair in this)
            array[index++] = pair;
    }

    void ICollection.CopyTo(Array array, int index)
    {
        // Arrays of pairs and of DictionaryEntry are filled without boxing the entries; what
        // remains must be an array of references.
        if (array is KeyValuePair<TKey, TValue>[] pairs)
        {
            CopyTo(pairs, index);
            return;
        }
        CopyToCheck(array, index);
        if (array is DictionaryEntry[] entries)
        {
            foreach (var pair in this)
                entries[index++] = new DictionaryEntry(pair.Key, pair.Value);
            return;
        }
        CopyUntyped(array, index, static (key, value) => KeyValuePair.Create(key, value));
    }

    void ISerializable.GetObjectData(SerializationInfo info, StreamingContext context)
    {
        ArgumentNullException.ThrowIfNull(info);
        // The pairs are written in slot order, so a restored map holds them in that order without
        // the gaps of freed slots.
        var pairs = new KeyValuePair<TKey, TValue>[count];
        CopyTo(pairs, 0);
        info.AddValue("Version", generation);
        // A null comparer is stored as the default one; OnDeserialization turns it back into null.
        info.AddValue("Comparer", hcp ?? EqualityComparer<TKey>.Default, typeof(IEqualityComparer<TKey>));
        info.AddValue("HashSize", table.Length);
        info.AddValue("KeyValuePairs", pairs, typeof(KeyValuePair<TKey, TValue>[]));
    }

    public void OnDeserialization(object? sender)
    {
        if (serialization_info == null)
            return;
        int size = 0;
        KeyValuePair<TKey, TValue>[] pairs = [];
        // Entries are only collected here, since their order is not relied on: the comparer must
        // be in place before the first Add hashes a key.
        foreach (var entry in serialization_info)
        {
            switch (entry.Name)
            {
                case "Version": generation = (int)entry.Value!; break;
                // Back to null, so that hashing and comparing take the direct path again.
                case "Comparer": hcp = ReferenceEquals(entry.Value, EqualityComparer<TKey>.Default) ? null : (IEqualityComparer<TKey>?)entry.Value; break;
                case "HashSize": size = (int)entry.Value!; break;
                case "KeyValuePairs": pairs = (KeyValuePair<TKey, TValue>[]?)entry.Value ?? []; break;
            }
        }
        // The stored bucket count serves as capacity, so the arrays come out somewhat larger: 12
        // gives 14 slots and a threshold of 12. The pairs then fit without a resize.
        InitArrays(Math.Max(size, INITIAL_SIZE));
        foreach (var pair in pairs)
            Add(pair.Key, pair.Value);
        // Dropping the state makes a second call do nothing instead of adding the pairs twice.
        serialization_info = null;
        generation++;
    }

    bool ContainsKeyValuePair(KeyValuePair<TKey, TValue> pair) =>
        TryGetValue(pair.Key, out var value) && EqualityComparer<TValue>.Default.Equals(pair.Value, value);

    void CopyToCheck(Array array, int index)
    {
        ArgumentNullException.ThrowIfNull(array);
        ArgumentOutOfRangeException.ThrowIfNegative(index);
        // An index equal to the length passes, which lets an empty map be copied to the very end;
        // with entries to copy, the next check refuses it.
        if (index > array.Length)
            throw new ArgumentException("index larger than largest valid index of array");
        if (array.Length - index < count)
            throw new ArgumentException("Destination array cannot hold the requested elements!");
    }

    void CopyUntyped<TElement>(Array array, int index, Func<TKey, TValue, TElement> transform)
    {
        try
        {
            // The cast fails for arrays of value types, and a store fails when the element type
            // does not fit. Both surface as ArgumentException, and elements stored before the
            // failure remain in the array.
            var objects = (object?[])array;
            foreach (var pair in this)
                objects[index++] = transform(pair.Key, pair.Value);
        }
        catch (Exception e)
        {
            throw new ArgumentException("Cannot copy source collection elements to destination array", nameof(array), e);
        }
    }

    static TKey ToTKey(object key) => key switch
    {
        null => throw new ArgumentNullException(nameof(key)),
        TKey k => k,
        _ => throw new ArgumentException("not of type: " + typeof(TKey), nameof(key)),
    };

    /// <summary>
    /// Null passes only where the value type can hold it: for string it is stored as null, for int
    /// it throws.
    /// </summary>
    static TValue ToTValue(object? value) => value switch
    {
        TValue v => v,
        null when default(TValue) is null => default!,
        _ => throw new ArgumentException("not of type: " + typeof(TValue), nameof(value)),
    };

    /// <summary>A walk of its own that ends with an error when the map has changed.</summary>
    public struct Enumerator : IEnumerator<KeyValuePair<TKey, TValue>>, IDictionaryEnumerator
    {
        /// <summary>
        /// The map's generation at the start. Inserting, removing, clearing and even overwriting a
        /// value advance it, so none of these may happen inside a foreach; the map's own cursor is
        /// the way to remove while walking.
        /// </summary>
        readonly int stamp;
        Map<TKey, TValue>? mapContainer;
        /// <summary>
        /// The slot to look at next: 0 before the first entry, NO_SLOT after the last. Above zero,
        /// current holds an entry.
        /// </summary>
        int next;
        KeyValuePair<TKey, TValue> current;

        internal Enumerator(Map<TKey, TValue> map)
        {
            mapContainer = map;
            stamp = map.generation;
        }

        /// <summary>
        /// Unchecked for speed of access: before the first MoveNext it is the default pair, and
        /// after the end it is still the last entry. The untyped members check instead.
        /// </summary>
        public readonly KeyValuePair<TKey, TValue> Current => current;

        internal readonly TKey CurrentKey => VerifyCurrent().Key;

        internal readonly TValue CurrentValue => VerifyCurrent().Value;

        readonly object IEnumerator.Current => VerifyCurrent();

        readonly DictionaryEntry IDictionaryEnumerator.Entry => new(CurrentKey, CurrentValue);

        readonly object IDictionaryEnumerator.Key => CurrentKey;

        readonly object? IDictionaryEnumerator.Value => CurrentValue;

        public bool MoveNext()
        {
            // Checked before anything else, so a change made while on the last entry throws too
            // instead of ending quietly.
            var map = VerifyState();
            if (next < 0)
                return false;
            while (next < map.touchedSlots)
            {
                // Moves on before the test, so free slots are stepped over: with slots 0 and 2 in
                // use and 1 free, next goes from 0 to 1, then to 3.
                int slot = next++;
                if (!map.IsUsed(slot))
                    continue;
                current = new KeyValuePair<TKey, TValue>(map.keySlots[slot], map.valueSlots[slot]);
                return true;
            }
            next = NO_SLOT;
            return false;
        }

        public void Reset()
        {
            // The stamp is not renewed, so a walk cannot be restarted on a map that has changed.
            VerifyState();
            next = 0;
        }

        /// <summary>
        /// Lets go of the map, after which MoveNext and Reset throw ObjectDisposedException.
        /// </summary>
        public void Dispose() => mapContainer = null;

        readonly Map<TKey, TValue> VerifyState()
        {
            if (mapContainer == null)
                throw new ObjectDisposedException(null);
            return mapContainer.generation == stamp ? mapContainer : throw new InvalidOperationException("out of sync");
        }

        readonly KeyValuePair<TKey, TValue> VerifyCurrent()
        {
            VerifyState();
            // An entry found in slot 0 already leaves next at 1, so zero can only mean not
            // started.
            return next > 0 ? current : throw new InvalidOperationException("Current is not valid");
        }
    }

    /// <summary>
    /// Holds no keys of its own: count, lookup and walks go to the map, so its changes show at
    /// once. Members that would alter the keys throw.
    /// </summary>
    public sealed class KeyCollection : ICollection<TKey>, ICollection
    {
        readonly Map<TKey, TValue> mapContainer;

        public KeyCollection(Map<TKey, TValue> mapContainer)
        {
            ArgumentNullException.ThrowIfNull(mapContainer);
            this.mapContainer = mapContainer;
        }

        public int Count => mapContainer.count;

        bool ICollection<TKey>.IsReadOnly => true;

        bool ICollection.IsSynchronized => false;

        object ICollection.SyncRoot => mapContainer;

        public bool Contains(TKey key) => mapContainer.ContainsKey(key);

        public void CopyTo(TKey[] keys, int index)
        {
            mapContainer.CopyToCheck(keys, index);
            foreach (var pair in mapContainer)
                keys[index++] = pair.Key;
        }

        void ICollection.CopyTo(Array array, int index)
        {
            if (array is TKey[] keys)
            {
                CopyTo(keys, index);
                return;
            }
            mapContainer.CopyToCheck(array, index);
            // Covers arrays such as object[]; one whose elements cannot hold the keys ends in
            // ArgumentException.
            mapContainer.CopyUntyped(array, index, static (key, _) => key);
        }

        public Enumerator GetEnumerator() => new(mapContainer.GetEnumerator());

        IEnumerator<TKey> IEnumerable<TKey>.GetEnumerator() => GetEnumerator();

        IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

        void ICollection<TKey>.Add(TKey key) => throw ReadOnly();

        void ICollection<TKey>.Clear() => throw ReadOnly();

        bool ICollection<TKey>.Remove(TKey key) => throw ReadOnly();

        static NotSupportedException ReadOnly() => new("this is a read-only collection");

        public struct Enumerator : IEnumerator<TKey>
        {
            /// <summary>
            /// Must not become readonly: the host is a mutable struct, and MoveNext would then
            /// advance a copy and never get on.
            /// </summary>
            Map<TKey, TValue>.Enumerator host_enumerator;

            internal Enumerator(Map<TKey, TValue>.Enumerator host) => host_enumerator = host;

            public readonly TKey Current => host_enumerator.Current.Key;

            /// <summary>
            /// Throws before the first key and after the last, unlike the typed Current.
            /// </summary>
            readonly object IEnumerator.Current => host_enumerator.CurrentKey;

            public bool MoveNext() => host_enumerator.MoveNext();

            public void Reset() => host_enumerator.Reset();

            public void Dispose() => host_enumerator.Dispose();
        }
    }

    sealed class ShimEnumerator(Map<TKey, TValue> map) : IDictionaryEnumerator
    {
        /// <summary>
        /// Kept in a writable field for the same reason as in the key walk: a readonly struct would
        /// be copied at each call.
        /// </summary>
        Enumerator host_enumerator = new(map);

        /// <summary>
        /// Goes through the checked members, so Entry and Current throw when the walk stands on no
        /// entry or the map has changed.
        /// </summary>
        public DictionaryEntry Entry => new(host_enumerator.CurrentKey, host_enumerator.CurrentValue);

        public object Key => host_enumerator.Current.Key;

        public object? Value => host_enumerator.Current.Value;

        public object Current => Entry;

        public bool MoveNext() => host_enumerator.MoveNext();

        public void Reset() => host_enumerator.Reset();
    }
}
