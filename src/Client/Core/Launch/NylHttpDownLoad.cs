using System.Net;
using System.Net.Http.Headers;
using Oxnyl.Engine;
using WebRequest = Oxnyl.Engine.WebRequest;

namespace Oxnyl.Client;

/// <summary>
/// Downloads and unpacks in the background. Every callback comes on the thread that does the work. A download goes on where an earlier one of the
/// same file broke off.
/// </summary>
public sealed class NylHttpDownLoad
{
    static readonly TimeSpan _requestLimit = TimeSpan.FromSeconds(500), _readLimit = TimeSpan.FromSeconds(2000);

    static readonly HttpClient _client = new() { Timeout = Timeout.InfiniteTimeSpan };

    CancellationTokenSource _stop = new();

    /// <summary>Does some work on a thread of its own, which is told when the downloader is closed.</summary>
    /// <param name="error">Told why the work broke off, if it did.</param>
    public void Run(Action<CancellationToken> work, Action<string>? error, ThreadPriority priority = ThreadPriority.Normal)
    {
        var stop = _stop.Token;
        new Thread(Guarded) { IsBackground = true, Priority = priority, Name = "Download" }.Start();

        void Guarded()
        {
            try
            {
                work(stop);
            }
            catch (Exception e)
            {
                if (stop.IsCancellationRequested)
                    return;
                Log.Exception(e);
                error?.Invoke(e.Message);
            }
        }
    }

    [ForOthers]
    public void DownLoad(
        string address, string folder, string name, Action? completed, Action<float, float>? progress, Action<string>? error,
        ThreadPriority priority = ThreadPriority.Normal) =>
        Run(stop => DownLoadRes(address, folder, name, completed, progress, error, stop), error, priority);

    /// <summary>
    /// Downloads on the caller's thread and then calls one of the two end callbacks, the one for errors with the file's name. A closed downloader
    /// calls neither.
    /// </summary>
    /// <param name="compares">Goes on only with what begins like the file at the address.</param>
    public void DownLoadRes(
        string address, string folder, string name, Action? completed, Action<float, float>? progress, Action<string>? error,
        CancellationToken? stop = null, bool compares = false)
    {
        var closed = stop ?? _stop.Token;
        bool isWhole = false;
        try
        {
            if (!WebRequest.IsWebAddress(address))
                throw new HttpRequestException("the address is not an http or https address");
            Directory.CreateDirectory(folder);
            isWhole = Fetch(address, Path.Combine(folder, name), progress, compares, closed);
        }
        catch (Exception e)
        {
            if (!closed.IsCancellationRequested)
                Log.Error($"{name}: {e.Message}");
        }
        if (closed.IsCancellationRequested)
            return;
        if (isWhole)
            completed?.Invoke();
        else
            error?.Invoke(name);
    }

    /// <summary>The same for an archive that has to add up to its sum. False when it does not, which the callback for errors is told.</summary>
    public bool Fetch(HttpResInfo archive, Action<float, float> progress, Action<string> error, CancellationToken stop)
    {
        if (IsSound())
            return true;
        bool wasBegun = File.Exists(archive.filePath), isWhole = false;
        Log.Info($"Downloading {archive.fileName}");
        DownLoadRes(archive.url, archive.savePath, archive.fileName, () => isWhole = true, progress, error, stop, compares: archive.md5Value == null);
        if (!isWhole || archive.md5Value == null || IsSound())
            return isWhole;
        // Kept, it would count as downloaded at every later start.
        File.Delete(archive.filePath);
        // What lay there may have been the beginning of an earlier archive of this name.
        if (wasBegun)
            return Fetch(archive, progress, error, stop);
        error(archive.fileName);
        return false;

        bool IsSound() => archive.md5Value is { } sum && ZqTools.Md5File(archive.filePath) == sum;
    }

    /// <summary>What the server says about the length of a file; 0 when it does not.</summary>
    public long GetLength(string address)
    {
        using var limit = new CancellationTokenSource(_requestLimit);
        return GetLength(address, limit.Token);
    }

    /// <summary>Unpacks on a thread of its own, after writing the archive if its bytes are given.</summary>
    [ForOthers]
    public void OnUnZip(
        string folder, string archive, byte[]? bytes, Action? completed, int[] progress, Action<string>? error = null,
        ThreadPriority priority = ThreadPriority.Normal) => Run(
        stop =>
        {
            if (bytes != null)
                File.WriteAllBytes(archive, bytes);
            OnUnZipRes(folder, archive, completed, progress, error, stop);
        },
        error,
        priority);

