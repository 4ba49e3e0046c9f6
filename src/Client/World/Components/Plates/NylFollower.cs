using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Keeps its object at the head of a unit, or above another object, after all has moved.</summary>
public abstract class NylFollower : Component
{
    /// <summary>The unit; none when a bare object is followed.</summary>
    protected NylUnit? master;
    protected Transform? target;

    /// <summary>How far above the target it is, and what was asked for.</summary>
    protected float height, curHeight;

    /// <summary>The object ends with what it follows.</summary>
    bool deleteSlef;

    [ForOthers]
    public Transform mTrans => Transform;

    /// <summary>The point of the world that was followed last.</summary>
    public Vector3 pivot { get; private set; }

    /// <param name="offset">Counts only for a model that does not mark its head with a "nameslot".</param>
    public virtual void OnInit(NylUnit unit, float offset, bool delete)
    {
        (master, curHeight, deleteSlef) = (unit, offset, delete);
        FindHead();
        Begin(OnLateUpdate);
    }

    public void OnInit(Transform? followed, float offset, bool delete)
    {
        (master, target, height, curHeight, deleteSlef) = (null, followed, offset, offset, delete);
        Begin(OnTargetUpdate);
    }

    /// <summary>The object stays where it is.</summary>
    public void Stop() => (master, target, deleteSlef) = (null, null, false);

    public void OnLateUpdate()
    {
        if (!master.Exists())
            target = null;
        OnTargetUpdate();
    }

    public void OnTargetUpdate()
    {
        if (NylCamController.Instance is not { } scene)
            return;
        if (target.Exists())
            Follow(pivot = target.Position + new Vector3(0, height, 0), scene.mCam);
        else if (deleteSlef)
            Object.Destroy();
    }

    [ForOthers]
    public void SetHeight(float offset)
    {
        height = curHeight = offset;
        OnTargetUpdate();
    }

    [ForOthers]
    public virtual void SetTarget() => FindHead();

    /// <summary>Kept for scripts: nobody rides.</summary>
    [ForOthers]
    public bool OnCheckRide() => false;

    protected abstract void Follow(Vector3 point, Camera gameCamera);

    void FindHead()
    {
        var root = master.OrNone()?.Transform;
        target = NylUnitTools.FindTransformByName("nameslot", root);
        height = target == null ? curHeight : 0;
        target ??= NylUnitTools.FindTransformByName("zero", root);
    }

    void Begin(Action step)
    {
        Enabled = target.Exists();
        if (!Enabled)
            Log.Error("Expected to have 'target' set to a valid transform");
        NylGameCore.Instance?.LateActionMap[Transform] = step;
    }
}
