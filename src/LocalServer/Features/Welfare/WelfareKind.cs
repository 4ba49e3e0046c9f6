using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>A feature that has a part in the record of rewards.</summary>
public abstract class WelfareKind : Feature
{
    protected WelfareKind(GameWorld world)
        : base(world)
    {
        Welfare = world.Feature<WelfareFeature>();
        Welfare.Describing += Describe;
    }

    protected WelfareFeature Welfare { get; }

    protected abstract void Describe(Role role, PbWelfareData data);

    protected bool IsToday(double time) => (long)time / TimeSpan.SecondsPerDay == Clock.Day;
}
