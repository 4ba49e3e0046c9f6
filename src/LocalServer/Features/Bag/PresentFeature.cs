/*
 * Moves an item from the giver's bag to the receiver's when a client asks for it. Give makes its
 * checks first and changes the bags only when they have passed; then it counts the present, sends
 * a mail and raises Given.
 */
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Giving items to other players, a few times a day.</summary>
public sealed class PresentFeature : Feature
{
    readonly BagFeature _bags;

    public PresentFeature(GameWorld world)
        : base(world)
    {
        _bags = world.Feature<BagFeature>();
        // Ret is worked out before the count is read, so the number in the reply includes a
        // present that has just been given.
        Cell.On<CC_PresentItemReq>(MsgId.CcPresentItem, (call, request) =>
            call.Reply(new CC_PresentItemResp { Ret = Give(call.Role, request).Ret(), PresentCountToday = Today<Presents>(call.Role).Count }));
    }

    /// <summary>The first role has given the second one something.</summary>
    public event Action<Role, Role, Goods>? Given;

    Enum? Give(Role giver, CC_PresentItemReq request)
    {
        if (Roles.Find(request.RoleGuid) is not { } receiver)
            return GameError.NoSuchRole;
        if (receiver == giver)
            return BagError.NotToSelf;
        if (Contacts.Shuns(receiver, giver))
            return SocialError.NotHeard;
        if (_bags.Of(giver).Normal.Find(request.ItemGuid) is not { } item)
            return GameError.NoSuchItem;
        if (item.IsBound || !item.Row.CanBeGiving)
            return BagError.NotToGive;
        if (Today<Presents>(giver).Count >= Tables.Value(BagConstant.PresentsADay))
            return BagError.GivenEnough;
        // Room is tested for no more than the stack holds: 50 asked of a stack of 3 tests for 3.
        // TakeOut still gets the number that was asked for, and can refuse it.
        if (!_bags.HasRoom(receiver, item, Math.Min(request.ItemCount, item.Count)))
            return BagError.ReceiverFull;
        if (_bags.TakeOut(giver, item.Guid, request.ItemCount, out var present) is { } refusal)
            return refusal;
        var goods = present.Goods;
        _bags.Put(receiver, present);
        // Counts presents, not pieces: a stack of 20 uses up one of the day's.
        Today<Presents>(giver).Count++;
        World.Feature<MailFeature>().Send(receiver, "A present for you",
            $"{giver.Name} has given you {goods.Count} × {item.Row.ItemName}. It is in your bag.");
        Given?.Invoke(giver, receiver, goods);
        return null;
    }

    sealed class Presents
    {
        public int Count { get; set; }
    }
}
