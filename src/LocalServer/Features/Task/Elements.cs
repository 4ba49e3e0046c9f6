/*
 * Lets a role unlock, feed and wake elements, which add to its attributes. Operate checks the
 * request, runs Unlock, Feed or Wake, and stops with an error if that refuses. After a success it
 * compares the element's points with those from before and hands Strengthen the difference. The
 * elements are kept in the role's Owned, by the id of their row, and an element that is missing
 * there is locked.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>A role's elements: unlocked for gold, fed up to their last level, and woken up for gems.</summary>
public sealed class Elements : Feature
{
    /// <summary>
    /// Operate's range check relies on Unlocking being the lowest and Waking the highest.
    /// </summary>
    const int Unlocking = 0, Feeding = 1, Waking = 2;

    public Elements(GameWorld world)
        : base(world)
    {
        Cell.On<CC_GetElementDetailReq>(MsgId.CcGetElementDetail, (call, _) => call.Reply(Describe(call.Role.Of<Owned>().Values)));
        Cell.On<CC_ElementOpReq>(MsgId.CcElementOpration, Operate);
    }

    /// <summary>
    /// With 10 points a level, level 3 gives 30, or 60 once awake. A locked element gives 0, so
    /// unlocking adds the whole of level 1.
    /// </summary>
    static int PointsOf(Config_Element row, PbElementData? element) => element == null ? 0 : row.PointsALevel * element.Level * (element.Awaken ? 2 : 1);

    CC_GetElementDetailResp Describe(IReadOnlyCollection<PbElementData> owned) => new()
    {
        ElementList = { owned },
        SkillList = { owned.Where(element => element.Awaken).Select(element => Tables.Row<Config_Element>(element.Uid)!.Skill) },
    };

    /// <summary>The reply has no place for a refusal: the common error tells it.</summary>
    void Operate(Call call, CC_ElementOpReq request)
    {
        if (Tables.Row<Config_Element>(request.ElementId) is not { } row || request.OpType is < Unlocking or > Waking)
        {
            call.Player.ShowError(GameError.NotThere);
            return;
        }
        var role = call.Role;
        var element = role.Of<Owned>().GetValueOrDefault(row.UID);
        // This must be worked out before the operation, because Feed and Wake change the same
        // element object in place.
        int before = PointsOf(row, element);
        // The order of the cases matters: the null cases come first, so Feed and Wake always get
        // an element, and the last case can only be Waking.
        var refusal = (request.OpType, element) switch
        {
            (Unlocking, null) => Unlock(role, row),
            (Unlocking, _) => GoalError.ElementOpen,
            (_, null) => GoalError.ElementLocked,
            (Feeding, _) => Feed(role, row, element, request),
            _ => Wake(role, row, element),
        };
        call.ShowIfRefused(refusal);
        if (refusal != null)
            return;
        // Read again, because after unlocking the element is a new one and the variable still
        // holds null.
        element = role.Of<Owned>()[row.UID];
        Strengthen(role, new GearBonus((GearAttribute)row.Attribute, PointsOf(row, element) - before));
        call.Reply(new CC_ElementOpResp { OpType = request.OpType, Element = element, UnlockSkill = request.OpType == Waking ? row.Skill : 0 });
    }

    static void Strengthen(Role role, GearBonus bonus)
    {
        var before = role.Attributes.Clone();
        EquipmentFeature.Add(role.Attributes, [bonus], 1);
        // Full health stays full when the maximum grows; a wounded role keeps the health that it
        // had.
        if (before.Hp == before.MaxHp)
            role.Attributes.Hp = role.Attributes.MaxHp;
        EquipmentFeature.TellAttributes(role, before, isShown: false);
    }

    Enum? Unlock(Role role, Config_Element row)
    {
        var refusal = role.Level < row.NeedLevel ? GoalError.LevelTooLow : Belongings.Take(role, Gold(row.UnlockGold));
        if (refusal == null)
            role.Of<Owned>()[row.UID] = new PbElementData { Uid = row.UID, Level = 1 };
        return refusal;
    }

    /// <summary>"All" is no more than the last level needs.</summary>
    Enum? Feed(Role role, Config_Element row, PbElementData element, CC_ElementOpReq request)
    {
        // What is missing up to the last level. With LevelExp 100, 200, 300, level 2 and 50 points
        // it is 200 + 300 - 50 = 450. The last level is one above the length of the array, here 4,
        // where nothing is left to sum.
        int missing = row.LevelExp.Skip(element.Level - 1).Sum() - element.Exp;
        if (missing <= 0)
            return GoalError.ElementGrown;
        if (request.ItemId != row.Food)
            return GameError.NoSuchItem;
        long owned = World.Feature<BagFeature>().CountOf(role, row.Food);
        // The upper bound rounds up: for 450 missing at 100 a piece it is (450 + 99) / 100 = 5.
        // The lower bound of 1 makes a role without food still ask Take for one piece, rather than
        // feed nothing.
        int count = request.UseAll ? (int)Math.Clamp(owned, 1, (missing + row.FoodExp - 1) / row.FoodExp) : 1;
        if (Belongings.Take(role, new Goods(row.Food, count)) is { } refusal)
            return refusal;
        // Surplus of the last piece is lost: five pieces are worth 500, but only 450 are added.
        element.Exp += Math.Min(missing, count * row.FoodExp);
        // One feeding can pass several levels: 500 points at level 2 pay 200 and then 300, ending
        // at level 4 with 0. The level is tested first, since the last one has no entry in
        // LevelExp.
        for (; element.Level <= row.LevelExp.Length && element.Exp >= row.LevelExp[element.Level - 1]; element.Level++)
            element.Exp -= row.LevelExp[element.Level - 1];
        return null;
    }

    Enum? Wake(Role role, Config_Element row, PbElementData element)
    {
        // Take stands last, so gems are asked for only when the element is grown and not yet
        // awake.
        var refusal = element.Awaken ? GoalError.ElementAwake
            : element.Level <= row.LevelExp.Length ? GoalError.ElementTooYoung
            : Belongings.Take(role, Gems(row.WakeUpGems));
        element.Awaken |= refusal == null;
        return refusal;
    }

    sealed class Owned : Dictionary<int, PbElementData>;
}
