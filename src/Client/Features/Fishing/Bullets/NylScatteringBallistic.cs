using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Takes a bullet along to each side. All three follow the locked fish, at every seat.</summary>
public sealed class NylScatteringBallistic : NylFishingBallistic
{
    const float SideStep = 0.8f, SideDegrees = 30;

    /// <summary>Counts its flights: a side bullet that comes late belongs to one that may be over.</summary>
    int flight;

    protected override bool Homes => true;

    public override void OnInit(int toward)
    {
        base.OnInit(toward);
        for (int side = 1; side >= -1; side -= 2)
        {
            GunAgent.Load(FishingBullet, (Main: this, flight, side, Id: FishingBullet),
                static (_, effect, wish) => wish.Main.Split(effect, wish.flight, wish.side, wish.Id));
        }
    }

    /// <summary>This alone begins the flight of a side bullet, which so does not split again.</summary>
    public override void OnNewInit(int toward)
    {
        flight++;
        Reset();
    }

    void Split(Transform effect, int forFlight, int side, int id)
    {
        if (IsPush || flight != forFlight)
        {
            new PooledEffect(id, effect).Return();
            return;
        }
        var outwards = new Vector2(Direction.Y, -Direction.X) * side;
        var (sin, cos) = MathF.SinCos(SideDegrees * Angles.ToRadians);
        var bullet = effect.Object.GetComponent<NylScatteringBallistic>()!;
        bullet.Launch(id, FishingHit, GunAgent.BatteryNode, Position.AsVector2() + outwards * SideStep, Direction * cos + outwards * sin);
        GunAgent.OnAppendBallistic(bullet);
    }
}
