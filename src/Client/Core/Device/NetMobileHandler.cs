using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The client's bridge to the device that it runs on: who it is, and the logins that lean on it.</summary>
public sealed partial class NetMobileHandler : Component
{
    const string IdentifierKey = "DeviceIdentifier";

    /// <summary>The engine's own identifier.</summary>
    const int EngineIdentifier = 8;

    /// <summary>Logs in the visitor of this device, so it is kept like a password and never logged.</summary>
    public string Identifier { get; private set; } = "00000000";

    /// <summary>The kind of the identifier.</summary>
    public int DeviceType { get; private set; }

    /// <summary>The way by which this client was distributed.</summary>
    public int Channel { get; set; }

    public int Platform => 2;

    protected override void OnCreated()
    {
        var store = World.Current.Application.Protected;
        if (store.Get(IdentifierKey).Length == 0)
            store.Set(IdentifierKey, Guid.NewGuid().ToString());
        (Identifier, DeviceType) = (store.Get(IdentifierKey), EngineIdentifier);
    }
}
