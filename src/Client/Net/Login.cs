using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The client of the login server: sends one request, closes the connection on the answer and starts the gate's.</summary>
public sealed class Login : ServiceAgent
{
    string mAccount = "", mPasswd = "", mClientIp = "", mPhoneModel = "", mPhoneSysVer = "", mIdentifier = "";
    int mUserFrom, mChannel, mPlatform, mMethod;
    long mUid;

    Login() { }

    public static Login Instance { get; } = new();

    /// <summary>The answer has come: its error code, 0 for success, and the login method.</summary>
    public event Action<int, int>? OnLoginComplete;

    public int ClientGamePlatform { get; set; }

    public string ClientVersion { get; set; } = "";

    public string AdjustClientLabel { get; set; } = "";

    public int ClientDeviceIdType { get; set; }

    /// <summary>The connection has been established: tells a failed attempt from a later loss.</summary>
    public bool IsConnect { get; private set; }

    public void ReqLogin(string account, string passwd) => Prepare(LoginMethod.Account, account, passwd);

    /// <summary>A login code of the host activity.</summary>
    public void ReqLogin(string account, int userFrom, int channel, int platform, string identifier)
    {
        Prepare(LoginMethod.MobileCode, account, "", userFrom);
        SetDevice(channel, platform, identifier);
    }

    /// <summary>The stored user id and login token.</summary>
    public void ReqLogin(long uid, string token, int channel, int platform, string identifier)
    {
        Prepare(LoginMethod.Token, "", token);
        mUid = uid;
        SetDevice(channel, platform, identifier);
    }

    /// <summary>A phone number and its verification code.</summary>
    public void ReqLogin(string account, string passwd, int channel, int platform, string identifier)
    {
        Prepare(LoginMethod.Phone, account, passwd);
        mUid = 0;
        SetDevice(channel, platform, identifier);
    }

    /// <summary>A token of another platform.</summary>
    public void ReqLogin(string token, int channel, int platform, string identifier, int method)
    {
        Prepare(method, token, "", mUserFrom);
        SetDevice(channel, platform, identifier);
    }

    /// <summary>A visitor, known by the device.</summary>
    public void ReqLogin(int channel, int platform, string identifier)
    {
        Prepare(LoginMethod.Visitor, "", "");
        mUid = 0;
        SetDevice(channel, platform, identifier);
    }

    public void OnSettingParam(string ip, string sysVersion, string model) => (mClientIp, mPhoneSysVer, mPhoneModel) = (ip, sysVersion, model);

    /// <summary>Connects and sends the request that <c>ReqLogin</c> has prepared.</summary>
    public void Connect(string host, int port)
    {
        if (mClient != null)
        {
            Dbg.ShowHintByKey("Login, Please Wait...");
            return;
        }
        IsConnect = false;
        Open(host, port, OnLoginClosed);
    }

    protected override void OnConnected()
    {
        IsConnect = true;
        Dbg.LogMoment("Connect  Login Start Time ");
        SendMsg((int)MsgId.ClClientLogin, new LoginReq
        {
            Uid = mUid,
            Account = mAccount,
            Passwd = mPasswd,
            UserFrom = mUserFrom,
            Channel = mChannel,
            Method = mMethod,
            Device = mPlatform,
            DeviceId = mIdentifier,
            ClientVersion = ClientVersion,
            PhoneModel = mPhoneModel,
            PhoneSysVer = mPhoneSysVer,
            ClientIp = mClientIp,
            AdjustLabel = AdjustClientLabel,
            DeviceIdType = ClientDeviceIdType,
            PlatformId = ClientGamePlatform,
        }, OnLoginResult);
    }

    void OnLoginClosed()
    {
        Dbg.LogError("失去登录服连接");
        OnLost();
    }

    void OnLoginResult(ReadOnlySpan<byte> body)
    {
        Dbg.LogMoment("Connect  Login Succeed Time ");
        var reply = body.Unpack<LoginRep>();
        Close();
        OnLoginComplete?.Invoke(reply.ErrCode, reply.Method);
        if (reply.ErrCode != 0)
            return;
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.MobileLoginResult, reply);
        Gate.Instance.SetArgs(reply.GateHost, reply.GatePort, reply.UserId, reply.Token);
    }

    void Prepare(int method, string account, string password, int userFrom = 0) =>
        (mMethod, mAccount, mPasswd, mUserFrom) = (method, account, password, userFrom);

    void SetDevice(int channel, int platform, string identifier) => (mChannel, mPlatform, mIdentifier) = (channel, platform, identifier);
}
