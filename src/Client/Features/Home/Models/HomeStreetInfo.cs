namespace ZqNetWork;

public sealed class HomeStreetInfo
{
    public readonly List<HomeHouseInfo> m_StreetData = [];
    public int m_StreetNumber;

    public int StreetNumber { get => m_StreetNumber; set => m_StreetNumber = value; }

    public List<HomeHouseInfo> StreetData => m_StreetData;
}
