using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Where a unit is. It goes on knowing its last place when its objects are gone.</summary>
public partial class NylUnit
{
    Vector3 netPosition;

    /// <summary>What is moved, and where the servers are told that the unit is.</summary>
    public Transform? Netransform { get; set; }

    /// <summary>Where others see the unit, if not where it stands.</summary>
    public Transform? SloTransform { get; set; }

    /// <summary>The bone between the model's feet.</summary>
    public Transform? Footstep { get; private set; }

    /// <summary>Places are read from the feet: an animation moves the model away from its object.</summary>
    public bool LookAtFoot { get; set; }

    public Vector3 NetPosition
    {
        get
        {
            if (NetTransformOrRoot.OrNone() is { } at)
                netPosition = (Feet ?? at).Position;
            return netPosition;
        }
    }

    [ForOthers]
    public Vector3 CurPosition => (Feet ?? (SloTransform = SloTransform.OrNone() ?? Transform)).Position;

    Transform? Feet => LookAtFoot ? Footstep.OrNone() : null;

    Transform? NetTransformOrRoot => Netransform = Netransform.OrNone() ?? Transform;

    /// <summary>Moves the unit without telling the servers.</summary>
    public void RestNetPosition(Vector3 position)
    {
        netPosition = position;
        if (NetTransformOrRoot.OrNone() is { } at)
            at.Position = position;
    }

    public void SetNetPosition(Vector3 position)
    {
        RestNetPosition(position);
        OnSyncePosition();
    }

    /// <summary>The same, if the unit can be moved yet.</summary>
    [ForOthers]
    public void CheckNetPosition(Vector3 position) => GetCustomComponent<NylAStar>()?.CkeckMoveToPosition(position);

    /// <summary>Moves and turns the unit without telling the servers.</summary>
    public void RestNetPositionAndRot(Vector3 position, Vector3 euler)
    {
        RestNetPosition(position);
        Turn(Angles.ToRotation(euler));
    }

    public void SetNetPositionAndRotationNoSynce(Vector3 position, Vector3 euler) => RestNetPositionAndRot(position, euler);

    public void SetNetPositionAndRotation(Vector3 position, Vector3 euler)
    {
        RestNetPositionAndRot(position, euler);
        OnSyncePosition();
    }

    public void SetNetRotation(Vector3 euler) => SetNetRotation(Angles.ToRotation(euler));

    public void SetNetRotation(Quaternion rotation)
    {
        Turn(rotation);
        OnSyncePosition();
    }

    /// <summary>Sets the unit down elsewhere, as after a jump through the scene.</summary>
    public void OnMoveToPosition(Vector3 position, Vector3 euler)
    {
        if (!Netransform.Exists())
            return;
        RestNetPositionAndRot(position, euler);
        GetCustomComponent<NylNetAgent>()?.OnUpdatePosition();
    }

    /// <summary>Tells the servers at once where the unit is.</summary>
    public void OnSyncePosition() => GetCustomComponent<NylNetAgent>()?.ImmediatelyUpdatePosition();

    /// <summary>The nearest of the units over the ground; the first of equally near ones.</summary>
    [ForOthers]
    public NylUnit? NearestUnit(NylUnit[] units)
    {
        var from = Flat(Transform.Position);
        return units.MinBy(unit => Vector2.DistanceSquared(from, Flat(unit.Transform.Position)));
    }

    static Vector2 Flat(Vector3 point) => new(point.X, point.Z);

    void Turn(Quaternion rotation)
    {
        if (NetTransformOrRoot.OrNone() is { } at)
            at.Rotation = rotation;
    }
}
