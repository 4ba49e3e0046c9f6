/*
 * Answers the game client's web requests, with WebListener doing the socket work. A request comes
 * in through Answer, which sends patch paths to GiveFile and looks up the others in Find, where an
 * unknown path ends as 404. The version record and the patch list are worked out anew for each
 * request, so a changed "zipfiles.txt" counts at once. The fields stay as the constructor set
 * them, which matters because the listener may call Answer from any thread.
 */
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
    readonly WebListener _listener;

    public WebService(WebOptions options, Action<string> log)
    {
        _options = options;
        _listener = new WebListener(Answer, log, options.Patience);
    }

    /// <summary>Where the services are, without a "/" at the end.</summary>
    public string Address => _listener.Address;

    public string VersionAddress => Address + "/version";

    public string LookUpAddress => Address + "/address";

    public ValueTask DisposeAsync() => _listener.DisposeAsync();

    HttpResponseMessage Answer(HttpRequestMessage request)
    {
        string path = request.RequestUri!.AbsolutePath;
        // Only the last segment counts: "/patches/a/b.zip" gives "b.zip" straight from the update
        // folder.
        if (path.StartsWith("/patches/") && _options.UpdateFolder.Length > 0)
            return GiveFile(Path.Combine(_options.UpdateFolder, Path.GetFileName(path)), request.Headers.Range);
        return Find(path) is { } body ? new() { Content = new ByteArrayContent(body) } : new(HttpStatusCode.NotFound);
    }

    /// <summary>
    /// An empty array is still an answer, with status 200 and no body; only null turns into 404.
    /// </summary>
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
        // The length counts in UTF-8 bytes. A length that AES does not know throws here, and the
        // listener then answers with 500.
        aes.Key = Encoding.UTF8.GetBytes(_options.Key);
        return [0, 0, 0, 0, .. aes.EncryptEcb(record, PaddingMode.PKCS7)];
    }

    /// <summary>The served version with the number of the last patch.</summary>
    string NewestVersion()
    {
        string list = Path.Combine(_options.UpdateFolder, "zipfiles.txt");
        if (_options.UpdateFolder.Length == 0 || !File.Exists(list))
            return _options.Version;
        // A line "7|a.zip" counts as 7, and one that does not start with a number as 0. An empty
        // list also gives 0, where Max alone would throw.
        int last = File.ReadLines(list).Select(line => int.TryParse(line.Split('|')[0], out int number) ? number : 0).DefaultIfEmpty().Max();
        var parts = _options.Version.Split('.');
        // Version "1.0.5" stays with a last patch of 3 and becomes "1.0.8" with 8. The configured
        // version needs a number as its third part, or this throws.
        return last > int.Parse(parts[2]) ? $"{parts[0]}.{parts[1]}.{last}" : _options.Version;
    }

    static HttpResponseMessage GiveFile(string path, RangeHeaderValue? range)
    {
        if (!File.Exists(path))
            return new(HttpStatusCode.NotFound);
        var file = File.OpenRead(path);
        // Only an open range such as "bytes=400-" is served in part; "0-99" or "-500" gets the
        // whole file with status 200.
        if (range?.Ranges.First() is not { From: { } from, To: null })
            return new() { Content = new StreamContent(file) };
        if (from >= file.Length)
        {
            // No answer takes over the stream in this case, so it is closed here; otherwise it is
            // closed along with the answer's content.
            file.Dispose();
            return new(HttpStatusCode.RequestedRangeNotSatisfiable);
        }
        // The content begins where the file stands by then.
        file.Position = from;
        var answer = new HttpResponseMessage(HttpStatusCode.PartialContent) { Content = new StreamContent(file) };
        // Both ends are inclusive: from 400 in a file of 1000 bytes reads "400-999/1000".
        answer.Content.Headers.ContentRange = new ContentRangeHeaderValue(from, file.Length - 1, file.Length);
        return answer;
    }
}
