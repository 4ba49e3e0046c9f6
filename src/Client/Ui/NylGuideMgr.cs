namespace Oxnyl.Client;

/// <summary>Leads new players step by step.</summary>
public sealed class NylGuideMgr
{
    public void OnLateUpdate() { }
}
