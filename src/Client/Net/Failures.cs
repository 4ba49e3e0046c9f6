using Q7GameMessage;

namespace ZqNetWork;

/// <summary>What handlers and listeners throw. The game drops the other lines of <see cref="Dbg"/>, but takes these. Main thread only.</summary>
static class Failures
{
    public static event Action<string>? Reported;

    /// <summary>A secret message is being handled. The text of an exception may quote what came with it, so only its type and place are told.</summary>
    public static bool AreDiscreet { get; set; }

    /// <summary>Of the login, the safe, a player's identity and payments.</summary>
    public static bool IsSecret(MsgId id) => id is MsgId.CbAccountLogin or MsgId.CbBindOpenAccount or MsgId.CcAccountWealthMigrate
        or (>= MsgId.CbWarehouseAuth and <= MsgId.CbWarehouseTransferRecord)
        or MsgId.CbRealIdentityAuthenticate or MsgId.CbWelfareBindMobilePhone
        or MsgId.CbRolePay or MsgId.CcRolePay or MsgId.CcSyncPayComplete or MsgId.CcRedpacketConvert or MsgId.CcRedpacketConvertRecord;

    public static string Reason(Exception e) => AreDiscreet ? $"{e.GetType()}" : e.Message;

    public static string Whole(Exception e) => AreDiscreet ? $"{e.GetType()}\n{e.StackTrace}" : e.ToString();

    public static void Report(string text)
    {
        Dbg.LogError(text);
        Reported?.Invoke(text);
    }
}
