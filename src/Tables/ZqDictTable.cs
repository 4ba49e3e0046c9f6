namespace Oxnyl.Client;

/// <summary>The game's texts by key, in the language that is set.</summary>
public sealed class ZqDictTable
{
    readonly Map<string, Config_Dict> m_Datas = new();
    string m_language = "chs";

    /// <summary>The text, or the key itself when there is none.</summary>
    public string Get(string key) => m_Datas.TryGetValue(key, out var data) ? GetValue(data) : key;

    public Config_Dict? GetConf(string key) => m_Datas.TryGetValue(key, out var data) ? data : null;

    public void AddData(Config_Dict? data)
    {
        if (data == null || string.IsNullOrEmpty(data.Key))
            return;
        if (m_Datas.ContainsKey(data.Key))
            throw new InvalidOperationException($"Config Dict have same key[{data.Key}]");
        m_Datas.Add(data.Key, data);
    }

    public void Clear() => m_Datas.Clear();

    /// <summary>"eng" for English; everything else is Chinese.</summary>
    public void SetLanguage(string lang) => m_language = lang;

    string GetValue(Config_Dict data) => m_language == "eng" ? data.Eng : data.Chs;
}
