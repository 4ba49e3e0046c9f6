/*
 * Keeps the avatar's buffs in step with the server. The request methods only send a message;
 * BuffData changes when a sync push arrives, and both handlers update the map before they
 * dispatch, so listeners find the new state. Buffs come from a pool, so one that leaves the map
 * must also be freed.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Buffs.</summary>
public partial class Avatar
{
    public Map<long, CBuffInfo> m_BuffData = new();

    /// <summary>The buffs in force by their guid.</summary>
    public Map<long, CBuffInfo> BuffData { get => m_BuffData; set => m_BuffData = value; }

    public void AddBuffReq(long adderGuid, int buffId) => CellCall<CC_AddBuffReq>(MsgId.CcAddBuff, m => (m.AddGuid, m.BuffId) = (adderGuid, buffId));

    public void RemoveBuffReq(long buffGuid) => CellCall<CC_RemoveBuffReq>(MsgId.CcRemoveBuffReq, m => m.BuffGuid = buffGuid);

    void RegisterBuffMsg()
    {
        On<CC_AddBuffSync>(MsgId.CcAddBuffSync, HandleAddBuffSync);
        On<CC_RemoveBuffSync>(MsgId.CcRemoveBuffSync, HandleRemoveBuffSync);
    }

    void HandleAddBuffSync(CC_AddBuffSync push)
    {
        for (int i = 0; i < push.BuffList.Count; i++)
            AddBuff(push.BuffList[i]);
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.AvatarAddBuff, this, push.BuffList);
    }

    void HandleRemoveBuffSync(CC_RemoveBuffSync push)
    {
        for (int i = 0; i < push.BuffGuidList.Count; i++)
            RemoveBuff(push.BuffGuidList[i]);
        // Listeners get guids only, since the buffs themselves have already left the map and been
        // emptied.
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.AvatarRemoveBuff, this, push.BuffGuidList);
    }

    /// <summary>Takes a buff, in place of an earlier one with its guid.</summary>
    void AddBuff(PbBuffInfo info)
    {
        // Overwriting the entry alone would drop the earlier buff without giving it back to its
        // pool.
        RemoveBuff(info.BuffGuid);
        BuffData[info.BuffGuid] = CBuffInfo.ConvertFromPb(info);
    }

    void RemoveBuff(long guid)
    {
        if (!BuffData.TryGetValue(guid, out var buff))
            return;
        // Taken out before Free, which empties the object and hands it over for reuse.
        BuffData.Remove(guid);
        buff.Free();
    }

    void ClearBuffs()
    {
        for (BuffData.Begin(); BuffData.Next();)
            BuffData.Value.Free();
        BuffData.Clear();
    }
}
