using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Server;
using World = Oxnyl.Engine.World;

namespace Oxnyl.Desktop;

/// <summary>The game in a world, with servers of its own in place of those that are not set.</summary>
public sealed class Game : IDisposable
{
    readonly string _host;
    readonly string _port;

    /// <exception cref="InvalidDataException">The game's data are missing or damaged.</exception>
    public Game(World world, Settings settings, ServerOptions? serverOptions = null)
    {
        GameTypes.Register();
        var record = BootRecords.HeadCode = BootRecords.Read<ZqGameHeadCode>(world.Application, "HeadCode.json");
        (_host, _port) = settings.LoginHost.Split(':') is [var host, var port] ? (host, port) : (settings.LoginHost, "");
        if (settings.LoginHost.Length == 0 || record.HeadCodeWebUrl.Length == 0)
        {
            serverOptions ??= new ServerOptions();
            Server = LocalServer.Start(serverOptions with
            {
                Web = serverOptions.Web with { Version = record.Version, Key = record.HeadCodePassword, UpdateFolder = settings.Updates },
            });
            if (settings.LoginHost.Length == 0)
                (_host, _port) = ("127.0.0.1", Server.LoginPort.ToString());
            if (record.HeadCodeWebUrl.Length == 0)
                record.HeadCodeWebUrl = Server.Web.VersionAddress;
        }
        // An updated bundle stands in for the one that came with the program.
        world.Bundles.Folders.AddRange([Path.Combine(world.Application.UserFolder, "Res"), Path.Combine(world.Application.DataFolder, "Res")]);
        NylEventTrigger.AddListener(EventTriggerType.StartGame, SetHosts);
        var start = world.Bundles.Find("start")?.Load<SceneAsset>("start") ?? throw new InvalidDataException("The game's data are missing or damaged");
        world.Scenes.Load(start);
    }

    /// <summary>The servers within this program, if it needs any.</summary>
    public LocalServer? Server { get; }

    public void Dispose()
    {
        NylEventTrigger.RemoveEvent(EventTriggerType.StartGame, SetHosts);
        Server?.DisposeAsync().AsTask().Wait();
    }

    /// <summary>The game takes its hosts from its table of texts.</summary>
    void SetHosts(object?[] args)
    {
        Set("ServerIp", _host);
        Set("ServerPort", _port);
        if (Server != null)
            Set("ExtenalIp", Server.Web.LookUpAddress);

        static void Set(string key, string value)
        {
            if (value.Length > 0 && NylConfigProvider.Dict.GetConf(key) is { } row)
                row.Chs = value;
        }
    }
}
