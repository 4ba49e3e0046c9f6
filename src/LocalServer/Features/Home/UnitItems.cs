/*
 * Sells, draws and upgrades the kinds of unit that a role may build with. Buy and Draw take
 * payment through Pay, grant through Gain and then push the changed items with Show. Upgrade
 * spends an item's own chips instead. Items and common chips live in the role's SceneBuilder,
 * which CustomScenes hands out, and Hunting adds to the common chips through AddChips.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>The kinds of unit that a builder owns. One that he has already turns into its chips, which upgrade it; at its best, into common chips.</summary>
public sealed class UnitItems : HomeFeature
{
    /// <summary>
    /// A new item starts at quality 1, so it can be upgraded twice.
    /// </summary>
    const int BestQuality = 3;

    public UnitItems(GameWorld world)
        : base(world)
    {
        Base.On<CB_BuyCustomSceneUnitItemReq>(MsgId.CbCustomSceneBuyUnitItem, (call, request) => call.Reply(Buy(call.Role, request)));
        Base.On<CB_BuyCustomSceneRandomUnitReq>(MsgId.CbCustomSceneBuyRandomUnitItem, (call, request) => call.Reply(Draw(call.Role, request)));
        Base.On<CB_CustomSceneUpgradeUnitReq>(MsgId.BcCustomSceneUpgradeUnit, (call, request) => call.Reply(Upgrade(call.Role, request.UnitId)));
    }

    /// <summary>
    /// A negative count spends, as Pay does after checking the balance. The push carries the new
    /// total, not the change.
    /// </summary>
    public void AddChips(Role role, int count) =>
        role.Push(MsgId.BcCustomSceneCommonChipSync, new BC_CustomSceneCommonChipSync { CommonChip = Of(role).CommonChips += count });

    SceneBuilder Of(Role role) => World.Feature<CustomScenes>().Of(role);

    /// <summary>
    /// Ten draws may hit the same unit more than once, so ids are made distinct and each item goes
    /// out once, in its final state. The ids must already be among the role's items.
    /// </summary>
    void Show(Role role, IEnumerable<int> ids) =>
        role.Push(MsgId.BcCustomSceneUnitItemSync, new BC_CustomSceneUnitItemSync { UnitItems = { ids.Distinct().Select(id => Of(role).Items[id]) } });

    Enum? Pay(Role role, int gold, bool inChips)
    {
        if (!inChips)
            return Belongings.Take(role, Gold(gold));
        // Whole division rounds the price down: at 10 gold a chip, 95 gold is 9 chips.
        int chips = gold / Value(HomeConstant.GoldAChip);
        if (Of(role).CommonChips < chips)
            return HomeError.TooFewChips;
        AddChips(role, -chips);
        return null;
    }

    /// <summary>
    /// Grants one unit without payment or an item push; those are up to the caller. A new kind is
    /// added, one below the best quality gets Chips of its own, and one at its best gives common
    /// chips. With a price of 500, a draw price of 300 and 10 gold a chip, that last case gives 300
    /// / 10 / 2 = 15.
    /// </summary>
    PbCSRandomUnit Gain(Role role, Config_CustomUnit row)
    {
        var items = Of(role).Items;
        // TryAdd fails when he has the unit already, which is what AddByChip reports.
        var gain = new PbCSRandomUnit { UnitId = row.UID, AddByChip = !items.TryAdd(row.UID, new PbCustomSceneUnitItem { Id = row.UID, Qlty = 1 }) };
        var item = items[row.UID];
        // Never more than it has cost, or buying would make chips.
        if (gain.AddByChip && item.Qlty >= BestQuality)
            AddChips(role, gain.CommonChipAdd = Math.Min(row.Price, Value(HomeConstant.DrawPrice)) / Value(HomeConstant.GoldAChip) / 2);
        else if (gain.AddByChip)
            item.ChipCount += gain.ChipCount = Value(HomeConstant.Chips);
        gain.Qlty = item.Qlty;
        return gain;
    }

    BC_BuyCustomSceneUnitItemResp Buy(Role role, CB_BuyCustomSceneUnitItemReq request)
    {
        var row = Tables.Row<Config_CustomUnit>(request.UnitId);
        // An unknown unit is refused before Pay is reached, so nothing is spent on it.
        if ((row == null ? GameError.NoSuchItem : Pay(role, row.Price, request.UseCommonChip)) is { } refusal)
            return new() { Ret = refusal.Ret() };
        var gain = Gain(role, row!);
        Show(role, [gain.UnitId]);
        return new()
        {
            UnitId = gain.UnitId,
            Qlty = gain.Qlty,
            ChipCount = gain.ChipCount,
            CommonChipAdd = gain.CommonChipAdd,
            CommonChipCount = Of(role).CommonChips
        };
    }

    BC_BuyCustomSceneRandomUnitResp Draw(Role role, CB_BuyCustomSceneRandomUnitReq request)
    {
        // Ten draws cost as much as nine single ones.
        if (Pay(role, Value(HomeConstant.DrawPrice) * (request.TenGain ? 9 : 1), request.UsCommonChip) is { } refusal)
            return new() { Ret = refusal.Ret() };
        // ToList makes Gain run once for each draw. Left lazy, the query would run again for the
        // reply below and grant everything twice. A unit that is new and drawn twice is added
        // first and turns into chips the second time.
        var gains = World.Chance.GetItems([.. Tables.Rows<Config_CustomUnit>()], request.TenGain ? 10 : 1).Select(row => Gain(role, row)).ToList();
        Show(role, gains.Select(gain => gain.UnitId));
        return new() { GainUnits = { gains } };
    }

    BC_CustomSceneUpGradeUnitResp Upgrade(Role role, int id)
    {
        var item = Of(role).Items.GetValueOrDefault(id);
        // The price grows with quality: from 1 to 2 costs Chips once, from 2 to 3 twice. It is 0
        // for a missing item, which the next step refuses anyway.
        int price = (item?.Qlty ?? 0) * Value(HomeConstant.Chips);
        Enum? refusal = item == null ? HomeError.UnitNotOwned : item.Qlty >= BestQuality ? HomeError.Highest : item.ChipCount < price
            ? HomeError.TooFewChips : null;
        if (refusal != null)
            return new() { Ret = refusal.Ret(), UnitId = id };
        (item!.Qlty, item.ChipCount) = (item.Qlty + 1, item.ChipCount - price);
        Show(role, [id]);
        return new() { UnitId = id, NewQlty = item.Qlty };
    }
}
