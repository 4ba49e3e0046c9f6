/*
 * Ends guides on three routes that share End. OnCompleteGuide reports, announces and starts the
 * next guide; OnFinishGuide serves skipping; OnNetComplete takes over what is already recorded and
 * therefore reports nothing. End always comes first, so listeners that call back into the manager
 * find the guide complete.
 */
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>The ways in which a guide ends. Each of them gives back whatever it has taken from the screen.</summary>
public sealed partial class NylGuideMgr
{
    /// <summary>
    /// Unknown or finished guides are ignored, so a timer and a click may both try to end the same
    /// one.
    /// </summary>
    public void OnComplete(int guideId)
    {
        if (GetGuideData(guideId) is { IsOver: false })
            OnLastComplete(guideId);
    }

    public void OnLastComplete(int guideId)
    {
        HideViewTips(guideId);
        OnCompleteGuide(guideId, true);
    }

    /// <summary>The voice goes on.</summary>
    [ForOthers]
    public void OnImmediatelyComplete(int guideId) => OnCompleteGuide(guideId, false);

    /// <param name="pushAudio">Ends the voice.</param>
    public void OnCompleteGuide(int guideId, bool pushAudio)
    {
        if (GetGuideData(guideId) is not { } guide)
            return;
        // Must precede the event below: a listener whose PreGuide is this guide passes
        // OnCheckLastGuide only once the state is Complete.
        End(guide);
        OnAutoReport(guideId);
        OnSettingResources(guide, pushAudio);
        NylDataMgr.Instance.SetData(guideId, 1);
        NylEventTrigger.Diepatch(EventTriggerType.CompleteGuide, guideId);
        ClaimGroup(guide);
        InternalAction?.Invoke(guideId);
        StartGuide(guide.GuideTab.NextGuide);
    }

    /// <summary>A script completes a guide, whether it has begun or not.</summary>
    public void OnAutoComplete(int guide)
    {
        if (GetGuideData(guide) is not { IsOver: false } data)
            return;
        // The action may not have run, so its lock is opened here. OnComplete wouldn't do it.
        Unlock(data.ActionData);
        data.Target?.Additiona?.Invoke();
        OnComplete(guide);
    }

    /// <summary>Finishes all guides of the start group that the first argument names: the player skips them.</summary>
    public void OnFinishFlow(object?[] args)
    {
        if (NylGuideFunction.NumberAt(args, 0) is not { } group)
            return;
        foreach (var guide in Guides.Where(guide => guide.GuideTab.StartGuide == group))
        {
            HideViewTips(guide.GuideId);
            guide.Target?.Additiona?.Invoke();
            OnFinishGuide(guide);
        }
    }

    /// <summary>No next guide is started.</summary>
    public void OnFinishGuide(GuideData guideData)
    {
        if (guideData.IsOver)
            return;
        End(guideData);
        OnAutoReport(guideData.GuideId);
        OnSettingResources(guideData, true);
        NylDataMgr.Instance.SetData(guideData.GuideId, 1);
        ClaimGroup(guideData);
        // Stands in for the action that had no turn. Unlock then opens the lock even if no such
        // callback is set.
        guideData.ActionData?.GuideCompleteAction?.Invoke(guideData.ActionData);
        Unlock(guideData.ActionData);
        NylEventTrigger.Diepatch(EventTriggerType.CompleteGuide, guideData.GuideId);
    }

    /// <summary>The role has finished it in an earlier visit.</summary>
    public void OnNetComplete(GuideData guideData)
    {
        End(guideData);
        guideData.ActionData?.GuideCompleteAction?.Invoke(guideData.ActionData);
        Unlock(guideData.ActionData);
        NylDataMgr.Instance.SetData(guideData.GuideId, 1);
        ClaimGroup(guideData);
        // Only InternalAction is told. The CompleteGuide event isn't raised, and no next guide
        // starts.
        InternalAction?.Invoke(guideData.GuideId);
    }

    public void OnCompleteStart(List<int> guideIds)
    {
        foreach (var guide in guideIds.Select(GetGuideData).OfType<GuideData>())
            OnNetComplete(guide);
    }

    /// <summary>
    /// Without an avatar nothing is reported.
    /// </summary>
    public void OnAutoReport(int guideId) => Gate.Instance.PlayerAvatar?.AddNewbieGuideRecord(guideId);

    public void OnCompletePartRecord(int functionId) => Gate.Instance.PlayerAvatar?.AddActivePartRecord(functionId);

    public void OnFinishReport(int group)
    {
        foreach (var guide in Guides.Where(guide => guide.GuideTab.StartGuide == group))
            OnAutoReport(guide.GuideId);
    }

    void End(GuideData guide)
    {
        Release(guide);
        guide.StateType = GuideStateType.Complete;
        if (guide.ConditionData is not { } condition)
            return;
        // Stops a listener whose event never came. Setting the call to null afterwards keeps it
        // from running twice.
        condition.CompleteCall?.Invoke();
        (condition.IsComplete, condition.CompleteCall) = (true, null);
    }
}
