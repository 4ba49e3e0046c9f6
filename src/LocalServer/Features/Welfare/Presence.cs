/*
 * Keeps count of the days on which a role comes and of the time it stays, and pays three kinds of
 * claims from that. VisitsOf is the way to the role's Visits for login, tick, Describe and claims
 * alike, and it opens a new day when the date has changed. Stay then adds the time of a tick. The
 * claims compare their table row with these counts, and their callbacks given to Welfare.Pay mark
 * what was taken.
 */
using Oxnyl.Client;
using Q7GameMessage;
using static Oxnyl.Server.WelfareFeature;

namespace Oxnyl.Server;

/// <summary>What a role gets for being here: at his first visit, on the first seven days that he comes, and for the time that he stays in a day.</summary>
public sealed class Presence : WelfareKind
{
    public Presence(GameWorld world)
        : base(world)
    {
        Roles.LoggedIn += role => VisitsOf(role);
        World.Ticked += time =>
        {
            // VisitsOf runs before Stay, so a role that plays past midnight has its new day
            // opened, and today's time set to zero, before the tick is added.
            foreach (var role in Roles.Playing)
                Stay(VisitsOf(role), time);
        };
        Welfare.Claims[ZqWelfareType.Newbie] = TakeWelcome;
        Welfare.Claims[ZqWelfareType.SevenDays] = TakeDay;
        Welfare.Claims[ZqWelfareType.Online] = TakeTime;
    }

    protected override void Describe(Role role, PbWelfareData data)
    {
        var visits = VisitsOf(role);
        // Days goes on growing with later visits, so it is capped at the number of rows before it
        // is turned into bits. Subtracting 1 from the single bit of the following day sets all
        // bits below it.
        int days = Math.Min(visits.Days, Tables.Rows<Config_SevenDaysRewards>().Count);
        data.NewbiwData = new() { Newbie = !visits.IsWelcomed };
        data.SevenDaysData = new() { FirstTime = visits.FirstTime, LoginState = Bit(days + 1) - 1, RewardState = visits.DaysTaken };
        data.OnlineData = new()
        {
            LastTime = Clock.Seconds,
            OnlineTimespan = (int)visits.Today.TotalSeconds,
            TotalOnlineTimespan = (int)visits.Total.TotalSeconds,
            RewardState = visits.TimesTaken,
            Count = int.PopCount(visits.TimesTaken),
        };
    }

    /// <summary>
    /// Can be called as often as needed, since a second call on the same day changes nothing. Days
    /// is 0 only before the first visit, so FirstTime must be set before the day is counted.
    /// </summary>
    Visits VisitsOf(Role role)
    {
        var visits = role.Of<Visits>();
        if (visits.Days == 0)
            visits.FirstTime = Clock.Seconds;
        // Days counts visits, not a streak: coming on days 10, 11 and 15 gives 3. Today's time and
        // its claims start again, while DaysTaken and Total are kept.
        if (visits.LastDay != Clock.Day)
            (visits.LastDay, visits.Days, visits.Today, visits.TimesTaken) = (Clock.Day, visits.Days + 1, TimeSpan.Zero, 0);
        return visits;
    }

    /// <summary>Of a tick across midnight only the later part is today's.</summary>
    void Stay(Visits visits, TimeSpan time)
    {
        // At ten seconds past midnight, a tick of 30 seconds adds 10 to Today and 30 to Total.
        visits.Today += time < Clock.Now.UtcDateTime.TimeOfDay ? time : Clock.Now.UtcDateTime.TimeOfDay;
        visits.Total += time;
    }

    Enum? TakeWelcome(Role role, int index)
    {
        var visits = VisitsOf(role);
        return visits.IsWelcomed ? GameError.AlreadyCollected
            : Welfare.Pay(role, ZqWelfareType.Newbie, Tables.Reward(Tables.Value(GoalConstant.NewbieReward)), () => visits.IsWelcomed = true);
    }

    Enum? TakeDay(Role role, int day)
    {
        var visits = VisitsOf(role);
        // The claim names a day, which is matched with DayCount and not with the row's id. A day
        // that was reached can still be claimed on later visits.
        if (Tables.Rows<Config_SevenDaysRewards>().FirstOrDefault(row => row.DayCount == day) is not { } row || visits.Days < day)
            return GoalError.NotDone;
        return (visits.DaysTaken & Bit(day)) != 0 ? GameError.AlreadyCollected
            : Welfare.Pay(role, ZqWelfareType.SevenDays, Tables.Reward(row.Reward), () => visits.DaysTaken |= Bit(day));
    }

    Enum? TakeTime(Role role, int id)
    {
        var visits = VisitsOf(role);
        // Today starts again at midnight, so the time must be reached and claimed within one day.
        if (Tables.Row<Config_OnlineReward>(id) is not { } row || visits.Today.TotalSeconds < row.OnlineTime)
            return GoalError.NotDone;
        // The row's id chooses a bit of an int, so ids have to stay within its range and differ
        // from one another.
        return (visits.TimesTaken & Bit(id)) != 0 ? GameError.AlreadyCollected
            : Welfare.Pay(role, ZqWelfareType.Online, Tables.Reward(row.Reward), () => visits.TimesTaken |= Bit(id));
    }

    sealed class Visits
    {
        public long FirstTime;
        /// <summary>
        /// LastDay starts at -1 so that a first visit on day 0 would also count as a new day.
        /// </summary>
        public int LastDay = -1, Days, DaysTaken, TimesTaken;
        public TimeSpan Today, Total;
        public bool IsWelcomed;
    }
}
