/*
 * Answers requests for a rank list by measuring all roles anew each time. List picks the measure
 * for the type asked for, Order drops values of 0 or less and numbers the rest from 1, and IsShown
 * then cuts the list down for the asker. PrizePools uses Order and IsShown too, so a change to
 * either also alters who wins its prizes or what its lists show.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>The rank lists: the best, and below them the line of who asks.</summary>
public sealed class Ranks : Feature
{
    /// <summary>
    /// The asker's own line may come on top of these.
    /// </summary>
    const int Listed = 50;

    /// <summary>What each list goes by. A role with 0 is left out.</summary>
    static readonly Dictionary<ZqRankType, Func<Role, long>> _measures = new()
    {
        [ZqRankType.Level] = role => role.Level,
        [ZqRankType.AllFightForce] = role => FightValues.Of(role),
        [ZqRankType.KnightFightForce] = StrengthOf(ZqHeroType.Knight),
        [ZqRankType.WizardFightForce] = StrengthOf(ZqHeroType.Wizard),
        [ZqRankType.PriestFightForce] = StrengthOf(ZqHeroType.Priest),
        [ZqRankType.WarriorFightForce] = StrengthOf(ZqHeroType.Warrior),
        [ZqRankType.AssasinFightForce] = StrengthOf(ZqHeroType.Assasin),
        [ZqRankType.ArcherFightForce] = StrengthOf(ZqHeroType.Archer),
        [ZqRankType.Consumption] = role => Tally.Total(role, GoalKind.GoldSpent),
        [ZqRankType.DragonCrystal] = role => role[ZqCurrencyType.DragonCrystal],
        [ZqRankType.HomelandWorth] = role => Homes.Of(role)?.Worth ?? 0,
        [ZqRankType.HomelandProsperity] = role => Homes.Of(role)?.Prosperity ?? 0,
        [ZqRankType.Family] = role => Guild.Of(role) is { } guild && guild.President == role ? guild.Members.Sum(member => member.Level) : 0,
        [ZqRankType.GambleGold] = role => role.Gold,
        [ZqRankType.Redpacket] = role => Tally.Total(role, GoalKind.Envelopes),
    };

    public Ranks(GameWorld world)
        : base(world) => Base.On<CB_GetRankReq>(MsgId.CbGetRankList, List);

    /// <summary>Of two with the same value the older role stands higher.</summary>
    internal static IEnumerable<(Role Role, long Value, int Rank)> Order(IEnumerable<(Role Role, long Value)> all) => all
        .Where(line => line.Value > 0).OrderByDescending(line => line.Value).ThenBy(line => line.Role.Guid).Select((line, i) => (line.Role, line.Value, i + 1));

    /// <summary>
    /// Needs the rank in the whole order: an asker in place 312 is shown after the first 50, still
    /// as number 312.
    /// </summary>
    internal static bool IsShown(int rank, Role role, Role asker) => rank <= Listed || role == asker;

    /// <summary>
    /// Gives 0 to roles of another hero type, which makes Order leave them out; one list thus holds
    /// one type.
    /// </summary>
    static Func<Role, long> StrengthOf(ZqHeroType hero) => role => role.RoleType == (int)hero ? FightValues.Of(role) : 0;

    void List(Call call, CB_GetRankReq request)
    {
        // A type without a measure gives everyone 0, so the reply is an empty list and no error.
        var measure = _measures.GetValueOrDefault(request.Type, _ => 0);
        // Order must number the lines before the filter runs, or the asker's line would get the
        // number 51 in place of his true rank.
        var lines = Order(Roles.All.Select(role => (role, measure(role)))).Where(line => IsShown(line.Rank, line.Role, call.Role));
        call.Reply(new BC_GetRankResp
        {
            Type = request.Type,
            RankList =
            {
                lines.Select(line => new PbRankRowData
                {
                    Rank = line.Rank,
                    Value = line.Value,
                    RoleGuid = line.Role.Guid,
                    RoleName = line.Role.Name,
                    HeroId = line.Role.RoleType,
                    HeadImgUrl = line.Role.Photo,
                    FamilyId = Guild.Of(line.Role)?.Id ?? 0,
                    FamilyName = Guild.Of(line.Role)?.Name ?? "",
                }),
            },
        });
    }
}
