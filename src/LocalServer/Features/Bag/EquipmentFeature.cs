/*
 * Handles requests to wear, strengthen, refine and set stones into equipment, and keeps the role's
 * attributes in step with what is worn. A request about one piece goes through On, which finds the
 * piece, runs the work and, if nothing was refused, calls Settle before it replies. Settle
 * compares the worn pieces with the role's Outfit, tells the client the differences, and replaces
 * the bonuses added last time by the present ones. Work that changes a piece must therefore end in
 * Settle; Swap, which is registered without On, calls it itself.
 */
using Google.Protobuf;
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Wearing equipment and working on it, whether it is worn or lies in the bag. What is worn adds to the role's attributes.</summary>
public sealed class EquipmentFeature : Feature
{
    readonly BagFeature _bags;

    public EquipmentFeature(GameWorld world)
        : base(world)
    {
        _bags = world.Feature<BagFeature>();
        On<CC_PlayerDoEquipOnReq>(MsgId.CcEquipBagEquipOn, m => m.Itemguid, (role, piece, _) => PutOn(role, piece));
        On<CC_PlayerDoEquipOffReq>(MsgId.CcEquipBagEquipOff, m => m.Itemguid, (role, piece, _) => TakeOff(role, piece));
        On<CC_EquipStrengthenReq>(MsgId.CcEquipStrengthen, m => m.Itemguid, (role, piece, m) => Strengthen(role, piece.Gear!, m.Level));
        On<CC_EquipRefiningNormalAttrReq>(MsgId.CcEquipRefiningNormalAttr, m => m.Itemguid, (role, piece, _) => Refine(role, piece, piece.Gear!.RefineMain));
        On<CC_EquipRefiningAllEntryReq>(MsgId.CcEquipRefiningAllEntry, m => m.Itemguid, (role, piece, _) => Refine(role, piece, piece.Gear!.RefineEntries));
        // The cast to uint refuses negative indexes with the same comparison: -1 becomes
        // 4294967295. With 3 entries only 0 to 2 pass, so RefineEntry and the later KeepRefined
        // can rely on the index.
        On<CC_EquipRefiningSingleEntryReq>(MsgId.CcEquipRefiningSingleEntry, m => m.Itemguid, (role, piece, m) =>
            (uint)m.Index < piece.Gear!.Entries.Length ? Refine(role, piece, chance => piece.Gear.RefineEntry(m.Index, chance)) : BagError.Outdated);
        On<CC_EquipRefiningReplaceReq>(MsgId.CcEquipRefiningReplace, m => m.Itemguid,
            (_, piece, m) => piece.Gear!.KeepRefined((AttributeSrcType)m.Type) ? null : BagError.NothingRefined);
        On<CC_EquipDiamondInsetReq>(MsgId.CcEquipDiamondInsert, m => m.Itemguid, (role, piece, m) => ChangeStone(role, piece, m.InsetDiamondid, null));
        On<CC_EquipDiamondSplitReq>(MsgId.CcEqupDiamondSplit, m => m.Itemguid, (role, piece, m) => ChangeStone(role, piece, null, m.SplitDiamondid));
        On<CC_EquipDiamondReplaceReq>(MsgId.CcEqupDiamondReplace, m => m.Itemguid,
            (role, piece, m) => ChangeStone(role, piece, m.InsetDiamondid, m.SplitDiamondid));
        Cell.OnUnanswered<CC_EquipStrengthenSwapReq>(MsgId.CcEquipStrengthenSwap, (role, m) => Swap(role, m.Item1Guid, m.Item2Guid));
        // Merge sends its own reply when it succeeds, so only its refusal is left to handle here.
        // It changes loose stones and no worn piece, and needs no Settle.
        Cell.On<CC_DiamendMergeReq>(MsgId.CcDiamondMerge, (call, m) => call.ShowIfRefused(Merge(call, m.DiamondId)));
        Roles.LoggedIn += role =>
        {
            // With Told empty, Settle reports every worn piece to the client that has just logged
            // in. Bonuses must stay: they are still contained in the attributes, and Settle
            // subtracts them before adding the present ones.
            role.Of<Outfit>().Told.Clear();
            Settle(role, isNews: false);
        };
    }

