namespace ZqNetWork;

/// <summary>One of the day's tasks in the arena.</summary>
public sealed class ArenaTaskInfo(int slotId, int taskId)
{
    public int TaskSlotId { get; set; } = slotId;

    public int TaskId { get; set; } = taskId;

    public bool IsCompleted { get; set; }

    public bool HaveGetAward { get; set; }
}
