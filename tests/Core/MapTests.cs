/*
 * Checks Map, a hash map that can also be walked with a cursor of its own through Begin and Next.
 * Walk reads the values by that cursor, Numbers fills a map whose keys equal their values, and
 * Stored uses the serialization data to reveal the bucket count. One long random run compares the
 * map with a Dictionary; the other tests fix order, growth, failures and the standard interfaces.
 */
using System.Collections;
using System.Runtime.Serialization;
using Oxnyl.Client;
using Xunit;

namespace Oxnyl.Tests.Core;

public class MapTests
{
    /// <summary>
    /// For capacity 10, ten entries fit into 12 buckets and the eleventh makes it grow to 37.
    /// Growing must keep the entries in their order.
    /// </summary>
    [Theory]
    [InlineData(0, 1, 2, 11)]
    [InlineData(10, 12, 11, 37)]
    [InlineData(30, 34, 31, 73)]
    [InlineData(2000, 2223, 2001, 6247)]
    public void A_map_takes_its_capacity_and_then_grows_to_a_prime(int capacity, int buckets, int grownBy, int grown)
    {
        var map = new Map<int, int>(capacity);
        for (int i = 0; i < grownBy - 1; i++)
            map.Add(i * 7, i);
        Assert.Equal(buckets, Stored(map).GetInt32("HashSize"));
        map.Add(-1, -1);
        Assert.Equal(grown, Stored(map).GetInt32("HashSize"));
        Assert.Equal([.. Enumerable.Range(0, grownBy - 1), -1], Walk(map));
    }

    [Fact]
    public void A_new_entry_takes_the_slot_freed_last()
    {
        // Walking follows the slots. The slot of "b" was freed last, so "e" takes it, and "f" then
        // takes that of "a", which gives F, E, C.
        var map = new Map<string, string> { { "a", "A" }, { "b", "B" }, { "c", "C" } };
        map.Remove("a");
        map.Remove("b");
        map.Add("e", "E");
        map["f"] = "F";
        Assert.Equal(["F", "E", "C"], Walk(map));
    }

    [Fact]
    public void Entries_can_be_removed_while_walking()
    {
        var map = Numbers(20);
        map.Begin();
        // Before the first Next the cursor stands on no entry and Key throws. Past the end it
        // throws another exception, checked below.
        Assert.Throws<IndexOutOfRangeException>(() => map.Key);
        int seen = 0;
        while (map.Next())
        {
            Assert.Equal(seen++, map.Value);
            // Removing the current entry neither skips nor repeats one. Key then reads as the
            // default, 0, until Next moves on.
            map.Remove(map.Key);
            Assert.Equal(0, map.Key);
        }
        Assert.Equal((20, 0), (seen, map.Count));
        Assert.Throws<InvalidOperationException>(() => map.Key);

        map = Numbers(5);
        map.Begin();
        map.Next();
        map.Clear();
        Assert.False(map.Next());
    }

    [Fact]
    public void It_agrees_with_a_dictionary_whatever_happens_to_it()
    {
        // The fixed seed makes a failure repeatable. Only 800 keys over 20,000 steps means that
        // hits, misses, freed slots and growth from capacity 0 are all met often.
        var random = new Random(5);
        var map = new Map<int, int>(0);
        var expected = new Dictionary<int, int>();
        for (int i = 0; i < 20000; i++)
        {
            int key = random.Next(-400, 400);
            switch (random.Next(4))
            {
                case 0: Assert.Equal(expected.Remove(key), map.Remove(key)); break;
                // When the key is already there the guard fails and the step becomes a lookup, as
                // Add would throw.
                case 1 when !expected.ContainsKey(key):
                    expected.Add(key, i);
                    map.Add(key, i);
                    break;
                case 2: expected[key] = map[key] = i; break;
                default:
                    Assert.Equal(expected.TryGetValue(key, out int value), map.TryGetValue(key, out int found));
                    Assert.Equal(value, found);
                    break;
            }
            Assert.Equal(expected.Count, map.Count);
        }
        // Map walks by slot and Dictionary promises no order, so both are sorted before they are
        // compared.
        Assert.Equal(expected.OrderBy(p => p.Key), map.OrderBy(p => p.Key));
    }

