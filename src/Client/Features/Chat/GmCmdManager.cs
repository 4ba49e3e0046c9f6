using System.Collections.Frozen;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Chat lines that are orders to a server. Whether the player may give them, the server decides.</summary>
public static class GmCmdManager
{
    static readonly FrozenSet<string> _base = FrozenSet.Create("/homelevel", "/gotoscene", "/getfurniture", "/arenacount", "/sendmail", "/zodiacnpc",
        "/exportcustom", "/addguide", "/domematch", "/clearcopyprocess");

    static readonly FrozenSet<string> _cell = FrozenSet.Create("/level", "/setattr", "/addgold", "/adddc", "/addbinddc", "/addexp", "/additem", "/addbuff",
        "/delbuff", "/createnpc", "/gotopos", "/clearbag", "/recvtask", "/goldtest", "/bt", "/gettitle", "/cmpmaintask");

    /// <summary>Sends the line as an order if it is one; otherwise it is chat.</summary>
    public static bool CheckGMCmd(string? text)
    {
        string[] words = (text ?? "").Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        if (words.Length == 0)
            return false;
        if (_base.Contains(words[0]))
            Gate.Instance.BaseRPC<CBC_PbGMCmd>(MsgId.CbGmcmdReq, m => m.ParamList.AddRange(words));
        else if (_cell.Contains(words[0]))
            Gate.Instance.CellRPC<CBC_PbGMCmd>(MsgId.CcGmcmdReq, m => m.ParamList.AddRange(words));
        else
            return false;
        return true;
    }
}
