/*
 * Uses up items and carries out the events of their rows. Prepare checks an item and notes its
 * event on it; DoEvent takes that note away and calls Use, which other features may also call
 * directly. Use checks again, collects the goods, spends the items, and then runs the effect
 * registered for the event. Other features add their events to Effects, while events that bring
 * goods are answered by Gains. A role's Pauses hold when an item may be used again.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Using items, in two steps: the use is prepared, and then happens.</summary>
public sealed class ItemUseFeature : Feature
{
    readonly BagFeature _bags;

    public ItemUseFeature(GameWorld world)
        : base(world)
    {
        _bags = world.Feature<BagFeature>();
        Cell.On<CC_ItemUsePrepareReq>(MsgId.CcItemUsePrepare, Prepare);
        Cell.On<CC_ItemUseDoEventReq>(MsgId.CcItemUseDoEvent, DoEvent);
        Roles.LoggedIn += TellPauses;
        Effects[ZqItemEventType.SelfSpecialEffect] = (role, _, use) => PlayEffect(use, [role]);
        // Outside a room the user alone sees the effect.
        Effects[ZqItemEventType.SightSpecialEffect] = (role, _, use) => PlayEffect(use, role.Room?.Players.Select(player => player.Role!) ?? [role]);
        Effects[ZqItemEventType.ServerSpecialEffect] = (_, _, use) => PlayEffect(use, Roles.Playing);
    }

    /// <summary>Events that bring no goods, by the feature that knows them. Each is done once for every item that has been used up.</summary>
    public Dictionary<ZqItemEventType, Action<Role, Item, Config_UseItemEvent>> Effects { get; } = [];

    /// <summary>Uses so many of an item of his bag.</summary>
    public Enum? Use(Role role, Item item, int count)
    {
        if (Refusal(role, item) is { } refusal)
            return refusal;
        // Cannot be null here, because Refusal turns away items without an event row.
        var use = EventOf(item)!;
        // An item with a pause is used one at a time, as the pause would forbid the second: 5 at
        // once are refused even from a stack of 5.
        if (count <= 0 || count > (use.UseInterval > 0 ? 1 : item.Count))
            return GameError.WrongAmount;
        // Drawn once for each item and kept in a list, so that the goods put into the bag are the
        // same as those shown afterwards. It comes before spending, as Spend takes both sides
        // together.
        List<Goods> gains = [.. Enumerable.Range(0, count).SelectMany(_ => Gains(use))];
        if (_bags.Spend(role, [(item, count)], gains) is { } full)
            return full;
        // Reached only after the items are spent. An event that brings goods and has no registered
        // effect is passed over.
        for (int i = 0; i < count; i++)
            Effects.GetValueOrDefault(use.ItemEventType)?.Invoke(role, item, use);
        if (use.UseInterval > 0)
        {
            // The pause belongs to the item's row, so another stack of the same item has to wait
            // too.
            role.Of<Pauses>()[item.Id] = Clock.Now.AddMilliseconds(use.UseInterval);
            TellPauses(role);
        }
        if (gains.Count > 0)
            BagFeature.ShowGains(role, gains);
        World.Report(role, new Deed(DeedKind.UseItem, count, item.Id));
        return null;
    }

    static void PlayEffect(Config_UseItemEvent use, IEnumerable<Role> viewers)
    {
        foreach (var viewer in viewers)
            viewer.Tell(MsgId.CcPlaySpecialEffect, new CC_PlaySpecialEffectSync { EffectType = (int)use.ItemEventType, EffectId = use.Param });
    }

    void Prepare(Call call, CC_ItemUsePrepareReq request)
    {
        var item = _bags.Of(call.Role).Normal.Find(request.Itemguid);
        var refusal = item == null ? GameError.NoSuchItem : Refusal(call.Role, item);
        if (refusal == null)
            item!.PreparedEvent = item.Row.PropsEvent;
        call.Reply(new CC_ItemUsePrepareResp { Ret = refusal.Ret(), Itemguid = request.Itemguid, Eventid = item?.PreparedEvent ?? 0 });
    }

    /// <summary>One preparation serves one request.</summary>
    void DoEvent(Call call, CC_ItemUseDoEventReq request)
    {
        var item = _bags.Of(call.Role).Normal.Find(request.Itemguid);
        int prepared = item?.PreparedEvent ?? 0;
        // Cleared before Use and whatever its outcome, so a refused use has to be prepared anew.
        // The old value is kept in prepared for the check and the reply.
        item?.PreparedEvent = 0;
        var refusal = item == null ? GameError.NoSuchItem : prepared == 0 ? BagError.Outdated : Use(call.Role, item, request.ItemNum);
        call.Reply(new CC_ItemUseDoEventResp { Ret = refusal.Ret(), Itemguid = request.Itemguid, Itemid = item?.Id ?? 0, EventId = prepared });
    }

    Config_UseItemEvent? EventOf(Item item) => Tables.Row<Config_UseItemEvent>(item.Row.PropsEvent);

    Enum? Refusal(Role role, Item item)
    {
        // An event can be used if it has an effect or is one of the kinds that Gains knows. A kind
        // added to Gains must be added here as well, or its items are refused.
        if (EventOf(item) is not { } use || !(Effects.ContainsKey(use.ItemEventType)
            || use.ItemEventType is ZqItemEventType.GiftGroup or ZqItemEventType.RandomEvent or ZqItemEventType.AddExp))
            return BagError.NoUse;
        if (role.Level < item.Row.NeedLevel)
            return BagError.LevelTooLow;
        // Scenes matter only in a room whose scene type is not None, so a None among the forbidden
        // ones blocks nothing.
        if (role.Room?.Scene?.SceneType is { } scene and not ZqSceneType.None && use.ForbidScene is { } forbidden
            && (scene == forbidden.OneScene || scene == forbidden.TwoScene || scene == forbidden.ThreeScene))
            return BagError.NotHere;
        // An item never used yields the earliest possible time, which lies before now and refuses
        // nothing.
        return role.Of<Pauses>().GetValueOrDefault(item.Id) > Clock.Now ? GameError.TooSoon : null;
    }

    /// <summary>
    /// A random event draws another event and returns the goods of that one. The drawn event may be
    /// random again; the recursion ends at the first that is not.
    /// </summary>
    IEnumerable<Goods> Gains(Config_UseItemEvent use) => use.ItemEventType switch
    {
        ZqItemEventType.GiftGroup => _bags.Gift(use.Param),
        ZqItemEventType.AddExp => [Belongings.Money(ZqCurrencyType.Exp, use.Param)],
        ZqItemEventType.RandomEvent => Gains(Draw(Tables.Row<Config_ItemRandomEvent>(use.Param)!.ItemEvent.Unit)),
        _ => [],
    };

    Config_UseItemEvent Draw(Config_ItemRandomEvent.ClassItemEvent.ClassUnit[] events) =>
        Tables.Row<Config_UseItemEvent>(World.Chance.Weighted(events, one => one.Weight).EventUid)!;

    /// <summary>In seconds from now.</summary>
    void TellPauses(Role role) => role.Tell(MsgId.CcItemUseColdTime, new CC_ItemUseColdTimeSync
    {
        Coldlist =
        {
            role.Of<Pauses>().Where(pause => pause.Value > Clock.Now)
                .Select(pause => new PbItemUseColdTimeInfo { Itemid = pause.Key, Coldtime = (pause.Value - Clock.Now).TotalSeconds }),
        },
    });

    /// <summary>When items may be used again, by their row.</summary>
    sealed class Pauses : Dictionary<int, DateTimeOffset>;
}
