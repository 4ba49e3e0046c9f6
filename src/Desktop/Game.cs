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
        SceneAsset? start;
        // While another copy updates, the launcher comes as it is packaged, and waits.
        using (var turn = installed.TryTakeTurn())
        {
            if (turn != null)
                installed.Use(world.Bundles);
            start = LoadLauncher();
            // An update that breaks the launcher could never be mended by the next one.
            if (start == null && turn != null)
            {
                world.Bundles.CloseAll(destroyAssets: false);
                installed.Drop();
                start = LoadLauncher();
            }
        }
        if (start == null)
            throw new InvalidDataException("The game's data are missing or damaged");
        NylEventTrigger.AddListener(EventTriggerType.StartGame, SetHosts);
        world.Scenes.Load(start);

        SceneAsset? LoadLauncher() => world.Bundles.Find("start")?.Load<SceneAsset>("start");
    }

    public void Dispose() => NylEventTrigger.RemoveEvent(EventTriggerType.StartGame, SetHosts);

    void SetHosts(object?[] args) => _servers.SetHosts();
}
