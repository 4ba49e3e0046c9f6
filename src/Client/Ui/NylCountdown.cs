using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Counts seconds down in a text, and calls back at zero.</summary>
public sealed class NylCountdown : Component
{
    Text? text;
    int timer;

    [Setting]
    public Text? txt
    {
        get => text.OrNone();
        set => text = value;
    }

    /// <summary>The form of the time; see <see cref="TimeText.CountDown"/>.</summary>
    [Setting]
    public int mode { get; set; }

    /// <summary>Stands before the time.</summary>
    [Setting]
    public string str { get; set; } = "";

    /// <summary>Stands after it.</summary>
    [Setting]
    public string strEnd { get; set; } = "";

    /// <summary>The seconds that are left. Writing it leaves the running count as it is.</summary>
    public int m_countdown { get; set; }

    /// <summary>The same; writing it starts the count anew.</summary>
    [ForOthers]
    public int countdown
    {
        get => m_countdown;
        set => OnStartCountdown(mode, value, action);
    }

    [ForOthers]
    public int ucountdown => m_countdown;

    /// <summary>Holds the count where it is.</summary>
    public bool StopTimer { get; set; }

    public Action? action { get; set; }

    /// <summary>Called after every second.</summary>
    public Action? UpdateAction { get; set; }

    public void OnStartCountdown(int mode, float seconds, Action? call) => OnStartCountdown(mode, (int)MathF.Ceiling(seconds), call);

    public void OnStartCountdown(int mode, int seconds, Action? call)
    {
        (this.mode, m_countdown, action) = (mode, seconds, call);
        RefreshShow();
        Timers.RemoveTimer(timer);
        timer = 0;
        if (seconds < 1)
            call?.Invoke();
        else
            timer = Timers.AddTimer(Tick, 1, 1, 0);
    }

    /// <summary>Shows another time; a running count goes on from there.</summary>
    [ForOthers]
    public void RefreshTitle(int mode, float seconds)
    {
        (this.mode, m_countdown) = (mode, (int)MathF.Ceiling(seconds));
        RefreshShow();
    }

    public void RefreshShow()
    {
        if (text.Exists() && TimeText.CountDown(mode, m_countdown, str, strEnd) is { } time)
            text.Content = time;
    }

    protected override void OnCreated()
    {
        text ??= Object.GetComponent<Text>();
        if (timer > 0)
            RefreshShow();
    }

    static NylTimerMgr Timers => NylSingle.GetSingle<NylTimerMgr>()!;

    bool Tick()
    {
        if (!text.Exists())
        {
            timer = 0;
            return false;
        }
        if (StopTimer)
            return true;
        int own = timer;
        m_countdown--;
        RefreshShow();
        UpdateAction?.Invoke();
        // The callback may have started another count.
        if (timer != own)
            return false;
        if (m_countdown >= 1)
            return true;
        (timer, m_countdown, UpdateAction) = (0, 0, null);
        action?.Invoke();
        return false;
    }
}
