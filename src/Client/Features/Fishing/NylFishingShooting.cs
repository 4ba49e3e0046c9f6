using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// The table. It takes the pointer, seats the players, knows where each fish is seen, and lets the guns work once a frame. All that they show lies
/// below it, and so ends with it.
/// </summary>
public sealed partial class NylFishingShooting : NylTouchControl, IEffectUser
{
    const int SmallBurst = 8003016, LargeBurst = 8004016, DeadAffect = 7041016;
    const float NetSize = 1.5f;

    /// <summary>What fish that have left were followed with.</summary>
    readonly Queue<NylFishingGunAgent.FishAgentData> FreeAgent = new(50);

    /// <summary>Who came before the player had entered.</summary>
    readonly HashSet<NylUnit> EnterEntity = [];

    readonly HashSet<int> played = [];

    NetAdjustData AdjustData;
    bool enter;

    /// <summary>Carries the fish's proxies, nets and bursts of gold.</summary>
    [Setting]
    public Transform AgentView { get; set; } = null!;

    /// <summary>What a proxy is a copy of.</summary>
    [Setting]
    public Transform FishAgent { get; set; } = null!;

    [Setting]
    public Transform LockTag { get; set; } = null!;

    [Setting]
    public Transform? PoolNode { get; set; }

    public Dictionary<NylUnit, NylFishingGunAgent.FishAgentData> FishAgentMap { get; } = new(50);

    /// <summary>The seats as they are shown: two near ones, then two far ones.</summary>
    public NylFishingGunAgent[] FishingGunAgent { get; private set; } = [];

    public TableSight Sight { get; private set; }

    public AmountPlaces Amounts { get; } = new();

    int IEffectUser.Sitting => 0;

    (EventTriggerType, EventTriggerBackCall)[] Listeners =>
    [
        (EventTriggerType.NetGenerateAgent, OnGenerateAgent),
        (EventTriggerType.EnterWorldScene, OnEnterWorldScene),
        (EventTriggerType.MonsterDeadAffect, OnMonsterDeadAffect),
        (EventTriggerType.NetDestructionAgent, OnDestructionAgent),
    ];

    public override void OnPointerDown(PointerEvent pointer)
    {
        foreach (var seat in FishingGunAgent)
            seat.OnPointerDown(pointer);
    }

    public override void OnPointerUp(PointerEvent pointer)
    {
        foreach (var seat in FishingGunAgent)
            seat.OnPointerUp(pointer);
    }

    public void OnLateUpdate()
    {
        played.Clear();
        OnUpAgentPosition();
        foreach (var seat in FishingGunAgent)
            seat.OnLateUpdate();
    }

    /// <summary>Opens the net of a bullet that has hit.</summary>
    /// <param name="push">The bullet is used up.</param>
    /// <param name="optimize">No net where one has just opened.</param>
    public void OnGenerateNets(NylFishingBallistic battle, Vector3 netsPosition, bool push, bool optimize)
    {
        if (push)
            battle.OnPushBallistic();
        if (optimize && !TakeCell(netsPosition))
            return;
        this.Load(battle.FishingHit, netsPosition, static (table, net, at) =>
        {
            net.Place(table.AgentView, at.AsVector2(), NetSize);
            net.SetAsFirst();
        });
    }

    /// <summary>Gold bursts where a fish was caught.</summary>
    public void OnGenerateGold(NylFishingGunAgent agent, Vector3 position, bool isSmall) =>
        this.Load(isSmall ? SmallBurst : LargeBurst, (position, agent.Oneself), static (table, burst, wish) =>
        {
            if (!table.PoolNode.Exists())
                return;
            burst.ShowOwner(wish.Oneself);
            burst.Place(table.AgentView, wish.position.AsVector2());
            burst.SetAsFirst();
        });

    /// <summary>Plays a sound, but once in a frame: a bomb's ten hits together would only be louder.</summary>
    internal void PlayOnce(int sound)
    {
        if (played.Add(sound))
            NylLuaUtils.PlaySound(sound);
    }

    protected override void OnCreated()
    {
        BuildGrid();
        NylGameCore.Instance!.LateActionMap[this] = OnLateUpdate;
        FishingGunAgent = [.. Object.GetComponentsBelow<NylFishingGunAgent>()];
        foreach (var (type, listener) in Listeners)
            NylEventTrigger.AddListener(type, listener);
    }

    protected override void OnDestroyed()
    {
        enter = false;
        foreach (var (type, listener) in Listeners)
            NylEventTrigger.RemoveEvent(type, listener);
        foreach (var seat in FishingGunAgent)
            seat.OnExit();
        ReturnGrid();
    }

