using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>A small model on a card, as large as fits. Unlike showcases, which share a camera, any number of them can be seen at once.</summary>
[ForScripts]
public sealed class Figurine : Component
{
    /// <summary>From the front, a little from the side and from above.</summary>
    static readonly Quaternion pose = Angles.ToRotation(new Vector3(-22, 0, 0)) * Angles.ToRotation(new Vector3(0, 208, 0));

    SceneObject? shown;
    string shownPath = "";

    /// <summary>Shows a template; nothing for none.</summary>
    public void Show(string? template)
    {
        if ((template ??= "") == shownPath && shown.Exists())
            return;
        shown.Destroy();
        (shown, shownPath) = (Make(template, Transform), template);
        if (shown?.GetComponentsBelow<ModelVisual>(includeInactive: true).FirstOrDefault() is not { Model: { } model } visual)
            return;
        ZqEngineTools.SetLayer(shown, Object.Layer, spareEffects: false);
        var (size, room) = (model.Size, Object.Rect!.Size);
        float scale = Math.Min(room.X / Math.Max(size.X, size.Z), room.Y / (size.Y * 0.93f + Math.Max(size.X, size.Z) * 0.25f));
        var body = visual.Transform;
        (body.LocalScale, body.LocalRotation, body.LocalPosition) = (new Vector3(scale), pose, -Vector3.Transform(model.Center * scale, pose));
    }

    /// <summary>A copy of a template, at once; none for an empty path.</summary>
    internal static SceneObject? Make(string template, Transform parent)
    {
        SceneObject? copy = null;
        if (template.Length > 0)
            NylGameCore.Instance!.ExplorerMgr.LoadNoSync<SceneObject>(template, loaded => copy = loaded.OrNone()?.Copy(parent));
        return copy;
    }
}
