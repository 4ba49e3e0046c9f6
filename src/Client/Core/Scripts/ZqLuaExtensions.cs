/*
 * Gives scripts short calls to place, turn, order and animate engine objects. Script arguments are
 * turned into engine values here and written straight to the transform, rectangle, visuals or
 * tweens of the object, and the class keeps no state between calls. The rectangle setters share
 * SetRect, the two drawing-order methods for objects share ChangeOrder, and the two for effects
 * hand over to the pool controller on the same object.
 */
using System.Globalization;
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>What scripts do with engine objects, as methods of them. Each does nothing when its object is missing or destroyed.</summary>
public static class ZqLuaExtensions
{
    /// <summary>
    /// A finite count: with a duration of 0.5 seconds, DoScale runs for 10,000 × 0.5 = 5,000
    /// seconds unless its tween is killed earlier.
    /// </summary>
    const int ManyLoops = 10_000;
    const int ManyTextLoops = 100_000;

    [ForOthers]
    public static void SetPos(this Component? component, float x, float y, float z)
    {
        if (component.Exists())
            component.Transform.LocalPosition = new Vector3(Known(x), y, z);
    }

    [ForOthers]
    public static void SetPos(this SceneObject? obj, float x, float y, float z) => obj.OrNone()?.Transform.SetPos(x, y, z);

    /// <summary>
    /// Counts from where the object is now in its parent's space, so two calls with (1, 0, 0) move
    /// it by 2.
    /// </summary>
    [ForOthers]
    public static void AddPos(this Component? component, float x, float y, float z)
    {
        if (component.Exists())
            component.Transform.LocalPosition += new Vector3(x, y, z);
    }

    /// <summary>
    /// Like the other rectangle setters, it only names the property to write. The lambda is static
    /// and gets the rectangle as an argument, so no closure is allocated per call.
    /// </summary>
    public static void SetSize(this Component? component, float x, float y) => SetRect(component, x, y, static (rect, value) => rect.Size = value);

    public static void SetAnchPos(this Component? component, float x, float y) =>
        SetRect(component, x, y, static (rect, value) => rect.AnchoredPosition = value);

    [ForOthers]
    public static void SetAnchorMin(this Component? component, float x, float y) => SetRect(component, x, y, static (rect, value) => rect.AnchorMin = value);

    public static void SetAnchorMax(this Component? component, float x, float y) => SetRect(component, x, y, static (rect, value) => rect.AnchorMax = value);

    [ForOthers]
    public static void SetOffsetMin(this Component? component, float x, float y) => SetRect(component, x, y, static (rect, value) => rect.OffsetMin = value);

    [ForOthers]
    public static void SetOffsetMax(this Component? component, float x, float y) => SetRect(component, x, y, static (rect, value) => rect.OffsetMax = value);

    public static void SetAnchPivot(this Component? component, float x, float y) => SetRect(component, x, y, static (rect, value) => rect.Pivot = value);

    public static void SetScale(this Component? component, float x, float y, float z)
    {
        if (component.Exists())
            component.Transform.LocalScale = new Vector3(x, y, z);
    }

    [ForOthers]
    public static void SetRotation(this Component? component, float x, float y, float z)
    {
        if (component.Exists())
            component.Transform.LocalAngles = new Vector3(x, y, z);
    }

    /// <summary>
    /// Adds to the stored angles axis by axis. It does not compose two rotations, so the result can
    /// differ from a turn about the object's present axes.
    /// </summary>
    [ForOthers]
    public static void AddRotation(this Component? component, float x, float y, float z)
    {
        if (component.Exists())
            component.Transform.LocalAngles += new Vector3(x, y, z);
    }

    /// <summary>Turns the object about the vertical axis only.</summary>
    [ForOthers]
    public static void LookAtPoint(this Transform? transform, float x, float z)
    {
        // The target gets the transform's own world height, which keeps the line of sight level
        // and the object from tilting. Both x and z are therefore world coordinates.
        if (transform.Exists())
            transform.LookAt(new Vector3(x, transform.Position.Y, z));
    }

    /// <summary>
    /// Destroys the whole scene object that carries the component, not just the component.
    /// </summary>
    [ForOthers]
    public static void DestroyObj(this Component? component) => component.OrNone()?.Object.Destroy();

    /// <summary>
    /// Also true for a destroyed object to which a script still holds a reference. As an extension
    /// method it can be called on null.
    /// </summary>
    [ForOthers]
    public static bool IsNull(this EngineObject? obj) => !obj.Exists();

    [ForOthers]
    public static void OnEnabledShadow(this Component? component, bool isEnabled)
    {
        if (component.OrNone()?.Object.GetComponent<Text>() is { } text)
            text.ShowsShadow = isEnabled;
    }

