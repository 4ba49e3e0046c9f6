/*
 * Counts what a role does today towards the activities and pays for the activeness it earns.
 * Tally's Scored event runs Count, which raises the counts in the role's Day and marks the role as
 * changed; the next tick tells it the new state. Activeness is not stored but worked out from the
 * counts by Units, for the messages as well as for OpenChest, which gives a chest's goods once a
 * day.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>The day's activities. One that is done often enough earns activeness, and activeness opens the chests.</summary>
public sealed class Activities : Feature
{
    /// <summary>
    /// Roles to be told at the next tick. As a set it turns many scores within one tick into one
    /// update for each role.
    /// </summary>
    readonly HashSet<Role> _changed = [];

    public Activities(GameWorld world)
        : base(world)
    {
        world.Feature<Tally>().Scored += Count;
        Cell.OnUnanswered<CC_ActivityBeginReq>(MsgId.CcActivityBegin, (role, request) => Begin(role.Player!, request.ActivityUid));
        Base.On<CB_GetActivityDataReq>(MsgId.CbGetActivityData, (call, _) => Tell(call.Role));
        Base.OnUnanswered<CB_GetActivenessAwardReq>(MsgId.CbGetActivenessAward, (role, request) => OpenChest(role, request.AwardNode));
        // At the change of day those playing are marked too, so that their clients learn of the
        // new day without having scored.
        World.DayChanged += () => _changed.UnionWith(Roles.Playing);
        World.Ticked += _ =>
        {
            foreach (var role in _changed)
                Tell(role);
            _changed.Clear();
        };
    }

    void Count(Role role, Score score)
    {
        if (role.IsInhabitant)
            return;
        var counts = Today<Day>(role).Counts;
        foreach (var row in Tables.Rows<Config_Activity>())
        {
            // An activity already at its full amount is passed over, so further scores cause no
            // more messages.
            if (row.Goal != score.Kind || counts.GetValueOrDefault(row.UID) >= row.Amount)
                continue;
            // The count stops at the row's amount: with 5 needed and 4 done, a score of 3 gives 5.
            // This bound also keeps the cast to int within range.
            counts[row.UID] = (int)Math.Min(row.Amount, counts.GetValueOrDefault(row.UID) + score.Amount);
            _changed.Add(role);
        }
    }

    /// <summary>All of them, also those not begun: clients merge what they are told into yesterday's.</summary>
    List<PbActivityCompUnit> Units(Role role) => [.. Tables.Rows<Config_Activity>().Select(row =>
    {
        int count = Today<Day>(role).Counts.GetValueOrDefault(row.UID);
        // Activeness comes all at once with the last count; at 4 of 5 it is still 0.
        return new PbActivityCompUnit { ActivityId = row.UID, CompletedCount = count, Activeness = count >= row.Amount ? row.Activeness : 0 };
    })];

    void Tell(Role role)
    {
        var (units, today) = (Units(role), Today<Day>(role));
        int total = units.Sum(unit => unit.Activeness);
        role.Push(MsgId.CcActivityDoneCount, new CC_ActivityDoneCountSync
        {
            ResetAll = true,
            ActivityList = { today.Counts.Select(done => new PbActivityDoneCountInfo { ActivityId = done.Key, DoneCount = done.Value }) },
        });
        role.Push(MsgId.BcActCompDataSync, new BC_ActivityCompDataSync { TotalActiveness = total, ActCompUnits = { units } });
        role.Push(MsgId.BcActivenessAwardedSync, new BC_ActivenessAwardedSync { TotalActiveness = total, AwardNodes = { today.Opened } });
    }

    /// <summary>
    /// An unknown activity falls back to the copy id 0; where that has no row either, the answer is
    /// NoSuchScene.
    /// </summary>
    Enum? Begin(Player player, int id) => Tables.Row<Config_CopyType>(Tables.Row<Config_Activity>(id)?.Copy ?? 0) is { } room
        ? Rooms.Travel(player, room.SceneID, room.UID)
        : GameError.NoSuchScene;

    Enum? OpenChest(Role role, int id)
    {
        if (Tables.Row<Config_LivenessReward>(id) is not { } chest)
            return GameError.NotThere;
        if (Today<Day>(role).Opened.Contains(id))
            return GameError.AlreadyCollected;
        // Activeness is only compared, not spent, so one total can open each chest whose need it
        // meets.
        if (Units(role).Sum(unit => unit.Activeness) < chest.LivenessNeed)
            return GoalError.NotDone;
        var goods = Tables.Reward(chest.LivenessReward);
        if (Belongings.Give(role, goods) is { } refusal)
            return refusal;
        // The chest counts as opened only once the goods were accepted. Tell comes after this, so
        // that its list already holds the chest.
        Today<Day>(role).Opened.Add(id);
        Tell(role);
        BagFeature.ShowGains(role, goods);
        return null;
    }

    sealed class Day
    {
        public Dictionary<int, int> Counts { get; } = [];

        public List<int> Opened { get; } = [];
    }
}
