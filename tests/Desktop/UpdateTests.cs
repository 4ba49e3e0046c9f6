/*
 * Starts the launcher against a folder of update archives and checks which archives it fetches,
 * what it shows and which version it ends at. The constructor fills `_updates` through `Pack`;
 * `Start` hands that folder to a client as its updates and `_user` as its user folder. `_user`
 * outlives a client, so a second `Start` in the same test meets what the first one left there.
 * Tests therefore prepare both folders before they start a client, and those that expect success
 * end in `ExpectPatched`.
 */
using System.Security.Cryptography;
using System.Text;
using Oxnyl.Client;
using Oxnyl.Desktop;
using Oxnyl.Engine;
using Oxnyl.Server;
using Oxnyl.Tests.Core;
using Xunit;

namespace Oxnyl.Tests.Desktop;

/// <summary>The launcher with updates waiting: patch 1 brings a text, patch 2 another login scene, patch 3 the text anew.</summary>
public sealed class UpdateTests : IDisposable
{
    /// <summary>
    /// The beginning that the launcher's and the in-game updater's messages share; tests compare
    /// with `StartsWith`, as more words may follow.
    /// </summary>
    const string Failure = "Resource download failed!";

    /// <summary>
    /// xUnit makes a new instance of the class for each case, so a case may spoil both folders
    /// without touching another one.
    /// </summary>
    readonly string _updates = Directory.CreateTempSubdirectory("oxnyl").FullName;
    readonly string _user = Directory.CreateTempSubdirectory("oxnyl").FullName;

    /// <summary>
    /// The order of the calls is part of the setup. Patch 1 carries "old news" and patch 3 "news"
    /// under the same bundle name, so patches applied in the wrong order would leave the old text.
    /// TotalRes holds the newest state of both bundles, and the list names the archives in the
    /// order they are packed here.
    /// </summary>
    public UpdateTests()
    {
        var scene = ("sce_game_login_new", "scene", "+ Canvas\n  + Registered\n  + Patched");
        var text = ("explorer_extra", "txt", "news");
        Pack("TotalRes", scene, text);
        Pack("1", text with { Item3 = "old news" });
        Pack("2", scene);
        Pack("3", text);
        IsInstalled = true;
    }

    /// <summary>An earlier start has been through.</summary>
    bool IsInstalled
    {
        // The constructor has already set this to true, so a test that wants a first start sets it
        // to false and overwrites both preferences. Against what its name suggests,
        // `IsFirstStartGame` is 1 once a start has been through and 0 before.
        set
        {
            var application = new Application(Path.Combine(AppContext.BaseDirectory, "Data"), _user, _user);
            new InstalledResources(application, BootRecords.Read<ZqGameHeadCode>(application, "HeadCode.json")).Seal();
            var preferences = application.Preferences;
            preferences.Set("IsFirstStartGame", value ? 1 : 0);
            preferences.Set("GameVersion", value ? "1.0.0" : "");
        }
    }

    public void Dispose()
    {
        Directory.Delete(_updates, recursive: true);
        Directory.Delete(_user, recursive: true);
    }

    /// <summary>
    /// With version 1.0.0 installed the three patches are fetched one by one; without an
    /// installation the total archive does instead. Both ways have to end in the same state.
    /// </summary>
    [Theory]
    [InlineData(true, "1.7z 2.7z 3.7z")]
    [InlineData(false, "TotalRes.7z")]
    public void Patches_are_fetched_once_and_show_at_once(bool isInstalled, string archives)
    {
        IsInstalled = isInstalled;
        // The block ends the first client before the second one starts on the same user folder.
        using (var client = Start())
        {
            client.RunUntil(() => client.TextOf("Start/Status").StartsWith("The resource has been unzip"));
            client.RunToLogin();
            ExpectPatched(client);
            // The second word of a log line ending in .7z is the archive's name. Comparing the
            // joined names checks the choice, the order and that none was fetched twice.
            Assert.Equal(archives, string.Join(' ', client.Lines.Where(line => line.EndsWith(".7z")).Select(line => line.Split(' ')[1])));
        }
        using var next = Start();
        next.RunToLogin();
        ExpectPatched(next);
        Assert.DoesNotContain(next.Lines, line => line.EndsWith(".7z"));
    }

