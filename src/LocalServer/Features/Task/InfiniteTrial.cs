using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>
/// A table for one, in the room whose id the trial has. Each level asks for more catches than the last, and who leaves begins anew. A level that he has
/// never passed before pays, each the same: a prize that grew with the catches would be a wage without end.
/// </summary>
public sealed class InfiniteTrial : Feature
{
    /// <summary>The table's scripts ask with it how many catches count for the present level. No message has a place for them.</summary>
    public const int AskCatches = 212;

    readonly Tally _tally;

    public InfiniteTrial(GameWorld world)
        : base(world)
    {
        _tally = world.Feature<Tally>();
        _tally.Scored += Count;
        Base.OnUnanswered<CB_EnterInfiniteTrialReq>(MsgId.CbEnterInfiniteTrial, (role, request) => Enter(role.Player!, request.InfiniteTrialUid));
        world.Feature<ScriptRequests>().Commands.Add(AskCatches, (role, _) => (null, $"{role.Of<Run>().Catches}"));
        Base.On<NoneReq>(MsgId.CbGetInfoTrialDataReq, (call, _) => Tell(call.Role));
        Rooms.Leaving += player =>
        {
            if (player.Role!.Find<Run>() is { } run && run.Room == player.Room)
                Restart(player.Role, null);
        };
    }

    static void Tell(Role role)
    {
        var run = role.Of<Run>();
        role.Push(MsgId.BcInfiTrialDataSync, new BC_InfiTrailDataSync { TopLevel = run.Top, CurLevel = run.Level, CompleteCount = run.Level - 1 });
    }

    static void Restart(Role role, Room? room)
    {
        var run = role.Of<Run>();
        (run.Room, run.Level, run.Catches) = (room, 1, 0);
        Tell(role);
    }

    Enum? Enter(Player player, int id)
    {
        if (Tables.Row<Config_CopyType>(id) is not { CopyType: ZqUICopyType.HuntingCopyType } room)
            return GameError.NoSuchScene;
        if (Rooms.Travel(new Journey(player, room.SceneID, id) { Owner = player.Role!.Guid }) is { } refusal)
            return refusal;
        Restart(player.Role, player.Destination);
        return null;
    }

    void Count(Role role, Score score)
    {
        if (score.Kind != GoalKind.Catches || role.Find<Run>() is not { Room: not null } run || run.Room != role.Room)
            return;
        if (++run.Catches < run.Level * Tables.Value(GoalConstant.TrialCatches))
            return;
        if (run.Level == run.Top)
        {
            Belongings.Give(role, Gold(Tables.Value(GoalConstant.TrialGold)));
            run.Top++;
        }
        (run.Level, run.Catches) = (run.Level + 1, 0);
        Tell(role);
        _tally.Add(role, new(GoalKind.TrialLevels));
    }

    sealed class Run
    {
        public Room? Room { get; set; }

        public int Level { get; set; } = 1;

        public int Top { get; set; } = 1;

        /// <summary>At this level.</summary>
        public int Catches { get; set; }
    }
}
