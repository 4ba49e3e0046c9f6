using Oxnyl.Engine;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Chat lines that are orders to a server. Whether the player may give them, the server decides.</summary>
public static class GmCmdManager
{
    const string ExportFile = "item.txt";

    static readonly List<string> m_BaseCmds = [], m_CellCmds = [];

    public static void RegisterGMCmdKey()
    {
        Array.ForEach(["/homelevel", "/gotoscene", "/getfurniture", "/arenacount", "/sendmail", "/zodiacnpc", "/exportcustom", "/addguide", "/domematch",
            "/clearcopyprocess"], RegisterBaseGMCmdKey);
        Array.ForEach(["/level", "/setattr", "/addgold", "/adddc", "/addbinddc", "/addexp", "/additem", "/addbuff", "/delbuff", "/createnpc", "/gotopos",
            "/clearbag", "/recvtask", "/goldtest", "/bt", "/gettitle", "/cmpmaintask"], RegisterCellGMCmdKey);
    }

    public static void RegisterBaseGMCmdKey(string word) => Register(m_BaseCmds, word, "BaseGM");

    public static void RegisterCellGMCmdKey(string word) => Register(m_CellCmds, word, "Cell GM");

    /// <summary>Sends the line as an order if it is one; otherwise it is chat.</summary>
    public static bool CheckGMCmd(string? text)
    {
        string[] words = (text ?? "").Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        if (words.Length == 0)
            return false;
        // The gate registers the words when it is made.
        var gate = Gate.Instance;
        if (m_BaseCmds.Contains(words[0]))
            gate.BaseRPC<CBC_PbGMCmd>(MsgId.CbGmcmdReq, m => m.ParamList.AddRange(words));
        else if (m_CellCmds.Contains(words[0]))
            gate.CellRPC<CBC_PbGMCmd>(MsgId.CcGmcmdReq, m => m.ParamList.AddRange(words));
        else if (words is ["/exportitem", var index, ..])
            ExportItems(gate.PlayerAvatar?.SelfbagInfo, int.TryParse(index, out int number) ? number : 0);
        else
            return false;
        return true;
    }

    static void Register(List<string> words, string word, string kind)
    {
        if (word.Length <= 1 || !word.Contains('/'))
            Dbg.LogError($"非法{kind}命令：[{word}]");
        else if (words.Contains(word))
            Dbg.LogError($"重复注册{kind}命令：[{word}]");
        else
            words.Add(word);
    }

    /// <summary>Writes the item in this place of the bag into the player's folder; all items, when the place is negative.</summary>
    static void ExportItems(BagManager? bag, int index)
    {
        if (bag == null)
            return;
        string? text = index < 0 ? string.Concat(bag.ItemList.Select(item => item.ToJosn())) : bag.GetItemByIndex(index, RoleBagType.BagNormal)?.ToJosn();
        if (string.IsNullOrEmpty(text))
            return;
        try
        {
            File.WriteAllText(Path.Combine(World.Current.Application.UserFolder, ExportFile), text);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Dbg.LogError($"{ExportFile} could not be written: {e.Message}");
        }
    }
}
