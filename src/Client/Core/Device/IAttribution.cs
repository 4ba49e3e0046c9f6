namespace Oxnyl.Client;

/// <summary>The service that knows by which advertisement a player came. Each of its answers may be empty.</summary>
public interface IAttribution
{
    void GetGoogleAdId(Action<string> answer);

    string AmazonAdId { get; }

    string DeviceId { get; }

    string ClickLabel { get; }
}
