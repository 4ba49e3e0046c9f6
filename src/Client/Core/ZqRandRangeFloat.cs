namespace Oxnyl.Client;

/// <summary>A random number between two, both included.</summary>
public readonly record struct ZqRandRangeFloat(float minValue, float maxValue)
{
    public float Value => minValue + (maxValue - minValue) * (Random.Shared.Next() / (float)(int.MaxValue - 1));
}
