/*
 * Keeps the dresses a role owns for a time, and which one he wears on each part. A dress is gained
 * by using its item: UseItem passes the item to ItemUseFeature, which calls Activate back through
 * its Effects. Activate stores the dress and starts a timer that ends in RunOut. All state lies in
 * the role's Wardrobe; changes in what is worn go to the room, and the list of owned dresses to
 * the role himself.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Dresses. Each has the id of the item that activates it, and lasts for the days of that item's event; another one adds as many.</summary>
public sealed class FashionFeature : Feature
{
    public FashionFeature(GameWorld world)
        : base(world)
    {
        world.Feature<ItemUseFeature>().Effects[ZqItemEventType.GetSuit] = Activate;
        Cell.OnUnanswered<CC_FashionDressActiveReq>(MsgId.CcFashionDressActive, (role, request) => UseItem(role, request.DressId));
        Cell.OnUnanswered<CC_FashionDressOnReq>(MsgId.CcFashionDressOn, (role, request) => PutOn(role, request.DressId));
        Cell.OnUnanswered<CC_FashionDressOffReq>(MsgId.CcFashionDressOff, (role, request) => TakeOff(role, request.DressId));
        Roles.LoggedIn += TellAll;
        Rooms.Entered += Introduce;
    }

    /// <summary>What he wears, for the records that show a role to others.</summary>
    public static IEnumerable<PbFashionDressOnRoleInfo> WornBy(Role role) =>
        role.Of<Wardrobe>().Worn.Select(worn => new PbFashionDressOnRoleInfo { PartType = (int)worn.Key, DressId = worn.Value });

    Enum? UseItem(Role role, int dressId)
    {
        if (World.Feature<BagFeature>().Of(role).Normal.Items.FirstOrDefault(item => item.Id == dressId) is not { } item)
            return GameError.NoSuchItem;
        // Only items whose event gives a dress may be used by this request; others are refused
        // before anything is spent.
        bool isDress = Tables.Row<Config_UseItemEvent>(item.Row.PropsEvent)?.ItemEventType == ZqItemEventType.GetSuit;
        return isDress ? World.Feature<ItemUseFeature>().Use(role, item, 1) : BagError.NoSuchDress;
    }

    void Activate(Role role, Item item, Config_UseItemEvent use)
    {
        var dresses = role.Of<Wardrobe>().Dresses;
        var life = TimeSpan.FromDays(use.Param2);
        // A renewal counts from the old end and not from now: 7 more days on a dress with 2 left
        // make 9, and Renewals goes from 0 to 1. The first activation also takes the part from the
        // event.
        var dress = dresses[item.Id] = dresses.TryGetValue(item.Id, out var owned)
            ? owned with { Renewals = owned.Renewals + 1, End = owned.End + life }
            : new Dress(item.Id, (ZqPartType)use.Param, 0, Clock.Now + life);
        // Each activation starts a timer for its own version of the dress. Timers of earlier
        // versions keep running and are sorted out in RunOut.
        Clock.After(dress.End - Clock.Now, () => RunOut(role, dress));
        role.Tell(MsgId.CcFashionDressChange, new CC_FashionDressChangeSync { PartType = (int)dress.Part, ChangeDress = Record(dress) });
    }

    void RunOut(Role role, Dress dress)
    {
        var wardrobe = role.Of<Wardrobe>();
        // Dresses compare by value. After a renewal the stored one has another End and Renewals,
        // so the older timer stops here and only the latest removes the dress.
        if (wardrobe.Dresses.GetValueOrDefault(dress.Id) != dress)
            return;
        // TakeOff must come before the removal, because it looks the dress up among those owned.
        // If the dress is not worn it refuses, which does not matter here.
        TakeOff(role, dress.Id);
        wardrobe.Dresses.Remove(dress.Id);
        if (wardrobe.LastMount == dress.Id)
            wardrobe.LastMount = 0;
        TellAll(role);
    }

    static Enum? PutOn(Role role, int dressId)
    {
        var wardrobe = role.Of<Wardrobe>();
        if (!wardrobe.Dresses.TryGetValue(dressId, out var dress))
            return BagError.NoSuchDress;
        // One dress is worn on each part, so this replaces the one before without a separate
        // message.
        wardrobe.Worn[dress.Part] = dressId;
        if (dress.Part == ZqPartType.Mount)
            role.Tell(MsgId.CcFashionDressLastMount, new CC_FashionDressLastMountSync { LastMountId = wardrobe.LastMount = dressId });
        TellWorn(role, [new() { PartType = (int)dress.Part, DressId = dressId }]);
        return null;
    }

    static Enum? TakeOff(Role role, int dressId)
    {
        var wardrobe = role.Of<Wardrobe>();
        // The dress must be the one worn on its part; owning it is not enough.
        if (!wardrobe.Dresses.TryGetValue(dressId, out var dress) || wardrobe.Worn.GetValueOrDefault(dress.Part) != dressId)
            return BagError.NoSuchDress;
        wardrobe.Worn.Remove(dress.Part);
        // With no DressId set, the record says that the part is bare.
        TellWorn(role, [new() { PartType = (int)dress.Part }]);
        return null;
    }

    static void TellWorn(Role role, IEnumerable<PbFashionDressOnRoleInfo> parts)
    {
        var change = new CC_FashionDressOnRoleChanegSync { ChangeDress = { parts } };
        if (change.ChangeDress.Count > 0)
            role.TellRoom(MsgId.CcFashionDressOnRoleChange, change);
    }

    /// <summary>The record of a player in a room has no place for dresses.</summary>
    static void Introduce(Player player)
    {
        // Both directions are needed: the room learns what the newcomer wears, and he learns it of
        // each player who wears anything. Those messages go out one by one under the other role's
        // guid, since they name no wearer themselves.
        TellWorn(player.Role!, WornBy(player.Role!));
        foreach (var other in player.Room!.Players.Where(other => other != player && WornBy(other.Role!).Any()))
            player.PushTo(other.Role!.Guid, MsgId.CcFashionDressOnRoleChange, new CC_FashionDressOnRoleChanegSync { ChangeDress = { WornBy(other.Role) } });
    }

    void TellAll(Role role) => role.Tell(MsgId.CcFashionDressAllInfo, new CC_FashionDressAllInfoSync
    {
        LastMountId = role.Of<Wardrobe>().LastMount,
        DressData =
        {
            role.Of<Wardrobe>().Dresses.Values.GroupBy(dress => dress.Part)
                .Select(part => new PbFashionDressPartInfo { PartType = (int)part.Key, DressList = { part.Select(Record) } }),
        },
    });

    /// <summary>
    /// The remaining time is worked out when the record is made, so a record should be sent at once
    /// and not kept.
    /// </summary>
    PbFashionDressInfo Record(Dress dress) => new() { DressId = dress.Id, RenewTimes = dress.Renewals, RemainTime = (dress.End - Clock.Now).TotalSeconds };

    sealed record Dress(int Id, ZqPartType Part, int Renewals, DateTimeOffset End);

    sealed class Wardrobe
    {
        public Dictionary<int, Dress> Dresses { get; } = [];

        /// <summary>
        /// An id here must also be a key of Dresses; RunOut keeps to this by taking off first.
        /// </summary>
        public Dictionary<ZqPartType, int> Worn { get; } = [];

        public int LastMount { get; set; }
    }
}