    /// <summary>Registers a request about one piece.</summary>
    void On<T>(MsgId id, Func<T, long> guidOf, Func<Role, Item, T, Enum?> work) where T : class, IMessage<T>, new() => Cell.On<T>(id, (call, request) =>
    {
        // The work runs only with a piece that was found, and null from it means success. Settling
        // comes before the reply, so the changes are sent ahead of the result.
        var refusal = Piece(call.Role, guidOf(request)) is { } piece ? work(call.Role, piece, request) : BagError.NoEquipment;
        if (refusal == null)
            Settle(call.Role);
        call.ReplyResult(refusal);
    });

    /// <summary>
    /// Searches what is worn and then the normal bag, so a piece in the warehouse is not found. The
    /// test for Gear is what lets the handlers write piece.Gear! without checking again.
    /// </summary>
    Item? Piece(Role role, long guid) =>
        _bags.Of(role).Worn.Values.Concat(_bags.Of(role).Normal.Items).FirstOrDefault(item => item.Guid == guid && item.Gear != null);

    Enum? PutOn(Role role, Item piece)
    {
        var own = _bags.Of(role);
        if (own.Worn.ContainsValue(piece))
            return BagError.Outdated;
        if (role.Level < piece.Row.NeedLevel)
            return BagError.LevelTooLow;
        // The new piece leaves the bag before the old one goes in, so changing one for the other
        // takes no additional place. ItemSmall is the slot: one piece is worn for each value.
        own.Normal.Remove(piece);
        if (own.Worn.Remove(piece.Row.ItemSmall, out var before))
            own.Normal.Add(before);
        own.Worn[piece.Row.ItemSmall] = piece;
        return null;
    }

    Enum? TakeOff(Role role, Item piece)
    {
        var own = _bags.Of(role);
        if (!own.Worn.ContainsValue(piece))
            return BagError.Outdated;
        // Unlike a change of pieces, taking one off needs a place in the bag, so room is checked
        // before anything moves.
        if (!_bags.HasRoom(role, piece))
            return GameError.BagFull;
        own.Worn.Remove(piece.Row.ItemSmall);
        own.Normal.Add(piece);
        return null;
    }

    /// <summary>Each level costs the gold of its row, and as many shards as its number.</summary>
    Enum? Strengthen(Role role, Gear gear, int level)
    {
        if (level > Tables.Value(BagConstant.MostStrength))
            return BagError.HighestLevel;
        // A level already reached is refused. This also keeps the count of steps below at 1 or
        // more.
        if (level <= gear.Strength)
            return BagError.Outdated;
        // The steps paid for are those above the present level. From 3 to 5 they are 4 and 5: the
        // gold of rows 4 and 5, and 4 + 5 = 9 of the strengthening item. Payment is taken for all
        // steps together.
        var price = Enumerable.Range(gear.Strength + 1, level - gear.Strength).SelectMany(step => new[]
        {
            Gold(Tables.Row<Config_Exp>(step)!.ItemLevelExp),
            new Goods(Tables.Value(BagConstant.StrengthenItem), step),
        });
        if (Belongings.Take(role, price) is { } refusal)
            return refusal;
        // The practice is the number of levels gained, so it must be counted before Strength is
        // overwritten.
        World.Feature<LifeSkillFeature>().Practise(role, LifeSkill.Smithing, level - gear.Strength);
        gear.Strength = level;
        return null;
    }

    /// <summary>
    /// Only the levels change places, and nothing is paid. The points they bring depend on the
    /// piece: strength 5 is worth 2 * 5 * 2 = 20 on a piece of item level 2, and 40 on one of level
    /// 4.
    /// </summary>
    Enum? Swap(Role role, long firstGuid, long secondGuid)
    {
        if (Piece(role, firstGuid)?.Gear is not { } first || Piece(role, secondGuid)?.Gear is not { } second)
            return BagError.NoEquipment;
        (first.Strength, second.Strength) = (second.Strength, first.Strength);
        Settle(role);
        return null;
    }

