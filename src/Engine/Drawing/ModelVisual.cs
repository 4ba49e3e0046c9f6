using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>Shows a model at the object's place, swimming if it is a creature. It works in the scene and between the layers of the interface.</summary>
public sealed class ModelVisual : Visual, IFrameStep, ITextured
{
    float _phase;
    float _dissolved;
    int _seenInFrame;

    [Setting]
    public Model? Model { get; set; }

    /// <summary>Strokes of the tail in a second.</summary>
    [Setting]
    public float SwimSpeed { get; set; } = 1.2f;

    /// <summary>How far the body of a creature bends: 0 is stiff, 1 lively.</summary>
    [Setting]
    public float SwimStrength { get; set; } = 1;

    /// <summary>How far the tips of a plant sway, for models that stand on the ground.</summary>
    [Setting]
    public float Sway { get; set; }

    /// <summary>Laid over the whole model by its alpha: a hit, a freeze.</summary>
    [Setting]
    public Color FlashColor { get; set; } = Color.Clear;

    /// <summary>0 is whole, 1 gone.</summary>
    [Setting]
    public float Dissolve { get; set; }

    /// <summary>While set it dissolves by itself, whatever an animation does; afterwards it is whole again.</summary>
    public bool IsDissolving
    {
        get;
        set => (field, _dissolved) = (value, value ? _dissolved : 0);
    }

    /// <summary>How much of it goes in a second then.</summary>
    [Setting]
    public float DissolveSpeed { get; set; } = 1;

    /// <summary>How much of it is gone, for either reason.</summary>
    public float Gone => Math.Max(Dissolve, _dissolved);

    /// <summary>A camera showed it in the frame before.</summary>
    internal bool WasSeen => _seenInFrame >= World.Current.Time.Frame - 1;

    internal override bool IsSolid => Color.A >= 1 && Gone <= 0;

    public void OnFrame()
    {
        float delta = World.Current.Time.Delta;
        _phase = (_phase + delta * SwimSpeed * MathF.Tau) % (MathF.Tau * 20);
        if (IsDissolving)
            _dissolved = Math.Min(1, _dissolved + delta * DissolveSpeed);
    }

    /// <summary>The skin is the model's: all who show it change.</summary>
    public void SetMainTexture(Sprite picture) => Model.OrNone()?.Cover = picture.Texture;

    public override void Draw(Painter painter)
    {
        if (!Model.Exists() || Color.A <= 0 || Gone >= 1)
            return;
        float swimming = Model.IsCreature ? SwimStrength : 0;
        var look = new MeshLook
        {
            Motion = swimming == 0 && Sway == 0 ? Vector4.Zero : new Vector4(_phase, 0.11f * swimming, swimming, Sway),
            Body = new Vector4(Model.Nose, Model.Length, Gone, Model.Gloss),
            Tint = new Vector4(Color.R, Color.G, Color.B, Color.A),
            Flash = new Vector4(FlashColor.R, FlashColor.G, FlashColor.B, FlashColor.A),
        };
        ref readonly var toWorld = ref Transform.ToWorldMatrix;
        var eye = painter.Camera.Transform;
        float lean = Model.Lean * Vector3.Dot(Transform.Forward, eye.Right) * MathF.Max(0, -eye.Forward.Y);
        bool isSeen = lean == 0
            ? painter.Solid(Model, toWorld, ref look)
            : painter.Solid(Model, Matrix4x4.CreateRotationZ(lean * Angles.ToRadians) * toWorld, ref look);
        if (isSeen)
            _seenInFrame = World.Current.Time.Frame;
    }

    protected override void OnCreated()
    {
        // A shoal does not beat its tails in step.
        _phase = Random.Shared.NextSingle() * MathF.Tau;
    }
}
