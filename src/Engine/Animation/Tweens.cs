using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>Starts tweens: <c>transform.ScaleTo(1, 0.2f).Ease(Ease.OutBack)</c>.</summary>
public static class Tweens
{
    static readonly Func<float, float, float, float> _blendNumbers = static (a, b, t) => a + (b - a) * t;
    static readonly Func<Vector2, Vector2, float, Vector2> _blendPoints = Vector2.Lerp;
    static readonly Func<Vector3, Vector3, float, Vector3> _blendVectors = Vector3.Lerp;
    static readonly Func<Quaternion, Quaternion, float, Quaternion> _blendTurns = Quaternion.Slerp;
    static readonly Func<Color, Color, float, Color> _blendColors = Color.Lerp;

    public static Tween ScaleTo(this Transform transform, float scale, float seconds) => transform.ScaleTo(new Vector3(scale), seconds);

    public static Tween ScaleTo(this Transform transform, Vector3 scale, float seconds) =>
        Lead(transform, static t => t.LocalScale, static (t, v) => t.LocalScale = v, scale, _blendVectors, seconds);

    /// <summary>Moves in the world.</summary>
    public static Tween MoveTo(this Transform transform, Vector3 position, float seconds) =>
        Lead(transform, static t => t.Position, static (t, v) => t.Position = v, position, _blendVectors, seconds);

    public static Tween LocalMoveTo(this Transform transform, Vector3 position, float seconds) =>
        Lead(transform, static t => t.LocalPosition, static (t, v) => t.LocalPosition = v, position, _blendVectors, seconds);

    /// <summary>Moves up or down in the world and leaves x and z to others.</summary>
    public static Tween MoveYTo(this Transform transform, float y, float seconds) =>
        Lead(transform, static t => t.Position.Y, static (t, v) => t.Position = t.Position with { Y = v }, y, _blendNumbers, seconds);

    public static Tween LocalMoveYTo(this Transform transform, float y, float seconds) =>
        Lead(transform, static t => t.LocalPosition.Y, static (t, v) => t.LocalPosition = t.LocalPosition with { Y = v }, y, _blendNumbers, seconds);

    /// <summary>Moves an interface object as seen from its anchors, in canvas units.</summary>
    public static Tween SlideTo(this RectTransform rect, Vector2 anchoredPosition, float seconds) =>
        Lead(rect, static t => t.AnchoredPosition, static (t, v) => t.AnchoredPosition = v, anchoredPosition, _blendPoints, seconds);

    public static Tween SizeTo(this RectTransform rect, Vector2 sizeDelta, float seconds) =>
        Lead(rect, static t => t.SizeDelta, static (t, v) => t.SizeDelta = v, sizeDelta, _blendPoints, seconds);

    /// <summary>Jumps to a point of the world: <paramref name="count"/> times as high as <paramref name="height"/>.</summary>
    public static Tween JumpTo(this Transform transform, Vector3 position, float height, int count, float seconds) =>
        Start(new JumpTween(transform, isLocal: false, position, height, count, seconds));

    public static Tween LocalJumpTo(this Transform transform, Vector3 position, float height, int count, float seconds) =>
        Start(new JumpTween(transform, isLocal: true, position, height, count, seconds));

    /// <summary>Turns the shortest way to angles in degrees, as seen from the parent.</summary>
    public static Tween RotateTo(this Transform transform, Vector3 angles, float seconds) =>
        Lead(transform, static t => t.LocalRotation, static (t, v) => t.LocalRotation = v, Angles.ToRotation(angles), _blendTurns, seconds);

    /// <summary>Turns on by angles in degrees, also by more than a full turn; with incremental loops for ever.</summary>
    public static Tween RotateBy(this Transform transform, Vector3 angles, float seconds) => Start(new TurnTween(transform, angles, seconds));

    public static Tween FadeTo(this Visual visual, float alpha, float seconds) =>
        Lead(visual, static v => v.Color.A, static (v, a) => v.Color = v.Color.WithAlpha(a), alpha, _blendNumbers, seconds);

    public static Tween FadeTo(this Group group, float alpha, float seconds) =>
        Lead(group, static g => g.Alpha, static (g, a) => g.Alpha = a, alpha, _blendNumbers, seconds);

