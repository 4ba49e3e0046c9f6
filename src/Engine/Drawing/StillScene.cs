using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>
/// Spares a processor that draws the work on solids that rest and on the backdrop behind them. They are drawn once into a picture that has their
/// depth too, and each frame begins with that.
/// </summary>
public sealed class StillScene(IDrawingDevice device) : DrawingRelay(device)
{
    /// <summary>How many frames on end all of it has to stay the same: while a scene opens, a picture would only hold it up.</summary>
    public const int Rest = 50;

    /// <summary>Those of the view that waits: how to draw them shows when its backdrop comes.</summary>
    readonly List<Solid> _solids = [];
    View? _waiting;
    ulong _hash;
    int _age;
    int _picture;
    bool _hasBackdrop;

    public override void Begin(in View view)
    {
        DrawHeld();
        if (view is { Clear: not null, TestsDepth: true, Target: 0 })
            _waiting = view;
        else
            base.Begin(view);
    }

    public override void End()
    {
        if (!_hasBackdrop)
            Forget();
        _hasBackdrop = false;
        base.End();
    }

    public override void DrawMesh(int mesh, int texture, in MeshLook look, Rect? clip)
    {
        if (_waiting != null)
            _solids.Add(new Solid(mesh, texture, look, clip));
        else
            base.DrawMesh(mesh, texture, look, clip);
    }

    public override void DrawBackdrop(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices)
    {
        if (_waiting is { } view)
        {
            _hasBackdrop = true;
            ulong hash = Mix((uint)view.GetHashCode(), vertices);
            foreach (var solid in _solids)
            {
                if (solid.Rests)
                    hash = Mix<MeshLook>(Mix(hash, (uint)solid.Mesh), [solid.Look]);
            }
            if (hash != _hash)
                Forget();
            _hash = hash;
            if (++_age == Rest)
                Keep(view, vertices, indices);
            if (_picture != 0)
            {
                _waiting = view with { Clear = null, Start = _picture };
                _solids.RemoveAll(solid => solid.Rests);
                DrawHeld();
                return;
            }
        }
        base.DrawBackdrop(vertices, indices);
    }

    protected override void DrawHeld()
    {
        if (_waiting is not { } view)
            return;
        _waiting = null;
        Device.Begin(view);
        foreach (var solid in _solids)
            Device.DrawMesh(solid.Mesh, solid.Texture, solid.Look, solid.Clip);
        _solids.Clear();
    }

    void Keep(in View view, ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> indices)
    {
        var size = view.Pixels.Size;
        _picture = CreateStart((int)size.X, (int)size.Y);
        if (_picture == 0)
            return;
        var upsideDown = Matrix4x4.CreateScale(1, -1, 1);
        Device.Begin(view with { Target = _picture, Pixels = new Rect(Vector2.Zero, size), ViewProjection = view.ViewProjection * upsideDown });
        foreach (var solid in _solids)
        {
            if (solid.Rests)
                Device.DrawMesh(solid.Mesh, solid.Texture, solid.Look, solid.Clip);
        }
        Device.DrawBackdrop(vertices, indices);
    }

    void Forget()
    {
        if (_picture != 0)
            DestroyTexture(_picture);
        (_picture, _age) = (0, 0);
    }

    readonly record struct Solid(int Mesh, int Texture, MeshLook Look, Rect? Clip)
    {
        /// <summary>A skin may change while it looks the same from here.</summary>
        public bool Rests => Texture == 0 && Clip == null && Look.Motion == Vector4.Zero && Look.Tint.W >= 1;
    }
}
