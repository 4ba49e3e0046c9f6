using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Lets a creature swim its rounds about the place where it was put: the life of a scene that nobody plays in.</summary>
public sealed class Roaming : Component, IFrameStep
{
    Vector3 _home;

    /// <summary>How far it swims to each side, up and down, and to the front and back.</summary>
    [Setting]
    public Vector3 Reach { get; set; } = new(4, 0.3f, 2);

    /// <summary>Seconds for a round; below 0 it goes the other way about.</summary>
    [Setting]
    public float Period { get; set; } = 30;

    /// <summary>Where in the round it begins, from 0 to 1.</summary>
    [Setting]
    public float Start { get; set; }

    public void OnFrame()
    {
        float angle = (float)((World.Current.Time.Now / Period + Start) % 1) * MathF.Tau;
        float slow = angle * 3;
        var (sin, cos) = MathF.SinCos(angle);
        Transform.LocalPosition = _home + Reach * new Vector3(sin, MathF.Sin(slow), cos);
        var way = Reach * new Vector3(cos, 3 * MathF.Cos(slow), -sin) * MathF.Sign(Period);
        Transform.LocalRotation = Angles.Look(way);
    }

    protected override void OnCreated()
    {
        _home = Transform.LocalPosition;
        OnFrame();
    }
}
