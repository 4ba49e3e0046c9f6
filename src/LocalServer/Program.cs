using Oxnyl.Server;

int port = args is [var text] && int.TryParse(text, out int wanted) ? wanted : 16011;
await using var server = LocalServer.Start(new ServerOptions { LoginPort = port, Log = Console.WriteLine });
Console.WriteLine($"Log in at 127.0.0.1:{server.LoginPort}. Ctrl+C ends the server.");

var end = new TaskCompletionSource();
Console.CancelKeyPress += (_, e) =>
{
    e.Cancel = true;
    end.TrySetResult();
};
await end.Task;
