using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The guide's own views, which the view manager does not know, with its hand and its voice.</summary>
public sealed partial class NylGuideMgr
{
    public const string GuideViewPath = "UI/Common/GuideView/GuideView";
    public const string GuideTipsPath = "UI/Common/GuideView/GuideTips";
    public const string GuideViewTipsPath = "UI/Common/GuideView/GuideViewTips";
    public const string GuideTouchView = "UI/Common/GuideView/GuideTouchView";

    public GuideViewData? ViewData { get; private set; }

    public GuideTipsData? TipsData { get; private set; }

    public GuideViewTipsData? ViewTipsData { get; private set; }

    /// <summary>The guides that have shown the bubble and are not over.</summary>
    public Dictionary<int, Group> TipsMap { get; } = new(30);

    public NylSoundPool? AudioMgr { get; private set; }

    public int CurGuideAudio { get; private set; }

    static NylPoolMgr Pools => NylSingle.GetSingle<NylPoolMgr>()!;

    public void OnCreateView() => Create(GuideViewPath, ZqUILayer.Guide, view =>
    {
        view.SetAsFirst();
        ViewData = new GuideViewData(view);
        ViewData.SetShown(false);
    });

    public void OnCreateTips() => Create(GuideTipsPath, ZqUILayer.Guide, view => TipsData = new GuideTipsData(view));

    public void OnCreateViewTips() => Create(GuideViewTipsPath, ZqUILayer.Guide, view => ViewTipsData = new GuideViewTipsData(view));

    public void OnCreateTouchView() => Create(GuideTouchView, ZqUILayer.GuideTouch,
        view => view.Find("ViewVessel")!.Object.GetComponent<NylTouchIgnore>()!.OnInit(OnDownTouchIgnore, OnUpTouchIgnore));

    /// <summary>A scene is left. The guides that were pointing at something are broken off, and come again when that does.</summary>
    public void OnCloseView()
    {
        foreach (var guide in Guides.Where(guide => guide.Target != null))
        {
            // The touch that has led away was the one that the guide asked for.
            if (ActiveGuideMap.TryGetValue(guide.GuideId, out var touched))
                touched.PutBack();
            else
                BreakOff(guide);
        }
        if (ViewData == null)
            return;
        ViewData.SetShown(false);
        ViewData.IsTips = false;
        TipsData?.Hide();
        ViewTipsData?.Hide();
        foreach (var child in ViewData.ViewVessel.Children)
            child.Object.Destroy();
    }

    public void OnActiveMask(int guideId)
    {
        ViewData?.Guide = guideId;
        ViewData?.SetShown(true);
    }

    public void OnOpenMaskView(int guideId)
    {
        OnExecuteGuide(guideId);
        if (GetGuideData(guideId) is not { GuideTab.GuideType: ZqGuideType.MustComplete, IsOver: false })
            return;
        OnActiveMask(guideId);
        ViewData?.MaskView.Enabled = false;
        NylEventTrigger.Diepatch(EventTriggerType.BounceTouch);
    }

    /// <summary>Takes the guide's bubble and mask away. Those of a later guide stay.</summary>
    public void OnSettingView(int guideId)
    {
        if (TipsMap.Remove(guideId) && TipsData!.Guide == guideId)
        {
            TipsData.Hide();
            ViewData?.IsTips = false;
        }
        if (ViewData?.Guide != guideId)
            return;
        ViewData.Guide = 0;
        ViewData.SetShown(false);
    }

    public void OnShowGuideTips(int guideId, Transform? guideTransform)
    {
        if (guideTransform.OrNone() is not RectTransform target || GetGuideData(guideId) is not { } guide || TipsData is not { } tips
            || Config_Dict.GetData(guide.GuideTab.GuideDes) is not { } text)
            return;
        TipsMap[guideId] = tips.ViewGroup;
        ViewData?.IsTips = true;
        tips.Say(guide, text.Chs, () => OnGenerateGestures(guide, guide.GuideTab, target));
        (tips.Target, tips.PlacedFor) = (target, default);
        PlaceTips(guide.GuideTab, tips);
        OnPlayAudio(guide.GuideTab.GuideAudio);
    }

