/*
 * Turns a string into placed letters in three passes, which Set runs in this order: Read makes
 * letters and follows the tags, Break divides them into lines by index, and Place gives each line
 * its baseline and its letters their positions. CutOff and Align then work on that result. CutOff
 * measures positions and places the lines anew, so it has to come before Align, whose shift would
 * otherwise be lost. The letter and line lists are refilled by every Set, so one instance holds
 * one text at a time.
 */
using System.Globalization;
using System.Numerics;
using System.Text;

namespace Oxnyl.Engine;

/// <summary>
/// Sets text in lines, in canvas units and without regard to pixels. Rich text knows &lt;color=red&gt;, &lt;color=#rrggbb&gt;,
/// &lt;size=30&gt; and &lt;b&gt;, each up to its closing tag; unknown tags are shown as they stand.
/// </summary>
sealed class TextLayout
{
    static readonly Dictionary<string, Color> _colorNames = new(StringComparer.OrdinalIgnoreCase)
    {
        ["white"] = Color.White,
        ["black"] = Color.Black,
        ["red"] = new(1, 0.4f, 0.38f),
        ["green"] = new(0, 0.5f, 0),
        ["blue"] = new(0, 0, 1),
        ["yellow"] = new(1, 0.92f, 0),
        ["orange"] = new(1, 0.65f, 0),
        ["grey"] = new(0.5f, 0.5f, 0.5f),
        ["cyan"] = new(0, 1, 1),
    };

    readonly List<Letter> _letters = [];
    readonly List<Line> _lines = [];
    /// <summary>
    /// The innermost open tag is on top, each with the style that held before it, which its closing
    /// tag brings back.
    /// </summary>
    readonly Stack<(char Kind, Style Before)> _open = [];

    public IReadOnlyList<Letter> Letters => _letters;

    public Vector2 Size { get; private set; }

    public void Set(string text, FontAsset font, float size, bool isRich, float wrapWidth, float lineSpacing, PictureFinder? pictures = null)
    {
        _letters.Clear();
        _lines.Clear();
        _open.Clear();
        Read(text, font, new Style(size, null, false), isRich, pictures);
        Break(wrapWidth);
        Place(font, size, lineSpacing);
    }

    /// <summary>Ends the text with "…" where it would leave a box. The first line always stays.</summary>
    public void CutOff(Vector2 box, FontAsset font, float size, float lineSpacing)
    {
        const float Slack = 0.5f;
        // Lines before the last take their height times the spacing, the last its plain height,
        // hence the -1. With a line height of 20, a spacing of 1 and a box 60 high, (60.5 / 20 -
        // 1) / 1 gives 2.025, so index 2, the third line, is the last. Size tags do not count
        // here.
        int last = Math.Min(_lines.Count - 1, (int)Math.Max(0, ((box.Y + Slack) / ((font.Ascent + font.Descent) * size) - 1) / lineSpacing));
        // Walking upwards ends at the first line that is too wide, and the text is cut there even
        // if later lines would fit.
        for (int i = last - 1; i >= 0; i--)
            last = _lines[i].Width > box.X + Slack ? i : last;
        var line = _lines[last];
        if (_letters.Count == 0 || (last == _lines.Count - 1 && line.Width <= box.X + Slack))
            return;
        var dots = font.Find(new Rune('…'));
        int end = line.End;
        // If no letter leaves enough room, the dots stand alone in the line.
        while (end > line.Start && _letters[end - 1].Position.X + _letters[end - 1].Advance + dots.Advance * size > box.X)
            end--;
        _letters.RemoveRange(end, _letters.Count - end);
        // The dots take the colour of the letter before them but the base size; Source is -1
        // because they have no place in the text.
        _letters.Add(new Letter(dots, new Rune('…'), size, end > 0 ? _letters[^1].Color : null, false, dots.Advance * size, default, 0) { Source = -1 });
        _lines.RemoveRange(last, _lines.Count - last);
        _lines.Add(line with { End = end + 1 });
        Place(font, size, lineSpacing);
    }

    void Place(FontAsset font, float size, float lineSpacing)
    {
        float width = 0, y = 0;
        for (int i = 0; i < _lines.Count; i++)
        {
            var line = _lines[i];
            // An empty line has no letter to measure, so it gets the base size.
            float tallest = line.Start == line.End ? size : 0, x = 0;
            for (int at = line.Start; at < line.End; at++)
                tallest = Math.Max(tallest, _letters[at].Size);
            float baseline = y - font.Ascent * tallest;
            for (int at = line.Start; at < line.End; at++)
            {
                _letters[at] = _letters[at] with { Position = new Vector2(x, baseline), Line = i };
                x += _letters[at].Advance;
            }
            // Needs the positions set just above, since the trimmed width is read from them.
            _lines[i] = line with { Width = TrimmedWidth(line) };
            width = Math.Max(width, _lines[i].Width);
            // The spacing stretches only the steps between lines. With ascent 0.8, descent 0.2,
            // size 20 and spacing 1.5, two lines have baselines at -16 and -46 and a height of 50.
            y -= (font.Ascent + font.Descent) * tallest * (i == _lines.Count - 1 ? 1 : lineSpacing);
        }
        Size = new Vector2(width, -y);
    }

    /// <summary>Moves each line within a width: 0 to the left, 0.5 to the middle, 1 to the right.</summary>
    public void Align(float width, float share)
    {
        for (int i = 0; i < _letters.Count && share > 0; i++)
        {
            var letter = _letters[i];
            _letters[i] = letter with { Position = letter.Position + new Vector2((width - _lines[letter.Line].Width) * share, 0) };
        }
    }

