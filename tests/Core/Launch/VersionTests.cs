/*
 * Checks how versions are compared and which patch archives lead from the installed version to the
 * newest. PatchList parses lines of number and sum, and Select returns the archives in order
 * together with the version they reach. That version can lie below the wanted one when the list
 * does not go so far.
 */
using Oxnyl.Client;
using Xunit;

namespace Oxnyl.Tests.Core;

public sealed class VersionTests
{
    /// <summary>
    /// Out of order, with a carriage return, a second 7 and two unusable lines. Patches must still
    /// come sorted, the first 7 wins, and the bad lines are passed over.
    /// </summary>
    const string List = "2|b\n5|e\n7|g\n6|f\r\n8|h\n7|again\nno number|x\nno sum\n";

    /// <summary>
    /// Only the first two numbers count: 1.2.0 is not behind 1.2.9, but 1.1.9 is behind 1.2.3.
    /// </summary>
    [Theory]
    [InlineData("1.1.9", "1.2.3", true)]
    [InlineData("1.2.0", "1.2.9", false)]
    [InlineData("2.0.0", "1.5.0", false)]
    [InlineData("1.9", "2.0.0", true)]
    [InlineData("", "0.x.1", false)]
    public void Only_an_older_release_is_behind(string local, string remote, bool isBehind) => Assert.Equal(isBehind, NylVersion.OnDownloadVersion(local, remote));

    /// <summary>
    /// Patch 10 is not listed, so going from 1.2.7 to 1.2.10 ends at 1.2.8. TotalRes.7z stands for
    /// everything up to mainResVer, 1.2.4, and only patches from 5 on follow it.
    /// </summary>
    [Theory]
    [InlineData("1.2.5", "1.2.7", false, "6.7z f,7.7z g", "1.2.7")]
    [InlineData("1.1.9", "1.2.5", false, "2.7z b,5.7z e", "1.2.5")]
    [InlineData("1.2.7", "1.2.7", false, "", "1.2.7")]
    [InlineData("1.2.3", "1.2.7", false, "5.7z e,6.7z f,7.7z g", "1.2.7")]
    [InlineData("1.2.3", "1.2.4", false, "", "1.2.3")]
    [InlineData("1.2.7", "1.2.10", false, "8.7z h", "1.2.8")]
    [InlineData("1.2.0", "1.2.7", true, "TotalRes.7z ,5.7z e,6.7z f,7.7z g", "1.2.7")]
    [InlineData("1.2.0", "1.2.3", true, "TotalRes.7z ", "1.2.4")]
    [InlineData("1.2.9", "1.2.10", true, "", "1.2.9")]
    [InlineData("1.3.0", "1.2.7", true, "", "1.3.0")]
    public void The_list_gives_the_patches_between_two_versions(string installed, string newest, bool withTotal, string expected, string reached)
    {
        var record = new ZqGameCodeConfig { Version = newest, PatchAndroidWebUrl = "http://patches", mainResVer = "1.2.4" };
        var (archives, version) = new PatchList(List).Select(installed, record, "/user", withTotal);
        Assert.Equal(expected, string.Join(',', archives.Select(archive => $"{archive.fileName} {archive.md5Value}")));
        Assert.Equal(reached, version);
        Assert.All(archives, archive => Assert.Equal($"http://patches/{archive.fileName}", archive.url));
    }

    [Theory]
    [InlineData("", "1.2.30")]
    [InlineData("1|a\n2|b", "1.2.2")]
    [InlineData("1|a\n31|z", "1.2.30")]
    public void The_archive_of_all_resources_leads_to_no_version_above_all_listed_patches(string list, string reached)
    {
        var record = new ZqGameCodeConfig { Version = "1.2.30", mainResVer = "1.2.30" };
        Assert.Equal(reached, new PatchList(list).Select("1.2.0", record, "", withTotal: true).Version);
    }

    /// <summary>
    /// With 7 and 8 already applied and 5 as own number, a late 6 brings 6 to 9 again and a changed
    /// sum for 8 brings 8 and 9. Patch 3 is not above 5 and is ignored.
    /// </summary>
    [Theory]
    [InlineData("7|g\n8|h\n9|i", "9.7z")]
    [InlineData("6|f\n7|g\n8|h\n9|i", "6.7z,7.7z,8.7z,9.7z")]
    [InlineData("6|f\n7|g\n8|h", "6.7z,7.7z,8.7z")]
    [InlineData("7|g\n8|another\n9|i", "8.7z,9.7z")]
    [InlineData("3|came with the program\n8|h\n9|i", "9.7z")]
    [InlineData("6|f\n7|g", "")]
    public void What_was_listed_late_or_replaced_comes_with_all_that_follow(string list, string expected)
    {
        var record = new ZqGameCodeConfig { Version = "1.2.10" };
        var (archives, version) = new PatchList(list).Select("1.2.8", record, "", withTotal: false, new PatchList("7|g\n8|h"), own: 5);
        Assert.Equal(expected, string.Join(',', archives.Select(archive => archive.fileName)));
        Assert.Equal(list.Contains("9|") ? "1.2.9" : "1.2.8", version);
    }
}
