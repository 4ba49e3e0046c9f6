/*
 * Pairs a goal in gold with a purchase, whose row is found in Config_Recharge by RechargeId.
 */
namespace Oxnyl.Client;

/// <summary>Tasks with a goal in gold.</summary>
[Table(54)]
public sealed class Config_ManleyTask : ConfigRow<Config_ManleyTask>
{
    public int ID, TaskGroup;
    public string TaskName, TaskDesc;
    public int TransferCopy;
    public ZqUICopyType CopyType;
    public int ObtainGold;
    /// <summary>
    /// Leads on to the item sold and its privilege, which stand in the Config_Recharge row.
    /// </summary>
    [IdOf<Config_Recharge>] public int RechargeId;
    public int Privilege, Reward;
    public bool PrivilegeReset;
}