    [Theory]
    [InlineData("wrong sum")]
    [InlineData("broken archive")]
    [InlineData("missing archive")]
    [InlineData("full disk")]
    public void A_failed_update_says_so_and_the_next_start_mends_it(string fault)
    {
        string archive = Path.Combine(_updates, "3.7z"), list = Path.Combine(_updates, "zipfiles.txt"), saved = Path.Combine(_user, "3.7z");
        // The sound bytes and sums are kept so that the second half of the test can undo any of
        // the faults.
        var (sound, sums) = (File.ReadAllBytes(archive), File.ReadAllText(list));
        switch (fault)
        {
            case "wrong sum":
                // "3|" occurs once in the list, since a sum is followed by a line break and not by
                // a bar. The archive stays sound, but its listed sum is now one digit too long.
                File.WriteAllText(list, sums.Replace("3|", "3|0"));
                break;
            case "broken archive":
                // The list receives the sum of the shortened archive, so comparing sums finds
                // nothing and the damage has to show in unpacking.
                string sum = ZqTools.Md5File(archive);
                File.WriteAllBytes(archive, sound[..^9]);
                File.WriteAllText(list, sums.Replace(sum, ZqTools.Md5File(archive)));
                break;
            case "missing archive":
                File.Delete(archive);
                break;
            case "full disk":
                // On Linux, writing to /dev/full fails as if no space were left. The link lies
                // where the launcher saves the archive, so that the download itself cannot be
                // stored.
                File.CreateSymbolicLink(saved, "/dev/full");
                break;
        }
        using (var client = Start())
        {
            client.RunUntil(() => client.TextOf("Start/Status").StartsWith(Failure));
            Assert.Contains("start the game again", client.TextOf("Start/Status"));
            // Patches 1 and 2 are sound in all four cases, yet the recorded version must not move
            // while the update as a whole has failed.
            Assert.Equal("1.0.0", client.World.Application.Preferences.GetString("GameVersion"));
        }
        File.WriteAllBytes(archive, sound);
        File.WriteAllText(list, sums);
        // This removes the link, not the device. Left in place, it would make the next start fail
        // in the same way.
        if (fault == "full disk")
            File.Delete(saved);
        using var next = Start();
        next.RunToLogin();
        ExpectPatched(next);
    }

    [Fact]
    public void A_start_after_a_kill_finishes_the_work()
    {
        // Three traces of a killed start: patch 3 fetched but not unpacked, patch 2 broken off
        // after 100 bytes, and a bundle half written in the unpacking folder. None may end up in
        // the game, and `ExpectPatched` also wants the archives gone.
        File.Copy(Path.Combine(_updates, "3.7z"), Path.Combine(_user, "3.7z"));
        File.WriteAllBytes(Path.Combine(_user, "2.7z"), File.ReadAllBytes(Path.Combine(_updates, "2.7z"))[..100]);
        Directory.CreateDirectory(Path.Combine(_user, "Res/.unpacking"));
        File.WriteAllText(Path.Combine(_user, "Res/.unpacking/explorer_extra"), "half a fi");
        using var client = Start();
        client.RunToLogin();
        ExpectPatched(client);
    }

    [Fact]
    public void Resources_of_an_unknown_version_are_not_used()
    {
        // Clears the recorded version, so nothing tells which version the bundle copied into Res
        // belongs to. The client gets no updates here; if `Patched` appeared in the scene, it
        // could come from that copy alone.
        IsInstalled = false;
        Directory.CreateDirectory(Path.Combine(_user, "Res"));
        File.Copy(Path.Combine(_updates, "sce_game_login_new"), Path.Combine(_user, "Res/sce_game_login_new"));
        using var client = new ClientFixture(userFolder: _user);
        client.RunToLogin();
        Assert.Null(client.World.Scenes.FindObject("Canvas/Patched"));
    }

