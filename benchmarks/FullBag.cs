using System.Diagnostics;
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Desktop;
using Oxnyl.Engine;
using Oxnyl.Server;
using Q7GameMessage;
using ZqNetWork;
using World = Oxnyl.Engine.World;

namespace Oxnyl.Benchmarks;

/// <summary>How long a full bag of the largest size takes to open, without drawing it: the first time, and when its view is made again.</summary>
static class FullBag
{
    const int LoginView = 64031, LobbyView = 1031, BagView = 220031, Gems = 2001, Openings = 5;

    const float Frame = 1 / 60f;

    public static void Run()
    {
        var user = Directory.CreateTempSubdirectory("oxnyl");
        var settings = new Settings { UserFolder = user.FullName };
        var application = settings.CreateApplication();
        using (var servers = new Servers(settings, application, new ServerOptions { SkipsGuide = true }))
        using (var world = new World(application, new EmptyDrawingDevice { Size = new Vector2(1920, 1080) }, new ManualInputDevice()))
        using (var game = new Game(world, servers))
        {
            RunUntil(world, () => NylUiMgr.Instance.GetViewActive(LoginView));
            NylGameCore.Instance!.GetRegistered()!.QuickEnter!.Click();
            RunUntil(world, () => NylUiMgr.Instance.GetViewActive(LobbyView));
            Fill(world, servers.Local!.World, Gate.Instance.PlayerAvatar!);
            for (int i = 0; i < Openings; i++)
                Open(world, NylUiMgr.Instance);
        }
        user.Delete(recursive: true);
    }

    /// <summary>With one of everything, and equipment in the rest of the places.</summary>
    static void Fill(World world, GameWorld server, Avatar avatar)
    {
        var role = server.Roles.Find(avatar.Guid)!;
        lock (server.Sync)
            server.Belongings.Give(role, new Goods(Gems, 1000));
        avatar.DoBagEnlargeGrid(RoleBagType.BagNormal, activeAll: true);
        RunUntil(world, () => avatar.SelfbagInfo!.ItemList.Count == 120);
        lock (server.Sync)
        {
            var rows = server.Tables.Rows<Config_Props>();
            foreach (var row in rows.Concat(Enumerable.Repeat(rows.Where(Gear.IsWorn), 10).SelectMany(pieces => pieces)))
                server.Belongings.Give(role, new Goods(row.UID, 1));
        }
        RunUntil(world, () => !avatar.SelfbagInfo!.ItemList.Exists(item => item.IsNullItem()));
    }

    static void Open(World world, NylUiMgr views)
    {
        long start = Stopwatch.GetTimestamp();
        int frames = 0;
        views.Show(BagView);
        for (bool isFilled = false; !isFilled; frames++)
        {
            world.RunFrame(Frame);
            isFilled = views.GetViewActive(BagView) && views.GetViewTransform(BagView)!.Find("Panel/Shelf/Places/Grid")!.Object
                .GetComponentsBelow<Image>(includeInactive: false).Where(image => image.Object.Name == "Icon").ToList() is [_, ..] icons
                && icons.TrueForAll(icon => icon.Sprite != null);
        }
        Console.WriteLine($"{Stopwatch.GetElapsedTime(start).TotalMilliseconds:F0} ms and {frames} frames until the bag shows its things");
        views.Hide(BagView);
        RunUntil(world, () => views.GetViewTransform(BagView) == null);
    }

    static void RunUntil(World world, Func<bool> condition)
    {
        for (; !condition(); Thread.Sleep(1))
            world.RunFrame(Frame);
    }
}
