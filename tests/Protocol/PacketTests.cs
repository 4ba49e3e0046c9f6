/*
 * Checks that PacketReader cuts a stream of bytes back into the packets that Packet.WriteHeader
 * framed, and refuses impossible lengths. The reader is used in a fixed round: write into Free,
 * Commit the number of bytes written, then call TryRead until it returns false, since one read may
 * complete several packets.
 */
using Oxnyl.Protocol;
using Xunit;

namespace Oxnyl.Tests.Protocol;

public class PacketTests
{
    [Fact]
    public void Packets_come_out_whole_however_they_were_split()
    {
        // The fixed seed makes the contents and the splits the same in each run, so a failure can
        // be repeated.
        var random = new Random(1);
        byte[][] bodies = [.. new[] { 0, 1, 64, 4096, 16 * 1024, 1 << 20, 3, Packet.MaxBody }.Select(size => new byte[size])];
        var stream = new MemoryStream();
        for (int i = 0; i < bodies.Length; i++)
        {
            random.NextBytes(bodies[i]);
            byte[] header = new byte[Packet.HeaderSize];
            Packet.WriteHeader(header, 65000 + i, bodies[i].Length);
            stream.Write(header);
            stream.Write(bodies[i]);
        }
        stream.Position = 0;

        var reader = new PacketReader();
        int read = 0;
        while (stream.Position < stream.Length)
        {
            var room = reader.Free.Span;
            // Each step brings at most 99,999 bytes. The large bodies therefore arrive in many
            // pieces, while several small packets can come in one.
            reader.Commit(stream.Read(room[..Math.Min(room.Length, random.Next(1, 100_000))]));
            while (reader.TryRead(out int id, out var body))
            {
                Assert.Equal(65000 + read, id);
                Assert.True(body.SequenceEqual(bodies[read]));
                read++;
            }
        }
        Assert.Equal(bodies.Length, read);
    }

    [Theory]
    [InlineData(-1)]
    [InlineData(Packet.MaxBody + 1)]
    [InlineData(int.MaxValue)]
    public void A_length_that_cannot_be_is_refused(int length)
    {
        var reader = new PacketReader();
        // Only the length is written and no body follows, so the reader has to refuse it from the
        // header alone. -1 and MaxBody + 1 lie just outside of the allowed range.
        BitConverter.TryWriteBytes(reader.Free.Span, length);
        reader.Commit(Packet.HeaderSize);
        var error = Assert.Throws<InvalidDataException>(() => reader.TryRead(out _, out _));
        Assert.Contains(length.ToString(), error.Message);
    }
}
