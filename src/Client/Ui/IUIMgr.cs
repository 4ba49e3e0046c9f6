using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The scripts' side of the view manager.</summary>
public interface IUIMgr
{
    void Init();

    void OnInit(int id, Transform root);

    void OnDestroy();

    /// <param name="id">The view.</param>
    /// <param name="preID">The view on whose account it is shown: itself, or the one whose hiding uncovers it.</param>
    /// <param name="args">What the request to show it brought along.</param>
    void OnShow(int id, int preID, object?[] args);

    void OnHide(int id);

    void UnloadFree(int id);

    void CallLuaFunc(int id, string luaFuncName, object?[] args);

    void CallLuaFuncFloat(int id, string luaFuncName, float args);
}

/// <summary>Makes the scripts' view manager: "UIMgr.New".</summary>
public delegate IUIMgr? UIMgrNew();
