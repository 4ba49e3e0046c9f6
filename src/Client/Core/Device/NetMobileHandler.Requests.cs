/*
 * Sends the game's web requests as routines and hands each answer to a callback. The OnSendUrl and
 * post methods build an address or a form, sign it where needed, and end in Ask, which waits,
 * hides the waiting view and reports errors. Reports of OnSendInitial take another way: they queue
 * in reports and SendReports sends them singly, without a callback or a tip. A signed request must
 * send the same time that went into its signature, so each method reads Now once.
 */
using System.Collections;
using System.Globalization;
using Oxnyl.Engine;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>Requests to web services. The signed ones prove that they come from a player who is logged in, without sending the login token.</summary>
public sealed partial class NetMobileHandler
{
    const int NewPackageView = 101031;

    const string UnknownError = "Unknown Error！";

    /// <summary>
    /// Addresses not yet answered. The one being sent stays at the head until its request ends, so
    /// an empty queue means that no routine is sending.
    /// </summary>
    readonly Queue<string> reports = [];

    static string Token => NylCoreSetting.GetPlayerString("LoginToken");

    static long UserId => Gate.Instance.PlayerAvatar?.UserId ?? 0;

    /// <summary>Present time as the services count it, in steps of 100 ns.</summary>
    static string Now => DateTime.UtcNow.Ticks.ToString(CultureInfo.InvariantCulture);

    public void OnSendUrl(string url, Action<string>? action) => StartRoutine(OnSendWebRequest(url, action));

    public void OnSendUrl(string url, long uid, string phone, Action<string>? action)
    {
        // The stored token comes first; the dictionary's UseToken serves only while none is
        // stored.
        string time = Now, token = Token is { Length: > 0 } stored ? stored : NylLuaUtils.GetDicValue("UseToken");
        Post(url, action, ("uid", Text(uid)), ("telephone", phone), ("time", time), ("sign", Sign(uid, token, phone, time)));
    }

    public void OnSendUrl(string url, string msg, Action<string>? action)
    {
        string time = Now;
        ShowMask();
        OnSendUrl(Address(url, ("sign", Sign(UserId, Token, msg, time)), ("uid", UserId), ("msg", msg), ("time", time)), action);
    }

    /// <summary>
    /// A null msg sends nothing: no waiting view appears and the action is not called. An empty one
    /// is sent.
    /// </summary>
    public void OnSendPostUrl(string url, string? msg, Action<string>? action)
    {
        if (msg == null)
            return;
        string time = Now;
        ShowMask();
        Post(url, action, ("msg", msg), ("sign", Sign(UserId, Token, msg, time)), ("time", time), ("uid", Text(UserId)));
    }

    public void OnSendNormalPostUrl(string url, string? msg, Action<string>? action)
    {
        if (msg != null)
            Post(url, action, ("msg", msg));
    }

    /// <summary>Asks for a payment order.</summary>
    public void OnMobilePay(
        string url, int channel, int payId, long uid, string source, int amount, string merchant, string telephone, string firstname, string email)
    {
        // The signature depends on the order of these values, which is not that of the query
        // below.
        string time = Now, sign = Sign(uid, Token, payId, time, amount, merchant, telephone, firstname, email);
        ShowMask();
        OnSendUrl(
            Address(url, ("sign", sign), ("uid", uid), ("package_id", payId), ("time", time), ("pay_channel", channel), ("source", source), ("amount", amount),
                ("merchant", merchant), ("telephone", telephone), ("firstname", firstname), ("email", email)),
            answer =>
            {
                // An answer with "code" anywhere in it is taken for a JSON order; any other is a
                // message for the player.
                if (answer.Contains("code"))
                    OnMobilePay(0, answer);
                else
                    NylUiMgr.Instance.Show(ViewIds.Tip, answer);
            });
    }

    /// <summary>Asks where the newest package lies, and shows it.</summary>
    public void OnRestart(int nTime) => Post(
        headCode.PackageUrl + "api/download/new/package",
        answer => NylUiMgr.Instance.Show(NewPackageView, answer, ""),
        ("channel_id", Text(NylGameCore.Instance!.NetGameHead.Channel)));

