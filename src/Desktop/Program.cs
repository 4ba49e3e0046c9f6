/*
 * Reads the settings, starts servers and window side by side, runs the game, and returns 0, or 1
 * after an expected error.
 */
using Oxnyl.Desktop;
using Oxnyl.Engine;

try
{
    var settings = Settings.Read(args);
    var application = settings.CreateApplication();
    // The servers start while the window opens.
    var starting = Task.Run(() => new Servers(settings, application));
    using var host = new WindowHost(application, "Oxnyl", settings.Width, settings.Height);
    // GetResult throws the task's own exception, not an AggregateException, so the filter below
    // can match it.
    using var servers = starting.GetAwaiter().GetResult();
    using var game = new Game(host.World, servers);
    if (host.World.Bundles.Find("explorer_fighting")?.Load<Texture>("app_icon") is { } icon)
        WindowHost.ShowIcon(icon);
    host.Run();
    return 0;
}
catch (Exception e) when (e is FormatException or InvalidDataException or InvalidOperationException or IOException)
{
    LastWord.Say(e.Message);
    return 1;
}
