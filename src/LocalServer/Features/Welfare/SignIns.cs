/*
 * Pays a role one table row for each day signed in or made up, and bonuses once enough days are
 * counted. The two requests and the claims registered with Welfare end in SignIn, MakeUp or
 * TakeBonus. These fetch the state through RoundOf, which begins a new round where one is due, and
 * pay through Welfare.Pay, whose callback changes the round only after the goods have changed
 * hands. Count is both the number of days paid and the index of the next row.
 */
using Oxnyl.Client;
using Q7GameMessage;
using static Oxnyl.Server.WelfareFeature;

namespace Oxnyl.Server;

/// <summary>
/// A round of sign-ins begins with a role's first and has as many days as the table has rows. Each pays at once; a day that was missed can be made up for
/// gems, and so the bonus of a full round still be reached.
/// </summary>
public sealed class SignIns : WelfareKind
{
    public SignIns(GameWorld world)
        : base(world)
    {
        Base.On<CB_WelfareSignInReq>(MsgId.CbWelfareSignIn,
            (call, _) => Answer(call, SignIn(call.Role), data => new BC_WelfareSignInResp { SignInData = data }));
        Base.On<CB_AdditionalSignInReq>(MsgId.CbAdditionalSignIn,
            (call, _) => Answer(call, MakeUp(call.Role), data => new BC_AdditionalSignInResp { SignInData = data }));
        Welfare.Claims[ZqWelfareType.SignIn] = (role, _) => SignIn(role);
        Welfare.Claims[ZqWelfareType.WeeklySignIn] = TakeBonus;
    }

    IReadOnlyList<Config_NewSign> Days => Tables.Rows<Config_NewSign>();

    protected override void Describe(Role role, PbWelfareData data)
    {
        var round = RoundOf(role);
        data.SignInData = Record(round);
        data.WeeklySignInData = new()
        {
            Count = round.Count,
            RewardCount = round.Count,
            Continuous = round.Count,
            ContinuousRewardFlags = round.Bonuses,
            LastTime = round.LastTime,
        };
    }

    /// <summary>
    /// While Count is 0, FirstDay moves along with today, so that a look at the record does not
    /// start a round. With 7 rows and FirstDay 100 the round lasts through day 106; on day 107 it
    /// is cleared, bonuses not yet taken included. LastTime stays.
    /// </summary>
    Round RoundOf(Role role)
    {
        var round = role.Of<Round>();
        if (round.Count == 0 || Clock.Day >= round.FirstDay + Days.Count)
            (round.FirstDay, round.Count, round.MadeUp, round.Bonuses) = (Clock.Day, 0, 0, 0);
        return round;
    }

    PbSignInData Record(Round round) =>
        new() { LastTime = round.LastTime, Count = round.Count, RewardCount = round.Count, AdditionalCount = round.MadeUp, AdditionalLeft = Missed(round) };

    /// <summary>As far as they can still be made up.</summary>
    int Missed(Round round) => Math.Min(
        Clock.Day - round.FirstDay - round.Count + (IsToday(round.LastTime) ? 1 : 0), Tables.Rows<Config_AdditionalSignInCost>().Count - round.MadeUp);

    void Answer(Call call, Enum? refusal, Func<PbSignInData, Google.Protobuf.IMessage> reply)
    {
        call.ShowIfRefused(refusal);
        if (refusal == null)
            call.Reply(reply(Record(RoundOf(call.Role))));
    }

    Enum? SignIn(Role role)
    {
        var round = RoundOf(role);
        if (IsToday(round.LastTime))
            return GoalError.SignedIn;
        return Welfare.Pay(role, ZqWelfareType.SignIn, Tables.Reward(Days[round.Count].SignReward), () =>
        {
            (round.Count, round.LastTime) = (round.Count + 1, Clock.Seconds);
            World.Feature<Tally>().Add(role, new(GoalKind.SignIns));
        });
    }

    Enum? MakeUp(Role role)
    {
        var round = RoundOf(role);
        // Today is not a missed day, so Missed adds its sign-in back: with FirstDay 100, today 104
        // and Count 3, one of them today's, 104 - 100 - 3 + 1 = 2 are missing.
        if (Missed(round) < 1)
            return GoalError.NothingMissed;
        // The price rises through its own table by MadeUp, while the reward is the round's next
        // row, whichever date was missed. LastTime is left alone, so today's sign-in stays open.
        var price = Gems(Tables.Rows<Config_AdditionalSignInCost>()[round.MadeUp].ExtraSignInCost);
        return Welfare.Pay(role, ZqWelfareType.SignIn, Tables.Reward(Days[round.Count].SignReward),
            () => (round.Count, round.MadeUp) = (round.Count + 1, round.MadeUp + 1), price);
    }

    Enum? TakeBonus(Role role, int day)
    {
        var round = RoundOf(role);
        // Made-up days are in Count and so help to reach a bonus.
        if (Days.FirstOrDefault(row => row.DayCount == day) is not { ContinuousReward: > 0 } row || round.Count < day)
            return GoalError.NotDone;
        return (round.Bonuses & Bit(day)) != 0 ? GameError.AlreadyCollected
            : Welfare.Pay(role, ZqWelfareType.WeeklySignIn, Tables.Reward(row.ContinuousReward), () => round.Bonuses |= Bit(day));
    }

    sealed class Round
    {
        public int FirstDay, Count, MadeUp, Bonuses;
        public long LastTime;
    }
}
