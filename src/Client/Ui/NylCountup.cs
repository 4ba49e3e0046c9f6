using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Counts seconds up in a text, and calls back beyond a largest number.</summary>
public sealed class NylCountup : Component
{
    [Setting]
    public Text? txt { get; set; }

    [Setting]
    public string txtStart { get; set; } = "";

    [Setting]
    public string txtEnd { get; set; } = "";

    /// <summary>The form of the time; see <see cref="TimeText.CountUp"/>.</summary>
    [Setting]
    public int mode { get; set; }

    [Setting]
    public int maxNum { get; set; } = int.MaxValue;

    /// <summary>Seconds from one number to the next.</summary>
    [Setting]
    public int step { get; set; } = 1;

    /// <summary>The running timer; 0 when none runs.</summary>
    public int timer { get; set; }

    public Action? action { get; set; }

    public int m_countup { get; set; }

    /// <summary>The same; writing it starts the count.</summary>
    [ForOthers]
    public int countup
    {
        get => m_countup;
        set
        {
            m_countup = value;
            if (timer > 0)
                return;
            // Negative when the count ended in its first step.
            timer = Math.Max(0, Timers.AddTimer(Step, 0, step, 0));
        }
    }

    public void SetText()
    {
        if (txt.Exists())
        {
            txt.Content = txtStart + TimeText.CountUp(mode, m_countup) + txtEnd;
            return;
        }
        Timers.RemoveTimer(timer);
        timer = 0;
    }

    static NylTimerMgr Timers => NylSingle.GetSingle<NylTimerMgr>()!;

    bool Step()
    {
        if (!txt.Exists())
        {
            timer = 0;
            return false;
        }
        if (m_countup <= maxNum)
        {
            SetText();
            m_countup++;
            return true;
        }
        timer = 0;
        var done = action;
        action = null;
        done?.Invoke();
        return false;
    }
}
