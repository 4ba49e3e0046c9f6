namespace ZqNetWork;

public sealed class HomeHouseInfo
{
    public int m_HouseNumber, m_BelongArea;
    public long m_OwnerGuid, m_TitleDeedGuid;

    /// <summary>What stands on its door; requests go by its place in the street instead.</summary>
    public int HouseNumber { get => m_HouseNumber; set => m_HouseNumber = value; }

    public long OwnerGuid { get => m_OwnerGuid; set => m_OwnerGuid = value; }

    public long TitleDeedGuid { get => m_TitleDeedGuid; set => m_TitleDeedGuid = value; }

    public int BelongArea { get => m_BelongArea; set => m_BelongArea = value; }
}
