using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>
/// A picture followed by ever smaller copies of it, down to one pixel. The driver could make them, but one that draws by the processor first
/// compiles programs for that, and finishes the frame so far for each picture.
/// </summary>
public static class Mipmaps
{
    public static int Levels(int width, int height) => BitOperations.Log2((uint)Math.Max(width, height)) + 1;

    /// <summary>The pixels of all levels together.</summary>
    public static int Length(int width, int height) => width * height + (width * height > 1 ? Length(Half(width), Half(height)) : 0);

    /// <summary>Fills in the copies behind the picture, which lies at the beginning.</summary>
    public static void Complete(Span<uint> pixels, int width, int height)
    {
        if (width * height == 1)
            return;
        var smaller = pixels[(width * height)..];
        for (int y = 0, at = 0; y < Half(height); y++)
        {
            var upper = pixels.Slice(2 * y * width, width);
            var lower = pixels.Slice(Math.Min(2 * y + 1, height - 1) * width, width);
            for (int x = 0; x < Half(width); x++)
            {
                int right = Math.Min(2 * x + 1, width - 1);
                smaller[at++] = Mean(upper[2 * x], upper[right], lower[2 * x], lower[right]);
            }
        }
        Complete(smaller, Half(width), Half(height));
    }

    static int Half(int size) => Math.Max(1, size / 2);

    /// <summary>Two channels at a time, with room between them for the sums.</summary>
    static uint Mean(uint a, uint b, uint c, uint d)
    {
        const uint Two = 0x00ff00ff, Rounding = 0x00020002;
        uint even = (a & Two) + (b & Two) + (c & Two) + (d & Two) + Rounding;
        uint odd = (a >> 8 & Two) + (b >> 8 & Two) + (c >> 8 & Two) + (d >> 8 & Two) + Rounding;
        return even >> 2 & Two | (odd >> 2 & Two) << 8;
    }
}
