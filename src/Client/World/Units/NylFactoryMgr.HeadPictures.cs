using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The pictures of players, which lie on web servers.</summary>
public static partial class NylFactoryMgr
{
    /// <summary>An address that begins so names a picture that comes with the game.</summary>
    const string BuiltInHeads = "UI/Icon/HeadIcon/";

    static readonly Map<string, Sprite> AvatarHeadIcon = new(20);

    /// <summary>Which picture each image waits for. Only the last wish counts.</summary>
    static readonly Map<Image, string> AvatarIconUrl = new(20);

    /// <summary>Shows the picture of this address; until it is here, and if it never comes, the default one.</summary>
    public static void OnCreateAvatarSprite(string url, Image? image, Action? done)
    {
        if (!image.Exists())
            return;
        if (string.IsNullOrEmpty(url) || AvatarHeadIcon.TryGetValue(url, out _))
        {
            // An earlier wish must not replace this one when it arrives.
            AvatarIconUrl.Remove(image);
            image.Sprite = string.IsNullOrEmpty(url) ? NylSingle.DefaultHead : AvatarHeadIcon[url];
            done?.Invoke();
            return;
        }
        if (url.StartsWith(BuiltInHeads, StringComparison.Ordinal))
        {
            AvatarIconUrl.Remove(image);
            NylSingle.GetSingle<NylExplorerMgr>()!.Load<Sprite>(url, head => image.Sprite = head ?? NylSingle.DefaultHead, isUnload: false);
            done?.Invoke();
            return;
        }
        AvatarIconUrl[image] = url;
        image.Sprite = NylSingle.DefaultHead;
        NylSingle.StartCoroutine?.Invoke(NylSingle.GetSingle<NylExplorerMgr>()!.OnLoadUrlIcon(url, image, ShowHeadPicture, done));
    }

    static void ShowHeadPicture(string url, byte[] bytes, Image? image, Action? done)
    {
        Sprite sprite;
        try
        {
            sprite = new Sprite(url, new Texture(url, bytes), 1, Vector4.Zero);
        }
        catch (InvalidDataException e)
        {
            // The address is another player's word, and may lead to anything.
            Log.Error($"{url},{e.Message}");
            return;
        }
        AvatarHeadIcon[url] = sprite;
        if (!image.Exists() || !AvatarIconUrl.TryGetValue(image, out string? wish) || wish != url)
            return;
        AvatarIconUrl.Remove(image);
        image.Sprite = sprite;
        done?.Invoke();
    }

    static void ClearHeadPictures()
    {
        AvatarHeadIcon.Clear();
        AvatarIconUrl.Clear();
    }
}
