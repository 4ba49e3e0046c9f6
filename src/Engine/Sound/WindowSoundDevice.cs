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

    /// <summary>Null when the machine has no sound.</summary>
    public static WindowSoundDevice? Open(SoundMixer mixer)
    {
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
