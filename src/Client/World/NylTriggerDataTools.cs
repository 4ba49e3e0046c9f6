namespace Oxnyl.Client;

/// <summary>The actions that scene triggers know by name.</summary>
public static class NylTriggerDataTools
{
    public static void OnInit() { }
}