    [ForOthers]
    public static void OnForceRebuildLayout(this Component? component) => RectOf(component)?.RefreshLayout();

    /// <summary>Sets the place in the drawing order of all that is active on the object and below it.</summary>
    [ForOthers]
    public static void ChangeObjLayer(this Component? component, int layer) => ChangeOrder(component, layer, isAdded: false);

    /// <summary>
    /// Adds to each present order, which keeps the pieces' order among themselves, whereas
    /// ChangeObjLayer gives them all the same one. Repeated calls pile up: orders 3 and 5 with
    /// layer 10 become 13 and 15, then 23 and 25.
    /// </summary>
    [ForOthers]
    public static void ChangeObjAddLayer(this Component? component, int layer) => ChangeOrder(component, layer, isAdded: true);

    /// <summary>The same for an effect of the pool, until it is hidden.</summary>
    [ForOthers]
    public static void ChangeEffectLayer(this Component? component, int layer) => EffectOf(component)?.ChangeEffectLayer(layer);

    [ForOthers]
    public static void ChangeEffectAddLayer(this Component? component, int layer) => EffectOf(component)?.ChangeEffectAddLayer(layer);

    /// <summary>Plays an animation of the object so many times: 0 without end, less than that as it was made.</summary>
    [ForOthers]
    public static void SetOsvaraPlay(this Component? component, string name, int playTimes, float timeScale)
    {
        if (component.OrNone()?.Object.GetComponent<Animator>() is not { } animator)
            return;
        animator.PlayTimes(name, playTimes);
        animator.Speed = timeScale;
    }

    [ForOthers]
    public static void DoScale(this Component? component, float value, float duration, int loopType)
    {
        if (!component.Exists())
            return;
        // Without this, an earlier tween would go on writing the same scale. The reset to one
        // below makes each call start from full size, not from where the last tween stopped.
        component.Transform.KillTweens();
        component.Transform.LocalScale = Vector3.One;
        // The loop type is cast unchecked, so scripts must pass the number of a LoopKind value.
        component.Transform.ScaleTo(value, duration).Ease(Ease.Linear).Loops(ManyLoops, (LoopKind)loopType);
    }

    [ForOthers]
    public static void DoText(this Text? text, string? content, float duration, int loopType)
    {
        if (!text.Exists())
            return;
        // Earlier tweens must stand still before the new one types, or they would write to the
        // same text.
        text.PauseTweens();
        text.IsRich = true;
        text.TypeOut(content ?? "", duration).Loops(ManyTextLoops, (LoopKind)loopType);
    }

    /// <summary>
    /// Gives null for a missing text, so a caller must check before chaining on the tween.
    /// </summary>
    [ForOthers]
    public static Tween? DoNumber(this Text? text, int from, int to, float duration) => text.OrNone()?.CountTo(from, to, duration);

    /// <summary>
    /// Widening a float directly would turn 0.1 into about 0.10000000149. Written goes through
    /// seven significant digits, so the count starts and ends at 0.1.
    /// </summary>
    [ForOthers]
    public static Tween? DoFloatNumber(this Text? text, float from, float to, float duration) =>
        text.OrNone()?.CountTo(Written(from), Written(to), duration);

    /// <summary>
    /// Does nothing for an object without a rectangle, as RectOf then gives null.
    /// </summary>
    static void SetRect(Component? component, float x, float y, Action<RectTransform, Vector2> set)
    {
        if (RectOf(component) is { } rect)
            set(rect, new Vector2(Known(x), y));
    }

    /// <summary>
    /// Turns NaN, such as a script gets from 0/0, into 0. Infinities pass unchanged.
    /// </summary>
    static float Known(float x) => float.IsNaN(x) ? 0 : x;

    /// <summary>The number as a float is written, without the digits that come from its binary form.</summary>
    static double Written(float value) => double.Parse(value.ToString("G7", CultureInfo.InvariantCulture), CultureInfo.InvariantCulture);

    static NylEffectPoolController? EffectOf(Component? component) => component.OrNone()?.Object.GetComponent<NylEffectPoolController>();

    static RectTransform? RectOf(Component? component) => component.OrNone()?.Object.Rect;

    /// <summary>
    /// Inactive pieces are skipped and keep their old order, so one that is switched on later needs
    /// another call.
    /// </summary>
    static void ChangeOrder(Component? component, int layer, bool isAdded)
    {
        if (!component.Exists())
            return;
        foreach (var visual in component.Object.GetComponentsBelow<Visual>(includeInactive: false))
            visual.SortingOrder = layer + (isAdded ? visual.SortingOrder : 0);
        // Canvases hold their order in a property of their own, hence the second pass.
        foreach (var canvas in component.Object.GetComponentsBelow<Canvas>(includeInactive: false))
            canvas.Order = layer + (isAdded ? canvas.Order : 0);
    }
}
