using System.Collections;
using System.Reflection;
using Oxnyl.Engine;
using Q7GameMessage;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>
/// Owns the present scene, loads the next one and changes between a scene and its mirror. The loading screen watches the flags: first the level stands
/// (<see cref="IsLoadLevel"/>), then the servers have told who the player is there (<see cref="IsAvatarData"/>), then all is ready (<see cref="IsLoadOver"/>).
/// </summary>
public sealed partial class NylSceneMgr : Component
{
    /// <summary>The classes of scenes; every other type is a battle scene.</summary>
    static readonly Dictionary<ZqSceneType, Type> sceneKinds = GameTypes.All
        .Where(type => type.IsSubclassOf(typeof(NylSceneEmpty)) || type == typeof(NylSceneEmpty))
        .SelectMany(type => type.GetCustomAttribute<ServesAttribute>()?.Types ?? [], (type, served) => (served, type)).ToDictionary();

    readonly List<Routine> loading = [];
    NylSceneEmpty? lastScene;
    bool isToldEarly;

    /// <summary>Takes back the getting ready for a scene that was asked for, until the servers name one.</summary>
    Action? stay;

    public NylSceneEmpty? currentScene { get; set; }

    [ForOthers]
    public NylSceneEmpty? CurrentScene => currentScene;

    /// <summary>The row of the present scene, or of the one that is being loaded; none at the login.</summary>
    public Config_Scene? SceneDeploy { get; set; }

    public int CurSceneId => SceneDeploy?.UID ?? 0;

    /// <summary>The scene that was left last.</summary>
    public int SceneId { get; set; }

    /// <summary>The role type with which the last scene was entered.</summary>
    public int PlayerId { get; set; }

    public bool IsLoadLevel { get; set; }

    public bool IsAvatarData { get; set; }

    public bool IsLoadOver { get; set; }

    /// <summary>Called once at the end of the next load of a level by its name.</summary>
    public Action? OverAction { get; set; }

    /// <summary>On which side of a fishing table the player sits: -1 for seats 0 and 1, 1 for seats 2 and 3.</summary>
    public int PositionOffset { get; set; }

    /// <summary>Made at the start; no scene load destroys it.</summary>
    public SceneObject? SceneRoot { get; private set; }

    static NylGameCore Core => NylGameCore.Instance!;

    static NylUiMgr Views => NylUiMgr.Instance;

    NylUIEnterWorldController LoadingScreen =>
        field.OrNone() ?? (field = Transform.Find("Canvas/Loading/EnterLoadingPanel")?.Object.GetComponent<NylUIEnterWorldController>()
            ?? throw new InvalidOperationException("The root object has no loading screen \"Canvas/Loading/EnterLoadingPanel\""));

    /// <summary>The game begins.</summary>
    public new void OnStart()
    {
        Core.TimerMgr.AddTimer(() =>
        {
            CollectGarbage();
            return true;
        }, 300, 480, 0);
        SceneRoot = new SceneObject("SceneRoot");
        SceneRoot.SurviveSceneLoads();
        Pools.OnInit<NylSoundPool>();
        Pools.OnInit<NylEffectPool>();
        Pools.OnInit<NylMonsterPool>();
    }

    /// <summary>Ends all monsters, effects and sounds, the music too, and calls the won amounts back.</summary>
    public void OnUnInit()
    {
        StopBgm();
        NylSingle.GetSingle<NylDamagePool>()!.Push();
        // Monsters first: they give back what they show and sound.
        Pools.UnInit<NylMonsterPool>();
        Pools.UnInit<NylEffectPool>();
        Pools.UnInit<NylSoundPool>();
    }

    public void OnUpdate() => currentScene?.Update();

    public void OnLateUpdate() => currentScene?.LateUpdate();

    /// <summary>Asks the servers for another scene. They answer by sending the player there.</summary>
    /// <param name="own">Whose room it is; the player's own when it is not given.</param>
    public void LoadSceneWithLoadingPanel(int sceneId, long own) => Travel(sceneId, own, 0);

    /// <summary>The same for one of several rooms in the scene.</summary>
    public void LoadSceneWithEnterCopy(int sceneId, int copyId) => Travel(sceneId, 0, copyId);

