/*
 * Turns the data of a guide's action into calls on the guide, view and scene managers. A handler
 * checks that it was given its own kind of data and does nothing for null or another kind. It then
 * either calls OnComplete itself, or goes through OnExecuteGuide and leaves the end to the player,
 * a timer or a callback. State is kept in the guide manager, such as the locks and IsEnterAni, so
 * the order in which a handler completes and unlocks decides what listeners and the next guide
 * find.
 */
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>What the kinds of guides do. An action completes its guide, or marks it as under way, or leaves it to be tried again.</summary>
public static partial class NylGuideFunction
{
    const int UnlockView = 93031;

    static NylGuideMgr Guide => NylSingle.GetSingle<NylGuideMgr>()!;

    static NylUiMgr Views => NylUiMgr.Instance;

    static NylSceneMgr Scenes => NylSingle.GetSingle<NylSceneMgr>()!;

    /// <summary>Scripts do what the player is to see, and complete the guide.</summary>
    public static void OnAutoSelectNpc(NylGuideActionData? data) { }

    /// <inheritdoc cref="OnAutoSelectNpc"/>
    public static void OnUnlockSkill(NylGuideActionData? data) { }

    public static void OnUnlockSkillComplete(NylGuideActionData? data) { }

    public static void OnSelectView(NylGuideActionData? data)
    {
        if (data is not NylSelectView action)
            return;
        Guide.OnExecuteGuide(action.GuideId);
        OpenGuideMask(action.GuideId, action.ViewId, action.ViewPath);
    }

    /// <summary>
    /// A null or empty path aims the mask at the root of the view. If the view or the node isn't
    /// there, no mask opens.
    /// </summary>
    public static void OpenGuideMask(int guideId, int viewId, string? targetPath)
    {
        if (NodeOf(viewId, targetPath) is { } target)
            Guide.OpenGuideView(guideId, target);
    }

    public static void OnAutoSelectFurniture(NylGuideActionData? data)
    {
        if (data is NylAutoSelectFurniture)
            Guide.OnComplete(data.GuideId);
    }

    /// <summary>
    /// Without a current scene nothing is completed. The data must still be a
    /// NylAutoSelectFurniture, as the called method checks the kind.
    /// </summary>
    public static void OnAutoSelectObjects(NylGuideActionData? data)
    {
        if (Scenes.currentScene != null)
            OnAutoSelectFurniture(data);
    }

    /// <summary>A new function flies to its place in the lobby, as soon as the player can see that.</summary>
    public static void OnOpenAction(NylGuideActionData? data)
    {
        const int hall = ViewIds.Lobby;
        // The tests run from left to right, so row and node are looked up only when no other
        // opening plays and the lobby is active and clear of dialogs.
        if (data is NylOpenAction action && !Guide.IsEnterAni && Scenes.IsLoadOver && Views.GetViewActive(hall) && !Views.IsUnderDialog(hall)
            && Config_Function.GetData(action.FunctionId) is { } row && NodeOf(hall, row.EnterPath) is { } node)
            ShowOpening(action, row, node);
    }

    public static void OnAddPrefabAction(NylGuideActionData? data)
    {
        if (data is NylViewAddPrefab action && NodeOf(action.ViewId, action.ViewRoot) is { } node)
            AddPrefab(action, node);
    }

    public static void OnUnlockView(NylGuideActionData? data)
    {
        if (data is not NylOpenView)
            return;
        // Unlocked before completion, because OnComplete tells listeners and starts the next
        // guide, and until then IsUnlockView reports the view as closed.
        Guide.Unlock(data);
        Guide.OnComplete(data.GuideId);
    }

    /// <summary>
    /// Opens the lock without completing the guide. Data of another kind becomes null in the cast,
    /// and Unlock has no case for null.
    /// </summary>
    public static void OnUnlockViewComplete(NylGuideActionData? data) => Guide.Unlock(data as NylOpenView);

    public static void OnUnlockViewNode(NylGuideActionData? data)
    {
        if (data is not NylSelectView)
            return;
        Guide.OnComplete(data.GuideId);
        // OnComplete opens no locks, so the node would stay hidden without this call. Unlock acts
        // only while the map holds this very data under the guide's id.
        Guide.Unlock(data);
    }

    public static void OnUnlockViewNodeComplete(NylGuideActionData? data) => Guide.Unlock(data as NylSelectView);

    /// <summary>The figure speaks on its panel, for some seconds or until a click.</summary>
    public static void OnOpenGuideViewTips(NylGuideActionData? data)
    {
        if (data is not NylOpenGuideViewTips action || Guide.GetGuideData(action.GuideId) is not { } guide)
            return;
        Guide.OnOpenMaskView(action.GuideId);
        // Who hears of its beginning may end it at once.
        if (guide.IsOver)
            return;
        Guide.OnPlayGuideAudio(action.GuideId);
        if (Guide.ViewTipsData is { } panel && Config_Dict.GetData(action.TipsId) is { } text)
        {
            panel.NextTips.Content = "";
            Guide.OpenGuideView(action.GuideId, panel.Gestures);
            // The callback runs when the text is fully typed, so the hint to click and the
            // gestures wait until then.
            panel.Say(guide, text.Chs, () =>
            {
                panel.NextTips.Content = "Click anywhere to continue";
                Guide.OnGenerateGestures(guide, guide.GuideTab, panel.Gestures);
            });
        }
        else
            Guide.ViewData?.ViewGroup.Alpha = 0;
        // A Duration of 3 ends the guide after three seconds through OnComplete, which also hides
        // the panel. With 0 the guide is recorded as complete here and its next guide starts, but
        // HideViewTips is skipped and the voice goes on while the text is still being typed.
        if (action.Duration > 0)
            NylGuideMgr.After(guide, action.Duration, () => Guide.OnComplete(action.GuideId));
        else
            Guide.OnCompleteGuide(action.GuideId, false);
    }

