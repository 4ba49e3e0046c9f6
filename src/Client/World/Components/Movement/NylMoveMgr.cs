using System.Numerics;
using Oxnyl.Engine;
using ZqNetWork;
using ZqMoveMode = Q7GameMessage.ZqMoveMode;

namespace Oxnyl.Client;

/// <summary>Moves and turns a unit: along a direction, by the stick, by the steps of a path, or to where the servers have it.</summary>
public sealed class NylMoveMgr : NylCustomBase
{
    public const float DefaultSpeed = 6;

    /// <summary>A running unit is left alone while it is this near to where the servers have it.</summary>
    const float Tolerance = 5;

    /// <summary>How quickly a unit turns onto its path, and how quickly a monster's body follows its heading; per second.</summary>
    const float PathTurning = 5, BodyTurning = 7;

    /// <summary>Another's unit this near to where it has stopped slides there. To turn round for a step or two would look odd.</summary>
    const float Near = 1;

    /// <summary>Which part of <see cref="drift"/> is made good, per second.</summary>
    const float Correction = 3;

    static readonly object[] runs = [ZqUnitState.State_Run];

    NylAStar? Astar;
    NylSkillMgr? skillMgr;
    NylNetAgent? NetAgent;
    NylAnimatorMgr? animatorMgr;
    Vector3 LastPos;
    Vector3 LastMoveDir;

    /// <summary>From where the unit is shown to where the servers have it.</summary>
    Vector3 drift;
    ZqMoveMode moveMode;
    bool runing;

    /// <summary>The player's own unit follows a path, or has done so up to this frame.</summary>
    bool isLed;

    /// <summary>The expression that goes with the player's own run.</summary>
    int Index;

    /// <summary>A monster's model, how it hangs below the unit, and the heading that it shows.</summary>
    Transform? body;
    Quaternion bodyPose;
    Quaternion shownTurn;

    /// <summary>Units of the world in a second.</summary>
    public float Speed { get; set; } = DefaultSpeed;

    public float RotationSpeed { get; set; }

    /// <summary>The unit goes on along <see cref="SyncDir"/>.</summary>
    public bool IsSync { get; set; }

    public Vector3 SyncDir { get; set; }

    /// <summary>Steered by hand: no path is followed.</summary>
    public bool IsOperationControl { get; set; }

    bool IsMaster => NetAgent is { IsMaster: true };

    bool IsHeld => Own.GetBeBanType(ZqEBanType.Move) || Own.GetBeBanType(ZqEBanType.All) || Own.GetBeBanType(ZqEBanType.Turn);

    static float Delta => World.Current.Time.Delta;

    public override void OnAwake(NylUnit own)
    {
        base.OnAwake(own);
        IsLateUpdate = true;
        runing = isLed = IsSync = IsOperationControl = false;
        LastPos = LastMoveDir = drift = default;
        (moveMode, Index, Speed) = (ZqMoveMode.Walk, -1, DefaultSpeed);
        Astar = own.GetCustomComponent<NylAStar>();
        skillMgr = own.GetCustomComponent<NylSkillMgr>();
        NetAgent = own.GetCustomComponent<NylNetAgent>();
        animatorMgr = own.GetCustomComponent<NylAnimatorMgr>();
    }

    public override void OnReset(Transform model)
    {
        base.OnReset(model);
        if (!Own.IsPlayer && body != model)
            (body, bodyPose, shownTurn) = (model, model.LocalRotation, Own.Transform.Rotation);
    }

    public override void Destroy()
    {
        if (body.Exists())
            body.LocalRotation = bodyPose;
        body = null;
    }

    public override void OnBan(ZqEBanType code, BanChange change)
    {
        if (change == BanChange.Added && code is ZqEBanType.Move or ZqEBanType.All)
            StopMove();
    }

    public override void OnLateUpdate()
    {
        if (IsSync && NetAgent is { IsMaster: false })
            Step(SyncDir, 1);
        // A path ends without a word to the legs or the servers.
        if (isLed && Astar is not { StartSearchPath: true, IsStopPath: false })
        {
            isLed = false;
            if (!IsOperationControl)
                StopMove();
        }
        MakeGood();
        TurnBody();
    }

    /// <summary>The unit goes on in this direction until it is told otherwise.</summary>
    public void OnAutoMove(Vector3 direction)
    {
        (IsSync, SyncDir) = (true, direction);
        Astar?.IsStopPath = false;
    }

