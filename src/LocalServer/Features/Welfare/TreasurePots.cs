/*
 * Collects a percentage of the gold that a role spends and pays it out when the role opens the
 * pot. Save listens to the tally and fills, Open empties through Welfare.Pay, and both take their
 * limits from the row that StepOf picks by today's openings. With all rows used, nothing is saved
 * or opened until the next day.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>The house puts a share of every stake aside. Each opening of a day has a row of its own, for a larger pot.</summary>
public sealed class TreasurePots : WelfareKind
{
    public TreasurePots(GameWorld world)
        : base(world)
    {
        world.Feature<Tally>().Scored += Save;
        Welfare.Claims[ZqWelfareType.TreasurePot] = Open;
    }

    protected override void Describe(Role role, PbWelfareData data)
    {
        var pot = role.Of<Pot>();
        data.TreasurePotData =
            new() { GoldSaved = pot.Gold, Full = pot.Gold >= StepOf(pot)?.RewardMax, CountToday = OpenedToday(pot), LastTime = pot.LastTime };
    }

    /// <summary>
    /// Nothing resets the count at midnight; it reads as 0 once LastTime lies on another day.
    /// </summary>
    int OpenedToday(Pot pot) => IsToday(pot.LastTime) ? pot.Opened : 0;

    Config_TreasurePot? StepOf(Pot pot) => Tables.Rows<Config_TreasurePot>().ElementAtOrDefault(OpenedToday(pot));

    void Save(Role role, Score score)
    {
        var pot = role.Of<Pot>();
        // Amount times percent gives hundredths: 30 gold at 2 percent add 60. A pot already above
        // the row's limit is skipped, since Math.Min would cut it down.
        if (score.Kind == GoalKind.GoldSpent && StepOf(pot) is { } step && pot.Gold < step.RewardMax)
            pot.Hundredths = Math.Min(pot.Hundredths + score.Amount * step.StorePercent, step.RewardMax * 100L);
    }

    Enum? Open(Role role, int index)
    {
        var pot = role.Of<Pot>();
        if (StepOf(pot) is not { } step)
            return GoalError.ComeTomorrow;
        if (role.VipLevel < step.NeedVipLv)
            return GoalError.VipTooLow;
        if (pot.Gold < step.RewardMin)
            return GoalError.NotDone;
        // OpenedToday is read before LastTime is set; afterwards an earlier day's count would pass
        // for today's.
        return Welfare.Pay(role, ZqWelfareType.TreasurePot, [Gold(pot.Gold * (World.Chance.Next(100) < step.DoubleProbability ? 2 : 1))],
            () => (pot.Hundredths, pot.Opened, pot.LastTime) = (0, OpenedToday(pot) + 1, Clock.Seconds));
    }

    sealed class Pot
    {
        /// <summary>A share of a small bet is less than one gold.</summary>
        public long Hundredths;

        public long LastTime;
        public int Opened;

        public long Gold => Hundredths / 100;
    }
}
