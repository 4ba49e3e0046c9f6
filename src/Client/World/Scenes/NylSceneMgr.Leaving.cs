using Oxnyl.Engine;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>The ways out of the world: back to the login, and the end of the game.</summary>
public partial class NylSceneMgr
{
    internal const string LoginScene = "sce_game_login_new";

    /// <summary>Leaves the present scene and ends both connections, whatever happens on the way.</summary>
    /// <param name="delete">The game ends.</param>
    public void OnCloseNetWork(bool delete)
    {
        try
        {
            if (currentScene is not { } scene)
                return;
            if (scene.Master.Exists())
                scene.Master.GetCustomComponent<NylNetAgent>()?.OnSyncMoveState(default, false, false);
            scene.OnExit(ZqSceneStateChange.Normal);
        }
        finally
        {
            Gate.Instance.Close();
            Login.Instance.Close();
            if (!delete)
                NylSingle.GetSingle<NetMobileHandler>()!.Handler = false;
        }
    }

    /// <summary>Back to the login screen.</summary>
    public void BackToChose()
    {
        StopBgm();
        Views.LockNode = true;
        ClearData();
        EnterChose();
        Core.NetMgr.CompleteGate = false;
        LoadingScreen.OnBackToWorldScene(LoginScene);
    }

    /// <summary>Leaves the world.</summary>
    public void EnterChose()
    {
        stay = null;
        StopLoad();
        NylEventTrigger.Diepatch(EventTriggerType.StartUnLoadScene);
        OnCloseNetWork(false);
        NylFactoryMgr.ClearMap();
        NylUnitTools.ClearEvent();
        Core.GuideMgr.Destroy();
        NylSingle.GetSingle<NylNetEventCall>()!.OnSettingGoldConsume(0);
        currentScene = null;
        SceneDeploy = null;
    }

    /// <summary>The end of the game.</summary>
    protected override void OnDestroyed()
    {
        try
        {
            OnCloseNetWork(true);
            foreach (var feature in GameFeature.All)
                feature.OnGameEnd();
        }
        finally
        {
            NylSingle.GetSingle<NylMagicPool>()!.UnInit();
            OnUnInit();
            Core.ExplorerMgr.UnLoad();
            NylSingle.GetSingle<NylHttpDownLoad>()!.Destroy();
            Core.NetMgr.Destroy();
            NylSingle.ClearMap();
            Views.OnDestroy();
            NylLuaMgr.Instance.OnDestroy();
        }
    }

    void ClearData()
    {
        IsLoadLevel = IsLoadOver = false;
        Core.NetMgr.CurrentAccount = null;
        Core.NetMgr.CreateAvata = false;
        Views.ClearNode();
    }
}
