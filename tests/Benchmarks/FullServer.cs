using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Text;
using Protocol;
using Server;

namespace Benchmarks;

/// <summary>
/// Measures a server with 200 games, which runs in a separate process and stores its data on the disk. All players are in guilds, fight in raids, chat,
/// contribute and view leaderboards. Their pings show how long the server needs to answer. Then the server is killed and started again while everybody
/// continues to play. At the end, its data is compared with what the games have sent.
/// </summary>
internal static class FullServer
{
    private const int Games = 200, GuildSize = 20, QuietSeconds = 10, Seconds = 30, SecondsBeforeKill = 5, SecondsAfterKill = 15;

    /// <summary>
    /// 99% of the pings may take at most <see cref="MaxTimes"/> times as long as on the idle server, or <see cref="AcceptablePing"/> milliseconds if that is
    /// more.
    /// </summary>
    private const double MaxTimes = 10, AcceptablePing = 100;

    public static int Run() => RunAsync().GetAwaiter().GetResult();

    private static async Task<int> RunAsync()
    {
        var folder = Directory.CreateTempSubdirectory("full-server");
        var options = new ServerOptions { DataFolder = folder.FullName, Log = Console.Error.WriteLine };
        Host? host = null;
        try
        {
            Player[] players;
            using (var world = new GameServer(options))
            {
                players = [.. Enumerable.Range(0, Games).Select(number => new Player(world, number))];
                foreach (var guild in players.Chunk(GuildSize))
                    CreateGuild(world, guild);
            }
            host = await Host.Start(folder.FullName);
            await All(player => player.LogIn(host.Invitation));

            // Measure the idle server first, because other programs also cause delays.
            await All(player => player.Play(TimeSpan.FromSeconds(QuietSeconds), pingsOnly: true));
            double quiet = PingPercentile(players);
            players.ToList().ForEach(player => player.Pings.Clear());

            await All(player => player.JoinRaid());
            var (watch, processor) = (Stopwatch.StartNew(), host.ProcessorTime);
            await All(player => player.Play(TimeSpan.FromSeconds(Seconds)));
            double busy = PingPercentile(players), most = Math.Max(AcceptablePing, MaxTimes * quiet);
            Console.WriteLine($"{Games} games, {players.Sum(player => player.Sent) / watch.Elapsed.TotalSeconds:F0} requests and "
                + $"{players.Sum(player => player.Received) / watch.Elapsed.TotalSeconds:F0} messages a second");
            Console.WriteLine($"processor          {(host.ProcessorTime - processor) / watch.Elapsed:F1} cores");
            Console.WriteLine($"99 of 100 pings    answered within {busy:F0} ms (at most {most:F0}), {quiet:F0} on the quiet server");

            var playing = All(player => player.Play(TimeSpan.FromSeconds(SecondsBeforeKill + SecondsAfterKill)));
            await Task.Delay(TimeSpan.FromSeconds(SecondsBeforeKill));
            host.Kill();
            watch.Restart();
            host = await Host.Start(folder.FullName, host.Invitation.Port);
            Console.WriteLine($"killed             and back after {watch.Elapsed.TotalSeconds:F1} s");
            await playing;
            await All(player => player.WaitForServer());
            host.Kill();

            using var storedWorld = new GameServer(options);
            bool isGood = busy <= most && players.All(player => player.IsLoggedIn);
            isGood &= Check("damage", player => player.Damage, player => Number("SELECT damage FROM raider WHERE player = $1", player.Id));
            isGood &= Check("contributions", player => player.Contributions, player => storedWorld.Economy.GivenBy(player.Id));
            isGood &= Check("chat messages", player => player.Chat, player => player.OwnMessages);
            isGood &= Check(
                "best scores", player => player.Scores, player => Number("SELECT score FROM score WHERE id = $1 AND board = 0 AND period = 0", player.Id));
            isGood &= players.Select(player => player.Raid).Distinct().All(raid =>
                Number("SELECT max_hp - hp FROM raid WHERE id = $1", raid) == Number("SELECT sum(damage) FROM raider WHERE raid = $1", raid));
            Console.WriteLine(isGood ? "good" : "TOO MUCH");
            return isGood ? 0 : 1;

            long Number(string sql, string id) => storedWorld.Data.First(sql, row => row.GetInt64(0), id);

            bool Check(string what, Func<Player, Tally> tally, Func<Player, long> stored)
            {
                int wrongCount = players.Count(player => !tally(player).Allows(stored(player)));
                Console.WriteLine($"{what,-18} {players.Sum(player => tally(player).Sent)} sent, {players.Sum(stored)} stored, "
                    + $"{players.Sum(player => tally(player).Unconfirmed)} unanswered at the kill: "
                    + $"{(wrongCount == 0 ? "nothing lost, nothing twice" : $"WRONG for {wrongCount} players")}");
                return wrongCount == 0;
            }

            Task All(Func<Player, Task> action) => Task.WhenAll(players.Select(action));
        }
        finally
        {
            host?.Kill();
            folder.Delete(recursive: true);
        }
    }

