using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// The client's bridge to the device that it runs on: who it is, the logins that lean on it, what it shares and pays, and its reports. The device
/// answers by calling the methods named after what has happened.
/// </summary>
public sealed partial class NetMobileHandler : Component
{
    const string InstallKey = "InitialInstallationGame";
    const string IdentifierKey = "DeviceIdentifier";

    /// <summary>What devices answer whose owner wants to be unknown: it would make them all one visitor.</summary>
    const string invalidGpsId = "00000000-0000-0000-0000-000000000000";

    const string NoIdentifier = "00000000";

    /// <summary>Stands in the log for an identifier or a code: each logs its owner in.</summary>
    const string Masked = "***";

    bool IsActivated;

    /// <summary>The device and the attribution service, which tests and other systems replace.</summary>
    public static IHostActivity androidTools { get; set; } = new DesktopActivity();

    public static IAttribution Attribution { get; set; } = new NoAttribution();

    /// <summary>The game's icon for the cards that are shared.</summary>
    public byte[] appIconBytes { get; private set; } = [];

    public byte[] shareIconBytes { get; set; } = [];

    public string ShareImgPath { get; private set; } = "";

    /// <summary>Logs in the visitor of this device, so it is kept like a password and never logged.</summary>
    public string Identifier { get; private set; } = NoIdentifier;

    public DeviceIdentifier DeviceType { get; private set; }

    /// <summary>A login code is being handled: further ones are ignored.</summary>
    public bool Handler { get; set; }

    /// <summary>The way by which this client was distributed.</summary>
    public int Channel { get; set; }

    public int Platform => 2;

    static ZqGameHeadCode headCode => BootRecords.HeadCode;

    static string UserFolder => World.Current.Application.UserFolder;

    /// <summary>The game starts.</summary>
    public void OnInit()
    {
        ShareImgPath = UserFolder + "/share_icon.png";
        Channel = NylGameCore.Instance!.NetGameHead.Channel;
        NylIpConfig.GetExtenalIpAddress();
        NylSingle.GetSingle<NylExplorerMgr>()!.Load<Texture>(ZqResPath.App_Icon, icon => appIconBytes = icon.OrNone()?.ToPng() ?? []);
    }

    /// <summary>The device's own code, when it has one.</summary>
    [ForOthers]
    public string GetIdentifier() => androidTools.CallText("GetIMEICode") is { Length: > 0 } code ? code : NoIdentifier;

    public bool CheckInitialInstallation() => World.Current.Application.Preferences.GetInt(InstallKey) == 0;

    /// <summary>The device has learnt an identifier of its maker's. That of the advertisements is better.</summary>
    [ForOthers]
    public void GetAndroidOAID(string code)
    {
        if (DeviceType == DeviceIdentifier.Google || code.Length == 0)
            return;
        (Identifier, DeviceType) = (code, DeviceIdentifier.Maker);
        OnSendInitial(1);
        Log.Info("GetAndroidOAID--->" + Masked);
    }

    protected override void OnCreated() => Activate();

    static bool IsKnown(string identifier) => identifier.Length > 0 && identifier != invalidGpsId;

    void Activate()
    {
        if (IsActivated)
            return;
        IsActivated = true;
        androidTools.Call("OnScreenAdaptation");
        androidTools.Call("GetIMEICode", Channel);
        Attribution.GetGoogleAdId(ChooseIdentifier);
    }

    void ChooseIdentifier(string googleAdId)
    {
        if (IsKnown(googleAdId))
        {
            (Identifier, DeviceType) = (googleAdId, DeviceIdentifier.Google);
            NylSingle.GetSingle<ADChannelInit>()!.Init(googleAdId);
        }
        else if (DeviceType != DeviceIdentifier.Google)
            (Identifier, DeviceType) = NextBest();
        Log.Info($"GetIdentifierAndDeviceType:Identifier{Masked},DeviceType{(int)DeviceType}");
        if (CheckInitialInstallation())
        {
            OnSendInitial(10);
            World.Current.Application.Preferences.Set(InstallKey, 1);
        }
        OnSendInitial(1);
    }

    static (string, DeviceIdentifier) NextBest()
    {
        if (IsKnown(Attribution.AmazonAdId))
            return (Attribution.AmazonAdId, DeviceIdentifier.Amazon);
        return IsKnown(Attribution.DeviceId) ? (Attribution.DeviceId, DeviceIdentifier.Attribution) : (OwnIdentifier(), DeviceIdentifier.Engine);
    }

    /// <summary>Made up once for this player of this machine.</summary>
    static string OwnIdentifier()
    {
        var store = World.Current.Application.Protected;
        if (store.Get(IdentifierKey).Length == 0)
            store.Set(IdentifierKey, Guid.NewGuid().ToString());
        return store.Get(IdentifierKey);
    }
}

/// <summary>By what a device is known, as the servers number it.</summary>
public enum DeviceIdentifier
{
    None = 0,
    Google = 3,
    Amazon = 4,
    Maker = 5,
    Attribution = 6,
    Engine = 8,
}
