using System.Collections;
using System.Globalization;
using System.Runtime.InteropServices;
using Oxnyl.Engine;
using Q7GameMessage;
using ZqNetWork;

namespace Oxnyl.Client;

public sealed partial class NetMobileHandler
{
    Routine? connecting;

    internal static bool HasToken => Token.Length > 0;

    /// <summary>The player in the game, to whom a code of another platform is bound. After he has left, the gate still knows him.</summary>
    static Avatar? Player => NylSingle.GetSingle<NylNetMgr>()!.CompleteGate && Gate.Instance.PlayerAvatar is { ID: > 0 } player ? player : null;

    /// <summary>A visitor, known by the device.</summary>
    public void OnVisitorLogin()
    {
        Login.Instance.ReqLogin(Channel, Platform, Identifier);
        GoToServer(DeviceType);
    }

    /// <summary>Whoever logged in last.</summary>
    public void OnTokenLogin()
    {
        _ = long.TryParse(NylCoreSetting.GetPlayerString("UserId"), CultureInfo.InvariantCulture, out long user);
        Login.Instance.ReqLogin(user, Token, Channel, Platform, Identifier);
        GoToServer(DeviceType);
    }

    public void OnPhoneLogin(string phone, string code)
    {
        Login.Instance.ReqLogin(phone, code, Channel, Platform, Identifier);
        GoToServer(DeviceType);
    }

    public void OnGoToServerByToken(string token, int method)
    {
        Login.Instance.ReqLogin(token, Channel, Platform, Identifier, method);
        GoToServer(DeviceType);
    }

    public void OnMobileLogin()
    {
        if (HasToken)
            OnTokenLogin();
        else
            OnVoraWx();
    }

    public void OnGooglePlayLogin()
    {
        if (HasToken)
            OnTokenLogin();
    }

    /// <summary>The player turns to another platform, whose code will come.</summary>
    public void OnVoraWx() => Handler = NylGameCore.Instance!.IgnoreFocus = false;

    /// <summary>A code of the device's own login: it logs in, or binds its account to the player.</summary>
    [ForOthers]
    public void OnMobileLoginCode(string code)
    {
        if (Handler)
            return;
        Handler = true;
        if (Player is { } player)
        {
            player.BindOpenAccount(1, code, "");
            return;
        }
        Login.Instance.ReqLogin(code, 1, Channel, Platform, Identifier);
        GoToServer(null);
    }

    [ForOthers]
    public void OnVoraGoogle(string code)
    {
        if (Player is { } player)
            player.BindOpenAccount(2, code, "");
        else
            OnGoToServerByToken(code, LoginMethod.Google);
    }

    [ForOthers]
    public void OnMobileLoginErrorCode(string code) => NylEventTrigger.Diepatch(EventTriggerType.ClosePhoneLogin);

    /// <summary>The device tries out its way to the game.</summary>
    [ForOthers]
    public void OnMobileTestCode(string code) => Log.Error("OnMobileTestCode---->:" + Masked);

    void GoToServer(DeviceIdentifier? kind)
    {
        if (kind is { } known)
            Login.Instance.ClientDeviceIdType = (int)known;
        Login.Instance.AdjustClientLabel = Attribution.ClickLabel;
        NylUiMgr.Instance.LockNode = false;
        NylUiMgr.Instance.Show(ViewIds.Waiting, 0);
        connecting?.Stop();
        connecting = StartRoutine(GoToLogin());
    }

    IEnumerator GoToLogin()
    {
        while (string.IsNullOrEmpty(NylIpConfig.Ip))
            yield return null;
        Login.Instance.OnSettingParam(NylIpConfig.Ip, RuntimeInformation.OSDescription, RuntimeInformation.OSArchitecture.ToString());
        var net = NylSingle.GetSingle<NylNetMgr>()!;
        Login.Instance.Connect(net.ServerAddress, net.ServerPort);
    }
}
