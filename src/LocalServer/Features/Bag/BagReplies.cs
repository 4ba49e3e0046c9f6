using Q7GameMessage;

namespace Oxnyl.Server;

static class BagReplies
{
    /// <summary>The reply that says no more than whether the request was refused.</summary>
    public static void ReplyResult(this Call call, Enum? refusal) => call.Reply(new CC_OperateResultResp { Ret = refusal.Ret() });

    /// <summary>Where no reply has a place for the refusal, the common error tells it.</summary>
    public static void ShowIfRefused(this Call call, Enum? refusal)
    {
        if (refusal != null)
            call.Player.ShowError(refusal);
    }
}
