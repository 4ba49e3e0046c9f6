/*
 * Keeps a level and a practice count for each life skill of a role, and sends them to the client
 * at login and after a change. Practice comes in through Practise, which a catch reaches by way of
 * the world's deeds; LevelUp spends it when the client asks. Both change the entries in the role's
 * Crafts, where each skill starts at level 1.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

public enum LifeSkill
{
    Angling = 1,
    Crafting,
    Smithing,
}

/// <summary>Life skills: practice gathers by doing, and the next level takes that, and gold where it has a price.</summary>
public sealed class LifeSkillFeature : Feature
{
    const int MostPractice = 1_000_000_000;

    public LifeSkillFeature(GameWorld world)
        : base(world)
    {
        Cell.OnUnanswered<CC_PlayerLifeSkillUpReq>(MsgId.CcPlayerLifeSkillUp, (role, request) => LevelUp(role, (LifeSkill)request.Type));
        Roles.LoggedIn += role => Tell(role, role.Of<Crafts>().Values);
        World.Done += (role, deed) =>
        {
            if (deed.Kind == DeedKind.Catch)
                Practise(role, LifeSkill.Angling, 1);
        };
    }

    public void Practise(Role role, LifeSkill type, long times)
    {
        var skill = role.Of<Crafts>()[type];
        // The sum is a long, so it does not wrap before the cap brings it back into the range of
        // an int: 999,999,999 and 5 more give 1,000,000,000.
        skill.Exp = (int)Math.Min(skill.Exp + times, MostPractice);
        Tell(role, skill);
    }

    Enum? LevelUp(Role role, LifeSkill type)
    {
        if (!role.Of<Crafts>().TryGetValue(type, out var skill))
            return BagError.NoSuchSkill;
        // The row of the present level holds the price of leaving it. No row, or a need of zero,
        // means that there is no higher level.
        if (Tables.Row<Config_Exp>(skill.Level) is not { LifeSkillLevelUpNeedExp: > 0 } step)
            return BagError.HighestLevel;
        if (skill.Exp < step.LifeSkillLevelUpNeedExp)
            return BagError.NeedsPractice;
        // Gold is taken after all other checks, since nothing gives it back. Practice beyond the
        // need is kept: 130 with a need of 100 leaves 30.
        if (step.LifeSkillLevelUpNeedGold > 0 && Belongings.Take(role, Gold(step.LifeSkillLevelUpNeedGold)) is { } refusal)
            return refusal;
        (skill.Level, skill.Exp) = (skill.Level + 1, skill.Exp - step.LifeSkillLevelUpNeedExp);
        Tell(role, skill);
        return null;
    }

    static void Tell(Role role, params IEnumerable<Pb_LifeSkillInfo> skills) =>
        role.Tell(MsgId.CcPlayerLifeSkillSync, new CC_PlayerLifeSkillSync { Lifeskilldata = { skills } });

    sealed class Crafts() : Dictionary<LifeSkill, Pb_LifeSkillInfo>(
        Enum.GetValues<LifeSkill>().ToDictionary(type => type, type => new Pb_LifeSkillInfo { Type = (int)type, Level = 1 }));
}
