/*
 * Checks the message classes against the servers' protocol, and Received<T>, which parses into one
 * object that it reuses for each type. Google's own MessageParser serves as the measure for what
 * Received<T> must read or refuse. The remaining tests cover Reset, which empties a request for
 * its next use. Since Parse hands out the same object again, a result has to be compared or copied
 * before the next Parse of its type.
 */
using Front.Gate;
using Google.Protobuf;
using Google.Protobuf.Reflection;
using Oxnyl.Protocol;
using Q7GameMessage;
using Xunit;

namespace Oxnyl.Tests.Protocol;

public class MessageTests
{
    /// <summary>The length of a description changes with every missing, added or misspelt name or number; the repeated fields are counted beside it.</summary>
    public static TheoryData<FileDescriptor, int, int> Files => new()
    {
        { GateReflection.Descriptor, 1826, 0 },
        { LoginServerMessageReflection.Descriptor, 898, 1 },
        { CommonReflection.Descriptor, 1472, 6 },
        { EnumReflection.Descriptor, 3460, 0 },
        { ZqEnumReflection.Descriptor, 8466, 0 },
        { CommReflection.Descriptor, 14802, 45 },
        { AiMessageReflection.Descriptor, 3300, 4 },
        { CellServerMessageReflection.Descriptor, 23793, 84 },
        { BaseServerMessageReflection.Descriptor, 36219, 108 },
    };

    [Theory]
    [MemberData(nameof(Files))]
    public void The_protocol_files_are_those_of_the_servers(FileDescriptor file, int length, int repeated)
    {
        Assert.Equal(length, file.SerializedData.Length);
        // MessageTypes holds the top-level messages only, so repeated fields of nested types are
        // not in this count.
        Assert.Equal(repeated, file.MessageTypes.Sum(type => type.Fields.InDeclarationOrder().Count(field => field.IsRepeated)));
    }

    [Fact]
    public void A_received_message_shows_nothing_of_the_one_before()
    {
        var first = new PbPlayerInfo { Guid = 7, NickName = "a", Positon = new() { X = 1 }, EquipSkills = { new PbEquipSkillInfo { SkillId = 3 } } };
        var second = new PbPlayerInfo { Level = 2 };
        var received = Received<PbPlayerInfo>.Parse(first.ToByteArray());
        Assert.Equal(first, received);
        // The second message sets only Level. The name, the nested position and the list of skills
        // from the first must all be gone, although the object is the same.
        Assert.Same(received, Received<PbPlayerInfo>.Parse(second.ToByteArray()));
        Assert.Equal(second, received);
        Assert.Equal(new PbPlayerInfo(), Received<PbPlayerInfo>.Parse([]));
    }

