/*
 * Keeps the activity model and the daily done counts up to date from server pushes.
 * RegisterActivityMsg binds the handlers; those that change the model go through OnActivity, which
 * raises ActivityInfo.Changed after the handler has run. The daily counts live in a map outside
 * the model, use plain On, and are read through GetActivityDailyDoneCount. Both stores are emptied
 * on Resetting.
 */
using Google.Protobuf;
using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Activities, their chests and the infinite trial. Scripts read the model whenever they are told that it has changed.</summary>
public partial class Gate
{
    readonly Map<int, int> m_ActivityDailyDoneCountMgr = new();
    ActivityInfo m_ActivityData = new();

    public ActivityInfo ActivityData { get => m_ActivityData; set => m_ActivityData = value; }

    public void GetActivenessAward(int awardNode) => BaseRPC<CB_GetActivenessAwardReq>(MsgId.CbGetActivenessAward, m => m.AwardNode = awardNode);

    /// <summary>Asks for the record of the infinite trial.</summary>
    public void GetInfiTrialData() => BaseRPC(MsgId.CbGetInfoTrialDataReq, BuildMsg<NoneReq>());

    /// <summary>
    /// An activity that has no entry counts as done 0 times, so callers need not check for it
    /// first.
    /// </summary>
    [ForOthers]
    public int GetActivityDailyDoneCount(int activityId) => m_ActivityDailyDoneCountMgr.TryGetValue(activityId, out int count) ? count : 0;

    /// <summary>
    /// Clears the daily counts alone; the model and its completion records stay.
    /// </summary>
    public void ResetActivityData() => m_ActivityDailyDoneCountMgr.Clear();

    void RegisterActivityMsg()
    {
        On<CC_ActivityDoneCountSync>(MsgId.CcActivityDoneCount, HandleActivityDoneCountSync);
        OnActivity<BC_ActivityCompDataSync>(MsgId.BcActCompDataSync, HandleActivityCompletedDataSync);
        OnActivity<BC_InfiTrailDataSync>(MsgId.BcInfiTrialDataSync, HandleInfiTrialDataSync);
        OnActivity<BC_ActivenessAwardedSync>(MsgId.BcActivenessAwardedSync, HandleActivenessAwardedSync);
        Resetting += () =>
        {
            ResetActivityData();
            // The model is emptied in place, so references to it remain valid over a reset.
            m_ActivityData.Reset();
        };
    }

    void OnActivity<T>(MsgId id, Action<T> handler) where T : class, IMessage<T>, new() => On<T>(id, message =>
    {
        // The handler must finish first, because listeners read the model when the signal comes.
        // The signal is raised even if the handler returned early without a change.
        handler(message);
        ActivityInfo.Changed.Raise();
    });

    void HandleActivityDoneCountSync(CC_ActivityDoneCountSync push)
    {
        // Clearing has to come before the loop. With counts 1:3 and 2:1, a ResetAll push naming
        // 1:1 leaves just 1:1; without ResetAll, 2:1 would remain too.
        if (push.ResetAll)
            ResetActivityData();
        foreach (var done in push.ActivityList)
            m_ActivityDailyDoneCountMgr[done.ActivityId] = done.DoneCount;
    }

    /// <summary>Merges: activities that the push does not name stay as they are.</summary>
    void HandleActivityCompletedDataSync(BC_ActivityCompDataSync push)
    {
        // An empty push changes nothing, not even the total activeness it carries.
        if (push.ActCompUnits.Count == 0)
            return;
        m_ActivityData.TotalActiveness = push.TotalActiveness;
        // Reading stops at the first record whose id is not positive: ids 3, 0, 5 store only 3.
        foreach (var record in push.ActCompUnits.TakeWhile(record => record.ActivityId > 0))
        {
            // A known unit is updated in place, so a reference to it held elsewhere shows the new
            // numbers.
            if (m_ActivityData.ActCompleteDatas.TryGetValue(record.ActivityId, out var unit))
                unit.UpdateFromPb(record);
            else
                m_ActivityData.ActCompleteDatas[record.ActivityId] = ActCompUnit.ConvertFromPb(record);
        }
    }

    void HandleInfiTrialDataSync(BC_InfiTrailDataSync push)
    {
        var trial = m_ActivityData.InfiTrialData;
        (trial.TopLevel, trial.CurLevel, trial.CompletedCount) = (push.TopLevel, push.CurLevel, push.CompleteCount);
    }

    void HandleActivenessAwardedSync(BC_ActivenessAwardedSync push)
    {
        // Unlike the completion records, the opened chests are replaced as a whole: a chest
        // missing from the push is no longer listed.
        m_ActivityData.ActivenessAwarded.Clear();
        m_ActivityData.ActivenessAwarded.AddRange(push.AwardNodes);
    }
}
