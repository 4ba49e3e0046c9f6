using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>Where text stands in its rectangle.</summary>
public enum TextAnchor
{
    UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter, LowerRight,
}

/// <summary>The length of the token at a place of a text that stands for a picture; 0 when none begins there.</summary>
public delegate int PictureFinder(string text, int start);

/// <param name="Source">Its place in the text, tags included.</param>
/// <param name="Area">In local coordinates.</param>
public readonly record struct LetterPlace(int Source, int Line, Rect Area, bool IsPicture);

/// <summary>Shows text. Its size is in canvas units; the letters are drawn for the window's pixels.</summary>
public class Text : Graphic
{
    readonly TextLayout _layout = new();
    readonly List<Quad> _quads = [];
    string _content = "";
    FontAsset? _font;
    float _size = 32;
    float _lineSpacing = 1;
    bool _isRich = true;
    bool _wraps;
    bool _shrinks;
    bool _cutsOff;
    TextAnchor _anchor = TextAnchor.MiddleCenter;
    bool _isLaidOut;

    /// <summary>What the letters take before they shrink: a rectangle that is fitted to shrunken ones would never grow again.</summary>
    Vector2 _fullSize;
    Vector2 _laidOutFor;
    float _shownSize;
    float _pixelScale;
    float _lastScale;
    int _atlasVersion;
    Vector2 _origin;

    [Setting]
    public string Content
    {
        get => _content;
        set
        {
            VisibleLetters = int.MaxValue;
            Change(ref _content, value ?? "");
        }
    }

    /// <summary>Shows only the first letters, each at its final place. A new content shows whole.</summary>
    public int VisibleLetters { get; set; } = int.MaxValue;

    public int LetterCount => Layout.Letters.Count;

    [Setting]
    public FontAsset? Font
    {
        get => _font;
        set => Change(ref _font, value);
    }

    [Setting]
    public float Size
    {
        get => _size;
        set => Change(ref _size, value);
    }

    [Setting]
    public float LineSpacing
    {
        get => _lineSpacing;
        set => Change(ref _lineSpacing, value);
    }

    /// <summary>Reads tags for colour, size and weight.</summary>
    [Setting]
    public bool IsRich
    {
        get => _isRich;
        set => Change(ref _isRich, value);
    }

    /// <summary>Breaks lines that are wider than the rectangle.</summary>
    [Setting]
    public bool Wraps
    {
        get => _wraps;
        set => Change(ref _wraps, value);
    }

    /// <summary>Becomes smaller where it would not fit into its rectangle, down to half its size.</summary>
    [Setting]
    public bool Shrinks
    {
        get => _shrinks;
        set => Change(ref _shrinks, value);
    }

    /// <summary>What would not fit into its rectangle is left out, and "…" says so.</summary>
    [Setting]
    public bool CutsOff
    {
        get => _cutsOff;
        set => Change(ref _cutsOff, value);
    }

    [Setting]
    public TextAnchor Anchor
    {
        get => _anchor;
        set => Change(ref _anchor, value);
    }

    /// <summary>The colour at the foot of the letters; their heads have <see cref="Visual.Color"/>.</summary>
    [Setting]
    public Color? BottomColor { get; set; }

    [Setting]
    public Color OutlineColor { get; set; } = Color.Black;

    /// <summary>The width of the line round each letter, in canvas units.</summary>
    [Setting]
    public float Outline { get; set; }

    [Setting]
    public Color ShadowColor { get; set; } = new(0, 0, 0, 0.5f);

    /// <summary>Where the shadow falls; none at 0.</summary>
    [Setting]
    public Vector2 Shadow { get; set; }

    [Setting]
    public bool ShowsShadow { get; set; } = true;

    /// <summary>The room that the text takes, right after it was set.</summary>
    public Vector2 PreferredSize => Measure();

    public float PreferredWidth => Measure().X;

    public float PreferredHeight => Measure().Y;

    /// <summary>Moves the text sideways within its rectangle.</summary>
    internal float Scroll { get; set; }

    internal float LineHeight => (UsedFont.Ascent + UsedFont.Descent) * _shownSize;

    internal TextLayout Layout
    {
        get
        {
            LayOut();
            return _layout;
        }
    }

    /// <summary>Where the layout's upper left corner lies in the rectangle.</summary>
    internal Vector2 Origin
    {
        get
        {
            LayOut();
            return _origin + new Vector2(Scroll, 0);
        }
    }

    /// <summary>What is laid out in place of the content.</summary>
    protected virtual string ShownContent => _content;

