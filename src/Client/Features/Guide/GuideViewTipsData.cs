using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The panel for what is said about no node in particular.</summary>
public sealed class GuideViewTipsData(Transform view) : GuideSpeech(view)
{
    /// <summary>The line that tells how to go on.</summary>
    public readonly Text NextTips = view.Find("hint/txtTips")!.Object.GetComponent<Text>()!;

    /// <summary>The target of its guide. It covers the screen.</summary>
    internal readonly Transform Gestures = view.Find("hint/gestures")!;

    [ForOthers]
    public SceneObject ViewObj => TipsView.Object;
}
