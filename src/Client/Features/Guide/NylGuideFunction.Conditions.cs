/*
 * Decides whether a guide's condition is met, by asking for the present state or by listening for
 * an event. Listeners note a match in IsExecute, which OnMeetGuideExecute, the default check of
 * the condition data, reads later. Listen subscribes to the global events and ViewListener serves
 * the two view delegates of the manager. Both build on Listener, which puts into CompleteCall the
 * step that sets the flag and unsubscribes. That step runs at the first match, or from
 * NylGuideMgr.End when the guide ends before it.
 */
using Oxnyl.Engine;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>What the kinds of guides wait for. An event counts only once the guide before is complete.</summary>
public static partial class NylGuideFunction
{
    public static bool OnNoneGuideComplete(NylGuideConditionData? data) => true;

    public static bool OnMeetGuideExecute(NylGuideConditionData? data) => data is { IsExecute: true };

    public static bool OnMeetViewNodeOn(NylGuideConditionData? data)
    {
        if (data is not NylNeedViewNodeOn need || !Views.GetViewActive(need.ViewId))
            return false;
        // A view is released soon after it was hidden, and made anew.
        need.ViewRoot = need.ViewRoot.OrNone() ?? Views.GetViewTransform(need.ViewId);
        // The path is searched only while no living node is cached.
        need.ViewNode = need.ViewNode.OrNone() ?? need.ViewRoot?.Find(need.NodePath)?.Object;
        // A node that is on under a hidden parent doesn't count.
        return need.ViewNode is { IsActiveInHierarchy: true };
    }

    /// <summary>No event tells of a level that is reached in the lobby, or was reached in an earlier visit: the player has no unit there.</summary>
    public static bool OnMeetLevel(NylGuideConditionData? data) =>
        data is NylNeedAttribute need && (need.IsExecute || (Gate.Instance.PlayerAvatar is { } avatar && OnMeetAttribute(need, avatar)));

    /// <summary>Hit points and mana count as they are, not in percent.</summary>
    public static bool OnMeetAttribute(NylNeedAttribute attribute, Avatar avatar) => attribute.AttributeType switch
    {
        GuideAttributeType.Level => avatar.Level >= attribute.NeedAttribute,
        GuideAttributeType.Hp => avatar.AttrInfo.Hp <= attribute.NeedAttribute,
        GuideAttributeType.Mp => avatar.AttrInfo.Mp <= attribute.NeedAttribute,
        _ => false,
    };

    /// <summary>
    /// A predecessor that isn't found counts as complete, so the first guide of a chain isn't held
    /// back. An unknown guideId asks for guide 0.
    /// </summary>
    public static bool OnCheckLastGuide(int guideId) =>
        Guide.GetGuideData(Guide.GetGuideData(guideId)?.GuideTab.PreGuide ?? 0) is null or { StateType: NylGuideMgr.GuideStateType.Complete };

    /// <summary>
    /// Only the unit that is the scene's master counts. Level is met from below, Hp and Mp from
    /// above: with NeedAttribute 50, Level 60 passes and Hp 60 does not.
    /// </summary>
    public static void OnCheckAttribute(NylNeedAttribute need) => Listen(need, EventTriggerType.AvatarUpAttribute,
        args => args is [NylNetAgent { AvatarAgent: { } avatar } agent, ..] && agent.Own == Scenes.currentScene?.Master && OnMeetAttribute(need, avatar));

    /// <summary>No event meets it: scripts complete such a guide.</summary>
    [ForOthers]
    public static void OnCheckTaskComplete(NylNeedTask need) { }

    public static void OnCheckGuideComplete(NylNeedGuide need) => Listen(need, EventTriggerType.CompleteGuide, args => NumberAt(args, 0) == need.NeedGuideId);

    public static void OnCheckGuideBegin(NylNeedGuide need) => Listen(need, EventTriggerType.BeginGuide, args => NumberAt(args, 0) == need.NeedGuideId);

    public static void OnCheckTriggerComplete(NylNeedTriggerComplete need) => Listen(need, EventTriggerType.TriggerComplete,
        args => args is [NylTriggerBase action, ..] && (action.TriggerId, action.Index) == (need.TriggerId, need.Index));

    public static void OnCheckPutComplete(NylNeedPutComplete need) => Listen(need, EventTriggerType.PutFurniture, args => NumberAt(args, 0) == need.FurnitureId);

    public static void OnCheckIntoScene(NylIntoSceneComplete need) =>
        Listen(need, EventTriggerType.LoadSceneOver, args => args is [NylSceneEmpty scene, ..] && scene.Scene == need.SceneId);

