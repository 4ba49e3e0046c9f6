/*
 * Builds a tree of communities, streets and houses from the community reply and later changes the
 * owner of single houses in it.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The map of all houses. One is found by community number, street number and its place in the street's list.</summary>
public sealed class HomeCommunityMgr
{
    public readonly Map<int, HomeCommunityInfo> m_CommunityMgrData = new();

    public void ConvertHomeCommunityFromPb(CB_GetHomeCommunityInfoResp reply)
    {
        foreach (var record in reply.Data)
        {
            // A number that comes twice replaces the earlier community with all its streets; the
            // two are not merged.
            var community = m_CommunityMgrData[record.Communitynumber] = new HomeCommunityInfo { CommunityNumber = record.Communitynumber };
            foreach (var row in record.Communitydata)
            {
                var street = community.CommunityData[row.Streetnumber] = new HomeStreetInfo { StreetNumber = row.Streetnumber };
                // The order of the reply must be kept, because Houseindex counts places in this
                // list. Sorting or filtering it would make ChangeHouseOwner hit another house.
                street.StreetData.AddRange(row.Streetdata.Select(house => new HomeHouseInfo
                {
                    HouseNumber = house.Housenumber,
                    OwnerGuid = house.Ownerguid,
                    BelongArea = house.Belongarea,
                    TitleDeedGuid = house.Titledeedguid,
                }));
            }
        }
    }

    public void ChangeHouseOwner(CB_CommunityHouseChangeSync push)
    {
        // An unknown community or street, or an index below 0 or past the end, ends here without
        // an error, and the caller is not told.
        if (m_CommunityMgrData.TryGetValue(push.Communitynumber, out var community) && community.CommunityData.TryGetValue(push.Streetnumber, out var street)
            && street.StreetData.ElementAtOrDefault(push.Houseindex) is { } house)
            (house.OwnerGuid, house.TitleDeedGuid) = (push.Ownerguid, push.Titledeedguid);
    }
}
