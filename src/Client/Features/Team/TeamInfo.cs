/*
 * Models the player's team from full records and from smaller updates. ConvertFromPbInfo builds a
 * new object from a full record; the other methods then change it in place as members,
 * applications, settings, deposits and bid items come in. Members and applications are keyed by
 * guid. Bid items live in a list for their order and in a dictionary for lookup, and AppendBidItem
 * fills both.
 */
using Google.Protobuf.Collections;
using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The player's own team or gold group, as the base server has told it. A record without its guid counts as none.</summary>
public sealed class TeamInfo
{
    public long m_Guid;
    public bool m_IsGroup;
    public int m_TargetId;
    public string m_Desc = "";
    public int m_LvMin, m_LvMax;
    public long m_CaptainGuid;

    /// <summary>Only the base record tells this; the whole team's does not.</summary>
    public bool m_IsInMatch;
    public int m_FightScoreLimit;
    public bool m_IncomeAllocDefalut = true;
    public int m_PurplePriceLimit, m_OrangePriceLimit, m_LordCount;
    public readonly Map<long, TeamMemberInfo> m_Members = new();
    public readonly Map<long, TeamApplyInfo> m_Applys = new();

    /// <summary>Whom each member has chosen.</summary>
    public readonly Map<long, long> m_SoulPartners = new();

    /// <summary>Who has paid a deposit, by item.</summary>
    public readonly Map<int, List<long>> m_DepostitItems = new();
    public readonly List<GroupBidItemInfo> m_BidItems = [];
    /// <summary>
    /// Finds the objects of m_BidItems by guid. An item added to the public list directly would be
    /// unknown here, and AddBidItem would then append it a second time.
    /// </summary>
    readonly Dictionary<long, GroupBidItemInfo> bidItemsByGuid = [];

    public Map<long, long> SoulPartners => m_SoulPartners;

    public List<GroupBidItemInfo> BidItems => m_BidItems;

    /// <returns>Null when the record names no team.</returns>
    public static TeamInfo? ConvertFromPbInfo(PbTeamInfo? info)
    {
        if (info is not { TeamGuid: > 0 })
            return null;
        var team = new TeamInfo
        {
            m_Guid = info.TeamGuid,
            m_TargetId = info.TargetId,
            m_Desc = info.Desc,
            m_LvMin = info.LvMin,
            m_LvMax = info.LvMax,
            m_IsGroup = info.IsGroup,
            m_CaptainGuid = info.CaptainGuid,
        };
        // ConvertFromPbInfo returns null only for null, which the records in this list are not;
        // hence the null-forgiving operator.
        foreach (var member in info.Members)
            team.m_Members[member.MemberGuid] = TeamMemberInfo.ConvertFromPbInfo(member)!;
        foreach (var apply in info.Applys)
            team.m_Applys[apply.MemberGuid] = TeamApplyInfo.ConvertFromPbInfo(apply)!;
        team.SetSoulPartners(info.SoulInfos);
        // A team without group data ends here and keeps the defaults: no limits set, no deposits,
        // no bid items, and m_IncomeAllocDefalut true.
        if (info.GroupExtendInfo is not { } group)
            return team;
        team.UpdateGroupCaptainSetInfo(group.FightScoreLimit, group.IncomeAllocDefault, group.PurplePriceLimit, group.OrangePriceLimit, group.LordCount);
        team.SetDeposits(group.DepositeList);
        foreach (var item in group.BidItems)
            team.AppendBidItem(item);
        return team;
    }

    /// <summary>
    /// Changes the base values only; members, applications and group data stay. A null record or a
    /// guid of 0 is ignored, so this cannot clear the team.
    /// </summary>
    public void UpdatebaseInfoFromPbInfo(PbTeamBaseInfo? info)
    {
        if (info is not { TeamGuid: > 0 })
            return;
        (m_Guid, m_TargetId, m_Desc, m_LvMin, m_LvMax) = (info.TeamGuid, info.TargetId, info.Desc, info.LvMin, info.LvMax);
        (m_IsGroup, m_CaptainGuid, m_IsInMatch) = (info.IsGroup, info.CaptainGuid, info.IsInmatch);
    }

