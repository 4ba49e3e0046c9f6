using Oxnyl.Engine;
using Q7GameMessage;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>The login screen: starts a login, tells what went wrong, and leads the player into the world when the account has arrived.</summary>
public sealed class NylRegistered : Component
{
    const string AccountKey = "AccountFieldRegistered";

    /// <summary>Codes of the login server that ask for newer resources, or a newer client.</summary>
    const int NewResources = 29, NewPackage = 19;

    /// <summary>The game is closed to this player.</summary>
    const int Closed = 34;

    public delegate void TipSureFunc();

    /// <summary>The timer that follows the present login from its reply into a room.</summary>
    int waiting;

    /// <summary>The present login is a second try, made by the client itself.</summary>
    bool hasRetried;
    InputField? accountField;
    TipSureFunc? tipSureFunc;

    /// <summary>Logs in through the phone's own provider.</summary>
    [Setting]
    public Button? registered { get; set; }

    [Setting]
    public Button? QuickEnter { get; set; }

    [Setting]
    public Button? PhoneEnter { get; set; }

    [Setting]
    public Button? GoogleEnter { get; set; }

    [Setting]
    public Text? VersionTitle { get; set; }

    /// <summary>Holds all controls: they take no touches while a login runs.</summary>
    [Setting]
    public Group? CanvasFunction { get; set; }

    /// <summary>Seconds from the login server's reply until the servers have named a room, by the machine's clock as they do not keep the game's.</summary>
    [Setting]
    public float EntryLimit { get; set; } = 20;

    public bool UserProtocol { get; private set; }

    static NylNetMgr Net => NylSingle.GetSingle<NylNetMgr>()!;

    static NylUiMgr Views => NylUiMgr.Instance;

    static NetMobileHandler Device => NylSingle.GetSingle<NetMobileHandler>()!;

    static NylTimerMgr Timers => NylSingle.GetSingle<NylTimerMgr>()!;

    static ZqDictTable Texts => NylConfigProvider.Dict;

    /// <summary>Reads the login hosts. Without a usable one no login starts.</summary>
    public void OnSettingServer()
    {
        Net.ServerAddress = Setting("ServerIp");
        Net.ServerPort = int.Parse(Setting("ServerPort"), System.Globalization.CultureInfo.InvariantCulture);
        for (int n = 1; Texts.GetConf($"ServerIp_{n}") is { } row; n++)
            Net.AddressBack.Add(row.Chs);
    }

    /// <summary>Logs in with the account field's name, as development servers accept it.</summary>
    [ForOthers]
    public void SelectServerFunc()
    {
        Views.LockNode = false;
        Login.Instance.AdjustClientLabel = "";
        Login.Instance.ReqLogin(accountField.OrNone()?.Content ?? "", "");
        Login.Instance.Connect(Net.ServerAddress, Net.ServerPort);
    }

    [ForOthers]
    public bool OnCheckProtocol()
    {
        OnSettingServer();
        return false;
    }

    /// <summary>The login server has answered.</summary>
    public void LoginComplete(int errorCode, int method)
    {
        switch (errorCode)
        {
            case 0:
                OnSuccess();
                return;
            case NewResources or NewPackage:
                OnFailure(errorCode);
                return;
        }
        if (Texts.GetConf(ErrorKey(errorCode)) is not { LoginAbort: true })
        {
            OnRefused(errorCode, method);
            return;
        }
        if (errorCode == Closed)
            tipSureFunc = OnQuitApp;
        OnRestRegistered();
        Views.ShowEx(ViewIds.Prompt, null, "prompt", Texts.Get(ErrorKey(errorCode)), "CONFIRM", null, tipSureFunc);
    }

    /// <summary>The connection was lost, or no login server answers.</summary>
    public void OpenError() => GiveUp("Failed to connect to the login server");

    [ForOthers]
    public void OpenView()
    {
        CloseNetwork();
        Object.IsActive = true;
    }

    protected override void OnStart()
    {
        OnSetting();
        UserProtocol = true;
        accountField = Find<InputField>("registered");
        if (accountField.Exists())
        {
            accountField.Content = NylCoreSetting.GetPlayerString(AccountKey);
            accountField.Object.IsActive = false;
        }
        if (GoogleEnter.Exists())
            GoogleEnter.Object.IsActive = false;
        Login.Instance.OnLoginComplete += LoginComplete;
        Account.Refused += HandleRefused;
        OfferLastAccount();
        NylEventTrigger.AddListener(EventTriggerType.GameUpResEnd, HandleUpdated);
        NylEventTrigger.AddListener(EventTriggerType.ClosePhoneLogin, HandlePhoneLogin);
        NylEventTrigger.AddListener(EventTriggerType.UpdateUserProtocolState, HandleUserProtocol);
        Bind(registered, OnLoginGame);
        Bind(QuickEnter, () => Start(NetMobileHandler.HasToken ? Device.OnTokenLogin : Device.OnVisitorLogin));
        Bind(PhoneEnter, () => Start(NetMobileHandler.HasToken ? Device.OnTokenLogin : () => Views.ShowEx(ViewIds.PhoneLogin, null)));
        Bind(GoogleEnter, () => Start(Device.OnGooglePlayLogin));
        Login.Instance.ClientGamePlatform = BootRecords.HeadCode.GamePlatform;
    }

    protected override void OnDestroyed()
    {
        StopWaiting();
        Login.Instance.OnLoginComplete -= LoginComplete;
        Account.Refused -= HandleRefused;
        NylEventTrigger.RemoveEvent(EventTriggerType.GameUpResEnd, HandleUpdated);
        NylEventTrigger.RemoveEvent(EventTriggerType.ClosePhoneLogin, HandlePhoneLogin);
        NylEventTrigger.RemoveEvent(EventTriggerType.UpdateUserProtocolState, HandleUserProtocol);
    }

