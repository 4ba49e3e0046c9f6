namespace Oxnyl.Client;

/// <summary>Keeps idle workers for updates of a single archive.</summary>
public sealed class NylUpdateGamePool
{
    readonly Queue<NetUpdateGameRes> EmptyMap = [];

    /// <summary>Fetches and unpacks "name.7z", which lies directly behind the address.</summary>
    /// <param name="fail">Told what went wrong.</param>
    /// <param name="unZip">Told the share that is unpacked.</param>
    /// <param name="down">Told the share that is downloaded, with the megabytes done and left.</param>
    public void OnLoadUpdateGameRes(
        string url, string name, Action? succeed, Action<string>? fail, Action<float>? unZip, Action<float, float, float>? down)
    {
        if (!EmptyMap.TryDequeue(out var worker))
            worker = new NetUpdateGameRes();
        worker.OnUpdateRes(url, name, succeed, fail, unZip, down);
    }

    public void OnPushUpdateGameRes(NetUpdateGameRes worker) => EmptyMap.Enqueue(worker);
}
