using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The furniture that stands on one land of a home.</summary>
public sealed class HomeLandInfo
{
    /// <summary>By guid.</summary>
    public readonly Map<long, FurnitureInfo> m_Furnitures = new();
    public long m_OwnGuid;
    public int m_LandType;

    public static HomeLandInfo? ConvertFromPbInfo(BC_GetHomeLandInfoResp? reply)
    {
        if (reply == null)
            return null;
        var land = new HomeLandInfo { m_OwnGuid = reply.OwnGuid, m_LandType = reply.HomeLandType };
        foreach (var piece in reply.Furnitures.Select(FurnitureInfo.ConvertFromPbInfo).OfType<FurnitureInfo>())
            land.m_Furnitures[piece.m_Guid] = piece;
        return land;
    }
}
