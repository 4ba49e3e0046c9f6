/*
 * Reads the port and the optional last word "contrary", starts the server and keeps it running
 * until Ctrl+C; bad arguments or a failed start end with code 1.
 */
using System.Net.Sockets;
using Oxnyl.Server;

ushort port = 16011;
bool isContrary = args is [.., "contrary"];
if (isContrary)
    args = args[..^1];
// Without an argument the port stays 16011; ushort limits a given one to 0 through 65535.
if (args.Length > 1 || args is [var text] && !ushort.TryParse(text, out port))
{
    Console.Error.WriteLine("""
        The server takes the port where clients log in, or 0 for any free one.
        "contrary" behind it has the server refuse now and then, and answer in another order.
        """);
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
if (isContrary)
    Contrariness.Begin(server.World);
Console.WriteLine($"Log in at 127.0.0.1:{server.LoginPort}. Ctrl+C ends the server.");

var end = new TaskCompletionSource();
Console.CancelKeyPress += (_, e) =>
{
    // Keeps the process alive, so that the server is still disposed below.
    e.Cancel = true;
    end.TrySetResult();
};
await end.Task;
await server.DisposeAsync();
return 0;
