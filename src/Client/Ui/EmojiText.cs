using System.Globalization;
using System.Numerics;
using System.Text;
using System.Text.RegularExpressions;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Where an emoji lies on the atlas: its lower left corner and its side, from 0 to 1.</summary>
/// <param name="len">The length of its token.</param>
public readonly record struct EmojiInfo(float x, float y, float size, int len);

/// <summary>A link, from the first to the last corner of its characters in the shown text, each of which counts four.</summary>
public sealed record HrefInfo(int startIndex, int endIndex, string name)
{
    /// <summary>One for each line that it covers.</summary>
    public List<Rect> boxes { get; } = [];
}

/// <summary>A click on a text, with the name of the link that it has hit.</summary>
public sealed class HrefClickEvent : Signal<string?>;

/// <summary>A text in which tokens such as [12] are drawn as emoji, and &lt;a href=name&gt;links&lt;/a&gt; can be clicked.</summary>
[ForScripts]
public sealed partial class EmojiText : Text, IClickable
{
    const int Corners = 4, LongestToken = 32;

    static readonly StringBuilder s_TextBuilder = new();
    static Dictionary<string, EmojiInfo>? _table;

    readonly List<HrefInfo> m_HrefInfos = [];
    readonly HrefClickEvent m_OnHrefClick = new(), m_OnNotHrefClick = new();
    string m_OutputText = "";

    public EmojiText() => Pictures = static (text, start) => FindEmoji(text, start).len;

    [Setting]
    public Sprite? Atlas { get; set; }

    /// <summary>A link was clicked; it comes with its name.</summary>
    public HrefClickEvent onHrefClick => m_OnHrefClick;

    /// <summary>The text was clicked beside its links.</summary>
    [ForOthers]
    public HrefClickEvent onNotHrefClick => m_OnNotHrefClick;

    /// <summary>The emoji by their tokens, in the order of their table.</summary>
    public static Dictionary<string, EmojiInfo> EmojiIndex => _table ??= ReadTable();

    /// <summary>The links, with the places where their letters stand now.</summary>
    public IReadOnlyList<HrefInfo> Links
    {
        get
        {
            foreach (var link in m_HrefInfos)
                FindBoxes(link);
            return m_HrefInfos;
        }
    }

    protected override string ShownContent => m_OutputText;

    public override void Draw(Painter painter)
    {
        base.Draw(painter);
        if (!IsRich || !Atlas.Exists() || !m_OutputText.Contains('['))
            return;
        for (int i = 0, count = Math.Min(LetterCount, VisibleLetters); i < count; i++)
        {
            if (PlaceOf(i) is not { IsPicture: true } place)
                continue;
            var emoji = FindEmoji(m_OutputText, place.Source);
            // A margin keeps its neighbours on the atlas out.
            float margin = emoji.size / 64, side = emoji.size - 2 * margin;
            var onAtlas = new Rect(emoji.x + margin, 1 - emoji.y - margin - side, side, side);
            painter.Quad(Transform, place.Area, onAtlas, Atlas.Texture, Color.White.WithAlpha(Color.A));
        }
    }

    public void OnPointerClick(PointerEvent pointer)
    {
        if (pointer.PressCamera.Exists() && Object.Rect!.TryFromPixels(pointer.Position, pointer.PressCamera, out var at) && LinkAt(at) is { } link)
            m_OnHrefClick.Raise(link.name);
        else
            m_OnNotHrefClick.Raise(null);
    }

    void IClickable.OnClick(PointerEvent pointer) => OnPointerClick(pointer);

    protected override void Invalidate()
    {
        base.Invalidate();
        m_OutputText = GetOutputText(Content);
    }

    [GeneratedRegex(@"<a href=([^>\n\s]+)>(.*?)(</a>)", RegexOptions.Singleline)]
    private static partial Regex LinkPattern { get; }

    /// <summary>One of length 0 when no token of the table begins there.</summary>
    static EmojiInfo FindEmoji(string text, int start)
    {
        if (text[start] != '[')
            return default;
        int end = start + 1;
        while (end < text.Length && end - start < LongestToken && char.IsAsciiLetterOrDigit(text[end]))
            end++;
        return end < text.Length && EmojiIndex.GetAlternateLookup<ReadOnlySpan<char>>().TryGetValue(text.AsSpan(start..(end + 1)), out var emoji) ? emoji : default;
    }

    static Dictionary<string, EmojiInfo> ReadTable()
    {
        var table = new Dictionary<string, EmojiInfo>();
        string file = Path.Combine(World.Current.Application.DataFolder, "emoji.txt");
        foreach (string line in File.Exists(file) ? File.ReadLines(file).Skip(1) : [])
        {
            if (line.Split('\t') is [_, var token, _, var x, var y, var size, ..])
                table[token] = new EmojiInfo(Number(x), Number(y), Number(size), token.Length);
        }
        return table;

        static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);
    }

    string GetOutputText(string text)
    {
        m_HrefInfos.Clear();
        if (!text.Contains("<a "))
            return text;
        s_TextBuilder.Clear();
        int done = 0;
        foreach (Match match in LinkPattern.Matches(text))
        {
            var words = match.Groups[2].ValueSpan;
            int start = s_TextBuilder.Append(text, done, match.Index - done).Length;
            m_HrefInfos.Add(new HrefInfo(start * Corners, (start + words.Length) * Corners - 1, match.Groups[1].Value));
            s_TextBuilder.Append(words);
            done = match.Index + match.Length;
        }
        return s_TextBuilder.Append(text.AsSpan(done)).ToString();
    }

    HrefInfo? LinkAt(Vector2 point) => Links.FirstOrDefault(link => link.boxes.Exists(box => box.Contains(point)));

    /// <summary>Each letter knows its place in the text, so emoji and tags before a link do not move it.</summary>
    void FindBoxes(HrefInfo link)
    {
        link.boxes.Clear();
        int line = -1;
        for (int i = 0; i < LetterCount; i++)
        {
            var place = PlaceOf(i);
            if (place.Source * Corners < link.startIndex || place.Source * Corners > link.endIndex || place.Area.Width <= 0)
                continue;
            if (place.Line != line)
                link.boxes.Add(place.Area);
            var min = Vector2.Min(link.boxes[^1].Min, place.Area.Min);
            link.boxes[^1] = new Rect(min, Vector2.Max(link.boxes[^1].Max, place.Area.Max) - min);
            line = place.Line;
        }
    }
}
