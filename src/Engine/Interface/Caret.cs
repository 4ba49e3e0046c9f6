using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>The caret of an input field, on the object of its text. It also keeps the place of typing in sight where the text is too long.</summary>
sealed class Caret : Visual
{
    const float Width = 3;

    public InputField? Field { get; set; }

    public override void Draw(Painter painter)
    {
        if (!Field.Exists() || Field.Label is not { } label || !label.Exists())
            return;
        var area = label.Area;
        var place = label.CaretAt(Field.CaretLetter);
        if (!Field.IsSelected || label.PreferredWidth < area.Width - Width)
            label.Scroll = 0;
        else
            label.Scroll += Math.Max(0, area.Min.X + Width - place.X) - Math.Max(0, place.X - area.Max.X + Width);
        if (Field.IsMarked)
        {
            var start = label.CaretAt(0);
            var size = new Vector2(label.CaretAt(Field.Content.Length).X - start.X, label.LineHeight);
            painter.Quad(Transform, new Rect(start, size), default, null, label.Color.WithAlpha(0.3f));
        }
        else if (Field.ShowsCaret)
        {
            place = label.CaretAt(Field.CaretLetter) - new Vector2(Width / 2, 0);
            painter.Quad(Transform, new Rect(place, new Vector2(Width, label.LineHeight)), default, null, label.Color);
        }
    }
}
