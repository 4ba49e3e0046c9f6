using System.Buffers;
using System.Numerics;
using SkiaSharp;

namespace Oxnyl.Engine;

/// <summary>One large picture with all glyphs in use, each drawn once for its size in pixels.</summary>
sealed class GlyphAtlas
{
    const int Size = 2048;

    readonly Dictionary<Key, Cell> _cells = [];
    readonly SKBitmap _brush = new(new SKImageInfo(512, 512, SKColorType.Rgba8888, SKAlphaType.Premul));
    readonly SKCanvas _canvas;
    int _x, _y, _rowHeight;

    public GlyphAtlas()
    {
        _canvas = new SKCanvas(_brush);
        Texture = Texture.Grey("glyphs", Size);
    }

    public Texture Texture { get; }

    /// <summary>Grows when the atlas was full and began anew: texts then look up their glyphs again.</summary>
    public int Version { get; private set; } = 1;

    /// <summary>A glyph at a size in whole pixels, shifted right by <paramref name="phase"/> quarters of a pixel.</summary>
    public Cell Find(FontAsset font, ushort glyph, int size, int outline, int phase, bool isBold)
    {
        var key = new Key(font, glyph, (short)size, (byte)outline, (byte)phase, isBold);
        if (!_cells.TryGetValue(key, out var cell))
            _cells[key] = cell = Add(key);
        return cell;
    }

    Cell Add(Key key)
    {
        var bounds = key.Font.Bounds(key.Glyph);
        if (bounds.Width <= 0 || bounds.Height <= 0)
            return default;
        float boldness = key.IsBold ? key.Size * FontAsset.Boldness : 0;
        int margin = key.Outline + 3 + (int)MathF.Ceiling(boldness);
        int left = (int)MathF.Floor(bounds.Left * key.Size) - margin, top = (int)MathF.Floor(bounds.Top * key.Size) - margin;
        int width = Math.Min(_brush.Width, (int)MathF.Ceiling(bounds.Right * key.Size) + margin - left);
        int height = Math.Min(_brush.Height, (int)MathF.Ceiling(bounds.Bottom * key.Size) + margin - top);
        Reserve(width, height);
        _canvas.Clear();
        key.Font.Paint(_canvas, key.Glyph, key.Size, key.Outline + boldness, new SKPoint(key.Phase / 4f - left, -top));
        _canvas.Flush();
        var all = System.Runtime.InteropServices.MemoryMarshal.Cast<byte, uint>(_brush.GetPixelSpan());
        var pixels = ArrayPool<ushort>.Shared.Rent(width * height);
        for (int row = 0; row < height; row++)
        {
            // The paint is white, so blue and alpha say it all.
            for (int column = 0; column < width; column++)
                pixels[row * width + column] = (ushort)(all[row * _brush.Width + column] >> 16);
        }
        Texture.Update(_x, _y, width, height, pixels.AsSpan(0, width * height));
        ArrayPool<ushort>.Shared.Return(pixels);
        // Its outermost pixels are empty and not shown: between two pixels the next one is blended in, and beyond them may lie letters from before.
        var shown = new Vector2(width - 2, height - 2);
        var cell = new Cell(new Rect(new Vector2(left + 1, 1 - top - height), shown), new Rect(new Vector2(_x + 1, _y + 1) / Size, shown / Size));
        _x += width;
        return cell;
    }

    void Reserve(int width, int height)
    {
        if (_x + width > Size)
        {
            _x = 0;
            _y += _rowHeight;
            _rowHeight = 0;
        }
        if (_y + height > Size)
        {
            _cells.Clear();
            _x = _y = _rowHeight = 0;
            Version++;
        }
        _rowHeight = Math.Max(_rowHeight, height);
    }

    /// <summary>Where a glyph's picture lies round its origin on the baseline (pixels, y up), and in the atlas.</summary>
    public readonly record struct Cell(Rect Pixels, Rect Uv);

    readonly record struct Key(FontAsset Font, ushort Glyph, short Size, byte Outline, byte Phase, bool IsBold);
}
