using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>What bubble and panel have in common: a figure that says a text, and a button that skips the whole start group.</summary>
public abstract class GuideSpeech
{
    public readonly Transform TipsView;
    public readonly Group ViewGroup;
    public readonly Text TipsDes;
    public readonly Image TipsFigure;

    readonly SceneObject? _skip;
    int _startGroup;

    protected GuideSpeech(Transform view)
    {
        TipsView = view;
        ViewGroup = view.Object.GetOrAddComponent<Group>();
        TipsDes = view.Find("hint/txt")!.Object.GetComponent<Text>()!;
        TipsFigure = view.Find("hint/guid_Figure")!.Object.GetComponent<Image>()!;
        _skip = view.Find("hint/skip")?.Object;
        _skip?.GetComponent<Button>()!.Clicked.Add(() => NylEventTrigger.Diepatch(EventTriggerType.FinishGuideFlow, _startGroup));
        Hide();
    }

    /// <summary>The guide that speaks; 0 for none.</summary>
    public int Guide { get; private set; }

    internal void Say(NylGuideMgr.GuideData guide, string text, Action said)
    {
        (Guide, _startGroup) = (guide.GuideId, guide.GuideTab.StartGuide);
        SetVisible(true);
        _skip?.IsActive = _startGroup > 0;
        // Without a mask Escape keeps the meaning that it has in the view.
        _skip?.GetComponent<BackKey>()?.Enabled = guide.GuideTab.GuideType == ZqGuideType.MustComplete;
        TipsView.Object.GetComponent<Animator>()?.Play("Appear", 0, 0);
        var face = TipsFigure.Object.GetComponent<Animator>();
        face?.Play("Talk");
        TipsDes.KillTweens();
        TipsDes.TypeOut(text, guide.GuideTab.Delay).Ease(Ease.Linear).OnDone(() =>
        {
            face?.Play("Idle");
            said();
        });
    }

    internal void SetVisible(bool isVisible) => (ViewGroup.Alpha, ViewGroup.IsTouchable) = (isVisible ? 1 : 0, isVisible);

    internal void Hide()
    {
        Guide = 0;
        SetVisible(false);
        _skip?.IsActive = false;
        TipsDes.KillTweens();
    }
}