    /// <summary>
    /// The first three cases differ from the running program in version or key. The fourth matches
    /// in both but has a `start` bundle without assets, and the last two have a bundle damaged
    /// after sealing.
    /// </summary>
    [Theory]
    [InlineData("1.1.0", "", "")]
    [InlineData("1.0.5", "", "")]
    [InlineData("1.0.0", "another key of 24 bytes.", "")]
    [InlineData("1.0.0", "", "")]
    [InlineData("1.0.0", "", "start")]
    [InlineData("1.0.0", "", "lua")]
    public void Patches_of_another_program_and_damaged_ones_are_dropped_before_anything_is_loaded(string version, string key, string damaged)
    {
        var application = new Application(Path.Combine(AppContext.BaseDirectory, "Data"), _user, _user);
        var patched = BootRecords.Read<ZqGameHeadCode>(application, "HeadCode.json");
        // This program cannot start with the patches, be they an earlier program's or its own.
        (patched.Version, patched.HeadCodePassword) = (version, key.Length > 0 ? key : patched.HeadCodePassword);
        // Without a damaged name `bundle` is the folder itself, and it is not used then.
        string folder = Directory.CreateDirectory(Path.Combine(_user, "Res")).FullName, bundle = Path.Combine(folder, damaged);
        if (damaged.Length > 0)
            File.Copy(Path.Combine(application.DataFolder, "Res", damaged), bundle);
        else
            BundleFile.Write(Path.Combine(folder, "start"), []);
        var installed = new InstalledResources(application, patched);
        // Sealing comes before the damage further down, so that the seal is made over the sound
        // bundle and the later change contradicts it.
        installed.Seal();
        installed.KeepVersion(NylVersion.WithPatch(version, 6));
        if (damaged.Length > 0)
        {
            var bytes = File.ReadAllBytes(bundle);
            // One flipped bit leaves the length as it was, so a comparison of sizes would not
            // notice it.
            bytes[^20] ^= 1;
            File.WriteAllBytes(bundle, bytes);
        }

        using var client = new ClientFixture(userFolder: _user);
        client.RunToLogin();

        Assert.Equal("1.0.0", NylGameCore.Instance!.Version);
        // The whole folder has to go, not just the bundle at fault.
        Assert.False(Directory.Exists(folder));
    }

    [Theory]
    [InlineData("1.1.0")]
    [InlineData("1.0.5")]
    public void An_older_version_is_installed_neither_by_the_launcher_nor_in_the_game(string program)
    {
        // The patches on offer lead to 1.0.3, which is below both 1.1.0 and 1.0.5. The launcher
        // meets them on the way to the login, the game's own updater afterwards; neither may
        // change the version or create a Res folder.
        using var client = new ClientFixture(new Settings { Updates = _updates }, _user, change: record => record.Version = program);
        client.RunToLogin();
        var status = UpdateInGame();
        client.RunUntil(() => status.Content.Contains("no newer version"));
        Assert.Equal((program, program), (NylGameCore.Instance!.Version, client.World.Application.Preferences.GetString("GameVersion")));
        Assert.False(Directory.Exists(Path.Combine(_user, "Res")));
    }

    [Fact]
    public void Patches_go_by_number_past_one_that_was_withdrawn()
    {
        string list = Path.Combine(_updates, "zipfiles.txt");
        // The list now runs 3, 2, TotalRes. The launcher must sort by number and must not stop at
        // the gap left by 1. `ReadAllLines` has read the whole file before `WriteAllLines` opens
        // it again.
        File.WriteAllLines(list, File.ReadAllLines(list).Where(line => !line.StartsWith("1|")).Reverse());
        using var client = Start();
        client.RunToLogin();
        ExpectPatched(client);
        Assert.Equal(["2.7z", "3.7z"], client.Lines.Where(line => line.EndsWith(".7z")).Select(line => line.Split(' ')[1]));
    }

    [Fact]
    public void A_second_copy_waits_for_the_one_that_updates_and_takes_over_its_work()
    {
        var application = new Application(Path.Combine(AppContext.BaseDirectory, "Data"), _user, _user);
        var other = new InstalledResources(application, BootRecords.Read<ZqGameHeadCode>(application, "HeadCode.json"));
        // The test plays the other copy: while it holds the turn, the client can do no more than
        // wait and say so.
        using var turn = other.TryTakeTurn()!;
        Util_Zip.ExtractLzma(Path.Combine(_updates, "TotalRes.7z"), other.Folder, new int[2]);
        using var client = Start();
        client.RunUntil(() => client.TextOf("Start/Status").StartsWith("Another copy"));
        // The work is sealed and its version recorded before the turn is given back, because the
        // waiting client looks at the result as soon as it gets the turn.
        other.Seal();
        other.KeepVersion("1.0.3");
        turn.Dispose();
        client.RunToLogin();
        ExpectPatched(client);
        Assert.DoesNotContain(client.Lines, line => line.EndsWith(".7z"));
        // The client is still running here, so getting the turn shows that it gives its own back
        // after the update and does not keep it until it ends.
        using var next = other.TryTakeTurn();
        Assert.NotNull(next);
    }

