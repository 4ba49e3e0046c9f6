using Oxnyl.Engine;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>Lets its group be seen while the servers have given no sign for some seconds.</summary>
public sealed class SilenceMark : Component, IFrameStep
{
    const float FadeSeconds = 0.2f;

    bool isSeen;

    [Setting]
    public Group? Group { get; set; }

    /// <summary>In seconds.</summary>
    [Setting]
    public float Patience { get; set; } = 3;

    public void OnFrame()
    {
        bool isSilent = Math.Max(Login.Instance.Silence.TotalSeconds, Gate.Instance.Silence.TotalSeconds) > Patience;
        if (isSilent == isSeen || !Group.Exists())
            return;
        isSeen = isSilent;
        Group.KillTweens();
        Group.FadeTo(isSeen ? 1 : 0, FadeSeconds);
    }
}
