/*
 * Turns the rows of Config_Guide into the live guides that the rest of the class works on.
 * SetGuideData ends the listening of the guides before, then hands row after row to
 * ParsingConditions, which checks it with FaultOf and stores a GuideData made of an action and a
 * condition. Building has effects at once: actions go to Lock and many conditions subscribe to
 * their events, so the old guides must be released first. The code for targets and views shares
 * these GuideData objects and moves their state on, finding them through GetGuideData and Guides.
 */
using System.Globalization;
using Oxnyl.Engine;
using static Oxnyl.Client.NylGuideFunction;

namespace Oxnyl.Client;

/// <summary>From the rows of the table to records.</summary>
public sealed partial class NylGuideMgr
{
    /// <summary>
    /// Start has the value 0, so a new GuideData begins there without being set. BreakOff returns a
    /// guide to it, so the states do not run in one direction.
    /// </summary>
    public enum GuideStateType : byte
    {
        Start, Execute, Complete,
    }

    /// <summary>
    /// Filled from the front, so rejected rows leave nulls at the end: with five rows and two
    /// rejected, slots 0 to 2 are filled and 3 and 4 are null. The slot says nothing about the
    /// guide id.
    /// </summary>
    public GuideData?[] GuideDataMap { get; private set; } = [];

    /// <summary>A role has been selected. From here on the locks hold and the conditions listen.</summary>
    public void SetGuideData()
    {
        // A login that has failed half way is tried again without the way back to the choice of roles.
        ForgetRole();
        // Must come before the array is replaced, because StopListening finds the old conditions
        // through GuideDataMap.
        StopListening();
        GuideDataMap = new GuideData?[Config_Guide.Datas.Count];
        int index = 0;
        foreach (var (id, _) in Config_Guide.Datas)
            ParsingConditions(id, ref index);
    }

    /// <summary>
    /// The index moves on only when a row is accepted, so a skipped row leaves no hole and costs no
    /// other guide its place.
    /// </summary>
    public void ParsingConditions(int guideId, ref int index)
    {
        // Ids start at 1. The views use 0 for "no guide", as OnSettingView does when it clears
        // ViewData.Guide.
        if (guideId < 1 || Config_Guide.GetData(guideId) is not { } row)
            return;
        // Before anything is built: a guide that cannot run must not lock.
        if (FaultOf(row) is { } fault)
        {
            Log.Error($"Guide {guideId} is skipped: {fault}");
            return;
        }
        // The initializer runs in order, first the action with its lock, then the condition with
        // its listening. The slot is written after both, so GetGuideData does not find this guide
        // while they are being made.
        GuideDataMap[index++] = new GuideData(guideId, row)
        {
            ActionData = CreateActionData(guideId, row.GuideAction),
            ConditionData = CreateConditionData(guideId, row.GuideCondition),
        };
    }

