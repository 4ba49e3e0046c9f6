/*
 * Keeps the first and fastest completion of each scene. GetBattleCompleteRecords asks for them,
 * and the answer, under the same message id, replaces both tables before the event is raised.
 * Resetting empties them too.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>First and fastest completions.</summary>
public partial class Gate
{
    readonly BattleCompleteRecord mBattleCompleteRecords = new();

    public BattleCompleteRecord BattleCompleteRecords => mBattleCompleteRecords;

    public void GetBattleCompleteRecords() => BaseRPC(MsgId.CbGetBattleCompletdRecord, BuildMsg<NoneReq>());

    void RegisterWorldDataMsg()
    {
        Resetting += mBattleCompleteRecords.Reset;
        On<BC_BattleCompleteRecordSync>(MsgId.CbGetBattleCompletdRecord, HandleBattleCompleteRecordSync);
        On<BC_BattleCompleteNewRecordSync>(MsgId.BcBattleCompletdNewRecord, HandleBatteCompleteNewRecordSync);
    }

    void HandleBattleCompleteRecordSync(BC_BattleCompleteRecordSync push)
    {
        // Scenes that are missing from the new answer would otherwise keep their old teams.
        mBattleCompleteRecords.Reset();
        Fill(mBattleCompleteRecords.FirstCompleteRecords, push.FirstFinishData);
        Fill(mBattleCompleteRecords.FastestCompleteRecords, push.FastestFinishData);
        // Raised after both tables are filled, so that listeners never read a half-built record.
        Raise(EntityEventType.BattleCompleteRecordSync);

        static void Fill(Dictionary<int, BattleCompleteTeam> teams, IEnumerable<PbBattleCompleteTeamInfo> records)
        {
            // SceneId is the key, so a later record for the same scene replaces the earlier one.
            foreach (var record in records)
                (teams[record.SceneId] = new BattleCompleteTeam()).ConvertFromPb(record);
        }
    }

    /// <summary>The records that are kept change only with the next full answer.</summary>
    void HandleBatteCompleteNewRecordSync(BC_BattleCompleteNewRecordSync push) => Raise(EntityEventType.BatteCompleteNewRecordSync, push);
}
