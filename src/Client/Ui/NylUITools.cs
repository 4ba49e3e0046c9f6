using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Puts objects below others.</summary>
public static class NylUITools
{
    /// <summary>A copy of a template, at the origin of its new parent and of its size.</summary>
    public static SceneObject? AddChild(Transform? parent, SceneObject? template) => AddChildNoInstantiate(parent, template.OrNone()?.Copy());

    /// <summary>The same with an object that exists.</summary>
    public static SceneObject? AddChildNoInstantiate(Transform? parent, SceneObject? child)
    {
        if (!Join(parent, child))
            return child;
        (child!.Transform.LocalPosition, child.Transform.LocalScale, child.Transform.LocalRotation) = (Vector3.Zero, Vector3.One, Quaternion.Identity);
        return child;
    }

    /// <summary>A copy of a template that keeps its own place and size.</summary>
    [ForOthers]
    public static SceneObject? AddChilds(Transform? parent, SceneObject? template)
    {
        var child = template.OrNone()?.Copy();
        Join(parent, child);
        return child;
    }

    static bool Join(Transform? parent, SceneObject? child)
    {
        if (!parent.Exists() || !child.Exists())
            return false;
        child.Transform.SetParent(parent, keepWorldPose: false);
        child.Layer = parent.Object.Layer;
        return true;
    }
}
