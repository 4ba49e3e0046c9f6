using System.Numerics;
using System.Runtime.CompilerServices;
using Oxnyl.Client;
using Oxnyl.Desktop;
using Oxnyl.Engine;
using Oxnyl.Server;
using Xunit;
using static Oxnyl.Tests.ClientFixture;

namespace Oxnyl.Tests.Fishing;

/// <summary>A player at a table. The server's clock goes with the game's frames; its pond is empty unless it is asked to be lively.</summary>
public sealed class TableFixture : IDisposable
{
    public const int TableView = NylFishingScene.TableView;
    public const int Reef = 1, Canyon = 2;
    public const int Clownfish = 1027, Snapper = 5027, Manta = 7027, Leviathan = 8027;

    readonly float _frame;

    /// <param name="room">The number of its card in the lobby.</param>
    /// <param name="seat">As the server counts them.</param>
    /// <param name="hasLine">Lays <see cref="Line"/>.</param>
    public TableFixture(int room = Reef, int seat = 0, bool isLively = false, bool isContrary = false, Settings? window = null, bool hasLine = false)
    {
        _frame = window == null ? 1 / 60f : 1 / 30f;
        Game = new ClientFixture(window, server: new ServerOptions { StoppedAt = DateTimeOffset.UnixEpoch.AddYears(56), Seed = 7 }, isSeen: window != null);
        if (isContrary)
            Contrariness.Begin(Game.Server.World);
        try
        {
            Line = hasLine ? Game.LayLine() : null;
            Game.Await(LoginView);
            Game.EnterLobby();
            Game.OnServer((world, role) => Prepare(world, role, seat, isLively));
            Game.RunUntil(() => Me.Level > 1);
            Enter(room);
        }
        catch
        {
            Game.Dispose();
            throw;
        }
    }

    public ClientFixture Game { get; }

    /// <summary>Leads to the server.</summary>
    public ServerLine? Line { get; }

    public static ZqNetWork.Avatar Me => ZqNetWork.Gate.Instance.PlayerAvatar!;

    public static NylFishingShooting? Table => Views.GetViewTransform(TableView)?.Object.GetComponentBelow<NylFishingShooting>();

    public static NylFishingGunAgent Gun => Table!.FishingGunAgent.Single(seat => seat.Oneself);

    public static string GoldText => Find($"Seats/Seat{Array.IndexOf(Table!.FishingGunAgent, Gun) + 1}/Taken/Plate/Gold").Object.GetComponent<Text>()!.Content;

    public static Transform Find(string path) => Views.GetViewTransform(TableView)!.Find(path)!;

    /// <summary>The effects of the pool that are out and shown, by their ids.</summary>
    public static List<int> Shown() => Views.CanvasTrans!.Object.GetComponentsBelow<NylEffectPoolController>()
        .FindAll(effect => effect.Active).ConvertAll(effect => int.Parse(effect.Name));

    /// <summary>Where the scene's camera shows a fish, in pixels.</summary>
    public static Vector2 PixelOf(NylUnit fish) => NylCamController.Instance!.mCam.WorldToPixels(fish.NetPosition);

    public void Enter(int room)
    {
        Game.Click(Lobby, $"Rooms/Room{room}");
        Game.RunUntil(() => Table?.FishingGunAgent.Any(gun => gun.Oneself) == true && Find("LuckyBag").Object.IsActive && Shown().Count >= 2);
    }

    public void Leave()
    {
        Game.Click(TableView, "Leave");
        Game.RunUntil(() => Views.GetViewActive(Lobby) && NylGameCore.Instance!.SceneMgr.IsLoadOver);
    }

    public void OnServer(Action<Oxnyl.Server.GameWorld, Seat> action) => Game.OnServer((world, role) => action(world, role.Of<Angler>().Seat!));

    public T OnServer<T>(Func<Oxnyl.Server.GameWorld, Seat, T> action)
    {
        T result = default!;
        Game.OnServer((world, role) => result = action(world, role.Of<Angler>().Seat!));
        return result;
    }

    /// <summary>A fish that stands still, so far from the middle of the pond along the ground.</summary>
    /// <param name="pays">How many bets. The less, the sooner it is caught; by default it never is.</param>
    public NylUnit AddFish(int kind, float x, float z, int pays = 1_000_000_000)
    {
        long guid = OnServer((world, seat) => seat.Table.Pond.Add(
            new Species(world.Tables.Row<Config_MonsterBasis>(kind)!, pays, pays), new Course(Pond.Middle + new Vector2(x, z), 90), 0).Guid);
        RunUntil(() => NylFactoryMgr.GetUnitByGuid(guid) is { } fish && Table!.FishAgentMap.ContainsKey(fish) && fish.Transform.LocalScale.X >= 1);
        return NylFactoryMgr.GetUnitByGuid(guid)!;
    }

    public void RunFrame()
    {
        Game.Server.World.Hurry(TimeSpan.FromSeconds(_frame));
        Game.RunFrame();
    }

    public void Run(float seconds)
    {
        for (float time = 0; time < seconds - 1e-4f; time += _frame)
            RunFrame();
    }

    public void RunUntil(Func<bool> condition, [CallerArgumentExpression(nameof(condition))] string what = "") => Game.RunUntil(() =>
    {
        if (condition())
            return true;
        Game.Server.World.Hurry(TimeSpan.FromSeconds(_frame));
        return false;
    }, what);

    /// <summary>A short press: one shot.</summary>
    public void Tap(Vector2 pixel)
    {
        Run(0.25f);
        Game.Input.Point(pixel, true);
        RunFrame();
        Game.Input.Point(pixel, false);
        RunFrame();
    }

    /// <summary>Gives the player a gun, and waits until it stands.</summary>
    public void Mount(int gun)
    {
        OnServer((world, seat) => world.Belongings.Give(seat.Role, new Goods(world.Tables.Row<Config_FishGun>(gun)!.ItemId, 1)));
        Me.OnSwitchGun(gun);
        RunUntil(() => Gun.FishingGun == gun && Shown().Contains(Config_FishGun.GetData(gun)!.GunPrefab));
    }

    /// <summary>Waits until the server has heard all that was sent, and the client all that it answered.</summary>
    public void Settle()
    {
        RunUntil(() => Gun.Bullets.Count == 0);
        Game.AwaitAnswers();
    }

    public void Dispose()
    {
        var errors = Game.Errors;
        Game.Dispose();
        Assert.True(errors.Count == 0, string.Join('\n', errors));
    }

    static void Prepare(Oxnyl.Server.GameWorld world, Role role, int seat, bool isLively)
    {
        world.Belongings.Give(role, world.Belongings.Money(Q7GameMessage.ZqCurrencyType.Exp, 5000));
        world.Feature<TableGuests>().AreWelcome = isLively;
        foreach (var rules in world.Tables.Rows<Config_CopyType>().Where(_ => !isLively))
            world.Tables.Set(new Config_MonsterGroup { UID = rules.UID, MemberConfig = new() { Unit = [] } });
        var rooms = world.Feature<FishingRooms>();
        world.Rooms.Arriving += _ =>
        {
            if (role.Of<Angler>().Seat?.Table is not { } table)
                return;
            rooms.Stand(role);
            rooms.Sit(role, table, seat);
        };
    }
}