    static string Setting(string key) =>
        Texts.GetConf(key)?.Chs ?? throw new InvalidOperationException($"the texts lack \"{key}\": no login server is known");

    static string ErrorKey(int code) => $"ErrCode{code}";

    static void Bind(Button? button, Action click)
    {
        if (button.Exists())
            button.Clicked.Add(click);
    }

    static void CloseNetwork() => NylSingle.GetSingle<NylSceneMgr>()!.OnCloseNetWork(false);

    static void OnQuitApp() => World.Current.Application.Quit();

    T? Find<T>(string path)
        where T : Component => Transform.Find(path)?.Object.GetComponent<T>();

    void OnSetting()
    {
        string version = NylGameCore.Instance?.Version ?? "";
        Login.Instance.ClientVersion = version;
        if (VersionTitle.Exists())
            VersionTitle.Content = $"Versions：{version}";
    }

    void OfferLastAccount()
    {
        if (Find<Button>("btnAccount") is not { } button)
            return;
        string name = NylCoreSetting.GetPlayerString("UseNick");
        button.Object.IsActive = name.Length > 0;
        if (Find<Text>("btnAccount/txtUse") is { } label)
            label.Content = name;
        Bind(button, () => Start(Device.OnTokenLogin));
    }

    void Start(Action login)
    {
        OnSettingServer();
        hasRetried = false;
        SetTouchable(false);
        login();
    }

    /// <summary>The provider's own screen may be closed again, so the controls stay usable.</summary>
    void OnLoginGame()
    {
        OnSettingServer();
        Device.OnMobileLogin();
    }

    /// <summary>
    /// The server names a way to go on, and the binding of network events takes it: once, or a refused visitor would try for ever. The logins of other
    /// platforms open outside of the game, if at all, so the player learns here why he needs one.
    /// </summary>
    void OnRefused(int errorCode, int method)
    {
        bool goesOn = method == LoginMethod.Phone || method == LoginMethod.Visitor && !hasRetried;
        hasRetried = goesOn && method == LoginMethod.Visitor;
        SetTouchable(true);
        if (goesOn || method != LoginMethod.Visitor)
            EntityEventDispatcher.Instance.Dispatch(EntityEventType.MobileLoginFailure, method);
        if (!goesOn)
            OnFailure(errorCode);
    }

    void OnFailure(int code)
    {
        OnRestRegistered();
        ErrorCode(code);
    }

    static void ErrorCode(int code)
    {
        if (code is NewResources or NewPackage)
        {
            Views.ShowEx(ViewIds.Update, null, code == NewResources ? 1 : 2);
            return;
        }
        string text = Texts.GetConf(ErrorKey(code)) is { IsShow: true } ? Texts.Get(ErrorKey(code)) : $"Logon Failure, Unknown Error, Error ID:{code}";
        Views.ShowEx(ViewIds.Prompt, null, "prompt", text, "CONFIRM");
    }

    void OnSuccess()
    {
        hasRetried = false;
        string account = accountField.OrNone()?.Content ?? "";
        NylCoreSetting.SetPlayerString(AccountKey, account);
        Net.RegisteredAccount = new NylNetMgr.AccountInfo { account = account };
        CloseMask();
    }

    /// <summary>Waits until the account has arrived with a role, and then for the room. From there on the loading screen keeps watch.</summary>
    void CloseMask()
    {
        Views.ShowEx(ViewIds.Waiting, null);
        StopWaiting();
        var scenes = NylSingle.GetSingle<NylSceneMgr>()!;
        double start = World.Current.Time.Real;
        waiting = Timers.AddIntsTimer(() =>
        {
            if (scenes.SceneDeploy != null)
            {
                waiting = 0;
                return false;
            }
            bool isLate = World.Current.Time.Real - start > EntryLimit;
            // A new player's role may still be on its way. It is selected when it comes.
            if (Net.CurrentAccount != null && !Net.IsSelectAccount && (Net.AccountRoleInfo is not [] || isLate))
                return OnEnterGame();
            if (isLate)
                GiveUp("The game's server does not answer. Please try again.");
            return !isLate;
        }, 0, 0, 0);
    }

    /// <summary>False when there is no role to enter with. The waiting view stays until the room is named.</summary>
    bool OnEnterGame()
    {
        Net.OnAutoSelectRole();
        if (!Net.IsSelectAccount)
            GiveUp("User registration failed, please contact customer service！");
        return Net.IsSelectAccount;
    }

    void GiveUp(string why)
    {
        OnRestRegistered();
        Views.ShowEx(ViewIds.Prompt, null, "Prompt", why, "CONFIRM");
    }

    void StopWaiting()
    {
        Timers.RemoveTimer(waiting);
        waiting = 0;
    }

    /// <summary>The login is over, and the player may try again.</summary>
    void OnRestRegistered()
    {
        StopWaiting();
        SetTouchable(true);
        Views.Hide(ViewIds.Waiting);
        CloseNetwork();
    }

    void SetTouchable(bool touchable)
    {
        if (CanvasFunction.Exists())
            CanvasFunction.IsTouchable = touchable;
    }

    void HandleRefused(int code)
    {
        if (waiting == 0)
            return;
        // The prompt says the same, and stays until it is read.
        Views.Hide(ViewIds.Tip);
        OnFailure(code);
    }

    void HandleUpdated(object?[] args) => OnSetting();

    void HandlePhoneLogin(object?[] args)
    {
        SetTouchable(true);
        Views.Hide(ViewIds.Waiting);
    }

    void HandleUserProtocol(object?[] args) => UserProtocol = args is [true, ..];
}
