using SkiaSharp;

namespace Oxnyl.Engine;

/// <summary>Makes small pictures of files that strangers have chosen.</summary>
public static class Thumbnail
{
    /// <summary>A file of some kilobytes can unpack to gigabytes.</summary>
    const int MostPixels = 4096 * 4096;

    /// <summary>One file after the other, or a list of them would take the memory all the same.</summary>
    static readonly SemaphoreSlim _turn = new(1);

    /// <summary>A PNG file of the picture, no longer on a side than this. It takes its time, and may be called on any thread.</summary>
    /// <returns>Null for what is no picture, or too large a one.</returns>
    public static async Task<byte[]?> Make(byte[] encoded, int side)
    {
        await _turn.WaitAsync();
        try
        {
            return Shrink(encoded, side);
        }
        finally
        {
            _turn.Release();
        }
    }

    static byte[]? Shrink(byte[] encoded, int side)
    {
        using var codec = SKCodec.Create(new SKMemoryStream(encoded));
        if (codec == null || (long)codec.Info.Width * codec.Info.Height > MostPixels)
            return null;
        float scale = Math.Min(1, (float)side / Math.Max(codec.Info.Width, codec.Info.Height));
        // Photos can be unpacked at a fraction of their size.
        var size = codec.GetScaledDimensions(scale);
        using var whole = SKBitmap.Decode(codec, new SKImageInfo(size.Width, size.Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        var wanted = new SKSizeI(Math.Max(1, (int)(codec.Info.Width * scale)), Math.Max(1, (int)(codec.Info.Height * scale)));
        using var small = whole?.Resize(wanted, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        return small?.Encode(SKEncodedImageFormat.Png, 100).ToArray();
    }
}
