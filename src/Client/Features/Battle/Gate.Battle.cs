using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Waves and monsters to come, and the records of battles.</summary>
public partial class Gate
{
    public void BackToLastCityScene() => BaseRPC(MsgId.CbBackToLastCityScene, BuildMsg<NoneReq>());

    public void GetBattleWaveIndex() => CellRPC(MsgId.CcBattleWaveSync, BuildMsg<NoneReq>());

    void RegisterBattleMsg() { }
}
