/*
 * Follows what roles score and turns it into two sets of claims. Count hears each score from Tally
 * and adds it to the role's Way: gold by room, and progress on the current carnival step. Describe
 * reports from the same Way, and TakeStep and TakeIncome check it before they pay through
 * Welfare.Pay. Their callbacks then record what was taken.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Rewards for what is done at the tables: the steps of a new player's carnival, and the gold won in each room.</summary>
public sealed class Milestones : WelfareKind
{
    /// <summary>The kinds of the carnival's tasks.</summary>
    const int CatchFish = 1, PlayInRoom = 2;

    /// <summary>The states of a room's goal.</summary>
    const int Open = 0, Reached = 1, Taken = 2;

    public Milestones(GameWorld world)
        : base(world)
    {
        world.Feature<Tally>().Scored += Count;
        Welfare.Claims[ZqWelfareType.NewbieCarnival] = TakeStep;
        Welfare.Claims[ZqWelfareType.Manley] = TakeIncome;
    }

    protected override void Describe(Role role, PbWelfareData data)
    {
        var way = role.Of<Way>();
        var goals = Tables.Rows<Config_ManleyTask>();
        // A step is finished only when its reward is taken, so the count of steps serves for both
        // totals. After the last step the task id is 0.
        data.NewbieCarnivalData =
            new() { CurTaskId = StepOf(way)?.UID ?? 0, CurProgress = way.Progress, TotalProgress = way.Steps, RewardProgress = way.Steps };
        data.ManleyData = new()
        {
            GoldIncome = Tally.Total(role, GoalKind.GoldWon),
            Items = { goals.Select(row => new PbManleyDataItem { RewardId = row.UID, Status = StateOf(way, row) }) },
        };
        // Progress stops at the goal: 700 won towards 500 is shown as 500.
        data.ManleyDataEx.Items.Add(goals.Select(row => new PbManleyDataItemEx
        {
            GroupId = row.TaskGroup,
            Index = row.UID,
            Progress = (int)Math.Min(row.ObtainGold, way.Won.GetValueOrDefault(row.TransferCopy)),
            Status = StateOf(way, row),
        }));
    }

    /// <summary>
    /// Taken has to be tested first, because the gold of a goal that was paid still counts as
    /// reached.
    /// </summary>
    static int StateOf(Way way, Config_ManleyTask row) =>
        way.Taken.Contains(row.UID) ? Taken : way.Won.GetValueOrDefault(row.TransferCopy) >= row.ObtainGold ? Reached : Open;

    /// <summary>
    /// Steps is used as an index from 0 into the table, so the order of the rows is the order of
    /// the carnival. It gives null once all rows are done.
    /// </summary>
    Config_NewbieCarnival? StepOf(Way way) => Tables.Rows<Config_NewbieCarnival>().ElementAtOrDefault(way.Steps);

    void Count(Role role, Score score)
    {
        // A score made outside a room counts for neither the carnival nor the gold.
        if (role.Room is not { } room)
            return;
        var way = role.Of<Way>();
        // This comes before the checks on the step, so gold goes on counting when a step waits for
        // its reward or the carnival is over.
        if (score.Kind == GoalKind.GoldWon)
            way.Won[room.CopyId] = way.Won.GetValueOrDefault(room.CopyId) + score.Amount;
        // A full step takes no further progress, and nothing carries over to the next one.
        if (StepOf(way) is not { } step || way.Progress >= step.TaskProgress)
            return;
        // One score moves the step by one, whatever its amount. Catches count in any room, shots
        // only in the room that the step names.
        if ((step.TaskType, score.Kind) is (CatchFish, GoalKind.Catches)
            || (step.TaskType, score.Kind, step.TransferCopy) == (PlayInRoom, GoalKind.Shots, room.CopyId))
            way.Progress++;
    }

    Enum? TakeStep(Role role, int id)
    {
        var way = role.Of<Way>();
        // Only the current step can be claimed, so steps cannot be skipped or claimed again.
        if (StepOf(way) is not { } step || step.UID != id || way.Progress < step.TaskProgress)
            return GoalError.NotDone;
        // Both values change together: a role at step 2 with progress 10 goes to step 3 with
        // progress 0.
        return Welfare.Pay(role, ZqWelfareType.NewbieCarnival, [.. step.Reward.Unit.Select(unit => new Goods(unit.ItemId, unit.ItemNum))],
            () => (way.Steps, way.Progress) = (way.Steps + 1, 0));
    }

    Enum? TakeIncome(Role role, int id)
    {
        var way = role.Of<Way>();
        // A goal already taken is not Open, so it passes here and gets its own answer below.
        if (Tables.Row<Config_ManleyTask>(id) is not { } row || StateOf(way, row) == Open)
            return GoalError.NotDone;
        return way.Taken.Contains(id) ? GameError.AlreadyCollected
            : Welfare.Pay(role, ZqWelfareType.Manley, Tables.Reward(row.Reward), () => way.Taken.Add(id));
    }

    sealed class Way
    {
        /// <summary>
        /// Progress belongs to the current step alone.
        /// </summary>
        public int Steps, Progress;

        /// <summary>By room.</summary>
        public Dictionary<int, long> Won { get; } = [];

        public HashSet<int> Taken { get; } = [];
    }
}
