/*
 * Holds two teams for each adventure, the first to win and the fastest, and hands both lists to
 * clients that ask. Compare runs at each victory, and when a record falls it stores the team and
 * sends the news to everybody who is playing.
 */
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>For each adventure, who won it first and who was the fastest. Their time is the seconds that they took.</summary>
public sealed class BattleRecords : Feature
{
    readonly Dictionary<int, PbBattleCompleteTeamInfo> _first = [], _fastest = [];

    public BattleRecords(GameWorld world)
        : base(world)
    {
        world.Feature<Adventures>().Won += Compare;
        Base.On<NoneReq>(MsgId.CbGetBattleCompletdRecord, (call, _) =>
            call.Reply(new BC_BattleCompleteRecordSync { FirstFinishData = { _first.Values }, FastestFinishData = { _fastest.Values } }));
    }

    /// <summary>
    /// Name and level are those at the victory; a later rise does not change the record.
    /// </summary>
    static PbBattleCompletePlayerInfo Describe(Role role) =>
        new() { Guid = role.Guid, Nick = role.Name, HeroId = role.RoleType, Level = role.Level, DressOnroleData = { FashionFeature.WornBy(role) } };

    void Compare(Battle battle, TimeSpan time)
    {
        int scene = battle.Room.SceneId;
        var team = new PbBattleCompleteTeamInfo
        {
            SceneId = scene,
            CaptainGuid = battle.Heroes.FirstOrDefault()?.Guid ?? 0,
            FinishTime = time.TotalSeconds,
            Members = { battle.Heroes.Select(hero => Describe(hero.Role)) },
        };
        bool isFirst = _first.TryAdd(scene, team);
        // The first victory enters a scene in both dictionaries, so a scene known to one is found
        // in the other. An equal time does not replace the earlier team.
        if (!isFirst && team.FinishTime >= _fastest[scene].FinishTime)
            return;
        _fastest[scene] = team;
        // A first victory is the fastest too, so FastestFinish holds for all news sent from here.
        var news = new BC_BattleCompleteNewRecordSync { SceneId = scene, FirstFinish = isFirst, FastestFinish = true, TeamData = team };
        foreach (var role in Roles.Playing)
            role.Push(MsgId.BcBattleCompletdNewRecord, news);
    }
}
