/*
 * Checks how an avatar picture gets from an address into an Image: download, fallback to the
 * default head, reuse and release. Each test starts its own client and runs it to the login, then
 * calls NylFactoryMgr.OnCreateAvatarSprite and runs frames until the answer from a local web
 * server has taken effect. The callback counts as the sign that a picture was shown.
 */
using System.Runtime.CompilerServices;
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Tests.Core;
using SkiaSharp;
using Xunit;

namespace Oxnyl.Tests.GameWorld;

public sealed class HeadPictureTests
{
    [Fact]
    public void A_head_comes_from_the_web_once_unless_it_is_no_picture_or_no_longer_wanted()
    {
        using var game = new ClientFixture();
        game.RunToLogin();
        // The default head is both the expected fallback and the source of the test picture, so it
        // must be loaded first.
        game.RunUntil(() => NylSingle.DefaultHead.Exists());
        byte[] picture = NylSingle.DefaultHead!.Texture.ToPng();
        using FaultyWebServer good = new(picture), bad = new("no picture"u8.ToArray());
        var image = new SceneObject("head", null, rect: true).AddComponent<Image>();
        int shown = 0;

        Ask(bad.Address);
        game.RunUntil(() => game.Errors.Count > 0);
        Assert.Contains(bad.Address + ",", Assert.Single(game.Errors));
        // A failed download leaves the default head in place and does not call back.
        Assert.Equal((NylSingle.DefaultHead, 0), (image.Sprite, shown));

        // The second request for the same image replaces the first. Waiting for two full pictures
        // to be sent makes sure that the dropped one had its chance, yet one callback came.
        Ask(good.Address + "?dropped");
        Ask(good.Address);
        game.RunUntil(() => shown > 0 && good.Sent == 2 * picture.Length);
        Assert.Equal((good.Address, 1), (image.Sprite!.Name, shown));

        using FaultyWebServer huge = new(Blank(4200)), photo = new(Blank(4000, SKEncodedImageFormat.Jpeg));
        // A picture 4200 pixels wide is refused with an error, while one of 4000 is accepted and
        // reduced to 256.
        Ask(huge.Address);
        game.RunUntil(() => game.Errors.Count == 2);
        Ask(photo.Address);
        game.RunUntil(() => shown == 2);
        Assert.Equal((256, 256), (image.Sprite.Texture.Width, image.Sprite.Texture.Height));

        // An empty address and one already loaded are answered within the call, without a frame in
        // between, which brings the callbacks to 4.
        Ask("");
        Assert.Same(NylSingle.DefaultHead, image.Sprite);
        Ask(good.Address);
        Assert.Equal((good.Address, 4), (image.Sprite.Name, shown));

        void Ask(string url) => NylFactoryMgr.OnCreateAvatarSprite(url, image, () => shown++);
    }

    /// <summary>
    /// The first image keeps head 0 and the second goes through the other 109, so 108 are no longer
    /// shown at the end. More than 90 of them must be gone along with their textures, while the two
    /// on display stay.
    /// </summary>
    [Fact]
    public void Heads_that_nobody_shows_are_released_when_there_are_many()
    {
        using var game = new ClientFixture();
        game.RunToLogin();
        using var web = new FaultyWebServer(Blank(8));
        var images = Enumerable.Range(0, 2).Select(_ => new SceneObject("head", null, rect: true).AddComponent<Image>()).ToArray();
        List<Sprite> heads = [];
        for (int i = 0; i < 110; i++)
        {
            string url = $"{web.Address}?{i}";
            NylFactoryMgr.OnCreateAvatarSprite(url, images[Math.Min(i, 1)], () => heads.Add(images[Math.Min(i, 1)].Sprite!));
            // The callback reads the shared loop variable when it runs, so the loop may not go on
            // before it has.
            game.RunUntil(() => heads.Count > i);
        }
        Assert.True(heads[0].Exists() && heads[0].Texture.Exists() && heads[^1].Exists());
        Assert.True(heads.Count(head => !head.Exists() && !head.Texture.Exists()) > 90);
    }

    [Fact]
    public void An_image_that_is_gone_does_not_stay_in_memory()
    {
        using var game = new ClientFixture();
        game.RunToLogin();
        var image = ShowAndDestroy();
        game.RunFrames(2);
        GC.Collect();
        Assert.False(image.IsAlive);

        // Kept out of line so that no local of the caller holds the image, which would make the
        // collection prove nothing.
        [MethodImpl(MethodImplOptions.NoInlining)]
        static WeakReference ShowAndDestroy()
        {
            var image = new SceneObject("head", null, rect: true).AddComponent<Image>();
            NylFactoryMgr.OnCreateAvatarSprite("", image, null);
            image.Object.Destroy();
            return new WeakReference(image);
        }
    }

    /// <summary>
    /// One byte a pixel keeps the large sizes affordable: 4200 by 4200 takes about 17.6 MB.
    /// </summary>
    static byte[] Blank(int size, SKEncodedImageFormat format = SKEncodedImageFormat.Png)
    {
        using var bitmap = new SKBitmap(new SKImageInfo(size, size, SKColorType.Gray8));
        return bitmap.Encode(format, 100).ToArray();
    }
}
