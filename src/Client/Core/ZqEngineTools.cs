using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Small helps for scene objects, and between the servers' records and the engine's.</summary>
public static class ZqEngineTools
{
    public static Vector3 EntityToEngine(Q7GameMessage.Vector3 vector) => new(vector.X, vector.Y, vector.Z);

    /// <summary>Moves an object and all below it to a layer. Effects can be spared: theirs tells how important they are.</summary>
    public static void SetLayer(SceneObject? obj, int layer, bool spareEffects)
    {
        if (!obj.Exists())
            return;
        if (!spareEffects || obj.Tag is not ("EffectL0" or "EffectL1" or "EffectL2"))
            obj.Layer = layer;
        foreach (var child in obj.Transform.Children)
            SetLayer(child.Object, layer, spareEffects);
    }
}
