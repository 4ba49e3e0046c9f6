using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>A scene and its mirror share their level, their units and their triggers, so the change between them needs no load.</summary>
public partial class NylSceneMgr
{
    static bool IsMirror(Config_Scene mirror, Config_Scene of) => mirror.SceneType == ZqSceneType.MirrorScene && mirror.OriginSceneUid == of.UID;

    /// <summary>A mirror scene has no level of its own, so the way there leads through the scene that it mirrors.</summary>
    void EnterMirrorFromAfar(int sceneId)
    {
        if (currentScene != null)
        {
            SceneId = currentScene.Scene;
            currentScene.OnExit(ZqSceneStateChange.Normal);
            currentScene = null;
            ShowLoadingScreen(sceneId);
            return;
        }
        SceneId = sceneId;
        int origin = SceneDeploy!.OriginSceneUid;
        SceneDeploy = Config_Scene.GetData(origin);
        if (SceneDeploy == null)
        {
            LoadScene(origin, 0);
            return;
        }
        currentScene = CreateInstance();
        currentScene.Scene = origin;
        StartLoad();
    }

    ZqSceneStateChange StateOfChange()
    {
        if (currentScene?.SceneDeploy is not { } current)
            return ZqSceneStateChange.Normal;
        if (IsMirror(SceneDeploy!, current))
            return ZqSceneStateChange.NormalToMirror;
        return IsMirror(current, SceneDeploy!) ? ZqSceneStateChange.MirrorToNormal : ZqSceneStateChange.Normal;
    }

    /// <summary>The level and the units stay.</summary>
    void ChangeSides(NylSceneEmpty scene, NylSceneEmpty left, ZqSceneStateChange state)
    {
        scene.SceneDeploy = SceneDeploy;
        (scene.SceneRoot, scene.TriggerGroup) = (left.SceneRoot, left.TriggerGroup);
        scene.state = state;
        // The music goes on, and must be found when it is to change.
        (scene.BgmPath, scene.BgmSource, left.BgmPath, left.BgmSource) = (left.BgmPath, left.BgmSource, 0, null);
        if (state == ZqSceneStateChange.MirrorToNormal)
        {
            ZqEngineTools.SetActive(scene.TriggerGroup, true);
            Gate.Instance.ClientLoadComplete(scene.Scene, Gate.Instance.PlayerEntityID);
        }
        else
        {
            StartRoutine(scene.LoadResource(SceneDeploy!, clearData: false));
            if (Core.NetMgr.IsConnectedToInternet)
                scene.OnEnterComplete();
        }
        IsLoadLevel = true;
        scene.OnEnter(left.Master);
    }
}
