/*
 * Writes the money and levels that the cell server reports into the avatar's properties, then
 * tells listeners. A message carries one kind and its new value, which replaces the old one and is
 * not added to it. RegisterCurrencyMsg binds both handlers and is called from RegisterBagMsg.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>What the avatar owns in money, and its levels, as the cell server reports their changes.</summary>
public partial class Avatar
{
    void RegisterCurrencyMsg()
    {
        On<CC_SyncCurrency>(MsgId.CcCurrencySync, HandleCurrencySync);
        On<CC_RoleInfoChange>(MsgId.CcRoleInfoChangeSync, HandleRoleInfoChange);
    }

    void HandleCurrencySync(CC_SyncCurrency m)
    {
        var type = (ZqCurrencyType)m.CurrencyType;
        switch (type)
        {
            case ZqCurrencyType.DragonCrystal: DragonCrystal = m.CurrencyValue; break;
            case ZqCurrencyType.BindDragonCrystal: BindDragonCrystal = m.CurrencyValue; break;
            case ZqCurrencyType.Gold: Gold = m.CurrencyValue; break;
            case ZqCurrencyType.Exp: Exp = m.CurrencyValue; break;
            // Here alone the total is read as well: a value of 30 with a total of 500 sets
            // ArenaCash to 30 and TotalArenaCash to 500.
            case ZqCurrencyType.ArenaCash: (ArenaCash, TotalArenaCash) = (m.CurrencyValue, m.CurrencyTotal); break;
            case ZqCurrencyType.GoldCash: GoldenCash = m.CurrencyValue; break;
            case ZqCurrencyType.GambleGold: GambleGold = m.CurrencyValue; break;
            case ZqCurrencyType.GambleGem: GambleGem = m.CurrencyValue; break;
            case ZqCurrencyType.GambleEnvelope: GambleEnvelope = m.CurrencyValue; break;
            case ZqCurrencyType.GoldXchg: TakeGold = m.CurrencyValue; break;
        }
        // Reached for types without a case too; listeners then get that type, though no property
        // was set.
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.MyMoneyChange, this, type);
    }

    void HandleRoleInfoChange(CC_RoleInfoChange m)
    {
        switch (m.Type)
        {
            case ZqRoleInfoChangeType.RoleLevel: Level = m.Value; break;
            case ZqRoleInfoChangeType.VipLevel: VipLv = m.Value; break;
            case ZqRoleInfoChangeType.VipExp: VipExp = m.Value; break;
            // Leaves the method instead of the switch, so an unknown type raises no event.
            default: return;
        }
        // Carries VipLv whichever of the three changed; a listener that wants Level or VipExp has
        // to read it from the avatar.
        Raise(EntityEventType.RoleInfoChange, ID, VipLv);
    }
}