    public void UpdateGroupCaptainSetInfo(int fightScoreLimit, bool incomeAllocDefault, int purplePrice, int orangePrice, int lordCount)
    {
        (m_FightScoreLimit, m_IncomeAllocDefalut, m_LordCount) = (fightScoreLimit, incomeAllocDefault, lordCount);
        (m_PurplePriceLimit, m_OrangePriceLimit) = (purplePrice, orangePrice);
    }

    /// <summary>
    /// The push holds the whole list: items that it does not name are dropped. AddDepostitItem, in
    /// contrast, touches one item.
    /// </summary>
    public void UpdateDepositeInfoFromPb(BC_GroupDepositeInfoSync push) => SetDeposits(push.DepositeList);

    /// <summary>Takes the place of what was known of this item.</summary>
    public void AddDepostitItem(int itemId, IEnumerable<long> guidList) => m_DepostitItems[itemId] = [.. guidList];

    /// <summary>The others who are online and in the same room as this member.</summary>
    [ForOthers]
    public List<long> GetSameRoomMemberGuids(long selfGuid)
    {
        List<long> guids = [];
        // Without this member there is no room to compare with, so the list is empty.
        if (GetMember(selfGuid) is not { } self)
            return guids;
        foreach (var (guid, member) in m_Members)
        {
            // The member's own online state is not asked. If he is in room 7, with one online and
            // one offline member there too, only the online one is returned.
            if (guid != selfGuid && member.m_CurRoomId == self.m_CurRoomId && member.m_IsOnline)
                guids.Add(guid);
        }
        return guids;
    }

    public TeamMemberInfo? GetMember(long guid) => m_Members.TryGetValue(guid, out var member) ? member : null;

    public void AddOrUpdateMember(PbTeamMemberInfo? info)
    {
        if (info is not { MemberGuid: > 0 })
            return;
        // A known member is updated in place, so references to him stay valid and his group data
        // survives a record that lacks it.
        if (GetMember(info.MemberGuid) is { } known)
            known.UpdateFromPbInfo(info);
        else
            m_Members[info.MemberGuid] = TeamMemberInfo.ConvertFromPbInfo(info)!;
    }

    /// <summary>
    /// Takes away the member's entry alone; the captain's guid and the soul partners are not
    /// touched.
    /// </summary>
    public void RemoveMember(long guid) => m_Members.Remove(guid);

    public void AddOrUpdateApply(PbTeamApplyInfo? info)
    {
        if (info is not { MemberGuid: > 0 })
            return;
        if (m_Applys.TryGetValue(info.MemberGuid, out var known))
            known.UpdateFromPbInfo(info);
        else
            m_Applys[info.MemberGuid] = TeamApplyInfo.ConvertFromPbInfo(info)!;
    }

    public void RemoveApply(long guid) => m_Applys.Remove(guid);

    /// <summary>An item that is known keeps its place.</summary>
    public void AddBidItem(PbGroupBidItemInfo? info)
    {
        if (info == null)
            return;
        // Updating the known object keeps the bids it has gathered: with bids 0 to 2 held, a
        // record with bid 3 alone leaves four. A new object would lose the first three.
        if (bidItemsByGuid.TryGetValue(info.ItemGuid, out var known))
            known.UpdateFromPbInfo(info);
        else
            AppendBidItem(info);
    }

    /// <summary>Of two pairs with the same sponsor the later one holds.</summary>
    internal void SetSoulPartners(RepeatedField<PbTeamSoulUnitInfo> pairs)
    {
        m_SoulPartners.Clear();
        foreach (var pair in pairs)
            m_SoulPartners[pair.Sponsor] = pair.Reciver;
    }

    void SetDeposits(RepeatedField<PbGroupDepositeUnit> units)
    {
        // Cleared first, so that items missing from the new list disappear.
        m_DepostitItems.Clear();
        foreach (var unit in units)
            AddDepostitItem(unit.ItemId, unit.GuidList);
    }

    void AppendBidItem(PbGroupBidItemInfo info)
    {
        var item = new GroupBidItemInfo();
        item.UpdateFromPbInfo(info);
        m_BidItems.Add(item);
        // If a full record names the same guid twice, both objects stand in the list, but the
        // dictionary keeps the first, and later updates reach only that one.
        bidItemsByGuid.TryAdd(info.ItemGuid, item);
    }
}
