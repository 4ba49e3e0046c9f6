/*
 * Holds a round as an ordered array of whole numbers, not coordinates.
 */
namespace Oxnyl.Client;

/// <summary>Rounds that units walk.</summary>
[Table(244)]
public sealed class Config_Patrol : ConfigRow<Config_Patrol>
{
    public int ID;
    public bool Kill, Cyclic;
    public int[] PatrolPoint;
}
