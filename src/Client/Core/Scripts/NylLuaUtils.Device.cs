/*
 * Hands script calls about phone codes, logins, payments, sharing and web requests to the one
 * NetMobileHandler, mostly passing the arguments on as they came. The answer to a web request
 * comes through its callback, not as a return value. Bridge looks the handler up at each use, so
 * it has to exist before a script calls. Web pages, quitting and updates take other ways: through
 * NetWebView, the engine's application and the update classes.
 */
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The device, the web and the updates.</summary>
public static partial class NylLuaUtils
{
    static NetMobileHandler Bridge => NylSingle.GetSingle<NetMobileHandler>()!;

    /// <summary>
    /// The second argument is fixed, so a script cannot choose another value for it.
    /// </summary>
    [ForOthers]
    public static void OnMobileCode(string mobile) => Bridge.GetMobileCode(mobile, "86");

    public static void OnBindingMobile(string code) => Bridge.OnCommitCode(code);

    [ForOthers]
    public static void OnMobileShare(bool friendsCircle, string title, string url, string des) => Bridge.OnMobileUrlShare(friendsCircle, title, url, des);

    /// <summary>
    /// The names cross: this goes to the handler's OnMobileShare, while the OnMobileShare above
    /// goes to its OnMobileUrlShare. Pairing them by name would swap the two kinds of sharing.
    /// </summary>
    [ForOthers]
    public static void OnMobileImgShare(bool friendsCircle, string title, string url, string des) => Bridge.OnMobileShare(friendsCircle, title, url, des);

    [ForOthers]
    public static void OnMobileInfo(int infoType, Image? first, Image? second, Text? text) { }

    [ForOthers]
    public static void OnMobilePay(int channel, string order) => Bridge.OnMobilePay(channel, order);

    /// <summary>
    /// Ten arguments choose this overload, two the one above. Several neighbours share a type, such
    /// as channel and payId or the last four texts, so a swapped pair still compiles.
    /// </summary>
    [ForOthers]
    public static void OnMobilePay(
        string url, int channel, int payId, long uid, string source, int amount, string merchant, string telephone, string firstname, string email) =>
        Bridge.OnMobilePay(url, channel, payId, uid, source, amount, merchant, telephone, firstname, email);

    [ForOthers]
    public static void OnSendUrl(string url, Action<string>? callback) => Bridge.OnSendUrl(url, callback);

    [ForOthers]
    public static void OnSendUrl(string url, long uid, string phone, Action<string>? callback) => Bridge.OnSendUrl(url, uid, phone, callback);

    /// <summary>
    /// Ends in the handler's OnSendUrl that takes one text between address and callback. Nothing is
    /// signed here: message goes on as it came.
    /// </summary>
    [ForOthers]
    public static void OnSendSignUrl(string url, string message, Action<string>? callback) => Bridge.OnSendUrl(url, message, callback);

    [ForOthers]
    public static void OnSendPostUrl(string url, string? message, Action<string>? callback) => Bridge.OnSendPostUrl(url, message, callback);

    [ForOthers]
    public static void OnSendNormalPostUrl(string url, string? message, Action<string>? callback) => Bridge.OnSendNormalPostUrl(url, message, callback);

    public static void OnPhoneLogin(string phone, string code) => Bridge.OnPhoneLogin(phone, code);

    [ForOthers]
    public static void OnAutoTokenLogin()
    {
        // The server is set before the token login starts. When nothing is registered this step is
        // skipped, and the login starts all the same.
        Core.GetRegistered()?.OnSettingServer();
        Bridge.OnTokenLogin();
    }

    /// <summary>Back to the login, for another player.</summary>
    public static void OnLoginOut()
    {
        // Both entries are deleted before the scene changes, so that the login does not find those
        // of the last player.
        NylCoreSetting.OnDeleteString("UseNick");
        NylCoreSetting.OnDeleteString("LoginToken");
        Core.SceneMgr.BackToChose();
    }

    [ForOthers]
    public static void OnPlayLogout() { }

    [ForOthers]
    public static void OnRelevanceWx() => Bridge.OnVoraWx();

