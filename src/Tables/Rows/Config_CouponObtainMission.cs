namespace Oxnyl.Client;

/// <summary>What to do at a fishing table for a coupon.</summary>
[Table(12)]
public sealed class Config_CouponObtainMission : ConfigRow<Config_CouponObtainMission>
{
    public int ID;
    public CouponObtainMissionType MissionType;
    public string MissionDesc;

    /// <summary>How often, or how much.</summary>
    public int MissionGoal;
    public int Weight;
}

public enum CouponObtainMissionType
{
    None, Kill, GoldConsume,
}
