using System.Collections;
using System.Security.Cryptography;
using System.Text.Json;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// What the launcher and the updater inside the game share: they ask for the newest version, download the patches that lead to it, and unpack them.
/// The downloader's thread reports in the volatile fields, which the routines show every frame.
/// </summary>
public abstract class ResourceUpdate : Component
{
    const float Megabyte = 1 << 20;

    const string Failure = "Resource download failed!";

    /// <summary>Entries done and entries in the archive.</summary>
    readonly int[] progress = new int[2];

    /// <summary>The status to show.</summary>
    protected volatile string titleDes = "";

    /// <summary>Its share of the bar.</summary>
    protected volatile float downProgress;

    /// <summary>A download has failed: the status says so for as long as it is shown.</summary>
    protected volatile bool updateError;

    /// <summary>The new package of the whole game has arrived.</summary>
    volatile bool isDown;

    /// <summary>Archives are being unpacked.</summary>
    volatile bool UnZipRes;

    [Setting]
    public Text? Title { get; set; }

    [Setting]
    public ProgressBar? DownProgress { get; set; }

    /// <summary>Why the run has stopped; null while all is well.</summary>
    protected ErrorData? Error_Data { get; set; }

    /// <summary>The newest version; null until the version service has answered.</summary>
    protected ZqGameCodeConfig? codeConfig { get; private set; }

    protected static ZqGameHeadCode headCode => BootRecords.HeadCode;

    protected static InstalledResources Installed => InstalledResources.Current;

    protected static Application Application => World.Current.Application;

    protected static NylHttpDownLoad httpService => NylSingle.GetSingle<NylHttpDownLoad>()!;

    /// <summary>What to say when the answer of a service makes no sense.</summary>
    protected abstract string ParsingFailure { get; }

    /// <summary>What the button does, if anything, when the services have failed.</summary>
    protected virtual Action? Retry => null;

    /// <summary>What it does when the newest resources cannot be installed.</summary>
    protected virtual Action? GoOn => null;

    /// <exception cref="Exception">The record is damaged, or enciphered under another key.</exception>
    public static ZqGameCodeConfig OnParsingCode(byte[] answer)
    {
        const int prefix = 4;
        NylDataAes.OnInitKey(headCode.HeadCodePassword);
        return JsonSerializer.Deserialize<ZqGameCodeConfig>(new MemoryStream(NylDataAes.AesDecrypt(answer[prefix..])))
            ?? throw new JsonException("the version record is empty");
    }

    /// <summary>Asks for the version record, at the second address when the first one fails.</summary>
    protected IEnumerator FetchVersion(string address, string backup)
    {
        const float limit = 300;
        codeConfig = null;
        Show();
        var request = WebRequest.Get(address, limit);
        yield return request;
        if (request.Error != null && backup.Length > 0)
        {
            request = WebRequest.Get(backup, limit);
            yield return request;
        }
        if (request.Error != null)
        {
            Stop("Retry", "Failed to get version information", request.Error, Retry);
            yield break;
        }
        try
        {
            codeConfig = OnParsingCode(request.Bytes);
        }
        catch (Exception e) when (e is CryptographicException or JsonException or ArgumentException)
        {
            Stop("Retry", ParsingFailure, e.Message, Retry);
        }
    }

    /// <summary>Takes some steps in this copy's turn to install something.</summary>
    protected IEnumerator InTurn(IEnumerator steps) => Installed.InTurn(steps, () =>
    {
        titleDes = "Another copy of the game is updating. Please wait...";
        Show();
    });

