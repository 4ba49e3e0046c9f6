/*
 * Checks the storage that messages pass through: how sizes are rounded, how a ring and a pool
 * behave at their limits, and that a send record is emptied when it is given back.
 */
using Q7GameMessage;
using Xunit;
using ZqNetWork;

namespace Oxnyl.Tests.Net;

public sealed class RecordPoolTests
{
    [Theory]
    [InlineData(0, 64, 0, 0)]
    [InlineData(1, 64, 1, 0)]
    [InlineData(64, 64, 64, 3)]
    [InlineData(65, 256, 128, 4)]
    [InlineData(4096, 4096, 4096, 6)]
    [InlineData(4097, 4097, 8192, 7)]
    public void Sizes_are_rounded_up(int size, int array, int powerOf2, int log4)
    {
        // 65 gets an array of 256 and a Log4 of 4, because 4^3 is only 64 and 4^4 is 256. 4097
        // gets an array of exactly that length.
        byte[] bytes = CircularData.Instance.AllocBytes(size);
        CircularData.Instance.FreeBytes(bytes);
        Assert.Equal((array, powerOf2, log4), (bytes.Length, CircularData.NextPowOf2(size), CircularData.Log4(size)));
    }

    [Fact]
    public void A_ring_keeps_its_order_across_its_end_and_refuses_what_does_not_fit()
    {
        var ring = new CircularQueue<string>(3);
        // One item in and out moves the start forward, so the next three run across the end of the
        // array. "d" finds no room and is dropped without an exception, and the fourth Dequeue
        // gives null.
        ring.Enquene("gone");
        ring.Dequeue();
        Array.ForEach(["a", "b", "c", "d"], ring.Enquene);
        Assert.Equal(("a", "b", "c", null), (ring.Dequeue(), ring.Dequeue(), ring.Dequeue(), ring.Dequeue()));
    }

    [Fact]
    public void A_pool_keeps_each_object_once_and_no_more_than_its_limit()
    {
        var pool = new BaseDataPool<object>();
        pool.Init(2);
        object a = new(), b = new(), c = new();
        // The second a is ignored, b fills the pool to its limit of 2, and c is dropped.
        Array.ForEach([a, a, b, c], pool.RecyleData);
        Assert.Equal((a, b, true), (pool.NewData(), pool.NewData(), pool.IsDataPoolEmpty));
    }

    [Fact]
    public void A_send_record_that_is_given_back_holds_nothing()
    {
        var record = CircularSendData.Alloc();
        record.MsgType = 3;
        record.BufStream.WriteTo(new NoneResp { Ret = 127 });
        // The two bytes are the tag 08 and the value 127 as 7F.
        Assert.Equal("<3>2{08-7F}", record.ToString());
        CircularSendData.Free(record);
        Assert.Equal("<0>0{}", record.ToString());
    }
}
