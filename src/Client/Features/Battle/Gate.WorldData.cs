using Q7GameMessage;

namespace ZqNetWork;

/// <summary>First and fastest completions.</summary>
public partial class Gate
{
    public void GetBattleCompleteRecords() => BaseRPC(MsgId.CbGetBattleCompletdRecord, BuildMsg<NoneReq>());

    void RegisterWorldDataMsg() { }
}
