namespace Oxnyl.Client;

/// <summary>What a buff does to its unit, once or again and again.</summary>
public class NylMagicEmpty
{
    /// <summary>Who carries it.</summary>
    public NylUnit Master { get; private set; } = null!;

    /// <summary>Whose buff has brought it.</summary>
    public NylUnit? AdditionMaster { get; private set; }

    public Config_Magic MagicDeploy { get; private set; } = null!;

    public ZqMagicState MagicType => MagicDeploy.MagicState;

    /// <summary>For how many milliseconds it is repeated; 0 is without end.</summary>
    public float duration { get; set; }

    /// <summary>The timer that repeats it; -1 for none.</summary>
    public int Timer { get; set; } = -1;

    [ForOthers]
    public NylBuffMgr? BuffMgr => Master.GetCustomComponent<NylBuffMgr>();

    public int BuffId { get; private set; }

    public virtual void OnInit(NylUnit master, NylUnit? adder, Config_Magic row, int buffId)
    {
        (Master, AdditionMaster, MagicDeploy, BuffId, Timer) = (master, adder, row, buffId, -1);
        if (!string.IsNullOrEmpty(row.Action))
            master.GetCustomComponent<NylAnimatorMgr>()?.PlayAction(row.Action);
    }

    /// <summary>It acts.</summary>
    public virtual void OnEnter() => Update();

    public virtual void Update() { }

    /// <summary>Its buff has ended.</summary>
    public virtual void OnExit() { }

    [ForOthers]
    public virtual void OnRefresh(NylUnit unit, object?[] args) { }

    /// <summary>Its buff was renewed.</summary>
    public void OnRest()
    {
        if (duration > 0)
            NylSingle.GetSingle<NylTimerMgr>()!.ModifyTimerDuration(Timer, MagicDeploy.Duration * 0.001f);
    }
}
