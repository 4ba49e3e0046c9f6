namespace Oxnyl.Client;

/// <summary>No advertisement leads to a desktop.</summary>
public sealed class NoAttribution : IAttribution
{
    public string AmazonAdId => "";

    public string DeviceId => "";

    public string ClickLabel => "";

    public void GetGoogleAdId(Action<string> answer) => answer("");
}