    /// <summary>Unpacks on the caller's thread. An archive that is not sound is deleted, so that it is fetched again.</summary>
    public void OnUnZipRes(
        string folder, string archive, Action? completed, int[] progress, Action<string>? error = null, CancellationToken? stop = null)
    {
        var closed = stop ?? _stop.Token;
        try
        {
            Util_Zip.ExtractLzma(archive, folder, progress, closed);
        }
        catch (OperationCanceledException)
        {
            return;
        }
        catch (Exception e) when (e is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            Log.Error($"{archive} cannot be unpacked: {e.Message}");
            if (e is InvalidDataException)
                File.Delete(archive);
            error?.Invoke(Path.GetFileName(archive));
            return;
        }
        if (!closed.IsCancellationRequested)
            completed?.Invoke();
    }

    /// <summary>Stops all work under way, which then calls nothing back. New work can be given afterwards.</summary>
    public void Close() => Interlocked.Exchange(ref _stop, new CancellationTokenSource()).Cancel();

    public void Destroy() => Close();

    static bool Fetch(string address, string path, Action<float, float>? progress, bool compares, CancellationToken closed)
    {
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(closed);
        limit.CancelAfter(_requestLimit);
        if (compares && File.Exists(path) && !BeginsAlike(address, path, limit.Token))
            File.Delete(path);
        long total = GetLength(address, limit.Token), begun = File.Exists(path) ? new FileInfo(path).Length : 0;
        if (total > 0 && begun >= total)
            return true;
        using var answer = Get(address, begun > 0 ? new RangeHeaderValue(begun, null) : null, limit.Token);
        answer.EnsureSuccessStatusCode();
        using var file = new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite);
        // A server that knows no ranges sends the whole file: it begins anew.
        long done = answer.StatusCode == HttpStatusCode.PartialContent ? answer.Content.Headers.ContentRange?.From ?? file.Length : 0;
        if (done > file.Length)
            throw BeginAnew("the server goes on at another place than was asked for");
        // The file may have grown since it was asked for its length.
        if (answer.Content.Headers.ContentLength is { } left)
            total = Math.Max(total, done + left);
        file.SetLength(done);
        file.Position = done;
        using var body = answer.Content.ReadAsStream(limit.Token);
        using var abort = limit.Token.Register(answer.Dispose);
        var block = new byte[1024];
        for (int read; (read = body.Read(block)) > 0;)
        {
            limit.CancelAfter(_readLimit);
            file.Write(block, 0, read);
            done += read;
            if (total > 0 && done > total)
                throw BeginAnew("the server sends more than it has announced");
            progress?.Invoke(done, Math.Max(total, done));
        }
        file.Flush();
        return done >= total;

        // Long enough, the file would count as whole. The next try asks for all of it.
        HttpRequestException BeginAnew(string reason)
        {
            file.SetLength(0);
            return new HttpRequestException(reason);
        }
    }

    /// <summary>The first bytes of a 7z archive hold the sum of the table at its end, which has those of all its files.</summary>
    static bool BeginsAlike(string address, string path, CancellationToken stop)
    {
        byte[] theirs = new byte[32], own = new byte[32];
        using var answer = Get(address, new RangeHeaderValue(0, theirs.Length - 1), stop);
        answer.EnsureSuccessStatusCode();
        using var abort = stop.Register(answer.Dispose);
        answer.Content.ReadAsStream(stop).ReadAtLeast(theirs, theirs.Length, throwOnEndOfStream: false);
        using var file = File.OpenRead(path);
        file.ReadAtLeast(own, own.Length, throwOnEndOfStream: false);
        return theirs.SequenceEqual(own);
    }

    /// <summary>Asks for a part of the file, or for all of it. A server that refuses to send parts is asked for all.</summary>
    static HttpResponseMessage Get(string address, RangeHeaderValue? part, CancellationToken stop)
    {
        using var request = new HttpRequestMessage(HttpMethod.Get, address);
        request.Headers.Range = part;
        var answer = _client.Send(request, HttpCompletionOption.ResponseHeadersRead, stop);
        // Beginning anew costs what has come so far: too much for one that is only busy.
        bool isBusy = (int)answer.StatusCode is 408 or 429 or > 501;
        if (part == null || isBusy || answer.IsSuccessStatusCode)
            return answer;
        answer.Dispose();
        return Get(address, part: null, stop);
    }

    static long GetLength(string address, CancellationToken stop)
    {
        using var request = new HttpRequestMessage(HttpMethod.Head, address);
        using var answer = _client.Send(request, stop);
        return answer.IsSuccessStatusCode ? answer.Content.Headers.ContentLength ?? 0 : 0;
    }
}
