/*
 * Adds draws to Random for ranges, weighted picks and drops; all use the caller's generator, so a
 * seeded one repeats them if the order of calls stays the same.
 */
using Oxnyl.Client;

namespace Oxnyl.Server;

static class Chances
{
    public static float Between(this Random chance, float least, float most) => least + (most - least) * chance.NextSingle();

    /// <summary>1 or -1.</summary>
    public static int Side(this Random chance) => chance.Next(2) * 2 - 1;

    public static T Weighted<T>(this Random chance, IReadOnlyList<T> all, Func<T, double> weight)
    {
        double left = chance.NextDouble() * all.Sum(weight);
        // With weights 1 and 3, a draw of 2.5 falls to 1.5, then to -0.5, and picks the second.
        // The last one stands in if rounding leaves a remainder.
        return all.FirstOrDefault(one => (left -= weight(one)) < 0) ?? all[^1];
    }

    /// <summary>What a drop group brings this time, each thing with the unit that it comes from.</summary>
    public static IEnumerable<(Config_DropUnit Unit, Goods Goods)> Drops(this Random chance, Config_DropGroup group, Tables tables)
    {
        // Prob is a percentage, rolled for each entry by itself, so a group may bring several
        // things or none. Enumerating the result again rolls again.
        foreach (var entry in group.DropUnitList.DropUnit.Where(entry => chance.Next(100) < entry.Prob))
        {
            var unit = tables.Row<Config_DropUnit>(entry.UnitId[chance.Next(entry.UnitId.Length)])!;
            var item = chance.Weighted(unit.DropItemList.DropItem, item => item.Prob);
            yield return (unit, new Goods(item.ItemId, item.Count * entry.Count));
        }
    }
}
