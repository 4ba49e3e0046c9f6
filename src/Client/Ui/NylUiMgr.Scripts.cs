using Oxnyl.Engine;

namespace Oxnyl.Client;

public sealed partial class NylUiMgr
{
    /// <summary>Starts the scripts, once for each <see cref="OnInit"/>. Without their view manager the game still goes on.</summary>
    public void OnInitLua()
    {
        if (!ready)
            return;
        ready = false;
        NylLuaMgr.Instance.OnInit();
        NylDataMgr.Instance.OnInit();
        var scripts = NylLuaMgr.Instance.luaEnv;
        scripts.Run("require 'UIMgr'", "chunk");
        Explorer.OnUnLoadScene("Emtpy_login");
        uiMgr = scripts.Get<UIMgrNew>("UIMgr.New")?.Invoke();
        if (uiMgr == null)
        {
            Log.Error("UIMgr.New path is illegal!!!");
            return;
        }
        uiMgr.Init();
        PreLoadUI(ViewIds.Waiting);
    }

    /// <summary>Calls a function of a script view, if the view is loaded.</summary>
    public void CallLuaFunc(int id, string luaFuncName, params object?[] args)
    {
        if (lstUIs.Contains(id) || freeUIs.Contains(id))
            uiMgr?.CallLuaFunc(id, luaFuncName, args);
    }

    public void CallLuaFuncFloat(int id, string luaFuncName, float args) => uiMgr?.CallLuaFuncFloat(id, luaFuncName, args);

    /// <summary>Tells the scripts of a view. Their errors end here: the stack must stay in order.</summary>
    /// <returns>False after an error.</returns>
    bool Tell(UINode node, Action<IUIMgr, UINode, int> call, int preID = 0)
    {
        if (uiMgr == null)
            return true;
        try
        {
            call(uiMgr, node, preID);
            return true;
        }
        catch (ScriptException e)
        {
            Log.Error(e.Message);
            return false;
        }
    }
}
