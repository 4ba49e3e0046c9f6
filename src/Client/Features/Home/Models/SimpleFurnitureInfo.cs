namespace ZqNetWork;

/// <summary>A stack of a home's warehouse.</summary>
public sealed class SimpleFurnitureInfo(int furnitureId, int count)
{
    public int m_FurnitureId = furnitureId, m_FurnitureCount = count;

    public int FurnitureCount { get => m_FurnitureCount; set => m_FurnitureCount = value; }
}
