/*
 * Runs a whole client and checks its music by the clip names of looping sources that play on the
 * root objects of the lasting scene. The tests drive the music through the scene manager, through
 * bosses put into a server pond or through login events, run frames, then compare names. Waiting
 * looks only at the end of the joined names, so a split with a single result afterwards proves
 * that no second piece plays along.
 */
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Server;
using Oxnyl.Tests.Fishing;
using Xunit;
using ZqNetWork;
using static Oxnyl.Tests.ClientFixture;

namespace Oxnyl.Tests.GameWorld;

/// <summary>Whatever the player does, one piece of music plays.</summary>
public sealed class MusicTests : IDisposable
{
    const int Lobby = 1001, BossMusic = 4017;

    readonly ClientFixture _game = new();

    public void Dispose() => _game.Dispose();

    static NylSceneMgr Scenes => NylGameCore.Instance!.SceneMgr;

    /// <summary>
    /// Gives an empty string when nothing loops. Splitting that still yields one element, so the
    /// name must be checked along with the count.
    /// </summary>
    string Playing => string.Join(", ", _game.World.Scenes.Lasting.Roots
        .Select(static root => root.GetComponent<SoundSource>())
        .Where(static source => source is { IsPlaying: true, Loops: true })
        .Select(static source => source!.Clip!.Name.ToLowerInvariant()));

    [Fact]
    public void A_scene_brings_its_own_and_a_monster_another_for_as_long_as_it_is_there()
    {
        _game.EnterLobby();
        _game.RunUntil(() => Playing.EndsWith("lobbymusic"));
        Scenes.OnSwitchBgm(BossMusic);
        // Requests are not counted: after asking twice, and once more below, a single 0 brings the
        // lobby's piece back.
        Scenes.OnSwitchBgm(BossMusic);
        _game.RunFrames(30);
        Assert.EndsWith("bossmusic", Assert.Single(Playing.Split(", ")));
        Scenes.OnSwitchBgm(0);
        Scenes.OnSwitchBgm(BossMusic);
        Scenes.OnSwitchBgm(0);
        _game.RunFrames(30);
        Assert.EndsWith("lobbymusic", Assert.Single(Playing.Split(", ")));
    }

    [Fact]
    public void Bosses_that_the_player_finds_share_one_piece_until_the_last_of_them_is_gone()
    {
        const int reef = 2001, reefCopy = 5001028, leviathan = 8027;
        Pond pond = null!;
        _game.EnterLobby();
        _game.OnServer((world, _) => world.Rooms.Arriving += player =>
        {
            if (player.Role!.Of<Angler>().Seat?.Table.Pond is not { } found)
                return;
            pond = found;
            for (int i = 0; i < 2; i++)
                pond.Add(Species.Of(leviathan, reefCopy, world.Tables), new Course(Pond.Middle, 90), 0);
        });
        Scenes.LoadSceneWithEnterCopy(reef, reefCopy);
        _game.RunUntil(() => Playing.EndsWith("bossmusic"));
        // Kept to show that the first death neither stops the source nor swaps it for another.
        var music = Scenes.currentScene!.BgmSource;
        _game.RunUntil(() => TableFixture.Table != null);
        _game.RunFrames(60);
        Assert.EndsWith("bossmusic", Assert.Single(Playing.Split(", ")));

        Remove();
        _game.RunFrames(150);
        Assert.Equal((true, music), (music!.IsPlaying, Scenes.currentScene!.BgmSource));
        Remove();
        _game.RunUntil(() => Playing.EndsWith("reefmusic"));
        Assert.Single(Playing.Split(", "));

        // Takes one boss out of the pond and pushes its death to the room, by which the client
        // learns of it.
        void Remove() => _game.OnServer((_, role) =>
        {
            var boss = pond.Fish.First(fish => fish.Species.IsBoss);
            pond.Remove(boss);
            role.Room!.Push(Q7GameMessage.MsgId.CcMonsterDeadSync, boss.End());
        });
    }

    [Fact]
    public void A_piece_that_has_ended_can_be_played_again()
    {
        _game.EnterLobby();
        _game.RunUntil(() => Playing.EndsWith("lobbymusic"));
        // A looping sound would never meet the second wait below. Playing leaves out sounds that
        // don't loop, so the source itself is watched.
        int once = Config_Sound.Datas.First(sound => sound.Value is { IsLoop: false, Path.Length: > 0 }).Key;
        for (int i = 0; i < 2; i++)
        {
            Scenes.OnSwitchBgm(once);
            _game.RunUntil(() => Scenes.currentScene!.BgmSource is { IsPlaying: true });
            _game.RunUntil(() => Scenes.currentScene!.BgmSource is { IsPlaying: false });
        }
    }

    [Fact]
    public void The_login_has_its_own_also_after_a_way_that_was_cut_off()
    {
        _game.Await(LoginView);
        // The entry is begun by hand and broken off once a scene exists.
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.EnterRoomResultPsh, Lobby, 0L, 0L, 0);
        _game.RunUntil(() => Scenes.currentScene != null);
        NylEventTrigger.Diepatch(EventTriggerType.ExitToInternet);
        Scenes.BackToChose();
        _game.RunFrames(150);
        Assert.EndsWith("loginmusic", Assert.Single(Playing.Split(", ")));
    }
}