    /// <summary>Keeps a square as high as the line for each token of rich text that stands for a picture.</summary>
    protected PictureFinder? Pictures { get; init; }

    FontAsset UsedFont => _font.OrNone() ?? FontAsset.Default;

    public override void Draw(Painter painter)
    {
        if (_content.Length == 0 || painter.Alpha * Color.A <= 0)
            return;
        LayOut();
        var atlas = World.Current.Glyphs;
        float scale = painter.PixelsPerUnit * Transform.WorldScale.Y;
        // Letters take a pixel at least: made for less, they would grow far beyond their place.
        if (scale * _shownSize < 1)
            return;
        // While something grows or shrinks, the letters are stretched, up to twice their size; they are drawn anew when it rests.
        if (_atlasVersion != atlas.Version || scale > 2 * _pixelScale || (scale != _pixelScale && scale == _lastScale))
            Rasterise(atlas, scale);
        _lastScale = scale;
        var toWorld = Matrix4x4.CreateTranslation(SnapToPixels(painter)) * Transform.ToWorldMatrix;
        if (ShowsShadow && Shadow != Vector2.Zero)
            DrawQuads(painter, atlas, Matrix4x4.CreateTranslation(new Vector3(Shadow, 0)) * toWorld, Outline > 0, Behind(ShadowColor), Behind(ShadowColor), plain: true);
        if (Outline > 0)
            DrawQuads(painter, atlas, toWorld, outlines: true, Behind(OutlineColor), Behind(OutlineColor), plain: true);
        DrawQuads(painter, atlas, toWorld, outlines: false, Color, BottomColor is { } bottom ? Faded(bottom) : Color, plain: false);
    }

    /// <summary>The foot of the edge before a letter, or after the last one, in local coordinates.</summary>
    internal Vector2 CaretAt(int letter)
    {
        var origin = Origin;
        var place = _layout.Letters.Count > 0 ? _layout.CaretAt(letter)
            : new Vector2(Area.Width * ((int)_anchor % 3) / 2, -UsedFont.Ascent * _shownSize);
        return origin + place - new Vector2(0, UsedFont.Descent * _shownSize);
    }

    /// <summary>The letter whose front edge is nearest to a point of the first line.</summary>
    internal int LetterAt(Vector2 local)
    {
        float x = local.X - Origin.X;
        var letters = _layout.Letters;
        int index = 0;
        while (index < letters.Count && x > letters[index].Position.X + letters[index].Advance / 2)
            index++;
        return index;
    }

    /// <summary>Where a letter, or a picture, has come to stand.</summary>
    protected LetterPlace PlaceOf(int letter)
    {
        var found = Layout.Letters[letter];
        var foot = Origin + found.Position - new Vector2(0, UsedFont.Descent * found.Size);
        return new LetterPlace(found.Source, found.Line, new Rect(foot, new Vector2(found.Advance, (UsedFont.Ascent + UsedFont.Descent) * found.Size)), found.IsPicture);
    }

    /// <summary>Something has changed that the layout goes by.</summary>
    protected virtual void Invalidate() => _isLaidOut = false;

    (float Foot, float Height) Extent()
    {
        float foot = float.MaxValue, top = float.MinValue;
        foreach (var quad in _quads)
            (foot, top) = (MathF.Min(foot, quad.Area.Min.Y), MathF.Max(top, quad.Area.Max.Y));
        return (foot, top - foot);
    }

    /// <summary>All parts of the letters fade together.</summary>
    Color Faded(Color part) => part.WithAlpha(part.A * Color.A);

    /// <summary>What lies behind the letters goes sooner, or it would show through them and make them muddy.</summary>
    Color Behind(Color part) => part.WithAlpha(part.A * Color.A * Color.A * Color.A);

    void DrawQuads(Painter painter, GlyphAtlas atlas, in Matrix4x4 toWorld, bool outlines, Color top, Color bottom, bool plain)
    {
        uint topBytes = painter.Bytes(top), bottomBytes = painter.Bytes(bottom);
        var (foot, height) = plain || ColorAt == null ? default : Extent();
        foreach (var quad in _quads)
        {
            if (quad.IsOutline != outlines || quad.Letter >= VisibleLetters)
                continue;
            if (height > 0)
            {
                painter.Quad(toWorld, quad.Area, quad.Uv, atlas.Texture,
                    painter.Bytes(Faded(ColorAt!((quad.Area.Max.Y - foot) / height))), painter.Bytes(Faded(ColorAt((quad.Area.Min.Y - foot) / height))));
            }
            else if (!plain && quad.Color is { } own)
            {
                uint bytes = painter.Bytes(own.WithAlpha(own.A * Color.A));
                painter.Quad(toWorld, quad.Area, quad.Uv, atlas.Texture, bytes, bytes);
            }
            else
                painter.Quad(toWorld, quad.Area, quad.Uv, atlas.Texture, topBytes, bottomBytes);
        }
    }

