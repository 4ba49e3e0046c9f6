namespace Oxnyl.Client;

/// <summary>The attributes of monsters by group and level.</summary>
public sealed class ZqMonsterDataTable
{
    readonly Map<int, Map<int, Config_Roles?>> m_Datas = new();

    /// <summary>For levels that a group does not list: the role of its last row.</summary>
    readonly Map<int, Config_Roles?> d_Datas = new();

    public Config_Roles? Get(int groupId, int lv)
    {
        if (m_Datas.TryGetValue(groupId, out var levels) && levels.TryGetValue(lv, out var role))
            return role;
        return d_Datas.TryGetValue(groupId, out role) ? role : null;
    }

    public void AddData(Config_MonsterAttrGroup? data)
    {
        if (data == null)
            return;
        var role = Config_Roles.GetData(data.AttrId);
        d_Datas[data.AttrGroupId] = role;
        if (!m_Datas.TryGetValue(data.AttrGroupId, out var levels))
            m_Datas.Add(data.AttrGroupId, levels = new Map<int, Config_Roles?>());
        levels[data.Level] = role;
    }
}
