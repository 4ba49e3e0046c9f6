/*
 * Keeps the items that fallen monsters drop, room by room, until each is handed out. Scatter lays
 * them down when a foe falls in an adventure. A free item goes through Pick to a hero close
 * enough; a diced one waits for throws, and DecideIfThrown looks for a winner after a throw, when
 * the time is up and when a hero leaves. These ways, and ShareOut for what is left lying, end in
 * Hand, which removes the item, so a late request or timer finds nothing.
 */
using Oxnyl.Client;
using Q7GameMessage;
using Vector2 = System.Numerics.Vector2;

namespace Oxnyl.Server;

/// <summary>What the monsters of an adventure leave: for whoever walks up to it, or for the highest throw of those who were there.</summary>
public sealed class Loot : Feature
{
    const float Reach = 3;
    /// <summary>
    /// Serves both as the time shown to clients and as the delay of the timer that throws for the
    /// silent.
    /// </summary>
    const int DiceSeconds = 15;

    public Loot(GameWorld world)
        : base(world)
    {
        var battles = world.Feature<Battles>();
        // A fallen hero becomes null in the cast, and Scatter ignores him.
        battles.Begun += battle => battle.Fallen += (fallen, _) => Scatter(battle, fallen as Foe);
        battles.Entered += Show;
        // One who has gone must not hold up the dice of the rest. The copy is needed because a
        // decision removes the drop from the dictionary being walked.
        battles.Left += hero => hero.Battle.Room.Of<Drops>().Values.ToList().ForEach(drop => DecideIfThrown(hero.Battle, drop));
        battles.On<CC_PickDropItemReq>(MsgId.CcPickDropItem, Pick);
        battles.On<CC_DiceForDropItemReq>(MsgId.CcDiceForDropItem, Throw);
    }

    /// <summary>
    /// Listed once, as the goods are used twice: for the record of what the battle brought and for
    /// the delivery. An empty list does nothing.
    /// </summary>
    public void Give(Hero hero, params IEnumerable<Goods> goods)
    {
        if (goods.ToList() is not [_, ..] all)
            return;
        hero.Won.AddRange(all);
        World.Feature<MailFeature>().GiveOrSend(hero.Role, $"Found in the {hero.Battle.Room.Scene!.SceneName}", all);
    }

    /// <summary>Gives what still lies about to whoever stands nearest. False while dice are still to be thrown.</summary>
    public bool ShareOut(Battle battle)
    {
        var ground = battle.Room.Of<Drops>();
        // Copied because Hand removes entries. With no heroes left MinBy gives null, and the item
        // vanishes without an owner.
        foreach (var drop in ground.Values.Where(drop => !drop.IsDiced).ToList())
            Hand(battle, drop, battle.Heroes.MinBy(hero => Vector2.Distance(hero.Place, drop.Place)));
        // What remains can only be diced, and goes when its throws are decided.
        return ground.Count == 0;
    }

    /// <summary>
    /// Shows a newcomer what already lies there. He may see a diced item without having a throw, as
    /// its list of players was fixed when it fell.
    /// </summary>
    static void Show(Hero hero)
    {
        foreach (var drop in hero.Battle.Room.Of<Drops>().Values)
            hero.Role.Push(MsgId.CcDropItemSync, new CC_DropItemSync { DropItem = drop.Info });
    }

    void Scatter(Battle battle, Foe? foe)
    {
        if (foe == null || !Adventures.IsAdventure(battle) || Tables.Row<Config_DropGroup>(foe.Grade.DropId) is not { } group)
            return;
        foreach (var (_, goods) in World.Chance.Drops(group, Tables))
        {
            // Comes to rest 0.6 to 1.6 units from the foe, in a random direction, so that several
            // items do not lie in one heap.
            var place = Battle.Within(foe.Place + Course.Direction(World.Chance.Between(0, 360)) * World.Chance.Between(0.6f, 1.6f));
            var drop = new Drop(new PbDropItemInfo
            {
                Guid = World.NewGuid(),
                ItemId = goods.ItemId,
                ItemCount = (int)goods.Count,
                // Nobody throws dice against himself.
                PickType = (int)(group.PickType == ZqDropPickType.LuckyDicePick && battle.Heroes.Count < 2 ? ZqDropPickType.FreePick : group.PickType),
                SrcGuid = foe.Guid,
                BornPos = Ground.InSpace(foe.Place),
                FinalPos = Ground.InSpace(place),
            });
            // Filled in before the push below, so that clients learn who may throw and for how
            // long together with the item.
            if (drop.IsDiced)
            {
                drop.Info.CanPickGuids.AddRange(battle.Heroes.Select(hero => hero.Guid));
                drop.Info.EffectTime = DiceSeconds;
                Clock.After(TimeSpan.FromSeconds(DiceSeconds), () => ThrowForAll(battle, drop));
            }
            battle.Room.Of<Drops>()[drop.Info.Guid] = drop;
            battle.Room.Push(MsgId.CcDropItemSync, new CC_DropItemSync { DropItem = drop.Info });
        }
    }

