/*
 * Checks how sounds play, mix and stop, and how faults in recipes are reported. Play renders a
 * recipe into a clip and starts it on a new scene object; a test then either moves time on with
 * World.Run or draws samples through the world's mixer. The mixer fills an interleaved stereo
 * buffer, so neighbouring samples of one channel lie two apart. xUnit makes a new instance for
 * each test case, so each has a World of its own, disposed afterwards.
 */
using System.Text;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Sound;

public sealed class SoundTests : IDisposable
{
    readonly World _world = new();

    public void Dispose() => _world.Dispose();

    [Fact]
    public void Without_a_device_a_sound_still_ends_after_its_length()
    {
        var source = Play("play 0 440:0.45");
        Assert.Equal(0.5f, source.Clip!.Length, 0.001f);
        // The 0.45 note gives a clip of 0.5, so it must still play at 0.4 and be over at 0.6.
        _world.Run(0.4f);
        Assert.True(source.IsPlaying);
        _world.Run(0.2f);
        Assert.False(source.IsPlaying);
    }

    [Fact]
    public void A_looping_sound_goes_on_until_its_object_is_switched_off()
    {
        var source = Play("play 0 440:0.2", loops: true);
        _world.Run(3);
        Assert.True(source.IsPlaying);
        source.Object.IsActive = false;
        Assert.False(source.IsPlaying);
    }

    [Fact]
    public void A_loop_goes_round_without_a_step()
    {
        Play("loop 1\nvoice sine release 0.3\nplay 0 441:1", loops: true);
        // Two seconds of two channels, so the buffer outlasts the one-second loop and holds its
        // seam.
        float[] stereo = new float[SoundMixer.Rate * 2 * 2];
        _world.Sound.Mix(stereo);
        // From sample to sample a tone of this height and strength moves by less than this.
        float most = 0.7f * MathF.Tau * 441 / SoundMixer.Rate * 1.2f;
        for (int i = 2; i < stereo.Length; i += 2)
            Assert.True(MathF.Abs(stereo[i] - stereo[i - 2]) < most, $"a step at sample {i / 2}");
        // Silence would pass the step check too, so the tone must also be heard.
        Assert.True(stereo.Max() > 0.5f);
    }

    [Fact]
    public void A_stopped_sound_fades_within_milliseconds_and_is_forgotten()
    {
        var source = Play("play 0 220:1");
        float[] stereo = new float[2000];
        _world.Sound.Mix(stereo);
        source.Stop();
        _world.Sound.Mix(stereo);
        Assert.NotEqual(0, stereo[0]);
        // The 2000 values are 1000 stereo frames: the first still sounds, the last is silent.
        Assert.Equal(0, stereo[^1]);
    }

    [Theory]
    [InlineData("play 0 c4", 1, "a voice comes first")]
    [InlineData("voice flute", 1, "\"flute\" is not a wave: there are sine, triangle, square, saw, noise, bell, wood")]
    [InlineData("voice sine\nplay 0 h4", 2, "\"h4\" is not a note like c4 or f#5")]
    [InlineData("tempo 90", 0, "the sound is empty")]
    public void A_fault_in_a_recipe_is_named_with_its_line(string text, int line, string message)
    {
        var fault = Assert.Throws<ContentException>(() => Synth.Render(Encoding.UTF8.GetBytes(text)));
        Assert.Equal((line, message), (fault.Line, fault.Message));
    }

    static SoundSource Play(string recipe, bool loops = false)
    {
        var source = new SceneObject("sound").AddComponent<SoundSource>();
        // A recipe without a voice gets a sine as its first line, because Synth refuses a note
        // that comes before a voice.
        source.Clip = new SoundClip("test", Synth.Render(Encoding.UTF8.GetBytes(recipe.Contains("voice") ? recipe : "voice sine\n" + recipe)));
        source.Loops = loops;
        source.Play();
        return source;
    }
}
