/*
 * Gives drops their sounds, models and range of distances, the references being plain numbers
 * without IdOf.
 */
namespace Oxnyl.Client;

/// <summary>How drops look and sound.</summary>
[Table(2)]
public sealed class Config_DropEffect : ConfigRow<Config_DropEffect>
{
    public int ID, RecyclingAudio, DropModelNum, ModelAudio, ModelEffect, ModelAppear;
    public float MinDistance, MaxDistance;
}
