/*
 * Keeps the base data of one home: owner, values, warehouse, visitors, follows, presents and
 * labels. ConvertHomeInfoFromPb fills a new object once from the full reply, and Gate then applies
 * single changes through SetHomeInfoChange, the properties and the warehouse. Nothing here raises
 * Changed by itself; the handlers in Gate do so after they write.
 */
using Oxnyl.Client;
using Oxnyl.Engine;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>What is known of a home without going there.</summary>
public sealed class HomeInfo
{
    /// <summary>The own home has changed by a message that raises no event.</summary>
    public static Signal Changed { get; } = new();

    public readonly WarehouseInfo m_Warehouse = new();
    public readonly List<SimpleHomeRoleInfo> m_VisitedList = [];

    /// <summary>Those whose homes the owner follows.</summary>
    public readonly List<SimpleHomeRoleInfo> m_AttentList = [];

    /// <summary>By the giver's guid.</summary>
    public readonly Map<long, HomePresentInfo> m_PresentData = new();
    public readonly List<HomeLabelInfo> m_HomeLabels = [];

    public long m_OwnerGuid;
    public string m_OwnerName = "", m_Description = "", m_LocationAddress = "";
    public int m_OwnerLv, m_OwnerHeroId;
    public int m_HomeUid, m_Prosperity, m_Worth, m_Charm;
    public bool m_IsAvailable;

    /// <summary>Where its house stands.</summary>
    public int m_CommunityNumber, m_StreetNumber, m_HouseIndex;

    /// <summary>
    /// Setting it tells nobody, so whoever writes it must raise Changed afterwards.
    /// </summary>
    public string Description { get => m_Description; set => m_Description = value; }

    public string LocationAddress { get => m_LocationAddress; set => m_LocationAddress = value; }

    public WarehouseInfo Warehouse => m_Warehouse;

    public List<SimpleHomeRoleInfo> VisitedList => m_VisitedList;

    public List<SimpleHomeRoleInfo> AttentList => m_AttentList;

    /// <summary>Fills a new home. Of two records under one key the later holds.</summary>
    public void ConvertHomeInfoFromPb(CB_GetHomeBaseInfoResp reply)
    {
        (m_OwnerGuid, m_OwnerName, m_OwnerLv, m_OwnerHeroId) = (reply.Ownerguid, reply.Ownername, reply.OwnerLv, reply.OwnerHeroId);
        (m_HomeUid, m_Prosperity, m_Worth, m_Charm) = (reply.Homeuid, reply.Prosperity, reply.Worth, reply.Charm);
        (m_Description, m_IsAvailable, m_LocationAddress) = (reply.Description, reply.IsAvailable, reply.LocationAddress);
        (m_CommunityNumber, m_StreetNumber, m_HouseIndex) = (reply.CommunityNumber, reply.StreetNumber, reply.HouseIndex);
        // A reply without a warehouse counts as an empty one.
        foreach (var stack in reply.WareHouse?.Furnitures ?? [])
            m_Warehouse.AddSimpleFurniture(stack.Furnitureid, stack.Count);
        foreach (var halidom in reply.WareHouse?.Halidoms ?? [])
            m_Warehouse.UpdateHalidomInfoChange(halidom);
        m_VisitedList.AddRange(reply.Visitedlist.Select(SimpleHomeRoleInfo.From));
        m_AttentList.AddRange(reply.Attentlist.Select(SimpleHomeRoleInfo.From));
        // A record without role data is skipped, since the giver's guid is the key.
        foreach (var record in reply.PresentData.Where(record => record.RoleData != null))
        {
            // A second record of the same giver starts a new HomePresentInfo, so items of the
            // first are lost and not summed. Within a record, item 1 listed with 3 and then 5 ends
            // as 5.
            var presents = m_PresentData[record.RoleData.Guid] = new HomePresentInfo(SimpleHomeRoleInfo.From(record.RoleData));
            foreach (var line in record.PresentDict)
                presents.PresentDict[line.ItemId] = line.ItemNum;
        }
        foreach (var label in reply.VisitorLabels)
            m_HomeLabels.Add(new() { Content = label.Content, VisitorGuid = label.VisitorGuid, VisitorNick = label.Nick, EditTime = label.EditTime });
    }

    /// <summary>
    /// The value is the new total and not a difference: Charm with 40 sets m_Charm to 40, whatever
    /// it was.
    /// </summary>
    public void SetHomeInfoChange(ZqHomeBaseInfoType type, int value)
    {
        // Types without a case are ignored, so a new kind of value needs its own case here to have
        // any effect.
        switch (type)
        {
            case ZqHomeBaseInfoType.HomeUid: m_HomeUid = value; break;
            case ZqHomeBaseInfoType.Prosperity: m_Prosperity = value; break;
            case ZqHomeBaseInfoType.Worth: m_Worth = value; break;
            case ZqHomeBaseInfoType.Charm: m_Charm = value; break;
        }
    }
}