    [Fact]
    public void A_doubled_or_missing_key_fails_and_changes_nothing()
    {
        var map = new Map<string, int> { { "a", 1 } };
        Assert.Throws<ArgumentException>(() => map.Add("a", 2));
        Assert.Throws<KeyNotFoundException>(() => map["b"]);
        Assert.Throws<ArgumentNullException>(() => map.ContainsKey(null!));
        Assert.Throws<ArgumentOutOfRangeException>(() => new Map<int, int>(-1));
        Assert.Equal([1], Walk(map));
    }

    [Fact]
    public void An_enumerator_ends_when_the_map_changes()
    {
        var map = Numbers(3);
        var walk = map.GetEnumerator();
        Assert.True(walk.MoveNext());
        // Writing an existing key, even with the same value, ends the enumeration, but Current
        // keeps the entry read last.
        map[0] = 0;
        Assert.Throws<InvalidOperationException>(() => walk.MoveNext());
        Assert.Equal(KeyValuePair.Create(0, 0), walk.Current);
    }

    [Fact]
    public void It_serves_as_a_standard_collection()
    {
        var map = Numbers(3);
        IDictionary untyped = map;
        Assert.Equal([0, 1, 2], map.Keys);
        // A key of the wrong type is simply not found when reading, but writing with it throws, as
        // does null for an int value.
        Assert.Null(untyped["text"]);
        Assert.Throws<ArgumentException>(() => untyped["text"] = 1);
        Assert.Throws<ArgumentException>(() => untyped[1] = null!);
        var objects = new object?[4];
        untyped.CopyTo(objects, 1);
        Assert.Equal([null, KeyValuePair.Create(0, 0), KeyValuePair.Create(1, 1), KeyValuePair.Create(2, 2)], objects);
        Assert.Throws<ArgumentException>(() => untyped.CopyTo(new int[3], 0));
        // Three entries do not fit into the two places left behind index 1.
        Assert.Throws<ArgumentException>(() => map.CopyTo(new KeyValuePair<int, int>[3], 1));
        Assert.Throws<NotSupportedException>(() => ((ICollection<int>)map.Keys).Add(1));
        int next = 0;
        foreach (DictionaryEntry entry in untyped)
            Assert.Equal(next++, entry.Key);
        Assert.Equal(3, next);
    }

    [Fact]
    public void A_stored_map_comes_back_with_its_entries()
    {
        var map = new Map<string, int>(30) { { "b", 2 }, { "a", 1 } };
        // The constructor for serialization is not public, so reflection calls it.
        // OnDeserialization must follow, as a serializer would do, before the map is read. Looking
        // up "a" shows that the keys are found again and not merely listed.
        var back = (Map<string, int>)Activator.CreateInstance(
            typeof(Map<string, int>), System.Reflection.BindingFlags.NonPublic | System.Reflection.BindingFlags.Instance, null,
            [Stored(map), new StreamingContext()], null)!;
        back.OnDeserialization(null);
        Assert.Equal(map, back);
        Assert.Equal(1, back["a"]);
    }

    static Map<int, int> Numbers(int count)
    {
        var map = new Map<int, int>();
        for (int i = 0; i < count; i++)
            map.Add(i, i);
        return map;
    }

    static List<TValue> Walk<TKey, TValue>(Map<TKey, TValue> map)
        where TKey : notnull
    {
        var values = new List<TValue>();
        // The cursor belongs to the map, so this starts over any walk already under way on it.
        map.Begin();
        while (map.Next())
            values.Add(map.Value);
        return values;
    }

    static SerializationInfo Stored<TKey, TValue>(Map<TKey, TValue> map)
        where TKey : notnull
    {
#pragma warning disable SYSLIB0050
        var info = new SerializationInfo(map.GetType(), new FormatterConverter());
        ((ISerializable)map).GetObjectData(info, default);
#pragma warning restore SYSLIB0050
        return info;
    }
}
