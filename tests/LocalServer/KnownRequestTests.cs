/*
 * Compares what the client sends with what the local server answers. The first test reads the
 * client's source text, picks out each call with the pattern at the end and looks up its id and
 * message at the service it goes to. The others enter through a RawClient, send single requests
 * and check the replies. The fixture names "master" as a game master, which the test about
 * monsters depends on.
 */
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;
using Front.Gate;
using Oxnyl.Server;
using Q7GameMessage;
using Xunit;

namespace Oxnyl.Tests.Server;

/// <summary>Whatever the client can send, the game's own server knows.</summary>
public sealed partial class KnownRequestTests() : ServerFixture(new() { GameMasters = ["master"] })
{
    /// <summary>Most requests are called by scripts alone, or by nobody yet: only the source tells them all.</summary>
    [Fact]
    public void Every_request_has_its_answer_on_the_server_that_it_goes_to()
    {
        var calls = Directory.GetFiles(ClientFolder(), "*.cs", SearchOption.AllDirectories).SelectMany(file => Call().Matches(File.ReadAllText(file))).ToList();
        // Assert.All passes on an empty list, so a pattern that no longer fits the source would
        // otherwise go unnoticed.
        Assert.True(calls.Count > 200, $"only {calls.Count} requests were found: are they written in another way now?");
        Assert.All(calls, call =>
        {
            // An id that the enum does not have throws here and fails the test as well.
            var id = Enum.Parse<MsgId>(call.Groups["id"].Value);
            // The method name decides the service: one that begins with Base goes to World.Base,
            // one with Cell to World.Cell.
            GameService service = call.Groups["service"].Value == "Base" ? World.Base : World.Cell;
            Assert.True(service.Knows(id), $"no answer to {id}");
            // An empty message reads any other, and drops what it says.
            if (call.Groups["message"] is { Success: true, Value: var message })
                Assert.Contains(service.Requests, known => known.Id == id && (known.Message.Name == message || known.Message == typeof(NoneReq)));
        });
    }

    [Fact]
    public void A_command_that_no_feature_takes_is_refused_under_its_own_number()
    {
        using var client = RawClient.Enter(Server, "asker");
        client.Ask(MsgId.CbExtendCmd, new ExtendCmdReq { CmdId = 7 });
        client.Call(MsgId.CcEntityExtendCmdPb, new ExtendCmdPbReq { CmdId = 8 });
        var heard = client.Settle();
        // Each refusal repeats the number it was asked with. The two differ, so swapped replies
        // would show.
        Assert.Equal(new ExtendCmdResp { Ret = (int)GameError.NotThere, CmdId = 7 }, heard.One<ExtendCmdResp>(MsgId.CbExtendCmd));
        Assert.Equal(new ExtendCmdPbResp { Ret = (int)GameError.NotThere, CmdId = 8 }, heard.One<ExtendCmdPbResp>(MsgId.CcEntityExtendCmdPb));
    }

    [Fact]
    public void Nobody_makes_or_leads_monsters_and_an_unknown_order_is_told()
    {
        using var client = RawClient.Enter(Server, "master");
        client.Ask(MsgId.CcCreateMonster, new CreateMonsterReq { MonsterUid = 1027 });
        client.Ask(MsgId.CcChangeMonsterAi, new ChangeMonsterAIReq());
        client.Ask(MsgId.CcGmcmdReq, new CBC_PbGMCmd { ParamList = { "/createnpc" } });
        var heard = client.Settle();
        Assert.Equal((int)GameError.NoRight, heard.One<NoneResp>(MsgId.CcCreateMonster).Ret);
        // Even a game master is refused. The first request has a reply of its own, so only the
        // other two appear among the errors, in the order they were sent.
        Assert.Equal([(int)GameError.NoRight, (int)GameError.NotThere], heard.Errors);
    }

    [Fact]
    public void Ticks_and_the_list_of_functions_are_answered()
    {
        using var client = RawClient.Enter(Server, "asker");
        client.Send((int)MsgId.CgClientTick, new ClientTickReq { Tick = 77 });
        // The tick is read directly by its id, before Settle gathers the answers to the rest.
        Assert.Equal(77, ClientTickRep.Parser.ParseFrom(client.Read((int)MsgId.CgClientTick)).Tick);
        client.Ask(MsgId.CbFetchFunctionList, new CB_FetchFunctionListReq());
        var functions = client.Settle().One<CB_FetchFunctionListResp>(MsgId.CbFetchFunctionList).Functions;
        Assert.Contains(new PbFunctionItem { Index = (int)NylFunctionIndex.NylFunctionGuild, Status = ScriptRequests.Open }, functions);
    }

    // The compiler fills in the path of this source file, so the test needs the source tree at the
    // place where it was built. If this file moves to another depth, the relative path must change
    // too.
    static string ClientFolder([CallerFilePath] string path = "") => Path.GetFullPath("../../src/Client", Path.GetDirectoryName(path)!);

    // Fits calls such as CellCall<SomeReq>(MsgId.SomeId and BaseRPC(MsgId.SomeId,
    // BuildMsg<SomeReq>. Both places for the message type share one group, which stays empty if
    // neither is there. One plain argument may stand before the id. An id passed in a variable is
    // not found.
    [GeneratedRegex(@"\b(?<service>Base|Cell)(?:Call|RPC|EntityRPC)(?:<(?<message>\w+)>)?\((?:[\w.]+,)?\s*MsgId\.(?<id>\w+)"
        + @"(?:,\s*(?:Gate\.)?BuildMsg<(?<message>\w+)>)?")]
    private static partial Regex Call();
}
