using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>How much of a unit's effects is shown.</summary>
public enum ZqPOILevel
{
    Insignificant,
    Normal,
    Important,
}

/// <summary>
/// Small helps for scene objects, and between the servers' records and the engine's. Each does nothing to an object that is missing or destroyed.
/// Corners come in an array that the next call overwrites.
/// </summary>
public static class ZqEngineTools
{
    static readonly Vector3[] Vertices = new Vector3[4];
    static readonly Vector3[] LateVertices = new Vector3[4];

    public static Vector3 EntityToEngine(Q7GameMessage.Vector3 vector) => new(vector.X, vector.Y, vector.Z);

    public static Q7GameMessage.Vector3 EntityToEngine(Vector3 vector) => new() { X = vector.X, Y = vector.Y, Z = vector.Z };

    public static void SetPosition(Component? target, Vector3 point)
    {
        if (target.Exists())
            target.Transform.Position = point;
    }

    public static void SetPosition(SceneObject? target, Vector3 point) => SetPosition(target.OrNone()?.Transform, point);

    [ForOthers]
    public static void SetLocalPosition(Component? target, Vector3 point)
    {
        if (target.Exists())
            target.Transform.LocalPosition = point;
    }

    [ForOthers]
    public static void SetLocalPosition(SceneObject? target, Vector3 point) => SetLocalPosition(target.OrNone()?.Transform, point);

    public static void SetAddPosition(Component? target, Vector3 point)
    {
        if (target.Exists())
            target.Transform.Position += point;
    }

    public static void SetRotation(Component? target, Vector3 angles) => SetRotation(target, Angles.ToRotation(angles));

    public static void SetRotation(Component? target, Quaternion rotation)
    {
        if (target.Exists())
            target.Transform.Rotation = rotation;
    }

    [ForOthers]
    public static void SetPositionAndRot(Component? target, Vector3 point, Vector3 angles) => SetPositionAndRot(target, point, Angles.ToRotation(angles));

    [ForOthers]
    public static void SetPositionAndRot(Component? target, Vector3 point, Quaternion rotation)
    {
        SetPosition(target, point);
        SetRotation(target, rotation);
    }

    [ForOthers]
    public static void SetPositionAndRot(SceneObject? target, Vector3 point, Vector3 angles) => SetPositionAndRot(target.OrNone()?.Transform, point, angles);

    [ForOthers]
    public static void SetPositionAndRot(SceneObject? target, Vector3 point, Quaternion rotation) =>
        SetPositionAndRot(target.OrNone()?.Transform, point, rotation);

    public static void SetActive(Component? target, bool active)
    {
        if (target.Exists())
            target.Object.IsActive = active;
    }

    /// <summary>Whether two places are the same for the eye, along each axis.</summary>
    public static bool OnVectEequal(Vector3 a, Vector3 b)
    {
        var square = (a - b) * (a - b);
        return square.X <= 0.001f && square.Y <= 0.001f && square.Z <= 0.001f;
    }

    /// <summary>Whether the second hangs anywhere below the first.</summary>
    public static bool IsChild(Transform? root, Transform? transform)
    {
        if (!root.Exists() || !transform.Exists())
            return false;
        for (var above = transform.Parent; above != null; above = above.Parent)
        {
            if (above == root)
                return true;
        }
        return false;
    }

    /// <summary>Moves an object and all below it to a layer. Effects can be spared: theirs tells how important they are.</summary>
    public static void SetLayer(SceneObject? obj, int layer, bool spareEffects)
    {
        if (!obj.Exists())
            return;
        if (!spareEffects || obj.Tag is not (ZqTags.EffectL0 or ZqTags.EffectL1 or ZqTags.EffectL2))
            obj.Layer = layer;
        foreach (var child in obj.Transform.Children)
            SetLayer(child.Object, layer, spareEffects);
    }

    public static void SetLayer(Transform? transform, int layer, bool spareEffects) => SetLayer(transform.OrNone()?.Object, layer, spareEffects);

