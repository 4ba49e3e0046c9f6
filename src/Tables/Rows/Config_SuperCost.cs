/*
 * Holds a spending reward as plain whole numbers, with no marked references.
 */
namespace Oxnyl.Client;

/// <summary>Rewards for spending.</summary>
[Table(5)]
public sealed class Config_SuperCost : ConfigRow<Config_SuperCost>
{
    public int ID, FirstRecharge, AgainRecharge, Interval, Reward, FirstTitle, FirstGiveTitle, AgainTitle, AgainGiveTitle;
}
