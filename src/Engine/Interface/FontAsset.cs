using System.Text;
using SkiaSharp;

namespace Oxnyl.Engine;

/// <summary>A typeface. Characters that it lacks come from another one of the machine, so that Latin and Chinese stand in one line.</summary>
public sealed class FontAsset : Asset
{
    static readonly Dictionary<string, FontAsset> _machineFonts = [];
    static FontAsset? _default;

    readonly SKTypeface _typeface;
    readonly SKFont _measure;
    readonly Dictionary<int, Glyph> _glyphs = [];
    readonly float _scale, _round;

    /// <param name="scale">How large its letters are drawn within their line.</param>
    /// <param name="round">What its strokes gain on each side, which rounds their corners; for a text size of 1.</param>
    public FontAsset(string name, byte[] file, float scale = 1, float round = 0)
        : this(name, SKTypeface.FromData(SKData.CreateCopy(file)) ?? throw new InvalidDataException($"{name} is not a font that can be read"), scale, round) { }

    FontAsset(string name, SKTypeface typeface, float scale = 1, float round = 0)
        : base(name)
    {
        (_typeface, _scale, _round) = (typeface, scale, round);
        _measure = new SKFont(typeface, MeasureSize) { LinearMetrics = true, Hinting = SKFontHinting.None };
        var metrics = _measure.Metrics;
        Ascent = -metrics.Ascent / MeasureSize;
        Descent = metrics.Descent / MeasureSize;
        _measure.Size *= scale;
    }

    const float MeasureSize = 256;

    /// <summary>What bold letters gain on each side, for a text size of 1.</summary>
    internal const float Boldness = 0.016f;

    /// <summary>The machine's own sans-serif, for text without a font.</summary>
    public static FontAsset Default => _default ??= new FontAsset("", SKTypeface.Default);

    /// <summary>Heights over and under the baseline for a text size of 1.</summary>
    public float Ascent { get; }

    public float Descent { get; }

    internal Glyph Find(Rune character)
    {
        if (!_glyphs.TryGetValue(character.Value, out var glyph))
            _glyphs[character.Value] = glyph = FindOwn(character) ?? FindElsewhere(character);
        return glyph;
    }

    /// <summary>Draws a glyph, or its outline, with its origin at a point of a canvas.</summary>
    internal void Paint(SKCanvas canvas, ushort glyph, float size, float outline, SKPoint origin)
    {
        using var font = new SKFont(_typeface, size * _scale) { Edging = SKFontEdging.Antialias, Subpixel = true, Hinting = SKFontHinting.None };
        using var paint = new SKPaint { Color = SKColors.White, IsAntialias = true };
        outline += size * _round;
        if (outline > 0)
        {
            paint.Style = SKPaintStyle.StrokeAndFill;
            paint.StrokeWidth = outline * 2;
            paint.StrokeJoin = SKStrokeJoin.Round;
        }
        using var path = font.GetGlyphPath(glyph);
        if (path == null)
            return;
        canvas.Translate(origin);
        canvas.DrawPath(path, paint);
        canvas.Translate(-origin.X, -origin.Y);
    }

    internal SKRect Bounds(ushort glyph)
    {
        _measure.GetGlyphWidths([glyph], out var bounds);
        var box = bounds[0];
        if (!box.IsEmpty)
            box.Inflate(_round * MeasureSize, _round * MeasureSize);
        return new SKRect(box.Left / MeasureSize, box.Top / MeasureSize, box.Right / MeasureSize, box.Bottom / MeasureSize);
    }

    protected override void Release()
    {
        _measure.Dispose();
        _typeface.Dispose();
    }

    Glyph? FindOwn(Rune character)
    {
        ushort id = _measure.GetGlyph(character.Value);
        if (Rune.IsControl(character))
            return new Glyph(this, id, 0);
        return id != 0 ? new Glyph(this, id, _measure.GetGlyphWidths([id])[0] / MeasureSize) : null;
    }

    Glyph FindElsewhere(Rune character)
    {
        // Full-width marks stand in Latin texts too, where another font's would sit oddly. They bring their own gap.
        const int toNarrow = '：' - ':';
        if (character.Value is '：' or '，' or '；' or '！' or '？' && Find(new Rune(character.Value - toNarrow)) is { Id: not 0 } narrow)
            return narrow with { Advance = narrow.Advance + Find(new Rune(' ')).Advance };
        using var match = SKFontManager.Default.MatchCharacter(_typeface.FamilyName, _typeface.FontStyle, ["zh-Hans"], character.Value);
        if (match == null)
            return new Glyph(this, 0, _measure.GetGlyphWidths([0])[0] / MeasureSize);
        if (!_machineFonts.TryGetValue(match.FamilyName, out var font))
            _machineFonts[match.FamilyName] = font = new FontAsset(match.FamilyName, SKTypeface.FromFamilyName(match.FamilyName, _typeface.FontStyle));
        // Another weight of the same font may have been the one that has it.
        return font.FindOwn(character) ?? new Glyph(this, 0, 0.5f);
    }

    /// <summary>A character's picture in the font that has it. The advance is for a text size of 1.</summary>
    internal readonly record struct Glyph(FontAsset Font, ushort Id, float Advance);
}
