/*
 * Describes a lottery by its kind, its means of payment and its prices, with the possible prizes
 * as a list of items, each with a number and a weight.
 */
namespace Oxnyl.Client;

/// <summary>The lotteries and what can be won.</summary>
[Table(53)]
public sealed class Config_DrawReward : ConfigRow<Config_DrawReward>
{
    public int ID;
    public string Name;
    public DrawRewardType DrawType;
    public DrawConsumptionType ConsumptionType;
    public int SingleGoldPrice, SingleEnvelopePrice, DiscountValue;
    public ClassMember Member;

    public sealed class ClassMember
    {
        public ClassUnit[] Unit;

        public sealed class ClassUnit
        {
            [IdOf<Config_Props>] public int ItemId;
            public int ItemNum, Weight;
        }
    }
}

/// <summary>
/// There is no None: SilverDraw is 0, which is also what a new row holds before it is read.
/// </summary>
public enum DrawRewardType
{
    SilverDraw, GoldDraw, SunDraw, MaxDraw, CoralDraw,
}

/// <summary>
/// DrawByGold is 0, and so the value of a field that was never set.
/// </summary>
public enum DrawConsumptionType
{
    DrawByGold, DrawByEnvelope, ByCoral,
}
