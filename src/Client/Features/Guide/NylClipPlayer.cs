using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Stands in for a film: its object is shown for the film's length.</summary>
public sealed class NylClipPlayer : Component
{
    Tween? _playing;

    /// <summary>In seconds.</summary>
    [Setting]
    public float Length { get; set; } = 3;

    public void Play(Action ended)
    {
        _playing?.Stop();
        _playing = Tweens.Delayed(Length, ended);
    }
}
