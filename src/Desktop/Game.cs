/*
 * Sets up the game's static state from the servers and the world, then starts its core. The
 * records, web services and resources are put in place before NylGameCore.Begin. The hosts follow
 * when StartGame is raised, for which the listener stays until Dispose.
 */
using Oxnyl.Client;
using Oxnyl.Engine;

namespace Oxnyl.Desktop;

/// <summary>The game in a world, from its first scene on.</summary>
public sealed class Game : IDisposable
{
    readonly Servers _servers;
    readonly InstalledResources _installed;

    /// <exception cref="InvalidDataException">The game's data are missing or damaged.</exception>
    public Game(World world, Servers servers)
    {
        _servers = servers;
        GameTypes.Register();
        BootRecords.HeadCode = servers.Record;
        WebServices.Current = servers.Services;
        world.Bundles.Folders.Add(Path.Combine(world.Application.DataFolder, "Res"));
        InstalledResources.Current = _installed = new InstalledResources(world.Application, servers.Record);
        NylGameCore.Begin();
        NylEventTrigger.AddListener(EventTriggerType.StartGame, SetHosts);
    }

    public void Dispose()
    {
        NylEventTrigger.RemoveEvent(EventTriggerType.StartGame, SetHosts);
        _installed.Dispose();
    }

    /// <summary>
    /// A named method, so that RemoveEvent gets a delegate equal to the one that AddListener got.
    /// </summary>
    void SetHosts(object?[] args) => _servers.SetHosts();
}
