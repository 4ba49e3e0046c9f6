using System.Numerics;
using Oxnyl.Engine;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>Plays what the servers report of a unit that this client does not steer, one step after the other. The shadow is the place reported last.</summary>
public abstract class NylShadowMgr : NylCustomBase
{
    /// <summary>How near to its shadow a gliding unit counts as there.</summary>
    protected const float Arrival = 0.1f;

    /// <summary>Milliseconds that a player's run outlasts a reported place. Servers that tell each place of a runner tell the next one by then.</summary>
    const int RunOn = 500;

    protected readonly Queue<NetShadowData> NetShadowAction = new();

    /// <summary>Made once: reports come many times a second.</summary>
    protected readonly Action onNext, onEnd;

    protected NetShadowData executeAction;
    protected Vector3 shadowPosition;
    protected Vector3 shadowRot;

    protected int startIndex;

    /// <summary>The timer that ends a run at the place reported last.</summary>
    int runEnd;

    /// <summary>When the shadow was reported, in seconds of the game.</summary>
    double shadowTime;

    protected NylShadowMgr() => (onNext, onEnd) = (OnNextNetAction, OnEndNetAction);

    public enum ExecuteStateType : byte
    {
        /// <summary>The unit is on its way to its end.</summary>
        Start,
        Execute,

        /// <summary>Nothing is being played.</summary>
        Complete,

        /// <summary>The unit makes for a reported place; what was played before does not go on.</summary>
        Special,
    }

    protected NylMoveMgr moveMgr => Own.GetCustomComponent<NylMoveMgr>()!;

    protected NylAStar aStar => Own.GetCustomComponent<NylAStar>()!;

    public override void OnAwake(NylUnit own)
    {
        base.OnAwake(own);
        startIndex = 0;
        NetShadowAction.Clear();
        executeAction = new NetShadowData { State = ZqUnitState.State_Active, ExecuteState = ExecuteStateType.Complete };
        // The unit stands at its depth already.
        (shadowPosition, shadowRot) = (own.NetPosition, new Vector3(0, own.Transform.WorldAngles.Y, 0));
    }

    public void SetNetShadowPosition(Vector3 position, float yaw)
    {
        Timers.RemoveTimer(runEnd);
        shadowPosition = NylEngineCommon.AtDepth(position with { Y = 0 }, Own.Depth);
        (shadowRot, shadowTime) = (new Vector3(0, yaw, 0), World.Current.Time.Now);
        if (!Own.IsPlayer)
            shadowPosition = Scenes?.OnGround(shadowPosition, 3) ?? shadowPosition;
    }

    public void OnNetPositionAction(Vector3 position, float yaw)
    {
        SetNetShadowPosition(position, yaw);
        if (Own.IsPlayer && moveMgr.IsSync && Own.IsAlive)
        {
            Run(moveMgr.SyncDir);
            runEnd = Own.After(RunOn, Reach);
        }
        else
            Reach();

        void Reach() => OnAddNetAction(new NetShadowData { State = ZqUnitState.State_Idle, Angle = shadowRot });
    }

    /// <summary>The entity has entered once more.</summary>
    public void OnNetActiveAction(Vector3 position, float yaw) => OnNetPositionAction(position, yaw);

    /// <summary>The unit goes on from its shadow in this direction.</summary>
    public void OnNetMoveAction(Vector3 direction, int duration) =>
        OnAddNetAction(new NetShadowData { State = ZqUnitState.State_Run, Direction = direction, Duration = duration });

    public void OnNetStopAction(Vector3 position, Vector3 direction)
    {
        SetNetShadowPosition(position, Geometry.GetDirFromVector(direction.X, direction.Z));
        OnAddNetAction(new NetShadowData { State = ZqUnitState.State_StopRun, Direction = direction, Angle = shadowRot });
    }

    public void OnNetSkillAction(int skillId, Vector3 position) =>
        OnAddNetAction(new NetShadowData { State = ZqUnitState.State_Skill, SkillId = skillId, Offset = position });

    public void OnNetDie() => OnAddNetAction(new NetShadowData { State = ZqUnitState.State_Die });

    public void OnNetDelete() => OnAddNetAction(new NetShadowData { State = ZqUnitState.State_Delete });

    public abstract void OnAddNetAction(NetShadowData step);

    public abstract void OnExecuteNetAction();

    public void OnNextNetAction()
    {
        executeAction.ExecuteState = ExecuteStateType.Complete;
        OnExecuteNetAction();
    }

    public void OnEndNetAction()
    {
        if (executeAction.ExecuteState != ExecuteStateType.Special)
            OnNextNetAction();
    }

    /// <summary>Brings the unit to its shadow.</summary>
    public void OnTrackingShadow(Vector3 angle, Action done)
    {
        var move = moveMgr;
        move.OnStopState();
        if (!move.IsThere(shadowPosition) && move.IsWarp(shadowPosition))
        {
            aStar.ShadowSearchPoint(shadowPosition, Arrival, () => move.OnRestMove(done));
            return;
        }
        // An earlier path would lead the unit away again.
        aStar.DropPath();
        move.OnSetPosition(shadowPosition, angle);
        done();
    }

    /// <summary>Has the unit go on in this direction, as the servers have had it do since they reported its shadow.</summary>
    protected void Run(Vector3 direction)
    {
        var move = moveMgr;
        move.RefreshSpeed();
        move.OnAutoMove(direction);
        move.SlideTo(shadowPosition + direction * (move.Speed * (float)(World.Current.Time.Now - shadowTime)));
    }

    /// <summary>One step of a replay.</summary>
    public struct NetShadowData
    {
        public int SkillId;
        public ZqSkillSlotType SlotType;

        /// <summary>Where a skill aims.</summary>
        public Vector3 Offset;
        public Vector3 Angle;
        public Vector3 Direction;
        public string? PlayAction;

        /// <summary>In milliseconds; no step waits for it.</summary>
        public int Duration;

        /// <summary>Counts the steps of a unit as they come.</summary>
        public int NetIndex;
        public ZqUnitState State;
        public ExecuteStateType ExecuteState;

        /// <summary>The unit dies or leaves.</summary>
        public readonly bool IsEnd => State is ZqUnitState.State_Die or ZqUnitState.State_Delete;
    }
}
