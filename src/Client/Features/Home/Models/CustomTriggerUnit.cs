/*
 * Copies one trigger of a custom scene from its record into plain fields.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>A trigger of the custom scene in which the player is.</summary>
public sealed class CustomTriggerUnit
{
    public readonly Vector3 Postion = new();
    public int TriggerId, OldTriggerId, Param1, Param2;
    public float Angle;

    public void ConvertFromPb(PbCustomTriggerUnit? record)
    {
        // A null record leaves all values as they were.
        if (record == null)
            return;
        (TriggerId, OldTriggerId, Angle, Param1, Param2) = (record.TriggerId, record.OldTriggerId, record.Angle, record.Param1, record.Param2);
        // The coordinates are copied one by one into the unit's own vector; a record without a
        // place keeps the old ones.
        if (record.Postion is { } at)
            (Postion.X, Postion.Y, Postion.Z) = (at.X, at.Y, at.Z);
    }
}
