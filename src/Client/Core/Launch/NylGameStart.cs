/*
 * Takes the player from program start to the login scene in a chain of routines: OnStart starts
 * Run, which waits for Update and then, if nothing went wrong, for EnterGame. Steps report failure
 * through the inherited Error_Data and updateError, and the message window's button carries out
 * the action stored in Error_Data, such as a retry or the download of a new package. The login
 * scene loads alongside, set off by the GameDependencies event, and EnterGame holds the view until
 * _isLoginLoaded is set.
 */
using System.Collections;
using System.Net.NetworkInformation;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The launcher: it brings the game up to date, starts it, and makes way for the login scene.</summary>
public sealed class NylGameStart : ResourceUpdate
{
    /// <summary>
    /// Set by the callback of LoadScene and never cleared, so a second pass through EnterGame does
    /// not wait again.
    /// </summary>
    bool _isLoginLoaded;

    /// <summary>The whole view, which fades out at the end.</summary>
    [Setting]
    public Group? ViewGroup { get; set; }

    [Setting]
    public Group? LogoGroup { get; set; }

    /// <summary>The window for messages, with the label of its button and its text.</summary>
    [Setting]
    public Group? NodeGroup { get; set; }

    [Setting]
    public Text? SureTitle { get; set; }

    [Setting]
    public Button? SureButton { get; set; }

    [Setting]
    public Text? ContentTitle { get; set; }

    protected override string ParsingFailure => "Update file resolution failed";

    protected override Action? Retry => () => StartRoutine(Run());

    /// <summary>
    /// Skips Update and enters with the resources that are installed.
    /// </summary>
    protected override Action? GoOn => () => StartRoutine(EnterGame());

    static NylGameCore GameCore => NylGameCore.Instance!;

    static string version => Installed.Version;

    protected override void OnStart()
    {
        NylSingle.GetSingle<NetMobileHandler>();
        // Registered before the routine starts: only this event leads to _isLoginLoaded, and
        // missing it would leave EnterGame waiting without end.
        NylEventTrigger.AddListener(EventTriggerType.GameDependencies, EnterChoseScene);
        StartRoutine(Run());
    }

    protected override void OnDestroyed() => NylEventTrigger.RemoveEvent(EventTriggerType.GameDependencies, EnterChoseScene);

    public void OnWindowTips()
    {
        if (Error_Data == null || !NodeGroup.Exists())
            return;
        ShowWindow(true);
        SureTitle!.Content = Error_Data.Title;
        ContentTitle!.Content = Error_Data.Content;
        // Without this, each further message would add a handler, and one click would run the
        // action several times.
        SureButton!.Clicked.RemoveAll();
        SureButton.Clicked.Add(OnWindowAction);
    }

    public void OnWindowAction()
    {
        // Hidden before the action runs, so that a window which the action opens at once stays
        // visible.
        ShowWindow(false);
        Error_Data?.Action?.Invoke();
    }

    IEnumerator Run()
    {
        // A retry comes through here too and must not be judged by the message of the attempt
        // before.
        Error_Data = null;
        yield return Update();
        // With a message, the window's button decides what follows. With updateError alone, the
        // routine ends without entering the game.
        if (Error_Data != null)
            OnWindowTips();
        else if (!updateError)
            yield return EnterGame();
    }

    /// <summary>Ends with a message, or with the newest resources in place.</summary>
    IEnumerator Update()
    {
        LogoGroup!.Alpha = 0;
        titleDes = "Getting version information...";
        GameCore.NetGameHead = BootRecords.Read<NetGameHeadCode>(Application, "NetHeadCode.txt");
        string address = GameCore.NetGameHead.HeadCodePreWebUrl is { Length: > 0 } preferred ? preferred : headCode.HeadCodeWebUrl;
        if (!IsReachable(address))
        {
            Stop("Retry", "The network connection is not open. Please open the network and try again.", address, Retry);
            yield break;
        }
        LogoGroup.Alpha = 1;
        yield return FetchVersion(address, headCode.HeadCodeBakWebUrl);
        if (codeConfig != null)
            yield return InTurn(CatchUp(codeConfig));
    }

    IEnumerator CatchUp(ZqGameCodeConfig newest)
    {
        // Another copy may have fetched them already.
        Installed.Use(World.Current.Bundles);
        // Only major and minor count here: 1.4.9 against 1.5.0 needs a new package, while 1.4.9
        // against 1.4.12 goes on to the patches below.
        if (NylVersion.OnDownloadVersion(version, newest.Version))
        {
            Error_Data = new ErrorData(
                "Update", "<color=red>The current version is too low, please download and install the latest version to experience!</color>", () =>
                {
                    DeleteResources();
                    StartRoutine(FetchNewPackage(newest.ForceHotfixUrl));
                });
            yield break;
        }
        NylLuaUtils.OnSendInitial(2);
        titleDes = "Successfully get version information, about to enter the game!";
        if (newest.Hotfix && Installed.IsBehind(newest.Version))
        {
            yield return FetchPatches(withTotal: Installed.IsFirstStart);
            // Leaves before the new resources are put to use and settled; Run then shows the
            // message, if there is one.
            if (updateError || Error_Data != null)
                yield break;
            Installed.Use(World.Current.Bundles);
        }
        Installed.Settle();
        yield return Wait.Seconds(0.1f);
        Show();
        NylLuaUtils.OnSendInitial(3);
    }

