namespace Oxnyl.Engine;

/// <summary>
/// Adds up all that sounds. A device takes the result from its own thread; without a device the world's clock moves the sounds on, so that they
/// end when they should, unheard.
/// </summary>
public sealed class SoundMixer
{
    public const int Rate = 44100;

    /// <summary>Long enough to hide the step of a sound that is cut off.</summary>
    const float FadePerFrame = 1 / (0.006f * Rate);

    readonly Lock _lock = new();
    readonly List<Voice> _voices = [];

    /// <summary>0 to 1 for all sounds together.</summary>
    public float Volume { get; set; } = 1;

    internal bool HasDevice { get; set; }

    /// <param name="last">Serves again if it has died away.</param>
    internal Voice Play(SoundClip clip, float volume, bool loops, Voice? last)
    {
        lock (_lock)
        {
            var voice = last != null && !_voices.Contains(last) && last.Rewind(clip, loops) ? last : new Voice(clip, loops);
            voice.Volume = volume;
            _voices.Add(voice);
            return voice;
        }
    }

    /// <summary>Fills a buffer of left and right samples.</summary>
    public void Mix(Span<float> stereo)
    {
        stereo.Clear();
        lock (_lock)
        {
            for (int i = _voices.Count - 1; i >= 0; i--)
            {
                if (!_voices[i].AddTo(stereo, Volume))
                    _voices.RemoveAt(i);
            }
        }
        // Many loud sounds at once are pressed together softly where plain cutting would crackle.
        foreach (ref float sample in stereo)
        {
            float size = MathF.Abs(sample);
            if (size > 0.8f)
                sample = MathF.CopySign(0.8f + 0.2f * MathF.Tanh((size - 0.8f) * 5), sample);
        }
    }

    internal void RunFrame(float seconds)
    {
        if (HasDevice)
            return;
        lock (_lock)
        {
            for (int i = _voices.Count - 1; i >= 0; i--)
            {
                if (!_voices[i].Skip(seconds))
                    _voices.RemoveAt(i);
            }
        }
    }

    /// <summary>One sounding of a clip.</summary>
    internal sealed class Voice(SoundClip clip, bool loops)
    {
        double _at;
        float _fade = 1;
        volatile bool _isStopped;

        public float Volume { get; set; }

        public bool IsPlaying { get; private set; } = true;

        public void Stop()
        {
            _isStopped = true;
            IsPlaying = false;
        }

        /// <summary>False when it is of another sound.</summary>
        public bool Rewind(SoundClip wanted, bool looped)
        {
            if (wanted != clip || looped != loops)
                return false;
            (_at, _fade, _isStopped, IsPlaying) = (0, 1, false, true);
            return true;
        }

        public bool Skip(float seconds)
        {
            _at += seconds * clip.Rate;
            return IsPlaying = !_isStopped && Stays();
        }

        public bool AddTo(Span<float> stereo, float volume)
        {
            var samples = clip.Samples;
            int channels = clip.Channels, last = clip.FrameCount - 1;
            double step = (double)clip.Rate / Rate;
            volume *= Volume;
            for (int i = 0; i < stereo.Length; i += 2)
            {
                if (!Stays() || (_isStopped && (_fade -= FadePerFrame) <= 0))
                {
                    IsPlaying = false;
                    return false;
                }
                int frame = (int)_at, next = frame < last ? frame + 1 : loops ? 0 : last;
                float part = (float)(_at - frame), strength = volume * _fade;
                int from = frame * channels, to = next * channels, right = channels - 1;
                stereo[i] += (samples[from] + (samples[to] - samples[from]) * part) * strength;
                stereo[i + 1] += (samples[from + right] + (samples[to + right] - samples[from + right]) * part) * strength;
                _at += step;
            }
            return true;
        }

        bool Stays()
        {
            if (_at < clip.FrameCount)
                return true;
            if (loops && clip.FrameCount > 0)
                _at %= clip.FrameCount;
            return loops && clip.FrameCount > 0;
        }
    }
}
