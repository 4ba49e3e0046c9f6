/*
 * Keeps what members hand over to their guild and meters what they take out again. A present
 * passes AsMember and then goes to PutIn or TakeOut, which finish their checks before the guild's
 * own records change. Both then move the goods, shift the member's contribution by Worth and
 * report the deed to the guild's news. Wealth uses the same measure for the ranks and the summary.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>The guild's bag. A member takes out as much as he has put in, by what the items sell for; the president takes freely.</summary>
public partial class Guilds
{
    void RegisterBag()
    {
        Base.On<CB_GuildBagReq>(MsgId.CbGuildBag, (call, _) => call.Reply(new CB_GuildBagResp { Info = { Guild.Of(call.Role)?.Bag ?? [] } }));
        Base.On<CB_GuildPresentReq>(MsgId.CbGuildPresent, (call, m) => call.Reply(new CB_GuildPresentResp
        {
            Ret = AsMember(call, (guild, role) =>
                m.ItemCount <= 0 ? GameError.WrongAmount
                    : m.InOrOut ? PutIn(guild, role, m.ItemGuid, m.ItemCount) : TakeOut(guild, role, m.ItemGuid, m.ItemCount)),
        }));
    }

    /// <summary>
    /// An item without a row, or with a sale price of 0, counts as 1 apiece: three of them are
    /// worth 3, while three at a price of 20 are worth 60.
    /// </summary>
    long Worth(Goods goods) => Math.Max(1, Tables.Row<Config_Props>(goods.ItemId)?.SalePrice ?? 0) * goods.Count;

    long Wealth(Guild guild) => guild.Bag.Sum(item => Worth(new Goods(item.Itemid, item.Itemnum)));

    Enum? PutIn(Guild guild, Role role, long itemGuid, int count)
    {
        var bags = World.Feature<BagFeature>();
        if (bags.Of(role).Normal.Find(itemGuid) is not { } item)
            return GameError.NoSuchItem;
        // The guild's bag only counts, so a piece of equipment would lose what is its own.
        if (item.IsBound || !item.Row.CanBeGiving || item.Gear != null)
            return SocialError.NoPresent;
        var goods = new Goods(item.Id, count);
        var stack = guild.Bag.Find(stack => stack.Itemid == goods.ItemId);
        // Subtracting on the right keeps the test itself from overflowing, as count is above 0
        // here. Without a stack the comparison with null is false and the gift goes on.
        if (stack?.Itemnum > int.MaxValue - count)
            return GameError.WrongAmount;
        // The last step that can refuse. The guild's bag and the contribution change only after
        // the items have left the role's bag.
        if (bags.TakeOut(role, itemGuid, count, out _) is { } refusal)
            return refusal;
        if (stack == null)
            guild.Bag.Add(stack = new GuildItemInfo { Itemid = goods.ItemId, Itemguid = World.NewGuid() });
        stack.Itemnum += count;
        role.Of<Membership>().Contribution += Worth(goods);
        guild.Report(GuildDynamicMsgType.Present, role, "gave", Clock.Seconds, goods);
        return null;
    }

    Enum? TakeOut(Guild guild, Role role, long itemGuid, int count)
    {
        if (guild.Bag.Find(stack => stack.Itemguid == itemGuid) is not { } stack || stack.Itemnum < count)
            return GameError.NotThere;
        var goods = new Goods(stack.Itemid, count);
        if (Contribution(role) < Worth(goods) && guild.President != role)
            return SocialError.TooLittleGiven;
        if (Belongings.Give(role, goods) is { } refusal)
            return refusal;
        // An emptied stack goes away, so the next gift of that item starts one with a new guid.
        if ((stack.Itemnum -= count) == 0)
            guild.Bag.Remove(stack);
        // Only a president can come below 0 here: with 100 given and 150 taken he ends at 0, not
        // at -50.
        role.Of<Membership>().Contribution = Math.Max(0, Contribution(role) - Worth(goods));
        guild.Report(GuildDynamicMsgType.Present, role, "took", Clock.Seconds, goods);
        return null;
    }
}
