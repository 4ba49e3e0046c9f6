using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Ranks.</summary>
public partial class Gate
{
    /// <summary>Asks for the record of the infinite trial.</summary>
    public void GetInfiTrialData() => BaseRPC(MsgId.CbGetInfoTrialDataReq, BuildMsg<NoneReq>());

    void RegisterRankMsg() { }
}