    [Fact]
    public void A_program_that_is_too_old_leads_to_the_new_one()
    {
        string? page = null;
        using var client = new ClientFixture(
            server: new ServerOptions { Web = new WebOptions { PackageAddress = "https://example.org/new" } }, change: record => record.Version = "0.9.0");
        // Stands in for opening a browser, and keeps the address for the comparison below.
        client.World.Application.PageOpener = uri => page = uri.AbsoluteUri;
        client.RunUntil(() => client.TextOf("Start/Message/Window/Text").Contains("too low"));
        Press(client);
        client.RunUntil(() => page != null);
        Assert.Equal("https://example.org/new", page);
        // The wait ends as soon as the page is asked for; one more frame lets the status line
        // follow.
        client.RunFrame();
        Assert.Contains("install the new version", client.TextOf("Start/Status"));
    }

    [Fact]
    public void The_running_game_is_brought_up_to_date()
    {
        string list = Path.Combine(_updates, "zipfiles.txt"), archive = Path.Combine(_updates, "3.7z");
        // With the list out of the way the launcher finds no updates, so the game reaches the
        // login unpatched and the rest is left to the updater inside it.
        File.Move(list, list + ".later");
        using var client = Start();
        client.RunToLogin();
        File.Move(list + ".later", list);
        int ended = 0;
        NylEventTrigger.AddListener(EventTriggerType.GameUpResEnd, _ => ended++);
        var update = new SceneObject("node").AddComponent<NylUpdateGameRes>();
        var status = new SceneObject("Tip", update.Transform, rect: true).AddComponent<Text>();
        // Taking patch 3 away makes the first attempt fail. The second call goes to the same
        // component, which must be able to begin again after a failure.
        File.Move(archive, archive + ".later");
        update.OnUpdateRes();
        client.RunUntil(() => status.Content.StartsWith(Failure));
        File.Move(archive + ".later", archive);
        update.OnUpdateRes();
        client.RunUntil(() => ended > 0);
        // Sixty more frames give a second end event time to arrive. The count covers both
        // attempts, so it also shows that the failed one did not report an end.
        client.RunFrames(60);
        Assert.Equal(1, ended);
        Assert.Equal(("1.0.3", "1.0.3"), (NylGameCore.Instance!.Version, client.World.Application.Preferences.GetString("GameVersion")));
        Assert.Equal("news", client.World.Bundles.Find("explorer_extra")!.Load<TextAsset>("explorer_extra")!.Text);
    }

    /// <summary>
    /// "4" was never packed, and "../3" tries to climb out of the patch folder. Both must give the
    /// same message, compared here as a whole.
    /// </summary>
    [Theory]
    [InlineData("3", "succeeded")]
    [InlineData("4", "Resource download failed!")]
    [InlineData("../3", "Resource download failed!")]
    public void A_script_fetches_a_single_archive(string name, string expected)
    {
        using var client = Start();
        client.RunToLogin();
        string? result = null;
        float unpacked = 0, downloaded = 0;
        // One of the two callbacks for the outcome sets `result`, which ends the wait; the other
        // two keep the last share reported for unpacking and for downloading.
        new NylUpdateGamePool().OnLoadUpdateGameRes(
            client.Server.Web.Address + "/patches/", name, () => result = "succeeded", error => result = error,
            share => unpacked = share, (share, _, _) => downloaded = share);
        client.RunUntil(() => result != null);
        Assert.Equal(expected, result);
        if (expected == "succeeded")
            Assert.Equal((true, 1), (unpacked >= 1, downloaded));
    }

