using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>The skills that a role has learned, and their buttons. Each level of a skill is a row of its own, which names the next and its price.</summary>
public sealed class SkillFeature : Feature
{
    /// <summary>What everybody begins with: the shot and the two charms of the tables, and three blows for adventures.</summary>
    static readonly (int Id, ZqSkillBtnType Button)[] _first =
    [
        (1001, ZqSkillBtnType.BtnAtk), (2001, ZqSkillBtnType.LockTarget), (3001, ZqSkillBtnType.Violent),
        (220001, ZqSkillBtnType.BtnA), (221001, ZqSkillBtnType.BtnB), (222001, ZqSkillBtnType.BtnC),
    ];

    public SkillFeature(GameWorld world)
        : base(world)
    {
        Cell.On<CC_SkillOnceLevelUpReq>(MsgId.CcSkillOnceLevelUp, (call, request) => LevelUpOnce(call.Role, request.Skillid));
        Cell.On<CC_SkillAutoLevelUpReq>(MsgId.CcSkillAutoLevelUp, (call, _) => LevelUpAll(call.Role));
        Cell.OnUnanswered<CC_SwapSkillReq>(MsgId.CcSkillSwap, (role, request) => Swap(role, request.SrcSkillId, request.TargerBtnType));
        // The unit takes its skills when it is made, so they come before the room does.
        Rooms.Arriving += player => Tell(player.Role!);
    }

    /// <summary>A feature that changes them tells the client.</summary>
    public static List<pbSkillInfo> Of(Role role) => role.Of<Learned>();

    public static void Tell(Role role) => role.Tell(MsgId.CcSkillSyncAllToClient, new CC_SkillAllSyncToClientSync { Skills = { Of(role) } });

    /// <summary>Takes what a cast costs: its item, and gems from who has none; gold, where it needs no item.</summary>
    public Enum? PayCast(Role role, Config_UnitsSkillBasis level)
    {
        if (level.ItemConsume is not { ItemId: > 0 } price)
            return level.SkillConsume > 0 ? Belongings.Take(role, Gold(level.SkillConsume)) : null;
        if (Belongings.Take(role, new Goods(price.ItemId, price.ItemCount)) != null)
            return Belongings.Take(role, Gems(price.GemConsume));
        World.Report(role, new Deed(DeedKind.UseItem, price.ItemCount, price.ItemId));
        return null;
    }

    void LevelUpOnce(Role role, int skillId)
    {
        var result = new CC_SkillLevelUpResultResp();
        Answer(role, result, Of(role).Find(skill => skill.SkillId == skillId) is { } skill ? LevelUp(role, skill, result) : BagError.NoSuchSkill);
    }

    /// <summary>Always the lowest skill that he can pay for, until there is none.</summary>
    void LevelUpAll(Role role)
    {
        var result = new CC_SkillLevelUpResultResp();
        Enum? refusal = BagError.HighestLevel;
        for (var open = Of(role).ToList(); open.MinBy(skill => skill.SkillLevel) is { } lowest;)
        {
            if (LevelUp(role, lowest, result) is not { } why)
                continue;
            open.Remove(lowest);
            refusal = refusal is BagError.HighestLevel ? why : refusal;
        }
        Answer(role, result, result.Result.Count > 0 ? null : refusal);
    }

    Enum? LevelUp(Role role, pbSkillInfo skill, CC_SkillLevelUpResultResp result)
    {
        var row = Tables.Row<Config_UnitsSkillBasis>(skill.SkillId)!;
        if (Tables.Row<Config_UnitsSkillBasis>(row.NextSkillUid) is not { } next)
            return BagError.HighestLevel;
        if (role.Level < next.StudyLv)
            return BagError.LevelTooLow;
        Goods[] price =
        [
            Gold(row.UpgradeCost.UpgradeCostGold),
            Belongings.Money(ZqCurrencyType.Exp, row.UpgradeCost.UpGradeCostExp),
            new(row.UpgradeCost.UpgradeCostItem, row.UpgradeCost.UpGradeCostItemNum),
        ];
        if (Belongings.Take(role, price.Where(goods => goods.Count > 0)) is { } refusal)
            return refusal;
        // One entry for each skill, however far it rises.
        var change = result.Result.FirstOrDefault(change => change.SkillidAfter == row.UID);
        if (change == null)
            result.Result.Add(change = new PbSkillLevelUpInfo { SkillidBefore = row.UID });
        (change.SkillidAfter, change.CurSkillLv) = (skill.SkillId, skill.SkillLevel) = (next.UID, next.SkillLv);
        return null;
    }

    static void Answer(Role role, CC_SkillLevelUpResultResp result, Enum? refusal)
    {
        result.Ret = refusal.Ret();
        role.Tell(MsgId.CcSkillLevelUpResult, result);
        if (refusal == null)
            Tell(role);
    }

    /// <summary>The three buttons of the blows trade places; all others are fixed.</summary>
    static Enum? Swap(Role role, int skillId, int button)
    {
        if (Of(role).Find(skill => skill.SkillId == skillId) is not { } moved)
            return BagError.NoSuchSkill;
        if (!IsFree(moved.SkillBtnType) || !IsFree(button))
            return BagError.WrongButton;
        Of(role).Find(skill => skill.SkillBtnType == button)?.SkillBtnType = moved.SkillBtnType;
        moved.SkillBtnType = button;
        Tell(role);
        return null;

        static bool IsFree(int button) => (ZqSkillBtnType)button is ZqSkillBtnType.BtnA or ZqSkillBtnType.BtnB or ZqSkillBtnType.BtnC;
    }

    sealed class Learned() : List<pbSkillInfo>(
        _first.Select((skill, index) => new pbSkillInfo { SkillId = skill.Id, SkillLevel = 1, SkillBtnType = (int)skill.Button, SkillIndex = index }));
}
