using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>What scripts may ask outside of all features. Mostly the answer is no, but none of them waits for it for ever.</summary>
public sealed class ScriptRequests : Feature
{
    /// <summary>The status of a function that players may use.</summary>
    public const int Open = 1;

    public ScriptRequests(GameWorld world)
        : base(world)
    {
        TakeCommands(Base, [MsgId.CbExtendCmd, MsgId.CbEntityExtendCmd], [MsgId.CbExtendCmdPb, MsgId.CbEntityExtendCmdPb]);
        TakeCommands(Cell, [MsgId.CcExtendCmd, MsgId.CcEntityExtendCmd], [MsgId.CcExtendCmdPb, MsgId.CcEntityExtendCmdPb]);
        Base.On<CB_FetchFunctionListReq>(MsgId.CbFetchFunctionList, ListFunctions);
        // Monsters pay, so this server makes and leads them all by itself, whoever controls the room.
        Cell.On<CreateMonsterReq>(MsgId.CcCreateMonster, (call, _) => call.Reply(new NoneResp { Ret = GameError.NoRight.Ret() }));
        Cell.On<ChangeMonsterAIReq>(MsgId.CcChangeMonsterAi, (call, _) => call.Player.ShowError(GameError.NoRight));
    }

    /// <summary>
    /// The commands that features have agreed upon with their scripts, by number. Each is given its text, and answers with another, and why not if it
    /// refuses. No feature takes commands with bytes.
    /// </summary>
    public Dictionary<int, Func<Role, string, (Enum? Refusal, string Text)>> Commands { get; } = [];

    void TakeCommands(GameService service, MsgId[] withText, MsgId[] withBytes)
    {
        foreach (var id in withText)
            service.On<ExtendCmdReq>(id, Answer);
        foreach (var id in withBytes)
            service.On<ExtendCmdPbReq>(id, (call, request) => call.Reply(new ExtendCmdPbResp { Ret = GameError.NotThere.Ret(), CmdId = request.CmdId }));
    }

    void Answer(Call call, ExtendCmdReq request)
    {
        var (refusal, text) = Commands.GetValueOrDefault(request.CmdId)?.Invoke(call.Role, request.CmdData) ?? (GameError.NotThere, "");
        call.Reply(new ExtendCmdResp { Ret = refusal.Ret(), CmdId = request.CmdId, CmdData = text });
    }

    /// <summary>This server switches none off.</summary>
    static void ListFunctions(Call call, CB_FetchFunctionListReq request) => call.Reply(new CB_FetchFunctionListResp
    {
        Functions = { Enum.GetValues<NylFunctionIndex>().Where(index => index != 0).Select(index => new PbFunctionItem { Index = (int)index, Status = Open }) },
    });
}
