namespace Oxnyl.Client;

/// <summary>The tags of objects.</summary>
public static class ZqTags
{
    public const string Untagged = nameof(Untagged);
    public const string DebugCast = nameof(DebugCast);
    public const string AITrigger = nameof(AITrigger);
    public const string BodyThroughTrigger = nameof(BodyThroughTrigger);
    public const string Wall = nameof(Wall);
    public const string Prop = nameof(Prop);
    public const string EditableUnit = nameof(EditableUnit);
    public const string Ground = nameof(Ground);
    public const string BirthPoint = nameof(BirthPoint);
    public const string MinimapCam = nameof(MinimapCam);
    public const string MainLight = nameof(MainLight);

    /// <summary>How much of an effect is shown: the first part always, the others only for important units.</summary>
    public const string EffectL0 = nameof(EffectL0);

    public const string EffectL1 = nameof(EffectL1);
    public const string EffectL2 = nameof(EffectL2);
}
