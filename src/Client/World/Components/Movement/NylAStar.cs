using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Leads a unit to a point. Every path is the straight line there, and distances go over the ground.</summary>
public sealed class NylAStar : NylCustomBase
{
    const float LeastDistance = 0.1f;

    /// <summary>Seconds that a unit has for the way to where the servers have it already.</summary>
    const float ShadowTime = 1;

    readonly Vector3[] FishingTarget = new Vector3[1];
    NylMoveMgr? MoveMgr;
    bool isStopPath;
    Action? EndAction;
    Action? UpdateAction;

    /// <summary>A path is active.</summary>
    public bool StartSearchPath { get; private set; }

    /// <summary>How near the target counts as there.</summary>
    public float EndDistance { get; private set; }

    /// <summary>The same for a corner on the way.</summary>
    public float EndStarDistance { get; private set; } = 0.2f;

    /// <summary>How fast the unit goes at least.</summary>
    public float Pace { get; private set; }

    /// <summary>From the unit to the next corner.</summary>
    public float CurDistance { get; private set; }

    [ForOthers]
    public Vector3[] NavPathList => FishingTarget;

    [ForOthers]
    public int TargetIndex => 0;

    /// <summary>Where the unit was when it last followed the path.</summary>
    public Vector3 position { get; private set; }

    public Vector3 TargetPoint { get; private set; }

    /// <summary>Pauses the path. A paused one does not go on: the next value ends it.</summary>
    public bool IsStopPath
    {
        get => isStopPath;
        set
        {
            bool ends = isStopPath && StartSearchPath;
            isStopPath = value;
            if (!ends)
                return;
            StartSearchPath = false;
            OnStop();
        }
    }

    /// <summary>False while nothing would move the unit along a path: it has no model, or its scene does not run.</summary>
    public bool CanFollow => MoveMgr != null && Own.isRest && Scenes?.currentScene is NylBattleScene { IsEnter: true };

    static float Delta => World.Current.Time.Delta;

    public override void OnAwake(NylUnit own)
    {
        base.OnAwake(own);
        IsUpdate = isStopPath = true;
        StartSearchPath = false;
    }

    public override void OnReset(Transform model)
    {
        base.OnReset(model);
        MoveMgr = Own.GetCustomComponent<NylMoveMgr>();
    }

    public override void Destroy()
    {
        MoveMgr = null;
        DropPath();
    }

    public override void OnUpdate()
    {
        if (MoveMgr is not { } move || !StartSearchPath || isStopPath)
            return;
        if (move.IsOperationControl || !Own.IsAlive)
        {
            StopSearch();
            return;
        }
        var way = Measure();
        UpdateAction?.Invoke();
        if (!StartSearchPath)
            return;
        if (SearchOver(EndDistance))
            StopSearch();
        else if (move.IsNextTarget(way / CurDistance, EndStarDistance, TargetPoint))
            move.SearchMove(way / CurDistance);
    }

    /// <summary>Begins a path. A unit that is there already is told so inside the call.</summary>
    public void SearchPoint(Vector3 target, float endDistance, Action? update, Action? end, bool isRun = false, bool isSync = false)
    {
        if (MoveMgr != null && CheckTarget(target, endDistance, end, false))
            StartSearch(update, end);
    }

    /// <summary>Begins a path to where the servers have the unit. The target of an earlier path counts as reached.</summary>
    public void ShadowSearchPoint(Vector3 target, float endDistance, Action? end)
    {
        var (unit, life) = (Own, Own.Life);
        StopSearch();
        if (!unit.Lasts(life))
            return;
        // Whoever waits for the arrival must not wait for ever.
        if (!CanFollow)
            unit.RestNetPosition(target);
        if (!CheckTarget(target, endDistance, end, false))
            return;
        StartSearch(null, end);
        Pace = CurDistance / ShadowTime;
    }

    /// <returns>False when the unit is there already.</returns>
    public bool CheckTarget(Vector3 target, float endDistance, Action? end, bool isRun)
    {
        EndStarDistance = LeastDistance;
        TargetPoint = FishingTarget[0] = target;
        EndDistance = Math.Max(endDistance, LeastDistance);
        if (!SearchOver(EndDistance))
            return true;
        end?.Invoke();
        return false;
    }

    /// <summary>Whether a point can be reached: in open water each one.</summary>
    public bool CheckTarget(Vector3 target) => true;

    public void StartSearch(Action? update, Action? end)
    {
        Measure();
        IsStopPath = false;
        (UpdateAction, EndAction, Pace) = (update, end, 0);
        StartSearchPath = true;
    }

    public bool SearchOver(float distance) => NylEngineCommon.GetHorizontalDis(Own.NetPosition, TargetPoint) <= distance;

    /// <summary>Ends the path and tells whoever waits for that.</summary>
    public void StopSearch()
    {
        StopSearchPath();
        OnStop();
    }

    /// <summary>Ends the path silently.</summary>
    public void StopSearchPath() => (StartSearchPath, isStopPath) = (false, true);

    /// <summary>Ends the path silently, and for good: not even the next one answers its callback.</summary>
    public void DropPath()
    {
        StopSearchPath();
        EndAction = UpdateAction = null;
    }

    public void OnStop()
    {
        // Forgotten first: the callback may begin the next path.
        var end = EndAction;
        EndAction = UpdateAction = null;
        end?.Invoke();
    }

    /// <summary>Sets the unit down where the servers have it.</summary>
    public void SetPosition(Vector3 point, Vector3 euler, bool toServer)
    {
        if (!ZqEngineTools.OnVectEequal(point, Own.NetPosition))
            Own.SetNetPositionAndRotationNoSynce(point, euler);
    }

    /// <summary>Sets a new unit down, at its own depth.</summary>
    public bool SetPosition(Vector3 point, Vector3 euler)
    {
        Own.SetNetPositionAndRotation(NylEngineCommon.AtDepth(point with { Y = 0 }, Own.Depth), euler);
        return true;
    }

    public void SetNetPosition(Vector3 point, Vector3 euler)
    {
        if (ZqEngineTools.OnVectEequal(point, Own.NetPosition))
            Own.SetNetRotation(euler);
        else
            Own.OnMoveToPosition(point, euler);
    }

    /// <summary>One step; -1 while the unit has no model.</summary>
    public int Move(float speed, Vector3 direction) => Warp(speed, direction) ? 0 : -1;

    public bool Warp(float speed, Vector3 direction) => CkeckMoveToPosition(Fence.Confine(Own.NetPosition + direction * (Delta * speed)));

    /// <summary>Whether the corner is still ahead after the next step.</summary>
    public bool OnCheckWarp(float speed, Vector3 direction, float distance, Vector3 corner)
    {
        var step = direction * (Delta * speed);
        float rest = NylEngineCommon.GetHorizontalDis(Own.NetPosition, corner);
        return rest > distance && rest > step.Length() && NylEngineCommon.GetHorizontalDis(Own.NetPosition + step, corner) > distance;
    }

    /// <summary>The same, and if not, the unit is put on the corner.</summary>
    public bool OnMandatoryWarp(float speed, Vector3 direction, float distance, Vector3 corner)
    {
        if (OnCheckWarp(speed, direction, distance, corner))
            return true;
        Own.SetNetPosition(corner);
        return false;
    }

    public bool CkeckMoveToPosition(Vector3 point)
    {
        if (Own.isRest)
            Own.SetNetPosition(point);
        return Own.isRest;
    }

    Vector3 Measure()
    {
        position = Own.NetPosition;
        var way = (TargetPoint - position) with { Y = 0 };
        CurDistance = way.Length();
        return way;
    }
}
