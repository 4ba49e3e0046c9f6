using System.Numerics;

namespace Oxnyl.Client;

/// <summary>An effect has finished.</summary>
public delegate void EffEndFunc();

/// <summary>The show of a valuable catch, on the root of its effect.</summary>
public interface IFishDieEff
{
    /// <param name="award">As it is shown.</param>
    /// <param name="end">Where it flies to in the end.</param>
    /// <param name="up">1 for a seat at the near side of the table, -1 for one at the far side.</param>
    void ShowEff(decimal award, Vector3 end, EffEndFunc? callback, int up);
}
