using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// The root of the client. It makes the managers in a fixed order, starts the game when the launcher is done, and drives every frame. It lives on
/// an object of the first scene and survives all others.
/// </summary>
public sealed class NylGameCore : Component, IFrameStep, ILateFrameStep
{
    const int LoginView = 64031;

    static NylGameCore? mInstance;
    int frameCount;
    float rateDuration;

    public static NylGameCore? Instance => mInstance.OrNone();

    public string Version { get; set; } = "0.3.15";

    [Setting]
    public int targetFrameRate { get; set; } = 30;

    [ForOthers]
    public Transform mTransform => Transform;

    /// <summary>The object that takes the player's input while it is active.</summary>
    [Setting]
    public SceneObject? EventSystem { get; set; }

    public NylTimerMgr TimerMgr { get; private set; } = null!;
    public NylNetMgr NetMgr { get; private set; } = null!;
    public NylSceneMgr SceneMgr { get; private set; } = null!;
    public NylGuideMgr GuideMgr { get; private set; } = null!;
    public NylExplorerMgr ExplorerMgr { get; private set; } = null!;
    public NylCheckSwitchScreen ScreenAdaptation { get; private set; } = null!;
    public NylLuaMgr luaMgr { get; private set; } = null!;
    public NylUiMgr viewMgr { get; private set; } = null!;
    public NylDataMgr dataMgr { get; private set; } = null!;

    public NylRegistered? Registered { get; private set; }

    /// <summary>What the world and the scripts keep of the player who plays here.</summary>
    public int PlayerId { get; set; }
    public int PlayerMultiple { get; set; }
    public string PlayerName { get; set; } = "";
    public int NormelConsume { get; set; }

    /// <summary>The player's own unit stands in the scene.</summary>
    public bool IsSuccessful { get; set; }

    /// <summary>While set, a lost or gained focus does not switch input.</summary>
    public bool IgnoreFocus { get; set; }

    /// <summary>What the shop that gave out the package adds to it.</summary>
    public NetGameHeadCode NetGameHead { get; set; } = new();

    [ForOthers]
    public int Width => (int)WindowSize.X;

    [ForOthers]
    public int Height => (int)WindowSize.Y;

    public float ScreenRatio => WindowSize.X / WindowSize.Y;
    public float CanvasRealWidth => CanvasFit.SizeFor(WindowSize).X;
    public float CanvasRealHeight => CanvasFit.SizeFor(WindowSize).Y;

    public long ServiceGameTimeStamp { get; set; }
    public float StartGameTimeStartup { get; set; }

    /// <summary>Kilobytes in use by the scripts.</summary>
    public int Memroy { get; private set; }

    public int fps { get; private set; }

    /// <summary>Set once the game has begun; until then only the timers run.</summary>
    public bool running { get; private set; }

    /// <summary>Called every frame while the owner exists; an owner has one callback.</summary>
    public Map<EngineObject, Action> UpActionMap { get; } = new(20);

    /// <summary>The same in the late pass.</summary>
    public Map<EngineObject, Action> LateActionMap { get; } = new(50);

    /// <summary>In pixels. The player may change it at any time, down to nothing.</summary>
    static Vector2 WindowSize => Vector2.Max(World.Current.Drawing.Device.Size, Vector2.One);

    protected override void OnCreated()
    {
        if (mInstance.Exists())
        {
            Object.DestroyNow();
            return;
        }
        mInstance = this;
        SetScreenRatio();
        NylSingle.root = Object;
        Object.SurviveSceneLoads();
        NylCoreSetting.OnActiveString(false);
        NylSingle.StartCoroutine = StartRoutine;
        CreateManagers();
    }