    /// <summary>Brings the installed resources as near to the newest version as the listed patches lead.</summary>
    /// <param name="withTotal">Nothing is installed yet.</param>
    protected IEnumerator FetchPatches(bool withTotal)
    {
        var request = WebRequest.Get($"{codeConfig!.PatchAndroidWebUrl}/{PatchList.FileName}", timeoutSeconds: 60);
        yield return request;
        if (request.Error != null)
        {
            Stop("Retry", ParsingFailure, request.Error, Retry);
            yield break;
        }
        var (list, set) = (new PatchList(request.Text), Installed.NextSet());
        var (archives, reached) = list.Select(Installed.Version, codeConfig, Installed.Folder, withTotal, Installed.Patches, Installed.OwnPatch);
        if (!NylVersion.IsUpToDate(reached, codeConfig.Version))
            Log.Warning($"The listed patches lead to {reached}, not yet to {codeConfig.Version}");
        if (archives.Count == 0)
            yield break;
        (UnZipRes, updateError, downProgress, titleDes) = (false, false, 0, "Update resource downloading");
        // Not a field, as a closed update may go on for a while: it must not speak for the one after it.
        var filled = new TaskCompletionSource();
        httpService.Run(stop => Install(archives, list, set, filled, stop), Fail);
        float bar = 0;
        while (!filled.Task.IsCompleted && !updateError)
        {
            if (UnZipRes)
                bar = Math.Min(0.9f, bar + World.Current.Time.Delta * 0.1f);
            Show(UnZipRes ? bar : downProgress);
            yield return null;
        }
        if (updateError)
        {
            Show();
            yield break;
        }
        if (Installed.Adopt(set, filled.Task, reached) is { } failure)
        {
            string text = failure is InvalidDataException ? "The update is faulty." : $"The update cannot be saved in {Installed.Folder}.";
            Stop("OK", $"{text} The game goes on without it.", failure.Message, GoOn);
            yield break;
        }
        titleDes = "The resource has been unzip successfully and will the game soon!!";
        for (; bar < 1; bar += World.Current.Time.Delta * 2)
        {
            Show(bar);
            yield return null;
        }
        Show(downProgress = 1);
    }

    /// <summary>Downloads a new package of the whole game; what follows is up to the player.</summary>
    protected IEnumerator FetchPackage(string address)
    {
        const string name = "vobr.apk";
        string folder = Installed.Folder, path = Path.Combine(folder, name);
        (isDown, updateError, downProgress) = (false, false, 0);
        httpService.Run(
            stop =>
            {
                if (File.Exists(path))
                    File.Delete(path);
                httpService.DownLoadRes(address, folder, name, () => isDown = true, ShowProgress, Fail, stop);
            },
            Fail);
        while (!isDown)
        {
            Show();
            yield return null;
        }
        NetMobileHandler.androidTools.Call("InstallApk", path);
        titleDes = $"The new version lies at {path}. Please install it.";
        Show();
    }

    protected void Stop(string button, string text, string reason, Action? action = null)
    {
        Log.Error($"{text}--->{reason}");
        Error_Data = new ErrorData(button, $"<color=red>{text}</color>", action);
    }

    protected void Show() => Show(downProgress);

    protected void Show(float bar)
    {
        if (Title.Exists())
            Title.Content = titleDes;
        if (DownProgress.Exists())
            DownProgress.Value = bar;
    }

    /// <summary>All downloads come first, so that a broken one costs nothing else. Runs on the downloader's thread.</summary>
    void Install(List<HttpResInfo> archives, PatchList list, string set, TaskCompletionSource filled, CancellationToken stop)
    {
        try
        {
            // The set comes before them: where it cannot be made, they would be in vain.
            using (Installed.MakeSet(set))
            {
                if (!archives.TrueForAll(archive => httpService.Fetch(archive, ShowProgress, Fail, stop)))
                    return;
                downProgress = 0;
                titleDes = "The download of file resource is completed，the resource is being unzip.";
                UnZipRes = true;
                Installed.Fill(set, archives.Select(archive => archive.filePath), progress, stop);
                list.Keep(set);
            }
            filled.SetResult();
        }
        catch (Exception e) when (e is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            // Without a sum only this tells that one has arrived damaged.
            if (e is InvalidDataException)
                archives.FindAll(archive => archive.md5Value == null).ForEach(archive => File.Delete(archive.filePath));
            filled.SetException(e);
        }
    }

    void ShowProgress(float done, float total)
    {
        downProgress = done / total;
        titleDes = $"Update file:{done / Megabyte:F2}M has been downloaded,{(total - done) / Megabyte:F2}M remaining";
    }

    void Fail(string reason)
    {
        downProgress = 0;
        titleDes = $"{Failure} Please check the connection and the free disk space, then start the game again.";
        updateError = true;
        Log.Error(reason);
    }
}

/// <summary>A message that waits for the player.</summary>
/// <param name="Title">The text on its button.</param>
/// <param name="Content">What it says.</param>
/// <param name="Action">What the button does besides closing it.</param>
public sealed record ErrorData(string Title, string Content, Action? Action);
