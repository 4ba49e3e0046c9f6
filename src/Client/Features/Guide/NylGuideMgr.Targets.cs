using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Pointing at a node of a view, and waiting for the player to touch it.</summary>
public sealed partial class NylGuideMgr
{
    /// <summary>The targets that can be touched now, by guide.</summary>
    public Map<int, GuideNodeData> NodeMap { get; } = new(30);

    /// <summary>Those that have been touched. Their guides complete after the click has done its own work.</summary>
    public Dictionary<int, GuideNodeData> ActiveGuideMap { get; } = [];

    /// <summary>No miss is being shown.</summary>
    public bool tween { get; private set; } = true;

    public void OpenGuideView(int guideId, Transform? guideTransform)
    {
        if (!IsViewLoaded() || GetGuideData(guideId) is not { IsOver: false } guide)
            return;
        // Two guides cannot lift the same node, and who looks for it by name finds its placeholder.
        if (Guides.Select(other => other.Target).FirstOrDefault(held => held?.BitTransform is { } place
            && (place == guideTransform || held.NodeTransform == guideTransform)) is { } lifted)
        {
            lifted.PutBack();
            guideTransform = lifted.NodeTransform;
        }
        if (guide.GuideTab.GuideType == ZqGuideType.CanWaive)
            OnCanWaive(guideId, guideTransform);
        else
            OnMustComplete(guideId, guideTransform);
    }

    /// <summary>Only the target can be touched.</summary>
    public void OnMustComplete(int guideId, Transform? guideTransform)
    {
        // A mask round nothing that can be touched would never go.
        if (guideTransform.OrNone() is not RectTransform)
            return;
        OnActiveMask(guideId);
        ViewData?.MaskIcon.Enabled = true;
        OnShowGuideTips(guideId, guideTransform);
        OnGuideBitView(guideId, guideTransform);
    }

    /// <summary>Only a tip: the player may do as he likes.</summary>
    public void OnCanWaive(int guideId, Transform? guideTransform)
    {
        if (guideTransform.OrNone() is not RectTransform target || GetGuideData(guideId) is not { } guide)
            return;
        OnShowGuideTips(guideId, target);
        NodeMap[guideId] = Hold(guide, new GuideNodeData(target) { UpComplete = OnTargetComplete, DownComplete = OnActiveComplete });
    }

    /// <summary>Lifts the target above the mask.</summary>
    public void OnGuideBitView(int guideId, Transform? guideTransform)
    {
        NylEventTrigger.Diepatch(EventTriggerType.BounceTouch);
        if (guideTransform.OrNone() is not RectTransform target || GetGuideData(guideId) is not { } guide || ViewData is not { } view)
            return;
        target.RefreshLayout();
        OnGuideTouch(guideId, target.SiblingIndex, new SceneObject(target.Name, rect: true), target, target);
        guide.Target!.Lift(view.ViewVessel);
        (view.MaskView.Enabled, view.MaskView.Sprite) = (false, target.Object.GetComponent<Image>()?.Sprite);
        PlacePulse(view, target);
    }

    /// <summary>The target takes touches once its tip has been typed. A second later a button offers to go on without it.</summary>
    public void OnGuideTouch(int guideId, int indexPos, SceneObject emptyView, Transform guideTransform, RectTransform rectTransform)
    {
        if (GetGuideData(guideId) is not { } guide || ViewData is not { } view)
            return;
        var node = Hold(guide, new GuideNodeData(rectTransform)
        {
            TargetPath = guideTransform.Parent,
            TargetPos = indexPos,
            BitTransform = emptyView.Rect,
            UpComplete = OnTargetComplete,
            DownComplete = OnActiveComplete,
        });
        view.MaskGroup.IsTouchable = true;
        After(guide, guide.GuideTab.Delay + 0.2, () =>
        {
            if (guide.Target != node)
                return;
            NodeMap[guideId] = node;
            view.MaskGroup.IsTouchable &= view.Guide != guideId;
            After(guide, 1, OfferNext);
        });

        void OfferNext()
        {
            if (view.Guide != guideId)
                return;
            view.BtnNextGuid.Object.IsActive = true;
            view.BtnNextGuid.Clicked.Add(() => OnNextGuid(guideId, node));
        }
    }