    /// <summary>Moves upright text by less than a pixel, so that its letters meet whole ones.</summary>
    Vector3 SnapToPixels(Painter painter)
    {
        if (!painter.Camera.IsOrthographic || _lastScale != _pixelScale || Transform.ToWorldMatrix.M12 != 0)
            return new Vector3(Origin, 0);
        var pixel = painter.ToPixels(Transform.ToWorld(new Vector3(Origin, 0)));
        var shift = new Vector2(MathF.Round(pixel.X), MathF.Round(pixel.Y)) - pixel;
        return new Vector3(Origin + shift / _pixelScale, 0);
    }

    void Rasterise(GlyphAtlas atlas, float scale)
    {
        // A full atlas begins anew in the middle of a text: then this text starts over, with coarser letters, as it may not fit even by itself.
        for (int largest = 400; largest > 0; largest /= 2)
        {
            _atlasVersion = atlas.Version;
            _quads.Clear();
            if (Outline > 0)
                AddQuads(atlas, scale, largest, isOutline: true);
            AddQuads(atlas, scale, largest, isOutline: false);
            if (_atlasVersion == atlas.Version)
                break;
        }
        _pixelScale = scale;
    }

    /// <param name="largest">Letters of more pixels are stretched from this size.</param>
    void AddQuads(GlyphAtlas atlas, float scale, int largest, bool isOutline)
    {
        const int LargestCrisp = 48;
        for (int i = 0; i < _layout.Letters.Count; i++)
        {
            var letter = _layout.Letters[i];
            // The font would draw its sign for a missing letter.
            if (System.Text.Rune.IsControl(letter.Character))
                continue;
            float wanted = letter.Size * scale;
            int size = (int)Math.Clamp(MathF.Round(wanted), 1, largest);
            float stretch = Math.Max(1, wanted / largest), unit = stretch / scale;
            int outline = isOutline ? (int)Math.Clamp(MathF.Round(Outline * scale / stretch), 1, 100) : 0;
            var position = letter.Position * scale;
            int phase = 0;
            if (size <= LargestCrisp)
            {
                float quarters = MathF.Round(position.X * 4);
                phase = (int)quarters & 3;
                position = new Vector2((quarters - phase) / 4, MathF.Round(position.Y));
            }
            var cell = atlas.Find(letter.Glyph.Font, letter.Glyph.Id, size, outline, phase, letter.IsBold);
            if (cell.Pixels.Width > 0)
                _quads.Add(new Quad(new Rect(position / scale + cell.Pixels.Min * unit, cell.Pixels.Size * unit), cell.Uv, letter.Color, i, isOutline));
        }
    }

    void LayOut()
    {
        if (_font is { IsDestroyed: true })
            Font = null;
        var box = Area.Size;
        if (_isLaidOut && _laidOutFor == box)
            return;
        _isLaidOut = true;
        _laidOutFor = box;
        _pixelScale = 0;
        _shownSize = _size;
        SetLayout(box);
        _fullSize = _layout.Size;
        while (_shrinks && _shownSize > _size / 2 && (_layout.Size.X > box.X + 0.5f || _layout.Size.Y > box.Y + 0.5f))
        {
            _shownSize *= Math.Clamp(_wraps ? 0.94f : box.X / _layout.Size.X, 0.5f, 0.98f);
            SetLayout(box);
        }
        if (_cutsOff)
            _layout.CutOff(box, UsedFont, _shownSize, _lineSpacing);
        int column = (int)_anchor % 3, row = (int)_anchor / 3;
        var area = Area;
        float y = row switch { 0 => area.Max.Y, 1 => area.Center.Y + _layout.Size.Y / 2, _ => area.Min.Y + _layout.Size.Y };
        _origin = new Vector2(area.Min.X, y);
        _layout.Align(box.X, column / 2f);
    }

    void SetLayout(Vector2 box) =>
        _layout.Set(ShownContent, UsedFont, _shownSize, _isRich, _wraps ? box.X : float.PositiveInfinity, _lineSpacing, Pictures);

    Vector2 Measure()
    {
        LayOut();
        return _fullSize;
    }

    void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        Invalidate();
    }

    readonly record struct Quad(Rect Area, Rect Uv, Color? Color, int Letter, bool IsOutline);
}
