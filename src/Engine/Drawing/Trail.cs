using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>A band along the way that the object came.</summary>
public sealed class Trail : Ribbon, ILateFrameStep
{
    const int Most = 64;

    // The newest point comes first.
    readonly Vector3[] _points = new Vector3[Most];
    readonly double[] _times = new double[Most];
    int _count;

    /// <summary>Seconds until a point of the way is forgotten.</summary>
    [Setting]
    public float Lifetime { get; set; } = 0.4f;

    /// <summary>How far the object moves before a new point is kept.</summary>
    [Setting]
    public float Step { get; set; } = 0.05f;

    public void Clear() => _count = 0;

    public void OnLateFrame()
    {
        var at = Transform.Position;
        double now = World.Current.Time.Now;
        while (_count > 0 && now - _times[_count - 1] > Lifetime)
            _count--;
        if (_count < 2 || Vector3.DistanceSquared(_points[1], at) > Step * Step)
        {
            int kept = Math.Min(_count, Most - 1);
            Array.Copy(_points, 0, _points, 1, kept);
            Array.Copy(_times, 0, _times, 1, kept);
            _count = kept + 1;
        }
        // The first point stays with the object.
        _points[0] = at;
        _times[0] = now;
    }

    public override void Draw(Painter painter) => Draw(painter, _points.AsSpan(0, _count));

    protected override void OnDisabled() => Clear();
}