    /// <summary>Loads the first scene, with the newest resources. A game that runs ends before.</summary>
    /// <exception cref="InvalidDataException">The game's data are missing or damaged.</exception>
    public static void Begin()
    {
        var (world, installed) = (World.Current, InstalledResources.Current);
        world.Clear();
        // While another copy updates, the launcher comes with what is there, and waits.
        using (var turn = installed.TryTakeTurn())
        {
            if (turn != null)
                installed.Use(world.Bundles);
        }
        world.Scenes.Load(world.Bundles.Find("start")?.Load<SceneAsset>("start") ?? throw new InvalidDataException("The game's data are missing or damaged"));
    }

    /// <summary>The first of three steps that the launcher takes once everything is up to date: data and scripts.</summary>
    public void OnGameStart()
    {
        World.Current.Application.FrameCap = targetFrameRate;
        ExplorerMgr.OnLoadGameConfig("Serializer");
        ExplorerMgr.OnDeserializerTrigger();
        Log.Filter = LogLevel.Error;
        ExplorerMgr.LoadingLua();
    }

    /// <summary>The second step: from here on every manager works each frame. The launcher loads the login scene meanwhile.</summary>
    public void OnStartCore()
    {
        SceneMgr.OnStart();
        OnEnterGame(false);
        ExplorerMgr.OnStart();
        OnGameInit();
    }

    void OnGameInit()
    {
        running = IgnoreFocus = true;
        NylCircularData.OnInit();
        NylConfigProvider.ConfigProvider();
        NylExhibitionMgr.Instance.OnInit();
        OnPlayLoginAudio();
        foreach (var feature in GameFeature.All)
            feature.OnGameStart();
        ScreenAdaptation.OnInit();
        NylSingle.GetSingle<NetMobileHandler>()!.OnInit();
        NylEventTrigger.Diepatch(EventTriggerType.StartGame);
        ExplorerMgr.Load<Sprite>(ZqResPath.DefaultHead, head => NylSingle.DefaultHead = head, isUnload: false);
        NylEventTrigger.Diepatch(EventTriggerType.GameDependencies);
    }

    /// <summary>The last step, when the login scene is there: views, scripts and input.</summary>
    public void OnInitView()
    {
        viewMgr.OnInit(Transform);
        viewMgr.OnInitLua();
        if (EventSystem.Exists())
            EventSystem.IsActive = true;
        GuideMgr.OnInit();
        OnLoadLoginView();
    }

    /// <summary>Shows the login view round the buttons of the login screen.</summary>
    public void OnLoadLoginView() => viewMgr.ShowEx(LoginView, null, GetRegistered()?.Object.Rect);

    /// <summary>The login screen, while its scene is loaded.</summary>
    public NylRegistered? GetRegistered()
    {
        if (!Registered.Exists())
            Registered = World.Current.Scenes.FindObject("Canvas/Registered")?.GetComponent<NylRegistered>();
        return Registered;
    }

    /// <summary>Another player may come: the scripts forget the last one.</summary>
    /// <param name="state">The game is back at the login.</param>
    public void OnEnterGame(bool state)
    {
        dataMgr.ResetData();
        if (!state)
            return;
        foreach (var feature in GameFeature.All)
            feature.OnLogOut();
        OnPlayLoginAudio();
    }

    public void OnPlayLoginAudio() => NylSingle.GetSingle<NylPoolMgr>()!.LoadPoolMgr<NylSoundPool>().OnAutoPlayAudio(ZqResPath.LoginAudio);

    /// <summary>The connection is lost.</summary>
    public void OnTipsView()
    {
        NetMgr.IsOnEnableTrigger = IsSuccessful = false;
        viewMgr.Hide(ViewIds.Waiting);
        // On the way into a scene the login screen still stands below the loading screen.
        if (SceneMgr.SceneDeploy == null && GetRegistered() is { Object.IsActiveInHierarchy: true } login)
            login.OpenError();
        else
            NylEventTrigger.Diepatch(EventTriggerType.ExitToInternet);
    }

    /// <summary>Notes the size of the canvas, which follows the window by itself.</summary>
    public void SetScreenRatio() => Log.Info($"Canvas.height:{CanvasRealHeight},Canvas.width:{CanvasRealWidth}");

