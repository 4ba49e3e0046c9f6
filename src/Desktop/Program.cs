using Oxnyl.Desktop;
using Oxnyl.Engine;

try
{
    var settings = Settings.Read(args);
    using var host = new WindowHost(settings.CreateApplication(), "Oxnyl", settings.Width, settings.Height);
    using var game = new Game(host.World, settings);
    host.Run();
    return 0;
}
catch (Exception e) when (e is FormatException or InvalidDataException or InvalidOperationException)
{
    Console.Error.WriteLine(e.Message);
    return 1;
}
