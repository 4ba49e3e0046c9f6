/*
 * Checks two reusable containers: a ring of fixed size that warns instead of throwing, and pooled
 * lists that are handed out again after Dispose.
 */
using Oxnyl.Client;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Core;

public class PoolTests
{
    [Fact]
    public void A_full_ring_drops_and_an_empty_one_gives_nothing_both_with_a_warning()
    {
        var lines = new List<string>();
        var output = Log.Output;
        // The log output is shared by the whole program, so the finally block must put it back
        // even when an assertion fails.
        Log.Output = (_, text) => lines.Add(text);
        try
        {
            var ring = new NylCircularQueue<string>(3);
            Assert.Null(ring.Peek());
            foreach (string item in new[] { "a", "b", "c", "d" })
                ring.Enquene(item);
            Assert.Equal("a", ring.Dequeue());
            Assert.False(ring.Contains("a"));
            ring.Enquene("d");
            Assert.True(ring.Contains("d"));
            // The fourth Dequeue finds the ring empty and adds nothing to the text, only the
            // second warning. Peek on an empty ring gave none.
            Assert.Equal("bcd", ring.Dequeue() + ring.Dequeue() + ring.Dequeue() + ring.Dequeue());
        }
        finally
        {
            Log.Output = output;
        }
        Assert.Equal(["CircularQueue:Enquene Queue is Full!", "CircularQueue:Dequene Queue is Empty!"], lines);
    }

    [Fact]
    public void Scratch_lists_come_back_empty_the_last_one_first()
    {
        var first = TempList<int>.Alloc();
        var second = TempList<int>.Alloc();
        first.Add(1);
        first.Dispose();
        second.Dispose();
        Assert.Same(second, TempList<int>.Alloc());
        Assert.Same(first, TempList<int>.Alloc());
        Assert.Empty(first);
    }
}
