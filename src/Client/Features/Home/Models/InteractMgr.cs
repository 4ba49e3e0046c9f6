using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Who uses which thing of the room.</summary>
public sealed class InteractMgr
{
    readonly Map<int, List<long>> m_RoomInteractData = new();

    /// <summary>Role guids by target id. A target that nobody uses any more stays, with an empty list.</summary>
    public Map<int, List<long>> RoomInteractData => m_RoomInteractData;

    /// <summary>A target that is known keeps its list, which listeners may hold.</summary>
    public void SetRoomInteractData(CC_PlayerActNormalInteractSync push)
    {
        foreach (var record in push.InteractData)
        {
            if (!m_RoomInteractData.TryGetValue(record.TargetId, out var users))
                users = m_RoomInteractData[record.TargetId] = [];
            users.Clear();
            users.AddRange(record.RoleList);
        }
    }

    public void ResetAllRoomInteractData(CC_PlayerActNormalInteractSync push)
    {
        Reset();
        SetRoomInteractData(push);
    }

    public void Reset() => m_RoomInteractData.Clear();
}
