using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Tests.Core;
using Xunit;

namespace Oxnyl.Tests.GameWorld;

public sealed class HeadPictureTests
{
    [Fact]
    public void A_head_comes_from_the_web_once_unless_it_is_no_picture_or_no_longer_wanted()
    {
        using var game = new ClientFixture();
        game.RunToLogin();
        game.RunUntil(() => NylSingle.DefaultHead.Exists());
        byte[] picture = NylSingle.DefaultHead!.Texture.ToPng();
        using FaultyWebServer good = new(picture), bad = new("no picture"u8.ToArray());
        var image = new SceneObject("head", null, rect: true).AddComponent<Image>();
        int shown = 0;

        Ask(bad.Address);
        game.RunUntil(() => game.Errors.Count > 0);
        Assert.Contains(bad.Address + ",", Assert.Single(game.Errors));
        Assert.Equal((NylSingle.DefaultHead, 0), (image.Sprite, shown));

        Ask(good.Address + "?dropped");
        Ask(good.Address);
        game.RunUntil(() => shown > 0 && good.Sent == 2 * picture.Length);
        Assert.Equal((good.Address, 1), (image.Sprite!.Name, shown));

        Ask("");
        Assert.Same(NylSingle.DefaultHead, image.Sprite);
        Ask(good.Address);
        Assert.Equal((good.Address, 3), (image.Sprite.Name, shown));

        void Ask(string url) => NylFactoryMgr.OnCreateAvatarSprite(url, image, () => shown++);
    }
}
