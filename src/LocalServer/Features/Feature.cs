using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>
/// The server's half of a subject. Every class that derives from this is made once for each server, and its constructor registers its answers and the
/// world's events that it needs. It reads no table there: that would slow the game's start.
/// </summary>
public abstract class Feature(GameWorld world)
{
    protected GameWorld World { get; } = world;

    protected GameService Base => World.Base;

    protected GameService Cell => World.Cell;

    protected Tables Tables => World.Tables;

    protected Clock Clock => World.Clock;

    protected Roles Roles => World.Roles;

    protected Rooms Rooms => World.Rooms;

    protected Belongings Belongings => World.Belongings;

    /// <summary>So much of the gold that is played for.</summary>
    protected Goods Gold(long count) => Belongings.Money(ZqCurrencyType.GambleGold, count);

    protected Goods Gems(long count) => Belongings.Money(ZqCurrencyType.GambleGem, count);

    /// <summary>A feature's data about a role that begin anew each day.</summary>
    protected T Today<T>(Role role) where T : class, new() => role.Of<Daily<T>>().On(Clock.Day);

    sealed class Daily<T> where T : class, new()
    {
        (int Day, T? Data) _last;

        public T On(int day)
        {
            if (_last.Day != day)
                _last = (day, null);
            return _last.Data ??= new T();
        }
    }
}
