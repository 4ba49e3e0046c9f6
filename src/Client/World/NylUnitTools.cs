namespace Oxnyl.Client;

/// <summary>The events of single units.</summary>
public static class NylUnitTools
{
    public static void OnInit() { }
}
