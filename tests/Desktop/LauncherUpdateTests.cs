/*
 * Plays the launcher's start against a folder of published archives and checks what the player
 * reads, what is fetched and which version runs in the end. The fixture makes the published folder
 * and the player's folder anew for each case. A test spoils one of them, runs a client to a
 * message or to the login, and often starts another on the same folder to see that it recovers. A
 * client is disposed before the next one starts, because they share that folder and the static
 * NylGameCore.Instance. ExpectPatched describes the good end: patched data at 1.0.3, a single set
 * folder and no archives left.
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

public sealed class LauncherUpdateTests : UpdateFixture
{
    /// <summary>
    /// With an earlier start behind it the folder is settled and takes the single patches in turn;
    /// without one it takes TotalRes, which holds the results of them together.
    /// </summary>
    [Theory]
    [InlineData(true, "1.7z 2.7z 3.7z")]
    [InlineData(false, "TotalRes.7z")]
    public void Patches_are_fetched_once_and_show_at_once(bool isInstalled, string archives)
    {
        IsInstalled = isInstalled;
        using (var client = Start())
        {
            client.RunUntil(() => client.TextOf("Start/Status").StartsWith("The resource has been unzip"));
            client.RunToLogin();
            ExpectPatched(client);
            Assert.Equal(archives, string.Join(' ', Fetched(client)));
        }
        using var next = Start();
        next.RunToLogin();
        ExpectPatched(next);
        Assert.Empty(Fetched(next));
    }

    [Fact]
    public void A_folder_in_use_keeps_all_that_the_game_did_not_bring()
    {
        // The names come close to those the launcher works with: archives that are not in the
        // list, a file where sets are kept, and folders called Res and Updates.
        string[] files = ["holiday.7z", "zipfiles.txt", "Res/notes", "Updates/2024/photo", "Updates/holiday.7z", "Updates/1"];
        foreach (string file in files)
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(User, file))!);
            File.WriteAllText(Path.Combine(User, file), "mine");
        }
        // The files have to outlast the fixture's Drop, an installation of TotalRes, and then a
        // start as another program version, for which the installed set does not fit.
        IsInstalled = false;
        using (var client = Start())
            client.RunToLogin();
        using (var client = new ClientFixture(userFolder: User, change: record => record.Version = "1.1.0"))
            client.RunToLogin();
        Assert.All(files, file => Assert.Equal("mine", File.ReadAllText(Path.Combine(User, file))));
    }

    [Theory]
    [InlineData("wrong sum")]
    [InlineData("missing archive")]
    [InlineData("no place for it")]
    public void A_failed_download_says_so_and_the_next_start_mends_it(string fault)
    {
        string archive = Path.Combine(Updates, "3.7z"), saved = Path.Combine(Installed, "3.7z"), sums = File.ReadAllText(List);
        switch (fault)
        {
            case "wrong sum":
                // Puts a 0 before the sum of patch 3 only, since "3|" can stand nowhere but at the
                // start of its line. The archive itself stays sound.
                File.WriteAllText(List, sums.Replace("3|", "3|0"));
                break;
            case "missing archive":
                File.Move(archive, archive + ".later");
                break;
            case "no place for it":
                // A folder that bears the archive's name keeps a file from being written there.
                Directory.CreateDirectory(saved);
                break;
        }
        using (var client = Start())
        {
            client.RunUntil(() => client.TextOf("Start/Status").StartsWith(Failure));
            Assert.Contains("start the game again", client.TextOf("Start/Status"));
            // Patches 1 and 2 are sound, yet the version stays at 1.0.0: an update counts as a
            // whole or not at all.
            Assert.Equal("1.0.0", client.World.Application.Preferences.GetString("GameVersion"));
        }
        File.WriteAllText(List, sums);
        if (fault == "missing archive")
            File.Move(archive + ".later", archive);
        if (fault == "no place for it")
            Directory.Delete(saved);
        using var next = Start();
        next.RunToLogin();
        ExpectPatched(next);
    }

    [Theory]
    [InlineData("no folder for it")]
    [InlineData("no settings")]
    [InlineData("broken archive")]
    [InlineData("Res/explorer_extra")]
    [InlineData("explorer_extra/x")]
    [InlineData("no bundle")]
    [InlineData("no launcher")]
    [InlineData("no login screen")]
    [InlineData("no first script")]
    [InlineData("scripts of others")]
    public void An_update_that_cannot_be_installed_is_left_out_until_it_can(string fault)
    {
        string archive = Path.Combine(Updates, "3.7z"), sums = File.ReadAllText(List), obstacle = Path.Combine(User, "preferences.json.new");
        var sound = File.ReadAllBytes(archive);
        var text = Bundle("explorer_extra", "txt", "news");
        // Pack replaces the line of patch 3 by one with the new archive's true sum. The download
        // therefore succeeds, and the fault comes to light only when the set is installed.
        switch (fault)
        {
            case "no folder for it":
                Directory.Delete(Installed, recursive: true);
                // A file in place of the folder, so that neither archives nor sets can be stored
                // below it.
                File.WriteAllText(Installed, "");
                break;
            case "no settings":
                // A folder under this name stops the preferences from being saved, so the archives
                // arrive but the new version cannot be recorded.
                Directory.CreateDirectory(obstacle);
                break;
            case "broken archive":
                string sum = ZqTools.Md5File(archive);
                File.WriteAllBytes(archive, sound[..^9]);
                // The sum is made to fit the shortened file; otherwise the download would be
                // refused first and unpacking never tried.
                File.WriteAllText(List, sums.Replace(sum, ZqTools.Md5File(archive)));
                break;
            case "no bundle":
                File.WriteAllText(text.File, "news");
                Pack("3", text);
                break;
            case "no launcher":
                Pack("3", Bundle("start", "scene", "+ Game"));
                break;
            case "no login screen":
                Pack("3", Bundle(Login, "scene", "+ Canvas"));
                break;
            case "no first script":
                Pack("3", Bundle("lua", "bytes", ""));
                break;
            case "scripts of others":
                Pack("3", Bundle("lua", "bytes", "Game = {}", "game"));
                break;
            // Here the fault is itself the name in the archive: a sound bundle that lies in a
            // subfolder instead of at the top.
            default:
                Pack("3", text with { Name = fault });
                break;
        }
        string expected = fault.StartsWith("no folder") || fault == "no settings" ? $"cannot be saved in {Installed}" : "is faulty";
        // The first start fetches patches 1 to 3, or nothing if there is no folder to put them in.
        // The second fetches nothing in either case: it must report the same fault without another
        // download.
        foreach (int fetched in (int[])[fault == "no folder for it" ? 0 : 3, 0])
        {
            using var client = Start();
            client.RunUntil(() => client.TextOf("Start/Message/Window/Text").Length > 0);
            Assert.Contains(expected, client.TextOf("Start/Message/Window/Text"));
            Assert.Equal(fetched, Fetched(client).Count());
            // The start waits at the message until the player confirms, and then goes on with the
            // data that came with the program.
            Press(client);
            client.RunToLogin();
            Assert.Equal("1.0.0", NylGameCore.Instance!.Version);
            client.EnterLobby();
        }
        // Restores archive and list together, since the sum has to match the bytes again. After a
        // changed archive this new sum is also what tells the launcher that patch 3 is worth
        // another try.
        File.WriteAllBytes(archive, sound);
        File.WriteAllText(List, sums);
        if (fault == "no folder for it")
            File.Delete(Installed);
        if (fault == "no settings")
            Directory.Delete(obstacle);
        using var next = Start();
        next.RunToLogin();
        ExpectPatched(next);
    }

    [Fact]
    public void An_archive_without_a_sum_that_has_arrived_damaged_is_fetched_again()
    {
        IsInstalled = false;
        // Without its line TotalRes has no sum to be checked against, so damage can be noticed
        // only while unpacking.
        File.WriteAllLines(List, File.ReadAllLines(List).Where(line => !line.StartsWith("TotalRes")));
        var archive = File.ReadAllBytes(Path.Combine(Updates, "TotalRes.7z"));
        // Keeps the length and the first 40 bytes, so the file passes for one that has arrived in
        // full.
        Array.Clear(archive, 40, archive.Length - 40);
        File.WriteAllBytes(Path.Combine(Installed, "TotalRes.7z"), archive);
        using (var client = Start())
            client.RunUntil(() => client.TextOf("Start/Message/Window/Text").Contains("is faulty"));
        using var next = Start();
        next.RunToLogin();
        ExpectPatched(next);
    }

    [Fact]
    public void A_start_after_a_kill_finishes_the_work()
    {
        // Patch 3 is complete and patch 2 broken off after 100 bytes, as when a download is killed
        // on the way.
        File.Copy(Path.Combine(Updates, "3.7z"), Path.Combine(Installed, "3.7z"));
        File.WriteAllBytes(Path.Combine(Installed, "2.7z"), File.ReadAllBytes(Path.Combine(Updates, "2.7z"))[..100]);
        // What lies here is of archives that have been replaced or withdrawn since.
        File.WriteAllText(Path.Combine(Installed, "1.7z"), "another one");
        File.WriteAllText(Path.Combine(Installed, "9.7z"), "no longer listed");
        using (var copy = AnotherCopy(out _))
        using (copy.TryTakeTurn())
        {
            // A set that was begun but never adopted, as a kill during unpacking leaves it.
            // ExpectPatched allows a single folder, so this one has to be cleared away or used up.
            string set = copy.NextSet();
            copy.MakeSet(set)!.Dispose();
            File.WriteAllText(Path.Combine(set, "explorer_extra"), "half a fi");
        }
        using var client = Start();
        client.RunToLogin();
        ExpectPatched(client);
    }

    [Theory]
    [InlineData("1.1.0", "")]
    [InlineData("1.0.5", "")]
    [InlineData("1.0.0", "another key of 24 bytes.")]
    [InlineData("1.0.0", "damaged")]
    public void Patches_of_another_program_and_damaged_ones_are_dropped_before_anything_is_loaded(string version, string fault)
    {
        // Install loads the new set into a bundle store and needs a world for that; no client has
        // made one yet.
        using (var world = new World())
        using (var copy = AnotherCopy(out _, record => (record.Version, record.HeadCodePassword) = (version, fault.Length > 10 ? fault : record.HeadCodePassword)))
        using (copy.TryTakeTurn())
            Install(copy, "TotalRes", NylVersion.WithPatch(version, 6));
        string set = Directory.GetDirectories(Installed).Single(), bundle = Path.Combine(set, Login);
        if (fault == "damaged")
        {
            var bytes = File.ReadAllBytes(bundle);
            // Turns over one bit near the end. The length stays the same, so only a check of the
            // content can find it.
            bytes[^20] ^= 1;
            File.WriteAllBytes(bundle, bytes);
        }
        // This client is given no updates, so the set can only be used or dropped, not replaced.
        // Version 1.0.0 and the absent object show that nothing of it was loaded.
        using var client = new ClientFixture(userFolder: User);
        client.RunToLogin();
        Assert.Equal("1.0.0", NylGameCore.Instance!.Version);
        Assert.Null(client.World.Scenes.FindObject("Patched"));
        Assert.False(Directory.Exists(set));
    }

    [Fact]
    public void What_earlier_versions_of_the_game_have_installed_stays_and_what_they_have_left_goes()
    {
        using (var client = Start())
        {
            client.RunToLogin();
            // They sealed all but the version.
            string seal = client.World.Application.Preferences.GetString("InstalledSet");
            // Cuts the text at its last space, which takes the version off and leaves the rest as
            // it was sealed.
            client.World.Application.Preferences.Set("InstalledSet", seal[..seal.LastIndexOf(' ')]);
        }
        File.WriteAllText(Path.Combine(Installed, "seal"), "");
        File.Copy(List, Path.Combine(Installed, PatchList.FileName));
        using var next = Start();
        next.RunToLogin();
        ExpectPatched(next);
        Assert.Empty(Fetched(next));
        // The remaining names are given in full, so the seal file and the copied list must both
        // have gone.
        Assert.Equal(["1.hold", "turn"], Directory.GetFiles(Installed).Select(Path.GetFileName).Order());
    }

    [Fact]
    public void A_version_that_another_program_has_stored_is_not_believed()
    {
        // No set is installed to go with this version. If it were believed, only patch 3 would be
        // fetched, and the scene from patch 2, with the object Patched, would be missing.
        using (AnotherCopy(out var application))
            application.Preferences.Set("GameVersion", "1.0.2");
        using var client = Start();
        client.RunToLogin();
        ExpectPatched(client);
    }

    [Fact]
    public void Patches_go_by_number_past_one_that_was_withdrawn()
    {
        // The list now runs 3, 2, TotalRes behind a byte order mark. The mark must not become part
        // of the name "3", and the patches must still be laid in the order of their numbers,
        // whatever the order of the lines.
        File.WriteAllLines(List, File.ReadAllLines(List).Where(line => !line.StartsWith("1|")).Reverse(), new UTF8Encoding(encoderShouldEmitUTF8Identifier: true));
        using var client = Start();
        client.RunToLogin();
        ExpectPatched(client);
        Assert.Equal(["2.7z", "3.7z"], Fetched(client));
    }

    [Fact]
    public void A_patch_that_is_listed_after_a_later_one_comes_with_the_next_start()
    {
        var lines = File.ReadAllLines(List);
        // Four starts on one folder. When patch 2 appears after 3 is installed, 3 is fetched again
        // with it, so that the later patch still lies on top of the earlier one. The starts in
        // between find nothing new.
        foreach (var (isListed, fetched) in ((bool, string)[])[(false, "1.7z 3.7z"), (false, ""), (true, "2.7z 3.7z"), (true, "")])
        {
            File.WriteAllLines(List, lines.Where(line => isListed || !line.StartsWith("2|")));
            using var client = Start();
            client.RunToLogin();
            Assert.Equal(fetched, string.Join(' ', Fetched(client)));
        }
    }

    [Fact]
    public void A_patch_that_is_listed_later_than_its_version_comes_with_the_next_start()
    {
        var lines = File.ReadAllLines(List);
        // The service announces 1.0.3 throughout, but the list ends at patch 2 for two starts. The
        // version has to follow what was really installed, 1.0.2, or the third start would see no
        // reason to fetch patch 3.
        foreach (int listed in (int[])[2, 2, 3])
        {
            File.WriteAllLines(List, lines.Where(line => !line.StartsWith("3|") || listed == 3));
            FaultyWebServer? service = null;
            using var client = new ClientFixture(new Settings { Updates = Updates }, User, change: boot =>
            {
                // The record comes from the faulty server while the archives still come from the
                // client's own. Its address is known only inside this callback, which is why the
                // service is made here.
                string record = $$"""{"Version":"1.0.3","Hotfix":true,"PatchAndroidWebUrl":"{{boot.HeadCodeWebUrl.Replace("version", "patches")}}"}""";
                service = new FaultyWebServer(Encipher(record));
                boot.HeadCodeWebUrl = service.Address;
            });
            client.RunToLogin();
            Assert.Equal($"1.0.{listed}", NylGameCore.Instance!.Version);
            service!.Dispose();
            if (listed == 3)
                ExpectPatched(client);
        }
    }

    [Fact]
    public void An_empty_list_offers_nothing()
    {
        // The file is there but has no lines, so there is no highest patch to compare with.
        File.WriteAllText(List, "");
        using var client = Start();
        client.RunToLogin();
        Assert.Equal("1.0.0", NylGameCore.Instance!.Version);
    }

    [Fact]
    public void A_second_copy_waits_for_the_one_that_updates_and_takes_over_its_work()
    {
        using var other = AnotherCopy(out _);
        // The turn is taken before the client starts and given back only after Install, so the
        // client must wait, then look at the folder again and find 1.0.3 in place.
        using var turn = other.TryTakeTurn()!;
        using var client = Start();
        client.RunUntil(() => client.TextOf("Start/Status").StartsWith("Another copy"));
        Install(other, "TotalRes", "1.0.3");
        turn.Dispose();
        client.RunToLogin();
        ExpectPatched(client);
        Assert.Empty(Fetched(client));
        // The client still runs here. That the turn can be had shows that it is held for the
        // update only, not for the whole game.
        using var next = other.TryTakeTurn();
        Assert.NotNull(next);
    }

    [Theory]
    [InlineData("lua")]
    [InlineData(Login)]
    public void A_game_that_lacks_a_file_says_so(string missing)
    {
        string folder = Directory.CreateDirectory(Path.Combine(User, "Res")).FullName;
        // Links stand in for the program's files, so one can be left out without touching the data
        // that other tests share.
        foreach (string file in Directory.GetFiles(Path.Combine(Data, "Res")).Where(file => Path.GetFileName(file) != missing))
            File.CreateSymbolicLink(Path.Combine(folder, Path.GetFileName(file)), file);
        using var client = new ClientFixture();
        // The folders have to be exchanged before the first frame runs, as the start loads its
        // bundles from them.
        client.World.Bundles.Folders.Clear();
        client.World.Bundles.Folders.Add(folder);
        client.RunUntil(() => client.TextOf("Start/Message/Window/Text").Contains("missing or damaged"));
        Press(client);
        Assert.True(client.World.Application.IsQuitting);
    }

    [Fact]
    public void A_program_that_is_too_old_leads_to_the_new_one()
    {
        string? page = null;
        using var client = new ClientFixture(
            server: new ServerOptions { Web = new WebOptions { PackageAddress = "https://example.org/new" } }, change: record => record.Version = "0.9.0");
        // Catches the address instead of opening a browser.
        client.World.Application.PageOpener = uri => page = uri.AbsoluteUri;
        client.RunUntil(() => client.TextOf("Start/Message/Window/Text").Contains("too low"));
        Press(client);
        client.RunUntil(() => page != null);
        Assert.Equal("https://example.org/new", page);
        client.RunFrame();
        Assert.Contains("install the new version", client.TextOf("Start/Status"));
    }

    [Theory]
    [InlineData(null)]
    [InlineData("file:///etc/passwd")]
    [InlineData("//")]
    public void Without_an_answer_the_player_tries_again(string? redirect)
    {
        using var service = new FaultyWebServer([]) { Redirect = redirect };
        // Without a redirect the client is sent to a local port where no answer is expected;
        // otherwise the service answers with a redirect that leads to no web page.
        string address = "", faulty = redirect == null ? "http://127.0.0.1:1/" : service.Address;
        // The right side of the assignment is read first, so address keeps the good value while
        // the record takes the faulty one.
        using var client = new ClientFixture(change: record => (address, record.HeadCodeWebUrl) = (record.HeadCodeWebUrl, faulty));
        client.RunUntil(() => client.TextOf("Start/Message/Window/Text").Contains("Failed to get version information"));
        // Mends the record that the client already uses. Pressing the button must therefore read
        // the address again and not repeat the old request.
        BootRecords.HeadCode.HeadCodeWebUrl = address;
        Press(client);
        client.RunToLogin();
    }

    [Theory]
    [InlineData("""{"Version":null}""")]
    [InlineData("""{"Version":"1.0.0","Hotfix":true,"PatchAndroidWebUrl":"@","ForceHotfixUrl":null,"mainResVer":null}""")]
    public void What_the_version_record_leaves_without_a_value_counts_as_empty(string record)
    {
        // The second record offers a real archive but names the program's own version, so the
        // version must stay at 1.0.0.
        using var patches = new FaultyWebServer(File.ReadAllBytes(Path.Combine(Updates, "TotalRes.7z")));
        using var service = new FaultyWebServer(Encipher(record.Replace("@", patches.Address)));
        using var client = new ClientFixture(change: boot => boot.HeadCodeWebUrl = service.Address);
        client.RunToLogin();
        Assert.Equal("1.0.0", NylGameCore.Instance!.Version);
    }

    /// <summary>A version record as the service gives it out, with the mark that some editors put before a text.</summary>
    static byte[] Encipher(string record)
    {
        using var aes = Aes.Create();
        // AES takes keys of 16, 24 or 32 bytes, so the password must have one of these lengths in
        // UTF-8. It is read afresh from the program's data, apart from any change a test makes to
        // its own record.
        aes.Key = Encoding.UTF8.GetBytes(BootRecords.Read<ZqGameHeadCode>(new Application(), "HeadCode.json").HeadCodePassword);
        return [0, 0, 0, 0, .. aes.EncryptEcb(Encoding.UTF8.GetBytes('\uFEFF' + record), PaddingMode.PKCS7)];
    }

    /// <summary>
    /// Call it only once the message shows: the window and its button are taken to exist.
    /// </summary>
    static void Press(ClientFixture client) => client.World.Scenes.FindObject("Start/Message/Window/Sure")!.GetComponent<Button>()!.Click();
}