    /// <summary>A target with an effect on it: the press alone counts.</summary>
    public void OnAddNodeEffect(int guideId, Transform? guideTransform, Action? action)
    {
        if (guideTransform.OrNone() is not RectTransform target || GetGuideData(guideId) is not { } guide)
            return;
        var node = NodeMap[guideId] = Hold(guide, new GuideNodeData(target) { Additiona = action, DownComplete = OnEffectComplete });
        OnOpenMaskView(guideId);
        ViewData?.MaskIcon.Enabled = false;
        After(guide, 0.001, () => OnShowGuideTips(guideId, guide.Target == node ? target : null));
    }

    public void OnDownTouchIgnore(Vector2 point, Camera camera) => Touch(point, camera, static node => node.DownComplete);

    public void OnUpTouchIgnore(Vector2 point, Camera camera)
    {
        // A panel without a duration outlasts its guide, until the click that it asks for.
        if (ViewTipsData is { Guide: > 0 })
            HideViewTips(0);
        Touch(point, camera, static node => node.UpComplete);
    }

    public void OnActiveComplete(int guid, Vector2 screenPoint, Camera eventCamera)
    {
        if (!NodeMap.ContainsKey(guid) || GetGuideData(guid) is not { } guide)
            return;
        bool isHit = IsHit(guid, screenPoint, eventCamera);
        guide.ConditionData?.IsComplete = isHit;
        guide.StateType = isHit ? GuideStateType.Complete : GuideStateType.Execute;
        if (!isHit)
            OnTagEmpty();
    }

    public void OnTargetComplete(int guid, Vector2 screenPoint, Camera eventCamera)
    {
        if (!NodeMap.TryGetValue(guid, out var node))
            return;
        if (!IsHit(guid, screenPoint, eventCamera))
            OnTagEmpty();
        else if (GetGuideData(guid)?.StateType == GuideStateType.Complete)
            OnNextGuid(guid, node);
    }

    public void OnEffectComplete(int guid, Vector2 screenPoint, Camera eventCamera)
    {
        if (!IsHit(guid, screenPoint, eventCamera))
            return;
        var node = NodeMap[guid];
        NodeMap.Remove(guid);
        node.Additiona?.Invoke();
    }

    [ForOthers]
    public void OnShowTarget(int guid, Vector2 screenPoint, Camera eventCamera)
    {
        if (IsHit(guid, screenPoint, eventCamera))
            OnComplete(guid);
    }

    public bool IsRectContains(RectTransform? rectTransform, Vector2 screenPoint, Camera eventCamera) =>
        rectTransform.Exists() && rectTransform.TryFromPixels(screenPoint, eventCamera, out var local) && rectTransform.Rect.Contains(local);

    /// <summary>Shows where the target is, after a touch beside it.</summary>
    public void OnTagEmpty()
    {
        if (!tween || NodeMap.Count == 0 || ViewData?.MaskView is not { } pulse)
            return;
        (tween, pulse.Enabled) = (false, true);
        pulse.Transform.KillTweens();
        pulse.Transform.LocalScale = new Vector3(5, 5, 1);
        pulse.Transform.ScaleTo(Vector3.One, 0.35f).Ease(Ease.Linear).OnDone(() => (tween, pulse.Enabled) = (true, false));
    }

    /// <summary>Counts the target as touched.</summary>
    public void OnNextGuid(int guid, GuideNodeData body)
    {
        if (GetGuideData(guid) is not { IsOver: false } guide)
            return;
        NodeMap.Remove(guid);
        ActiveGuideMap[guid] = body;
        guide.ConditionData?.IsComplete = true;
        guide.StateType = GuideStateType.Complete;
    }

    public void OnActiveGuide()
    {
        // One by one: a completion may show a view, which steps the guides again.
        while (ActiveGuideMap.Count > 0)
        {
            int guideId = ActiveGuideMap.Keys.First();
            ActiveGuideMap.Remove(guideId);
            OnLastComplete(guideId);
        }
    }

