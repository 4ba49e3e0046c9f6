using System.Globalization;
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>
/// The gold that all tables of a room save up from their bets. Whoever catches a boss gets a share, on top of what the boss pays. The server's own players
/// stay out of it: their gold comes from nowhere.
/// </summary>
public sealed class BonusPools : Feature
{
    public const decimal SavedOfBet = 0.01m;

    const int KeptRecords = 100;

    /// <summary>The share at the room's highest bet; a lower bet gets as much less.</summary>
    static readonly Dictionary<BonusBossGrade, decimal> _shares = new() { [BonusBossGrade.C] = 0.1m, [BonusBossGrade.B] = 0.2m, [BonusBossGrade.A] = 0.4m };

    readonly Dictionary<int, Pool> _pools = [];

    /// <summary>Payouts that the next state of a seat is to tell.</summary>
    readonly Dictionary<Seat, (long Value, long ByGun)> _untold = [];

    /// <summary>The newest first.</summary>
    readonly List<PbFetchPoolDivideUpRecord> _records = [];

    public BonusPools(GameWorld world)
        : base(world)
    {
        var shooting = world.Feature<Shooting>();
        shooting.Fired += Save;
        shooting.Caught += Divide;
        world.Feature<FishingRooms>().DescribingSeat += Describe;
        World.DayChanged += () => _pools.Values.ToList().ForEach(pool => pool.PaidToday = 0);
        Cell.On<CC_QueryGoldPoolInfoReq>(MsgId.CcQueryGoldPoolInfo, TellPools);
        Cell.On<CC_FetchPoolDivideUpRecordsReq>(MsgId.CcFetchPoolDivideUpRecords, TellRecords);
    }

    Pool? PoolOf(Config_CopyType room) => room.BossBonusPoolId < 1 ? null
        : _pools.GetValueOrDefault(room.BossBonusPoolId) ?? (_pools[room.BossBonusPoolId] = new Pool(room.BossBonusPoolId) { Value = room.BossStock });

    void Save(Seat seat) => PoolOf(seat.Table.Rules)?.Value += seat.Role.IsInhabitant ? 0 : seat.Stake * SavedOfBet;

    void Divide(Catch caught)
    {
        var (seat, boss) = (caught.Seat, caught.Fish.Species.Row);
        if (seat.Role.IsInhabitant || PoolOf(seat.Table.Rules) is not { } pool || !_shares.TryGetValue(boss.BonusBossGrade, out decimal share))
            return;
        var gun = seat.Angler.Gun!;
        share *= (decimal)caught.Stake / seat.Table.Bets[^1];
        long value = (long)(pool.Value * share), byGun = Math.Min(value * gun.BonusPoolAdditional / 100, (long)pool.Value - value);
        if (Belongings.Give(seat.Role, Gold(value + byGun)) != null)
            return;
        pool.Value -= value + byGun;
        pool.PaidToday += value + byGun;
        _untold[seat] = (value, byGun);
        _records.Insert(0, new PbFetchPoolDivideUpRecord
        {
            NickName = seat.Role.Name,
            Uid = seat.Role.Account.UserId,
            Timestamp = Clock.Seconds,
            DivideValue = value + byGun,
            DivideRate = share.ToString("0.#%", CultureInfo.InvariantCulture),
            DivideRateAdd = $"{gun.BonusPoolAdditional}%",
            MonsterId = boss.UID,
            GunId = gun.UID,
            GunName = gun.GunName,
            Multiple = caught.Stake,
            Cannon = caught.Stake,
            CopyId = seat.Table.Rules.UID,
            WinGold = caught.Gold,
        });
        if (_records.Count > KeptRecords)
            _records.RemoveAt(KeptRecords);
    }

    void Describe(Seat seat, CC_GambleDataSync state)
    {
        if (PoolOf(seat.Table.Rules)?.Describe() is not { } item)
            return;
        if (_untold.Remove(seat, out var payout))
            (item.DivideValue, item.DivideValueAdditional) = payout;
        state.BonusPooData.Add(item);
    }

    /// <summary>The id 0 asks for all.</summary>
    void TellPools(Call call, CC_QueryGoldPoolInfoReq request) => call.Reply(new CC_QueryGoldPoolInfoResp
    {
        BonusPoolData =
        {
            Tables.Rows<Config_CopyType>().Select(PoolOf).OfType<Pool>().Distinct()
                .Where(pool => request.PoolId == 0 || pool.Id == request.PoolId).Select(pool => pool.Describe()),
        },
    });

    /// <summary>The type 1 asks for the own payouts, any other for everybody's.</summary>
    void TellRecords(Call call, CC_FetchPoolDivideUpRecordsReq request) => call.Reply(new CC_FetchPoolDivideUpRecordsResp
    {
        Start = request.Start,
        Records = { _records.Where(record => request.Type != 1 || record.Uid == call.Role.Account.UserId).Skip(request.Start).Take(request.Count) },
    });

    sealed class Pool(int id)
    {
        public int Id { get; } = id;

        public decimal Value { get; set; }

        public long PaidToday { get; set; }

        public BonusPoolDataItem Describe() => new() { PoolId = Id, PoolValue = (long)Value, DivideSumToday = PaidToday };
    }
}
