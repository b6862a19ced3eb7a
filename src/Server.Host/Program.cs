// Runs the game server as a separate program, for players on other computers.
using System.Net;
using Server;

const int defaultPort = 9002;
string? address = ValueOf("--listen");
string? folder = ValueOf("--data");
if (address is null || string.IsNullOrEmpty(folder) || !TryReadAddress(address, out var listen))
{
    Console.Error.WriteLine("Usage: Server.Host --listen ADDRESS[:PORT] --data DIR");
    return 2;
}

try
{
    using var server = GameServer.Start(new ServerOptions { DataFolder = folder, Listen = listen, Log = Console.Error.WriteLine });
    Console.WriteLine("Other players can join if they start the game with this option:");
    Console.WriteLine($"    --server \"{server.Invitation}\"");
    Console.WriteLine("Type \"help\" for a list of commands, or \"stop\" to stop the server.");

    using var stopped = new ManualResetEventSlim();
    Console.CancelKeyPress += (_, pressed) =>
    {
        pressed.Cancel = true;
        stopped.Set();
    };
    using var termination = System.Runtime.InteropServices.PosixSignalRegistration.Create(
        System.Runtime.InteropServices.PosixSignal.SIGTERM,
        signal =>
        {
            signal.Cancel = true;
            stopped.Set();
        });
    var console = new ServerConsole(server);
    _ = Task.Run(async () =>
    {
        // Without a terminal the input ends immediately, but the server keeps running.
        while (await Console.In.ReadLineAsync() is { } line)
        {
            if (line.Trim() == "stop")
            {
                stopped.Set();
                return;
            }
            Console.WriteLine(await console.Execute(line));
        }
    });
    stopped.Wait();
    return 0;
}
catch (ServerStartException e)
{
    Console.Error.WriteLine(e.Message);
    return 1;
}
catch (Exception e) when (e is IOException or UnauthorizedAccessException)
{
    Console.Error.WriteLine($"The server can't write to the folder {folder}: {e.Message}");
    return 1;
}

string? ValueOf(string option)
{
    int at = Array.IndexOf(args, option);
    return at >= 0 && at + 1 < args.Length ? args[at + 1] : null;
}

static bool TryReadAddress(string text, out IPEndPoint address)
{
    bool read = IPEndPoint.TryParse(text, out var parsed);
    address = parsed is { Port: 0 } ? new IPEndPoint(parsed.Address, defaultPort) : parsed ?? new IPEndPoint(IPAddress.Loopback, defaultPort);
    return read;
}