    public static void OnCheckWaitLaunch(NylWaitNodeComplete need) => Listen(need, EventTriggerType.LaunchGuide, args => NumberAt(args, 0) == need.WaitingGuide);

    public static void OnCheckDrawEnvelope(NylWaitNodeComplete need) => Listen(need, EventTriggerType.DrawEnvelope, _ => true);

    public static void OnCheckGetTask(NylNeedPickTask need) => Listen(need, EventTriggerType.AvatarGetTask, args => NumberAt(args, 0) == need.TaskId);

    public static void OnCheckReleaseSkill(NylNeedPickTask need) => Listen(need, EventTriggerType.ReleaseSkill, args => NumberAt(args, 0) == need.TaskId);

    /// <summary>
    /// One payment has to reach the amount: with Consumption 100, two payments of 60 don't add up.
    /// A missing or non-numeric argument gives null, and the comparison is then false.
    /// </summary>
    public static void OnCheckGoldConsumption(NylNeedGoldConsumption need) =>
        Listen(need, EventTriggerType.NetGoldConsume, args => NumberAt(args, 0) >= need.Consumption);

    /// <summary>
    /// Consumption is compared with the second argument here and must equal it, so it serves as a
    /// position and not as an amount.
    /// </summary>
    public static void OnCheckConsumptionPosition(NylNeedGoldConsumption need) =>
        Listen(need, EventTriggerType.NetGoldConsume, args => NumberAt(args, 1) == need.Consumption);

    public static void OnCheckKillMonster(NylNeedKillMonster need) => Listen(need, EventTriggerType.BeKill, args =>
    {
        // A MonsterId below 1 accepts any victim. Counting is a side effect of the match, and
        // Listener asks for it only after the guide before is complete, so earlier kills are lost.
        if (args is [Avatar killer, var killed, ..] && killer == Gate.Instance.PlayerAvatar && (need.MonsterId < 1 || (killed as NylUnit)?.UnitId == need.MonsterId))
            need.KillCount++;
        // With NeedCount 3 the first two kills return false and the third meets the condition.
        return need.KillCount >= need.NeedCount;
    });

    /// <summary>
    /// InternalAction is also raised with a guide's id when a guide completes, so the number
    /// compared here isn't always that of a view.
    /// </summary>
    public static void OnCheckOpenView(NylNeedOpenView need, NylGuideMgr guide) =>
        guide.InternalAction += ViewListener(need, view => view == need.NeedOpenView, () => guide.InternalAction -= need.Action);

    public static void OnCheckCloseView(NylNeedOpenView need, NylGuideMgr guide) =>
        guide.NewInternalAction += ViewListener(need, view => view == need.NeedOpenView, () => guide.NewInternalAction -= need.Action);

    /// <summary>
    /// The reported view is ignored. Each call only prompts a new question to the view manager.
    /// </summary>
    public static void OnCheckOnlyView(NylNeedOpenView need, NylGuideMgr guide) =>
        guide.NewInternalAction += ViewListener(need, _ => Views.CheckOnlyView(need.NeedOpenView), () => guide.NewInternalAction -= need.Action);

    /// <summary>Scripts hand numbers over in whichever type they have.</summary>
    internal static long? NumberAt(object?[] args, int at) =>
        args.ElementAtOrDefault(at) is IConvertible number and not (string or bool) ? number.ToInt64(null) : null;

    static void Listen(NylGuideConditionData need, EventTriggerType type, Func<object?[], bool> matches)
    {
        // The stop step reads need.Call when it runs, not now, and so removes the same delegate
        // that is added below.
        need.Call = Listener(need, matches, () => NylEventTrigger.RemoveEvent(type, need.Call)).Invoke;
        NylEventTrigger.AddListener(type, need.Call);
    }

    /// <summary>
    /// The assignment also yields the delegate, so the caller subscribes exactly what its stop step
    /// later removes.
    /// </summary>
    static Action<int> ViewListener(NylNeedOpenView need, Func<int, bool> matches, Action stop) => need.Action = Listener(need, matches, stop);

    static Action<T> Listener<T>(NylGuideConditionData need, Func<T, bool> matches, Action stop)
    {
        // Kept on the condition so that End can stop the listening without any event.
        need.CompleteCall = () =>
        {
            need.IsExecute = true;
            stop();
        };
        return heard =>
        {
            // The order matters: an event that comes too early is dropped before matches sees it.
            // After End CompleteCall is null, and a late event does nothing.
            if (OnCheckLastGuide(need.GuideId) && matches(heard))
                need.CompleteCall?.Invoke();
        };
    }
}
