using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>Shows a card above its object while the pointer rests on it. Clicks and drags go on to whatever takes them.</summary>
public sealed class Hint : Component, IHoverable
{
    const float Gap = 10, Patience = 0.2f, FadeSeconds = 0.12f;

    SceneObject? _shown;
    bool _isHovered;

    /// <summary>A template with a group and the texts "Title" and "Line".</summary>
    [Setting]
    public SceneObject? Card { get; set; }

    /// <summary>Without one there is no card.</summary>
    [Setting]
    public string Title { get; set; } = "";

    [Setting]
    public string Line { get; set; } = "";

    /// <summary>Changes the words, also on the card that is seen.</summary>
    public void Say(string title, string line)
    {
        if (title == Title && line == Line)
            return;
        (Title, Line) = (title, line);
        Refresh();
    }

    public void OnEnter(PointerEvent pointer) => Hover(true);

    public void OnLeave(PointerEvent pointer) => Hover(false);

    protected override void OnDisabled() => Hover(false);

    void Hover(bool isHovered)
    {
        _isHovered = isHovered;
        Refresh();
    }

    void Refresh()
    {
        _shown.OrNone()?.Destroy();
        _shown = null;
        if (!_isHovered || Title.Length == 0 || !Card.Exists() || Object.Rect is not { } own)
            return;
        // On the root canvas, where no list cuts it off.
        var canvas = own;
        while (canvas.Parent is RectTransform above)
            canvas = above;
        _shown = Card.Copy(canvas);
        Write("Title", Title);
        Write("Line", Line);
        Place(_shown.Rect!, own, canvas);
        var group = _shown.GetOrAddComponent<Group>();
        (group.Alpha, group.IsTouchable) = (0, false);
        group.FadeTo(1, FadeSeconds).Delay(Patience);
    }

    void Write(string name, string words)
    {
        var text = _shown!.Transform.Find(name)!.Object;
        text.GetComponent<Text>()!.Content = words;
        text.IsActive = words.Length > 0;
    }

    static void Place(RectTransform card, RectTransform own, RectTransform canvas)
    {
        card.RefreshLayout();
        var foot = canvas.ToLocal(own.ToWorld(new Vector3(own.Rect.Center.X, own.Rect.Min.Y, 0)));
        var head = canvas.ToLocal(own.ToWorld(new Vector3(own.Rect.Center.X, own.Rect.Max.Y, 0)));
        var (half, room) = (card.Size / 2 + new Vector2(Gap), canvas.Rect);
        float x = Math.Max(room.Min.X + half.X, Math.Min(head.X, room.Max.X - half.X));
        card.LocalPosition = new Vector3(x, head.Y + half.Y * 2 <= room.Max.Y ? head.Y + half.Y : foot.Y - half.Y, 0);
    }
}
