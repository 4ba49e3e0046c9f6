using System.Numerics;
using Oxnyl.Engine;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>
/// Binds a unit to its entity on the servers and tells them what the player's own unit does. A unit without an entity, in a game without servers, counts
/// as the player's own and sends nothing.
/// </summary>
public sealed partial class NylNetAgent : NylCustomBase
{
    /// <summary>Between two places or rotations that count as one.</summary>
    const float SamePlace = 1e-10f;
    const float SameTurn = 0.999999f;

    /// <summary>Seconds that the servers take at most to answer a stop, beside the way there and back.</summary>
    const double AnswerTime = 2;

    /// <summary>Where and when the player's own unit has stopped. The servers may answer each stop with its place.</summary>
    readonly Queue<(Vector3 Place, double Time)> stops = new();

    Vector3 moveDir;
    Vector3 Point;
    Quaternion rotation = Quaternion.Identity;
    int recovery;

    public Entity? EntityAgent { get; set; }

    /// <summary>The same entity; every request needs it.</summary>
    public Avatar? AvatarAgent { get; set; }

    public bool IsMaster { get; private set; }

    /// <summary>The player's seat at a fishing table, 0 to 3.</summary>
    public int FishingIndex { get; private set; }

    /// <summary>For a monster: the entity id of the player whose client moves it.</summary>
    public long ControlId { get; set; }

    public bool IsControlMonster { get; set; }

    /// <summary>Reports changes of place by itself.</summary>
    public bool IsUpdatePos { get; private set; }

    /// <summary>The others see the player's own unit running. A place or a stop that the servers tell ends that, also if he runs on.</summary>
    public bool Run { get; set; }

    public long AgentId => EntityAgent?.ID ?? 0;

    /// <summary>The same, but it stays when a dying monster lets go of its entity.</summary>
    public long agentId { get; private set; }

    public string NetName => AvatarAgent?.AvatarData.PlayerName ?? NylGameCore.Instance?.PlayerName ?? "";

    public long GetGoldCount => AvatarAgent?.GambleGold ?? 0;

    public long GetGemCount => AvatarAgent?.GambleGem ?? 0;

    /// <summary>The player's own unit is in the scene, and the servers know of it.</summary>
    static bool HasEntered => NylGameCore.Instance?.IsSuccessful == true;

    float Heading => Own.Netransform.OrNone()?.WorldAngles.Y ?? 0;

    public override void OnAwake(NylUnit own)
    {
        base.OnAwake(own);
        EntityAgent = AvatarAgent = null;
        IsMaster = IsControlMonster = IsUpdatePos = Run = false;
        FishingIndex = 0;
        ControlId = agentId = 0;
        (moveDir, Point, rotation) = (default, default, Quaternion.Identity);
        stops.Clear();
    }

    public override void Destroy()
    {
        if (IsMaster)
            NylUnitTools.Diepatch(ZqUnitEventType.ChangeState, Own, ZqUnitState.State_Run);
        IsMaster = false;
        StopRecovery();
    }

    public void OnInit(Entity? entity) => OnInitialize(entity);

    public void OnWorldInit(Entity? entity) => OnInitialize(entity);

    /// <returns>False when there is no entity to bind.</returns>
    public bool OnInitialize(Entity? entity)
    {
        Run = false;
        moveDir = default;
        if (entity == null)
        {
            IsMaster = true;
            return false;
        }
        EntityAgent = entity;
        AvatarAgent = entity as Avatar;
        IsMaster = Own.IsMaster = AvatarAgent is { IsPlayer: true };
        if (AvatarAgent != null)
            OnInitAttribute();
        else if (Own.UnitRoleData is { } role)
            (Own.MaxHp, Own.Hp, Own.MaxMp, Own.Mp) = (role.HPInit, role.HPInit, role.MPInit, role.MPInit);
        NylFactoryMgr.UnitAgentMap[Own.NetId = agentId = AgentId] = Own;
        if (AvatarAgent != null)
            TakeState(AvatarAgent);
        foreach (var (_, component) in Own.CustomMap!)
            component.OnBound(this);
        if (Own.IsPlayer && !IsMaster)
            NylEventTrigger.Diepatch(EventTriggerType.CreateWorldPlayer, this);
        IsUpdatePos = IsMaster || IsControlMonster;
        if (IsMaster)
            StartRecovery();
        return true;
    }

    /// <summary>Binds another entity, or none: a dying monster sends nothing more.</summary>
    public void SetAvatar(Avatar? avatar)
    {
        EntityAgent = AvatarAgent = avatar;
        if (avatar != null)
            OnInitAttribute();
    }

    /// <summary>Takes over the entity's attributes.</summary>
    public void OnInitAttribute()
    {
        if (AvatarAgent is not { } avatar)
            return;
        var attributes = avatar.AttrInfo;
        Own.NetId = agentId = avatar.ID;
        Own.Camp = (ZqCamp)avatar.CampId;
        Own.MaxHp = attributes.MaxHp;
        Own.ShieldHp = avatar.ShieldHp;
        Own.Hp = attributes.Hp;
        Own.MaxMp = attributes.MaxMp;
        Own.Mp = attributes.Mp;
        Own.Lv = avatar.Level;
        Own.Speed = attributes.Spd;
        Own.GetCustomComponent<NylMoveMgr>()?.OnAttributes(attributes);
        NylEventTrigger.Diepatch(EventTriggerType.AvatarUpAttribute, this);
    }

