using Q7GameMessage;

namespace ZqNetWork;

/// <summary>A piece that has been placed.</summary>
public sealed class FurnitureInfo
{
    public readonly List<long> m_ChildGuids = [];

    /// <summary>The roles that use it.</summary>
    public readonly List<long> m_UsingGuids = [];
    public long m_Guid;

    /// <summary>The piece on which it stands.</summary>
    public long m_FatherGuid;

    /// <summary>The number that the client gave when it asked to add the piece.</summary>
    public int m_ClientIndex;
    public int m_FurnitureId, m_PlantUid;
    public Vector3? m_Postion = new();
    public float m_Angle;

    /// <summary>Seconds that its plant still had to grow when the record came.</summary>
    public double m_Time;

    internal static FurnitureInfo? ConvertFromPbInfo(PbHomeLandFurnitureInfo? record)
    {
        if (record == null)
            return null;
        var piece = new FurnitureInfo
        {
            m_Guid = record.Guid,
            m_ClientIndex = record.ClientIndex,
            m_FurnitureId = record.FurnitureId,
            m_Postion = record.Postion?.Clone(),
            m_Angle = record.Angle,
            m_FatherGuid = record.FatherGuid,
            m_PlantUid = record.Plantinfo?.Plantuid ?? 0,
            m_Time = record.Plantinfo?.Remaintime ?? 0,
        };
        piece.m_ChildGuids.AddRange(record.ChildGuids);
        piece.m_UsingGuids.AddRange(record.UsingRoleGuids);
        return piece;
    }
}
