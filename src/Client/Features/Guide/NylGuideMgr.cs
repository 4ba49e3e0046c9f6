using Oxnyl.Engine;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>
/// Leads new players step by step. Each guide waits for its condition and for the guide before it, runs its action, and is reported to the server when it
/// is complete. Nothing runs before the server has told which guides the role has finished.
/// </summary>
[ForScripts]
public sealed partial class NylGuideMgr : GameFeature
{
    /// <summary>Called with the id of a view that is shown, and with that of a guide that is complete.</summary>
    public Action<int>? InternalAction;

    /// <summary>Called with the id of a view that is hidden.</summary>
    public Action<int>? NewInternalAction;

    /// <summary>For each group of guides that exclude each other, the one that came first.</summary>
    public Dictionary<int, int> GuideGroup { get; } = [];

    /// <summary>The views that were shown before the server's list came.</summary>
    public HashSet<int> OpenView { get; } = [];

    public bool isGuideData { get; private set; }

    public bool isOpenData { get; private set; }

    /// <summary>A function is being shown to open.</summary>
    public bool IsEnterAni { get; set; }

    public override Dictionary<EntityEventType, Delegate> Listeners => new()
    {
        [EntityEventType.AvatarNewbieGuide] = SetAvatarGuide,
        [EntityEventType.AvatarActivePartRecords] = SetAvatarOpen,
    };

    static NylUiMgr Views => NylUiMgr.Instance;

    public void OnInit()
    {
        (IsEnterAni, ViewData, TipsData, ViewTipsData) = (false, null, null, null);
        OnCreateView();
        OnCreateTips();
        OnCreateViewTips();
        OnCreateTouchView();
        NylEventTrigger.AddListener(EventTriggerType.FinishGuideFlow, OnFinishFlow);
    }

    public override void OnGameEnd()
    {
        NylEventTrigger.RemoveEvent(EventTriggerType.FinishGuideFlow, OnFinishFlow);
        StopListening();
    }

    /// <summary>The player goes back to the choice of roles.</summary>
    public void Destroy()
    {
        ForgetRole();
        InternalAction = NewInternalAction = null;
    }

    /// <summary>The guides that the role has finished. Only the first list counts.</summary>
    public void SetAvatarGuide(List<int>? completeData)
    {
        if (isGuideData)
            return;
        AudioMgr = Pools.LoadPoolMgr<NylSoundPool>();
        isGuideData = true;
        if (completeData == null)
            return;
        var groups = GetStartGuide();
        foreach (var guide in Guides.Where(guide => guide.StateType != GuideStateType.Complete && completeData.Contains(guide.GuideId)))
        {
            if (guide.GuideTab.StartGuide < 1)
                OnNetComplete(guide);
            else if (groups.Remove(guide.GuideTab.StartGuide, out var group) && IsComplete(group, completeData))
                OnCompleteStart(group);
        }
        int[] shown = [.. OpenView];
        OpenView.Clear();
        foreach (int view in shown)
            InternalAction?.Invoke(view);
    }

    public bool IsComplete(List<int> guideIds, List<int> finishedIds) => guideIds.TrueForAll(finishedIds.Contains);

    /// <summary>A view has been shown.</summary>
    public void OnHideViewNode(int viewId, Transform viewRoot)
    {
        InternalAction?.Invoke(viewId);
        if (!isGuideData)
            OpenView.Add(viewId);
        HideLockedNodes(viewId, viewRoot);
        OnLateUpdate();
    }

    public void OnViewHide(int viewId)
    {
        if (!isGuideData)
            OpenView.Remove(viewId);
        NewInternalAction?.Invoke(viewId);
        OnLateUpdate();
    }

    public void OnLateUpdate()
    {
        if (!isGuideData || ViewData == null)
            return;
        foreach (var guide in GuideDataMap)
            OnRunGuideStep(guide);
        OnActiveGuide();
        foreach (var guide in GuideDataMap)
        {
            if (guide?.Target is { } target)
                Watch(guide, target);
        }
    }

    /// <summary>Starts the next guide of a chain, which need not wait for its trigger.</summary>
    public void StartGuide(int guide)
    {
        if (guide < 1 || !IsViewLoaded() || GetGuideData(guide) is not { } data)
            return;
        if (data.ConditionData is NylWaitNodeComplete wait)
            wait.IsExecute = true;
        if (data.StateType != GuideStateType.Complete)
            OnRunGuideStep(data);
        else
            NylEventTrigger.Diepatch(EventTriggerType.CompleteGuide, guide);
    }

    public void OnRunGuideStep(GuideData? guideData)
    {
        if (guideData is not { StateType: GuideStateType.Start, ConditionData: { } condition })
            return;
        if (GuideGroup.TryGetValue(guideData.GuideTab.GuideGroup, out int first) && first != guideData.GuideId)
        {
            guideData.StateType = GuideStateType.Complete;
            Unlock(guideData.ActionData);
            return;
        }
        if (guideData.LostTarget is { } lost && !IsBack(lost))
            return;
        if (CheckGuideCondition(guideData, guideData.ActionData, condition))
            return;
        condition.IsComplete = condition.CheckCondition(condition);
        CheckGuideCondition(guideData, guideData.ActionData, condition);
    }

    public bool CheckGuideCondition(GuideData guideData, NylGuideActionData? actionData, NylGuideConditionData conditionData) =>
        conditionData.IsComplete
        && (guideData.GuideTab.PreGuide < 1 || GetGuideData(guideData.GuideTab.PreGuide)?.StateType == GuideStateType.Complete)
        && OnExecuteAction(guideData, actionData);

    /// <summary>An action that leaves its guide in Start runs again in the next frame.</summary>
    public bool OnExecuteAction(GuideData guideData, NylGuideActionData? actionData)
    {
        if (actionData == null)
            return false;
        ClaimGroup(guideData);
        actionData.GuideExecuteAction?.Invoke(actionData);
        if (guideData.GuideTab.AutoReport && !guideData.IsAutoReported)
        {
            guideData.IsAutoReported = true;
            OnAutoReport(guideData.GuideId);
        }
        return true;
    }

    public void OnExecuteGuide(int guideId)
    {
        if (GetGuideData(guideId) is not { } guide)
            return;
        (guide.StateType, guide.LostTarget) = (GuideStateType.Execute, null);
        NylEventTrigger.Diepatch(EventTriggerType.BeginGuide, guideId);
    }

    /// <summary>Calls back after some seconds, unless the guide has been broken off or its role has left.</summary>
    internal static void After(GuideData guide, double seconds, Action call)
    {
        int run = guide.Run;
        NylSingle.GetSingle<NylTimerMgr>()!.After(seconds, () =>
        {
            if (guide.Run == run)
                call();
        });
    }

    void ClaimGroup(GuideData guide)
    {
        if (guide.GuideTab.GuideGroup > 0)
            GuideGroup[guide.GuideTab.GuideGroup] = guide.GuideId;
    }

    void ForgetRole()
    {
        OnCloseView();
        foreach (var guide in Guides)
        {
            Release(guide);
            guide.Run++;
        }
        GuideGroup.Clear();
        UnlockViewMap.Clear();
        UnlockViewNodeMap.Clear();
        UnlockSkillDamage.Clear();
        IsEnterAni = isGuideData = isOpenData = false;
    }
}
