using System.Numerics;
using Oxnyl.Engine;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>
/// A trigger of a scene: a place or a moment that runs its actions once its conditions hold. With servers it only reports, and acts on their answer.
/// </summary>
public class NylTriggerAgent : Component
{
    /// <summary>Who is in the area. An object may serve another unit next.</summary>
    readonly HashSet<(NylUnit Unit, int Life)> EnterUnit = [];
    NylUnit? waitUnit;

    /// <summary>For so long a looping trigger without an area waits for the answer to its report.</summary>
    double silentUntil;

    public int TriggerId { get; private set; }

    public List<NylConditionBase>? Condition { get; private set; }

    public List<NylTriggerBase> TriggerBase { get; private set; } = [];

    public ZqTriggerTiming? Timing { get; private set; }

    public NylEditorArea? Area { get; set; }

    public NavigationObstacle? obstacle { get; private set; }

    [ForOthers]
    public Transform mTransform => Transform;

    /// <summary>An entry has fired, and nobody has left since.</summary>
    public bool IsEnter { get; private set; }

    public bool IsOff { get; set; }

    public bool IsToServer { get; private set; }

    public bool IsInit { get; private set; }

    static NylNetMgr netMgr => NylGameCore.Instance!.NetMgr;

    static NylSceneEmpty? Scene => NylGameCore.Instance!.SceneMgr.currentScene;

    static double Now => World.Current.Time.Now;

    bool Loops => Timing is { CurLoop: true };

    public void OnInit(ZqTriggerDataBase? timing, List<NylTriggerBase> actions, List<NylConditionBase>? conditions, int triggerId)
    {
        (Timing, TriggerBase, Condition, TriggerId, IsToServer) = (timing as ZqTriggerTiming, actions, conditions, triggerId, false);
        Object.GetComponent<Collider>()?.Enabled = false;
        Area ??= Object.GetComponent<NylEditorArea>();
        if (Timing is { IsTrigger: false } && Area != null)
        {
            obstacle = Object.GetOrAddComponent<NavigationObstacle>();
            (obstacle.Carves, obstacle.Center, obstacle.Size) = (true, Area.Center, Area.Size);
        }
        IsInit = true;
    }

    /// <summary>Whether it fires by units that come or go.</summary>
    public bool CheckArea() => Timing is { IsEnter: true } or { IsExit: true };

    /// <summary>Whether it has done all that it will.</summary>
    public bool CheckTrigger() => !Loops && IsToServer;

    /// <summary>Whether its conditions hold.</summary>
    public bool IsTrigger()
    {
        bool needsAll = Timing is { IsConditionAlso: true }, isMet = true;
        for (int i = 0; i < Condition?.Count; i++)
        {
            if ((isMet = Condition[i].IsMeetCondition()) != needsAll)
                break;
        }
        return isMet;
    }

    public virtual void OnUpdate()
    {
        // One who is gone from the scene has left the area too. He would keep it from firing for those who stay.
        if (EnterUnit.RemoveWhere(static entry => !entry.Unit.Lasts(entry.Life)) > 0)
            IsEnter = false;
        if (!IsInit || CheckArea())
            return;
        if (!IsTrigger())
            silentUntil = 0;
        else if (Now > silentUntil)
            Fire(Scene?.Master);
    }

    public bool IsEnterArea(NylUnit unit) => unit.CheckActive && CheckArea() && Area?.CheckAreaIntersects(unit.NetPosition) == true;

    public void EnterArea(NylUnit unit)
    {
        EnterUnit.Add((unit, unit.Life));
        if (IsEnter || Timing is not { IsEnter: true } || !IsTrigger())
            return;
        Fire(unit);
        IsEnter = true;
    }

    public bool IsExitArea(NylUnit unit) => unit.CheckActive && EnterUnit.Contains((unit, unit.Life)) && Area?.CheckAreaIntersects(unit.NetPosition) == false;

