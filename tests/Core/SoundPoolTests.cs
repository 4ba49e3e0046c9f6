/*
 * Checks how pooled sound sources are played, silenced and reused. Each test runs a fresh game to
 * the login, where looping music already plays, so one playing source is the resting state and a
 * second one is the sound under test. Load waits until the pool hands over a source, without
 * starting it.
 */
using Oxnyl.Client;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Core;

public sealed class SoundPoolTests : IDisposable
{
    const int Press = 11017, Music = 1017;

    readonly ClientFixture _game = new();
    readonly NylSoundPool _pool;

    public SoundPoolTests()
    {
        _game.RunToLogin();
        _pool = NylSingle.GetSingle<NylPoolMgr>()!.LoadPoolMgr<NylSoundPool>();
    }

    /// <summary>
    /// Finds sources only on the root objects of the lasting scene.
    /// </summary>
    IEnumerable<SoundSource> Playing => _game.World.Scenes.Lasting.Roots.Select(root => root.GetComponent<SoundSource>()).OfType<SoundSource>().Where(source => source.IsPlaying);

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Each_switch_turns_its_own_sounds_down_and_up_while_they_play()
    {
        var music = Load(Music);
        var effect = Load(Press);
        (float loud, float press) = (music.Volume, effect.Volume);
        Assert.True(loud > 0 && press > 0);

        NylCoreSetting.SetCoreString("bgmsetting", "off");
        Assert.Equal((0, press), (music.Volume, effect.Volume));
        NylCoreSetting.SetCoreString("audiosetting", "off");
        // A source loaded while the switch is off must start silent too, not just those already
        // handed out.
        Assert.Equal(0, Load(Press).Volume);
        NylCoreSetting.SetCoreString("bgmsetting", "on");
        Assert.Equal((loud, 0), (music.Volume, effect.Volume));
    }

    [Fact]
    public void A_button_clicks_with_the_same_source_each_time()
    {
        var login = Assert.Single(Playing);
        Assert.True(login.Loops);
        var button = new SceneObject("button", rect: true).AddComponent<Button>();
        // Three clicks leave two sources in the set: the login music and the single one used for
        // each click.
        var sources = new HashSet<SoundSource>();
        for (int i = 0; i < 3; i++)
        {
            button.Click();
            _game.RunUntil(() => Playing.Count() == 2);
            sources.UnionWith(Playing);
            _game.RunUntil(() => Playing.Count() == 1);
        }
        Assert.Equal(2, sources.Count);
    }

    [Fact]
    public void A_sound_that_came_back_early_does_not_cut_off_its_next_use()
    {
        _pool.OnAutoPlayAudio(Press);
        _game.RunUntil(() => Playing.Count() == 2);
        var source = Playing.Single(source => !source.Loops);
        // The source goes back before its sound has ended. Whatever the first playing still had
        // pending must not stop the second, which loops so that it cannot end by itself within the
        // 60 frames.
        _pool.OnPushSingleAudio(Press);
        Assert.False(source.IsPlaying);
        var again = Load(Press);
        Assert.Same(source, again);
        again.Loops = true;
        again.Play();
        for (int i = 0; i < 60; i++)
            _game.RunFrame();
        Assert.True(again.IsPlaying);
    }

    [Fact]
    public void Rewards_come_with_their_fanfare()
    {
        NylLuaMgr.Instance.luaEnv.Run("require('part/Popup').Rewards({ { 1001, 500 } })", "test");
        _game.RunUntil(() => Playing.Count() == 2);
        Assert.Equal("win", Playing.Single(source => !source.Loops).Clip!.Name, ignoreCase: true);
    }

    SoundSource Load(int id)
    {
        SoundSource? loaded = null;
        _pool.Load<SoundSource>(id, source => loaded = source);
        _game.RunUntil(() => loaded != null);
        return loaded!;
    }
}
