using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Pins the beginning of an effect's line to a part of the model that the effect is put on.</summary>
public sealed class NylFollowPoint : NylEffectTools
{
    Transform? slotPoint;

    [Setting]
    public Line? line { get; set; }

    [Setting]
    public Transform? startPoint { get; set; }

    /// <summary>Without a name it is the model itself.</summary>
    [Setting]
    public string slotName { get; set; } = "";

    public override void OnReset(int effect, Transform? slot)
    {
        if (!line.Exists() || !startPoint.Exists())
            return;
        slotPoint = NylUnitTools.FindTransformByName(slotName, slot);
        IsReset = true;
        OnUpdate();
    }

    public override void OnUpdate()
    {
        if (!slotPoint.Exists() || !line.Exists() || !startPoint.Exists())
            return;
        startPoint.Position = slotPoint.Position;
        line.SetPoint(0, startPoint.LocalPosition);
    }
}
