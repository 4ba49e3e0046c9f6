using Oxnyl.Client;
using Oxnyl.Desktop;
using Oxnyl.Engine;

var settings = Settings.Read(args);
GameTypes.Register();
using var host = new WindowHost(settings.CreateApplication(), "Oxnyl", settings.Width, settings.Height);
var world = host.World;
world.Bundles.Folders.Add(Path.Combine(world.Application.DataFolder, "Res"));
if (world.Bundles.Find("start")?.Load<SceneAsset>("start") is not { } start)
{
    Console.Error.WriteLine("The game's data are missing or damaged: build the project again.");
    return 1;
}
world.Scenes.Load(start);
host.Run();
return 0;
