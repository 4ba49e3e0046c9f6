/*
 * Turns recipe rows into exchanges of goods. Compound and Decompose look up their recipe and list
 * what goes and what comes in one round; Work settles the number of rounds and makes the exchange.
 * Gains are shown and practice is counted after the exchange has gone through, so a refusal leaves
 * both out.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Making things of others, and taking them apart.</summary>
public sealed class CraftFeature : Feature
{
    readonly BagFeature _bags;

    public CraftFeature(GameWorld world)
        : base(world)
    {
        _bags = world.Feature<BagFeature>();
        Cell.On<CC_PlayerItemCompoundReq>(MsgId.CcPlayerItemCompound, (call, request) => call.ReplyResult(Compound(call.Role, request)));
        Cell.OnUnanswered<CC_PlayerItemDecomposeReq>(MsgId.CcPlayerItemDecompose, Decompose);
    }

    Enum? Compound(Role role, CC_PlayerItemCompoundReq request)
    {
        if (Tables.Row<Config_EquipmentCompose>(request.CompoundId) is not { } recipe)
            return BagError.NoRecipe;
        List<Goods> needed = [.. recipe.ComposeSrcList.ComposeSrcInfo.Select(part => new Goods(part.ItemId, part.Count))];
        // Besides its listed parts a recipe may use up one piece of a current item; 0 means that
        // it names none.
        if (recipe.CurItemId != 0)
            needed.Add(new Goods(recipe.CurItemId, 1));
        // The request with the switch names no number: it makes one, or all that can be made.
        return Work(role, needed, [new Goods(recipe.NextItemId, 1)], request.Quickcompound ? null : request.ItemNum == 0 ? 1 : request.ItemNum);
    }

    Enum? Decompose(Role role, CC_PlayerItemDecomposeReq request)
    {
        if (Tables.Row<Config_Decomposition>(request.DecomposeId) is not { } recipe)
            return BagError.NoRecipe;
        List<Goods> parts = [.. recipe.DecompositionSrcList.DecompositionSrcInfo.Select(part => new Goods(part.ItemId, part.Count))];
        return Work(role, [new Goods(recipe.CurItemId, 1)], parts, request.QuickDecompose ? null : request.ItemNum);
    }

    /// <param name="times">None for as often as his things allow.</param>
    Enum? Work(Role role, List<Goods> needed, List<Goods> made, long? times)
    {
        // The scarcest part sets the number: a recipe of 3 and 2, with 10 and 5 owned, gives
        // min(3, 2) = 2 rounds. With too little for one round the count is still 1, so that the
        // exchange is asked for real goods and not for nothing.
        long count = times ?? Math.Max(1, needed.Min(goods => Owned(role, goods.ItemId) / goods.Count));
        if (Belongings.Exchange(role, Times(needed), Times(made)) is { } refusal)
            return refusal;
        BagFeature.ShowGains(role, Times(made));
        World.Feature<LifeSkillFeature>().Practise(role, LifeSkill.Crafting, count);
        return null;

        IEnumerable<Goods> Times(List<Goods> all) => all.Select(goods => goods with { Count = goods.Count * count });
    }

    /// <summary>
    /// An id that stands for a currency is looked up in the role's money, any other in his bags.
    /// </summary>
    long Owned(Role role, int itemId) => Belongings.CurrencyOf(itemId) is var money and not ZqCurrencyType.None ? role[money] : _bags.CountOf(role, itemId);
}