    /// <summary>Whether a run has to turn, and where it goes on to.</summary>
    public bool ShouldChangeDir(Vector3 dir, out Vector3 lastDir)
    {
        lastDir = dir;
        if (!Run || NylEngineCommon.AngleBetween(dir, moveDir) > NylGameCommon.MoveSyncValue)
            return true;
        lastDir = moveDir;
        return false;
    }

    /// <summary>Reports a run or its end, if anything about it is new.</summary>
    public void OnSyncMove(Vector3 dir, bool run, bool leaveWall)
    {
        if (AvatarAgent != null && IsMaster && (leaveWall || run != Run || !IsSame(dir, moveDir)))
            OnSyncMoveState(dir, run, leaveWall);
    }

    public void OnSyncMoveState(Vector3 dir, bool run, bool leaveWall)
    {
        moveDir = dir;
        Run = run;
        if (!run)
            stops.Enqueue((Own.NetPosition, World.Current.Time.Now));
        AvatarAgent?.OnMovePosition(ToNet(dir), ToNet(Own.NetPosition), run, leaveWall);
    }

    /// <summary>Whether a stop that the servers tell is the answer to one of the player's own: he may run again, or stand elsewhere, by then.</summary>
    public bool IsAnswer(Vector3 stop)
    {
        double oldest = NylGameCore.Instance!.NetMgr.HeardUntil - AnswerTime;
        while (stops.TryDequeue(out var own))
        {
            if (own.Time > oldest && IsSame(own.Place, stop))
                return true;
        }
        return false;
    }

    /// <summary>Reports the place if the unit has moved or turned.</summary>
    [ForOthers]
    public void UpdatePosition()
    {
        if (!IsUpdatePos || AvatarAgent == null || !HasEntered)
            return;
        var turn = Own.Netransform.OrNone()?.Rotation ?? rotation;
        if (IsSame(Own.NetPosition, Point) && Quaternion.Dot(turn, rotation) > SameTurn)
            return;
        Report(toServer: IsMaster);
    }

    public void OnUpdatePosition()
    {
        if (AvatarAgent != null && HasEntered)
            Report(toServer: true);
    }

    public void ImmediatelyUpdatePosition()
    {
        if (IsMaster)
            OnUpdatePosition();
    }

    /// <summary>The last report on leaving a scene.</summary>
    public void MustUpdatePosition()
    {
        if (!IsMaster || AvatarAgent == null)
            return;
        Store();
        Gate.Instance.UpdatePlayerToServer();
    }

    static bool IsSame(Vector3 a, Vector3 b) => Vector3.DistanceSquared(a, b) < SamePlace;

    static Avatar.MoveNetData ToNet(Vector3 vector) => new(vector.X, vector.Y, vector.Z);

    void TakeState(Avatar avatar)
    {
        Own.IgnoreDamage = avatar.IgnoreDamage;
        foreach (var (type, value) in avatar.BanOperate)
        {
            if (value > 0)
                Own.AddBanType((ZqEBanType)type);
        }
        var buffs = Own.GetCustomComponent<NylBuffMgr>();
        foreach (var (guid, buff) in avatar.BuffData)
            buffs?.SyncAcitveBuff(guid, buff.BuffId, buff.durTime, buff.MaigcList, NylFactoryMgr.GetUnitByGuid(buff.AddGuid).OrNone());
        if (!Own.IsPlayer)
            return;
        FishingIndex = avatar.FishingSeat;
        if (IsMaster && NylSingle.GetSingle<NylSceneMgr>() is { } scenes)
            scenes.PositionOffset = FishingIndex < 2 ? -1 : 1;
    }

    void Report(bool toServer)
    {
        Store();
        if (toServer)
            Gate.Instance.UpdatePlayerToServer();
        Point = Own.NetPosition;
        rotation = Own.Netransform.OrNone()?.Rotation ?? rotation;
    }

    void Store()
    {
        var at = Own.NetPosition;
        AvatarAgent!.UpdatePlayer(at.X, at.Y, at.Z, Heading);
    }

    /// <summary>Life and mana of the player's own unit come back every second.</summary>
    void StartRecovery()
    {
        StopRecovery();
        recovery = NylSingle.GetSingle<NylTimerMgr>()!.AddTimer(() =>
        {
            UpdateMasterAttr();
            return Own.Exists();
        }, 1, 1, 0);
    }

    void StopRecovery()
    {
        NylSingle.GetSingle<NylTimerMgr>()!.RemoveTimer(recovery);
        recovery = 0;
    }

    void UpdateMasterAttr()
    {
        if (AvatarAgent is not { } avatar || !HasEntered || !Own.IsAlive)
            return;
        if (Own.Hp < Own.MaxHp)
            Own.Hp += avatar.AttrInfo.HpReply;
        if (Own.Mp < Own.MaxMp)
            Own.Mp += avatar.AttrInfo.MpReply;
    }
}
