namespace Oxnyl.Client;

/// <summary>The look-ups that are built from tables once, when the game starts.</summary>
public class NylConfigProvider
{
    static readonly ZqDictTable m_Dict = new();
    static readonly ZqMonsterDataTable m_MonsterDict = new();

    /// <summary>Texts by key.</summary>
    public static ZqDictTable Dict => m_Dict;

    /// <summary>The attributes of monsters by group and level.</summary>
    public static ZqMonsterDataTable MonsterDict => m_MonsterDict;

    public static void ConfigProvider()
    {
        ConfigDictReConfig();
        ConfigMonsterDataConfig();
    }

    public static void ConfigDictReConfig()
    {
        m_Dict.Clear();
        var rows = Config_Dict.Datas;
        rows.Begin();
        while (rows.Next())
            m_Dict.AddData(rows.Value);
    }

    public static void ConfigMonsterDataConfig()
    {
        var rows = Config_MonsterAttrGroup.Datas;
        rows.Begin();
        while (rows.Next())
            m_MonsterDict.AddData(rows.Value);
    }
}