    public void ExitArea(NylUnit unit)
    {
        if (unit.UnitType == ZqSpeciesType.Mount)
            return;
        IsEnter = false;
        EnterUnit.Remove((unit, unit.Life));
        if (Timing is { IsExit: true } && IsTrigger())
            Fire(unit);
        TriggerBase.ForEach(action => action.TriggerExit(unit));
    }

    /// <summary>Tells the servers that it has fired, if the unit is one that this client speaks for.</summary>
    public virtual void OnTriggerOff(NylUnit? unit)
    {
        if (!Loops && (IsOff || Park(unit)))
            return;
        if (unit.Exists() && (unit.UnitType == ZqSpeciesType.Mount
            || unit.GetCustomComponent<NylNetAgent>() is not ({ IsMaster: true } or { IsControlMonster: true })))
        {
            return;
        }
        IsOff = !Loops;
        if (Loops || !NylFactoryMgr.SnycTrigger.Contains(TriggerId))
            OnToServer(unit);
    }

    public void OnToServer(NylUnit? unit)
    {
        IsToServer = true;
        silentUntil = Now + Requests.Limit.TotalSeconds;
        OnLocalRuning(unit);
        Gate.Instance.TriggerOff(Scene?.Scene ?? 0, TriggerId, unit.OrNone()?.GetCustomComponent<NylNetAgent>()?.AgentId ?? Gate.Instance.PlayerEntityID);
        if (!NylFactoryMgr.SnycTrigger.Contains(TriggerId))
            NylFactoryMgr.SnycTrigger.Add(TriggerId);
    }

    public void OnLocalRuning(NylUnit? unit) => TriggerBase.ForEach(action => action.OnTriggerOff(unit));

    /// <summary>Makes up for a firing that came before the servers had set the scene going.</summary>
    public virtual void OnWaitOff() => OnTriggerOff(waitUnit);

    [ForOthers]
    public virtual void ModifyPosAndRot(Vector3 position, Vector3 rotation) => TriggerBase.ForEach(action => action.ModifyPosAndRot(position, rotation));

    [ForOthers]
    public virtual void ModifyParam(int first, int second) => TriggerBase.ForEach(action => action.ModifyParam(first, second));

    [ForOthers]
    public virtual void OnRuning() => TriggerBase.ForEach(action => action.OnRuning());

    /// <summary>Runs the actions.</summary>
    public virtual void OnTrigger(NylUnit? unit)
    {
        silentUntil = 0;
        Scene?.CurrentTrigger = TriggerId;
        for (int i = 0; i < TriggerBase.Count; i++)
        {
            if (Loops || !TriggerBase[i].IsFinish)
                TriggerBase[i].OnTrigger(unit);
        }
    }

    /// <summary>It had fired before the player came.</summary>
    public virtual void OnImmediatelyTrigger(NylUnit? unit) => TriggerBase.ForEach(action => action.OnImmediatelyTrigger(unit));

    public virtual void OnDestroy()
    {
        foreach (var condition in Condition ?? [])
        {
            condition.OnDestroy();
            NylTriggerDataTools.PushEmpty(condition);
        }
        Condition?.Clear();
        foreach (var action in TriggerBase)
        {
            action.OnDestroy();
            NylTriggerDataTools.PushEmptyTrigger(action);
        }
        TriggerBase.Clear();
        NylFactoryMgr.SnycTrigger.Remove(TriggerId);
    }

    protected override void OnDestroyed() => OnDestroy();

    void Fire(NylUnit? unit)
    {
        if (netMgr.IsConnectedToInternet)
            OnTrigger(unit);
        else
            OnTriggerOff(unit);
    }

    /// <returns>False once the servers listen.</returns>
    bool Park(NylUnit? unit)
    {
        if (netMgr.IsOnEnableTrigger)
            return false;
        if (CheckArea() && !NylFactoryMgr.WaitActiveBases.Contains(TriggerId))
        {
            NylFactoryMgr.WaitActiveBases.Add(TriggerId);
            waitUnit = unit;
        }
        return true;
    }
}
