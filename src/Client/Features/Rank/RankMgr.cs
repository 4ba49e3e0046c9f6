using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The last rank list of each kind. They are everybody's, so they outlast a login.</summary>
public sealed class RankMgr
{
    readonly Dictionary<ZqRankType, List<RankRow>> m_dicRank = [];

    RankMgr()
    {
        for (var type = ZqRankType.Level; type <= ZqRankType.Family; type++)
            m_dicRank[type] = [];
    }

    public static RankMgr Instance => field ??= new();

    public static void ConvertRankRowFromPb(RankRow? row, PbRankRowData? record)
    {
        if (row == null || record == null)
            return;
        (row.RoleGuid, row.HeroId, row.NickName, row.Photo) = (record.RoleGuid, record.HeroId, record.RoleName, record.HeadImgUrl);
        (row.FamilyId, row.FamilyName, row.Value, row.Rank) = (record.FamilyId, record.FamilyName, record.Value, record.Rank);
    }

    public void UpdateRank(ZqRankType type, List<RankRow> rows) => m_dicRank[type] = rows;

    public List<RankRow> GetRankList(ZqRankType type) => m_dicRank.GetValueOrDefault(type) ?? [];
}
