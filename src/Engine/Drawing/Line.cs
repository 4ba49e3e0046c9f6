using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>A band through points that others set: lightning, a beam.</summary>
public sealed class Line : Ribbon
{
    Vector3[] _points = [Vector3.Zero, Vector3.UnitY];
    Vector3[] _placed = [];

    [Setting]
    public Vector3[] Points
    {
        get => _points;
        set => _points = value ?? [];
    }

    /// <summary>The points are places of the world, not of the object.</summary>
    [Setting]
    public bool IsInWorld { get; set; } = true;

    public int PointCount
    {
        get => _points.Length;
        set => Array.Resize(ref _points, Math.Max(0, value));
    }

    public void SetPoint(int index, Vector3 point) => _points[index] = point;

    public override void Draw(Painter painter)
    {
        if (IsInWorld)
        {
            Draw(painter, _points);
            return;
        }
        if (_placed.Length != _points.Length)
            _placed = new Vector3[_points.Length];
        for (int i = 0; i < _points.Length; i++)
            _placed[i] = Transform.ToWorld(_points[i]);
        Draw(painter, _placed);
    }
}
