using System.Collections;
using Oxnyl.Engine;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>
/// The loading screen. It hides the way into a scene and leads it to its end: waits for the level and for the servers, reports to them, and lets the player see
/// the scene. It also hides the way back to the login.
/// </summary>
public sealed class NylUIEnterWorldController : Component
{
    const string DefaultPicture = "UI/Image/Loading/Loading";

    /// <summary>How long the servers have to set a scene going and to tell who the player is there, in seconds.</summary>
    const double EntryLimit = 15;

    /// <summary>How long the load of a level by its name is expected to take.</summary>
    const double NamedTime = 2;

    string curPath = DefaultPicture;
    int pictures;
    Routine? showing;
    Routine? watching;

    [Setting]
    public ProgressBar? processBar { get; set; }

    [Setting]
    public Image? LoadImage { get; set; }

    [Setting]
    public Group? m_CanvasGroup { get; set; }

    /// <summary>The scene that is being entered.</summary>
    public int EnterSenceID { get; private set; }

    static NylGameCore Core => NylGameCore.Instance!;

    static NylSceneMgr SceneMgr => Core.SceneMgr;

    static double Now => World.Current.Time.Now;

    float Bar
    {
        get => processBar?.Value ?? 1;
        set
        {
            if (processBar.Exists())
                processBar.Value = value;
        }
    }

    public void OnEnterScene(int sceneId)
    {
        ShowPicture(GetLoadIcon(sceneId), () => OnLoadScene(sceneId));
        // The connection may be lost while the picture still loads.
        ListenForLoss();
    }

    /// <summary>One of the pictures that the scene's row names.</summary>
    public string GetLoadIcon(int sceneId)
    {
        var paths = (Config_Scene.GetData(sceneId)?.LoadingShow ?? []).Where(path => !string.IsNullOrEmpty(path)).ToArray();
        return paths.Length == 0 ? DefaultPicture : paths[Random.Shared.Next(paths.Length)];
    }

    public void OnLoadScene(int sceneId)
    {
        EnterSenceID = sceneId;
        ListenForLoss();
        showing = StartRoutine(EnterWorld());
    }

    /// <summary>The connection was lost on the way. The screen stays until the player is somewhere else.</summary>
    public void OnExitToInternet(object?[] args)
    {
        showing?.Stop();
        pictures++;
        // It would go on to close all views, also the one that tells the player.
        SceneMgr.StopLoad();
        SceneMgr.IsLoadOver = false;
        NylEventTrigger.RemoveEvent(EventTriggerType.ExitToInternet, OnExitToInternet);
    }

    /// <summary>Back to the scene of the login.</summary>
    public void OnBackToWorldScene(string sceneName) => ShowPicture(DefaultPicture, () => showing = StartRoutine(ReturnToLogin(sceneName)));

    /// <summary>Loads a level by its name, without a scene of the game's tables.</summary>
    public void OnLoadScene(string scene)
    {
        Bar = 0.3f;
        NylExhibitionMgr.Instance.ActiveRoot(false);
        ShowPicture(DefaultPicture, () => showing = StartRoutine(LoadNamed(scene)));
    }

    public void OnCloseCanvasGroup()
    {
        Bar = 0.3f;
        if (m_CanvasGroup.Exists())
            (m_CanvasGroup.Alpha, m_CanvasGroup.IsTouchable) = (0, false);
        LoadImage.OrNone()?.Sprite = null;
        Core.ExplorerMgr.MustUnLoad(curPath);
    }

    [ForOthers]
    public void OnEnterSence() => Bar = 0.3f;

    protected override void OnDestroyed() => NylEventTrigger.RemoveEvent(EventTriggerType.ExitToInternet, OnExitToInternet);

    void ListenForLoss() => NylEventTrigger.AddListener(EventTriggerType.ExitToInternet, OnExitToInternet);

    /// <summary>Covers the interface. What comes next begins when the picture is there, or cannot be had.</summary>
    void ShowPicture(string path, Action next)
    {
        showing?.Stop();
        watching?.Stop();
        NylEventTrigger.RemoveEvent(EventTriggerType.ExitToInternet, OnExitToInternet);
        if (m_CanvasGroup.Exists())
            m_CanvasGroup.IsTouchable = true;
        // A scene that could not be loaded has taken it away.
        Object.IsActive = true;
        curPath = path;
        int number = ++pictures;
        // It must outlive the scene that is left, so it is released by hand.
        Core.ExplorerMgr.Load<Sprite>(path, picture =>
        {
            // Another way may have begun meanwhile.
            if (!this.Exists() || number != pictures)
                return;
            if (LoadImage.Exists() && picture.Exists())
            {
                LoadImage.Sprite = picture;
                LoadImage.SetNativeSize();
            }
            if (m_CanvasGroup.Exists())
                m_CanvasGroup.Alpha = 1;
            next();
        }, isUnload: false);
    }

