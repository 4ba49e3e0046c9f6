using Oxnyl.Client;
using Oxnyl.Engine;

namespace Oxnyl.Desktop;

/// <summary>The game in a world, from its first scene on.</summary>
public sealed class Game : IDisposable
{
    readonly Servers _servers;

    /// <exception cref="InvalidDataException">The game's data are missing or damaged.</exception>
    public Game(World world, Servers servers)
    {
        _servers = servers;
        GameTypes.Register();
        BootRecords.HeadCode = servers.Record;
        WebServices.Current = servers.Services;
        // An updated bundle stands in for the one that came with the program.
        world.Bundles.Folders.AddRange([Path.Combine(world.Application.UserFolder, "Res"), Path.Combine(world.Application.DataFolder, "Res")]);
        NylEventTrigger.AddListener(EventTriggerType.StartGame, SetHosts);
        var start = world.Bundles.Find("start")?.Load<SceneAsset>("start") ?? throw new InvalidDataException("The game's data are missing or damaged");
        world.Scenes.Load(start);
    }

    public void Dispose() => NylEventTrigger.RemoveEvent(EventTriggerType.StartGame, SetHosts);

    void SetHosts(object?[] args) => _servers.SetHosts();
}
