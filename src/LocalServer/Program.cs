using System.Net.Sockets;
using Oxnyl.Server;

ushort port = 16011;
if (args.Length > 1 || args is [var text] && !ushort.TryParse(text, out port))
{
    Console.Error.WriteLine("The server takes one argument: the port where clients log in, or 0 for any free one.");
    return 1;
}
LocalServer server;
try
{
    server = LocalServer.Start(new ServerOptions { LoginPort = port, Log = Console.WriteLine });
}
catch (SocketException e)
{
    Console.Error.WriteLine($"The server cannot listen on port {port}: {e.Message}. Name another port, or 0 for any free one.");
    return 1;
}
Console.WriteLine($"Log in at 127.0.0.1:{server.LoginPort}. Ctrl+C ends the server.");

var end = new TaskCompletionSource();
Console.CancelKeyPress += (_, e) =>
{
    e.Cancel = true;
    end.TrySetResult();
};
await end.Task;
await server.DisposeAsync();
return 0;