    /// <summary>The edge before a letter, or after the last one: where a caret stands.</summary>
    public Vector2 CaretAt(int letter)
    {
        if (_letters.Count == 0)
            return Vector2.Zero;
        if (letter < _letters.Count)
            return _letters[letter].Position;
        return _letters[^1].Position + new Vector2(_letters[^1].Advance, 0);
    }

    void Read(string text, FontAsset font, Style style, bool isRich, PictureFinder? pictures)
    {
        for (int i = 0; i < text.Length;)
        {
            // A length of 0 means that no tag was accepted, and the '<' is then read as a plain
            // character.
            if (isRich && text[i] == '<' && ReadTag(text, i, ref style) is var length and > 0)
            {
                i += length;
                continue;
            }
            if (isRich && pictures?.Invoke(text, i) is int token and > 0)
            {
                float side = (font.Ascent + font.Descent) * style.Size;
                // The character stays the default rune rather than a space, so that a picture at
                // the end of a line is not trimmed away. Its room is a square as wide as a line of
                // this size is high.
                _letters.Add(new Letter(font.Find(new Rune(' ')), default, style.Size, null, false, side, default, 0) { Source = i, IsPicture = true });
                i += token;
                continue;
            }
            // Half a surrogate pair on its own is no rune; it becomes the replacement character
            // and uses up one char.
            if (!Rune.TryGetRuneAt(text, i, out var rune))
                rune = Rune.ReplacementChar;
            var glyph = font.Find(rune);
            float advance = (glyph.Advance + (style.IsBold ? FontAsset.Boldness * 2 : 0)) * style.Size;
            _letters.Add(new Letter(glyph, rune, style.Size, style.Color, style.IsBold, advance, default, 0) { Source = i });
            i += Math.Max(1, rune == Rune.ReplacementChar ? 1 : rune.Utf16SequenceLength);
        }
    }

    /// <summary>
    /// Returns how many chars the tag takes, 3 for a "b" tag, or 0 with the style left untouched.
    /// </summary>
    int ReadTag(string text, int start, ref Style style)
    {
        int end = text.IndexOf('>', start);
        if (end < 0)
            return 0;
        var tag = text.AsSpan(start + 1, end - start - 1);
        int length = end - start + 1;
        if (tag is "/color" or "/size" or "/b")
        {
            // Only the innermost open tag can be closed, matched by its first letter; a closing
            // tag out of order is shown as text.
            if (!_open.TryPeek(out var open) || open.Kind != tag[1])
                return 0;
            style = _open.Pop().Before;
            return length;
        }
        var next = style;
        if (tag.StartsWith("color="))
        {
            string value = tag[6..].Trim('"').ToString();
            if (!Color.TryParse(value, out var color) && !_colorNames.TryGetValue(value, out color))
                return 0;
            next = style with { Color = color };
        }
        else if (tag.StartsWith("size=") && float.TryParse(tag[5..], CultureInfo.InvariantCulture, out float size))
            next = style with { Size = size };
        else if (tag is "b")
            next = style with { IsBold = true };
        else
            return 0;
        _open.Push((tag[0], style));
        style = next;
        return length;
    }

    void Break(float wrapWidth)
    {
        // lastBreak is the index of the first letter after the latest place to break, or -1 if
        // this line has none yet.
        int start = 0, lastBreak = -1;
        float width = 0;
        for (int i = 0; i < _letters.Count; i++)
        {
            var letter = _letters[i];
            if (letter.Character.Value == '\n')
            {
                _lines.Add(new Line(start, i, 0));
                start = i + 1;
                (width, lastBreak) = (0, -1);
                continue;
            }
            width += letter.Advance;
            // A space may hang over the edge, and a line keeps at least one letter however narrow
            // the wrap width.
            if (width > wrapWidth && i > start && letter.Character.Value != ' ')
            {
                // Without a place to break, the word itself is split before this letter. With
                // letters 10 wide and a wrap width of 40, "ab cd" overflows at d and breaks at
                // index 3, so "cd" starts the next line with a width of 20.
                int next = lastBreak > start ? lastBreak : i;
                _lines.Add(new Line(start, next, 0));
                start = next;
                width = 0;
                for (int at = next; at <= i; at++)
                    width += _letters[at].Advance;
                lastBreak = -1;
            }
            if (letter.Character.Value is ' ' or '-' || letter.IsPicture || IsIdeograph(letter.Character.Value))
                lastBreak = i + 1;
        }
        // Added even when empty, so there is at least one line, on which CutOff relies.
        _lines.Add(new Line(start, _letters.Count, 0));
    }

    /// <summary>Chinese breaks between any two characters.</summary>
    static bool IsIdeograph(int character) => character is >= 0x2e80 and <= 0x9fff or >= 0xf900 and <= 0xfaff or >= 0xff00 and <= 0xffef or >= 0x20000;

    float TrimmedWidth(Line line)
    {
        int end = line.End;
        while (end > line.Start && _letters[end - 1].Character.Value == ' ')
            end--;
        return end == line.Start ? 0 : _letters[end - 1].Position.X + _letters[end - 1].Advance;
    }

    /// <summary>A character at its place: the origin on the baseline, from the upper left corner of the text, y up.</summary>
    public readonly record struct Letter(FontAsset.Glyph Glyph, Rune Character, float Size, Color? Color, bool IsBold, float Advance, Vector2 Position, int Line)
    {
        /// <summary>Its place in the text, tags included.</summary>
        public int Source { get; init; }

        /// <summary>Only room is kept for it.</summary>
        public bool IsPicture { get; init; }
    }

    /// <summary>
    /// Indices into the letters, End excluded; Width is 0 until Place fills it in.
    /// </summary>
    readonly record struct Line(int Start, int End, float Width);

    readonly record struct Style(float Size, Color? Color, bool IsBold);
}
