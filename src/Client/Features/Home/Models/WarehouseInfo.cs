using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The furniture and the halidoms that a home has in store.</summary>
public sealed class WarehouseInfo
{
    /// <summary>By furniture id, from the lowest up.</summary>
    public readonly SortedDictionary<int, SimpleFurnitureInfo> m_WarehouseData = [];

    /// <summary>By guid.</summary>
    public readonly Map<long, HalidomInfo> m_HalidomData = new();

    public void AddSimpleFurniture(int furnitureId, int num)
    {
        if (m_WarehouseData.TryGetValue(furnitureId, out var stack))
            stack.FurnitureCount += num;
        else
            m_WarehouseData[furnitureId] = new SimpleFurnitureInfo(furnitureId, num);
    }

    public void DelSimpleFurniture(int furnitureId, int num)
    {
        if (!m_WarehouseData.TryGetValue(furnitureId, out var stack))
            return;
        if (num >= stack.FurnitureCount)
            m_WarehouseData.Remove(furnitureId);
        else
            stack.FurnitureCount -= num;
    }

    /// <summary>A halidom that is known keeps its kind.</summary>
    public void UpdateHalidomInfoChange(PbHalidomInfo? record)
    {
        if (record == null)
            return;
        if (!m_HalidomData.TryGetValue(record.HalidomGuid, out var halidom))
            halidom = m_HalidomData[record.HalidomGuid] = new HalidomInfo(record.HalidomGuid, record.FurnitureId);
        (halidom.ImproveLevel, halidom.OnEquip) = (record.ImproveLevel, record.OnEquip);
        halidom.SkillList.Clear();
        halidom.SkillList.AddRange(record.SkillList);
    }
}