    /// <summary>
    /// The price is as many refining items as the piece's item level, and is taken before the roll.
    /// The result only waits in the Gear until a replace request keeps it; the attributes stay as
    /// they were until then.
    /// </summary>
    Enum? Refine(Role role, Item piece, Action<Random> roll)
    {
        if (Belongings.Take(role, new Goods(Tables.Value(BagConstant.RefineItem), piece.Row.ItemLevel)) is { } refusal)
            return refusal;
        roll(World.Chance);
        World.Feature<LifeSkillFeature>().Practise(role, LifeSkill.Smithing, 1);
        return null;
    }

    /// <summary>Requests name a stone by its row, so a piece holds each kind once.</summary>
    Enum? ChangeStone(Role role, Item piece, int? inId, int? outId)
    {
        var stones = piece.Gear!.Stones;
        // A missing stone has a null UID, so one search serves two cases: outId null finds the
        // first free socket, otherwise the socket that holds that stone. A piece of item level 2
        // has at most sockets 0 and 1; with 0 filled, an inset gets 1, and with both filled the
        // result is -1.
        int socket = Enumerable.Range(0, Math.Min(piece.Row.ItemLevel, Tables.Value(BagConstant.MostSockets)))
            .FirstOrDefault(socket => stones.GetValueOrDefault(socket)?.UID == outId, -1);
        if (socket < 0)
            return outId == null ? BagError.NoFreeSocket : BagError.NoSuchStone;
        var stone = inId == null ? null : Stone(inId.Value);
        if (inId != null && stone == null)
            return BagError.NoSuchStone;
        // The socket being changed is left out, so a stone may be replaced by another of its own
        // kind. When a stone is only taken out, stone is null and nothing matches.
        if (stones.Any(set => set.Key != socket && set.Value.ItemSmall == stone?.ItemSmall))
            return BagError.SameKindOfStone;
        // The new stone is given up and the old one received in one exchange; the sockets change
        // only after it has succeeded.
        if (Belongings.Exchange(role, One(inId), One(outId)) is { } refusal)
            return refusal;
        if (stone == null)
            stones.Remove(socket);
        else
            stones[socket] = stone;
        return null;

        static Goods[] One(int? id) => id == null ? [] : [new Goods(id.Value, 1)];
    }

    Enum? Merge(Call call, int stoneId)
    {
        if (Stone(stoneId) is not { } stone)
            return BagError.NoSuchStone;
        // The result of a merge is the row of the same kind one level higher; where there is none,
        // the stone counts as the highest.
        if (Tables.Rows<Config_Props>().FirstOrDefault(row => row.ItemSmall == stone.ItemSmall && row.ItemLevel == stone.ItemLevel + 1) is not { } next)
            return BagError.HighestLevel;
        if (Belongings.Exchange(call.Role, [new Goods(stoneId, Tables.Value(BagConstant.StonesToMerge))], [new Goods(next.UID, 1)]) is { } refusal)
            return refusal;
        call.Reply(new CC_DiamendMergeResp());
        BagFeature.ShowGains(call.Role, new Goods(next.UID, 1));
        return null;
    }

    /// <summary>
    /// Ids come from requests, so a row of any type but Diamond is treated as no stone.
    /// </summary>
    Config_Props? Stone(int id) => Tables.Row<Config_Props>(id) is { ItemType: ZqMaterialMajorType.Diamond } row ? row : null;

