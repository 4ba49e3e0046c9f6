namespace ZqNetWork;

/// <summary>A treasure of a home, which is improved and equipped rather than placed.</summary>
public sealed class HalidomInfo(long halidomGuid, int furnitureId)
{
    public readonly long m_HalidomGuid = halidomGuid, m_FurnitureId = furnitureId;
    public readonly List<int> m_SkillList = [];
    public int m_ImproveLevel;
    public bool m_OnEquip;

    public int ImproveLevel { get => m_ImproveLevel; set => m_ImproveLevel = value; }

    public List<int> SkillList => m_SkillList;

    public bool OnEquip { get => m_OnEquip; set => m_OnEquip = value; }
}
