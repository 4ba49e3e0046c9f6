using Oxnyl.Client;
using Oxnyl.Engine;

namespace Oxnyl.Desktop;

/// <summary>The game in a world, from its first scene on.</summary>
public sealed class Game : IDisposable
{
    readonly Servers _servers;

    /// <exception cref="InvalidDataException">The game's data are missing or damaged.</exception>
    /// <exception cref="IOException">Updates that do not fit cannot be deleted.</exception>
    public Game(World world, Servers servers)
    {
        _servers = servers;
        GameTypes.Register();
        BootRecords.HeadCode = servers.Record;
        WebServices.Current = servers.Services;
        world.Bundles.Folders.Add(Path.Combine(world.Application.DataFolder, "Res"));
        var installed = InstalledResources.Current = new InstalledResources(world.Application, servers.Record);
        // While another copy updates, the launcher comes as it is packaged, and waits.
        using (var turn = installed.TryTakeTurn())
        {
            if (turn != null)
                installed.Use(world.Bundles);
        }
        NylEventTrigger.AddListener(EventTriggerType.StartGame, SetHosts);
        var start = world.Bundles.Find("start")?.Load<SceneAsset>("start") ?? throw new InvalidDataException("The game's data are missing or damaged");
        world.Scenes.Load(start);
    }

    public void Dispose() => NylEventTrigger.RemoveEvent(EventTriggerType.StartGame, SetHosts);

    void SetHosts(object?[] args) => _servers.SetHosts();
}
