/*
 * Follows updates that reach a client which has already started. StartBeforeUpdates hides the list
 * during the start and publishes it at the login, so the game runs at 1.0.0 with patches waiting.
 * The update view, a refused login or a script's call then sets the update going. After the view's
 * update the game begins anew in the same process; ExpectNewBeginning recognises this by the
 * object Patched and goes to the login once more.
 */
using Oxnyl.Client;
using Oxnyl.Desktop;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Desktop;

/// <summary>Updates while the game runs.</summary>
public sealed class RunningUpdateTests : UpdateFixture
{
    const int View = 104031;

    [Fact]
    public void The_game_is_brought_up_to_date_and_begins_anew()
    {
        using var client = StartBeforeUpdates();
        int ended = 0;
        NylEventTrigger.AddListener(EventTriggerType.GameUpResEnd, Count);
        string archive = Path.Combine(Updates, "3.7z");
        // The list still names patch 3, so the first attempt fails at the download. The view is
        // then closed and shown again to make a second attempt.
        File.Move(archive, archive + ".later");
        UpdateInGame(client, Failure);
        client.Click(View, "Panel/Close");
        File.Move(archive + ".later", archive);
        NylUiMgr.Instance.Show(View, 1);
        ExpectNewBeginning(client);
        Assert.Equal("1.0.3", client.World.Application.Preferences.GetString("GameVersion"));
        client.EnterLobby();
        // Two attempts but one event: the failed one must not report an end.
        Assert.Equal(1, ended);
        // The trigger is static, so a listener left behind would go on counting in later tests.
        NylEventTrigger.RemoveEvent(EventTriggerType.GameUpResEnd, Count);

        void Count(object?[] args) => ended++;
    }

    [Fact]
    public void A_login_that_is_refused_for_an_update_leads_through_it_into_the_lobby()
    {
        using var client = StartBeforeUpdates();
        client.LayLine().OnLogin = answer => answer.ErrCode = 29;
        client.Click(client.World.Scenes.FindObject("Canvas/Registered/Quick")!);
        ExpectNewBeginning(client);
        client.EnterLobby();
    }

    [Fact]
    public void A_version_that_is_served_no_more_says_so_when_there_is_no_newer_one()
    {
        // The list is in place from the beginning, so the launcher installs 1.0.3 and leaves the
        // view nothing to offer.
        using var client = Start();
        client.LayLine().OnLogin = answer => answer.ErrCode = 19;
        client.Click(client.World.Scenes.FindObject("Canvas/Registered/Quick")!);
        client.Await(View, "there is no newer one yet");
    }

    [Fact]
    public void An_update_that_is_closed_while_it_unpacks_can_begin_again_at_once()
    {
        // Random bytes written as hex make two million characters that pack badly, which keeps the
        // unpacking busy long enough to be interrupted. The fixed seed gives the same archive in
        // each run.
        var large = new byte[1 << 20];
        new Random(1).NextBytes(large);
        Pack("3", Bundle("explorer_extra", "txt", "news"), Bundle("explorer_large", "txt", Convert.ToHexString(large)));
        using var client = StartBeforeUpdates();
        UpdateInGame(client, "The download of file resource is completed");
        // No frame runs between hiding and showing, so the new attempt meets the old one before it
        // has had time to wind up.
        NylUiMgr.Instance.Hide(View);
        NylUiMgr.Instance.Show(View, 1);
        ExpectNewBeginning(client);
    }

    [Fact]
    public void A_copy_keeps_the_data_with_which_it_began()
    {
        var lines = File.ReadAllLines(List);
        File.WriteAllLines(List, lines.Where(line => line.StartsWith("1|")));
        using (var client = Start())
        {
            client.RunToLogin();
            // The whole list must be back before Install, which copies it into the new set.
            File.WriteAllLines(List, lines);
            using (var other = AnotherCopy(out _))
            using (other.TryTakeTurn())
                Install(other, "TotalRes", "1.0.3");
            // The other copy has installed "news" by now, but this client must go on reading the
            // set it began with, and the lobby must still load from it.
            Assert.Equal("old news", client.World.Bundles.Find("explorer_extra")!.Load<TextAsset>("explorer_extra")!.Text);
            client.EnterLobby();
        }
        using var next = Start();
        next.RunToLogin();
        ExpectPatched(next);
        Assert.Empty(Fetched(next));
    }

    [Theory]
    [InlineData("1.1.0")]
    [InlineData("1.0.5")]
    public void An_older_version_is_installed_neither_by_the_launcher_nor_in_the_game(string program)
    {
        // Both versions are above 1.0.3, the newest that the patches lead to, so neither the
        // launcher nor the view may install them.
        using var client = new ClientFixture(new Settings { Updates = Updates }, User, change: record => record.Version = program);
        client.RunToLogin();
        UpdateInGame(client, "There is no newer version");
        Assert.Equal((program, program), (NylGameCore.Instance!.Version, client.World.Application.Preferences.GetString("GameVersion")));
        Assert.Empty(Directory.GetDirectories(Installed));
    }

    /// <summary>
    /// There is no archive 4, and "../3" points out of the folder; both must end in the error
    /// callback. The unwatched case passes null for the progress callbacks.
    /// </summary>
    [Theory]
    [InlineData("3", "succeeded", true)]
    [InlineData("3", "succeeded", false)]
    [InlineData("4", "Resource download failed!", false)]
    [InlineData("../3", "Resource download failed!", false)]
    public void A_script_fetches_a_single_archive(string name, string expected, bool isWatched)
    {
        using var client = StartBeforeUpdates();
        string? result = null;
        float unpacked = 0, downloaded = 0;
        new NylUpdateGamePool().OnLoadUpdateGameRes(
            client.Server.Web.Address + "/patches/", name, () => result = "succeeded", error => result = error,
            isWatched ? share => unpacked = share : null, isWatched ? (share, _, _) => downloaded = share : null);
        client.RunUntil(() => result != null);
        Assert.Equal(expected, result);
        Assert.Empty(Directory.GetFiles(Installed, "*.7z"));
        if (expected != "succeeded")
            return;
        // Unwatched, both shares keep their initial 0; watched, each must have reached the full 1.
        Assert.Equal(isWatched ? (true, 1) : (false, 0), (unpacked >= 1, downloaded));
        Assert.Equal("news", client.World.Bundles.Find("explorer_extra")!.Load<TextAsset>("explorer_extra")!.Text);
        client.EnterLobby();
    }

    /// <summary>Opens the view that brings the game up to date, and waits until it says this.</summary>
    static void UpdateInGame(ClientFixture client, string status)
    {
        NylUiMgr.Instance.Show(View, 1);
        client.RunUntil(() => client.TextOf(View, "Panel/Update/Tip").StartsWith(status));
    }

    void ExpectNewBeginning(ClientFixture client)
    {
        client.RunUntil(() => client.World.Scenes.FindObject("Patched") != null);
        client.RunToLogin();
        ExpectPatched(client);
    }

    /// <summary>The game at the login, when the updates are published.</summary>
    ClientFixture StartBeforeUpdates()
    {
        // The caller owns the client and disposes it. The list returns only after the login, when
        // the launcher has finished looking for it.
        File.Move(List, List + ".later");
        var client = Start();
        client.RunToLogin();
        File.Move(List + ".later", List);
        return client;
    }
}