    /// <summary>Has the player wait while the servers deal with a request that may take him elsewhere.</summary>
    /// <param name="answered">Called with whether they have refused.</param>
    public void Travel(Action request, Action<bool>? answered = null)
    {
        Views.Show(ViewIds.Waiting);
        Requests.Begin();
        try
        {
            request();
            // Most requests have no other answer than that he is sent there.
            if (Gate.Instance.PlayerAvatar != null)
                Requests.OnSent(MsgId.CbPshEnterRoomResult, hasAnswer: true);
        }
        finally
        {
            bool isAsked = Requests.End(isRefused =>
            {
                Stay();
                answered?.Invoke(isRefused);
            });
            // The button that has led here waits, too.
            if (isAsked)
                Requests.OnSent(MsgId.CbChangeScene, hasAnswer: false);
            else
                Stay();
        }
    }

    /// <summary>Gets ready for another scene; without servers the player is there at once.</summary>
    public void LoadScene(int sceneId, ref long own)
    {
        if (own < 1)
            own = Gate.Instance.PlayerEntityID;
        if (sceneId < 1)
        {
            Log.Error("场景Id配置错误:" + sceneId);
            return;
        }
        var net = Core.NetMgr;
        if (net.IsConnectedToInternet || Gate.Instance.PlayerAvatar == null)
        {
            IsLoadLevel = false;
            EnterScene(sceneId);
            return;
        }
        // A scene that still loads needs these marks itself.
        if (!IsLoadOver)
            return;
        var before = (IsLoadLevel, Core.IsSuccessful, net.IsOnEnableTrigger, net.Controller);
        // Left as loading, the scene would report none of his moves and show no guide.
        stay = () => (IsLoadOver, (IsLoadLevel, Core.IsSuccessful, net.IsOnEnableTrigger, net.Controller)) = (true, before);
        IsLoadLevel = IsLoadOver = Core.IsSuccessful = net.IsOnEnableTrigger = false;
        net.Controller = 0;
    }

    /// <summary>Takes the player to a scene.</summary>
    public void EnterScene(int sceneId)
    {
        if (sceneId < 1)
            return;
        if (Config_Scene.GetData(sceneId) is not { } row)
        {
            Stay();
            string message = $"sceen config error :{sceneId}";
            Views.Show(ViewIds.Tip, message);
            Log.Error(message);
            return;
        }
        (stay, SceneDeploy) = (null, row);
        if (currentScene?.SceneDeploy is { } current && (SceneDeploy.SceneType == ZqSceneType.MirrorScene || IsMirror(current, SceneDeploy)))
            LoadScene(sceneId, 0);
        else
            ShowLoadingScreen(sceneId);
    }

    /// <summary>Starts the load of the scene whose row is <see cref="SceneDeploy"/>, or the change to or from its mirror.</summary>
    public void LoadScene(int sceneId, int player)
    {
        PlayerId = player < 1 ? Core.PlayerId : player;
        if (SceneDeploy == null)
        {
            LoadingScreen.Object.IsActive = false;
            Views.Show(ViewIds.Tip, "error");
            Log.Error("加载场景错误,场景Id:" + sceneId);
            return;
        }
        if (SceneDeploy.SceneType == ZqSceneType.MirrorScene && currentScene?.Scene != SceneDeploy.OriginSceneUid)
        {
            EnterMirrorFromAfar(sceneId);
            return;
        }
        var state = StateOfChange();
        var left = currentScene;
        if (left != null)
        {
            SceneId = left.Scene;
            left.OnExit(state);
        }
        currentScene = state == ZqSceneStateChange.MirrorToNormal ? lastScene : CreateInstance();
        lastScene = state == ZqSceneStateChange.Normal ? null : left;
        if (currentScene == null)
            return;
        currentScene.Scene = sceneId;
        if (state == ZqSceneStateChange.Normal)
            StartLoad();
        else
            ChangeSides(currentScene, lastScene!, state);
    }

    public NylSceneEmpty CreateInstance() =>
        (NylSceneEmpty)Activator.CreateInstance(sceneKinds.GetValueOrDefault(SceneDeploy!.SceneType, typeof(NylBattleScene)))!;

