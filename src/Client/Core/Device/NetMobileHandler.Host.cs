/*
 * Carries what the player shares, pays or copies to androidTools, which finds the action by its
 * name and its arguments. Calls that leave the game go through CallAway, which first sets
 * IgnoreFocus to false. A picture for a messenger is first fetched by a routine and written to one
 * fixed file, and only then handed over. A payment order arrives as JSON from the request that
 * asked for it, and OnMobilePay either shows its error or opens the payment page.
 */
using System.Collections;
using System.Text.Json;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>What the device shares, shows and pays for the game.</summary>
public sealed partial class NetMobileHandler
{
    /// <summary>
    /// 16 &lt;&lt; 20 is 16,777,216 bytes, the most that a fetched picture may have.
    /// </summary>
    const long ImageLimit = 16 << 20;

    /// <summary>The messengers that scripts may name: another name would call whatever the device has.</summary>
    static readonly string[] messengers = ["OnTelegramShare", "OnWhatsAppShare"];

    /// <summary>
    /// One path for whatever is fetched: a new picture replaces the one before, and without update
    /// the file is shared whatever address img names.
    /// </summary>
    static string SharedPicture => UserFolder + "/share.jpg";

    /// <summary>Shares the picture at <see cref="ShareImgPath"/>.</summary>
    public void OnMobileShare(bool friendsCircle, string title, string url, string des) =>
        CallAway("OnWechatShare", friendsCircle, appIconBytes, ShareImgPath, title, url, des);

    /// <summary>
    /// DesktopActivity matches the number and the types of these arguments, so their order must
    /// stay as it is. There is no picture path here, unlike in OnMobileShare.
    /// </summary>
    public void OnMobileUrlShare(bool friendsCircle, string title, string url, string des) =>
        CallAway("OnWechatUrlShare", friendsCircle, appIconBytes, title, url, des);

    /// <summary>Shares a text and a picture, which is fetched unless it is there and need not be new.</summary>
    public void OnTelegramAndWhatsAppShare(string method, string uri, string content, string img, bool update)
    {
        // The comparison heeds case: "ontelegramshare" is logged and nothing is shared.
        if (!messengers.Contains(method))
            Log.Error($"\"{method}\" is no messenger that the game shares through");
        else if (!update && File.Exists(SharedPicture))
            androidTools.Call(method, uri, content, SharedPicture);
        else
            StartRoutine(OnLoadUrlIcon(img, path => androidTools.Call(method, uri, content, path)));
    }

    /// <summary>A routine that fetches the picture to share.</summary>
    public IEnumerator OnLoadUrlIcon(string url, Action<string>? action)
    {
        var request = WebRequest.Get(url, timeoutSeconds: 300, sizeLimit: ImageLimit);
        yield return request;
        // Write runs only after a request without error, and the action only once the file is on
        // disk; in both failures the player sees the tip and the action is not called.
        if (request.Error != null || !Write(SharedPicture, request.Bytes))
            NylUiMgr.Instance.Show(ViewIds.Tip, UnknownError);
        else
            action?.Invoke(SharedPicture);
    }

    /// <summary>Takes a payment order of the payment service to the device.</summary>
    public void OnMobilePay(int channel, string order)
    {
        NylGameCore.Instance!.IgnoreFocus = false;
        try
        {
            // Order of the cases: a non-empty error_msg wins even when pay_channel is 2. Without
            // one, another channel does nothing.
            var result = Read<MobilePayResults>(order);
            if (result.error_msg is { Length: > 0 })
                NylUiMgr.Instance.Show(ViewIds.Tip, result.error_msg);
            else if (result.pay_channel == 2)
            {
                // The field msg holds JSON as text inside the order, hence the second reading. A
                // missing msg becomes "", which is no JSON, so it ends in the catch below like a
                // garbled order.
                var page = Read<PayNewMsgResults>(result.msg ?? "");
                // The device gets these eleven values by position, not by name.
                androidTools.Call("StartPweStatic", page.txnid, page.amount, page.productinfo, page.firstname, page.email, page.phone, page.surl, page.furl, page.key,
                    page.hash, page.pay_mode);
            }
        }
        catch (JsonException e)
        {
            Log.Error($"The payment order cannot be read: {e.Message}");
            NylUiMgr.Instance.Show(ViewIds.Tip, UnknownError);
        }
    }

    public void OnVoraWebApp(string url) => CallAway("LoadWebApp", url);

    /// <summary>
    /// Goes to the device directly, not through CallAway, because copying does not take the player
    /// out of the game.
    /// </summary>
    public void OnCopyTextToClipboard(string value) => androidTools.Call("CopyTextToClipboard", value);

    /// <summary>
    /// Only the fact of the share counts, not the code. Without a player in the game nothing is
    /// told.
    /// </summary>
    [ForOthers]
    public void OnMobileShareCode(string code) => Player?.OnShareComplete();

    public void GetMobileCode(string mobile, string zone) { }

    public void OnCommitCode(string code) { }

    [ForOthers]
    public void OnAccountLogin(string account, string password) { }

    public void OnGotoGoogle() { }

    public void OnFbShare(string uri, string title, string content) { }

    // A device calls these by their names. What they tell is of no use to the game.
    [ForOthers]
    public void OnMobileShareErrorCode(string code) { }

    [ForOthers]
    public void OnMobilePayCode(string code) { }

    [ForOthers]
    public void OnMobilePayErrorCode(string code) { }

    [ForOthers]
    public void OnAliPayCode(string code) { }

    [ForOthers]
    public void OnMobileLoginResponse(string code) { }

    [ForOthers]
    public void GetXWOAID(string code) { }

    [ForOthers]
    public void GetIMEICode(string code) { }

    [ForOthers]
    public void onComplete(int action, object? response) { }

    [ForOthers]
    public void onError(int action, object? response) { }

    [ForOthers]
    public void FBGetAPPLinkUrl() { }

    /// <summary>
    /// Creates the folder first, since WriteAllBytes does not, and replaces an existing file. False
    /// stands for a failure of the disk or of access, already logged; other exceptions reach the
    /// caller.
    /// </summary>
    internal static bool Write(string path, byte[] bytes)
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllBytes(path, bytes);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error(e.Message);
            return false;
        }
    }

    /// <summary>
    /// The JSON text null would give a null object; it becomes a JsonException, so that callers
    /// have one kind of failure to catch.
    /// </summary>
    static T Read<T>(string json)
        where T : class => JsonSerializer.Deserialize<T>(json) ?? throw new JsonException("it is empty");

    /// <summary>The player leaves the game for a moment, and its input with him.</summary>
    static void CallAway(string method, params object[] args)
    {
        NylGameCore.Instance!.IgnoreFocus = false;
        androidTools.Call(method, args);
    }

    /// <summary>
    /// The names are the keys of the JSON, matched with their case, so renaming one leaves its
    /// value at the default.
    /// </summary>
    sealed record MobilePayResults(string? error_msg, int pay_channel, string? msg);

    sealed record PayNewMsgResults(
        string txnid, double amount, string productinfo, string firstname, string email, string phone, string surl, string furl, string key, string hash,
        string pay_mode);
}
