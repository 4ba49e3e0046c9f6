using Q7GameMessage;

namespace ZqNetWork;

/// <summary>A unit in the scene that is being built.</summary>
public sealed class CustomSceneUnit
{
    public readonly Vector3 Postion = new();
    public long Guid;
    public int UnitId, Qlty;

    /// <summary>The number that the client gave when it asked to add the unit.</summary>
    public int ClientIndex;
    public float Angle;

    /// <summary>A record without a place leaves the unit where it is.</summary>
    public void ConvertFromPb(PbCustomSceneUnit? record)
    {
        if (record == null)
            return;
        (UnitId, Guid, Qlty, ClientIndex, Angle) = (record.Id, record.Guid, record.Qlty, record.ClientIndex, record.Angle);
        if (record.Positon is { } at)
            (Postion.X, Postion.Y, Postion.Z) = (at.X, at.Y, at.Z);
    }
}
