namespace ZqNetWork;

/// <summary>A dress that a player owns.</summary>
public sealed class FashionDressInfo
{
    /// <summary>When it runs out, in seconds since 1970 (UTC).</summary>
    public long overTime;

    int m_DressId, m_RenewTimes;
    double m_UseLife;

    public FashionDressInfo(int dressId, int renewTimes, double useLife) => (DressId, RenewTimes, UseLife) = (dressId, renewTimes, useLife);

    public int DressId { get => m_DressId; set => m_DressId = value; }

    public int RenewTimes { get => m_RenewTimes; set => m_RenewTimes = value; }

    /// <summary>The seconds that were left when this was set.</summary>
    public double UseLife
    {
        get => m_UseLife;
        set => (m_UseLife, overTime) = (value, DateTimeOffset.UtcNow.ToUnixTimeSeconds() + (long)value);
    }

    /// <summary>The seconds that are left now.</summary>
    public long SecondsLeft => Math.Max(0, overTime - DateTimeOffset.UtcNow.ToUnixTimeSeconds());
}