    /// <summary>The servers have told who the player is in this scene.</summary>
    public void OnReceiveComplete()
    {
        if (IsAvatarData)
            return;
        // The report of the scene before may have reached them late: then they tell before the new level stands.
        isToldEarly = !IsLoadLevel;
        if (isToldEarly)
            return;
        IsAvatarData = true;
        currentScene?.ShowView();
        if (!(currentScene?.Master).Exists())
            return;
        var master = currentScene.Master;
        // Without servers there is no entity, and he stays where the scene has put him.
        var player = Gate.Instance.Player;
        master.GetCustomComponent<NylNetAgent>()!.OnInit(player);
        if (player != null)
            master.GetCustomComponent<NylAStar>()!.SetPosition(ZqEngineTools.EntityToEngine(player.Position), ZqEngineTools.EntityToEngine(player.Rotation));
        NylEventTrigger.Diepatch(EventTriggerType.CreateRole, master);
    }

    /// <summary>The loading screen is gone: the player is in.</summary>
    public void OnEnterSuccessful()
    {
        currentScene?.OnEnterSuccessful();
        NylEventTrigger.Diepatch(EventTriggerType.LoadSceneOver, currentScene);
        OnSwitchBgm(0);
    }

    /// <summary>All of it, but beside the game, which goes on.</summary>
    static void CollectGarbage() => GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);

    void Travel(int sceneId, long own, int copyId)
    {
        LoadScene(sceneId, ref own);
        Travel(() => Gate.Instance.PlayerAvatar?.ClientChangeScene(sceneId, 0, own, copyId, ZqChangeSceneExtenType.None, 0));
    }

    /// <summary>Nobody takes the player elsewhere.</summary>
    void Stay()
    {
        Views.Hide(ViewIds.Waiting);
        stay?.Invoke();
        stay = null;
    }

    void ShowLoadingScreen(int sceneId)
    {
        StopLoad();
        // The servers set each scene going anew, also when it was they who sent the player there.
        Core.NetMgr.IsOnEnableTrigger = isToldEarly = IsLoadOver = false;
        NylFactoryMgr.ClearMap();
        NylUnitTools.ClearEvent();
        LoadingScreen.OnEnterScene(sceneId);
    }

    void StartLoad()
    {
        StopLoad();
        loading.Add(StartRoutine(LoadLevel(SceneDeploy!)));
    }

    /// <summary>A scene that the servers name while another one loads takes its place.</summary>
    internal void StopLoad()
    {
        foreach (var routine in loading)
            routine.Stop();
        loading.Clear();
    }

    IEnumerator LoadLevel(Config_Scene row)
    {
        var scene = currentScene!;
        IsLoadLevel = IsAvatarData = false;
        NylFactoryMgr.ClearMapData();
        Core.GuideMgr.OnCloseView();
        NylSingle.GetSingle<NylNetEventCall>()!.OnSettingGoldConsume(0);
        NylEventTrigger.Diepatch(EventTriggerType.StartUnLoadScene);
        yield return World.Current.Scenes.LoadLater(SceneAsset.Empty);

        Core.ExplorerMgr.UnAsset();
        NylCamController.Instance = null;
        var resources = StartRoutine(LoadResources(scene, row));
        loading.Add(resources);
        scene.PreLoadView();
        Core.ExplorerMgr.LoadScene(row.MapName, null, additive: false);
        // The level may stand before the scene has begun to read its resources, which clears what entering sets.
        while (NylCamController.Instance == null || !resources.IsDone)
            yield return null;

        NylEventTrigger.Diepatch(EventTriggerType.StartLoadScene);
        NylCamController.Instance.LoadShadow();
        MeasureGround();
        scene.OnEnter(null);
        while (!scene.IsFinish)
            yield return null;

        IsLoadLevel = scene.IsEnter = true;
        scene.OnLoadSuccessful();
        scene.OnCreateMasterModel();
        if (isToldEarly)
            OnReceiveComplete();
        while (!IsAvatarData)
            yield return null;

        scene.OnDataComplete();
        CollectGarbage();
        NylLuaMgr.Instance.OnFullLuaGc();
        IsLoadOver = true;
    }

    IEnumerator LoadResources(NylSceneEmpty scene, Config_Scene row)
    {
        OnUnInit();
        scene.SceneRoot = SceneRoot;
        yield return null;
        yield return scene.LoadResource(row, clearData: true);
    }
}
