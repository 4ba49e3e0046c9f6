using System.Net;
using System.Net.Http.Headers;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Oxnyl.Server;

/// <summary>
/// The game's services over HTTP: the newest version with its patches, new packages, the client's own address, and reports, which are taken and
/// forgotten.
/// </summary>
public sealed class WebService : IAsyncDisposable
{
    readonly WebOptions _options;
    readonly Action<string> _log;
    readonly HttpListener _listener;
    readonly CancellationTokenSource _stop = new();
    readonly Task _serving;

    public WebService(WebOptions options, Action<string> log)
    {
        _options = options;
        _log = log;
        _listener = Listen(out string address);
        Address = address;
        _serving = Serve();
    }

    /// <summary>Where the services are, without a "/" at the end.</summary>
    public string Address { get; }

    public string VersionAddress => Address + "/version";

    public string LookUpAddress => Address + "/address";

    public async ValueTask DisposeAsync()
    {
        // The loop ends first: a listener that is asked for a request while it closes never answers.
        _stop.Cancel();
        await _serving;
        _listener.Close();
    }

    /// <summary>The listener takes no "any free port", so that one is looked for.</summary>
    public static HttpListener Listen(out string address)
    {
        for (int attempt = 0; ; attempt++)
        {
            address = $"http://127.0.0.1:{Random.Shared.Next(20_000, 60_000)}";
            var listener = new HttpListener { Prefixes = { address + "/" } };
            try
            {
                listener.Start();
                return listener;
            }
            catch (HttpListenerException) when (attempt < 100)
            {
                // The port is taken.
            }
        }
    }

    async Task Serve()
    {
        while (!_stop.IsCancellationRequested)
        {
            try
            {
                var context = await _listener.GetContextAsync().WaitAsync(_stop.Token);
                _ = Task.Run(() => Answer(context));
            }
            catch (Exception e) when (e is HttpListenerException or OperationCanceledException)
            {
                // A client broke off, or the service ends, which the loop's test sees.
            }
        }
    }

    async Task Answer(HttpListenerContext context)
    {
        var (request, answer) = (context.Request, context.Response);
        string path = request.Url?.AbsolutePath ?? "/";
        try
        {
            if (path.StartsWith("/patches/") && _options.UpdateFolder.Length > 0)
                await SendFile(Path.Combine(_options.UpdateFolder, Path.GetFileName(path)), request, answer);
            else if (Find(path) is { } body)
                await Send(body, answer);
            else
                answer.StatusCode = 404;
            answer.Close();
        }
        catch (Exception e)
        {
            _log($"{path} was not answered: {e.Message}");
            answer.Abort();
        }
    }

    byte[]? Find(string path) => path switch
    {
        "/version" => VersionRecord(),
        "/address" => "127.0.0.1"u8.ToArray(),
        "/package/download/new/package" or "/package/api/download/new/package" => Encoding.UTF8.GetBytes(_options.PackageAddress),
        "/sign/device/behavior" or "/devicesApi" => [],
        _ => null,
    };

    /// <summary>Four bytes that nobody reads, then the enciphered record.</summary>
    byte[] VersionRecord()
    {
        string version = NewestVersion();
        var record = JsonSerializer.SerializeToUtf8Bytes(new
        {
            Version = version,
            Hotfix = version != _options.Version,
            PatchAndroidWebUrl = Address + "/patches",
            ForceHotfixUrl = Address + "/package/",
            mainResVer = version,
        });
        using var aes = Aes.Create();
        aes.Key = Encoding.UTF8.GetBytes(_options.Key);
        return [0, 0, 0, 0, .. aes.EncryptEcb(record, PaddingMode.PKCS7)];
    }

    /// <summary>The served version with the number of the last patch.</summary>
    string NewestVersion()
    {
        string list = Path.Combine(_options.UpdateFolder, "zipfiles.txt");
        if (_options.UpdateFolder.Length == 0 || !File.Exists(list))
            return _options.Version;
        int last = File.ReadLines(list).Max(line => int.TryParse(line.Split('|')[0], out int number) ? number : 0);
        var parts = _options.Version.Split('.');
        return last > int.Parse(parts[2]) ? $"{parts[0]}.{parts[1]}.{last}" : _options.Version;
    }

    static async Task Send(byte[] body, HttpListenerResponse answer)
    {
        answer.ContentLength64 = body.Length;
        if (body.Length > 0)
            await answer.OutputStream.WriteAsync(body);
    }

    static async Task SendFile(string path, HttpListenerRequest request, HttpListenerResponse answer)
    {
        if (!File.Exists(path))
        {
            answer.StatusCode = 404;
            return;
        }
        await using var file = File.OpenRead(path);
        if (RangeHeaderValue.TryParse(request.Headers["Range"], out var range) && range.Ranges.First() is { From: { } from, To: null })
        {
            if (from >= file.Length)
            {
                answer.StatusCode = 416;
                return;
            }
            answer.StatusCode = 206;
            answer.Headers["Content-Range"] = $"bytes {from}-{file.Length - 1}/{file.Length}";
            file.Position = from;
        }
        answer.ContentLength64 = file.Length - file.Position;
        if (request.HttpMethod != "HEAD")
            await file.CopyToAsync(answer.OutputStream);
    }
}
