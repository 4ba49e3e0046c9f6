using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Waits once for a time, again and again, without making anything anew. Nothing waits while the game ends.</summary>
struct Alarm(Action ring)
{
    int _timer = -1;

    public void Set(float seconds)
    {
        Cancel();
        if (NylSingle.root.Exists())
            _timer = NylSingle.GetSingle<NylTimerMgr>()!.After(seconds, ring);
    }

    public void Cancel()
    {
        if (_timer >= 0 && NylSingle.root.Exists())
            NylSingle.GetSingle<NylTimerMgr>()!.RemoveTimer(_timer);
        _timer = -1;
    }
}
