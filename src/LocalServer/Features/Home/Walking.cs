using Oxnyl.Client;
using Q7GameMessage;
using Vector2 = System.Numerics.Vector2;

namespace Oxnyl.Server;

/// <summary>Where players appear on a plot, and their walks there.</summary>
public sealed class Walking : HomeFeature
{
    /// <summary>From the middle; well beyond the rim of a plot.</summary>
    const float Farthest = 20;

    static readonly Vector2 _door = new(0, 1.8f);

    public Walking(GameWorld world)
        : base(world)
    {
        Cell.OnIn<CharacterRunReq>(IsPlot, MsgId.CcCharacterRun, Run);
        Rooms.Arriving += Arrive;
        Rooms.Leaving += Leave;
    }

    /// <summary>A role gives up what he was doing: he walks off, leaves, or begins something else.</summary>
    public event Action<Role>? Stirred;

    /// <summary>Where he is to appear when his scene has loaded; at the door for none.</summary>
    public static void ArriveAt(Role role, Vector3? place) => role.Of<Arrival>().At = Ground.Flat(place) is var at && Plot.Holds(at, 0) ? at : null;

    public void Stir(Role role) => Stirred?.Invoke(role);

    static bool IsPlot(Room room) => room.Scene?.SceneType is ZqSceneType.LandScene or ZqSceneType.CustomSceneEdit or ZqSceneType.CustomSceneFight;

    /// <summary>Those who come later stand beside the first.</summary>
    static void Arrive(Player player)
    {
        if (!IsPlot(player.Room!))
            return;
        var (role, before) = (player.Role!, player.Room!.Players.Count);
        var at = role.Of<Arrival>().At ?? _door + new Vector2((before + 1) / 2 * (before % 2 == 0 ? 1.3f : -1.3f), 0);
        (role.Place, role.Direction) = (at, 180);
        role.Of<Arrival>().At = null;
    }

    void Leave(Player player)
    {
        if (!IsPlot(player.Room!))
            return;
        var role = player.Role!;
        Stir(role);
        (role.Place, role.Direction, role.Run) = (default, 0, null);
    }

    void Run(Call call, CharacterRunReq request)
    {
        // The others' clients would follow it: far off the plot, at any pace, or to where nothing can be drawn.
        var place = request.Postion ?? call.Role.Position;
        if (request.Direction is not { } way || !(way.X * way.X + way.Y * way.Y + way.Z * way.Z < 1.1f)
            || !(Ground.Flat(place).Length() + Math.Abs(place.Y) < Farthest))
            return;
        if (request.Run)
            Stir(call.Role);
        var run = new CharacterRunResp { Direction = way, Postion = place, Run = request.Run, MoveMode = ZqMoveMode.Run };
        // The runner himself learns his pace from it.
        call.Role.Room!.PushTo(call.Role.Guid, MsgId.CcCharacterRun, run);
        call.Role.Run = request.Run ? run : null;
    }

    sealed class Arrival
    {
        public Vector2? At { get; set; }
    }
}
