namespace Oxnyl.Client;

/// <summary>How a skill heats up: where it begins, what each use adds, and the limits.</summary>
public sealed class ZqBoilValue
{
    public int InitialBoil, BoilAdd, BoilMin, BoilMax;

    public void RestData() => InitialBoil = BoilAdd = BoilMin = BoilMax = 0;
}
