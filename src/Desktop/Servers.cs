using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Server;

namespace Oxnyl.Desktop;

/// <summary>Where the game finds its servers: those that are set, and some of its own in place of the others.</summary>
public sealed class Servers : IDisposable
{
    readonly string _host, _port;

    public Servers(Settings settings, Application application, ServerOptions? options = null)
    {
        Record = BootRecords.Read<ZqGameHeadCode>(application, "HeadCode.json");
        Services = BootRecords.Read<WebServices>(application, "WebServices.json");
        (_host, _port) = settings.LoginHost.Split(':') is [var host, var port] ? (host, port) : (settings.LoginHost, "");
        if (_port.Length > 0 && !ushort.TryParse(_port, out _))
            throw new FormatException($"The port of the login server cannot be \"{_port}\"");
        if (settings.Updates.Length > 0 && !Directory.Exists(settings.Updates))
            throw new FormatException($"There is no folder \"{settings.Updates}\" with updates");
        if (_host.Length > 0 && Record.HeadCodeWebUrl.Length > 0)
            return;
        options ??= new ServerOptions();
        Local = LocalServer.Start(options with
        {
            DataFolder = application.DataFolder,
            Web = options.Web with { Version = Record.Version, Key = Record.HeadCodePassword, UpdateFolder = settings.Updates },
        });
        if (_host.Length == 0)
            (_host, _port) = ("127.0.0.1", Local.LoginPort.ToString());
        if (Record.HeadCodeWebUrl.Length == 0)
            Record.HeadCodeWebUrl = Local.Web.VersionAddress;
        if (Record.PackageUrl.Length == 0)
            Record.PackageUrl = Local.Web.Address + "/package/";
        if (Services.BehaviourUrl.Length == 0)
            Services.BehaviourUrl = Local.Web.Address + "/sign/device/behavior";
    }

    /// <summary>What came with the program, with the address of the version service.</summary>
    public ZqGameHeadCode Record { get; }

    public WebServices Services { get; }

    /// <summary>The servers within this program, if it needs any.</summary>
    public LocalServer? Local { get; }

    /// <summary>Puts the hosts into the game's table of texts, where it looks for them.</summary>
    public void SetHosts()
    {
        Set("ServerIp", _host);
        Set("ServerPort", _port);
        if (Local != null)
            Set("ExtenalIp", Local.Web.LookUpAddress);

        static void Set(string key, string value)
        {
            if (value.Length > 0 && NylConfigProvider.Dict.GetConf(key) is { } row)
                row.Chs = value;
        }
    }

    public void Dispose() => Local?.DisposeAsync().AsTask().Wait();
}
