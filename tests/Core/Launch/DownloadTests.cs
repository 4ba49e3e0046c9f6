/*
 * Runs the downloader against a local web server that can cut, refuse or misdescribe the file it
 * gives out. DownLoad goes through DownLoadRes and turns its callbacks into one result, while
 * FetchWithoutSum calls Fetch directly. The bytes on disk then show whether an earlier part was
 * continued, kept or dropped. xUnit creates the class anew for each case, so folder and downloader
 * are not shared between cases.
 */
using Oxnyl.Client;
using Xunit;

namespace Oxnyl.Tests.Core;

public sealed class DownloadTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("oxnyl").FullName;
    readonly byte[] _file = new byte[10_000];
    readonly NylHttpDownLoad _downloader = new();

    public DownloadTests() => new Random(1).NextBytes(_file);

    string Saved => Path.Combine(_folder, "file");

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void A_download_goes_on_where_the_connection_broke()
    {
        // Each connection brings at most 3,333 bytes, so the file grows to 3,333, 6,666 and 9,999
        // before the fourth attempt fetches the last byte. A Sent of exactly 10,000 shows that no
        // byte went out twice.
        using var server = new FaultyWebServer(_file) { CutAfter = 3_333 };
        (float Done, float Total) last = default;
        int attempts = 1;
        for (; !DownLoad(server.Address, (done, total) => last = (done, total)); attempts++)
            Assert.Equal(3_333 * attempts, new FileInfo(Saved).Length);
        Assert.Equal((4, (10_000, 10_000), 10_000), (attempts, last, server.Sent));
        Assert.Equal(_file, File.ReadAllBytes(Saved));
        Assert.True(DownLoad(server.Address));
        Assert.Equal(10_000, server.Sent);
    }

    [Theory]
    [InlineData(false, true)]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(true, true, "501 Not Implemented")]
    [InlineData(true, true, "416 Range Not Satisfiable")]
    public void Servers_without_ranges_or_lengths_still_give_the_file_whole(bool knowsRanges, bool tellsLength, string? refusal = null)
    {
        // A server that ignores or refuses ranges sends the file from byte 0. That must replace
        // these 4,000 bytes, as appending would leave 14,000.
        File.WriteAllBytes(Saved, _file[..4_000]);
        using var server = new FaultyWebServer(_file) { KnowsRanges = knowsRanges, TellsLength = tellsLength, RangeRefusal = refusal };
        Assert.True(FetchWithoutSum(server));
        Assert.Equal(_file, File.ReadAllBytes(Saved));
        File.WriteAllBytes(Saved, _file[..4_000]);
        Assert.True(DownLoad(server.Address));
        Assert.Equal(_file, File.ReadAllBytes(Saved));
        Assert.True(DownLoad(server.Address));
        Assert.Equal(_file, File.ReadAllBytes(Saved));
    }

    [Fact]
    public void A_server_that_is_busy_for_a_moment_costs_nothing_of_what_has_come()
    {
        File.WriteAllBytes(Saved, _file[..4_000]);
        // Unlike 501 and 416 in the cases above, this refusal must not make the download start
        // over: both ways fail and the 4,000 bytes stay.
        using var server = new FaultyWebServer(_file) { RangeRefusal = "503 Service Unavailable" };
        Assert.False(FetchWithoutSum(server));
        Assert.False(DownLoad(server.Address));
        Assert.Equal(_file[..4_000], File.ReadAllBytes(Saved));
    }

    [Fact]
    public void A_server_that_goes_on_at_another_place_leaves_no_gap_in_the_file()
    {
        File.WriteAllBytes(Saved, _file[..4_000]);
        using var server = new FaultyWebServer(_file) { Skips = 1 << 20 };
        // Asked for byte 4,000, the server claims to go on at 1,052,576, so the answer is refused.
        // It would say the same to any later request for a part; the second call can only succeed
        // by asking from byte 0.
        Assert.False(DownLoad(server.Address));
        Assert.True(DownLoad(server.Address));
        Assert.Equal(_file, File.ReadAllBytes(Saved));
    }

    [Fact]
    public void A_download_breaks_off_that_brings_more_than_was_announced()
    {
        // The server names 2,000 bytes when asked by HEAD, then sends all 10,000 without a length.
        // The attempt fails and leaves the file empty.
        using var server = new FaultyWebServer(_file) { Announces = 2_000 };
        Assert.False(DownLoad(server.Address));
        Assert.Equal(0, new FileInfo(Saved).Length);
    }

    [Fact]
    public void What_an_earlier_start_has_left_of_an_archive_without_a_sum_is_not_trusted()
    {
        // These zeros are longer than the file and differ from it, so keeping or continuing any of
        // them would fail the comparison.
        File.WriteAllBytes(Saved, new byte[20_000]);
        using var server = new FaultyWebServer(_file);
        Assert.True(FetchWithoutSum(server));
        Assert.Equal(_file, File.ReadAllBytes(Saved));
    }

    [Theory]
    [InlineData(2)]
    [InlineData(4)]
    public void An_archive_without_a_sum_goes_on_where_the_connection_broke_until_it_is_replaced(int starts)
    {
        // Two starts leave 6,666 bytes and four leave all 10,000. The failing redirect must not
        // touch them, but the next server's new content must replace them entirely, with no
        // mixture of old and new.
        using (var server = new FaultyWebServer(_file) { CutAfter = 3_333 })
            Assert.All(Enumerable.Range(1, starts), start => Assert.Equal(start == 4, FetchWithoutSum(server)));
        using (var broken = new FaultyWebServer(_file) { Redirect = "" })
            Assert.False(FetchWithoutSum(broken));
        Assert.Equal(_file[..Math.Min(3_333 * starts, 10_000)], File.ReadAllBytes(Saved));
        new Random(2).NextBytes(_file);
        using var next = new FaultyWebServer(_file);
        Assert.True(FetchWithoutSum(next));
        Assert.Equal(_file, File.ReadAllBytes(Saved));
    }

    [Fact]
    public void A_full_disk_and_a_wrong_address_are_told()
    {
        using var server = new FaultyWebServer(_file);
        File.CreateSymbolicLink(Saved, "/dev/full");
        Assert.False(DownLoad(server.Address));
        Assert.False(DownLoad("file:///etc/passwd"));
        Assert.False(DownLoad("http://127.0.0.1:1/"));
        using var elsewhere = new FaultyWebServer(_file) { Redirect = "javascript:alert()" };
        Assert.False(DownLoad(elsewhere.Address));
    }

    [Fact]
    public void A_closed_downloader_calls_nothing_back()
    {
        using var server = new FaultyWebServer(_file);
        using var ended = new ManualResetEventSlim();
        string told = "";
        _downloader.Run(
            stop =>
            {
                // Closing from within the progress callback must silence both the completed and
                // the error callback. DownLoadRes returns only when the download is over, so
                // nothing can be told after the event is set.
                _downloader.DownLoadRes(server.Address, _folder, "file", () => told += "completed", (_, _) => _downloader.Close(), _ => told += "error", stop);
                ended.Set();
            },
            error: null);
        Assert.True(ended.Wait(Wait.Limit));
        Assert.Equal("", told);
        Assert.True(DownLoad(server.Address));
    }

    [Fact]
    public void An_archive_that_cannot_be_written_is_told()
    {
        using var ended = new ManualResetEventSlim();
        _downloader.OnUnZip(_folder, Path.Combine(_folder, "none/archive"), _file, completed: null, new int[2], _ => ended.Set());
        Assert.True(ended.Wait(Wait.Limit));
    }

    bool FetchWithoutSum(FaultyWebServer server) =>
        _downloader.Fetch(new HttpResInfo(server.Address, _folder, "file", null), (_, _) => { }, _ => { }, CancellationToken.None);

    bool DownLoad(string address, Action<float, float>? progress = null)
    {
        // An error reported under another name counts as true, so that a test expecting failure
        // notices it. If neither callback has run by the time DownLoadRes returns, reading the
        // value throws.
        bool? result = null;
        _downloader.DownLoadRes(address, _folder, "file", () => result = true, progress, name => result = name != "file");
        return result!.Value;
    }
}
