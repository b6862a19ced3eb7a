using System.Text.Json.Nodes;
using Microsoft.Extensions.Time.Testing;

namespace Server.Tests;

/// <summary>
/// A server for tests. It runs without a network, in memory or with a temporary folder. Time passes only when the test says so.
/// </summary>
internal sealed class TestWorld : IDisposable
{
    private readonly DirectoryInfo? folder;
    private readonly ServerOptions options;

    /// <param name="isAlone">Whether there are no simulated players.</param>
    public TestWorld(bool onDisk = false, bool isAlone = true)
    {
        folder = onDisk ? Directory.CreateTempSubdirectory("world") : null;
        options = new ServerOptions { DataFolder = folder?.FullName, Time = Time, Log = Log.Add, SimulatedPlayers = !isAlone };
        Server = new GameServer(options);
    }

    public FakeTimeProvider Time { get; } = new(new DateTimeOffset(2026, 1, 1, 12, 0, 0, TimeSpan.Zero));

    public List<string> Log { get; } = [];

    public GameServer Server { get; private set; }

    public string Folder => folder!.FullName;

    public void Restart(Action? meanwhile = null)
    {
        Server.Dispose();
        meanwhile?.Invoke();
        Server = new GameServer(options);
    }

    /// <summary>
    /// Restarts the server as if its process had been killed. Data that hasn't been written yet is lost, and the server can't clean up.
    /// </summary>
    public void Kill()
    {
        string[] files = [.. Directory.GetFiles(Folder, "world.db*").Where(file => !file.EndsWith("-shm"))];
        foreach (string file in files)
            File.Copy(file, file + ".killed");
        Restart(() =>
        {
            foreach (string file in Directory.GetFiles(Folder, "world.db*").Where(file => !file.EndsWith(".killed")))
                File.Delete(file);
            foreach (string file in files)
                File.Move(file + ".killed", file);
        });
    }

    /// <summary>Creates an account and signs in to it. Returns its id and an access token.</summary>
    public (string Player, string Token) NewPlayer()
    {
        string player = Server.Accounts.Create().Player;
        return (player, TokenOf(player));
    }

    public string TokenOf(string player) => Server.Tokens.Issue(player);

    public TestGame Connect()
    {
        var game = new TestGame(Server);
        Server.Pump();
        return game;
    }

    /// <summary>Connects a game and logs in with a save.</summary>
    public TestGame LogIn(string player, string? save = null)
    {
        var game = Connect();
        Assert.Equal("LoginSuccess", game.LogIn(TokenOf(player), save ?? Save(0, 1))["type"]!.ToString());
        game.Player = player;
        return game;
    }

    /// <summary>Creates an account and logs in with a save that contains this player name and hero power.</summary>
    public TestGame LogIn(string name, uint power, int level = 10) => LogIn(
        NewPlayer().Player,
        $$$"""{"playerProgressData":{"level":{{{level}}},"sessionCount":1,"saveCount":1},"playerWorldData":{},"playerAccountData":{"playerName":"{{{name}}}","lastHeroPower":{{{power}}},"maxHeroPower":{{{power}}}}}""");

    /// <summary>Lets time pass, and runs the server after each step.</summary>
    public void Pass(TimeSpan time, TimeSpan? step = null)
    {
        for (var remaining = time; remaining > TimeSpan.Zero; remaining -= step ?? time)
        {
            Time.Advance(remaining < (step ?? time) ? remaining : step ?? time);
            Server.Pump();
        }
    }

    /// <summary>Executes a command on the server's console and returns its output.</summary>
    public string Execute(string line) => new ServerConsole(Server).Execute(line).GetAwaiter().GetResult();

    public static string Save(long sessions, long saves, string more = "") =>
        $$"""{"playerProgressData":{"level":5,"sessionCount":{{sessions}},"saveCount":{{saves}}},"playerWorldData":{},"playerAccountData":{"playerName":"Ann"}{{more}}}""";

    public void Dispose()
    {
        Server.Dispose();
        folder?.Delete(recursive: true);
    }
}

/// <summary>A game that is connected to the test server. Tests can make it send literal JSON, in order to check the exact format.</summary>
internal sealed class TestGame
{
    private readonly GameServer server;
    private readonly GameSocket socket;
    private readonly Queue<string> received = new();
    private KeyPair keys;

    public TestGame(GameServer server)
    {
        this.server = server;
        keys = server.LoginKeys;
        socket = new MemorySocket(server.Connect);
        socket.MessageReceived += frame => received.Enqueue(System.Text.Encoding.UTF8.GetString(frame));
        Ended = socket.Connect();
    }

    public Task Ended { get; }

    public string Player { get; set; } = "";

    /// <summary>Reconnect token from the last login.</summary>
    public string? ReconnectToken { get; private set; }

    public bool IsOpen => socket.State == SocketState.Open;

    /// <summary>JSON of the last received message.</summary>
    public string LastReceived { get; private set; } = "";

    public JsonObject LogIn(string token, string? save, string? reconnectToken = null)
    {
        string tokenJson = reconnectToken is null ? "null" : $"\"{reconnectToken}\"";
        var answer = Ask(
            $$$"""{"type":"Login","data":{"token":"{{{token}}}","platform":"Android","game_version":"1.0","save_data":{{{save ?? "null"}}},"reconnect_token":{{{tokenJson}}}}}""");
        if (answer["type"]!.ToString() != "LoginSuccess")
            return answer;
        ReconnectToken = answer["data"]!["reconnect_token"]?.ToString() ?? reconnectToken;
        keys = new KeyPair(answer["data"]!["encryption_key"]!.ToString(), answer["data"]!["encryption_iv"]!.ToString());
        return answer;
    }

    public JsonObject Save(string save) => Ask($$$"""{"type":"SaveGame","data":{"save_data":{{{save}}}}}""");

    public JsonObject Ask(string packet)
    {
        Send(packet);
        return Receive() ?? throw new InvalidOperationException($"No answer to {packet}");
    }

    /// <summary>Sends a request and returns all messages that the game receives then.</summary>
    public List<Packet> Ask(PacketType type, object? record = null)
    {
        Send(PacketJson.Write(type, record));
        return ReceiveAll();
    }

    /// <summary>Sends a request and returns the data of the answer. Discards messages that were sent before.</summary>
    public T Get<T>(PacketType type, object? record = null) where T : PacketRecord
    {
        ReceiveAll();
        return Ask(type, record)[0].Record<T>();
    }

    /// <summary>Sends a request and returns the server's error message, or null if there is none.</summary>
    public string? Refusal(PacketType type, object? record = null) =>
        Ask(type, record).Find(packet => packet.Type == PacketType.Error)?.Record<ErrorData>().Message;

    public List<Packet> ReceiveAll()
    {
        var all = new List<Packet>();
        while (Receive() is not null)
            all.Add(PacketJson.Read(LastReceived));
        return all;
    }

    public void Send(string packet) => SendRaw(keys.Encrypt(packet));

    public void SendRaw(string frame)
    {
        _ = socket.SendText(frame);
        server.Pump();
    }

    /// <summary>Returns the next message, or null if there is none.</summary>
    public JsonObject? Receive()
    {
        server.Pump();
        if (received.Count == 0)
            socket.Dispatch();
        if (!received.TryDequeue(out string? message))
            return null;
        LastReceived = keys.Decrypt(message);
        return (JsonObject)JsonNode.Parse(LastReceived)!;
    }

    public void Disconnect()
    {
        socket.Abort();
        server.Pump();
    }
}
