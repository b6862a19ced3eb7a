using System.Text.Json.Nodes;
using Microsoft.Extensions.Time.Testing;

namespace Server.Tests;

/// <summary>A server in memory, or over a folder that outlives a restart, with a clock that stands still.</summary>
internal sealed class TestWorld : IDisposable
{
    private readonly DirectoryInfo? folder;
    private readonly ServerOptions options;

    /// <param name="isAlone">Nobody is invented.</param>
    public TestWorld(bool onDisk = false, bool isAlone = true)
    {
        folder = onDisk ? Directory.CreateTempSubdirectory("world") : null;
        options = new ServerOptions { DataFolder = folder?.FullName, Time = Time, Log = Log.Add, InventedPlayers = !isAlone };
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
    /// Ends the server as a kill of its process would: what it has not handed to the disk by now is lost, and it gets no chance to tidy up.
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

    /// <summary>A new account, with the access token that its sign-in would have brought.</summary>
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

    /// <summary>A game that has logged in with a save.</summary>
    public TestGame Enter(string player, string? save = null)
    {
        var game = Connect();
        Assert.Equal("LoginSuccess", game.LogIn(TokenOf(player), save ?? Save(0, 1))["type"]!.ToString());
        game.Player = player;
        return game;
    }

    /// <summary>A game whose player is called so and has a hero of that power.</summary>
    public TestGame Enter(string name, uint power, int level = 10) => Enter(
        NewPlayer().Player,
        $$$"""{"playerProgressData":{"level":{{{level}}},"sessionCount":1,"saveCount":1},"playerWorldData":{},"playerAccountData":{"playerName":"{{{name}}}","lastHeroPower":{{{power}}},"maxHeroPower":{{{power}}}}}""");

    /// <summary>Lets time pass on the machine, in steps as the server would take them.</summary>
    public void Pass(TimeSpan time, TimeSpan? step = null)
    {
        for (var left = time; left > TimeSpan.Zero; left -= step ?? time)
        {
            Time.Advance(left < (step ?? time) ? left : step ?? time);
            Server.Pump();
        }
    }

    public string Say(string line) => new ServerConsole(Server).Execute(line).GetAwaiter().GetResult();

    public static string Save(long sessions, long saves, string more = "") =>
        $$"""{"playerProgressData":{"level":5,"sessionCount":{{sessions}},"saveCount":{{saves}}},"playerWorldData":{},"playerAccountData":{"playerName":"Ann"}{{more}}}""";

    public void Dispose()
    {
        Server.Dispose();
        folder?.Delete(recursive: true);
    }
}

/// <summary>A game as the wire knows it: literal texts out, trees in.</summary>
internal sealed class TestGame
{
    private readonly GameServer server;
    private readonly GameSocket socket;
    private readonly Queue<string> heard = new();
    private KeyPair keys;

    public TestGame(GameServer server)
    {
        this.server = server;
        keys = server.LoginKeys;
        socket = new MemorySocket(server.Connect);
        socket.MessageReceived += frame => heard.Enqueue(System.Text.Encoding.UTF8.GetString(frame));
        Ended = socket.Connect();
    }

    public Task Ended { get; }

    public string Player { get; set; } = "";

    /// <summary>What the last login brought.</summary>
    public string? RunToken { get; private set; }

    public bool IsOpen => socket.State == SocketState.Open;

    /// <summary>The last message as it came.</summary>
    public string LastHeard { get; private set; } = "";

    public JsonObject LogIn(string token, string? save, string? runToken = null)
    {
        string run = runToken is null ? "null" : $"\"{runToken}\"";
        var answer = Ask(
            $$$"""{"type":"Login","data":{"token":"{{{token}}}","platform":"Android","game_version":"1.0","save_data":{{{save ?? "null"}}},"reconnect_token":{{{run}}}}}""");
        if (answer["type"]!.ToString() != "LoginSuccess")
            return answer;
        RunToken = answer["data"]!["reconnect_token"]?.ToString() ?? runToken;
        keys = new KeyPair(answer["data"]!["encryption_key"]!.ToString(), answer["data"]!["encryption_iv"]!.ToString());
        return answer;
    }

    public JsonObject Save(string save) => Ask($$$"""{"type":"SaveGame","data":{"save_data":{{{save}}}}}""");

    public JsonObject Ask(string packet)
    {
        Send(packet);
        return Hear() ?? throw new InvalidOperationException($"No answer to {packet}");
    }

    /// <summary>Sends a request and gives all that came back, until the line is quiet.</summary>
    public List<Packet> Ask(PacketType type, object? record = null)
    {
        Send(PacketJson.Write(type, record));
        return HearAll();
    }

    /// <summary>The record that answers the request. What was heard before it is left behind.</summary>
    public T Get<T>(PacketType type, object? record = null) where T : PacketRecord
    {
        HearAll();
        return Ask(type, record)[0].Record<T>();
    }

    /// <summary>What the refusal says, or null when it was granted.</summary>
    public string? Refusal(PacketType type, object? record = null) =>
        Ask(type, record).Find(packet => packet.Type == PacketType.Error)?.Record<ErrorData>().Message;

    public List<Packet> HearAll()
    {
        var all = new List<Packet>();
        while (Hear() is not null)
            all.Add(PacketJson.Read(LastHeard));
        return all;
    }

    public void Send(string packet) => SendRaw(keys.Encrypt(packet));

    public void SendRaw(string frame)
    {
        _ = socket.SendText(frame);
        server.Pump();
    }

    /// <summary>The next message, or null when there is none.</summary>
    public JsonObject? Hear()
    {
        server.Pump();
        if (heard.Count == 0)
            socket.Dispatch();
        if (!heard.TryDequeue(out string? message))
            return null;
        LastHeard = keys.Decrypt(message);
        return (JsonObject)JsonNode.Parse(LastHeard)!;
    }

    public void Leave()
    {
        socket.Abort();
        server.Pump();
    }
}
