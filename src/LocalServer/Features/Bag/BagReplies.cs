using Q7GameMessage;

namespace Oxnyl.Server;

static class BagReplies
{
    /// <summary>The reply that says no more than whether the request was refused.</summary>
    public static void ReplyResult(this Call call, Enum? refusal) => call.Reply(new CC_OperateResultResp { Ret = refusal.Ret() });
}
