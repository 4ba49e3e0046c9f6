using System.Globalization;
using System.Runtime.InteropServices;
using ZqNetWork;

namespace Oxnyl.Client;

public sealed partial class NetMobileHandler
{
    const int WaitingView = 41031;

    /// <summary>A visitor, known by the device.</summary>
    public void OnVisitorLogin()
    {
        Login.Instance.ReqLogin(Channel, Platform, Identifier);
        GoToServer();
    }

    /// <summary>Whoever logged in last.</summary>
    public void OnTokenLogin()
    {
        _ = long.TryParse(NylCoreSetting.GetPlayerString("UserId"), CultureInfo.InvariantCulture, out long user);
        Login.Instance.ReqLogin(user, NylCoreSetting.GetPlayerString("LoginToken"), Channel, Platform, Identifier);
        GoToServer();
    }

    public void OnPhoneLogin(string phone, string code)
    {
        Login.Instance.ReqLogin(phone, code, Channel, Platform, Identifier);
        GoToServer();
    }

    public void OnGoToServerByToken(string token, int method)
    {
        Login.Instance.ReqLogin(token, Channel, Platform, Identifier, method);
        GoToServer();
    }

    /// <summary>Without an earlier login it is for the device's own provider to go on; a desktop has none.</summary>
    public void OnMobileLogin() => OnGooglePlayLogin();

    public void OnGooglePlayLogin()
    {
        if (NylCoreSetting.GetPlayerString("LoginToken").Length > 0)
            OnTokenLogin();
    }

    void GoToServer()
    {
        var login = Login.Instance;
        login.ClientDeviceIdType = DeviceType;
        login.AdjustClientLabel = "";
        NylUiMgr.Instance.LockNode = false;
        NylUiMgr.Instance.Show(WaitingView, 0);
        login.OnSettingParam("127.0.0.1", RuntimeInformation.OSDescription, RuntimeInformation.OSArchitecture.ToString());
        var net = NylSingle.GetSingle<NylNetMgr>()!;
        login.Connect(net.ServerAddress, net.ServerPort);
    }
}
