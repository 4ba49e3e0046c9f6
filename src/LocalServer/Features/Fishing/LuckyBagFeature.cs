using Oxnyl.Client;

namespace Oxnyl.Server;

/// <summary>
/// Bags of gold that fill with a day's time at the fishing tables. They have no messages of their own: the table's scripts ask with commands, and are
/// told "seconds played, bags opened, gold that was in this one".
/// </summary>
public sealed class LuckyBagFeature : Feature
{
    public const int Ask = 210, Open = 211;

    public LuckyBagFeature(GameWorld world)
        : base(world)
    {
        var commands = world.Feature<ScriptRequests>().Commands;
        commands.Add(Ask, (role, _) => Answer(null, BagsOf(role)));
        commands.Add(Open, (role, _) => Answer(OpenNext(role, BagsOf(role), out long gold), BagsOf(role), gold));
        Rooms.Entered += player => BagsOf(player.Role!).Since = FishingRooms.IsTable(player.Room!) ? Clock.Now : null;
        Rooms.Leaving += player => BagsOf(player.Role!).Since = null;
    }

    static (Enum?, string) Answer(Enum? refusal, Bags bags, long gold = 0) => (refusal, $"{(int)bags.Played.TotalSeconds},{bags.Opened},{gold}");

    Enum? OpenNext(Role role, Bags bags, out long gold)
    {
        gold = 0;
        if (Tables.Rows<Config_LuckyBag>().ElementAtOrDefault(bags.Opened) is not { } bag)
            return GameError.AlreadyCollected;
        if (bags.Played.TotalSeconds < bag.OnlineTime)
            return GameError.TooSoon;
        int count = World.Chance.Weighted(bag.DropItemList.DropItem, drop => drop.Weight).Count;
        if (Belongings.Give(role, Gold(count)) is { } refusal)
            return refusal;
        (gold, bags.Opened) = (count, bags.Opened + 1);
        return null;
    }

    /// <summary>With the time up to now counted. Each day brings new ones.</summary>
    Bags BagsOf(Role role)
    {
        var bags = role.Of<Bags>();
        if (bags.Since is { } since)
            (bags.Played, bags.Since) = (bags.Played + (Clock.Now - since), Clock.Now);
        if (bags.Day != Clock.Day)
            (bags.Day, bags.Played, bags.Opened) = (Clock.Day, TimeSpan.Zero, 0);
        return bags;
    }

    sealed class Bags
    {
        public int Day, Opened;
        public TimeSpan Played;

        /// <summary>Up to when the time at the present table is counted; none elsewhere.</summary>
        public DateTimeOffset? Since;
    }
}
