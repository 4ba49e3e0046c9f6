using System.Collections;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Brings the running game up to date, on a view of its own, when the login server asks for it.</summary>
public sealed class NylUpdateGameRes : ResourceUpdate
{
    /// <summary>The update under way, or one that has failed and says so.</summary>
    Routine? _run;

    protected override string ParsingFailure => "Update file resolution failed!";

    static NylGameCore Core => NylGameCore.Instance!;

    public void OnUpdateRes() => Begin(UpdateResources());

    /// <summary>Fetches a new package of the whole game.</summary>
    public void OnUpdateApk() => Begin(UpdatePackage());

    /// <summary>Whether the running game has all patches that are offered.</summary>
    public static bool OnParsingVersion(ZqGameCodeConfig newest) => !newest.Hotfix || NylVersion.IsUpToDate(Core.Version, newest.Version);

    [ForOthers]
    public void OnQuitApp() => Application.Quit();

    /// <summary>The player has closed the view. What is downloaded already stays for the next time.</summary>
    protected override void OnDisabled() => StopUpdate();

    void Begin(IEnumerator update)
    {
        StopUpdate();
        _run = StartRoutine(Run(update));
    }

    void StopUpdate()
    {
        if (_run == null)
            return;
        _run.Stop();
        _run = null;
        httpService.Close();
    }

    IEnumerator Run(IEnumerator update)
    {
        Error_Data = null;
        updateError = false;
        titleDes = "Getting updated resources...";
        Title = Transform.Find("Tip")?.Object.GetComponent<Text>();
        DownProgress = Transform.Find("progressBg/progress")?.Object.GetComponent<ProgressBar>();
        yield return FetchVersion(headCode.HeadCodeWebUrl, headCode.HeadCodeBakWebUrl);
        if (codeConfig != null)
            yield return update;
        _run = null;
        if (Error_Data == null)
            yield break;
        Core.viewMgr.Hide(ViewIds.Update);
        Core.viewMgr.Show(ViewIds.Prompt, "prompt", Error_Data.Content, Error_Data.Title);
    }

    IEnumerator UpdateResources()
    {
        if (!OnParsingVersion(codeConfig!))
            yield return InTurn(CatchUp());
        if (updateError || Error_Data != null)
            yield break;
        if (NylVersion.IsUpToDate(Core.Version, Installed.Version))
        {
            titleDes = "There is no newer version yet. Please try again later.";
            Show();
            yield break;
        }
        Core.Version = Installed.Version;
        Core.ExplorerMgr.OnResetConfig();
        NylEventTrigger.Diepatch(EventTriggerType.GameUpResEnd);
        Core.viewMgr.Hide(ViewIds.Update);
    }

    IEnumerator CatchUp()
    {
        // Another copy may have fetched them already.
        if (NylVersion.IsUpToDate(Installed.Version, codeConfig!.Version))
            yield break;
        titleDes = "Request to update file list";
        Show();
        yield return FetchPatches(withTotal: false);
    }

    IEnumerator UpdatePackage()
    {
        string service = codeConfig!.ForceHotfixUrl.Length > 0 ? codeConfig.ForceHotfixUrl : headCode.PackageUrl;
        var request = WebRequest.Post(service + "api/download/new/package", [("channel_id", Core.NetGameHead.Channel.ToString())], timeoutSeconds: 3000);
        yield return request;
        if (request.Error != null)
            Stop("Updatefailed", "Failed to get the latest installation address!", request.Error);
        else if (WebRequest.IsWebAddress(request.Text))
            yield return FetchPackage(request.Text);
        else
        {
            titleDes = "This version can no longer be played, and there is no newer one yet. Please try again later.";
            Show();
        }
    }
}
