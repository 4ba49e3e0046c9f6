/*
 * Supplies random trade requests, good and bad, for the random test that its base class serves.
 * Prepare has to run first: it stores the world and opens a safe for each owner, and the other
 * methods need both. Moving holds requests that pass goods and gold from one keeper to another,
 * Changing those that turn them into something else. Kept names what lies outside bags and purses,
 * so that it can be counted with the rest.
 */
using Oxnyl.Server;
using Oxnyl.Tests.Bags;
using Q7GameMessage;
using static Q7GameMessage.MsgId;
using ServerWorld = Oxnyl.Server.GameWorld;

namespace Oxnyl.Tests.Trade;

sealed class RandomTradeRequests : RandomRequests
{
    /// <summary>
    /// The token of each owner's safe, set in Prepare and read by Token.
    /// </summary>
    readonly Dictionary<Owner, string> _tokens = [];
    ServerWorld _world = null!;

    /// <summary>
    /// Values that work are listed more than once in many places, and impossible ones such as a
    /// price of 0 or -1 hours are mixed in. Thus trades succeed often enough to move something, and
    /// refusals are tried as well.
    /// </summary>
    public override IEnumerable<Action<Owner>> Moving =>
    [
        Call(CbBoursePutawayItem, owner => new CB_BoursePutawayItemReq
        {
            ItemGuid = ItemOf(owner), ItemCount = Amount(), ItemPerPrice = OneOf(250, 500, 500, 1500, 3000, 0, int.MaxValue), SaleHour = OneOf(1, 48, 48, -1),
        }),
        Call(CbBourseBuyItem, _ => new CB_BourseBuyItemReq { ItemGuid = Offer(), ItemCount = Amount() }),
        Call(CbBourseGetBackItem, _ => new CB_BourseGetBackItemReq { ItemGuid = Offer() }),
        Call(CbEmployerPublish, _ => new CB_EmployerPublishReq { TargetId = Fish(), TargetCount = Amount(), PerPrice = 30 * Amount(), NeedConfirm = Chance.Next(2) == 0 }),
        Call(CbBeEmployePublish, _ => new CB_BeEmployePublishReq { TargetId = Fish(), PerPrice = Amount() }),
        Call(CbApplyEmployerPublish, _ => new CB_ApplyEmployerPublishReq { OrderGuid = Order() }),
        Call(CbEmployerConfirmApply, _ => new CB_EmployerConfirmApplyReq { RoleGuid = OneOf(Owners).Guid }),
        Call(CbApplyBeEmployePublish, _ => new CB_ApplyBeEmployePublishReq { TargetId = Fish(), RoleGuid = OneOf(Owners).Guid }),
        Call(CbBeEmployeConfirmApply, _ => new CB_BeEmployeConfirmApplyReq { RoleGuid = OneOf(Owners).Guid }),
        Call(CbEmployerCancelPublish, _ => new CB_EmployerCancelPublishReq { OrderGuid = Order() }),
        Call(CbEmployerFinishExecute, _ => new CB_EmployerFinishExecuteReq { OrderGuid = Order() }),
        owner => owner.OnServer((world, role) =>
        {
            // Moves the job on by one step without a fish being caught. An owner who works for
            // nobody has no job, and nothing happens.
            if (world.Feature<Employment>().JobOf(role) is { } job)
                world.Feature<Employment>().Advance(job);
            return role;
        }),
        Call(CbWarehouseOperation, owner => new CB_WarehouseOperationReq { Token = Token(owner), Op = (BankOp)OneOf(0, 1, 1, 2, 3), Amount = Gold() }),
        Call(CbWarehouseTransfer, owner => new CB_WarehouseTransferReq { Token = Token(owner), TargetId = OneOf(Owners).Guid, Amount = Gold() }),
    ];

    public override IEnumerable<Action<Owner>> Changing =>
    [
        Call(CbBourseActiveNewStall, _ => new CB_BourseActiveNewStallReq()),
        Call(CcItemLuckyDip, _ => new CC_ItemLuckyDipReq { LuckyDipId = Chance.Next(4), Count = OneOf(1, 10, Amount()) }),
        Call(CcCoralDraw, _ => new CC_CoralDrawReq { DrawUid = Chance.Next(2, 5) }),
        Call(CcRedpacketConvert, _ => new CC_RedpacketConvertReq { ConvertUid = Chance.Next(7) }),
        Call(CbReceiveChargePrivilegeRewards, _ => new CB_ReceiveChargePrivilegeRewardsReq { PrivilegeUid = Chance.Next(3) }),
    ];

    /// <summary>
    /// Goods on offer have left the bag, and deposits and savings have left the purse. Without
    /// these three sources, a mere offer or deposit would look like a loss.
    /// </summary>
    public override IEnumerable<Goods> Kept(ServerWorld world) =>
    [
        .. world.Feature<Market>().Offers.Select(offer => offer.Item.Goods),
        .. world.Feature<Employment>().Jobs.Select(job => new Goods(Things.Gold, job.Deposit)),
        .. world.Roles.All.Select(role => new Goods(Things.Gold, role.Of<Safe>().Gold)),
    ];

    public override void Prepare(ServerWorld world)
    {
        _world = world;
        // The hours between the rounds would lock the safes, and a hash for each round takes too long.
        world.Ticked += _ => world.Roles.Playing.ToList().ForEach(role => role.Of<Safe>().OpenUntil = DateTimeOffset.MaxValue);
        foreach (var owner in Owners)
        {
            // Envelopes, to pay for the exchanges and dips in Changing.
            owner.Give(3001, 3000);
            // The traders come with the first visitor.
            owner.Client.Call(CbBourseGetOnSaleItem, new CB_BourseGetOnSaleItemReq());
            _tokens[owner] = SafeTests.Open(owner);
        }
    }

    /// <summary>
    /// Seven times in eight the owner's own token, otherwise that of a random owner, which may
    /// still be his own.
    /// </summary>
    string Token(Owner owner) => _tokens[Chance.Next(8) > 0 ? owner : OneOf(Owners)];

    /// <summary>
    /// Eleven times in twelve a multiple of 1000, worked out as a long so that a large amount does
    /// not overflow an int. Otherwise it is one of the two ends of the range.
    /// </summary>
    long Gold() => Chance.Next(12) > 0 ? 1000L * Amount() : OneOf(long.MinValue, long.MaxValue);

    /// <summary>
    /// One fish is named three times so that orders and workers' offers often meet; 0 is no fish.
    /// </summary>
    int Fish() => OneOf(1027, 1027, 1027, 2027, 0);

    /// <summary>Mostly one of a player.</summary>
    long Offer()
    {
        // One time in four the traders' offers are included. As they fill whole pages, they would
        // otherwise crowd out the few of the players.
        bool ofAll = Chance.Next(4) == 0;
        // The list is read under the world's lock because the server changes it meanwhile. The 0
        // in front keeps the choice from being empty and also tries an offer that does not exist.
        lock (_world.Sync)
            return OneOf([0, .. _world.Feature<Market>().Offers.Where(offer => ofAll || !offer.Seller.IsInhabitant).Select(offer => offer.Item.Guid)]);
    }

    long Order()
    {
        lock (_world.Sync)
            return OneOf([0, .. _world.Feature<Employment>().Jobs.Select(job => job.Guid)]);
    }
}
