/*
 * Describes what a privilege grants, for how long and how it is received; Config_Recharge points
 * here by id.
 */
namespace Oxnyl.Client;

/// <summary>Privileges that come with a purchase.</summary>
[Table(86)]
public sealed class Config_RechargePrivilege : ConfigRow<Config_RechargePrivilege>
{
    public int ID;
    public string PermissionsName;
    public NylRechargePrivilegeCategory PrivilegeCategory;
    public int NeedVip, PermissionsTime, ReceiveCount;
    public NylReceiveType ReceiveType;
    public int Reward;
    public bool ReserveExpired, Extendable;
    public int PermissionsSeconds;
    public bool AdminEnable;
}

public enum NylRechargePrivilegeCategory
{
    Once, MonthlyCard, TrialMonthlyCard,
}

/// <summary>
/// The default 0 is Initiative, so a row that leaves this unset does not count as Automatic.
/// </summary>
public enum NylReceiveType
{
    Initiative, Automatic,
}
