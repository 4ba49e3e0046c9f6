using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The requests about activities that go by the avatar. What comes of them is pushed to the gate.</summary>
public partial class Avatar
{
    public void DoBeginActivity(int activityUid) => CellCall<CC_ActivityBeginReq>(MsgId.CcActivityBegin, m => m.ActivityUid = activityUid);

    public void GetActivityData() => BaseCall(MsgId.CbGetActivityData, Gate.BuildMsg<CB_GetActivityDataReq>());

    public void EnterInfiniteTrial(int trialUid) => BaseCall<CB_EnterInfiniteTrialReq>(MsgId.CbEnterInfiniteTrial, m => m.InfiniteTrialUid = trialUid);
}