    /// <summary>Shows as much of an effect as its unit deserves: all for the player's own, less for others.</summary>
    public static void SetRenderLayer(NylUnit? unit, SceneObject? obj)
    {
        if (NylSingle.GetSingle<NylSceneMgr>()?.currentScene == null || !unit.Exists())
            return;
        var agent = unit.GetCustomComponent<NylNetAgent>();
        SetEffectRenderLayerRecursive(obj, agent == null ? ZqPOILevel.Insignificant
            : agent.IsMaster ? ZqPOILevel.Important
            : unit.IsPlayer ? ZqPOILevel.Normal
            : ZqPOILevel.Insignificant);
    }

    public static void SetEffectRenderLayerRecursive(SceneObject? obj, ZqPOILevel level)
    {
        if (!obj.Exists())
            return;
        SetEffectRenderLayer(obj, level);
        foreach (var child in obj.Transform.Children)
            SetEffectRenderLayerRecursive(child.Object, level);
    }

    public static void SetEffectRenderLayer(SceneObject? obj, ZqPOILevel level)
    {
        if (!obj.Exists())
            return;
        obj.Layer = (level, obj.Tag) switch
        {
            (ZqPOILevel.Important, _) => ZqLayerMask.PlayerLayer,
            (_, ZqTags.EffectL0) => ZqLayerMask.EffectLayer,
            (ZqPOILevel.Normal, ZqTags.EffectL1) => ZqLayerMask.RenderLevel1Layer,
            (_, ZqTags.EffectL1 or ZqTags.EffectL2) => ZqLayerMask.HideEffectLayer,
            _ => obj.Layer,
        };
    }

    [ForOthers]
    public static bool IsBoxRect(BoxShape box, Vector3 point) => IsBoxColliderRect(box.Transform, point, box.Center, box.Size);

    /// <summary>Whether a point lies above or below a box.</summary>
    public static bool IsBoxColliderRect(Transform transform, Vector3 point, Vector3 center, Vector3 size) =>
        GetBoxRect(transform, center, size) is [var c0, var c1, var c2, var c3] && IsINRect(point, c0, c1, c2, c3);

    /// <summary>The corners of a box's bottom in the world.</summary>
    public static Vector3[] GetBoxRect(Transform transform, Vector3 center, Vector3 size) => FillCorners(LateVertices, transform, center, size);

    [ForOthers]
    public static Vector3[] GetBoxColliderRect(Transform transform, Vector3 center, Vector3 size) => FillCorners(Vertices, transform, center, size);

    /// <summary>Whether a point lies within four corners, seen from above.</summary>
    public static bool IsINRect(Vector3 point, Vector3 c0, Vector3 c1, Vector3 c2, Vector3 c3)
    {
        return Cross(c0, c1) * Cross(c3, c2) <= 0 && Cross(c2, c1) * Cross(c3, c0) <= 0;

        float Cross(Vector3 a, Vector3 b) => Multiply(point.X, point.Z, a.X, a.Z, b.X, b.Z);
    }

    [ForOthers]
    public static Vector3 GetVector3(float x, float y, float z) => new(x, y, z);

    /// <summary>The cross product of the ways from p0 to the two other points.</summary>
    public static float Multiply(float p1x, float p1y, float p2x, float p2y, float p0x, float p0y) =>
        (p1x - p0x) * (p2y - p0y) - (p2x - p0x) * (p1y - p0y);

    static Vector3[] FillCorners(Vector3[] corners, Transform transform, Vector3 center, Vector3 size)
    {
        var half = size / 2;
        corners[0] = transform.ToWorld(center + new Vector3(half.X, -half.Y, half.Z));
        corners[1] = transform.ToWorld(center + new Vector3(-half.X, -half.Y, half.Z));
        corners[2] = transform.ToWorld(center + new Vector3(-half.X, -half.Y, -half.Z));
        corners[3] = transform.ToWorld(center + new Vector3(half.X, -half.Y, -half.Z));
        return corners;
    }
}
