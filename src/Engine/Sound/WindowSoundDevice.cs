using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Oxnyl.Engine;

/// <summary>Lets the machine's loudspeakers play what a mixer gives. A machine without sound stays silent.</summary>
sealed unsafe class WindowSoundDevice : IDisposable
{
    static SoundMixer? _mixer;

    readonly AudioStream _stream;

    WindowSoundDevice(AudioStream stream) => _stream = stream;

    /// <summary>Asked first, because the sound system of a machine without any fills the console with complaints.</summary>
    static bool MayHaveSound
    {
        get
        {
            string session = Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR") ?? "/nowhere";
            return !OperatingSystem.IsLinux() || Directory.Exists("/dev/snd") || Environment.GetEnvironmentVariable("PULSE_SERVER") != null
                || File.Exists(Path.Combine(session, "pulse/native")) || File.Exists(Path.Combine(session, "pipewire-0"));
        }
    }

    /// <summary>Null when the machine has no sound.</summary>
    public static WindowSoundDevice? Open(SoundMixer mixer)
    {
        if (MayHaveSound)
            Raylib.InitAudioDevice();
        if (!Raylib.IsAudioDeviceReady())
        {
            Log.Info("This machine plays no sound: the game stays silent");
            return null;
        }
        _mixer = mixer;
        mixer.HasDevice = true;
        var stream = Raylib.LoadAudioStream(SoundMixer.Rate, 32, 2);
        Raylib.SetAudioStreamCallback(stream, &Fill);
        Raylib.PlayAudioStream(stream);
        return new WindowSoundDevice(stream);
    }

    public void Dispose()
    {
        Raylib.StopAudioStream(_stream);
        Raylib.UnloadAudioStream(_stream);
        Raylib.CloseAudioDevice();
        _mixer!.HasDevice = false;
        _mixer = null;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Fill(void* buffer, uint frames) => _mixer?.Mix(new Span<float>(buffer, (int)frames * 2));
}
