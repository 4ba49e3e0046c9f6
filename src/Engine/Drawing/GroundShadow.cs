using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>The soft shadow of the model on the same object, on a <see cref="Seabed"/>: the higher it swims, the farther off that falls.</summary>
public sealed class GroundShadow : Visual
{
    ModelVisual? _caster;

    /// <summary>Its outline from above, the nose at the top; it is stretched to the model's size.</summary>
    [Setting]
    public Sprite? Shape { get; set; }

    public override void Draw(Painter painter)
    {
        // Between the layers of the interface there is no ground.
        var camera = painter.Camera;
        if (!camera.TestsDepth || !Shape.Exists() || _caster is not { Enabled: true, Model: { } model })
            return;
        ref readonly var toWorld = ref Transform.ToWorldMatrix;
        var eye = camera.Transform;
        var center = Vector3.Transform(model.Center with { Y = 0 }, toWorld);
        center += (eye.Right * 0.5f - eye.Up) * (0.28f + 0.09f * center.Y) + eye.Forward * (camera.Far / 2);
        var ahead = Vector3.TransformNormal(new Vector3(0, 0, model.Size.Z * 0.6f), toWorld);
        var aside = Vector3.TransformNormal(new Vector3(MathF.Max(model.Size.X, model.Size.Y * 0.8f) * 0.6f, 0, 0), toWorld);
        uint color = painter.Bytes(Color.WithAlpha(Color.A * _caster.Color.A * (1 - _caster.Gone)));
        var vertices = painter.Take(Shape.Texture, 4, 6, out var indices, out int first);
        vertices[0] = new Vertex(center + ahead - aside, Vector2.Zero, color);
        vertices[1] = new Vertex(center + ahead + aside, Vector2.UnitX, color);
        vertices[2] = new Vertex(center - ahead + aside, Vector2.One, color);
        vertices[3] = new Vertex(center - ahead - aside, Vector2.UnitY, color);
        Painter.SetQuad(indices, first);
    }

    protected override void OnCreated() => _caster = Object.GetComponent<ModelVisual>();
}