    IEnumerator EnterWorld()
    {
        bool offline = Core.NetMgr.IsConnectedToInternet;
        Bar = 0.3f;
        SceneMgr.LoadScene(EnterSenceID, 0);
        yield return null;

        if (!offline)
            watching = StartRoutine(WatchServers());
        double start = Now;
        yield return FillBar(0.6f, 0.5f, start);
        while (!SceneMgr.IsLoadLevel)
            yield return null;

        if (!offline)
        {
            while (!Core.NetMgr.CreateAvata)
                yield return null;
            Gate.Instance.ClientLoadComplete(EnterSenceID, Gate.Instance.PlayerEntityID);
        }
        while (SceneMgr.currentScene is not { IsEnter: true })
            yield return null;

        if (offline)
        {
            SceneMgr.currentScene.OnEnterComplete();
            yield return null;
        }
        yield return FillBar(0.8f, 0.5f, start);
        while (!SceneMgr.IsLoadOver)
            yield return null;

        yield return FillBar(1, 0.25f, Now);
        if (NylCamController.Instance is { } camera)
            camera.mCam.Enabled = true;
        NylEventTrigger.Diepatch(EventTriggerType.EnterWorldScene);
        yield return Wait.EndOfFrame;

        OnCloseCanvasGroup();
        NylEventTrigger.RemoveEvent(EventTriggerType.ExitToInternet, OnExitToInternet);
        yield return Wait.EndOfFrame;

        SceneMgr.OnEnterSuccessful();
    }

    /// <summary>Servers that are silent for too long count as lost.</summary>
    IEnumerator WatchServers()
    {
        yield return null;
        double start = Now;
        while (!Core.NetMgr.IsOnEnableTrigger || !SceneMgr.IsAvatarData)
        {
            if (Now - start > EntryLimit)
            {
                Core.NetMgr.ErrorInfo();
                yield break;
            }
            yield return null;
        }
    }

    IEnumerator ReturnToLogin(string sceneName)
    {
        Bar = 0;
        yield return World.Current.Scenes.LoadLater(SceneAsset.Empty);

        SceneMgr.OnUnInit();
        bool isLoaded = false;
        Core.ExplorerMgr.LoadScene(sceneName, () => isLoaded = true, additive: false);
        yield return null;

        double start = Now;
        for (; Bar < 0.6f; Bar = (float)(Now - start))
            yield return null;
        while (!isLoaded && Bar < 1)
            yield return null;
        NylUiMgr.Instance.Clear();
        Core.OnLoadLoginView();
        for (; Bar < 1; Bar = (float)(Now - start))
            yield return null;
        Core.OnEnterGame(true);
        OnCloseCanvasGroup();
    }

    IEnumerator LoadNamed(string scene)
    {
        yield return World.Current.Scenes.LoadLater(SceneAsset.Empty);
        yield return null;

        var asset = World.Current.Bundles.Find(scene.ToLowerInvariant())?.Load<SceneAsset>(scene);
        if (asset == null)
            Log.Error($"There is no scene \"{scene}\"");
        var load = asset == null ? null : World.Current.Scenes.LoadLater(asset);
        for (double start = Now; processBar.Exists() && Now - start <= NamedTime * 0.8; Bar += (float)((Now - start) / NamedTime))
            yield return null;
        yield return load;
        yield return FillBar(1, 0.2f, Now);
        while (!SceneMgr.IsLoadOver)
            yield return null;

        var over = SceneMgr.OverAction;
        SceneMgr.OverAction = null;
        over?.Invoke();
        OnCloseCanvasGroup();
        Bar = 0;
    }

    /// <summary>The bar grows the faster the longer it takes.</summary>
    IEnumerator FillBar(float end, float speed, double start)
    {
        while (Bar < end)
        {
            Bar += speed * (float)(Now - start);
            yield return null;
        }
    }
}
