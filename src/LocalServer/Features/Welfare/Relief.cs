/*
 * Pays a bankrupt role a small sum, with a pause between two payments. Refusal decides both what
 * Describe shows and what Take allows, so the two agree.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>A little gold, now and then, for one who has run out.</summary>
public sealed class Relief : WelfareKind
{
    public Relief(GameWorld world)
        : base(world) => Welfare.Claims[ZqWelfareType.Relieve] = Take;

    /// <summary>
    /// Only the first row counts, and the table must have one.
    /// </summary>
    Config_SystemGivingReward Rules => Tables.Rows<Config_SystemGivingReward>()[0];

    protected override void Describe(Role role, PbWelfareData data)
    {
        // The flag is set on a copy, so the role's kept record stays as it is.
        data.RelieveData = role.Of<PbRelieveData>().Clone();
        data.RelieveData.CanReceive = Refusal(role) == null;
    }

    /// <summary>
    /// With a last payment at 1000 and an interval of 600, the next is open from 1600 on.
    /// </summary>
    Enum? Refusal(Role role) => !World.Feature<Bankruptcy>().IsBankrupt(role) ? GoalError.NotBankrupt
        : Clock.Seconds < role.Of<PbRelieveData>().LastTime + Rules.Interval ? GameError.TooSoon
        : null;

    Enum? Take(Role role, int index)
    {
        var given = role.Of<PbRelieveData>();
        return Refusal(role)
            ?? Welfare.Pay(role, ZqWelfareType.Relieve, Tables.Reward(Rules.Reward), () => (given.LastTime, given.Count) = (Clock.Seconds, given.Count + 1));
    }
}