    /// <summary>
    /// Expects a row that has passed FaultOf, since words[1] and words[2] are read without a check
    /// of the length. An unknown kind gives null, and its guide is kept all the same.
    /// </summary>
    public NylGuideActionData? CreateActionData(int guideId, Config_Guide.ClassGuideAction guideAction)
    {
        if (guideId < 1)
            return null;
        string[] words = guideAction.ActionParam;
        // Read for all kinds, though UnlockSkill takes its first word as text and ignores this
        // number.
        int value = Number(words, 0);
        // The kind picks the callbacks as well as the class. SelectView and OpenViewNode both make
        // a NylSelectView, so the class alone does not tell what a guide will do.
        NylGuideActionData? action = guideAction.GuideActionType switch
        {
            ZqGuideActionType.AutoSelectNpc => new NylAutoSelectNpc { NpcId = value, GuideExecuteAction = OnAutoSelectNpc },
            ZqGuideActionType.SelectView => new NylSelectView { ViewId = value, ViewPath = words[1], GuideExecuteAction = OnSelectView },
            ZqGuideActionType.AutoSelectFurniture => new NylAutoSelectFurniture { FurnitureId = value, GuideExecuteAction = OnAutoSelectFurniture },
            ZqGuideActionType.OpenAction => new NylOpenAction { FunctionId = value, GuideExecuteAction = OnOpenAction },
            ZqGuideActionType.AddPrefab =>
                new NylViewAddPrefab { ViewId = value, EffectId = Number(words, 1), ViewRoot = words[2], GuideExecuteAction = OnAddPrefabAction },
            ZqGuideActionType.UnlockSkill =>
                new NylUnlockSkill { SkillView = words[0], GuideExecuteAction = OnUnlockSkill, GuideCompleteAction = OnUnlockSkillComplete },
            ZqGuideActionType.OpenView => new NylOpenView { ViewId = value, GuideExecuteAction = OnUnlockView, GuideCompleteAction = OnUnlockViewComplete },
            ZqGuideActionType.OpenViewNode =>
                new NylSelectView { ViewId = value, ViewPath = words[1], GuideExecuteAction = OnUnlockViewNode, GuideCompleteAction = OnUnlockViewNodeComplete },
            ZqGuideActionType.OpenViewTips =>
                new NylOpenGuideViewTips { TipsId = value, Duration = Seconds(words[1]), ViewId = Number(words, 2), GuideExecuteAction = OnOpenGuideViewTips },
            ZqGuideActionType.AutoSelectObject or ZqGuideActionType.AutoSelectInteraction =>
                new NylAutoSelectFurniture { FurnitureId = value, GuideExecuteAction = OnAutoSelectObjects },
            ZqGuideActionType.AutoNextScene => new NylAutoNextScene { NextScene = value, ViewPath = words[1], GuideExecuteAction = OnAutoNextScene },
            ZqGuideActionType.AutoGotoCopy => new NylAutoNextScene { NextScene = value, ViewPath = words[1], GuideExecuteAction = OnAutoGotoCopy },
            ZqGuideActionType.UnlockSkillDamage => new NylUnlockSkillDamage
            {
                SkillId = value,
                GuideExecuteAction = NylGuideFunction.UnlockSkillDamage,
                GuideCompleteAction = _ => UnlockSkillDamage.Remove(value),
            },
            ZqGuideActionType.CallMethod => new NylCallMethod { ViewId = value, MethodName = words[1], GuideExecuteAction = OnCallMethod },
            ZqGuideActionType.SubmitGuideGroup =>
                new NylSubmitGuideGroup { Group = value, GuideExecuteAction = OnSubmitGroup, GuideCompleteAction = OnSubmitGroup },
            _ => null,
        };
        action?.GuideId = guideId;
        // Runs while the table is read, not when the guide executes. The id is set before it, so
        // Lock receives an action that knows its guide; for an unknown kind it receives null.
        Lock(guideAction.GuideActionType, action);
        return action;
    }