    /// <summary>For scripts, as a click callback that works once.</summary>
    [ForOthers]
    public void OnCloseNodeEffect(SceneObject go)
    {
        if (!go.Exists())
            return;
        NylEventTrigger.Diepatch(EventTriggerType.BreakAutomatic, go.Transform);
        NylEventListener.Get(go).onClick -= OnCloseNodeEffect;
    }

    static GuideNodeData Hold(GuideData guide, GuideNodeData node)
    {
        guide.Target?.PutBack();
        node.View = guide.ActionData is NylOpenGuideViewTips ? 0 : Views.ViewOf(node.NodeTransform);
        return guide.Target = node;
    }

    /// <summary>A view that was released meanwhile is made anew, with other nodes.</summary>
    static bool IsBack(GuideNodeData lost) =>
        NylSingle.GetSingle<NylSceneMgr>()!.IsLoadOver && (lost.View < 1 || Views.GetViewActive(lost.View)) && (lost.IsShown || !lost.NodeTransform.Exists());

    static void PlacePulse(GuideViewData view, RectTransform target)
    {
        var pulse = view.MaskView.Object.Rect!;
        (pulse.Size, pulse.Position) = (target.Size, target.ToWorld(new Vector3(target.Rect.Center, 0)));
    }

    /// <summary>The hand comes from the lower right. Where the bubble stands there or the window ends, it comes from below or from the side.</summary>
    static void TurnHand(Transform hand, ZqGuidePosType side)
    {
        const float reach = 150, turn = 45;
        var window = Views.CanvasTrans!.Object.Rect!;
        var at = window.ToLocal(hand.Position);
        bool isRightTaken = side == ZqGuidePosType.Right || at.X + reach > window.Rect.Max.X;
        hand.LocalAngles = new Vector3(0, 0, isRightTaken ? -turn : at.Y - reach < window.Rect.Min.Y ? turn : 0);
    }

    bool IsHit(int guideId, Vector2 point, Camera camera) =>
        NodeMap.TryGetValue(guideId, out var node) && !node.IsCovered && IsRectContains(node.NodeTransform, point, camera);

    /// <summary>The touch that completes a guide does not count for the next one.</summary>
    void Touch(Vector2 point, Camera camera, Func<GuideNodeData, Action<int, Vector2, Camera>?> handlerOf)
    {
        if (NodeMap.Count == 0)
            return;
        foreach (var (guideId, node) in NodeMap.ToArray())
            handlerOf(node)?.Invoke(guideId, point, camera);
    }

    /// <summary>The screen changes under a guide: its target moves, is covered by a dialog, or goes.</summary>
    void Watch(GuideData guide, GuideNodeData node)
    {
        if (!node.IsShown || (node.View > 0 && !Views.GetViewActive(node.View)))
        {
            BreakOff(guide);
            return;
        }
        node.FollowPlaceholder();
        node.IsCovered = node.BitTransform == null && Views.IsUnderDialog(node.View);
        if (guide.Gestures.OrNone() is { } hand)
        {
            // A press may last long: who holds to fire has understood.
            hand.Object.IsActive = !node.IsCovered && guide.StateType != GuideStateType.Complete;
            TurnHand(hand, guide.GuideTab.PosType);
        }
        if (ViewData!.Guide == guide.GuideId)
            PlacePulse(ViewData, node.NodeTransform);
        if (TipsData is not { } tips || tips.Guide != guide.GuideId)
            return;
        tips.SetVisible(!node.IsCovered);
        PlaceTips(guide.GuideTab, tips);
    }

    void BreakOff(GuideData guide)
    {
        guide.LostTarget = guide.Target;
        if (guide.ActionData is NylOpenGuideViewTips tips)
            guide.LostTarget!.View = tips.ViewId;
        HideViewTips(guide.GuideId);
        Release(guide);
        OnSettingResources(guide, true);
        guide.Run++;
        guide.StateType = GuideStateType.Start;
    }

    /// <summary>Leaves the screen as the guide has found it.</summary>
    void Release(GuideData guide)
    {
        NodeMap.Remove(guide.GuideId);
        ActiveGuideMap.Remove(guide.GuideId);
        OnSettingView(guide.GuideId);
        if (guide.Target is not { } node)
            return;
        guide.Target = null;
        OnSettingResources(guide, false);
        node.Released?.Invoke();
        node.PutBack();
    }
}
