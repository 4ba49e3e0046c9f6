namespace Oxnyl.Engine;

/// <summary>
/// One request to a web service. It works in the background; routines wait for it, and its answer is read on the main thread. An HTTP status
/// of 400 and above is an error.
/// </summary>
public sealed class WebRequest : IPending
{
    static readonly HttpClient _client = new(new SocketsHttpHandler { AllowAutoRedirect = true, MaxAutomaticRedirections = 5 })
    {
        Timeout = Timeout.InfiniteTimeSpan,
    };

    readonly long _sizeLimit;

    WebRequest(HttpRequestMessage? message, TimeSpan timeout, long sizeLimit)
    {
        _sizeLimit = sizeLimit;
        if (message == null)
        {
            Error = "the address is not an http or https address";
            IsDone = true;
        }
        else
            _ = Task.Run(() => Send(message, timeout));
    }

    public bool IsDone { get; private set; }

    /// <summary>What went wrong, in words; null after success.</summary>
    public string? Error { get; private set; }

    public byte[] Bytes { get; private set; } = [];

    /// <summary>Without the mark of its encoding that some editors put before a text.</summary>
    public string Text => new StreamReader(new MemoryStream(Bytes)).ReadToEnd();

    public static bool IsWebAddress(string address) => Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme is ("http" or "https");

    /// <summary>Asks an http or https address; any other kind fails at once, so that a foreign text never reads a file.</summary>
    public static WebRequest Get(string address, float timeoutSeconds = 30, long sizeLimit = 64 << 20, params IEnumerable<(string Name, string Value)> headers) =>
        new(Message(HttpMethod.Get, address, headers), TimeSpan.FromSeconds(timeoutSeconds), sizeLimit);

    /// <summary>Sends a form with its fields in the given order.</summary>
    public static WebRequest Post(
        string address, IEnumerable<(string Name, string Value)> fields, float timeoutSeconds = 30, params IEnumerable<(string Name, string Value)> headers)
    {
        var message = Message(HttpMethod.Post, address, headers);
        if (message != null)
            message.Content = new FormUrlEncodedContent(fields.Select(field => KeyValuePair.Create(field.Name, field.Value)));
        return new(message, TimeSpan.FromSeconds(timeoutSeconds), 64 << 20);
    }

    static HttpRequestMessage? Message(HttpMethod method, string address, IEnumerable<(string Name, string Value)> headers)
    {
        if (!IsWebAddress(address))
            return null;
        var message = new HttpRequestMessage(method, address);
        foreach (var (name, value) in headers)
            message.Headers.TryAddWithoutValidation(name, value);
        return message;
    }

    async Task Send(HttpRequestMessage message, TimeSpan timeout)
    {
        string? error = null;
        byte[] bytes = [];
        try
        {
            using var limit = new CancellationTokenSource(timeout);
            using var answer = await _client.SendAsync(message, HttpCompletionOption.ResponseHeadersRead, limit.Token);
            if (!answer.IsSuccessStatusCode)
                error = $"the server answered {(int)answer.StatusCode} {answer.ReasonPhrase}";
            else
                bytes = await Read(answer.Content, limit.Token);
        }
        catch (OperationCanceledException)
        {
            error = $"no answer within {timeout.TotalSeconds:0.#} s";
        }
        catch (Exception e)
        {
            // Whatever a server can bring about, such as a redirect to no address, has to end the wait for it.
            error = e.Message;
        }
        MainThread.Post(() => (Error, Bytes, IsDone) = (error, bytes, true));
    }

    async Task<byte[]> Read(HttpContent content, CancellationToken cancel)
    {
        using var result = new MemoryStream();
        using var stream = await content.ReadAsStreamAsync(cancel);
        var buffer = new byte[16 << 10];
        for (int read; (read = await stream.ReadAsync(buffer, cancel)) > 0;)
        {
            result.Write(buffer, 0, read);
            if (result.Length > _sizeLimit)
                throw new InvalidDataException("the answer is larger than allowed");
        }
        return result.ToArray();
    }
}
