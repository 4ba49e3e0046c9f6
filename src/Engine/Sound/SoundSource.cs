namespace Oxnyl.Engine;

/// <summary>Plays a clip. Playing again begins anew; the sound ends with the object.</summary>
public sealed class SoundSource : Component
{
    SoundMixer.Voice? _voice;

    [Setting]
    public SoundClip? Clip { get; set; }

    [Setting]
    public bool Loops { get; set; }

    /// <summary>0 to 1; may change while it plays.</summary>
    [Setting]
    public float Volume
    {
        get;
        set
        {
            field = value;
            _voice?.Volume = value;
        }
    } = 1;

    [Setting]
    public bool PlaysOnWake { get; set; } = true;

    public bool IsPlaying => _voice is { IsPlaying: true };

    public void Play()
    {
        Stop();
        if (Clip.Exists() && IsActive)
            _voice = World.Current.Sound.Play(Clip, Volume, Loops, _voice);
    }

    public void Stop() => _voice?.Stop();

    protected override void OnEnabled()
    {
        if (PlaysOnWake)
            Play();
    }

    protected override void OnDisabled() => Stop();
}
