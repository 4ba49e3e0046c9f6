/*
 * Reports an installation of channel 6 to the attribution service with a single POST. Init decides
 * through CheckIsSendPost, marks the installation as reported and starts OnPostWebRequest as a
 * routine. The id travels in the field getGpsId, which the routine reads only when it resumes.
 */
using System.Collections;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Tells the advertisers of one distribution channel of an installation: once, whatever becomes of the report.</summary>
public sealed class ADChannelInit : Component
{
    const string SaveInitKey = "ADChannelInit";

    /// <summary>The channel that advertises.</summary>
    const int Advertised = 6;

    string getGpsId = "";

    /// <summary>
    /// True means that nothing is to be sent: on channel 5 at once, on channel 6 only when the
    /// stored mark is 1.
    /// </summary>
    public bool CheckIsSendPost => headCode.Channel != Advertised || World.Current.Application.Preferences.GetInt(SaveInitKey) == 1;

    static ZqGameHeadCode headCode => BootRecords.HeadCode;

    public void Init(string gpsId)
    {
        if (CheckIsSendPost)
            return;
        getGpsId = gpsId;
        // Marked before the request starts, so a failed report is not repeated by a later Init.
        World.Current.Application.Preferences.Set(SaveInitKey, 1);
        OnSendPostUrl(answer => Log.Info("ADChannel suc: " + answer));
    }

    public void OnSendPostUrl(Action<string>? action) => StartRoutine(OnPostWebRequest(action));

    public IEnumerator OnPostWebRequest(Action<string>? sendAction)
    {
        yield return null;
        var services = WebServices.Current;
        string url = services.AttributionUrl, acount = services.AttributionAccount;
        // The id is escaped here only; the form and the token below take it as it is.
        string sendUrl = $"{url}?pck={Uri.EscapeDataString(headCode.PackageName)}&googleAdId={Uri.EscapeDataString(getGpsId)}";
        var request = WebRequest.Post(
            sendUrl,
            [("googleAdId", getGpsId), ("versionCode", $"{headCode.GamePlatform}_{headCode.Version}"), ("pck", headCode.PackageName)],
            30,
            ("user", acount), ("token", ZqTools.Md5String(acount + getGpsId)));
        yield return request;
        if (request.Error == null)
            sendAction?.Invoke(request.Text);
        else
            Log.Error($"ADChannel:url->{url},error->{request.Error}");
    }
}
