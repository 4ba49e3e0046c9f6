using System.Collections;
using System.Security.Cryptography;
using System.Text;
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

    /// <summary>Nothing is left to download.</summary>
    volatile bool isDown;

    /// <summary>Archives are being unpacked.</summary>
    volatile bool UnZipRes;

    /// <summary>The downloader has given up: the status says so for as long as it is shown.</summary>
    volatile bool updateError;

    /// <summary>Keeps other copies of the program from the installed resources.</summary>
    IDisposable? _turn;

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

    /// <summary>What the message's button does, if anything.</summary>
    protected virtual Action? Retry => null;

    /// <exception cref="Exception">The record is damaged, or enciphered under another key.</exception>
    public static ZqGameCodeConfig OnParsingCode(byte[] answer)
    {
        const int prefix = 4;
        NylDataAes.OnInitKey(headCode.HeadCodePassword);
        return JsonSerializer.Deserialize<ZqGameCodeConfig>(Encoding.UTF8.GetString(NylDataAes.AesDecrypt(answer[prefix..])))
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
            Stop("Retry", "Failed to get version information", request.Error);
            yield break;
        }
        try
        {
            codeConfig = OnParsingCode(request.Bytes);
        }
        catch (Exception e) when (e is CryptographicException or JsonException or ArgumentException)
        {
            Stop("Retry", ParsingFailure, e.Message);
        }
    }

    protected override void OnDestroyed() => EndTurn();

    /// <summary>Waits until no other copy of the program updates, and takes over what that has installed.</summary>
    protected IEnumerator TakeTurn()
    {
        while ((_turn ??= Installed.TryTakeTurn()) == null)
        {
            titleDes = "Another copy of the game is updating. Please wait...";
            Show();
            yield return null;
        }
        try
        {
            Installed.Use(World.Current.Bundles);
        }
        catch (IOException e)
        {
            Stop("Retry", "The old resources cannot be deleted. Please close other copies of the game.", e.Message);
        }
    }

    protected void EndTurn()
    {
        _turn?.Dispose();
        _turn = null;
    }

    /// <summary>Brings the installed resources as near to the newest version as the listed patches lead, and keeps the version that they reach.</summary>
    /// <param name="withTotal">Nothing is installed yet.</param>
    protected IEnumerator FetchPatches(bool withTotal)
    {
        var request = WebRequest.Get($"{codeConfig!.PatchAndroidWebUrl}/{PatchList.FileName}", timeoutSeconds: 60);
        yield return request;
        if (request.Error != null)
        {
            Stop("Retry", ParsingFailure, request.Error);
            yield break;
        }
        var list = new PatchList(request.Text);
        list.Keep(Application.UserFolder);
        var (archives, reached) = list.Select(Installed.Version, codeConfig, Application.UserFolder, withTotal);
        if (!NylVersion.IsUpToDate(reached, codeConfig.Version))
            Log.Error($"The listed patches lead to {reached}, not to {codeConfig.Version}");
        (isDown, UnZipRes, updateError, downProgress, titleDes) = (false, false, false, 0, "Update resource downloading");
        var installed = Installed;
        httpService.Run(stop => Install(archives, installed, stop), Fail);
        yield return WaitForPatches(reached);
    }

    /// <summary>Downloads a new package of the whole game; what follows is up to the player.</summary>
    protected IEnumerator FetchPackage(string address)
    {
        const string name = "vobr.apk";
        string folder = Application.UserFolder, path = Path.Combine(folder, name);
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

    protected void Stop(string button, string text, string reason)
    {
        Log.Error($"{text}--->{reason}");
        Error_Data = new ErrorData(button, $"<color=red>{text}</color>", Retry);
    }

    protected void Show() => Show(downProgress);

    protected void Show(float bar)
    {
        if (Title.Exists())
            Title.Content = titleDes;
        if (DownProgress.Exists())
            DownProgress.Value = bar;
    }

    IEnumerator WaitForPatches(string version)
    {
        while (!isDown)
        {
            if (updateError)
                EndTurn();
            Show();
            yield return null;
        }
        float bar = 0;
        while (UnZipRes)
        {
            if (updateError)
            {
                EndTurn();
                bar = 0;
            }
            else if (bar < 0.9f)
                bar += World.Current.Time.Delta * 0.1f;
            Show(bar);
            yield return null;
        }
        Installed.KeepVersion(version);
        for (; bar < 1; bar += World.Current.Time.Delta * 2)
        {
            Show(bar);
            yield return null;
        }
        Show(1);
    }

    /// <summary>All downloads come first, so that a broken one changes nothing. Runs on the downloader's thread.</summary>
    void Install(List<HttpResInfo> archives, InstalledResources installed, CancellationToken stop)
    {
        if (!archives.TrueForAll(archive => Fetch(archive, stop)))
            return;
        downProgress = 0;
        titleDes = "The download of file resource is completed，the resource is being unzip.";
        UnZipRes = true;
        isDown = true;
        foreach (var archive in archives)
        {
            if (!Unpack(archive, stop))
                return;
            installed.Seal();
        }
        archives.ForEach(archive => File.Delete(archive.filePath));
        titleDes = "The resource has been unzip successfully and will the game soon!!";
        UnZipRes = false;
    }

    bool Fetch(HttpResInfo archive, CancellationToken stop)
    {
        bool isWhole = false;
        downProgress = 0;
        Log.Info($"Downloading {archive.fileName}");
        httpService.DownLoadRes(archive.url, archive.savePath, archive.fileName, () => isWhole = true, ShowProgress, Fail, stop);
        if (!isWhole || archive.md5Value == null || ZqTools.Md5File(archive.filePath) == archive.md5Value)
            return isWhole;
        // Kept, it would count as downloaded at every later start.
        File.Delete(archive.filePath);
        Fail(archive.fileName);
        return false;
    }

    bool Unpack(HttpResInfo archive, CancellationToken stop)
    {
        bool isDone = false;
        httpService.OnUnZipRes(archive.unZipPath, archive.filePath, () => isDone = true, progress, Fail, stop);
        return isDone;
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
