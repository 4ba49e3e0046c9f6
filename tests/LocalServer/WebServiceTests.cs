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
        using var answer = await client.GetAsync(service.Address + path, HttpCompletionOption.ResponseHeadersRead);
        Assert.Null(answer.Headers.TransferEncodingChunked);
        Assert.Equal(length, answer.Content.Headers.ContentLength);
    }
}
