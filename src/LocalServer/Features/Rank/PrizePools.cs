/*
 * Keeps four pools, a daily and a weekly one for each of two kinds of score. Count adds what Tally
 * reports to the running scores, and List shows them with the pool's gold, the time left and the
 * result of the period before. When the day changes, CloseEnded freezes the lines of each pool
 * whose period is over, clears its scores and mails the prizes. Lines does the reckoning for both,
 * so players are paid by the same rule that the list shows.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Who wins most in a day or a week. When it ends, the best get their shares of the pool by mail. Weeks end on Sunday.</summary>
public sealed class PrizePools : Feature
{
    /// <summary>The first day of 1970 was a Thursday.</summary>
    const int DaysAfterMonday = 3;

    /// <summary>
    /// Shares by place, the first at index 0. They add up to 100, so the prizes cannot exceed the
    /// pool.
    /// </summary>
    static readonly int[] _percents = [40, 25, 15, 12, 8];

    readonly Dictionary<ZqPrizePoolRankType, Pool> _pools = new()
    {
        [ZqPrizePoolRankType.RedpacketDaily] = new("envelopes of the day", GoalKind.Envelopes, 1),
        [ZqPrizePoolRankType.RedpacketWeekly] = new("envelopes of the week", GoalKind.Envelopes, 7),
        [ZqPrizePoolRankType.WinGoldDaily] = new("gold of the day", GoalKind.GoldWon, 1),
        [ZqPrizePoolRankType.WinGoldWeekly] = new("gold of the week", GoalKind.GoldWon, 7),
    };

    /// <summary>
    /// The day up to which the pools are closed. It lags behind Clock.Day until CloseEnded has done
    /// its work.
    /// </summary>
    int _day;

    public PrizePools(GameWorld world)
        : base(world)
    {
        _day = Clock.Day;
        world.Feature<Tally>().Scored += Count;
        World.DayChanged += CloseEnded;
        Base.On<CB_GetPrizePoolRankListReq>(MsgId.CbGetPrizePoolRankList, List);
    }

    /// <summary>
    /// Numbers the periods, so that two days belong together when the results are equal. For a
    /// week, day 3 (a Sunday) gives 6 / 7 = 0 and day 4 (a Monday) gives 7 / 7 = 1. For a single
    /// day the number changes daily.
    /// </summary>
    static int PeriodOf(Pool pool, int day) => (day + DaysAfterMonday) / pool.Days;

    void Count(Role role, Score score)
    {
        foreach (var pool in _pools.Values)
        {
            if (pool.Kind == score.Kind)
                pool.Scores[role] = pool.Scores.GetValueOrDefault(role) + score.Amount;
        }
    }

    /// <summary>The house's stake, and more with all that is won.</summary>
    long GoldOf(Pool pool) =>
        (long)pool.Days * Tables.Value(GoalConstant.PoolADay) + pool.Scores.Values.Sum() * Tables.Value(GoalConstant.PoolPerMille) / 1000;

    List<Line> Lines(Pool pool)
    {
        long gold = GoldOf(pool);
        return [.. Ranks.Order(pool.Scores.Select(score => (score.Key, score.Value))).Select(line =>
        {
            // From the sixth place on this is 0, which leaves the prize at 0 and its text empty.
            // In a pool of 10,000 the first gets 4,000 and the fifth 800.
            int percent = _percents.ElementAtOrDefault(line.Rank - 1);
            return new Line(line.Role, new()
            {
                Rank = line.Rank,
                Value = line.Value,
                RoleGuid = line.Role.Guid,
                RoleName = line.Role.Name,
                HeadImgUrl = line.Role.Photo,
                Prize = gold * percent / 100,
                PrizePercent = percent > 0 ? $"{percent}%" : "",
            });
        })];
    }

    void List(Call call, CB_GetPrizePoolRankListReq request)
    {
        var reply = new CB_GetPrizePoolRankListResp { Type = request.Type };
        if (_pools.TryGetValue(request.Type, out var pool))
        {
            reply.PrizePool = GoldOf(pool);
            // The start of the next period, in seconds, less the present time. In the week of day
            // 4 that is (1 + 1) * 7 - 3 = day 11, the next Monday.
            reply.TimeLeft = (int)(((PeriodOf(pool, _day) + 1L) * pool.Days - DaysAfterMonday) * TimeSpan.SecondsPerDay - Clock.Seconds);
            reply.RankList.Add(Shown(Lines(pool)));
            reply.RankListPrev.Add(Shown(pool.Previous));
        }
        call.Reply(reply);

        IEnumerable<PbPrizePoolRankRowData> Shown(List<Line> lines) =>
            lines.Where(line => Ranks.IsShown(line.Record.Rank, line.Role, call.Role)).Select(line => line.Record);
    }

    void CloseEnded()
    {
        // Compares the day last closed with today, so _day may only move on after the loop.
        foreach (var (type, pool) in _pools.Where(pair => PeriodOf(pair.Value, _day) != PeriodOf(pair.Value, Clock.Day)))
        {
            // Must come before Clear, as Lines reads the scores. It returns a finished list, which
            // clearing does not touch.
            pool.Previous = pool.Scores.Count > 0 ? Lines(pool) : [];
            pool.Scores.Clear();
            // Inhabitants keep their places but are sent nothing, and their shares do not pass to
            // those below.
            foreach (var (role, record) in pool.Previous.Where(line => line.Record.Prize > 0 && !line.Role.IsInhabitant))
            {
                World.Feature<MailFeature>().Send(role, $"Place {record.Rank}: {pool.Name}", "Well fished, captain! Here is your share of the prize pool.",
                    Gold(record.Prize));
                if (record.Rank == 1 && type == ZqPrizePoolRankType.WinGoldDaily)
                    World.Feature<Honours>().Grant(role, Tables.Value(GoalConstant.ChampionTitle));
            }
        }
        _day = Clock.Day;
    }

    sealed record Line(Role Role, PbPrizePoolRankRowData Record);

    sealed record Pool(string Name, GoalKind Kind, int Days)
    {
        public Dictionary<Role, long> Scores { get; } = [];

        public List<Line> Previous { get; set; } = [];
    }
}