    [ForOthers]
    public void getOriginalHeightAndWidth() { }

    [ForOthers]
    public float ByteToM(long bytes) => bytes / 1048576f;

    [ForOthers]
    public void AddXRayEffect(SceneObject? obj) { }

    /// <summary>How much detail this machine can show, by the table of graphics cards.</summary>
    /// <param name="uid">The row that tells so, which is stored too.</param>
    [ForOthers]
    public int getLevelByGPU(out int uid)
    {
        const int otherCards = 1148;
        string card = World.Current.Drawing.Device.Name;
        int level = 3;
        uid = otherCards;
        foreach (var (id, row) in Config_PhoneLevel.Datas)
        {
            if (card.Length == 0 || row.GpuType != card)
                continue;
            (uid, level) = (id, row.ShowLevel);
            break;
        }
        World.Current.Application.Preferences.Set("QualityUid", uid);
        return level;
    }

    public void OnFrame()
    {
        TimerMgr.OnUpdate();
        if (!running)
            return;
        NetMgr.OnUpdate();
        SceneMgr.OnUpdate();
        ExplorerMgr.OnUpdate();
        ScreenAdaptation.OnUpdate();
        CallAll(UpActionMap);
        Memroy = luaMgr.GetMemroy;
        MeasureFrameRate();
    }

    public void OnLateFrame()
    {
        if (!running)
            return;
        SceneMgr.OnLateUpdate();
        NylCamController.Instance?.OnLateUpdate();
        CallAll(LateActionMap);
        GuideMgr.OnLateUpdate();
    }

    /// <summary>Another start in the same process finds nothing of this one.</summary>
    protected override void OnDestroyed()
    {
        if (mInstance != this)
            return;
        viewMgr.OnApplicationQuit();
        dataMgr.OnApplicationQuit();
    }

    protected override void OnFocus(bool focused)
    {
        NylEventTrigger.Diepatch(EventTriggerType.ApplicationFocus, focused);
        if (!running || IgnoreFocus)
            return;
        IgnoreFocus = focused;
        if (EventSystem.Exists())
            EventSystem.IsActive = focused;
    }

    void CreateManagers()
    {
        luaMgr = NylLuaMgr.Instance;
        viewMgr = NylUiMgr.Instance;
        dataMgr = NylDataMgr.Instance;
        NetMgr = NylSingle.GetSingle<NylNetMgr>()!;
        TimerMgr = NylSingle.GetSingle<NylTimerMgr>()!;
        SceneMgr = NylSingle.GetSingle<NylSceneMgr>()!;
        ScreenAdaptation = NylSingle.GetSingle<NylCheckSwitchScreen>()!;
        GuideMgr = NylSingle.GetSingle<NylGuideMgr>()!;
        NylSingle.GetSingle<NylMagicPool>();
        NylSingle.GetSingle<NylHttpDownLoad>();
        ExplorerMgr = NylSingle.GetSingle<NylExplorerMgr>()!;
        NylEventTrigger.OnInit();
        NylUnitTools.OnInit();
        NylTriggerDataTools.OnInit();
        NylFactoryMgr.OnMakerNumber();
    }

    static void CallAll(Map<EngineObject, Action> callbacks)
    {
        callbacks.Begin();
        while (callbacks.Next())
        {
            if (!callbacks.Key.Exists())
            {
                callbacks.Remove(callbacks.Key);
                continue;
            }
            try
            {
                callbacks.Value();
            }
            catch (Exception e)
            {
                // One that fails does not keep the others from their work.
                Log.Exception(e);
            }
        }
    }

    void MeasureFrameRate()
    {
        frameCount++;
        rateDuration += World.Current.Time.UnscaledDelta;
        if (rateDuration <= 0.5f)
            return;
        fps = (int)(frameCount / rateDuration);
        (frameCount, rateDuration) = (0, 0);
    }
}
