using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>A won amount: it pops up where it was won, settles, rises and fades.</summary>
public sealed class NylUIDamageNumber
{
    /// <summary>The font of other players' gold.</summary>
    const string OthersFont = "CriticalFont_1";

    static readonly Vector3 localScale = new(0.8f);
    static readonly Vector3 _rise = new(0, 0.65f, 0);

    /// <summary>World units above the place where it was won.</summary>
    public float InitOffset { get; set; } = 0.1f;

    /// <summary>World units to either side by which amounts at one place are scattered.</summary>
    public float InitOffsetXRange { get; set; } = 1;

    public Text? DamageText { get; private set; }

    [ForOthers]
    public RectTransform? mRectNode => node as RectTransform;

    public Transform? node { get; private set; }

    public SceneObject? NodeObject => node?.Object;

    public void OnAwake(Transform transform)
    {
        node = transform;
        DamageText = transform.Find("DamageText")?.Object.GetComponent<Text>();
    }

    /// <summary>Shows an amount over a place in the scene.</summary>
    public void GeneralGold(string text, Vector3 position, FontAsset? font, float scale)
    {
        if (!Write(text, font))
            return;
        SetPosition(position);
        ShowGoldTo(node!, DamageText!, scale);
    }

    /// <summary>The same at a place of the interface.</summary>
    public void GeneralGlobalGold(string text, Vector3 position, FontAsset? font, float scale)
    {
        if (!Write(text, font))
            return;
        node!.LocalPosition = position;
        ShowGoldTo(node, DamageText!, scale);
    }

    public void SetPosition(Vector3 position)
    {
        if (!node.Exists() || NylCamController.Instance is not { } scene || NylUiMgr.Instance.ViewCamera is not { } view)
            return;
        var place = scene.mCam.WorldToViewport(position + new Vector3(0, InitOffset, 0));
        var point = view.ViewportToWorld(place);
        point.X += (Random.Shared.NextSingle() * 2 - 1) * InitOffsetXRange;
        node.Position = point;
        node.LocalPosition = node.LocalPosition with { Z = 0 };
    }

    public void ShowGoldTo(Transform rect, Visual graphic, float scale)
    {
        Stop();
        rect.LocalScale = Vector3.Zero;
        graphic.Color = graphic.Color.WithAlpha(1);
        rect.ScaleTo(1.2f * scale, 0.1f);
        rect.ScaleTo(scale, 0.08f).Delay(0.1f);
        rect.MoveTo(rect.Position + _rise, 1).Delay(0.25f);
        // Slowly at first, so that the amount can be read.
        graphic.FadeTo(0, 1.25f).Ease(Ease.InQuad).Delay(0.3f).OnDone(OnComplete);
    }

    public void OnComplete() => NylSingle.GetSingle<NylDamagePool>()!.Push(this);

    internal void Stop()
    {
        node.OrNone()?.KillTweens();
        DamageText.OrNone()?.KillTweens();
    }

    bool Write(string text, FontAsset? font)
    {
        if (!node.Exists() || !DamageText.Exists() || !font.Exists())
            return false;
        DamageText.Transform.LocalScale = localScale;
        (DamageText.Font, DamageText.Content) = (font, text);
        (DamageText.Color, DamageText.BottomColor) = font.Name.Equals(OthersFont, StringComparison.OrdinalIgnoreCase)
            ? (new Color(0.93f, 0.98f, 1), new Color(0.55f, 0.78f, 0.95f))
            : (new Color(1, 0.97f, 0.66f), new Color(1, 0.69f, 0.13f));
        return true;
    }
}