    [Theory]
    [InlineData(null)]
    [InlineData("file:///etc/passwd")]
    [InlineData("//")]
    public void Without_an_answer_the_player_tries_again(string? redirect)
    {
        using var service = new FaultyWebServer([]) { Redirect = redirect };
        string address = "", faulty = redirect == null ? "http://127.0.0.1:1/" : service.Address;
        // `change` sees the record with the address of the fixture's own server, so the true
        // address is noted in the same step that replaces it.
        using var client = new ClientFixture(change: record => (address, record.HeadCodeWebUrl) = (record.HeadCodeWebUrl, faulty));
        client.RunUntil(() => client.TextOf("Start/Message/Window/Text").Contains("Failed to get version information"));
        // The true address has to be back before the button is pressed, because pressing it asks
        // again.
        BootRecords.HeadCode.HeadCodeWebUrl = address;
        Press(client);
        client.RunToLogin();
    }

    [Theory]
    [InlineData("""{"Version":null}""")]
    [InlineData("""{"Version":"1.0.0","Hotfix":true,"PatchAndroidWebUrl":"@","ForceHotfixUrl":null,"mainResVer":null}""")]
    public void What_the_version_record_leaves_without_a_value_counts_as_empty(string record)
    {
        using var patches = new FaultyWebServer(File.ReadAllBytes(Path.Combine(_updates, "TotalRes.7z")));
        using var aes = Aes.Create();
        aes.Key = Encoding.UTF8.GetBytes(BootRecords.Read<ZqGameHeadCode>(new Application(), "HeadCode.json").HeadCodePassword);
        // The answer consists of four bytes and then the record, encrypted with AES in ECB mode
        // under the password from the same HeadCode.json. The "@" gives way to the address of the
        // patch server, known only once that server exists.
        using var service = new FaultyWebServer([0, 0, 0, 0, .. aes.EncryptEcb(Encoding.UTF8.GetBytes(record.Replace("@", patches.Address)), PaddingMode.PKCS7)]);
        using var client = new ClientFixture(change: boot => boot.HeadCodeWebUrl = service.Address);
        client.RunToLogin();
        Assert.Equal("1.0.0", NylGameCore.Instance!.Version);
    }

    /// <summary>Gives the line on which the updater tells how it goes.</summary>
    static Text UpdateInGame()
    {
        // Returns right after the update has begun; the caller has to run frames for the text to
        // change. The updater's line is the child named Tip.
        var update = new SceneObject("node").AddComponent<NylUpdateGameRes>();
        var status = new SceneObject("Tip", update.Transform, rect: true).AddComponent<Text>();
        update.OnUpdateRes();
        return status;
    }

    static void Press(ClientFixture client) => client.World.Scenes.FindObject("Start/Message/Window/Sure")!.GetComponent<Button>()!.Click();

    ClientFixture Start() => new(new Settings { Updates = _updates }, _user);

    /// <summary>
    /// The client must have reached the login scene. `Patched` proves patch 2, "news" proves that
    /// patch 3 came after patch 1, and no fetched archive may be left in the user folder.
    /// </summary>
    void ExpectPatched(ClientFixture client)
    {
        Assert.NotNull(client.World.Scenes.FindObject("Canvas/Patched"));
        Assert.Equal("news", client.World.Bundles.Find("explorer_extra")!.Load<TextAsset>("explorer_extra")!.Text);
        Assert.Equal("1.0.3", NylGameCore.Instance!.Version);
        Assert.Empty(Directory.GetFiles(_user, "*.7z"));
    }

    /// <summary>Makes an archive of bundles with one asset each, and lists it.</summary>
    void Pack(string name, params (string Bundle, string Ending, string Text)[] bundles)
    {
        // The bundles also stay unpacked in the update folder, where a later call with the same
        // bundle name overwrites them; archives already packed keep their own contents. A "txt"
        // text for `explorer_extra` becomes the asset
        // content/resourcesx/explorer_extra/explorer_extra.txt.
        string archive = Path.Combine(_updates, name + ".7z");
        foreach (var (bundle, ending, text) in bundles)
            BundleFile.Write(Path.Combine(_updates, bundle), [($"content/resourcesx/{bundle}/{bundle}.{ending}", "", Encoding.UTF8.GetBytes(text))]);
        Util_Zip.Pack(archive, bundles.Select(content => (content.Bundle, Path.Combine(_updates, content.Bundle))));
        File.AppendAllText(Path.Combine(_updates, "zipfiles.txt"), $"{name}|{ZqTools.Md5File(archive)}\n");
    }
}
