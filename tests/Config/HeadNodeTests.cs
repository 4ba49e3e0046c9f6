/*
 * Feeds hand-written bytes to HeadNode and checks how it fills a config row when the data does not
 * fit the row's columns. A test passes Read one callback for the header that names the columns and
 * one for the records. Read lays both in one memory stream, has a fresh root node construct itself
 * from the header, then reads the records into the same row.
 */
using Oxnyl.Client;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Config;

public class HeadNodeTests
{
    [Fact]
    public void What_the_game_does_not_know_is_logged_once_a_column_and_the_next_ones_still_read()
    {
        var lines = new List<string>();
        var output = Log.Output;
        Log.Output = (_, text) => lines.Add(text);
        var row = new Config_FishGun { GunType = NylGunType.BombGun };
        try
        {
            // Three top columns follow: Colour, which the row lacks, GunType and Speed. Colour
            // holds a Speed of its own, whose "light" must be passed over without reaching the
            // row's Speed.
            Read(row, writer =>
            {
                writer.Write("Colour");
                writer.Write("");
                writer.Write((byte)HeadNode.Kind.Struct);
                writer.Write(2);
                WriteNode(writer, "Red", "int");
                WriteNode(writer, "Speed", "string");
                WriteNode(writer, "GunType", "NylGunType");
                WriteNode(writer, "Speed", "int");
            }, 3, writer =>
            {
                foreach (string gun in new[] { "", "Harpoon", "Trident" })
                {
                    writer.Write(7);
                    writer.Write("light");
                    writer.Write(gun);
                    writer.Write(12);
                }
            }, records: 3);
        }
        finally
        {
            Log.Output = output;
        }
        Assert.Equal((NylGunType.BombGun, 12), (row.GunType, row.Speed));
        // The empty gun name logs nothing, Harpoon is logged, and Trident is not, as GunType has
        // been logged by then.
        Assert.Collection(lines, line => Assert.StartsWith("Colour\t", line), line => Assert.StartsWith("GunType\tHarpoon\t", line));
    }

    [Theory]
    [InlineData(-1)]
    [InlineData(1000000000)]
    public void A_length_that_lies_is_refused(int length)
    {
        // No elements follow the length, so the error has to come from the length itself or from
        // the stream's end.
        var error = Assert.Throws<InvalidDataException>(() => Read(new Config_MonsterBasis(), writer =>
        {
            writer.Write("AllSkillID");
            writer.Write("");
            writer.Write((byte)HeadNode.Kind.Array);
            writer.Write(1);
            WriteNode(writer, "AllSkillID", "int");
        }, 1, writer => writer.Write(length)));
        Assert.Contains("AllSkillID", error.Message);
    }

    static void WriteNode(BinaryWriter writer, string name, string type)
    {
        writer.Write(name);
        writer.Write(type);
        writer.Write((byte)HeadNode.Kind.Primitive);
        // A plain column has no children, so their count is zero.
        writer.Write(0);
    }

    static void Read(object row, Action<BinaryWriter> header, int nodes, Action<BinaryWriter> record, int records = 1)
    {
        using var writer = new BinaryWriter(new MemoryStream());
        writer.Write(nodes);
        header(writer);
        record(writer);
        writer.BaseStream.Position = 0;
        using var reader = new BinaryReader(writer.BaseStream);
        var root = new HeadNode();
        root.Construct(reader);
        // The records lie back to back, so one that took too few or too many bytes would shift
        // those after it.
        for (int i = 0; i < records; i++)
            root.Read(reader, row);
    }
}
