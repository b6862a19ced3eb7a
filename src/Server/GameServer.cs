using System.Collections.Concurrent;
using System.Net;
using Newtonsoft.Json.Linq;

namespace Server;

public sealed record ServerOptions
{
    /// <summary>Folder for the server's data, or null to keep everything in memory.</summary>
    public string? DataFolder { get; init; }

    /// <summary>Folder with the server's content files, or null to find it next to the program.</summary>
    public string? ContentFolder { get; init; }

    /// <summary>
    /// Address to listen on, or null for the one in the settings. An address that other devices can reach makes this a server for others,
    /// with stricter rules.
    /// </summary>
    public IPEndPoint? Listen { get; init; }

    /// <summary>Whether to add simulated players and guilds, or null for the value in the settings.</summary>
    public bool? SimulatedPlayers { get; init; }

    public TimeProvider Time { get; init; } = TimeProvider.System;

    public Action<string>? Log { get; init; }
}

/// <summary>
/// The game's server. <see cref="Start"/> runs it on separate threads and listens for connections. Tests create one, connect through memory
/// and call <see cref="Pump"/>.
/// </summary>
public sealed class GameServer : IDisposable
{
    private static readonly TimeSpan stopTimeout = TimeSpan.FromSeconds(1);

    private readonly DataFolder folder;
    private readonly Logins logins;
    private readonly OnlineServices services;
    private readonly ConcurrentQueue<MemoryLink> newLinks = new();
    private readonly List<(MemoryLink Link, Connection Connection)> memoryConnections = [];
    private readonly ConcurrentDictionary<Connection, SocketTransport> open = new();
    private Listener? listener;

    public GameServer(ServerOptions options)
    {
        Time = options.Time;
        Log = new ServerLog(options.Log);
        IsForOthers = options.Listen is { } address && !IPAddress.IsLoopback(address.Address);
        folder = new DataFolder(options.DataFolder);
        try
        {
            Settings = ServerSettings.Load(folder, IsForOthers, Log);
            if (IsForOthers && Settings.Value.HasSamples)
                throw new ServerStartException(
                    $"A server for others needs its own \"loginKey\", \"loginIv\" and \"testerCodes\" in {ServerSettings.FileName}.");
            LoginKeys = Settings.Value.LoginKeys();
            Tokens = new AccessTokens(
                folder.SecretFile(
                    "token.key",
                    key => key.Length == AccessTokens.KeyBytes,
                    () => System.Security.Cryptography.RandomNumberGenerator.GetBytes(AccessTokens.KeyBytes)),
                Time);
            Data = Database.Open(folder.FileNamed("world.db"), Time, Log);
        }
        catch
        {
            folder.Dispose();
            throw;
        }
        Content = new ServerContent(options.ContentFolder ?? ServerContent.Locate(), Log);
        Queue = new RuleQueue(Time, Log);
        Clock = new ServerClock(Data, Time);
        Accounts = new Accounts(Data, Clock);
        // Only a server that was set up for others has its own keys.
        Accounts.NoteHome(isForFriends: !Settings.Value.HasSamples);
        Calendar = new Calendar(this);
        Sessions = new Sessions(this);
        Population = new Population(this, options.SimulatedPlayers ?? Settings.Value.InventedPlayers);
        Profiles = new Profiles(this);
        Purses = new Purses(Data);
        Saves = new Saves(Data, folder, Log);
        Saves.Stored += Profiles.Update;
        Saves.Stored += Purses.Close;
        Guilds = new Guilds(this);
        Requests = new RequestTable(this);
        logins = new Logins(this);
        services = new OnlineServices(this);
        Player = new PlayerRequests(this);
        Mailbox = new Mailbox(this);
        Saves.Stored += Mailbox.RemoveCollectedLoot;
        GuildRequests = new GuildRequests(this);
        Chat = new GuildChat(this);
        Economy = new GuildEconomy(this);
        Leaderboards = new Leaderboards(this);
        Raids = new Raids(this);
        if (Population.IsOn)
            _ = new PopulationLife(this);
        Calendar.CatchUp();
        Clock.Moved += () => Sessions.SendAll(PacketType.ServerTime, Sessions.Time());
    }

    /// <summary>Whether the server accepts players on other devices. Such a server has an administrator.</summary>
    internal bool IsForOthers { get; }

    /// <summary>What a game needs to connect. Null until the server listens.</summary>
    public ServerInvitation? Invitation { get; private set; }

    /// <summary>Simulated failures, for testing.</summary>
    public Faults Faults { get; } = new();

    internal TimeProvider Time { get; }

    internal ServerLog Log { get; }

    internal WatchedFile<ServerSettings> Settings { get; }

    internal KeyPair LoginKeys { get; }

    internal AccessTokens Tokens { get; }

    internal Database Data { get; }

    internal ServerContent Content { get; }

    internal RuleQueue Queue { get; }

    internal ServerClock Clock { get; }

    internal Calendar Calendar { get; }

