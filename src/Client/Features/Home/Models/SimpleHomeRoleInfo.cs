using Q7GameMessage;

namespace ZqNetWork;

/// <summary>A visitor, a giver, or one whose home is followed.</summary>
public sealed class SimpleHomeRoleInfo(long guid, string name, int level, int heroId)
{
    public long m_RoleGuid = guid;
    public string m_RoleName = name;
    public int m_Level = level, m_HeroId = heroId;

    public SimpleHomeRoleInfo()
        : this(0, "", 0, 0) { }

    public long RoleGuid { get => m_RoleGuid; set => m_RoleGuid = value; }

    public string RoleName { get => m_RoleName; set => m_RoleName = value; }

    public int Level { get => m_Level; set => m_Level = value; }

    public int HeroId { get => m_HeroId; set => m_HeroId = value; }

    internal static SimpleHomeRoleInfo From(PbSimpleHomeRoleInfo record) => new(record.Guid, record.Rolename, record.Level, record.Heroid);
}
