using Google.Protobuf.Collections;
using Oxnyl.Engine;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Tasks. Nothing of them is kept here: each answer is handed on, task by task.</summary>
public partial class Avatar
{
    /// <summary>Asks for the tasks in progress.</summary>
    public void GetAvatarTask() => CellCall(MsgId.CcTaskSyncInfo, Gate.BuildMsg<CC_TaskSyncInfoReq>());

    /// <summary>Asks for the tasks that can be taken now.</summary>
    public void GetSceneTask() => CellCall(MsgId.CcTaskFetchReceivableList, Gate.BuildMsg<CC_TaskFetchReceivableListReq>());

    public void AvatarReceiveTask(int taskId) => CellCall<CC_TaskReceiveReq>(MsgId.CcTaskReceive, m => m.TaskId = taskId);

    public void AvatarCompleteTask(int taskId) => CellCall<CC_TaskCompleteReq>(MsgId.CcTaskComplete, m => m.TaskId = taskId);

    public void AvatarDiscardTask(int taskId) => CellCall<CC_TaskDiscardReq>(MsgId.CcTaskDiscard, m => m.TaskId = taskId);

    public void AvatarCompleteTalk(int taskId, int talkId) => CellCall<CC_TaskTalkEnd>(MsgId.CcTaskTalkEnd, m => (m.TaskId, m.TalkId) = (taskId, talkId));

    public void AvatarTaskTriggerComplete(int trigger, int index) =>
        CellCall<CC_TriggerComplete>(MsgId.CcTriggerComplete, m => (m.TriggerId, m.TriggerIndex) = (trigger, index));

    /// <summary>Raised before the events of all tasks in progress that the servers name, one by one. Those that they leave out have ended.</summary>
    public static Signal TasksNamed { get; } = new();

    /// <summary>The same for the tasks that can be taken.</summary>
    public static Signal OffersNamed { get; } = new();

    void RegisterTaskMsg()
    {
        On<CC_TaskSyncInfoResp>(MsgId.CcTaskSyncInfo, OnSyncTaskInfo);
        On<CC_TaskFetchReceivableListResp>(MsgId.CcTaskFetchReceivableList, OnTaskFetchReceivable);
        On<CC_TaskReceiveResp>(MsgId.CcTaskReceive, OnAvatarReceiveTask);
        On<CC_TaskCompleteResp>(MsgId.CcTaskComplete, OnAvatarCompleteTask);
        On<CC_TaskDiscardResp>(MsgId.CcTaskDiscard, OnAvatarDiscardTask);
    }

    static void OnSyncTaskInfo(CC_TaskSyncInfoResp m)
    {
        TasksNamed.Raise();
        for (int i = 0; i < m.TasksInprogress.Count; i++)
            EntityEventDispatcher.Instance.Dispatch(EntityEventType.AvataSyncTask, m.TasksInprogress[i]);
    }

    static void OnTaskFetchReceivable(CC_TaskFetchReceivableListResp m)
    {
        OffersNamed.Raise();
        for (int i = 0; i < m.ReceivableTasks.Count; i++)
            EntityEventDispatcher.Instance.Dispatch(EntityEventType.AvatarTaskFetchReceivable, m.ReceivableTasks[i]);
    }

    static void OnAvatarReceiveTask(CC_TaskReceiveResp m) => EntityEventDispatcher.Instance.Dispatch(EntityEventType.AvatarReceiveTask, m.TaskId, m.Ret);

    static void OnAvatarCompleteTask(CC_TaskCompleteResp m) => AnnounceTasks(EntityEventType.AvatarCompleteTask, m.TaskIds, m.Ret);

    static void OnAvatarDiscardTask(CC_TaskDiscardResp m) => AnnounceTasks(EntityEventType.AvatarDiscardTask, m.TaskIds, m.Ret);

    static void AnnounceTasks(EntityEventType type, RepeatedField<int> taskIds, int ret)
    {
        // A refusal that names no task would reach nobody.
        if (ret > 0 && taskIds.Count == 0)
            Dbg.LogErrorCode(ret);
        for (int i = 0; i < taskIds.Count; i++)
            EntityEventDispatcher.Instance.Dispatch(type, taskIds[i], ret);
    }
}