    private static double PingPercentile(Player[] players)
    {
        double[] pings = [.. players.SelectMany(player => player.Pings).Order()];
        return pings[pings.Length * 99 / 100];
    }

    private static void CreateGuild(GameServer world, Player[] players) => world.Data.Transaction(() =>
    {
        string id = Secrets.Text(12);
        world.Guilds.Add(new Guild { Id = id, Name = id, Tag = id[..4] });
        foreach (var player in players)
            world.Guilds.Join(id, player.Id, player == players[0] ? PlayerGuildRank.Master : PlayerGuildRank.Member);
        world.Raids.Start(world.Guilds.MemberOf(players[0].Id)!, 1);
        foreach (var player in players)
            player.Raid = world.Raids.Today(id)!.Id;
    });

    /// <summary>A server in a separate process.</summary>
    private sealed class Host(Process process, ServerInvitation invitation)
    {
        public ServerInvitation Invitation => invitation;

        public TimeSpan ProcessorTime
        {
            get
            {
                process.Refresh();
                return process.TotalProcessorTime;
            }
        }

        public static async Task<Host> Start(string folder, int? port = null)
        {
            string program = Path.Combine(AppContext.BaseDirectory, "Server.Host.dll");
            var process = Process.Start(new ProcessStartInfo("dotnet", [program, "--listen", $"127.0.0.1:{port ?? FreePort()}", "--data", folder])
            {
                RedirectStandardInput = true,
                RedirectStandardOutput = true,
            })!;
            while (await process.StandardOutput.ReadLineAsync() is { } line)
                if (line.Split('"') is [_, var text, _] && ServerInvitation.TryParse(text, out var invitation))
                    return new Host(process, invitation);
            throw new InvalidOperationException("The server did not start.");
        }

        public void Kill()
        {
            process.Kill();
            process.WaitForExit();
        }

        private static int FreePort()
        {
            using var listener = new TcpListener(IPAddress.Loopback, 0);
            listener.Start();
            return ((IPEndPoint)listener.LocalEndpoint).Port;
        }
    }

    /// <summary>
    /// Counts what a game has sent, and how much of it was unconfirmed when the connection was lost. The server may or may not have stored that part.
    /// </summary>
    private sealed class Tally
    {
        public long Sent { get; set; }

        public long Confirmed { get; set; }

        public long Unconfirmed { get; private set; }

        public void OnConnectionLost() => Unconfirmed = Sent - Confirmed;

        public bool Allows(long stored) => stored <= Sent && stored >= Sent - Unconfirmed;
    }

    private sealed class Player
    {
        private const int Hit = 1000;

        private static readonly CurrencyType[] currencies =
        [
            CurrencyType.Gold, CurrencyType.Gem, CurrencyType.ForgingDust, CurrencyType.Stone, CurrencyType.Oak
        ];

        private readonly Random random;
        private readonly string token;
        private readonly KeyPair loginKeys;
        private readonly HashSet<string> messageIds = [], messages = [];
        private TlsSocket? socket;
        private KeyPair keys;
        private string? reconnectToken;
        private long pingedAt, triedAt;

        public Player(GameServer world, int number)
        {
            Id = world.Accounts.Create().Player;
            random = new Random(number);
            keys = loginKeys = world.LoginKeys;
            world.Profiles.Ensure(Id);
            token = world.Tokens.Issue(Id);
        }

        public string Id { get; }

        public string Raid { get; set; } = "";

        public int Sent { get; private set; }

        public int Received { get; private set; }

        public List<double> Pings { get; } = [];

        public Tally Damage { get; } = new();

        public Tally Contributions { get; } = new();

        public Tally Chat { get; } = new();

        public Tally Scores { get; } = new();

        /// <summary>Number of the player's chat messages that the server has sent back, or -1 if one of them had two different ids.</summary>
        public int OwnMessages => messageIds.Count == messages.Count ? messages.Count : -1;

        public bool IsLoggedIn { get; private set; }

        public async Task LogIn(ServerInvitation invitation)
        {
            socket = new TlsSocket(invitation);
            socket.MessageReceived += Receive;
            socket.Opened += () => _ = Send(PacketType.Login, new LoginData { Token = token, GameVersion = "1.0", ReconnectToken = reconnectToken });
            socket.Closed += _ => OnClosed();
            while (!IsLoggedIn)
                await Wait(0.05);
        }

        public async Task JoinRaid()
        {
            await Send(PacketType.JoinGuildRaid, new JoinGuildRaidData { RaidId = Raid, MaxHp = 1000 });
            await Wait(1);
        }

