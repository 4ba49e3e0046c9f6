using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>An object of the effect pool, with the id under which it goes back.</summary>
public readonly record struct PooledEffect(int Id, Transform? Transform)
{
    public void Return()
    {
        if (Transform.Exists())
            TableEffects.Pools.Push<NylEffectPool>(Id, Transform);
    }
}

/// <summary>Whoever asks for effects. They may arrive some frames later, when they are not wanted any more.</summary>
public interface IEffectUser
{
    /// <summary>Changes whenever all that was asked for so far has lost its use.</summary>
    int Sitting { get; }
}

/// <summary>Takes the table's effects from the pool. Twenty shots a second do so, and leave no garbage.</summary>
public static class TableEffects
{
    internal static NylPoolMgr Pools => NylSingle.GetSingle<NylPoolMgr>()!;

    /// <summary>Hands the effect over when it is there; if its user has gone or moved on by then, it goes straight back.</summary>
    public static void Load<TUser, TState>(this TUser user, int id, TState state, Action<TUser, Transform, TState> arrived)
        where TUser : Component, IEffectUser => Request<TUser, TState>.Start(user, id, state, arrived);

    /// <summary>Hangs an effect, which is made in world units, among the objects of the canvas.</summary>
    public static void Place(this Transform effect, Transform parent, Vector2 position, float size = 1)
    {
        effect.SetParent(parent, keepWorldPose: false);
        effect.LocalScale = new Vector3(size / parent.WorldScale.X);
        effect.Position = new Vector3(position, 0);
        effect.Rotation = Quaternion.Identity;
    }

    /// <summary>Gold has two looks: the player's own, and the others'.</summary>
    public static void ShowOwner(this Transform effect, bool isMaster)
    {
        ZqEngineTools.SetActive(effect.Find("master"), isMaster);
        ZqEngineTools.SetActive(effect.Find("target"), !isMaster);
    }

    sealed class Request<TUser, TState>
        where TUser : Component, IEffectUser
    {
        static readonly Stack<Request<TUser, TState>> free = new();

        readonly Action<Transform?> deliver;
        (TUser User, int Sitting, int Id, TState State, Action<TUser, Transform, TState> Arrived) wish;

        Request() => deliver = Deliver;

        public static void Start(TUser user, int id, TState state, Action<TUser, Transform, TState> arrived)
        {
            var request = free.TryPop(out var kept) ? kept : new Request<TUser, TState>();
            request.wish = (user, user.Sitting, id, state, arrived);
            Pools.Load<NylEffectPool, Transform>(id, request.deliver);
        }

        void Deliver(Transform? effect)
        {
            var (user, sitting, id, state, arrived) = wish;
            wish = default;
            free.Push(this);
            if (!effect.Exists())
                return;
            if (user.Exists() && user.Sitting == sitting)
                arrived(user, effect, state);
            else
                Pools.Push<NylEffectPool>(id, effect);
        }
    }
}