    /// <summary>Turns the bubble to the target.</summary>
    /// <returns>Where its root belongs in the layer.</returns>
    public Vector3 OnCalculatePos(Config_Guide guideConfig, RectTransform rectTransform, Transform guideTransform, Transform? desTransform)
    {
        var tips = TipsData!;
        var at = tips.TipsView.Parent!.ToLocal(guideTransform.Position);
        var (w, h, px, py) = (rectTransform.Size.X, rectTransform.Size.Y, rectTransform.Pivot.X, rectTransform.Pivot.Y);
        return guideConfig.PosType switch
        {
            ZqGuidePosType.Top => Turn(180, new(0, 20), new(-10, -36), at.X + w * (0.5f - px), at.Y + h * (1.1f - py) + 90),
            ZqGuidePosType.Down => Turn(0, new(0, -75), new(-10, 90), at.X + w * (0.5f - px), at.Y - h * (py + 0.1f) - 150),
            ZqGuidePosType.Left => Turn(90, new(220, -32), new(-220, 30), at.X - w * (px + 0.1f), at.Y + h * (0.5f - py)),
            ZqGuidePosType.Right => Turn(270, new(-229, -32), new(234, 30), at.X + w * (1.1f - px), at.Y + h * (0.5f - py)),
            ZqGuidePosType.Centre => Turn(0, new(0, 0), new(0, 195), at.X, at.Y),
            _ => Vector3.One,
        };

        Vector3 Turn(float angle, Vector2 arrow, Vector2 back, float x, float y)
        {
            (tips.Arrow.LocalAngles, tips.Arrow.LocalPosition, tips.Back.LocalPosition) = (new Vector3(0, 0, angle), new Vector3(arrow, 0), new Vector3(back, 0));
            return new Vector3(x, y, 1);
        }
    }

    /// <summary>Puts the pointing hand on the target.</summary>
    public void OnGenerateGestures(GuideData data, Config_Guide guideConfig, Transform? guideTransform)
    {
        if (guideConfig.GuideGestures < 1)
            return;
        PutEffect(data, guideConfig.GuideGestures, guideTransform, hand =>
        {
            // A guide that speaks on the panel and in the bubble still has one hand.
            OnSettingResources(data, false);
            data.Gestures = hand;
        });
    }

    public void OnPlayAudio(int audio)
    {
        if (audio < 1)
            return;
        // The voice before ends first: it may be the same sound.
        AudioMgr?.OnPushSingleAudio(CurGuideAudio);
        CurGuideAudio = audio;
        AudioMgr?.OnAutoPlayAudio(audio);
    }

    public void OnPlayGuideAudio(int guideId) => OnPlayAudio(GetGuideData(guideId)?.GuideTab.GuideAudio ?? 0);

    /// <summary>Gives the hand back, and the voice if that is asked for.</summary>
    public void OnSettingResources(GuideData guideData, bool pushAudio)
    {
        if (pushAudio)
            AudioMgr?.OnPushSingleAudio(guideData.GuideTab.GuideAudio);
        guideData.Gestures.OrNone()?.Object.IsActive = true;
        Pools.Push<NylEffectPool>(guideData.GuideTab.GuideGestures, guideData.Gestures);
        guideData.Gestures = null;
    }

    /// <summary>An effect that comes too late for its guide or its node goes back to the pool.</summary>
    internal static void PutEffect(GuideData guide, int effectId, Transform? node, Action<Transform> placed)
    {
        int run = guide.Run;
        Pools.Load<NylEffectPool, Transform>(effectId, effect =>
        {
            if (!effect.Exists() || !node.Exists() || guide.Run != run || guide.StateType == GuideStateType.Complete)
            {
                Pools.Push<NylEffectPool>(effectId, effect);
                return;
            }
            effect.SetParent(node, keepWorldPose: false);
            ZqEngineTools.SetLayer(effect, Layers.Number("UI"), spareEffects: true);
            placed(effect);
        });
    }

    static void Create(string path, ZqUILayer layer, Action<Transform> made) =>
        NylSingle.GetSingle<NylExplorerMgr>()!.Load<SceneObject>(path, template =>
        {
            if (template.Exists() && Views.GetViewRoot(layer) is { } root)
                made(template.Copy(root).Transform);
        }, isUnload: false);

    bool IsViewLoaded()
    {
        if (ViewData == null)
            Log.Warning("Guide View Must Load");
        return ViewData != null;
    }

    /// <summary>The panel stays while it belongs to another guide that is under way.</summary>
    void HideViewTips(int guideId)
    {
        if (ViewTipsData is { } panel && (panel.Guide == guideId || GetGuideData(panel.Guide)?.IsOver != false))
            panel.Hide();
    }

    void PlaceTips(Config_Guide row, GuideTipsData tips)
    {
        if (tips.Target.OrNone() is not { } target)
            return;
        var place = (target.Position, target.Size, Window: tips.TipsView.Parent!.Object.Rect!.Rect);
        if (place == tips.PlacedFor)
            return;
        tips.PlacedFor = place;
        tips.TipsView.LocalPosition = OnCalculatePos(row, target, target, null);
        tips.Fit(row.PosType, place.Window);
    }
}
