using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>How many of the store's limited goods the player has bought.</summary>
public sealed class StoreInfo
{
    /// <summary>The counts by goods id.</summary>
    readonly Map<int, int> m_StoreLimitCount = new();

    public int GetLimitCount(int goodsId) => m_StoreLimitCount.TryGetValue(goodsId, out int count) ? count : 0;

    public void InitLimitCount(CC_StoreLimitCountSendAllSync msg)
    {
        Reset();
        foreach (var record in msg.AllLimitdata)
            m_StoreLimitCount[record.Goodsid] = record.Count;
    }

    public void UpdateLimitCount(CC_StoreLimitCountChangeSync msg) => m_StoreLimitCount[msg.Limitdata?.Goodsid ?? 0] = msg.Limitdata?.Count ?? 0;

    public void Reset() => m_StoreLimitCount.Clear();
}