    /// <summary>The servers tell where a unit without a replay is.</summary>
    public void SyncPosition(Vector3 position, float yaw, float time, bool run, bool force)
    {
        NetAgent?.Run &= run;
        if (IsMaster && Own.IsAlive && IsOperationControl)
            return;
        IsOperationControl = IsSync = run;
        if (run && !force && NylEngineCommon.GetHorizontalDis(Own.Transform.Position, position) < Tolerance)
            return;
        if (!IsMaster && (run || Own.IsAlive))
            position = Scenes?.OnGround(position, 0) ?? position;
        if (!IsMaster && !run && Own.IsAlive)
            OnStopMove(yaw, position, null);
        else
            Astar?.SetPosition(position, new Vector3(0, yaw, 0), false);
    }

    /// <summary>Stops the unit at a place; it glides there unless it is there.</summary>
    public void OnStopMove(float angle, Vector3 position, Action? stopped)
    {
        if (IsThere(position))
        {
            StopMove();
            Arrive();
            return;
        }
        NetAgent?.Run = false;
        StopMoveState();
        Astar?.ShadowSearchPoint(position, 0.1f, Arrive);

        void Arrive()
        {
            OnSetPosition(position, new Vector3(0, angle, 0));
            stopped?.Invoke();
        }
    }

    public void OnSetPosition(Vector3 position, Vector3 euler)
    {
        if (IsMaster)
            Astar?.SetNetPosition(position, euler);
        else
        {
            Own.SetNetRotation(euler);
            SlideTo(position);
        }
        OnSetAni();
    }

    /// <summary>Brings the unit to where the servers have it, without a jump if anybody sees it.</summary>
    public void SlideTo(Vector3 position)
    {
        drift = position - Own.NetPosition;
        if (Astar is { CanFollow: true })
            return;
        Own.RestNetPosition(position);
        drift = default;
    }

    /// <summary>Whether the unit is so near to a place that it need not go there.</summary>
    public bool IsThere(Vector3 position) => Vector3.Distance(Own.NetPosition, position) <= (IsMaster ? 0.1f : Near);

    /// <summary>The run is over for the eye.</summary>
    public void OnSetAni()
    {
        runing = false;
        animatorMgr?.SetBool("StopRun", true);
        if (IsMaster && skillMgr != null)
            animatorMgr?.SetBool("Fight", skillMgr.IsRunFight);
    }

    /// <summary>Stops the unit where it is, and tells the servers.</summary>
    public void StopMove()
    {
        StopMoveState();
        OnSetAni();
        if (Own.Netransform.Exists())
            NetAgent?.OnSyncMove(Own.Netransform.Forward, false, false);
    }

    public void StopMoveState()
    {
        OnStopState();
        if (IsMaster)
            Own.Expression.UnLoad(Index);
    }

    public void OnStopState() => IsSync = IsOperationControl = false;

    public void OnRestMove(Action? done)
    {
        OnSetAni();
        done?.Invoke();
    }

    /// <summary>Whether the unit should glide to a point rather than be put there.</summary>
    public bool IsWarp(Vector3 target)
    {
        if (NetAgent == null)
            return false;
        RefreshSpeed();
        var at = Own.NetPosition;
        return NylEngineCommon.GetHorizontalDis(at, target) > 1.5f * Speed * Delta * Vector3.Distance(at, target);
    }

    /// <summary>The servers have told the entity's attributes.</summary>
    public void OnAttributes(CharacterProperty attributes)
    {
        (Speed, RotationSpeed) = (attributes.Spd * 0.001f, attributes.RotateSpd * 0.001f);
        OnChangeMoveMode();
    }

    /// <summary>A monster may have changed between walking and running.</summary>
    public void OnChangeMoveMode()
    {
        if (Own.IsPlayer || NetAgent?.AvatarAgent is not { } avatar || avatar.AttrInfo.MoveMode == moveMode)
            return;
        moveMode = avatar.AttrInfo.MoveMode;
        OnSetAni();
    }

    /// <summary>The player pushes the stick.</summary>
    public void OperationMove(Vector2 stick)
    {
        if (Own.GetBeBanType(ZqEBanType.Operation) || stick.LengthSquared() < 0.01f)
            return;
        IsOperationControl = true;
        Move(stick);
    }

