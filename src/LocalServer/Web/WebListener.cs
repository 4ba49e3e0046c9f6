using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Oxnyl.Server;

/// <summary>
/// Answers requests over HTTP on a free port of this machine. Each request has a connection of its own, and a client that does not get on with it is dropped.
/// </summary>
public sealed class WebListener : IAsyncDisposable
{
    const int MaxRequest = 64 << 10, Piece = 16 << 10;

    readonly Func<HttpRequestMessage, HttpResponseMessage> _answer;
    readonly Action<string> _log;
    readonly TimeSpan _patience;
    readonly Listener _listener;

    /// <param name="answer">Called from any thread.</param>
    /// <param name="patience">How long a client may take for its request, and then for each piece of the answer.</param>
    public WebListener(Func<HttpRequestMessage, HttpResponseMessage> answer, Action<string> log, TimeSpan patience)
    {
        (_answer, _log, _patience) = (answer, log, patience);
        _listener = new Listener(0, Serve, log);
    }

    /// <summary>Without a "/" at the end.</summary>
    public string Address => $"http://127.0.0.1:{_listener.Port}";

    public ValueTask DisposeAsync() => _listener.DisposeAsync();

    async Task Serve(Socket socket, CancellationToken stop)
    {
        await using var stream = new NetworkStream(socket, ownsSocket: true);
        using var end = CancellationTokenSource.CreateLinkedTokenSource(stop);
        end.CancelAfter(_patience);
        try
        {
            using var request = await Read(stream, end.Token);
            using var answer = Answer(request);
            await Write(answer, stream, withBody: request.Method != HttpMethod.Head, end);
        }
        catch (Exception e) when (e is IOException or OperationCanceledException)
        {
            // The client broke off, stood still or had opened the connection in vain; or the service ends.
        }
    }

    async Task<HttpRequestMessage> Read(NetworkStream stream, CancellationToken stop)
    {
        const string LengthHeader = "Content-Length:";
        var bytes = new byte[MaxRequest];
        int read = 0, head;
        while ((head = bytes.AsSpan(0, read).IndexOf("\r\n\r\n"u8)) < 0)
            read += await stream.ReadAtLeastAsync(bytes.AsMemory(read), 1, cancellationToken: stop);
        var lines = Encoding.ASCII.GetString(bytes, 0, head).Split("\r\n");
        string? length = Array.Find(lines, line => line.StartsWith(LengthHeader, StringComparison.OrdinalIgnoreCase))?[LengthHeader.Length..];
        var body = bytes.AsMemory(head + 4, int.Parse(length ?? "0"));
        await stream.ReadExactlyAsync(body[(read - head - 4)..], stop);

        var first = lines[0].Split(' ');
        var request = new HttpRequestMessage(new HttpMethod(first[0]), Address + first[1]) { Content = new ReadOnlyMemoryContent(body) };
        foreach (string line in lines[1..])
            request.Headers.TryAddWithoutValidation(line.Split(':')[0], line[(line.IndexOf(':') + 1)..]);
        return request;
    }

    HttpResponseMessage Answer(HttpRequestMessage request)
    {
        try
        {
            return _answer(request);
        }
        catch (Exception e)
        {
            _log($"{request.RequestUri} was not answered: {e.Message}");
            return new(HttpStatusCode.InternalServerError);
        }
    }

    async Task Write(HttpResponseMessage answer, NetworkStream stream, bool withBody, CancellationTokenSource end)
    {
        answer.Headers.ConnectionClose = true;
        // It is among the headers only once it has been asked for.
        _ = answer.Content.Headers.ContentLength;
        var head = new StringBuilder($"HTTP/1.1 {(int)answer.StatusCode} {answer.ReasonPhrase}\r\n");
        foreach (var (name, values) in answer.Headers.Concat(answer.Content.Headers))
            head.Append($"{name}: {string.Join(", ", values)}\r\n");
        await stream.WriteAsync(Encoding.ASCII.GetBytes($"{head}\r\n"), end.Token);
        if (!withBody)
            return;
        await using var body = await answer.Content.ReadAsStreamAsync(end.Token);
        var piece = new byte[Piece];
        for (int count; (count = await body.ReadAsync(piece, end.Token)) > 0;)
        {
            end.CancelAfter(_patience);
            await stream.WriteAsync(piece.AsMemory(0, count), end.Token);
        }
    }
}