        public async Task Play(TimeSpan time, bool pingsOnly = false)
        {
            // Players don't all start at the same moment.
            await Wait(random.NextDouble() * 3);
            long began = Stopwatch.GetTimestamp();
            for (int beat = random.Next(80); Stopwatch.GetElapsedTime(began) < time; beat++)
            {
                await Wait(0.125);
                if (!IsLoggedIn)
                    continue;
                if (beat % 8 == 0 && pingedAt == 0)
                {
                    pingedAt = Stopwatch.GetTimestamp();
                    await Send(PacketType.GetServerTime, new GetServerTimeData());
                }
                if (pingsOnly)
                    continue;
                Damage.Sent += Hit;
                await Send(PacketType.UpdatePlayerGuildRaidStatus, new UpdatePlayerGuildRaidStatusData { DamageDone = Hit, Hp = 900 });
                if (beat % 40 == 1)
                    await Send(PacketType.GuildChatMessage, new GuildChatMessageData { Message = $"Almost there! {++Chat.Sent}" });
                if (beat % 40 == 11)
                    await Send(
                        PacketType.SendGuildContribution,
                        new SendGuildContributionData { ContributionCurrency = currencies[Contributions.Sent++ % currencies.Length] });
                if (beat % 80 == 21)
                    await Send(
                        PacketType.ViewLeaderboard, new ViewLeaderboardData { LeaderboardId = "PlayerEternalRiftLevel", Period = LeaderboardPeriod.Weekly });
                if (beat % 80 == 31)
                    await Send(PacketType.AddLeaderboardScore, new LeaderBoardUpdateData { LeaderboardId = "PlayerEternalRiftLevel", Score = ++Scores.Sent });
                if (beat % 80 == 51)
                    await Send(PacketType.SpendGems, new SpendGemsData { Amount = 10 });
            }
        }

        /// <summary>Gives the server time to store the last hits, which it does every 0.2 seconds.</summary>
        public Task WaitForServer() => Wait(2);

        private async Task Wait(double seconds)
        {
            for (long began = Stopwatch.GetTimestamp(); Stopwatch.GetElapsedTime(began).TotalSeconds < seconds; socket!.Dispatch())
            {
                if (socket!.State == SocketState.Closed && !IsLoggedIn && (triedAt == 0 || Stopwatch.GetElapsedTime(triedAt).TotalSeconds > 0.5))
                {
                    triedAt = Stopwatch.GetTimestamp();
                    keys = loginKeys;
                    _ = socket.Connect();
                }
                await Task.Delay(5);
            }
        }

        private void OnClosed()
        {
            if (!IsLoggedIn)
                return;
            IsLoggedIn = false;
            pingedAt = 0;
            foreach (var tally in new[] { Damage, Contributions, Chat, Scores })
                tally.OnConnectionLost();
        }

        private async Task Send(PacketType type, PacketRecord record)
        {
            Sent++;
            try
            {
                await socket!.SendText(keys.Encrypt(PacketJson.Write(type, record)));
            }
            catch (Exception e) when (e is System.Net.WebSockets.WebSocketException or InvalidOperationException or OperationCanceledException)
            {
                // The connection has just been lost. The Closed event will follow.
            }
        }

        private void Receive(byte[] frame)
        {
            Received++;
            var packet = PacketJson.Read(keys.Decrypt(Encoding.UTF8.GetString(frame)));
            switch (packet.Type)
            {
                case PacketType.LoginSuccess:
                    var login = packet.Record<LoginSuccessData>();
                    keys = new KeyPair(login.EncryptionKey, login.EncryptionIv);
                    reconnectToken = login.ReconnectToken ?? reconnectToken;
                    login.PlayerStatus.Guild!.GuildLastChatMessages.ForEach(AddMessage);
                    IsLoggedIn = true;
                    break;
                case PacketType.ServerTime when pingedAt != 0:
                    Pings.Add(Stopwatch.GetElapsedTime(pingedAt).TotalMilliseconds);
                    pingedAt = 0;
                    break;
                case PacketType.GuildRaidTick:
                    Damage.Confirmed = packet.Record<GuildRaidTickData>().ActivePlayers.Find(player => player.Id == Id)?.TotalDamage ?? Damage.Confirmed;
                    break;
                case PacketType.GuildContributionSuccess:
                    Contributions.Confirmed++;
                    break;
                case PacketType.GuildChatMessageRelay:
                    AddMessage(packet.Record<GuildChatMessageRelayData>());
                    break;
                case PacketType.LeaderboardUpdateScoreSuccess:
                    Scores.Confirmed++;
                    break;
                case PacketType.Error:
                    Console.Error.WriteLine($"Refused: {packet.Record<ErrorData>().Message}");
                    break;
            }
        }

        private void AddMessage(GuildChatMessageRelayData message)
        {
            if (message.SenderId != Id)
                return;
            messageIds.Add(message.id);
            messages.Add(message.Message!);
            Chat.Confirmed = messages.Count;
        }
    }
}
