/*
 * Lends out the plates above units and takes them back. OnInit makes the parent object and asks
 * for the template; Load then hands out an idle plate or lets Create copy the template, and Push
 * parks a plate under the parent again. Before OnInit, or once the parent is destroyed, nothing is
 * handed out or kept.
 */
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Keeps the plates and bubbles above units.</summary>
public sealed class NylNamePool
{
    readonly Queue<NylNpcName> DamagePool = new(20);
    SceneObject? _pool;
    SceneObject? emptyNpcName;

    public void OnInit()
    {
        DamagePool.Clear();
        _pool = new SceneObject("NamePool", NylSingle.root?.Transform, rect: true);
        _pool.Transform.LocalPosition = new Vector3(500);
        NylSingle.GetSingle<NylExplorerMgr>()!.Load<SceneObject>(ZqResPath.NamePath, template => emptyNpcName = template, isUnload: false);
    }

    /// <summary>Hands over a plate inside the call, or never: while the template is on its way there is none.</summary>
    public void Load(Action<NylNpcName> callback)
    {
        if (!_pool.Exists())
            return;
        if (!DamagePool.TryDequeue(out var plate))
        {
            Create(callback);
            return;
        }
        // Cleared so that the next Push accepts the plate.
        plate.IsPush = false;
        callback(plate);
    }

    public void Create(Action<NylNpcName> callback)
    {
        // With no view made from the template the callback is not called, so callers must not
        // count on it.
        if (!_pool.Exists() || NylUITools.AddChild(_pool.Transform, emptyNpcName) is not { } view)
            return;
        var plate = new NylNpcName();
        plate.OnAwake(view.Transform);
        callback(plate);
    }

    public void Push(NylNpcName? plate)
    {
        // A plate marked as pushed is refused; otherwise it could stand in the queue twice and
        // serve two units.
        if (plate == null || plate.IsPush)
            return;
        plate.OnDestroy();
        // A plate whose transform is gone is cleaned up but not queued.
        if (!_pool.Exists() || !plate.mTransform.Exists())
            return;
        DamagePool.Enqueue(plate);
        plate.mTransform.SetParent(_pool.Transform, keepWorldPose: false);
        (plate.mTransform.LocalPosition, plate.mTransform.LocalRotation) = (Vector3.Zero, Quaternion.Identity);
    }
}
