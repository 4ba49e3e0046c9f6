using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>A thing on a plot, as the player sees and moves it.</summary>
public sealed class YardPiece : Component
{
    const float AppearSeconds = 0.22f;

    SceneObject? body, ornament;
    string bodyPath = "", ornamentPath = "";

    /// <summary>What its owner's script knows it by.</summary>
    public long Key { get; internal set; }

    public float Radius { get; private set; }

    public float Height { get; private set; } = 1;

    /// <summary>The height at which something lies or sits on it.</summary>
    public float Top { get; set; }

    /// <summary>A small piece may stand on a table; a fixed one is never moved.</summary>
    public bool IsSmall { get; set; }

    public bool IsTable { get; set; }

    public bool IsFixed { get; set; }

    /// <summary>The key of the table on which it stands, or 0.</summary>
    public long Father { get; internal set; }

    public float Angle { get; set => Transform.LocalAngles = new Vector3(0, field = value % 360, 0); }

    /// <summary>A new record of where it is, for a request.</summary>
    public Q7GameMessage.Vector3 Place => new() { X = Transform.Position.X, Y = Transform.Position.Y, Z = Transform.Position.Z };

    internal Vector2 At => new(Transform.Position.X, Transform.Position.Z);

    /// <summary>Puts it where the servers have it.</summary>
    public void Stand(Q7GameMessage.Vector3? place, float angle, long father)
    {
        if (place != null)
            Transform.Position = ZqEngineTools.EntityToEngine(place);
        (Angle, Father) = (angle, father);
    }

    /// <summary>Shows a template on its top, such as a plant; none for no path.</summary>
    public void Adorn(string? template, float scale)
    {
        Hang(ref ornament, ref ornamentPath, template ?? "");
        if (ornament.Exists())
            (ornament.Transform.LocalPosition, ornament.Transform.LocalScale) = (new Vector3(0, Top, 0), new Vector3(scale));
    }

    internal void Dress(string template, float radius)
    {
        Radius = radius;
        if (!Hang(ref body, ref bodyPath, template) || !body.Exists())
            return;
        if (body.GetComponentsBelow<ModelVisual>(includeInactive: false).FirstOrDefault() is { Model: { } model } visual)
            Height = visual.Transform.LocalPosition.Y + (model.Center.Y + model.Size.Y / 2) * visual.Transform.LocalScale.Y;
        body.Transform.LocalScale = new Vector3(0.5f);
        body.Transform.ScaleTo(1, AppearSeconds).Ease(Ease.OutBack);
    }

    internal void Vanish() => Transform.ScaleTo(0.01f, AppearSeconds).OnDone(() => Object.Destroy());

    /// <returns>Whether it is another than before.</returns>
    bool Hang(ref SceneObject? shown, ref string shownPath, string path)
    {
        if (path == shownPath)
            return false;
        shown.Destroy();
        (shown, shownPath) = (Figurine.Make(path, Transform), path);
        return true;
    }
}
