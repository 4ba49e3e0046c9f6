using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Oxnyl.Tests.Core;

/// <summary>Gives out one file, under whatever address, with the faults of real servers and lines.</summary>
sealed class FaultyWebServer : IDisposable
{
    readonly TcpListener _listener = new(IPAddress.Loopback, 0);
    readonly byte[] _file;

    public FaultyWebServer(byte[] file)
    {
        _file = file;
        _listener.Start();
        _ = Serve();
    }

    public string Address => $"http://{_listener.LocalEndpoint}/file";

    /// <summary>The connection breaks after so many bytes of the file.</summary>
    public int CutAfter { get; init; } = int.MaxValue;

    public bool KnowsRanges { get; init; } = true;

    /// <summary>What it answers who asks for a part of the file.</summary>
    public string? RangeRefusal { get; init; }

    public bool TellsLength { get; init; } = true;

    /// <summary>What it says about the length of a file that then comes without one.</summary>
    public int? Announces { get; init; }

    /// <summary>It says that the rest of the file begins so much later than was asked for.</summary>
    public long Skips { get; init; }

    /// <summary>Where the file is said to lie instead.</summary>
    public string? Redirect { get; init; }

    /// <summary>Bytes of the file that went out.</summary>
    public int Sent { get; private set; }

    public void Dispose() => _listener.Dispose();

    async Task Serve()
    {
        while (true)
        {
            using var client = await _listener.AcceptTcpClientAsync();
            using var reader = new StreamReader(client.GetStream());
            string request = await reader.ReadLineAsync() ?? "";
            int from = 0;
            string? refusal = null;
            while (await reader.ReadLineAsync() is { Length: > 0 } line)
            {
                if (line.StartsWith("Range: bytes=") && KnowsRanges)
                    (from, refusal) = (int.Parse(line.Split('=', '-')[1]), RangeRefusal);
            }
            if (refusal != null)
            {
                client.Client.Send(Encoding.ASCII.GetBytes($"HTTP/1.1 {refusal}\r\nContent-Length: 0\r\nConnection: close\r\n\r\n"));
                continue;
            }
            if (Redirect != null)
            {
                client.Client.Send(Encoding.ASCII.GetBytes($"HTTP/1.1 302 Found\r\nLocation: {Redirect}\r\nContent-Length: 0\r\n\r\n"));
                continue;
            }
            int left = _file.Length - from;
            string range = $"{from + Skips}-{_file.Length + Skips - 1}/{_file.Length + Skips}";
            string status = from == 0 ? "200 OK" : left <= 0 ? "416 No" : $"206 Part\r\nContent-Range: bytes {range}";
            bool isQuestion = request.StartsWith("HEAD");
            string length = TellsLength && (isQuestion || Announces == null) ? $"Content-Length: {Announces ?? Math.Max(left, 0)}\r\n" : "";
            client.Client.Send(Encoding.ASCII.GetBytes($"HTTP/1.1 {status}\r\n{length}Connection: close\r\n\r\n"));
            if (isQuestion || left <= 0)
                continue;
            int count = Math.Min(left, CutAfter);
            Sent += count;
            client.Client.Send(_file.AsSpan(from, count));
        }
    }
}
