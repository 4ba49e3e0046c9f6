/*
 * Describes an exchange: its kind, what it consumes, what it yields and the limits on it.
 */
namespace Oxnyl.Client;

/// <summary>What envelopes and other money can be turned into.</summary>
[Table(35)]
public sealed class Config_RedeemEnvelope : ConfigRow<Config_RedeemEnvelope>
{
    public int ID;
    public string RedeemName;
    public NylRedeemType RedeemType;
    public string RedeemDes, GivingDes;
    [PathOf(PathKind.Picture)] public string NeedVipIcon, IconPath;
    public int Consumption, RedeemProp, RedeemNum, FirstGive, MaxExchange, RedeemLimit, NeedVip;
}

/// <summary>
/// Has no neutral entry: an unset type reads as RedeemEnvelope, which is 0.
/// </summary>
public enum NylRedeemType
{
    RedeemEnvelope, RedeemGold, RedeemGem, RedeemItem, RedeemPhone, RedeemJdk, CoralRedeemPhone, PearlRedeemCoral, RedeemExtension,
}