    [Fact]
    public void Frequent_messages_make_no_garbage_and_read_as_the_parser_reads_them()
    {
        // An id of 1 << 40 does not fit into 32 bits and takes six bytes as a varint, so the
        // reading of long numbers is covered too.
        var move = new CharacterRunResp { EntityId = 1L << 40, Run = true, Direction = new(1, 0, 0), Postion = new(), IsLeaveWall = true };
        var seat = new CC_GambleDataSync { Multiple = 10, BonusPooData = { new BonusPoolDataItem { PoolValue = 5 } }, Coupon = 3 };
        // The count of allocated bytes only grows, so no part can be negative, and the sum is 0
        // only if each part is.
        Assert.Equal(0, Garbage(move) + Garbage(seat) + Garbage(new CastSkillResp { SkillId = 1, Direction = new(0, 1, 0) })
            + Garbage(new Front.Gate.ClientEntityRpcPsh { EntityId = 7, RpcBody = move.ToByteString() }));

        // The later messages leave out fields that the earlier ones set, so a value left behind in
        // the reused object shows up as a difference.
        Compare(move, new CharacterRunResp { Direction = new(0, 0, 1), Postion = new(2, 0, 3) }, new CharacterRunResp { Run = true, Postion = new(0, 5, 0) });
        Compare(new CastSkillResp { SkillId = 1, Direction = new(0, 1, 0) }, new CastSkillResp { Direction = new(2, 0, 0) });
        Compare(new CC_CharacterAttrSync { AttrInfo = new() { Hp = 7 } }, new CC_CharacterAttrSync { AttrInfo = new() { MaxHp = 8 }, AttrBaseInfo = new() { Hp = 9 } });
        Compare(seat, new CC_GambleDataSync { BonusPooData = { new BonusPoolDataItem { PoolId = 1 }, new BonusPoolDataItem { PoolId = 2 } } });
        // The lengths go up by one, down to nothing and back to 3, so a body kept from a longer
        // message would be noticed.
        Compare([.. new[] { 256, 257, 0, 3 }.Select(length => new Front.Gate.ClientEntityRpcPsh { RpcBody = ByteString.CopyFromUtf8(new string('x', length)) })]);

        static long Garbage<T>(T message) where T : class, IMessage<T>, new()
        {
            byte[] bytes = message.ToByteArray();
            // The first Parse creates the reused object and may allocate, so only the second is
            // measured. The counter belongs to this thread, and work on others does not disturb
            // it.
            Received<T>.Parse(bytes);
            long before = GC.GetAllocatedBytesForCurrentThread();
            Received<T>.Parse(bytes);
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }

        // One by one and as the pieces of one message, whole and cut off at every place.
        static void Compare<T>(params T[] messages) where T : class, IMessage<T>, new()
        {
            var parser = new MessageParser<T>(() => new T());
            byte[][] written = [.. messages.Select(message => message.ToByteArray())];
            // A message of n bytes gives n + 1 inputs, from the empty one to the whole. The joined
            // input is valid as well: later single values replace earlier ones, nested messages
            // merge and lists grow.
            foreach (byte[] bytes in written.Append([.. written.SelectMany(one => one)]).SelectMany(all => Enumerable.Range(0, all.Length + 1).Select(end => all[..end])))
            {
                // A cut between two fields can still be read, while one inside a field cannot, so
                // the parser decides which result is expected. The object is used again after a
                // failed Parse, so remains of broken input would show up in the next comparison.
                if (Record.Exception(() => parser.ParseFrom(bytes)) != null)
                    Assert.Throws<InvalidProtocolBufferException>(() => Received<T>.Parse(bytes));
                else
                    Assert.Equal(parser.ParseFrom(bytes), Received<T>.Parse(bytes));
            }
        }
    }

    [Fact]
    public void A_field_that_the_type_does_not_know_is_dropped()
    {
        // Field 13 of a player's record is out of use.
        byte[] bytes = [.. new PbPlayerInfo { Guid = 7 }.ToByteArray(), 13 << 3, 5];
        // 13 << 3 is the tag 104, field 13 with a varint, and 5 is its value. Both bytes must be
        // read past without a trace in the result.
        Assert.Equal(new PbPlayerInfo { Guid = 7 }, Received<PbPlayerInfo>.Parse(bytes));
    }

    [Fact]
    public void A_reset_request_is_empty_and_leaves_the_records_that_it_was_given_alone()
    {
        var place = new Vector3(1, 2, 3);
        var request = new PbPlayerInfo { Guid = 7, NickName = "a", Positon = place, BuffData = { new PbBuffInfo() } };
        // Reset must let go of the nested records and not clear them in place, because the caller
        // may still use them, as this test does with place.
        request.Reset();
        Assert.Equal(new PbPlayerInfo(), request);
        Assert.Equal(new Vector3(1, 2, 3), place);
    }

    [Fact]
    public void Every_message_can_be_reset()
    {
        var messages = typeof(BaseMsgReset).Assembly.GetTypes().Where(type => type.IsClass && type.IsAssignableTo(typeof(IMessage))).ToList();
        // The types are found by reflection, so a new message is covered by itself. An empty list
        // would let the next check pass without having looked at anything.
        Assert.NotEmpty(messages);
        Assert.DoesNotContain(messages, type => !type.IsAssignableTo(typeof(BaseMsgReset)));
    }
}
