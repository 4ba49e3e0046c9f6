using System.Collections;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Brings the running game up to date, on a view of its own, when the login server asks for it.</summary>
public sealed class NylUpdateGameRes : ResourceUpdate
{
    const int UpdateView = 104031, PromptView = 10031;

    protected override string ParsingFailure => "Update file resolution failed!";

    static NylGameCore Core => NylGameCore.Instance!;

    public void OnUpdateRes() => StartRoutine(Run(UpdateResources()));

    /// <summary>Fetches a new package of the whole game.</summary>
    public void OnUpdateApk() => StartRoutine(Run(UpdatePackage()));

    public void OnQuitApp() => Application.Quit();

    IEnumerator Run(IEnumerator update)
    {
        Error_Data = null;
        titleDes = "Getting updated resources...";
        Title = Transform.Find("Tip")?.Object.GetComponent<Text>();
        DownProgress = Transform.Find("progressBg/progress")?.Object.GetComponent<ProgressBar>();
        yield return FetchVersion(headCode.HeadCodeWebUrl, headCode.HeadCodeBakWebUrl);
        if (codeConfig != null)
            yield return update;
        if (Error_Data == null)
            yield break;
        Core.viewMgr.Hide(UpdateView);
        Core.viewMgr.Show(PromptView, "prompt", Error_Data.Content, Error_Data.Title);
    }

    IEnumerator UpdateResources()
    {
        string newest = codeConfig!.Version;
        if (!codeConfig.Hotfix || NylVersion.IsUpToDate(Core.Version, newest))
            yield break;
        yield return FetchPatches(Core.Version, withTotal: false);
        if (Error_Data != null)
            yield break;
        Core.Version = newest;
        Core.ExplorerMgr.OnResetConfig();
        Application.Preferences.Set(headCode.GameVersionKey, newest);
        NylEventTrigger.Diepatch(EventTriggerType.GameUpResEnd);
        Core.viewMgr.Hide(UpdateView);
    }

    IEnumerator UpdatePackage()
    {
        string service = codeConfig!.ForceHotfixUrl.Length > 0 ? codeConfig.ForceHotfixUrl : headCode.PackageUrl;
        var request = WebRequest.Post(service + "api/download/new/package", [("channel_id", Core.NetGameHead.Channel.ToString())], timeoutSeconds: 3000);
        yield return request;
        if (request.Error == null)
            yield return FetchPackage(request.Text);
        else
            Stop("Updatefailed", "Failed to get the latest installation address!", request.Error);
    }
}
