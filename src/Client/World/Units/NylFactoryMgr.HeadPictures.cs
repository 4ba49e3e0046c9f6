using System.Runtime.CompilerServices;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The pictures of players, which lie on web servers.</summary>
public static partial class NylFactoryMgr
{
    /// <summary>An address that begins so names a picture that comes with the game.</summary>
    const string BuiltInHeads = "UI/Icon/HeadIcon/";

    /// <summary>The longer side of a picture from the web, in pixels, and how many of them there may be before those that nobody shows have to go.</summary>
    const int HeadSize = 256, MostHeads = 100;

    /// <summary>Those from the web; none for an address that leads to something else, which is not asked again.</summary>
    static readonly Map<string, Sprite?> AvatarHeadIcon = new(20);

    /// <summary>Which picture each image shows or waits for. Only the last wish counts. It keeps no closed window in memory.</summary>
    static readonly ConditionalWeakTable<Image, string> AvatarIconUrl = [];

    /// <summary>Shows the picture of this address; until it is here, and if it never comes, the default one.</summary>
    public static void OnCreateAvatarSprite(string url, Image? image, Action? done)
    {
        if (!image.Exists())
            return;
        AvatarIconUrl.AddOrUpdate(image, url);
        var explorer = NylSingle.GetSingle<NylExplorerMgr>()!;
        if (AvatarHeadIcon.TryGetValue(url, out var known) || url.Length == 0)
            ShowHead(url, known, image, done);
        else if (url.StartsWith(BuiltInHeads, StringComparison.Ordinal))
            explorer.Load<Sprite>(url, head => ShowHead(url, head, image, done), isUnload: false);
        else
        {
            image.Sprite = NylSingle.DefaultHead;
            NylSingle.StartCoroutine?.Invoke(explorer.OnLoadUrlIcon(url, image, TakeHead, done));
        }
    }

    static void ShowHead(string url, Sprite? head, Image? image, Action? done)
    {
        if (!image.Exists() || !AvatarIconUrl.TryGetValue(image, out string? wish) || wish != url)
            return;
        image.Sprite = head ?? NylSingle.DefaultHead;
        done?.Invoke();
    }

    /// <summary>The address is another player's word, and may lead to anything.</summary>
    static void TakeHead(string url, byte[] bytes, Image? image, Action? done) => Task.Run(async () =>
    {
        byte[]? picture = await Thumbnail.Make(bytes, HeadSize);
        MainThread.Post(() =>
        {
            // Two images may have asked for it.
            if (!AvatarHeadIcon.ContainsKey(url))
                AvatarHeadIcon[url] = picture == null ? null : new Sprite(url, new Texture(url, picture));
            if (picture == null)
                Log.Error($"{url},there is no picture that can be shown");
            else
                ShowHead(url, AvatarHeadIcon[url], image, done);
            TidyHeads();
        });
    });

    static void TidyHeads()
    {
        if (AvatarHeadIcon.Count <= MostHeads)
            return;
        var wanted = AvatarIconUrl.Where(shown => shown.Key.Exists()).Select(shown => shown.Value).ToHashSet();
        for (AvatarHeadIcon.Begin(); AvatarHeadIcon.Next();)
        {
            if (wanted.Contains(AvatarHeadIcon.Key))
                continue;
            AvatarHeadIcon.Value?.Texture.Destroy();
            AvatarHeadIcon.Value.Destroy();
            AvatarHeadIcon.Remove(AvatarHeadIcon.Key);
        }
    }
}
