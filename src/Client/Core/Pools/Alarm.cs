using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Waits once for a time, again and again, without making anything anew. Nothing waits while the game ends.</summary>
struct Alarm(Action ring)
{
    readonly Func<bool> _step = NylTimerMgr.Once(ring);

    int _timer = -1;

    public void Set(float seconds)
    {
        Cancel();
        if (NylSingle.root.Exists())
            _timer = NylSingle.GetSingle<NylTimerMgr>()!.AddTimer(_step, seconds, 0, 0);
    }

    public void Cancel()
    {
        if (_timer >= 0 && NylSingle.root.Exists())
            NylSingle.GetSingle<NylTimerMgr>()!.RemoveTimer(_timer);
        _timer = -1;
    }
}
