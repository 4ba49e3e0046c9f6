using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>A unit in a custom scene. It keeps the quality with which it was placed.</summary>
public sealed class CustomUnit : Placed
{
    public required Config_CustomUnit Row { get; set; }

    public required int Quality { get; set; }

    public int Score => Row.Score * Quality;

    public override float Radius => Row.Radius;

    public PbCustomSceneUnit Record() =>
        new() { Id = Row.UID, Guid = Guid, ClientIndex = ClientIndex, Positon = Ground.InSpace(At), Angle = Angle, Qlty = Quality };

    /// <summary>What a player gets of it: the parameters are its kind and quality.</summary>
    public PbCustomTriggerUnit Trigger(int id) =>
        new() { TriggerId = id, OldTriggerId = id, Postion = Ground.InSpace(At), Angle = Angle, Param1 = Row.UID, Param2 = Quality };
}
