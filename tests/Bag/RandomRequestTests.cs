/*
 * Sends random requests from three players to one server and checks after each round that goods
 * balance and that clients and server agree. The requests come from the subclasses of
 * RandomRequests, found by reflection. Each round counts the goods, sends requests, settles every
 * client and counts again; Count and Sum turn the server's state into lists that can be compared.
 * The server's lock guards both the counting and the list of reported changes.
 */
using System.Collections.Concurrent;
using Oxnyl.Client;
using Oxnyl.Server;
using Q7GameMessage;
using Xunit;
using ServerWorld = Oxnyl.Server.GameWorld;

namespace Oxnyl.Tests.Bags;

public sealed class RandomRequestTests
{
    const int Rounds = 100, RequestsARound = 60;

    /// <summary>Rounds in which goods only move take turns with rounds in which all is allowed. Within a round the three do not wait for each other.</summary>
    [Fact]
    public async Task After_thousands_of_random_requests_each_client_knows_its_bag_and_no_goods_were_made_or_lost()
    {
        var log = new ConcurrentQueue<string>();
        await using var server = LocalServer.Start(new() { Seed = 12, StoppedAt = DateTimeOffset.UtcNow, Log = log.Enqueue });
        using Owner ann = new(server, "ann"), bob = new(server, "bob"), cyd = new(server, "cyd");
        Owner[] owners = [ann, bob, cyd];
        // The subjects share this one generator, and sorting them by name keeps each request at
        // the same index for the same seed.
        var (world, chance) = (server.World, new Random(12));
        var subjects = typeof(RandomRequests).Assembly.GetTypes().Where(type => type.IsSubclassOf(typeof(RandomRequests))).OrderBy(type => type.Name)
            .Select(type => (RandomRequests)Activator.CreateInstance(type)!).ToList();
        foreach (var subject in subjects)
        {
            (subject.Chance, subject.Owners) = (chance, owners);
            subject.Prepare(world);
        }
        Action<Owner>[] moving = [.. subjects.SelectMany(subject => subject.Moving)], all = [.. moving, .. subjects.SelectMany(subject => subject.Changing)];
        var (reported, served) = (new List<Goods>(), new HashSet<MsgId>());
        // Subscribed only after Prepare, so the starting goods are not reported as changes.
        lock (world.Sync)
            world.Belongings.Changed += (_, change) => reported.Add(change);

        for (int round = 0; round < Rounds; round++)
        {
            // Limits of a day come free again.
            world.Hurry(TimeSpan.FromHours(6), TimeSpan.FromHours(6));
            // Even rounds draw from all requests, odd ones only from those that move goods.
            var requests = round % 2 == 0 ? all : moving;
            // Clearing under the same lock as the count leaves no gap in which a change could be
            // counted twice or missed.
            var (held, kept) = Count(world, subjects, reported.Clear);
            for (int i = 0; i < RequestsARound; i++)
                requests[chance.Next(requests.Length)](owners[chance.Next(owners.Length)]);
            // The second time brings what the requests of the others have caused.
            foreach (var owner in owners.Concat(owners))
            {
                var heard = owner.Client.Settle();
                subjects.ForEach(subject => subject.Hear(owner, heard));
                served.UnionWith(heard.Select(message => message.Id));
            }

            List<Goods> changes = [];
            var (heldNow, keptNow) = Count(world, subjects, () => changes.AddRange(reported));
            // Covers bags and purses only. With 10 held and changes of -3 and +1, 8 must be left,
            // so a stone that goes into gear must be reported as -1.
            Assert.Equal(Sum(world, [.. held, .. changes]), Sum(world, heldNow));
            if (requests == moving)
                Assert.Equal(Sum(world, [.. held, .. kept]), Sum(world, [.. heldNow, .. keptNow]));
            // Compares text from the client's model with text from the server's, so a missed or
            // wrong sync message shows up here.
            Assert.All(owners, owner => Assert.Equal(owner.True(), owner.Known()));
            // A present must also vanish from the giver's client, or its guid would occur twice.
            Assert.Distinct(owners.SelectMany(owner => owner.Items).Select(item => item.ItemGuid));
        }

        // The expected subset comes first. Without this check the balances could hold merely
        // because requests were refused.
        Assert.Superset(new HashSet<MsgId>
        {
            MsgId.CcItemChangeSync, MsgId.CcBagEnlargeGrid, MsgId.CcEquipBagSendEquipOff, MsgId.CcDiamondMerge, MsgId.CcStoreLimitCountChange,
            MsgId.CcFashionDressChange, MsgId.CcSkillSyncAllToClient, MsgId.BcNewMailRecieved,
        }, served);
        Assert.DoesNotContain(log, line => line.Contains("Exception") || line.Contains("no answer"));
    }

    /// <summary>What all roles have in their bags and purses, and what the subjects keep.</summary>
    static (List<Goods> Held, List<Goods> Kept) Count(ServerWorld world, List<RandomRequests> subjects, Action meanwhile)
    {
        lock (world.Sync)
        {
            var items = world.Roles.All.SelectMany(role => world.Feature<BagFeature>().Of(role).All).ToList();
            Assert.All(items, item => Assert.InRange(item.Count, 1, item.Row.StackLimit));
            var money = world.Tables.Rows<Config_Props>().Where(row => world.Belongings.CurrencyOf(row.UID) != ZqCurrencyType.None)
                .SelectMany(row => world.Roles.All.Select(role => new Goods(row.UID, role[world.Belongings.CurrencyOf(row.UID)]))).ToList();
            Assert.DoesNotContain(money, goods => goods.Count < 0);
            meanwhile();
            // Both lists are filled before the lock is released, so no query runs later against
            // changed state.
            return ([.. items.Select(item => item.Goods), .. money], [.. subjects.SelectMany(subject => subject.Kept(world))]);
        }
    }

    /// <summary>Without experience, which turns into levels.</summary>
    static List<Goods> Sum(ServerWorld world, List<Goods> all)
    {
        lock (world.Sync)
        {
            // Dropping zero sums lets an item that was used up match one that is absent: 3 held
            // and -3 reported leave no entry. Sorting makes the lists comparable in order.
            return [.. all.GroupBy(goods => goods.ItemId, (id, same) => new Goods(id, same.Sum(goods => goods.Count)))
                .Where(goods => goods.Count != 0 && world.Belongings.CurrencyOf(goods.ItemId) != ZqCurrencyType.Exp).OrderBy(goods => goods.ItemId)];
        }
    }
}
