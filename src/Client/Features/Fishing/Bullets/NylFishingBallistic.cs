using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>A bullet, on the root of its effect. It gathers speed, and the player's own follow the locked fish. Its gun moves it and finds what it hits.</summary>
public class NylFishingBallistic : Component
{
    /// <summary>The speed that it gains in a second.</summary>
    const float velocity = 5;

    /// <summary>World units a second.</summary>
    protected float speed;

    /// <summary>The fish that it has hit, by their ids.</summary>
    public HashSet<long> IgnoreTarget { get; } = [];

    public NylFishingGunAgent GunAgent { get; set; } = null!;

    /// <summary>The fish that was locked when it was fired, and its proxy.</summary>
    public NylUnit? lockFishing { get; set; }

    public Transform? LockTarget { get; set; }

    /// <summary>The effects of its net, and of itself.</summary>
    public int FishingHit { get; private set; }

    public int FishingBullet { get; private set; }

    /// <summary>After its last step, and before it.</summary>
    public Vector3 Position { get; private set; }

    public Vector3 LastPosition { get; private set; }

    public Vector2 Direction { get; private set; }

    /// <summary>It has gone back to the pool.</summary>
    public bool IsPush { get; private set; }

    protected virtual bool Homes => GunAgent.Oneself;

    /// <summary>Puts it at the start of its way, beneath its gun.</summary>
    public void Launch(int id, int net, Transform battery, Vector2 from, Vector2 direction)
    {
        (FishingBullet, FishingHit) = (id, net);
        Transform.Place(battery, from);
        Transform.SetAsFirst();
        Position = LastPosition = new Vector3(from, 0);
        Turn(direction);
    }

    /// <summary>It was fired.</summary>
    public virtual void OnInit(int toward) => Reset();

    /// <summary>It has joined its gun's bullets.</summary>
    public virtual void OnNewInit(int toward) { }

    public virtual void OnUpdate()
    {
        float seconds = World.Current.Time.Delta;
        OnAdjustToward(seconds);
        speed += seconds * velocity;
        Fly(seconds);
    }

    /// <summary>Whether it hurts a fish without touching it with its tip.</summary>
    public virtual bool OnHarm(in FishOutline fish) => false;

    public void OnPushBallistic()
    {
        IsPush = true;
        Unlock();
        new PooledEffect(FishingBullet, Transform).Return();
    }

    public void Unlock() => (lockFishing, LockTarget) = (null, null);

    protected void Reset()
    {
        IsPush = false;
        IgnoreTarget.Clear();
        speed = NylGameCommon.GetConstantConfValue(ZqConstantType.FishingBallisticSpeed);
    }

    protected void Fly(float seconds)
    {
        LastPosition = Position;
        Transform.Position = Position += new Vector3(Direction * (speed * seconds), 0);
    }

    void OnAdjustToward(float deltaTime)
    {
        if (Homes && LockTarget.Exists() && lockFishing.Exists() && lockFishing.IsAlive)
            Turn(TableRules.Home(Direction, (LockTarget.Position - Position).AsVector2(), deltaTime));
    }

    void Turn(Vector2 direction)
    {
        Direction = direction;
        Transform.Up = new Vector3(direction, 0);
    }
}