    /// <summary>Two who walk up together both ask, so the second is told nothing.</summary>
    void Pick(Hero hero, CC_PickDropItemReq request)
    {
        // Covers an unknown or already taken item and one that is up for dice; the dead pick up
        // nothing either.
        if (hero.Battle.Room.Of<Drops>().GetValueOrDefault(request.ItemGuid) is not { IsDiced: false } drop || !hero.IsAlive)
            return;
        if (Vector2.Distance(hero.Place, drop.Place) > Reach)
            hero.Role.Player!.ShowError(BattleError.TooFar);
        else
            Hand(hero.Battle, drop, hero);
    }

    void Throw(Hero hero, CC_DiceForDropItemReq request)
    {
        // A free item has an empty list of players, so throwing for it is refused in the same way
        // as for one that is gone.
        if (hero.Battle.Room.Of<Drops>().GetValueOrDefault(request.ItemGuid) is not { } drop || !drop.Info.CanPickGuids.Contains(hero.Guid))
        {
            hero.Role.Player!.ShowError(BattleError.Gone);
            return;
        }
        ThrowOnce(hero, drop);
        DecideIfThrown(hero.Battle, drop);
    }

    void ThrowOnce(Hero hero, Drop drop)
    {
        // The first throw stands: a repeated request adds nothing and is not announced.
        if (drop.Throws.TryAdd(hero.Guid, World.Chance.Next(1, 101)))
        {
            hero.Battle.Room.Push(MsgId.CcDiceForDropItemSync,
                new CC_DiceForDropItemSync { ItemGuid = drop.Info.Guid, RoleGuid = hero.Guid, DiceNum = drop.Throws[hero.Guid] });
        }
    }

    void ThrowForAll(Battle battle, Drop drop)
    {
        // The timer is not cancelled when everybody throws early, so the item may be gone by now.
        if (!battle.Room.Of<Drops>().ContainsKey(drop.Info.Guid))
            return;
        // Afterwards nobody is without a throw, so the decision below goes through.
        drop.Players(battle).ForEach(hero => ThrowOnce(hero, drop));
        DecideIfThrown(battle, drop);
    }

    void DecideIfThrown(Battle battle, Drop drop)
    {
        var players = drop.Players(battle);
        // The check for dice must come first: a free item has no players, and TrueForAll is true
        // of an empty list. For a diced item that is wanted: once its players have all left, it is
        // cleared away without a winner.
        if (!drop.IsDiced || !players.TrueForAll(hero => drop.Throws.ContainsKey(hero.Guid)))
            return;
        // Throws of those who have left do not count. On a tie, as with 40, 77 and 77, the one who
        // comes first in the battle's list of heroes wins.
        var winner = players.MaxBy(hero => drop.Throws[hero.Guid]);
        battle.Room.Push(MsgId.CcDiceForDropItemResultSync, new CC_DiceForDropItemResultSync
        {
            ItemGuid = drop.Info.Guid,
            ItemId = drop.Info.ItemId,
            ItemCount = drop.Info.ItemCount,
            RoleGuid = winner?.Guid ?? 0,
            DiceNum = winner == null ? 0 : drop.Throws[winner.Guid],
        });
        Hand(battle, drop, winner);
    }

    void Hand(Battle battle, Drop drop, Hero? hero)
    {
        // Removed before anything is given, so that the same item cannot be handed out twice.
        battle.Room.Of<Drops>().Remove(drop.Info.Guid);
        if (hero != null)
            Give(hero, new Goods(drop.Info.ItemId, drop.Info.ItemCount));
        battle.Room.Push(MsgId.CcDropItemDisappear, new CC_DropItemDisappear { ItemGuid = drop.Info.Guid, PickPlayerGuid = hero?.Guid ?? 0 });
    }

    sealed record Drop(PbDropItemInfo Info)
    {
        public Dictionary<long, int> Throws { get; } = [];

        public bool IsDiced => Info.PickType == (int)ZqDropPickType.LuckyDicePick;

        /// <summary>
        /// Where it comes to rest, not where the foe fell; distances for picking up and sharing out
        /// go by this.
        /// </summary>
        public Vector2 Place => Ground.Flat(Info.FinalPos);

        /// <summary>Those who may throw for it and are still there.</summary>
        public List<Hero> Players(Battle battle) => battle.Heroes.FindAll(hero => Info.CanPickGuids.Contains(hero.Guid));
    }

    /// <summary>
    /// Keyed by the item's guid, the one that clients send back in their requests.
    /// </summary>
    sealed class Drops : Dictionary<long, Drop>;
}
