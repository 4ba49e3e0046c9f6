using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>One free draw a day, and the records of the gold that was drawn, the newest first.</summary>
public sealed class DailyDip : WelfareKind
{
    /// <summary>The row of the drop units that holds the prizes.</summary>
    const int PrizeUnit = 300001;

    readonly Records<PbKoiRecord> _records = new();

    public DailyDip(GameWorld world)
        : base(world)
    {
        Base.On<CB_WelfareFetchDailyLuckyDipInfoReq>(MsgId.CbWelfareFetchDailyLuckyDipInfo,
            (call, _) => call.Reply(new CB_WelfareFetchDailyLuckyDipInfoResp { Items = { Prizes.Select(prize => prize.Slot) } }));
        Base.On<CB_WelfareDailyLuckyDipReq>(MsgId.CbWelfareDailyLuckyDip, (call, _) => call.Reply(Draw(call.Role)));
        Base.On<CB_FetchKoiRecordsReq>(MsgId.CbFetchKoiRecords, List);
    }

    List<(PbDailyLuckyDipItem Slot, double Weight)> Prizes => [.. Tables.Row<Config_DropUnit>(PrizeUnit)!.DropItemList.DropItem
        .Select((item, index) => (new PbDailyLuckyDipItem { Index = index, ItemId = item.ItemId, ItemNum = item.Count }, item.Prob))];

    /// <summary>Its state is 1 while today's draw is open.</summary>
    protected override void Describe(Role role, PbWelfareData data) => data.DailyLuckyDip = new() { Status = IsToday(role.Of<LastDraw>().Time) ? 0 : 1 };

    /// <summary>What does not fit into the bag comes by mail: a refusal after the draw would let him draw again.</summary>
    CB_WelfareDailyLuckyDipResp Draw(Role role)
    {
        if (IsToday(role.Of<LastDraw>().Time))
            return new() { Ret = GoalError.Drawn.Ret() };
        role.Of<LastDraw>().Time = Clock.Seconds;
        var slot = World.Chance.Weighted(Prizes, prize => prize.Weight).Slot;
        if (!role.IsInhabitant)
            World.Feature<MailFeature>().GiveOrSend(role, "Your lucky dip", new Goods(slot.ItemId, slot.ItemNum));
        if (Belongings.CurrencyOf(slot.ItemId) == ZqCurrencyType.GambleGold)
            Record(role, slot.ItemNum);
        return new() { Index = slot.Index };
    }

    void Record(Role role, long gold) => _records.Add(new()
    {
        NickName = role.Name,
        HeadImgUrl = role.Photo,
        Uid = role.Account.UserId,
        VipLvl = role.VipLevel,
        Reward = gold,
        Timestamp = Clock.Seconds,
    });

    void List(Call call, CB_FetchKoiRecordsReq request)
    {
        // The server's own players draw when somebody looks.
        foreach (var inhabitant in Roles.Inhabitants)
            Draw(inhabitant);
        call.Reply(request.Start < 0 || request.Count < 0
            ? new CB_FetchKoiRecordsResp { Ret = GameError.WrongAmount.Ret() }
            : new CB_FetchKoiRecordsResp { Start = request.Start, Records = { _records.Page(request.Start, request.Count) } });
    }

    sealed class LastDraw
    {
        public long Time;
    }
}
