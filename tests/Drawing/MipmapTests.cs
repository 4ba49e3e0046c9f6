/*
 * Checks that `Mipmaps.Complete` appends the smaller copies of a picture behind it, down to a
 * single pixel.
 */
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Drawing;

public sealed class MipmapTests
{
    /// <summary>
    /// 0, 8, 16, 24 become 4, 20 and then 12; an odd fifth pixel is dropped. One full channel in
    /// four gives 255 / 4, rounded to 0x40.
    /// </summary>
    [Theory]
    [InlineData(2, 2, new uint[] { 0xff0000ff, 0xff00ff00, 0xffff0000, 0 }, new uint[] { 0xbf404040 })]
    [InlineData(4, 1, new uint[] { 0, 8, 16, 24 }, new uint[] { 4, 20, 12 })]
    [InlineData(1, 5, new uint[] { 0, 8, 16, 24, 200 }, new uint[] { 4, 20, 12 })]
    [InlineData(1, 1, new uint[] { 7 }, new uint[0])]
    public void Each_copy_is_half_as_large_and_mixes_its_channels_apart(int width, int height, uint[] picture, uint[] copies)
    {
        var all = new uint[Mipmaps.Length(width, height)];
        picture.CopyTo(all, 0);

        Mipmaps.Complete(all, width, height);

        Assert.Equal([.. picture, .. copies], all);
    }
}
