using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The bubble beside a target.</summary>
public sealed class GuideTipsData(Transform view) : GuideSpeech(view)
{
    /// <summary>What the bubble keeps free at the window's edge, and between its corners and its arrow.</summary>
    const float Margin = 16, Corner = 56;

    /// <summary>From the middle of the bubble to the figure, and on to its far side.</summary>
    const float FigureAside = 266, FigureReach = 410;

    public readonly Transform Arrow = view.Find("hint/guid_arrows")!;
    public readonly RectTransform Back = view.Find("hint")!.Object.Rect!;

    /// <summary>What it points at, and where that and the window were when it was placed.</summary>
    internal RectTransform? Target;
    internal (Vector3 Position, Vector2 Size, Rect Window) PlacedFor;

    /// <summary>Makes the body as high as its text, and lays it on the far side of the arrow, with the figure beside it and both within the window.</summary>
    internal void Fit(ZqGuidePosType side, Rect window)
    {
        var (origin, arrow) = (Back.LocalPosition, Arrow.LocalPosition);
        var size = Back.Size = Back.Size with { Y = TipsDes.PreferredHeight - TipsDes.Object.Rect!.SizeDelta.Y };
        var offset = new Vector2(TipsView.LocalPosition.X + origin.X, TipsView.LocalPosition.Y + origin.Y);
        var (min, max) = (window.Min - offset + new Vector2(Margin), window.Max - offset - new Vector2(Margin));
        bool isFigureLeft = side == ZqGuidePosType.Left || (side != ZqGuidePosType.Right && max.X < FigureReach);
        var middle = new Vector2(0, arrow.Y);
        if (side is ZqGuidePosType.Left or ZqGuidePosType.Right)
            middle.Y = Within(middle.Y, min.Y + size.Y / 2, max.Y - size.Y / 2, size.Y / 2 - Corner);
        else
        {
            middle.Y += side == ZqGuidePosType.Down ? -size.Y / 2 : size.Y / 2;
            middle.X = Within(0, min.X + size.X / 2, max.X - size.X / 2, size.X / 2 - Corner);
        }
        Back.Pivot = new Vector2(0.5f) - middle / size;
        (Back.LocalPosition, Arrow.LocalPosition) = (origin, arrow);
        TipsFigure.Transform.LocalPosition = new Vector3(middle.X + (isFigureLeft ? -FigureAside : FigureAside), middle.Y, 0);
        TipsFigure.Transform.LocalScale = new Vector3(isFigureLeft ? -0.5f : 0.5f, 0.5f, 0.5f);

        static float Within(float wanted, float least, float most, float slack) =>
            Math.Clamp(Math.Max(least, Math.Min(most, wanted)), wanted - Math.Abs(slack), wanted + Math.Abs(slack));
    }
}
