using Oxnyl.Client;

namespace Oxnyl.Server;

/// <summary>What a role takes along from one table to the next.</summary>
public sealed class Angler
{
    /// <summary>None while it sits at no table.</summary>
    public Seat? Seat { get; internal set; }

    public Config_FishGun? Gun { get; set; }

    /// <summary>The gold spent on shots today, which fills the envelopes.</summary>
    public long Energy { get; set; }

    public Config_CouponObtainMission? Mission { get; internal set; }

    public int MissionProgress { get; internal set; }

    /// <summary>Today.</summary>
    public int MissionsDone { get; internal set; }

    /// <summary>How often each row of the drops has come up today.</summary>
    internal Dictionary<int, int> Drops { get; } = [];

    /// <summary>How much of today's free automatic fire has gone.</summary>
    public TimeSpan FreeAutoAttackUsed { get; internal set; }

    public bool UsesFreeAutoAttack { get; internal set; }
}