    internal Accounts Accounts { get; }

    internal Saves Saves { get; }

    internal Purses Purses { get; }

    internal Sessions Sessions { get; }

    internal RequestTable Requests { get; }

    internal PlayerRequests Player { get; }

    internal Population Population { get; }

    internal Profiles Profiles { get; }

    internal Guilds Guilds { get; }

    internal GuildRequests GuildRequests { get; }

    internal GuildChat Chat { get; }

    internal GuildEconomy Economy { get; }

    internal Raids Raids { get; }

    internal Mailbox Mailbox { get; }

    internal Leaderboards Leaderboards { get; }

    public static GameServer Start(ServerOptions options)
    {
        var server = new GameServer(options);
        try
        {
            server.Listen(options.Listen);
            return server;
        }
        catch
        {
            server.Dispose();
            throw;
        }
    }

    /// <summary>Adds a connection from a game in this process. The next <see cref="Pump"/> accepts it.</summary>
    public void Connect(MemoryLink link) => newLinks.Enqueue(link);

    /// <summary>Handles all pending and due work on the caller's thread.</summary>
    public void Pump()
    {
        Queue.RunDue();
        if (!Faults.Has("server", "hang"))
            while (newLinks.TryDequeue(out var link))
                Accept(link);
        foreach (var (link, connection) in memoryConnections.ToList())
        {
            while (link.TryTake(out string frame))
                Receive(connection, frame).GetAwaiter().GetResult();
            if (link.State != SocketState.Closed)
                continue;
            memoryConnections.Remove((link, connection));
            Queue.Post(() => Sessions.Leave(connection));
        }
        Queue.RunDue();
    }

    public void Dispose()
    {
        listener?.Dispose();
        foreach (var connection in open.Keys)
            Queue.Post(connection.Close);
        bool finished = Queue.Stop(stopTimeout);
        foreach (var transport in open.Values)
            transport.Drop();
        foreach (var (link, _) in memoryConnections)
            link.End(GameSocket.LostConnection);

        // If rules are still running, leave the database open for them. Transactions that they don't finish are rolled back.
        if (finished)
            Data.Dispose();
        folder.Dispose();
    }

    internal Task<JObject> AskService(string operation, JObject arguments, string? peer) =>
        Queue.Ask(() => services.Answer(operation, arguments, peer));

    /// <summary>Serves a WebSocket connection until it ends.</summary>
    internal async Task Attend(SocketTransport transport)
    {
        var connection = new Connection(this, transport);
        open[connection] = transport;
        try
        {
            await transport.Run(connection.PacketTimeout, frame => Receive(connection, frame)).ConfigureAwait(false);
        }
        finally
        {
            open.TryRemove(connection, out _);
            Queue.Post(() => Sessions.Leave(connection));
        }
    }

    private void Listen(IPEndPoint? address)
    {
        var certificate = ServerCertificate.Load(folder);
        listener = new Listener(this, certificate, address ?? Settings.Value.ListenAddress(), orAnyPort: address is null);
        var listening = listener.Address;
        string host = listening.Address.Equals(IPAddress.Any) || listening.Address.Equals(IPAddress.IPv6Any)
            ? Dns.GetHostName()
            : listening.Address.ToString();
        Invitation = new ServerInvitation(host, listening.Port, ServerCertificate.Fingerprint(certificate), LoginKeys.Key, LoginKeys.Iv);
        if (IsForOthers)
            Queue.Post(BackUpDaily);
        Queue.StartThread();
    }

    private void BackUpDaily()
    {
        Queue.Later(TimeSpan.FromDays(1), BackUpDaily);
        if (folder.FileNamed("world.db.daily") is { } copy)
            Data.CopyTo(copy);
    }

    private void Accept(MemoryLink link)
    {
        if (Faults.Has("server", "refuse"))
        {
            link.End(GameSocket.LostConnection, "The connection was refused.");
            return;
        }
        link.Open();
        memoryConnections.Add((link, new Connection(this, new MemoryTransport(link))));
    }

    /// <summary>
    /// Handles a message from a client and returns how long to wait for the next one. Reading continues only after the rules have handled
    /// the message, so a client can't flood the queue, and the keys for the next message are known.
    /// </summary>
    private async Task<TimeSpan> Receive(Connection from, string frame)
    {
        if (!from.Packets.Take())
        {
            await Queue.Ask(() => from.Refuse(ErrorPacketCode.RateLimitError, "Too many requests.")).ConfigureAwait(false);
            return from.PacketTimeout;
        }
        using var packet = IncomingPacket.Read(frame, from.Keys);
        await Queue.Ask(() => Handle(from, packet)).ConfigureAwait(false);
        return from.PacketTimeout;
    }

    private void Handle(Connection from, IncomingPacket packet)
    {
        if (from.IsClosing)
            return;
        if (Faults.Has("server", "drop"))
            from.Drop();
        else if (from.Player is null)
            logins.Handle(from, packet);
        else
            Requests.Handle(from, packet);
    }
}