    public static void OnAutoNextScene(NylGuideActionData? data)
    {
        if (data is not NylAutoNextScene action)
            return;
        Guide.OnExecuteGuide(action.GuideId);
        OnPlayPlot(NylGameCore.Instance?.Transform.Find("EnterSceneView")?.Object, action.GuideId, action.NextScene);
    }

    /// <summary>The guides go on behind the clip.</summary>
    public static void OnPlayPlot(SceneObject? view, int guide, int sceneId)
    {
        if (!view.Exists())
            return;
        view.IsActive = true;
        Guide.OnComplete(guide);
        // Play stops the timer of an earlier call before it starts its own, so the view is hidden
        // by the length of the latest clip.
        view.Transform.Find("VideoPlayer")!.Object.GetComponent<NylClipPlayer>()!.Play(() => view.IsActive = false);
    }

    public static void OnAutoGotoCopy(NylGuideActionData? data)
    {
        if (data is not NylAutoNextScene action)
            return;
        Guide.OnComplete(action.GuideId);
        // NextScene is the id of a copy type here, not of a scene. Its row names the scene to load
        // and must exist.
        Scenes.LoadSceneWithEnterCopy(Config_CopyType.GetData(action.NextScene)!.SceneID, action.NextScene);
    }

    /// <summary>The skill begins to hurt after half of its cooldown.</summary>
    public static void UnlockSkillDamage(NylGuideActionData? data)
    {
        if (data is NylUnlockSkillDamage action && Scenes.currentScene?.Master.OrNone() is { } master)
            UnlockAfterCooling(action, master.GetCustomComponent<NylSkillMgr>()?.GetSkill(action.SkillId));
    }

    public static void OnCallMethod(NylGuideActionData? data)
    {
        if (data is not NylCallMethod action)
            return;
        // Listeners and the next guide run before the method of the view is called.
        Guide.OnComplete(action.GuideId);
        Views.CallLuaFunc(action.ViewId, action.MethodName);
    }

    public static void OnSubmitGroup(NylGuideActionData? data)
    {
        if (data is not NylSubmitGuideGroup action)
            return;
        Guide.OnComplete(action.GuideId);
        // Reports each guide of the group, whether it has run or not, but changes no state of the
        // others here.
        Guide.OnFinishReport(action.Group);
    }

    static Transform? NodeOf(int viewId, string? path) => string.IsNullOrEmpty(path) ? Views.GetViewTransform(viewId) : Views.GetViewTransform(viewId)?.Find(path);

    // What makes callbacks stands apart from what is tried in every frame: that must leave no garbage.
    static void ShowOpening(NylOpenAction action, Config_Function row, Transform node)
    {
        var guide = Guide.GetGuideData(action.GuideId)!;
        // Remembered so that the callback can tell whether the guide is still in the run that
        // opened this view.
        int run = guide.Run;
        Guide.OnExecuteGuide(action.GuideId);
        // A hidden node has no place in its row yet.
        bool wasActive = node.Object.IsActive;
        node.Object.IsActive = true;
        node.Parent?.Object.Rect?.RefreshLayout();
        // UiLocation is an offset in the node's own space. Without one the flight ends at the
        // node's origin.
        var point = node.ToWorld(row.UiLocation is { } at ? new Vector3(at.X, at.Y, at.Z) : Vector3.Zero);
        // A locked node has to stay hidden until the callback unlocks it.
        node.Object.IsActive = wasActive;
        var image = node.Object.GetComponent<Image>() ?? node.Find("Icon")?.Object.GetComponent<Image>();
        Guide.IsEnterAni = true;
        Views.Show(UnlockView, row.FunctionDes, point, image?.Sprite, () =>
        {
            if (guide.Run != run)
                return;
            Guide.OnComplete(action.GuideId);
            Guide.OnCompletePartRecord(action.FunctionId);
            // The lock of a function is stored under its FunctionId and not under the guide's id,
            // so the action is handed over whole.
            Guide.Unlock(action);
            // Cleared last: OnComplete above may start another guide that opens a function, and
            // OnOpenAction holds that one back while the flag is set.
            Guide.IsEnterAni = false;
        });
    }

    static void AddPrefab(NylViewAddPrefab action, Transform node)
    {
        var guide = Guide.GetGuideData(action.GuideId)!;
        Guide.OnAddNodeEffect(action.GuideId, node, () => Guide.OnComplete(action.GuideId));
        if (guide.Target is { } target)
        {
            // The effect lives as long as the target. Released returns it to the pool under the
            // EffectId that it was made with.
            NylGuideMgr.PutEffect(guide, action.EffectId, node,
                effect => target.Released = () => NylSingle.GetSingle<NylPoolMgr>()!.Push<NylEffectPool>(action.EffectId, effect));
        }
    }

    /// <summary>
    /// Cooling is in milliseconds: 8000 gives 8000 * 0.001 * 0.5, so the damage is unlocked after 4
    /// seconds. The guide itself completes at once and doesn't hold up the next one.
    /// </summary>
    static void UnlockAfterCooling(NylUnlockSkillDamage action, NylSkillEmpty? skill)
    {
        Guide.OnComplete(action.GuideId);
        // Also when the scene was left meanwhile: the guide is over, and would never try again.
        if (skill != null)
            NylGuideMgr.After(Guide.GetGuideData(action.GuideId)!, skill.Cooling * 0.001 * 0.5, () => Guide.Unlock(action));
    }
}
