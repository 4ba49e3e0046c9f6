namespace Oxnyl.Server;

/// <summary>A role would catch a kind of fish for so much gold each.</summary>
public sealed record WorkOffer(Role Worker, int Target, int Wage)
{
    /// <summary>The orders whose employers wait for his answer.</summary>
    internal HashSet<Job> Asked { get; } = [];
}