    IEnumerator EnterGame()
    {
        // After an update it is full already.
        bool showsBar = downProgress < 1;
        // NylUpdateGameRes later compares this copy with Installed.Version to tell whether the
        // running game is behind.
        GameCore.Version = version;
        if (showsBar)
        {
            titleDes = "Loading, about to enter the game.";
            Show(0.15f);
        }
        GameCore.OnGameStart();
        GameCore.OnStartCore();
        if (showsBar)
            yield return FillBar(0.8f, 0.4f);
        while (!_isLoginLoaded)
            yield return null;
        // Checked only after the login scene has loaded. Quitting is the sole action offered, as
        // neither Retry nor GoOn is passed.
        if (GameCore.GetRegistered() == null || GameCore.ExplorerMgr.GetLuaAsset("Lua/Game") == null)
        {
            Error_Data = new ErrorData("Quit", "<color=red>The game's files are missing or damaged. Please install it again.</color>", Application.Quit);
            OnWindowTips();
            yield break;
        }
        GameCore.OnInitView();
        NylLuaUtils.OnSendInitial(4);
        if (showsBar)
            yield return FillBar(1, 0.35f);
        yield return Wait.EndOfFrame;
        while (ViewGroup!.Alpha > 0)
        {
            // Goes by frames, not by time: from 1 it takes seven steps, the last from about 0.1 to
            // exactly 0, which ends the loop.
            ViewGroup.Alpha = Math.Max(0, ViewGroup.Alpha - 0.15f);
            yield return null;
        }
        ViewGroup.IsTouchable = false;
    }

    /// <summary>
    /// Each frame adds the time since the start, not since the last frame, so the bar speeds up: at
    /// speed 0.4, frames of 0.1 s add 0.04, 0.08, 0.12 and so on. The last step may pass the end,
    /// and a bar already there is left alone.
    /// </summary>
    IEnumerator FillBar(float end, float speed)
    {
        double start = World.Current.Time.Now;
        while (DownProgress!.Value < end)
        {
            DownProgress.Value += (float)(World.Current.Time.Now - start) * speed;
            yield return null;
        }
    }

    IEnumerator FetchNewPackage(string service)
    {
        yield return null;
        // The path is appended directly, so the service address has to end with a slash.
        string address = $"{(service.Length > 0 ? service : headCode.PackageUrl)}download/new/package?package_name={headCode.PackageName}";
        Log.Error(address);
        var request = WebRequest.Get(address, timeoutSeconds: 3000);
        yield return request;
        // The answer's whole text is taken as the address: one ending in ".apk" is fetched here,
        // another web address is opened as a page, and anything else counts as a failure.
        if (request.Error == null && request.Text.EndsWith(".apk"))
        {
            yield return FetchPackage(request.Text);
            yield break;
        }
        if (request.Error == null && WebRequest.IsWebAddress(request.Text))
        {
            Application.OpenWebPage(request.Text);
            titleDes = "Please install the new version from the page that has just been opened.";
        }
        else
        {
            Stop("Update failed", "Failed to get update file!", request.Error ?? "the service names no address");
            // The window's button started this routine outside Run, so the message has to be shown
            // here.
            OnWindowTips();
            titleDes = "Please start the game again later to update it.";
        }
        Show();
    }

    void EnterChoseScene(object?[] args)
    {
        // Removed first, so that a repeated event does not load a second login scene.
        NylEventTrigger.RemoveEvent(EventTriggerType.GameDependencies, EnterChoseScene);
        GameCore.ExplorerMgr.LoadScene(NylSceneMgr.LoginScene, () => _isLoginLoaded = true, additive: true);
    }

    void ShowWindow(bool shown)
    {
        NodeGroup!.Alpha = shown ? 1 : 0;
        NodeGroup.IsTouchable = shown;
    }

    /// <summary>Where that cannot be done now, the new program does it at its start.</summary>
    static void DeleteResources()
    {
        // Held until the method returns, so that dropping the resources and renewing the bundles
        // both fall within one turn.
        using var turn = Installed.TryTakeTurn();
        if (turn == null)
            return;
        Installed.Drop();
        Installed.Use(World.Current.Bundles);
    }

    /// <summary>A server on this machine needs no network.</summary>
    static bool IsReachable(string address) =>
        NetworkInterface.GetIsNetworkAvailable() || (Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.IsLoopback);
}
