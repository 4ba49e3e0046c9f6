using Google.Protobuf;
using Oxnyl.Server;
using Q7GameMessage;
using ServerWorld = Oxnyl.Server.GameWorld;

namespace Oxnyl.Tests.Bags;

/// <summary>A subject's share of the random requests. Every class that derives from this takes part in <see cref="RandomRequestTests"/>.</summary>
abstract class RandomRequests
{
    public Random Chance { get; set; } = null!;

    public IReadOnlyList<Owner> Owners { get; set; } = [];

    /// <summary>Requests that only move goods: among bags, players and those who keep them. The sum of each kind stays.</summary>
    public abstract IEnumerable<Action<Owner>> Moving { get; }

    /// <summary>Requests that make goods or use them up, fees included. The sums change by what the server reports.</summary>
    public abstract IEnumerable<Action<Owner>> Changing { get; }

    /// <summary>The goods that the subject keeps outside bags and purses. The server's lock is held.</summary>
    public abstract IEnumerable<Goods> Kept(ServerWorld world);

    /// <summary>Lets the subject ready its players before the first request.</summary>
    public virtual void Prepare(ServerWorld world) { }

    /// <summary>Is shown all that a player has been sent.</summary>
    public virtual void Hear(Owner owner, Server.Heard heard) { }

    protected T OneOf<T>(params IReadOnlyList<T> choices) => choices[Chance.Next(choices.Count)];

    /// <summary>Mostly a small one, and now and then one that cannot be.</summary>
    protected int Amount() => Chance.Next(6) > 0 ? Chance.Next(1, 4) : OneOf(0, -1, -5, 99, 1000, int.MaxValue, int.MinValue);

    /// <summary>Mostly one of his own that is wanted; else any of anybody's, or none at all.</summary>
    protected long ItemOf(Owner owner, Func<ZqNetWork.ItemInfo, bool>? wanted = null)
    {
        var items = Chance.Next(8) > 0 ? owner.Items.Where(wanted ?? (_ => true)) : OneOf(Owners).Items;
        return OneOf([0, .. items.Select(item => item.ItemGuid)]);
    }

    /// <summary>A request to his avatar, which now and then goes out twice.</summary>
    protected Action<Owner> Call(MsgId id, Func<Owner, IMessage> make) => owner =>
    {
        var request = make(owner);
        for (int times = Chance.Next(8) > 0 ? 1 : 2; times > 0; times--)
            owner.Client.Call(id, request);
    };
}
