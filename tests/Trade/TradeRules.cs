/*
 * Sets up a server with two connected players and gives trade tests their vocabulary: send a
 * request and read the answer, expect success or a refusal, compare gold, let time pass. The
 * server's log is gathered while a test runs and searched in OnEnded, so an exception logged by
 * the server fails even a test whose own checks have passed.
 */
using System.Collections.Concurrent;
using Google.Protobuf;
using Oxnyl.Client;
using Oxnyl.Server;
using Oxnyl.Tests.Bags;
using Q7GameMessage;
using Xunit;

namespace Oxnyl.Tests.Trade;

/// <summary>Two players on the wire, with 20,000 gold each, at a server whose clock stands at noon.</summary>
public abstract class TradeRules : ServerFixture
{
    protected const long FirstGold = 20_000;

    /// <summary>
    /// The queue is made here because the base constructor needs it before Logged can be set.
    /// </summary>
    protected TradeRules()
        : this([])
    {
    }

    TradeRules(ConcurrentQueue<string> log)
        : base(new() { Seed = 5, FirstGold = FirstGold, StoppedAt = new(2027, 1, 4, 12, 0, 0, TimeSpan.Zero), Log = log.Enqueue }) =>
        (Logged, Ann, Bob) = (log, Keep(new Owner(Server, "ann")), Keep(new Owner(Server, "bob")));

    protected ConcurrentQueue<string> Logged { get; }

    private protected Owner Ann { get; }

    private protected Owner Bob { get; }

    protected override void OnEnded() => Assert.DoesNotContain(Logged, line => line.Contains("Exception") || line.Contains("no answer"));

    /// <summary>
    /// Where several answers bear the id the last one counts; with none, the index throws.
    /// </summary>
    private protected static T Get<T>(Owner owner, MsgId id, IMessage request) where T : IMessage<T>, new() =>
        owner.Client.Do(id, request).All<T>(id)[^1];

    private protected static void Done(Owner owner, MsgId id, IMessage request) => Assert.Equal(0, owner.Ask(id, request));

    /// <summary>The refusal has its words, and the player owns what he did before.</summary>
    private protected static void Refused(Enum why, Owner owner, MsgId id, IMessage request)
    {
        string before = owner.True();
        // A tuple is built from left to right, so the second True() is read after the refusal.
        Assert.Equal((why.Ret(), before), (owner.Ask(id, request), owner.True()));
        Assert.Contains(owner.OnServer((world, _) => world.Tables.Rows<Config_Dict>()), text => text.Key == $"ErrCode{why.Ret()}" && text.IsShow);
    }

    /// <summary>What each has won or lost.</summary>
    protected (long Ann, long Bob) Gains() => (Ann.OnServer((_, role) => role.Gold) - FirstGold, Bob.OnServer((_, role) => role.Gold) - FirstGold);

    protected void Pass(TimeSpan time) => World.Hurry(time, time);
}
