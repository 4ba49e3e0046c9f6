/*
 * Changes the halidoms that a role owns. Each request goes through Change, which finds the halidom
 * by its Guid, applies the given change and, unless that was refused, sends the home's figures and
 * the halidom anew. Improve and Fuse take their payment as the last check, so nothing is lost on a
 * refusal.
 */
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Improving, fusing and equipping halidoms.</summary>
public sealed class Halidoms : HomeFeature
{
    public Halidoms(GameWorld world)
        : base(world)
    {
        Base.OnUnanswered<CB_HalidomImproveReq>(MsgId.CbHalidomImprove, (role, request) =>
            Change(role, request.HalidomGuid, halidom => Improve(role, halidom)));
        Base.OnUnanswered<CB_HalidomFuseReq>(MsgId.CbHalidomFuse, (role, request) =>
            Change(role, request.HalidomGuid, halidom => Fuse(role, halidom, request.BloodCrystalId)));
        Base.OnUnanswered<CB_HalidomEquipOnReq>(MsgId.CbHalidomEquipOn, (role, request) =>
            Change(role, request.HalidomGuid, halidom => Equip(role, halidom, true)));
        Base.OnUnanswered<CB_HalidomEquipOffReq>(MsgId.CbHalidomEquipOff, (role, request) =>
            Change(role, request.HalidomGuid, halidom => Equip(role, halidom, false)));
    }

    public static void Show(Role owner, Halidom halidom) => owner.Push(MsgId.BcHalidomInfoChange, new BC_HalidomInfoChangeSync { Halidom = halidom.Record() });

    static Enum? Change(Role role, long guid, Func<Halidom, Enum?> change)
    {
        if (role.Of<Home>().Halidoms.Find(halidom => halidom.Guid == guid) is not { } found)
            return GameError.NoSuchItem;
        if (change(found) is { } refusal)
            return refusal;
        // Level, skills and being equipped all enter into the charm, so the figures are sent after
        // the change.
        Homes.ShowFigures(role);
        Show(role, found);
        return null;
    }

    /// <summary>One at a time.</summary>
    static Enum? Equip(Role role, Halidom halidom, bool isOn)
    {
        // Home.Equipped returns the first one it finds, so the former must be taken off before
        // another is put on. It is shown here because Change shows only the one requested.
        if (isOn && role.Of<Home>().Equipped is { } former)
        {
            former.IsEquipped = false;
            Show(role, former);
        }
        halidom.IsEquipped = isOn;
        return null;
    }

    Enum? Improve(Role role, Halidom halidom)
    {
        if (halidom.Level >= Value(HomeConstant.HalidomMostLevel))
            return HomeError.Highest;
        // The price rises with the present level: going from 3 to 4 costs three times the
        // constant.
        if (Belongings.Take(role, Gold(halidom.Level * Value(HomeConstant.HalidomPrice))) is { } refusal)
            return refusal;
        halidom.Level++;
        return null;
    }

    Enum? Fuse(Role role, Halidom halidom, int crystal)
    {
        // Only skills still missing are drawn, so none comes twice. With GreenThumb alone, the
        // draw is between the other two; with all of them, it is refused before a crystal is
        // taken.
        var lacking = Enum.GetValues<HalidomSkill>().Except(halidom.Skills).ToList();
        if (lacking.Count == 0)
            return HomeError.Highest;
        if ((crystal != Value(HomeConstant.Crystal) ? GameError.NoSuchItem : Belongings.Take(role, new Goods(crystal, 1))) is { } refusal)
            return refusal;
        halidom.Skills.Add(lacking[World.Chance.Next(lacking.Count)]);
        return null;
    }
}