    /// <summary>One step in the stick's direction, as the camera sees it.</summary>
    public void Move(Vector2 stick)
    {
        if (IsHeld || NylCamController.Instance?.mTransform is not { } camera)
            return;
        var direction = NylEngineCommon.Unit(stick.Y * NylEngineCommon.Unit(camera.Forward with { Y = 0 }) + stick.X * camera.Right);
        NetAgent?.ShouldChangeDir(direction, out direction);
        // A unit that did not go where it was steered has slid along something, which the servers cannot know.
        float deviation = NylEngineCommon.AngleBetween((Own.NetPosition - LastPos) with { Y = 0 }, LastMoveDir);
        LastMoveDir = direction;
        if (Step(direction, 1))
            NetAgent?.OnSyncMove(direction, true, deviation > NylGameCommon.MoveSyncValue);
    }

    /// <summary>Whether the next corner of a path takes another step; if not, the unit stands on it now.</summary>
    public bool IsNextTarget(Vector3 direction, float distance, Vector3 corner)
    {
        RefreshSpeed();
        return Speed > 0 && Astar != null && Astar.OnMandatoryWarp(Math.Max(Speed, Astar.Pace), direction, distance, corner);
    }

    /// <summary>One step of a path.</summary>
    public void SearchMove(Vector3 direction)
    {
        if (IsHeld || !Step(direction, Delta * PathTurning, Astar!.Pace))
            return;
        isLed = Own.IsMaster;
        NetAgent?.OnSyncMove(direction, true, false);
    }

    /// <summary>Takes the speed that the servers have given to the entity.</summary>
    public void RefreshSpeed()
    {
        if (NetAgent?.AvatarAgent is not { } avatar)
            return;
        Own.Speed = avatar.AttrInfo.Spd;
        Speed = Own.Speed * 0.001f;
    }

    void MakeGood()
    {
        // A path leads to its place by itself.
        if (Astar is { StartSearchPath: true })
            drift = default;
        if (drift == default)
            return;
        var part = drift.Length() < 0.001f ? drift : drift * (1 - MathF.Exp(-Correction * Delta));
        drift -= part;
        Own.RestNetPosition(Own.NetPosition + part);
    }

    /// <param name="turn">How much of the turn to the direction is made, up to 1.</param>
    /// <param name="pace">The least speed.</param>
    /// <returns>Whether the unit has moved.</returns>
    bool Step(Vector3 direction, float turn, float pace = 0)
    {
        if (!Own.IsAlive)
            return false;
        var transform = Own.Transform;
        if (direction != Vector3.Zero)
            transform.Rotation = turn < 1 ? Quaternion.Slerp(transform.Rotation, Angles.Look(direction), turn) : Angles.Look(direction);
        RefreshSpeed();
        MasterMove();
        LastPos = transform.Position;
        return Astar?.Move(Math.Max(Speed, pace), direction) == 0;
    }

    /// <summary>What begins with the first step of a run.</summary>
    void MasterMove()
    {
        if (runing || (Own.IsPlayer && animatorMgr?.IsTag(ZqAnimTags.Tag_Run, 0) == true))
            return;
        if (Own.IsPlayer)
        {
            animatorMgr?.SetBool("StopRun", false);
            animatorMgr?.PlayAction("Run", 0, 0);
        }
        runing = true;
        NylUnitTools.Diepatch(ZqUnitEventType.ChangeState, Own, runs);
        if (IsMaster && Own.UnitBasisData is { } row)
        {
            Own.Expression.UnLoad(Index);
            Index = Own.Expression.Load(row.RunExpression, Vector3.Zero, false, ZqExpressionQueueType.None);
        }
        skillMgr?.StopCurrentSkill();
        if (IsMaster)
            skillMgr?.StopSkillAndBreakContinuous();
    }

    /// <summary>The unit takes each new heading at once; its body swings round after it, so that a way made of straight pieces looks like a curve.</summary>
    void TurnBody()
    {
        if (!body.Exists())
            return;
        shownTurn = Quaternion.Normalize(Quaternion.Slerp(shownTurn, Own.Transform.Rotation, 1 - MathF.Exp(-BodyTurning * Delta)));
        body.Rotation = shownTurn * bodyPose;
    }
}
