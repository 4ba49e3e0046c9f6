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
        Assert.Equal(repeated, file.MessageTypes.Sum(type => type.Fields.InDeclarationOrder().Count(field => field.IsRepeated)));
    }

    [Fact]
    public void A_received_message_shows_nothing_of_the_one_before()
    {
        var first = new PbPlayerInfo { Guid = 7, NickName = "a", Positon = new() { X = 1 }, EquipSkills = { new PbEquipSkillInfo { SkillId = 3 } } };
        var second = new PbPlayerInfo { Level = 2 };
        var received = Received<PbPlayerInfo>.Parse(first.ToByteArray());
        Assert.Equal(first, received);
        Assert.Same(received, Received<PbPlayerInfo>.Parse(second.ToByteArray()));
        Assert.Equal(second, received);
        Assert.Equal(new PbPlayerInfo(), Received<PbPlayerInfo>.Parse([]));
    }

    [Fact]
    public void A_field_that_the_type_does_not_know_is_dropped()
    {
        // Field 13 of a player's record is out of use.
        byte[] bytes = [.. new PbPlayerInfo { Guid = 7 }.ToByteArray(), 13 << 3, 5];
        Assert.Equal(new PbPlayerInfo { Guid = 7 }, Received<PbPlayerInfo>.Parse(bytes));
    }

    [Fact]
    public void A_reset_request_keeps_its_parts_but_not_their_values()
    {
        var request = new PbPlayerInfo { Guid = 7, NickName = "a", Positon = new() { X = 1 }, BuffData = { new PbBuffInfo() } };
        var position = request.Positon;
        request.Reset();
        Assert.Equal(new PbPlayerInfo { Positon = new() }, request);
        Assert.Same(position, request.Positon);
    }
}
