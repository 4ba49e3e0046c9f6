/*
 * Fills a player's bag to 120 places, then opens and closes its view five times, printing the time
 * and frames of each opening. Run calls Fill once, and Open leaves the view destroyed, so each
 * round builds it anew from the same contents. Server data is changed under the server's lock,
 * while the client learns of it only through frames, hence the waits between steps.
 */
using System.Diagnostics;
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Server;
using Q7GameMessage;
using ZqNetWork;

namespace Oxnyl.Benchmarks;

/// <summary>How long a full bag of the largest size takes to open, without drawing it: the first time, and when its view is made again.</summary>
static class FullBag
{
    const int BagView = 220031, Gems = 2001, Openings = 5;

    public static void Run()
    {
        using var game = new RunningGame(new ServerOptions { SkipsGuide = true });
        game.EnterLobby();
        Fill(game, Gate.Instance.PlayerAvatar!);
        for (int i = 0; i < Openings; i++)
            Open(game, NylUiMgr.Instance);
    }

    /// <summary>With one of everything, and equipment in the rest of the places.</summary>
    static void Fill(RunningGame game, Avatar avatar)
    {
        var server = game.Server;
        var role = server.Roles.Find(avatar.Guid)!;
        lock (server.Sync)
            server.Belongings.Give(role, new Goods(Gems, 1000));
        // The client asks for the places itself, and goods are handed out only once it sees all
        // 120.
        avatar.DoBagEnlargeGrid(RoleBagType.BagNormal, activeAll: true);
        game.RunUntil(() => avatar.SelfbagInfo!.GetMaxSize(RoleBagType.BagNormal) == 120);
        lock (server.Sync)
        {
            var rows = server.Tables.Rows<Config_Props>();
            // One of each row comes first, then ten rounds of the wearable rows to take up what is
            // left.
            foreach (var row in rows.Concat(Enumerable.Repeat(rows.Where(Gear.IsWorn), 10).SelectMany(pieces => pieces)))
                server.Belongings.Give(role, new Goods(row.UID, 1));
        }
        game.RunUntil(() => avatar.SelfbagInfo!.ItemList.Count(item => !item.IsNullItem()) == 120);
    }

    static void Open(RunningGame game, NylUiMgr views)
    {
        long start = Stopwatch.GetTimestamp();
        int frames = 0;
        views.Show(BagView);
        for (bool isFilled = false; !isFilled; frames++)
        {
            game.RunFrame();
            // The list must have at least one icon, because TrueForAll also holds for an empty
            // list and would end the wait before anything is shown.
            isFilled = views.GetViewActive(BagView) && views.GetViewTransform(BagView)!.Find("Panel/Shelf/Places/Grid")!.Object
                .GetComponentsBelow<Image>(includeInactive: false).Where(image => image.Object.Name == "Icon").ToList() is [_, ..] icons
                && icons.TrueForAll(icon => icon.Sprite != null);
        }
        Console.WriteLine($"{Stopwatch.GetElapsedTime(start).TotalMilliseconds:F0} ms and {frames} frames until the bag shows its things");
        views.Hide(BagView);
        // Hiding alone is not enough: the next opening counts as a new one only when the old
        // view's transform is gone.
        game.RunUntil(() => views.GetViewTransform(BagView) == null);
    }
}