    public static Tween ColorTo(this Visual visual, Color color, float seconds) =>
        Lead(visual, static v => v.Color, static (v, c) => v.Color = c, color, _blendColors, seconds);

    public static Tween FillTo(this Image image, float amount, float seconds) =>
        Lead(image, static i => i.FillAmount, static (i, v) => i.FillAmount = v, amount, _blendNumbers, seconds);

    /// <summary>Counts a whole number up or down to its exact end.</summary>
    public static Tween CountTo(this Text text, long from, long to, float seconds) => Start(new CountTween(text, from, to, seconds));

    /// <summary>Counts with up to two decimals, rounded down; the end is shown exactly.</summary>
    public static Tween CountTo(this Text text, double from, double to, float seconds) => Start(new DecimalCountTween(text, from, to, seconds));

    /// <summary>Sets a text and shows it letter by letter, evenly.</summary>
    public static Tween TypeOut(this Text text, string content, float seconds)
    {
        text.Content = content;
        text.VisibleLetters = 0;
        return Start(new TypeTween(text, seconds)).Ease(Ease.Linear);
    }

    /// <summary>Throws the object about its place.</summary>
    public static Tween Shake(this Transform transform, Vector3 strength, float seconds, int vibrato = 10, float randomness = 90, bool fadesOut = true) =>
        Shaken(transform, static t => t.LocalPosition, static (t, v) => t.LocalPosition = v, strength, seconds, vibrato, randomness, fadesOut);

    /// <summary>Shakes any vector through a getter and a setter.</summary>
    public static Tween Shake(
        Func<Vector3> read, Action<Vector3> write, Vector3 strength, float seconds, int vibrato = 10, float randomness = 90, bool fadesOut = true) =>
        Shaken((read, write), static o => o.read(), static (o, v) => o.write(v), strength, seconds, vibrato, randomness, fadesOut);

    /// <summary>Leads any value through a getter and a setter.</summary>
    public static Tween Value(Func<float> read, Action<float> write, float end, float seconds) => Value(read, write, end, _blendNumbers, seconds);

    public static Tween Value(Func<int> read, Action<int> write, int end, float seconds) =>
        Value(read, write, end, static (a, b, t) => a + (int)((b - (double)a) * t), seconds);

    public static Tween Value(Func<Vector3> read, Action<Vector3> write, Vector3 end, float seconds) => Value(read, write, end, _blendVectors, seconds);

    public static Tween Value(Func<Color> read, Action<Color> write, Color end, float seconds) => Value(read, write, end, _blendColors, seconds);

    /// <summary>Calls back after some seconds of game time.</summary>
    public static Tween Delayed(float seconds, Action call) => Sequence().Wait(seconds).OnDone(call);

    /// <summary>An empty sequence, which starts in the next frame.</summary>
    public static Sequence Sequence()
    {
        var sequence = new Sequence();
        Start(sequence);
        return sequence;
    }

    /// <summary>Ends all tweens of a component, or of a scene object with its components, without their callbacks.</summary>
    public static void KillTweens(this EngineObject target) => Running.ForEach(target, static tween => tween.Stop());

    public static void PauseTweens(this EngineObject target) => Running.ForEach(target, static tween => tween.Pause());

    public static void ResumeTweens(this EngineObject target) => Running.ForEach(target, static tween => tween.Resume());

    static TweenRunner Running => World.Current.Tweens;

    static Tween Start(Tween tween)
    {
        Running.Add(tween);
        return tween;
    }

    static Tween Lead<TOwner, T>(
        TOwner owner, Func<TOwner, T> read, Action<TOwner, T> write, T end, Func<T, T, float, T> blend, float seconds) =>
        Start(new ValueTween<TOwner, T>(owner, read, write, end, blend, seconds));

    static Tween Value<T>(Func<T> read, Action<T> write, T end, Func<T, T, float, T> blend, float seconds) =>
        Lead((read, write), static o => o.read(), static (o, v) => o.write(v), end, blend, seconds);

    static Tween Shaken<TOwner>(
        TOwner owner, Func<TOwner, Vector3> read, Action<TOwner, Vector3> write, Vector3 strength, float seconds, int vibrato, float randomness, bool fadesOut) =>
        Start(new ShakeTween<TOwner>(owner, read, write, seconds, strength, vibrato, randomness, fadesOut)).Ease(Ease.Linear);
}
