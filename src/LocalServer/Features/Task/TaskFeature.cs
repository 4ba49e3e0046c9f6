/*
 * Keeps, for each role, the tasks that run and those that were paid, and moves their goals on.
 * Progress comes in two ways, as scores from Tally and as messages about talks and triggers, and
 * both end in Advance, which marks the role so that the next tick tells its client. A task passes
 * from Offers through Begin into Running and, when Pay has given the reward, into Paid, which in
 * turn lets Offers show its successor.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>
/// The chains of tasks. The first of each runs from the start, the next is offered when it has been paid. A task whose goals are met is in the state
/// <see cref="TaskState.End"/> until its reward is fetched.
/// </summary>
public sealed class TaskFeature : Feature
{
    readonly Tally _tally;

    /// <summary>Told once a tick: a gun scores several times a second.</summary>
    readonly HashSet<Role> _changed = [];

    public TaskFeature(GameWorld world)
        : base(world)
    {
        _tally = world.Feature<Tally>();
        _tally.Scored += Count;
        Cell.On<CC_TaskSyncInfoReq>(MsgId.CcTaskSyncInfo, (call, _) => Tell(call.Role));
        Cell.On<CC_TaskFetchReceivableListReq>(MsgId.CcTaskFetchReceivableList, (call, _) => TellOffers(call.Role));
        Cell.On<CC_TaskReceiveReq>(MsgId.CcTaskReceive, Receive);
        Cell.On<CC_TaskCompleteReq>(MsgId.CcTaskComplete, Complete);
        Cell.On<CC_TaskDiscardReq>(MsgId.CcTaskDiscard, Discard);
        // A talk counts only for the task that the message names, while a trigger below counts for
        // whichever running tasks wait for it.
        Cell.On<CC_TaskTalkEnd>(MsgId.CcTaskTalkEnd, (call, end) => Advance(call.Role, (id, goal) => id == end.TaskId && goal.IsTalk && goal.Id == end.TalkId));
        Cell.On<CC_TriggerComplete>(MsgId.CcTriggerComplete, (call, done) => Advance(call.Role, (_, goal) => goal.IsTrigger && goal.Id == done.TriggerId));
        Roles.Created += role =>
        {
            // Nothing is paid yet for a new role, so these are the rows without a predecessor.
            // Offers returns a finished list, so Begin may change Running inside the loop.
            foreach (var row in Offers(role))
                Begin(role, row);
        };
        World.Ticked += _ =>
        {
            foreach (var role in _changed)
                Tell(role);
            _changed.Clear();
        };
    }

    public void Count(Role role, Score score) => Advance(role, (_, goal) => goal.Counts(score), score.Amount);

    /// <summary>Begins a task whatever comes before it. One that runs or was paid begins anew.</summary>
    public static void Assign(Role role, Config_GrowMission row)
    {
        Begin(role, row);
        Tell(role);
    }

    /// <summary>
    /// Puts fresh goals in place of those that the id may already have, so progress starts again
    /// from 0.
    /// </summary>
    static void Begin(Role role, Config_GrowMission row) =>
        role.Of<TaskLog>().Running[row.UID] = [.. row.CompleteCondition.Condition.Select(condition => new TaskGoal(condition))];

    /// <summary>
    /// Always sends all running tasks, not just what changed. A goal is known to the client by its
    /// place in the row's conditions, and a task without goals would show as End at once, since All
    /// holds for an empty array.
    /// </summary>
    static void Tell(Role role) => role.Tell(MsgId.CcTaskSyncInfo, new CC_TaskSyncInfoResp
    {
        TasksInprogress =
        {
            role.Of<TaskLog>().Running.Select(task => new PbTaskStateInfo
            {
                TaskId = task.Key,
                State = (int)(task.Value.All(goal => goal.IsMet) ? TaskState.End : TaskState.InProgress),
                TaskGoalStates = { task.Value.Select((goal, index) => goal.Record(index)) },
                TriggerStates = { task.Value.Where(goal => goal.IsTrigger).Select(goal => goal.TriggerRecord()) },
            }),
        },
    });

    void TellOffers(Role role) =>
        role.Tell(MsgId.CcTaskFetchReceivableList, new CC_TaskFetchReceivableListResp { ReceivableTasks = { Offers(role).Select(row => row.UID) } });

    List<Config_GrowMission> Offers(Role role)
    {
        var log = role.Of<TaskLog>();
        // A row is offered if it has no predecessor or that one was paid, and it neither runs nor
        // was paid itself. With a row 12 whose PreTask is 11, 12 appears when 11 enters Paid and
        // goes again when 12 begins.
        return [.. Tables.Rows<Config_GrowMission>()
            .Where(row => (row.PreTask == 0 || log.Paid.Contains(row.PreTask)) && !log.Paid.Contains(row.UID) && !log.Running.ContainsKey(row.UID))];
    }

    void Advance(Role role, Func<int, TaskGoal, bool> counts, long amount = 1)
    {
        foreach (var (id, goals) in role.Of<TaskLog>().Running)
        {
            // Met goals are passed over, so further scores neither change them nor cause another
            // message. Goals change in place; Running itself must not gain or lose tasks during
            // this loop.
            foreach (var goal in goals.Where(goal => !goal.IsMet && counts(id, goal)))
            {
                goal.Advance(amount);
                _changed.Add(role);
            }
        }
    }

    void Receive(Call call, CC_TaskReceiveReq request)
    {
        // Looking among the offers keeps a client from beginning a task out of order, twice, or
        // after it was paid.
        var row = Offers(call.Role).Find(row => row.UID == request.TaskId);
        if (row != null)
            Begin(call.Role, row);
        call.Reply(new CC_TaskReceiveResp { Ret = row == null ? GoalError.NotOffered.Ret() : 0, TaskId = request.TaskId });
    }

    void Complete(Call call, CC_TaskCompleteReq request) =>
        call.Reply(new CC_TaskCompleteResp { Ret = Pay(call.Role, request.TaskId).Ret(), TaskIds = { request.TaskId } });

    Enum? Pay(Role role, int id)
    {
        var log = role.Of<TaskLog>();
        // Running is looked at before Paid, so a task that Assign began anew can be paid once
        // more.
        if (!log.Running.TryGetValue(id, out var goals))
            return log.Paid.Contains(id) ? GameError.AlreadyCollected : GoalError.NotOffered;
        if (!goals.All(goal => goal.IsMet))
            return GoalError.NotDone;
        var row = Tables.Row<Config_GrowMission>(id)!;
        // The reward comes before the bookkeeping: if it is refused, the task still runs with its
        // goals met and can be completed later.
        if (Belongings.Give(role, new Goods(row.RewardID, row.RewardNum)) is { } refusal)
            return refusal;
        log.Running.Remove(id);
        log.Paid.Add(id);
        // This score comes back through Scored into Count, by which time the paid task has left
        // Running.
        _tally.Add(role, new(GoalKind.Tasks, 1, id));
        return null;
    }

    /// <summary>It is offered again, without its progress.</summary>
    void Discard(Call call, CC_TaskDiscardReq request)
    {
        bool wasRunning = call.Role.Of<TaskLog>().Running.Remove(request.TaskId);
        call.Reply(new CC_TaskDiscardResp { Ret = wasRunning ? 0 : GoalError.NotOffered.Ret(), TaskIds = { request.TaskId } });
    }

    sealed class TaskLog
    {
        /// <summary>
        /// Sorted by task id, which is also the order in which Tell lists them.
        /// </summary>
        public SortedDictionary<int, TaskGoal[]> Running { get; } = [];

        public HashSet<int> Paid { get; } = [];
    }
}