    /// <summary>Each fish is projected once, for all guns and bullets.</summary>
    void OnUpAgentPosition()
    {
        if (NylCamController.Instance is not { } scene || NylUiMgr.Instance.ViewCamera is not { } view)
            return;
        var sight = Sight = TableSight.Of(scene.mCam, view);
        foreach (var (fish, agent) in FishAgentMap)
            agent.Follow(fish, sight);
    }

    void OnGenerateAgent(object?[] args)
    {
        // A fish that was caught before its model came has been reported as gone already.
        if (args is not [NylUnit unit, ..] || !unit.Exists() || (!unit.IsPlayer && unit.GetCustomComponent<NylLifeMgr>() is { IsDie: true }))
            return;
        if (enter)
            Join(unit);
        else if (!unit.IsMaster)
            EnterEntity.Add(unit);
    }

    /// <summary>The player sits down first: his seat decides from which side all others are seen.</summary>
    void OnEnterWorldScene(object?[] args)
    {
        enter = true;
        Join(NylGameCore.Instance!.SceneMgr.currentScene?.Master);
        foreach (var unit in EnterEntity)
        {
            if (!unit.IsMaster)
                Join(unit);
        }
        EnterEntity.Clear();
    }

    void OnDestructionAgent(object?[] args)
    {
        if (args is not [NylUnit unit, ..])
            return;
        if (!enter)
        {
            EnterEntity.Remove(unit);
            return;
        }
        if (unit.Exists() && unit.IsPlayer)
        {
            NylEventTrigger.Diepatch(EventTriggerType.NetFishingExit, unit.NetId);
            SeatOf(unit)?.OnExit();
        }
        if (!FishAgentMap.Remove(unit, out var agent))
            return;
        FreeAgent.Enqueue(agent);
        foreach (var seat in FishingGunAgent)
            seat.Forget(unit);
    }

    /// <summary>The whirlpool is made for the scene, so it opens there.</summary>
    void OnMonsterDeadAffect(object?[] args)
    {
        if (args is [NylUnit unit, ..] && Array.Exists(FishingGunAgent, static seat => seat.Oneself))
            this.Load(DeadAffect, unit.NetPosition, static (_, effect, at) => effect.Position = at);
    }

    NylFishingGunAgent? SeatOf(NylUnit player) => Array.Find(FishingGunAgent, seat => seat.Own == player);

    void Join(NylUnit? unit)
    {
        if (!unit.Exists())
            return;
        if (unit.IsPlayer)
            Seat(unit);
        else
            Track(unit);
        foreach (var seat in FishingGunAgent)
            seat.OnGenerateAgent(unit);
    }

    void Seat(NylUnit player)
    {
        player.OnHide();
        if (player.GetCustomComponent<NylNetAgent>() is not { AvatarAgent: { } avatar } agent || NylCamController.Instance is not { } camera)
            return;
        // The player's own model may arrive after he has sat down. Turning the table a second time would turn it back.
        if (SeatOf(player) != null)
            return;
        camera.OnGenerateMirror();
        if (agent.IsMaster && agent.FishingIndex >= 2)
        {
            AdjustData.Adjust = true;
            camera.OnMirrorCamera();
        }
        int seat = TableRules.ShownSeat(agent.FishingIndex, AdjustData.Adjust);
        if (seat >= 0 && seat < FishingGunAgent.Length)
        {
            FishingGunAgent[seat].OnInit(LockTag, player, this);
            FishingGunAgent[seat].OnGenerateAgent(FishAgentMap);
        }
        NylEventTrigger.Diepatch(EventTriggerType.NetFishingJoin, agent.AgentId, agent.IsMaster, seat, avatar.Photo, agent.NetName, avatar.VipLv, avatar.GunId);
    }

    /// <summary>A fish that is set up a second time keeps its proxy.</summary>
    void Track(NylUnit fish)
    {
        if (!FishAgentMap.TryGetValue(fish, out var agent) && !FreeAgent.TryDequeue(out agent))
            agent = new NylFishingGunAgent.FishAgentData(FishAgent.Object.Copy(AgentView).Transform);
        FishAgentMap[fish] = agent;
        agent.FindAnchors(fish);
        agent.Follow(fish, Sight);
    }

    /// <summary>What a bullet has hit; empty for nothing.</summary>
    public readonly record struct NetsAgentData(NylUnit? NetTarget, Transform? TargetAgent)
    {
        public Vector3 NetsPosition => TargetAgent?.Position ?? default;
    }

    struct NetAdjustData
    {
        /// <summary>The player sits at the far side, so the table is seen turned round.</summary>
        public bool Adjust;
    }
}
