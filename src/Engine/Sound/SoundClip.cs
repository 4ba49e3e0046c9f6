using Raylib_cs;

namespace Oxnyl.Engine;

/// <summary>A sound from a WAV or OGG file, unpacked on loading.</summary>
public sealed unsafe class SoundClip : Asset
{
    // Without a window nobody else has told the library to keep quiet.
    static SoundClip() => Raylib.SetTraceLogLevel(TraceLogLevel.Warning);

    public SoundClip(string name, byte[] file)
        : base(name)
    {
        var wave = Raylib.LoadWaveFromMemory(file.AsSpan().StartsWith("OggS"u8) ? ".ogg" : ".wav", file);
        if (!Raylib.IsWaveValid(wave))
            throw new InvalidDataException($"{name} is not a sound that can be read");
        Channels = (int)wave.Channels;
        Rate = (int)wave.SampleRate;
        float* samples = Raylib.LoadWaveSamples(wave);
        Samples = new ReadOnlySpan<float>(samples, (int)wave.SampleCount * Channels).ToArray();
        Raylib.UnloadWaveSamples(samples);
        Raylib.UnloadWave(wave);
    }

    /// <summary>Seconds.</summary>
    public float Length => (float)FrameCount / Rate;

    internal float[] Samples { get; }

    internal int Channels { get; }

    internal int Rate { get; }

    internal int FrameCount => Samples.Length / Channels;
}