    public NylGuideConditionData? CreateConditionData(int guideId, Config_Guide.ClassGuideCondition guideCondition)
    {
        string[] words = guideCondition.ConditionParam;
        int value = Number(words, 0);
        // A condition can be asked through CheckCondition, can listen for an event, or both, as
        // MaxLevel does. TriggerComplete counts from 1 in the table and from 0 here: a second word
        // of "3" gives Index 2.
        NylGuideConditionData? condition = guideCondition.GuideConditionType switch
        {
            ZqGuideConditionType.None => new NylGuideConditionData { CheckCondition = OnNoneGuideComplete },
            ZqGuideConditionType.MaxLevel => Listening(new NylNeedAttribute { NeedAttribute = value, CheckCondition = OnMeetLevel }, OnCheckAttribute),
            ZqGuideConditionType.TaskComplete => new NylNeedTask { CompleteTaskId = value },
            ZqGuideConditionType.GuideComplete => Listening(new NylNeedGuide { NeedGuideId = value }, OnCheckGuideComplete),
            ZqGuideConditionType.ViewOpen => Listening(new NylNeedOpenView { NeedOpenView = value }, need => OnCheckOpenView(need, this)),
            ZqGuideConditionType.ViewClose => Listening(new NylNeedOpenView { NeedOpenView = value }, need => OnCheckCloseView(need, this)),
            ZqGuideConditionType.TriggerComplete =>
                Listening(new NylNeedTriggerComplete { TriggerId = value, Index = Number(words, 1) - 1 }, OnCheckTriggerComplete),
            ZqGuideConditionType.PutComplete => Listening(new NylNeedPutComplete { FurnitureId = value }, OnCheckPutComplete),
            ZqGuideConditionType.IntoScene => Listening(new NylIntoSceneComplete { SceneId = value }, OnCheckIntoScene),
            ZqGuideConditionType.WaitTrigger => Listening(new NylWaitNodeComplete { WaitingGuide = value }, OnCheckWaitLaunch),
            ZqGuideConditionType.ViewNodeOn => new NylNeedViewNodeOn { ViewId = value, NodePath = words[1], CheckCondition = OnMeetViewNodeOn },
            ZqGuideConditionType.GetTask => Listening(new NylNeedPickTask { TaskId = value }, OnCheckGetTask),
            ZqGuideConditionType.KillMonster => Listening(new NylNeedKillMonster { MonsterId = value, NeedCount = Number(words, 1) }, OnCheckKillMonster),
            ZqGuideConditionType.HpPercentage =>
                Listening(new NylNeedAttribute { NeedAttribute = value, AttributeType = GuideAttributeType.Hp }, OnCheckAttribute),
            ZqGuideConditionType.GoldConsumption => Listening(new NylNeedGoldConsumption { Consumption = value }, OnCheckGoldConsumption),
            ZqGuideConditionType.DrawEnvelope => Listening(new NylWaitNodeComplete(), OnCheckDrawEnvelope),
            ZqGuideConditionType.ReleaseSkill => Listening(new NylNeedPickTask { TaskId = value }, OnCheckReleaseSkill),
            ZqGuideConditionType.OnlyView => Listening(new NylNeedOpenView { NeedOpenView = value }, need => OnCheckOnlyView(need, this)),
            ZqGuideConditionType.GuideBegin => Listening(new NylNeedGuide { NeedGuideId = value }, OnCheckGuideBegin),
            ZqGuideConditionType.ConsumptionPosition => Listening(new NylNeedGoldConsumption { Consumption = value }, OnCheckConsumptionPosition),
            _ => null,
        };
        // The listeners have subscribed by now, so one that copied GuideId while subscribing would
        // not get this value. It has to be read when the event comes.
        condition?.GuideId = guideId;
        return condition;

        // Hands the condition back so that subscribing fits into an arm of the switch, and only
        // the chosen arm subscribes. T keeps the exact class for the listener.
        static T Listening<T>(T need, Action<T> listen)
        {
            listen(need);
            return need;
        }
    }

    /// <summary>
    /// Searches by id because slots shift: if guide 2 of 1, 2 and 3 is rejected, guide 3 stands in
    /// slot 1. Id 0 finds nothing, which HideViewTips relies on.
    /// </summary>
    public GuideData? GetGuideData(int guideId)
    {
        foreach (var guide in GuideDataMap)
        {
            if (guide?.GuideId == guideId)
                return guide;
        }
        return null;
    }

    /// <summary>The guides of each start group.</summary>
    public Dictionary<int, List<int>> GetStartGuide() => Guides
        .Where(guide => guide.GuideTab.StartGuide > 0)
        .GroupBy(guide => guide.GuideTab.StartGuide, guide => guide.GuideId)
        .ToDictionary(group => group.Key, group => group.ToList());

    /// <summary>
    /// Leaves out the empty slots. A loop under way keeps to the array it began with, even if
    /// SetGuideData puts a new one in place.
    /// </summary>
    IEnumerable<GuideData> Guides => GuideDataMap.OfType<GuideData>();

