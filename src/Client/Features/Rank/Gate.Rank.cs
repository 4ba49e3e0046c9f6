using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Rank lists, and those that share out a prize pool.</summary>
public partial class Gate
{
    public void RequestRankList(ZqRankType type) => BaseRPC<CB_GetRankReq>(MsgId.CbGetRankList, m => m.Type = type);

    /// <param name="rankType">A <see cref="ZqPrizePoolRankType"/>.</param>
    public void RequestPrizeRankList(int rankType) =>
        BaseRPC<CB_GetPrizePoolRankListReq>(MsgId.CbGetPrizePoolRankList, m => m.Type = (ZqPrizePoolRankType)rankType);

    void RegisterRankMsg()
    {
        On<BC_GetRankResp>(MsgId.CbGetRankList, HandleRankListResp);
        On<CB_GetPrizePoolRankListResp>(MsgId.CbGetPrizePoolRankList, HandlePrizePoolRankResp);
    }

    /// <summary>Each answer makes a list of its own: scripts may keep it.</summary>
    static void HandleRankListResp(BC_GetRankResp reply)
    {
        var rows = new List<RankRow>(reply.RankList.Count);
        foreach (var record in reply.RankList)
        {
            rows.Add(new RankRow());
            RankMgr.ConvertRankRowFromPb(rows[^1], record);
        }
        RankMgr.Instance.UpdateRank(reply.Type, rows);
        Raise(EntityEventType.RankList, reply.Type, RankMgr.Instance.GetRankList(reply.Type));
    }

    static void HandlePrizePoolRankResp(CB_GetPrizePoolRankListResp reply) =>
        Raise(EntityEventType.PrizePoolRankTask, (int)reply.Type, reply.PrizePool, reply.TimeLeft, reply.RankList, reply.RankListPrev);
}
