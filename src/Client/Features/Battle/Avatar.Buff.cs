using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Buffs.</summary>
public partial class Avatar
{
    /// <summary>The buffs in force by their guid.</summary>
    public Map<long, CBuffInfo> BuffData { get; } = new();

    void RegisterBuffMsg() { }

    /// <summary>Takes a buff, in place of an earlier one with its guid.</summary>
    void AddBuff(PbBuffInfo info)
    {
        RemoveBuff(info.BuffGuid);
        BuffData[info.BuffGuid] = CBuffInfo.ConvertFromPb(info);
    }

    void RemoveBuff(long guid)
    {
        if (!BuffData.TryGetValue(guid, out var buff))
            return;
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
