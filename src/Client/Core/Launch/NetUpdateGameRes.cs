using System.Collections;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Fetches and unpacks one archive that a script names. The callbacks come on the main thread.</summary>
public sealed class NetUpdateGameRes
{
    const float Megabyte = 1 << 20;

    readonly int[] progress = new int[2];
    volatile bool isDown;
    volatile bool UnZipRes;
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
        string folder = World.Current.Application.UserFolder;
        (isDown, UnZipRes, hasValue, noValue, ErrorResult) = (true, false, 0, 0, "");
        var downloader = NylSingle.GetSingle<NylHttpDownLoad>()!;
        // The name becomes part of a path.
        if (Path.GetFileName(ResName) != ResName)
            Fail(ResName);
        else
            downloader.Run(stop => Install(downloader, ResUrl, folder, ResName, stop), Fail);
        for (bool goesOn = true; goesOn;)
        {
            yield return null;
            // Asked before the figures are read, so that the last ones are told however soon the other thread is done.
            goesOn = isDown && ErrorResult.Length == 0;
            if (hasValue > 0)
                DownProgressCall?.Invoke(hasValue / (hasValue + noValue), hasValue, noValue);
        }
        float bar = 0;
        while (UnZipRes && ErrorResult.Length == 0)
        {
            if (bar < 0.9f)
                UnZipProgressCall?.Invoke(bar += World.Current.Time.Delta * 0.1f);
            yield return null;
        }
        while (bar < 1 && ErrorResult.Length == 0)
        {
            UnZipProgressCall?.Invoke(bar += World.Current.Time.Delta * 2);
            yield return null;
        }
        if (ErrorResult.Length == 0)
            SucceedCall?.Invoke();
        else
            FailCall?.Invoke(ErrorResult);
        (SucceedCall, FailCall, UnZipProgressCall, DownProgressCall) = (null, null, null, null);
        NylSingle.GetSingle<NylUpdateGamePool>()?.OnPushUpdateGameRes(this);
    }

    /// <summary>Runs on the downloader's thread.</summary>
    void Install(NylHttpDownLoad downloader, string address, string folder, string file, CancellationToken stop)
    {
        var installed = InstalledResources.Current;
        using var turn = WaitForTurn(installed, stop);
        if (turn == null)
            return;
        string path = Path.Combine(folder, file);
        downloader.DownLoadRes(address, folder, file, Unpack, ShowProgress, Fail, stop);

        void Unpack()
        {
            if (PatchList.ReadKept(folder).Md5Of(Path.ChangeExtension(file, null)) is { } sum && sum != ZqTools.Md5File(path))
            {
                File.Delete(path);
                Fail(file);
                return;
            }
            UnZipRes = true;
            isDown = false;
            downloader.OnUnZipRes(Path.Combine(folder, "Res"), path, Finish, progress, Fail, stop);
        }

        void Finish()
        {
            installed.Seal();
            File.Delete(path);
            UnZipRes = false;
        }
    }

    /// <summary>Null when the downloader is closed meanwhile.</summary>
    static IDisposable? WaitForTurn(InstalledResources installed, CancellationToken stop)
    {
        var turn = installed.TryTakeTurn();
        while (turn == null && !stop.WaitHandle.WaitOne(50))
            turn = installed.TryTakeTurn();
        return turn;
    }

    void ShowProgress(float done, float total) => (hasValue, noValue) = (done / Megabyte, (total - done) / Megabyte);

    void Fail(string reason) => ErrorResult = "Resource download failed!";
}
