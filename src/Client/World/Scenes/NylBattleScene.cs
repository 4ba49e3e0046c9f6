/*
 * Runs a scene from loading to exit. LoadResource sets up its data, OnEnter takes the player's
 * unit and sets IsEnter, and from then on Update and LateUpdate step the units, with the triggers
 * after them. OnExit clears IsEnter again and, on a normal exit, also removes the player's unit
 * and the triggers.
 */
using System.Collections;
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// A scene in which things happen: it has the player's own unit and moves all units.
/// </summary>
public partial class NylBattleScene : NylSceneEmpty
{
    const int ControlView = 2031;

    /// <summary>
    /// False as long as no scene row is set.
    /// </summary>
    public bool IsFishing => SceneDeploy is { IsTable: true };

    /// <summary>Whether what other players cast is played here.</summary>
    public virtual bool ShowsCasts => IsFishing;

    static NylUiMgr Views => NylUiMgr.Instance;

    public override IEnumerator LoadResource(Config_Scene sceneDeploy, bool clearData)
    {
        // Stops the stepping of units while the scene loads.
        IsEnter = false;
        // Read before OnInitData and ParseTriggers and written back after them, so the index keeps
        // its value whatever they do to it.
        int ticket = GetReadyIdx();
        SceneDeploy = sceneDeploy;
        OnInitData(clearData);
        if (clearData)
            ParseTriggers();
        SetReadyIdx(ticket);
        return base.LoadResource(sceneDeploy, clearData);
    }

    public override void PreLoadView()
    {
        // The lobby leaves its views open, and they would cover the scene.
        Views.Clear();
        Views.PreLoadUI(ViewIds.Battle);
        Views.PreLoadUI(ControlView);
        PreLoadModel();
    }

    public virtual void PreLoadModel() { }

    public override void OnEnter(NylUnit? player)
    {
        // Without a unit only its creation is started; the scene counts as entered once this is
        // called with one.
        if (player == null)
        {
            CreateMaster();
            return;
        }
        Master = player;
        IsEnter = true;
        NylGameCore.Instance!.IsSuccessful = true;
        NylGameCore.Instance.SceneMgr.IsLoadOver = true;
        // Master and the flags are set before the events, so listeners find the scene entered.
        // CreateRole carries the unit: the camera controller takes its Master from it.
        NylEventTrigger.Diepatch(EventTriggerType.CreateRole, player);
        NylEventTrigger.Diepatch(EventTriggerType.EnterScene);
        NylEventTrigger.Diepatch(EventTriggerType.StartLoadScene);
        NylEventTrigger.Diepatch(EventTriggerType.LoadSceneOver, this);
    }

    public override void OnLoadSuccessful()
    {
        Views.Show(ViewIds.Battle);
        Views.Show(ControlView);
        if (SceneDeploy?.SceneType == ZqSceneType.EnvelopeBattleScene)
            Views.PreLoadUI(ViewIds.Envelope);
    }

    /// <summary>Gives the player's own unit its model.</summary>
    public override void OnCreateMasterModel()
    {
        if (!Master.Exists())
            return;
        // Held in a local, as Master may have changed by the time the template arrives; the model
        // then still goes to the unit it was loaded for.
        var master = Master;
        var row = master.UnitBasisData!;
        NylGameCore.Instance!.ExplorerMgr.Load<SceneObject>(row.BattlePrefab.Path, template =>
        {
            // The error is logged in both cases: no template, or a unit that was destroyed during
            // the load.
            if (template.Exists() && master.Exists())
                master.OnReset(template.Copy(master.Transform).Transform);
            else
                Log.Error($"ID为:{row.UID} 角色无法找到对应的资源,资源路径:{row.BattlePrefab.Path}");
        }, true);
    }

    public override void ShowView(params object[] args)
    {
        if (SceneDeploy == null)
            NylEventTrigger.Diepatch(EventTriggerType.ExitToInternet);
        else if (SceneDeploy.SceneType == ZqSceneType.EnvelopeBattleScene)
            Views.Show(ViewIds.Envelope);
    }

    public override void OnEnterComplete()
    {
        // Reached when the server enables triggers. In any other state the scene changes to or
        // from its mirror, where the triggers stayed.
        if (state == ZqSceneStateChange.Normal)
            OnLoadTrigger();
    }

    /// <summary>Another player has cast a skill.</summary>
    public virtual void OnCastSkill(int skillId, NylUnit unit, NylUnit? target, Vector3 offset)
    {
        (unit.CurrentLockTarget, unit.LockTargetPoint) = (target, offset);
        // Lock target and point are set first, so the skill finds them. A unit without this
        // component only keeps the two values.
        unit.GetCustomComponent<NylMasterShadowMgr>()?.OnNetSkillAction(skillId, offset);
    }

    public override void Update()
    {
        if (IsEnter)
            StepUnits(static unit => unit.OnUpdate());
    }

    public override void LateUpdate()
    {
        if (!IsEnter)
            return;
        StepUnits(static unit => unit.OnLateUpdate());
        // Triggers come after the late step of all units and so see where these ended up in this
        // frame.
        StepTriggers();
    }

    /// <summary>On the way to or from the scene's mirror the units and triggers stay.</summary>
    public override void OnExit(ZqSceneStateChange state)
    {
        // Without a scene row nothing was loaded, so there is nothing to clear.
        if (SceneDeploy == null)
            return;
        Views.Clear();
        NylViewControl.Instance.OnUnInit();
        NylEventTrigger.ClearEvent(EventTriggerType.EnterScene);
        // This is the argument, which hides the field of the same name that OnEnterComplete reads.
        if (state == ZqSceneStateChange.Normal)
        {
            NylEventTrigger.Diepatch(EventTriggerType.ExitScene);
            if (Master.Exists())
            {
                // Must come before the components are removed, as it needs the net agent, and
                // before the object is destroyed.
                Master.GetCustomComponent<NylNetAgent>()?.MustUpdatePosition();
                NylFactoryMgr.RemoveComponentsSort(Master);
                Master.Object.Destroy();
            }
            TriggerGroup.OrNone()?.Object.Destroy();
            NylGameCore.Instance!.ExplorerMgr.OnClearAsyncCreate();
        }
        IsEnter = false;
    }

    /// <summary>From the last on, as a unit may leave the list in its own step; it may take others along.</summary>
    static void StepUnits(Action<NylUnit> step)
    {
        var units = NylFactoryMgr.AllUnits;
        for (int i = units.Count - 1; i >= 0; i--)
        {
            // The count is checked anew each time: if of three units the step at index 2 removes
            // the last two, index 1 is skipped and index 0 still gets its step.
            if (i < units.Count)
                step(units[i]);
        }
    }
}