    /// <summary>
    /// Gives the reason for the log, or null when the row can be built. It changes nothing, so it
    /// can run before any lock is set.
    /// </summary>
    static string? FaultOf(Config_Guide row)
    {
        if (row.GuideAction is not { } action || row.GuideCondition is not { } condition)
            return "it needs an action and a condition";
        if ((action.ActionParam?.Length ?? 0) < ParametersOf(action.GuideActionType))
            return $"{action.GuideActionType} needs {ParametersOf(action.GuideActionType)} parameters";
        // A missing array counts as zero words. That is enough for None and DrawEnvelope, and
        // Number accepts the null later.
        if ((condition.ConditionParam?.Length ?? 0) < ParametersOf(condition.GuideConditionType))
            return $"{condition.GuideConditionType} needs {ParametersOf(condition.GuideConditionType)} parameters";
        int value = Number(action.ActionParam, 0);
        // These two kinds have their id looked up in its table. A first word that is no number is
        // looked up as 0.
        return action.GuideActionType switch
        {
            ZqGuideActionType.OpenAction when !Config_Function.HasData(value) => $"there is no function {value}",
            ZqGuideActionType.AutoGotoCopy when !Config_CopyType.HasData(value) => $"there is no room {value}",
            _ => null,
        };
    }

    /// <summary>
    /// Must cover the highest word that CreateActionData reads: AddPrefab reads words[2], so it
    /// needs 3. An unknown kind falls under the default, so without any word its row is skipped.
    /// </summary>
    static int ParametersOf(ZqGuideActionType kind) => kind switch
    {
        ZqGuideActionType.AddPrefab or ZqGuideActionType.OpenViewTips => 3,
        ZqGuideActionType.SelectView or ZqGuideActionType.OpenViewNode or ZqGuideActionType.AutoNextScene or ZqGuideActionType.AutoGotoCopy
            or ZqGuideActionType.CallMethod => 2,
        _ => 1,
    };

    /// <summary>
    /// ViewNodeOn reads words[1] directly and would throw without it. For TriggerComplete and
    /// KillMonster a missing second word would quietly become 0, so the count catches it here.
    /// </summary>
    static int ParametersOf(ZqGuideConditionType kind) => kind switch
    {
        ZqGuideConditionType.None or ZqGuideConditionType.DrawEnvelope => 0,
        ZqGuideConditionType.TriggerComplete or ZqGuideConditionType.ViewNodeOn or ZqGuideConditionType.KillMonster => 2,
        _ => 1,
    };

    /// <summary>
    /// "12" gives 12; a missing word, "abc", "1.5" or a number too large for int gives 0. The
    /// caller cannot tell these from a written 0.
    /// </summary>
    static int Number(string[]? words, int at) => int.TryParse(words?.ElementAtOrDefault(at), CultureInfo.InvariantCulture, out int number) ? number : 0;

    /// <summary>
    /// The invariant culture reads "1.5" alike on every device, also where a comma marks the
    /// decimals. There "1,5" is read as 15, because the comma separates groups.
    /// </summary>
    static float Seconds(string word) => float.TryParse(word, CultureInfo.InvariantCulture, out float seconds) ? seconds : 0;

    void StopListening()
    {
        // Conditions of unknown kinds are null and are passed over. Before the first role the
        // array is empty and nothing happens.
        foreach (var guide in Guides)
            guide.ConditionData?.CompleteCall?.Invoke();
    }

    /// <summary>A guide is one step: one row of the table.</summary>
    public sealed class GuideData(int guideId, Config_Guide guideTab)
    {
        public readonly int GuideId = guideId;
        public readonly Config_Guide GuideTab = guideTab;
        /// <summary>
        /// A press that hits the target sets Complete and one that misses sets Execute, so Complete
        /// can be taken back until the release. Ask IsOver to learn whether the guide has ended.
        /// </summary>
        public GuideStateType StateType;

        /// <summary>None for a kind that this client does not know.</summary>
        public NylGuideActionData? ActionData;

        /// <summary>None for a kind that this client does not know.</summary>
        public NylGuideConditionData? ConditionData;

        /// <summary>The pointing hand, while it is shown.</summary>
        public Transform? Gestures;

        /// <summary>What it points at, from the opening until all is back in its place.</summary>
        internal GuideNodeData? Target;

        /// <summary>What it pointed at when it was broken off. It waits until that can be seen again.</summary>
        internal GuideNodeData? LostTarget;

        /// <summary>Changes when it is broken off or its role is gone: timers and deliveries from before are void.</summary>
        internal int Run;

        internal bool IsAutoReported;

        /// <summary>A press on the target makes the state Complete, but only the release ends the guide.</summary>
        public bool IsOver => StateType == GuideStateType.Complete && Target == null;
    }
}