    /// <summary>Brings attributes and client up to date with what is worn now.</summary>
    void Settle(Role role, bool isNews = true)
    {
        var (own, outfit) = (_bags.Of(role), role.Of<Outfit>());
        _bags.TellChanges(role);
        var worn = own.Worn.Values.Select(Record).ToList();
        // Slots that were reported as worn and are now empty. A slot with another piece in it is
        // not among them; the message below covers it.
        foreach (int bare in outfit.Told.Select(piece => piece.Subtype).Except(worn.Select(piece => piece.Subtype)))
            role.Tell(MsgId.CcEquipBagSendEquipOff, new CC_EquipBagEquipOffSync { Subtype = bare });
        // The records are compared by value, so a piece appears here if it is new or if anything
        // in its record has changed, such as a waiting refinement. An empty list sends nothing.
        if (worn.Except(outfit.Told).ToList() is [_, ..] changed)
            role.Tell(MsgId.CcEquipBagSendEquipOn, new CC_EquipBagEquipOnSync { EquipChanges = { changed } });
        // The copy serves the rule for life and the message at the end. At 500 of 500, a gain of
        // 100 gives 600 of 600; at 300 of 500 it leaves 300 of 600. If the wounded role's maximum
        // falls to 250, he gets 249, so that he does not count as unhurt afterwards.
        var before = role.Attributes.Clone();
        Add(role.Attributes, outfit.Bonuses, -1);
        (outfit.Told, outfit.Bonuses) = (worn, [.. own.Worn.Values.SelectMany(piece => piece.Gear!.Bonuses)]);
        Add(role.Attributes, outfit.Bonuses, 1);
        // Changing clothes heals nobody.
        role.Attributes.Hp = before.Hp == before.MaxHp ? role.Attributes.MaxHp : Math.Min(before.Hp, role.Attributes.MaxHp - 1);
        TellAttributes(role, before, isNews && !before.Equals(role.Attributes));
    }

    /// <summary>In a battle he goes on with the attributes that he has entered it with.</summary>
    internal static void TellAttributes(Role role, PbAttrInfo before, bool isShown)
    {
        // The full attributes go out only in a room that is no battle; the message about equipment
        // below is sent in either case.
        if (role.Room is { } room && !Battles.IsBattle(room))
            role.Tell(MsgId.CcCharacterAttrSync, new CC_CharacterAttrSync { Guid = role.Guid, AttrInfo = role.Attributes, AttrBaseInfo = role.Attributes });
        role.Tell(MsgId.CcPlayerEquipAttrChange,
            new CC_PlayerEquipAttrChangeSync { NewEquipscore = role.Of<Inventory>().Score, ShowChange = isShown, OldAttr = before, NewAttr = role.Attributes });
    }

    /// <summary>
    /// Sign 1 adds and -1 takes away again, so the same bonuses with both signs cancel out. Attack
    /// moves both ends of its range.
    /// </summary>
    internal static void Add(PbAttrInfo attributes, IEnumerable<GearBonus> bonuses, int sign)
    {
        foreach (var bonus in bonuses)
        {
            int value = sign * bonus.Value;
            switch (bonus.Attribute)
            {
                case GearAttribute.Life: attributes.MaxHp += value; break;
                case GearAttribute.Attack: (attributes.MinAttack, attributes.MaxAttack) = (attributes.MinAttack + value, attributes.MaxAttack + value); break;
                case GearAttribute.Defence: attributes.PhyDefence += value; break;
                case GearAttribute.Critical: attributes.PhyCritical += value; break;
            }
        }
    }

    /// <summary>
    /// Settle compares these records to find changes, so a field left out here would not be
    /// reported when it alone changes.
    /// </summary>
    static PbEquipInfo Record(Item piece) => new()
    {
        Subtype = (int)piece.Row.ItemSmall,
        Itemguid = piece.Guid,
        Itemid = piece.Id,
        Isbind = piece.IsBound,
        Equipscore = piece.Gear!.Score,
        Attribute = { piece.Gear.AttributeRecords() },
        Diamonddata = { piece.Gear.StoneRecords() },
    };

    /// <summary>What the client has been told is worn, and what that has added to the attributes.</summary>
    sealed class Outfit
    {
        public List<PbEquipInfo> Told { get; set; } = [];

        /// <summary>
        /// An array of its own and not a view of the gear: Settle must subtract exactly what it
        /// added, though the gear has changed since.
        /// </summary>
        public GearBonus[] Bonuses { get; set; } = [];
    }
}
