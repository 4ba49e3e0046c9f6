/*
 * Announces players to the rest of the client by events instead of showing their units, which it
 * hides. Units generated before the EnterWorldScene event are gathered in a set; that event
 * announces the player's own unit and then the gathered ones, and later arrivals are announced at
 * once. Departures follow the same split. OnEnter subscribes the three handlers that drive this
 * and OnExit removes them, so the two must stay paired.
 */
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>A game that its view plays: players take part by their seats, and their units stay hidden.</summary>
[Serves(ZqSceneType.MinGameScene, ZqSceneType.CardGameScene)]
public sealed class NylMinGameScene : NylSceneEmpty
{
    const int GameView = 137031;

    /// <summary>Players who were there before the player's own entry was over.</summary>
    readonly HashSet<NylUnit> EnterEntity = [];

    /// <summary>
    /// Lets ShowView open the view once per PreLoadView, however often it is called.
    /// </summary>
    bool loadView;
    bool enter;

    static NylUiMgr Views => NylUiMgr.Instance;

    public override void PreLoadView()
    {
        loadView = false;
        Views.Clear();
        Views.PreLoadUI(GameView);
    }

    public override void OnEnter(NylUnit? player)
    {
        enter = false;
        // Set before the unit exists: CreateMaster fills Master in a callback, and the load does
        // not wait for it.
        IsEnter = IsFinish = true;
        EnterEntity.Clear();
        World.Current.Drawing.Fog?.Enabled = false;
        if (player != null)
            Master = player;
        else
            CreateMaster();
        NylEventTrigger.AddListener(EventTriggerType.NetGenerateAgent, OnGenerateAgent);
        NylEventTrigger.AddListener(EventTriggerType.EnterWorldScene, OnEnterWorld);
        NylEventTrigger.AddListener(EventTriggerType.NetDestructionAgent, OnDestructionAgent);
    }

    public override void ShowView(params object[] args)
    {
        if (loadView)
            return;
        loadView = true;
        Views.Show(GameView);
    }

    public override void OnExit(ZqSceneStateChange state)
    {
        NylEventTrigger.RemoveEvent(EventTriggerType.NetGenerateAgent, OnGenerateAgent);
        NylEventTrigger.RemoveEvent(EventTriggerType.EnterWorldScene, OnEnterWorld);
        NylEventTrigger.RemoveEvent(EventTriggerType.NetDestructionAgent, OnDestructionAgent);
    }

    static void Join(NylUnit? unit)
    {
        if (!unit.Exists() || !unit.IsPlayer)
            return;
        // Hidden even when the agent has no avatar data; only the event is then left out.
        unit.OnHide();
        if (unit.GetCustomComponent<NylNetAgent>() is { AvatarAgent: { } avatar } agent)
        {
            NylEventTrigger.Diepatch(
                EventTriggerType.NetFishingJoin, agent.AgentId, agent.IsMaster, avatar.Photo, agent.NetName, avatar.VipLv, agent.FishingIndex);
        }
    }

    void OnGenerateAgent(object?[] args)
    {
        if (args.FirstOrDefault() is not NylUnit unit)
            return;
        if (enter)
            Join(unit);
        else if (!unit.IsMaster)
            EnterEntity.Add(unit);
    }

    void OnEnterWorld(object?[] args)
    {
        // Set before the loop, so a unit generated meanwhile is joined directly and cannot change
        // the set being enumerated.
        enter = true;
        Join(Master);
        foreach (var unit in EnterEntity)
            Join(unit);
        EnterEntity.Clear();
    }

    void OnDestructionAgent(object?[] args)
    {
        if (args.FirstOrDefault() is not NylUnit unit)
            return;
        // Nobody gathered has been announced yet, so one who leaves now causes neither a join nor
        // an exit event.
        if (!enter)
        {
            EnterEntity.Remove(unit);
            return;
        }
        if (!unit.Exists() || !unit.IsPlayer)
            return;
        unit.OnHide();
        if (unit.GetCustomComponent<NylNetAgent>() is { AvatarAgent: not null } agent)
            NylEventTrigger.Diepatch(EventTriggerType.PlayerGameExit, agent.AgentId, agent.FishingIndex);
    }
}
