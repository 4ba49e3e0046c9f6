/*
 * Runs a web service on this machine for each test and talks to it over real connections, through
 * an HTTP client or a bare socket, to pin how an answer states its size and how a stalled request
 * ends.
 */
using System.Net.Sockets;
using Oxnyl.Server;
using Xunit;

namespace Oxnyl.Tests.Server;

public sealed class WebServiceTests
{
    /// <summary>Without it an answer that broke off would count as whole.</summary>
    [Theory]
    [InlineData("/sign/device/behavior", 0)]
    [InlineData("/address", 9)]
    public async Task Every_answer_tells_its_length(string path, long length)
    {
        await using var service = new WebService(new WebOptions { Version = "1.0.0", Key = "0123456789abcdef" }, _ => { });
        using var client = new HttpClient();
        // Stopping at the headers matters: a buffered body would let the client work out a length
        // itself.
        using var answer = await client.GetAsync(service.Address + path, HttpCompletionOption.ResponseHeadersRead);
        Assert.Null(answer.Headers.TransferEncodingChunked);
        Assert.Equal(length, answer.Content.Headers.ContentLength);
    }

    [Fact]
    public async Task A_client_that_stands_still_is_dropped()
    {
        await using var service = new WebService(new WebOptions { Patience = TimeSpan.FromSeconds(0.2) }, _ => { });
        using var client = new TcpClient("127.0.0.1", new Uri(service.Address).Port) { ReceiveTimeout = (int)Wait.Limit.TotalMilliseconds };
        // The request line stays unfinished. An orderly end reads as -1, whereas the receive
        // timeout would throw.
        client.GetStream().Write("GET /addr"u8);
        Assert.Equal(-1, client.GetStream().ReadByte());
    }
}