    [ForOthers]
    public static void OnRelevanceGoogle() => Bridge.OnGotoGoogle();

    [ForOthers]
    public static bool OnCheckEnableGooglePlay() => false;

    public static void OnCopyTextToClipboard(string text) => Bridge.OnCopyTextToClipboard(text);

    public static void OnSendInitial(int step) => Bridge.OnSendInitial(step);

    [ForOthers]
    public static void OnRestart(int time) => Bridge.OnRestart(time);

    [ForOthers]
    public static void OnVoraWebApp(string url) => Bridge.OnVoraWebApp(url);

    [ForOthers]
    public static void OnFbShare(string uri, string title, string des) => Bridge.OnFbShare(uri, title, des);

    [ForOthers]
    public static void OnTelegramAndWhatsAppShare(string method, string uri, string content, string img, bool update) =>
        Bridge.OnTelegramAndWhatsAppShare(method, uri, content, img, update);

    /// <summary>Fetches the picture that is shared with <see cref="OnMobileImgShare"/>.</summary>
    [ForOthers]
    public static void OnLoadShareImg(string url) => NylSingle.StartCoroutine?.Invoke(Core.ExplorerMgr.OnLoadUrlIcon(url, null, (_, bytes, _, _) =>
    {
        // The picture is in place only once the download calls back, which can be after
        // OnLoadShareImg has returned. When StartCoroutine is null, the download is not even
        // created.
        Bridge.shareIconBytes = bytes;
        NetMobileHandler.Write(UserFolder + "/share_icon.png", bytes);
    }, null));

    /// <summary>
    /// Goes to the engine's application and not to Bridge or NetWebView, so it depends on neither
    /// of them.
    /// </summary>
    public static void OnOpenUrl(string url) => World.Current.Application.OpenWebPage(url);

    /// <summary>Shows a page within the game, or closes it.</summary>
    [ForOthers]
    public static void OnGotoWebUrl(string url, bool active, Action? callback)
    {
        // Without a web view nothing happens and callback is not called. When active is false, url
        // and callback are ignored.
        if (!NetWebView.WebView.Exists())
            return;
        if (active)
            NetWebView.WebView.GoToUrl(url, callback);
        else
            NetWebView.WebView.CloseView();
    }

    /// <summary>The same for a page whose links of another program come to the script.</summary>
    [ForOthers]
    public static void GoToPageUrl(string url, string referer, bool active, Action<string>? callback)
    {
        if (!NetWebView.WebView.Exists())
            return;
        if (active)
            NetWebView.WebView.GoToPageUrl(url, referer, callback);
        else
            NetWebView.WebView.CloseView();
    }

    [ForOthers]
    public static void OnQuitApp()
    {
        // The downloader is closed while the game still runs; AppQuit alone leaves it as it is.
        NylSingle.GetSingle<NylHttpDownLoad>()!.Close();
        AppQuit();
    }

    public static void AppQuit() => World.Current.Application.Quit();

    [ForOthers]
    public static bool IsNylTest() => false;

    [ForOthers]
    public static bool IsEditor() => false;

    /// <summary>Updates the resources for 1, otherwise the whole game, on the view below the root.</summary>
    public static void GoToUpdateRes(Transform? root, string node, int res)
    {
        // A missing root, node or component ends this chain in null, and the call then does
        // nothing and reports nothing.
        if (root.OrNone()?.Find(node)?.Object.GetComponent<NylUpdateGameRes>() is not { } update)
            return;
        if (res == 1)
            update.OnUpdateRes();
        else
            update.OnUpdateApk();
    }

    /// <summary>
    /// Needs no view, unlike GoToUpdateRes: the script follows the update through these callbacks,
    /// which are handed on unchecked, null ones included.
    /// </summary>
    [ForOthers]
    public static void GoGameUpdateRes(
        string url, string name, Action? succeed, Action<string>? fail, Action<float>? unZip, Action<float, float, float>? down) =>
        NylSingle.GetSingle<NylUpdateGamePool>()!.OnLoadUpdateGameRes(url, name, succeed, fail, unZip, down);
}