    /// <summary>Reports a step of an installation or a start. Nobody waits for an answer.</summary>
    public void OnSendInitial(int id)
    {
        // Must come before the address is built, which reads Identifier and DeviceType. Activate
        // may answer at once and come back here through ChooseIdentifier; IsActivated is set by
        // then, so it does not run twice. If this call with id 5 is the one that activates, the
        // reports of ChooseIdentifier are queued before 5.
        Activate();
        if (WebServices.Current.BehaviourUrl is not { Length: > 0 } url)
            return;
        reports.Enqueue(Address(url, ("device_id", Identifier), ("device_type", headCode.GamePlatform), ("behavior", id), ("device_id_type", (int)DeviceType)));
        // Only the report that finds the queue empty starts a routine. A second one makes the
        // count 2 and is taken up by the routine already running.
        if (reports.Count == 1)
            StartRoutine(SendReports());
    }

    /// <summary>The signature of a request: over the proof of the login, the user and what is asked for.</summary>
    public static string Sign(long uid, string token, params object[] payload)
    {
        // Two steps: the proof hashes user, hashed secret and token, then the result hashes proof,
        // user and payload joined by "&". For user 7 with the payload "hi" and "100" the last text
        // is proof&7&hi&100.
        string proof = ZqTools.SHA5Value($"{Text(uid)}:{ZqTools.SHA5Value(WebServices.Current.RequestSecret)}:{token}");
        return ZqTools.SHA5Value(string.Join('&', [proof, Text(uid), .. payload.Select(Text)]));
    }

    /// <summary>
    /// The same text whatever the language of the device: 1.5 stays "1.5". Null gives "".
    /// </summary>
    static string Text(object value) => Convert.ToString(value, CultureInfo.InvariantCulture) ?? "";

    /// <summary>
    /// Values are escaped, names are not: uid 7 and msg "a b" give ?uid=7&amp;msg=a%20b. Signatures
    /// are made over the unescaped values.
    /// </summary>
    static string Address(string url, params (string Name, object Value)[] query) =>
        $"{url}?{string.Join('&', query.Select(field => $"{field.Name}={Uri.EscapeDataString(Text(field.Value))}"))}";

    static void ShowMask() => NylUiMgr.Instance.Show(ViewIds.Waiting);

    void Post(string url, Action<string>? action, params (string Name, string Value)[] fields) =>
        StartRoutine(OnPostWebRequest(url, fields, action));

    /// <summary>One after the other, so that they arrive in their order.</summary>
    IEnumerator SendReports()
    {
        // The head leaves the queue after its request has ended, whether it succeeded or not, so a
        // failed report does not hold up the next.
        for (; reports.TryPeek(out string? address); reports.Dequeue())
            yield return WebRequest.Get(address);
    }

    static IEnumerator OnSendWebRequest(string url, Action<string>? sendAction) => Ask(url, () => WebRequest.Get(url), sendAction);

    static IEnumerator OnPostWebRequest(string url, (string Name, string Value)[] form, Action<string>? sendAction) =>
        Ask(url, () => WebRequest.Post(url, form), sendAction);

    /// <summary>
    /// Takes a function instead of a request, so that the request is made only after the frame
    /// waited for below.
    /// </summary>
    static IEnumerator Ask(string url, Func<WebRequest> send, Action<string>? action)
    {
        yield return null;
        var request = send();
        yield return request;
        // Hidden before the action runs, so that an action which starts another masked request
        // keeps its waiting view.
        NylUiMgr.Instance.Hide(ViewIds.Waiting);
        if (request.Error == null)
            action?.Invoke(request.Text);
        else
        {
            // What follows the "?" may be a signature, a name, a phone number.
            Log.Error($"url->{url.Split('?')[0]},error->{request.Error}");
            NylUiMgr.Instance.Show(ViewIds.Tip, UnknownError);
        }
    }
}
