using Q7GameMessage;

namespace Oxnyl.Server;

public static class Refusals
{
    /// <summary>What a reply says of a refusal: its error code, or 0 for none.</summary>
    public static int Ret(this Enum? refusal) => refusal == null ? 0 : Convert.ToInt32(refusal);

    /// <summary>The reply that says no more than whether the request was refused.</summary>
    public static void ReplyResult(this Call call, Enum? refusal) => call.Reply(new CC_OperateResultResp { Ret = refusal.Ret() });

    /// <summary>Where no reply has a place for the refusal, the common error tells it.</summary>
    public static void ShowIfRefused(this Call call, Enum? refusal)
    {
        if (refusal != null)
            call.Player.ShowError(refusal);
    }
}
