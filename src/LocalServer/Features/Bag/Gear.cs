/*
 * Holds what chance and work have made of one piece of equipment, and turns it into bonuses, a
 * score and records for the client. The constructor rolls a main attribute and entries within
 * ranges set by the row's item level. Refining rolls again in the same way, but puts the result
 * aside until KeepRefined moves it into place. Bonuses and Score are worked out anew at each
 * reading, so they follow changes in strength, stones and entries without being told.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>
/// The numbers go into the client's records as Attrid, and RollEntry draws from Life to Critical,
/// so the values must stay without gaps.
/// </summary>
public enum GearAttribute
{
    Life = 1,
    Attack,
    Defence,
    Critical,
}

/// <summary>What equipment adds. Points are worth the same in every attribute; one is ten of life.</summary>
public readonly record struct GearBonus(GearAttribute Attribute, int Points)
{
    /// <summary>
    /// 30 points are 300 of life, but 30 of attack.
    /// </summary>
    public int Value => Attribute == GearAttribute.Life ? 10 * Points : Points;

    public PbEquipAttribute Record(AttributeSrcType source, int index = 0) =>
        new() { Attrsrct = (int)source, Attrid = (int)Attribute, Attrvalue = Value, Attrindex = index };
}

/// <summary>The qualities of one piece of equipment: its main attribute and entries as chance has made them, its strengthening and its stones.</summary>
public sealed class Gear
{
    const int ScoreOfPoint = 10, MostEntries = 3;

    readonly Config_Props _row;

    public Gear(Config_Props row, Random chance)
    {
        _row = row;
        Main = RollMain(chance);
        Entries = RollEntries(chance);
    }

    public GearBonus Main { get; private set; }

    public GearBonus[] Entries { get; private set; }

    public int Strength { get; internal set; }

    /// <summary>The stones by their socket.</summary>
    public SortedDictionary<int, Config_Props> Stones { get; } = [];

    /// <summary>
    /// Read from the present state each time; whoever must know later what it was has to copy it.
    /// </summary>
    public IEnumerable<GearBonus> Bonuses => [Main, Strengthening, .. Entries, .. Stones.Values.Select(BonusOf)];

    /// <summary>
    /// Counts points and not values, so life weighs no more than the rest: 30 points of main and 12
    /// of strengthening score 420.
    /// </summary>
    public int Score => ScoreOfPoint * Bonuses.Sum(bonus => bonus.Points);

    /// <summary>What refining has brought, until the player keeps it or refines again.</summary>
    GearBonus? NewMain { get; set; }

    GearBonus[]? NewEntries { get; set; }

    (int Index, GearBonus Bonus)? NewEntry { get; set; }

    /// <summary>
    /// Strengthens whatever attribute Main has, so keeping a refined main of another kind moves
    /// these points too. Strength 5 at item level 3 gives 2 * 5 * 3 = 30 points.
    /// </summary>
    GearBonus Strengthening => Main with { Points = 2 * Strength * _row.ItemLevel };

    /// <summary>Guns are equipment too, but are owned and not worn: they have no level.</summary>
    public static bool IsWorn(Config_Props row) => row is { ItemType: ZqMaterialMajorType.Equip, ItemLevel: > 0 };

    public static bool IsGun(Config_Props row) => row is { ItemType: ZqMaterialMajorType.Equip, ItemLevel: 0 };

    internal void RefineMain(Random chance) => NewMain = RollMain(chance);

    /// <summary>
    /// Only one refinement of entries waits at a time: rolling all drops a waiting single one, and
    /// the reverse. A waiting main attribute is not touched by either.
    /// </summary>
    internal void RefineEntries(Random chance) => (NewEntries, NewEntry) = (RollEntries(chance), null);

    internal void RefineEntry(int index, Random chance) => (NewEntries, NewEntry) = (null, (index, RollEntry(chance)));

    /// <summary>False when no refining of this kind waits.</summary>
    internal bool KeepRefined(AttributeSrcType kind)
    {
        // Taking a result also clears it, so a second request for it returns false. The pattern on
        // NewEntry matches only when one waits.
        if (kind == AttributeSrcType.SaveNormal && NewMain is { } main)
            (Main, NewMain) = (main, null);
        else if (kind == AttributeSrcType.SaveAllEntry && NewEntries is { } entries)
            (Entries, NewEntries) = (entries, null);
        else if (kind == AttributeSrcType.SaveSingleEntry && NewEntry is var (index, entry))
            (Entries[index], NewEntry) = (entry, null);
        else
            return false;
        return true;
    }

    /// <summary>The index of the strengthening's record is its level.</summary>
    internal IEnumerable<PbEquipAttribute> AttributeRecords()
    {
        yield return Main.Record(AttributeSrcType.Normal);
        if (Strength > 0)
            yield return Strengthening.Record(AttributeSrcType.Strengthen, Strength);
        for (int i = 0; i < Entries.Length; i++)
            yield return Entries[i].Record(AttributeSrcType.Entry, i);
        if (NewMain is { } main)
            yield return main.Record(AttributeSrcType.SaveNormal);
        // Without waiting entries the length is null and the comparison false, so the loop does
        // not run.
        for (int i = 0; i < NewEntries?.Length; i++)
            yield return NewEntries[i].Record(AttributeSrcType.SaveAllEntry, i);
        if (NewEntry is var (index, entry))
            yield return entry.Record(AttributeSrcType.SaveSingleEntry, index);
    }

    internal IEnumerable<PbEquipDiamond> StoneRecords() => Stones.Select(stone =>
        new PbEquipDiamond { Diamondid = stone.Value.UID, Insetpos = stone.Key, Addattr = { BonusOf(stone.Value).Record(AttributeSrcType.Diamond) } });

    /// <summary>
    /// Points grow with the square of the level: 4, 16 and 36 for levels 1 to 3. A Haihun of level
    /// 3 thus adds 360 life.
    /// </summary>
    static GearBonus BonusOf(Config_Props stone) => new(stone.ItemSmall switch
    {
        ZqMaterialSubType.Huoou => GearAttribute.Attack,
        ZqMaterialSubType.Haihun => GearAttribute.Life,
        ZqMaterialSubType.Heiyao => GearAttribute.Defence,
        _ => GearAttribute.Critical,
    }, 4 * stone.ItemLevel * stone.ItemLevel);

    /// <summary>
    /// The slot decides the attribute, and chance only the points. The upper bound of Next is
    /// exclusive, hence the + 1: item level 3 gives 24 to 42.
    /// </summary>
    GearBonus RollMain(Random chance) => new(_row.ItemSmall switch
    {
        ZqMaterialSubType.Arms or ZqMaterialSubType.HandGuard => GearAttribute.Attack,
        ZqMaterialSubType.Head or ZqMaterialSubType.Pauldrons => GearAttribute.Defence,
        ZqMaterialSubType.Ring => GearAttribute.Critical,
        _ => GearAttribute.Life,
    }, chance.Next(8 * _row.ItemLevel, 14 * _row.ItemLevel + 1));

    /// <summary>
    /// Item level 1 gives one entry, 2 gives two, 3 and above three. They are rolled independently,
    /// so an attribute can occur more than once.
    /// </summary>
    GearBonus[] RollEntries(Random chance) => [.. Enumerable.Range(0, Math.Min(_row.ItemLevel, MostEntries)).Select(_ => RollEntry(chance))];

    /// <summary>
    /// Item level 3 gives 3 to 15 points.
    /// </summary>
    GearBonus RollEntry(Random chance) =>
        new((GearAttribute)chance.Next((int)GearAttribute.Life, (int)GearAttribute.Critical + 1), chance.Next(_row.ItemLevel, 5 * _row.ItemLevel + 1));
}
