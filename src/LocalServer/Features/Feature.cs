using Google.Protobuf;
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

    /// <summary>Registers a request to the base server that has no reply: the common error tells of a refusal.</summary>
    protected void OnUnanswered<T>(MsgId id, Func<Role, T, Enum?> answer) where T : class, IMessage<T>, new() =>
        Base.On<T>(id, (call, request) => call.ShowIfRefused(answer(call.Role, request)));
}
