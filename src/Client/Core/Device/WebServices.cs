using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Where the web services are that the game speaks to besides its servers, and what they share with it. An empty address is never asked.</summary>
public sealed class WebServices
{
    static WebServices? _current;

    /// <summary>The record "WebServices.json" of the program's data, unless whoever starts the game has put another in its place.</summary>
    public static WebServices Current
    {
        get => _current ??= BootRecords.Read<WebServices>(World.Current.Application, "WebServices.json");
        set => _current = value;
    }

    /// <summary>Enters the signature of every signed request, and is never sent.</summary>
    public string RequestSecret { get; set; } = "";

    /// <summary>Takes reports of installations and starts.</summary>
    public string BehaviourUrl { get; set; } = "";

    /// <summary>Hears once by which advertisement a player came.</summary>
    public string AttributionUrl { get; set; } = "";

    public string AttributionAccount { get; set; } = "";

    /// <summary>Answers with a text that holds the caller's address.</summary>
    public string AddressEchoUrl { get; set; } = "";

    /// <summary>Tells the city of an address.</summary>
    public string CityUrl { get; set; } = "";

    public string CityKey { get; set; } = "";

    /// <summary>Asked when the first does not know. It ends where the address follows.</summary>
    public string SecondCityUrl { get; set; } = "";
}
