using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>
/// A subject's native share in the life of the game. Every class that derives from this is made once, as a manager of <see cref="NylSingle"/>, and called
/// in the order of <see cref="Order"/>. A feature that only talks between servers and scripts needs none.
/// </summary>
public abstract class GameFeature
{
    static readonly Type[] _kinds = [.. GameTypes.All.Where(type => type.IsSubclassOf(typeof(GameFeature)) && !type.IsAbstract)];

    public static IEnumerable<GameFeature> All => _kinds.Select(kind => (GameFeature)NylSingle.GetManager(kind)!).OrderBy(feature => feature.Order);

    public virtual int Order => 0;

    /// <summary>Its listeners on <see cref="EntityEventDispatcher"/>, which has one for each event.</summary>
    public virtual Dictionary<EntityEventType, Delegate> Listeners => [];

    /// <summary>The game begins: tables, pools and resources are there, views and scripts not yet.</summary>
    public virtual void OnGameStart() { }

    /// <summary>The game is back at the login, and another player may come.</summary>
    public virtual void OnLogOut() { }

    public virtual void OnGameEnd() { }
}
