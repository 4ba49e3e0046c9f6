using System.Collections;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Fetches and unpacks one archive that a script names. The callbacks come on the main thread.</summary>
public sealed class NetUpdateGameRes
{
    const float Megabyte = 1 << 20;

    readonly int[] progress = new int[2];
    volatile bool isDown;
    volatile float hasValue;
    volatile float noValue;
    volatile string ErrorResult = "";
    string ResUrl = "";
    string ResName = "";
    Action? SucceedCall;
    Action<string>? FailCall;
    Action<float>? UnZipProgressCall;
    Action<float, float, float>? DownProgressCall;

    public void OnUpdateRes(string url, string name, Action? succeed, Action<string>? fail, Action<float>? unZip, Action<float, float, float>? down)
    {
        ResName = name + ".7z";
        ResUrl = url + ResName;
        (SucceedCall, FailCall, UnZipProgressCall, DownProgressCall) = (succeed, fail, unZip, down);
        NylSingle.StartCoroutine!(Run());
    }

    IEnumerator Run()
    {
        (isDown, hasValue, noValue, ErrorResult) = (true, 0, 0, "");
        var installed = InstalledResources.Current;
        yield return installed.InTurn(Update(installed));
        if (ErrorResult.Length == 0)
            SucceedCall?.Invoke();
        else
            FailCall?.Invoke(ErrorResult);
        (SucceedCall, FailCall, UnZipProgressCall, DownProgressCall) = (null, null, null, null);
        NylSingle.GetSingle<NylUpdateGamePool>()?.OnPushUpdateGameRes(this);
    }

    IEnumerator Update(InstalledResources installed)
    {
        string set = installed.NextSet();
        // Not a field, as a closed update may go on for a while: it must not speak for the one after it.
        var filled = new TaskCompletionSource();
        // The name becomes part of a path. And what another copy has brought meanwhile does not go with what this one reads.
        if (Path.GetFileName(ResName) != ResName || !installed.IsNewest)
            Fail(ResName);
        else
            NylSingle.GetSingle<NylHttpDownLoad>()!.Run(stop => Install(installed, set, filled, stop), Fail);
        for (bool goesOn = true; goesOn;)
        {
            yield return null;
            // Asked before the figures are read, so that the last ones are told however soon the other thread is done.
            goesOn = isDown && ErrorResult.Length == 0;
            if (hasValue > 0)
                DownProgressCall?.Invoke(hasValue / (hasValue + noValue), hasValue, noValue);
        }
        float bar = 0;
        while (!filled.Task.IsCompleted && ErrorResult.Length == 0)
        {
            bar = Math.Min(0.9f, bar + World.Current.Time.Delta * 0.1f);
            UnZipProgressCall?.Invoke(bar);
            yield return null;
        }
        if (ErrorResult.Length == 0 && installed.Adopt(set, filled.Task, installed.Version) is { } failure)
            Fail(failure.Message);
        if (ErrorResult.Length > 0)
            yield break;
        installed.Use(World.Current.Bundles, closes: false);
        while (bar < 1)
        {
            bar += World.Current.Time.Delta * 2;
            UnZipProgressCall?.Invoke(bar);
            yield return null;
        }
    }

    /// <summary>Runs on the downloader's thread.</summary>
    void Install(InstalledResources installed, string set, TaskCompletionSource filled, CancellationToken stop)
    {
        // A closed downloader tells nobody, and the turn would never end.
        using var closing = stop.Register(() => Fail(ResName));
        using var hold = installed.MakeSet(set);
        var archive = new HttpResInfo(ResUrl, installed.Folder, ResName, installed.Patches?.Md5Of(Path.ChangeExtension(ResName, null)));
        if (!NylSingle.GetSingle<NylHttpDownLoad>()!.Fetch(archive, ShowProgress, Fail, stop))
            return;
        isDown = false;
        try
        {
            installed.Fill(set, [archive.filePath], progress, stop);
        }
        finally
        {
            File.Delete(archive.filePath);
        }
        filled.SetResult();
    }

    void ShowProgress(float done, float total) => (hasValue, noValue) = (done / Megabyte, (total - done) / Megabyte);

    void Fail(string reason)
    {
        Log.Error($"{ResUrl}: {reason}");
        ErrorResult = "Resource download failed!";
    }
}
