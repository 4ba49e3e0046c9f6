/*
 * Builds patches from small resource folders in a temporary directory and judges them by unpacking
 * the archives and reading the patch list. Data writes a resource folder whose bundles hold their
 * own names as text, so two folders are alike until a test overwrites a file or names another
 * bundle. PatchBuild.Run then compares an old and a new folder, and Unpack lists what came out
 * under a given archive name. The order of the runs matters, because later ones build on what
 * earlier ones left in the updates folder.
 */
using Oxnyl.Client;
using Oxnyl.ContentBuilder;
using Xunit;

namespace Oxnyl.Tests.ContentBuilder;

public sealed class PatchBuildTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("oxnyl").FullName;

    string Updates => Path.Combine(_folder, "updates");

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public void A_patch_holds_what_differs_and_the_newest_brings_the_archive_of_all_resources()
    {
        // The bundle lua differs once it is overwritten below and extra is new, while start is the
        // same in both. So patch 2 must hold extra and lua, and TotalRes must hold start as well.
        string old = Data("old", "key", "start", "lua"), changed = Data("new", "key", "start", "lua", "extra");
        File.WriteAllText(Path.Combine(changed, "Res/lua"), "changed");
        PatchBuild.Run(old, changed, 1, Updates);
        PatchBuild.Run(old, changed, 2, Updates);
        Assert.Equal(["extra", "lua"], Unpack("2"));
        Assert.Equal(["extra", "lua", "start"], Unpack("TotalRes"));
        string total = ZqTools.Md5File(Path.Combine(Updates, "TotalRes.7z"));
        // New players must not be taken back to an earlier patch that is built again.
        PatchBuild.Run(old, old, 1, Updates);
        Assert.Equal(["TotalRes", "1", "2"], File.ReadAllLines(Path.Combine(Updates, PatchList.FileName)).Select(line => line.Split('|')[0]));
        Assert.Equal(total, ZqTools.Md5File(Path.Combine(Updates, "TotalRes.7z")));
        // The folders compared in the last run are the same, yet lua is packed because the earlier
        // patch 1 had changed it. The bundle extra is absent from the old folder, so it cannot
        // come again.
        Assert.Equal(["lua"], Unpack("1"));
    }

    [Fact]
    public void What_any_earlier_patch_has_changed_comes_again_when_it_is_taken_back()
    {
        string right = Data("right", "key", "lua", "start"), wrong = Data("wrong", "key", "lua", "start");
        File.WriteAllText(Path.Combine(wrong, "Res/lua"), "mistake");
        PatchBuild.Run(right, wrong, 1, Updates);
        // It is withdrawn, and built again.
        File.Delete(Path.Combine(Updates, PatchList.FileName));
        PatchBuild.Run(right, right, 1, Updates);
        // Both folders are the same here, so a plain comparison would find nothing. The mistaken
        // lua went out in the first build, and it must still be sent although the list was deleted
        // in between.
        Assert.Equal(["lua"], PatchBuild.Run(right, right, 2, Updates));
        Assert.Equal(["lua"], Unpack("2"));
    }

    [Fact]
    public void A_new_patch_below_the_last_one_is_refused_as_new_players_would_never_get_it()
    {
        string old = Data("old", "key", "lua"), changed = Data("new", "key", "lua", "extra");
        PatchBuild.Run(old, changed, 3, Updates);
        var error = Assert.Throws<InvalidOperationException>(() => PatchBuild.Run(old, changed, 2, Updates));
        Assert.Contains("Build it as patch 4", error.Message);
        // The refusal has to come before the archive is written, or a stray 2.7z would be left
        // behind.
        Assert.False(File.Exists(Path.Combine(Updates, "2.7z")));
    }

    [Fact]
    public void Scripts_under_another_key_are_not_packed()
    {
        var error = Assert.Throws<InvalidOperationException>(() => PatchBuild.Run(Data("old", "key", "lua"), Data("new", "other", "lua"), 1, Updates));
        Assert.Contains("another key", error.Message);
        // The keys are compared before the updates folder is even created.
        Assert.False(Directory.Exists(Updates));
    }

    string Data(string name, string key, params string[] bundles)
    {
        string data = Path.Combine(_folder, name);
        Directory.CreateDirectory(Path.Combine(data, "Res"));
        // With two dollar signs, single braces are plain JSON and the doubled ones insert the key.
        File.WriteAllText(Path.Combine(data, "HeadCode.json"), $$"""{ "HeadCodePassword": "{{key}}" }""");
        foreach (string bundle in bundles)
            File.WriteAllText(Path.Combine(data, "Res", bundle), bundle);
        return data;
    }

    /// <summary>
    /// Names are sorted because the file system promises no order. Unpack an archive once per test:
    /// the target folder is reused, so files from an earlier call would be listed too.
    /// </summary>
    IEnumerable<string> Unpack(string archive)
    {
        string target = Directory.CreateDirectory(Path.Combine(_folder, "unpacked", archive)).FullName;
        Util_Zip.ExtractLzma(Path.Combine(Updates, archive + ".7z"), target, new int[2]);
        return Directory.GetFiles(target).Select(file => Path.GetFileName(file)!).Order(StringComparer.Ordinal);
    }
}
