using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Text;
using Protocol;
using Server;

namespace Benchmarks;

/// <summary>
/// 200 games on one server, a program of its own with its data on the disk: ten guilds whose members all fight their raid, chat, contribute
/// and look at rankings. Everybody's ping tells how long the server keeps them waiting. Then it is killed and started again while all play
/// on, and in the end its books are held against what the games have sent.
/// </summary>
internal static class FullServer
{
    private const int Games = 200, GuildSize = 20, QuietSeconds = 10, Seconds = 30, SecondsBeforeKill = 5, SecondsAfterKill = 15;

    /// <summary>How many times as long as on the quiet server 99 of 100 pings may take, and milliseconds that are always fine.</summary>
    private const double MostTimes = 10, AlwaysFine = 100;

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
                    Gather(world, guild);
            }
            host = await Host.Start(folder.FullName);
            await All(player => player.LogIn(host.Invitation));

            // The machine's own delays: a busy one slows both alike.
            await All(player => player.Play(TimeSpan.FromSeconds(QuietSeconds), pingsOnly: true));
            double quiet = Slow(players);
            players.ToList().ForEach(player => player.Pings.Clear());

            await All(player => player.JoinRaid());
            var (watch, processor) = (Stopwatch.StartNew(), host.ProcessorTime);
            await All(player => player.Play(TimeSpan.FromSeconds(Seconds)));
            double busy = Slow(players), most = Math.Max(AlwaysFine, MostTimes * quiet);
            Console.WriteLine($"{Games} games, {players.Sum(player => player.Sent) / watch.Elapsed.TotalSeconds:F0} requests and "
                + $"{players.Sum(player => player.Heard) / watch.Elapsed.TotalSeconds:F0} messages a second");
            Console.WriteLine($"processor          {(host.ProcessorTime - processor) / watch.Elapsed:F1} cores");
            Console.WriteLine($"99 of 100 pings    answered within {busy:F0} ms (at most {most:F0}), {quiet:F0} on the quiet server");

            var playing = All(player => player.Play(TimeSpan.FromSeconds(SecondsBeforeKill + SecondsAfterKill)));
            await Task.Delay(TimeSpan.FromSeconds(SecondsBeforeKill));
            host.Kill();
            watch.Restart();
            host = await Host.Start(folder.FullName, host.Invitation.Port);
            Console.WriteLine($"killed             and back after {watch.Elapsed.TotalSeconds:F1} s");
            await playing;
            await All(player => player.Rest());
            host.Kill();

            using var books = new GameServer(options);
            bool isGood = busy <= most && players.All(player => player.IsBack);
            isGood &= Check("damage", player => player.Damage, player => Number("SELECT damage FROM raider WHERE player = $1", player.Id));
            isGood &= Check("contributions", player => player.Contributions, player => books.Economy.GivenBy(player.Id));
            isGood &= Check("chat messages", player => player.Chat, player => player.Said);
            isGood &= Check(
                "best scores", player => player.Scores, player => Number("SELECT score FROM score WHERE id = $1 AND board = 0 AND period = 0", player.Id));
            isGood &= players.Select(player => player.Raid).Distinct().All(raid =>
                Number("SELECT max_hp - hp FROM raid WHERE id = $1", raid) == Number("SELECT sum(damage) FROM raider WHERE raid = $1", raid));
            Console.WriteLine(isGood ? "good" : "TOO MUCH");
            return isGood ? 0 : 1;

            long Number(string sql, string id) => books.Data.First(sql, row => row.GetInt64(0), id);

            bool Check(string what, Func<Player, Tally> tally, Func<Player, long> kept)
            {
                int wrong = players.Count(player => !tally(player).Allows(kept(player)));
                Console.WriteLine($"{what,-18} {players.Sum(player => tally(player).Sent)} sent, {players.Sum(kept)} kept, "
                    + $"{players.Sum(player => tally(player).Doubtful)} unanswered at the kill: "
                    + $"{(wrong == 0 ? "nothing lost, nothing twice" : $"WRONG for {wrong} players")}");
                return wrong == 0;
            }

            Task All(Func<Player, Task> action) => Task.WhenAll(players.Select(action));
        }
        finally
        {
            host?.Kill();
            folder.Delete(recursive: true);
        }
    }

    private static double Slow(Player[] players)
    {
        double[] pings = [.. players.SelectMany(player => player.Pings).Order()];
        return pings[pings.Length * 99 / 100];
    }

    private static void Gather(GameServer world, Player[] players) => world.Data.Transaction(() =>
    {
        string id = Secrets.Text(12);
        world.Guilds.Add(new Guild { Id = id, Name = id, Tag = id[..4] });
        foreach (var player in players)
            world.Guilds.Join(id, player.Id, player == players[0] ? PlayerGuildRank.Master : PlayerGuildRank.Member);
        world.Raids.Start(world.Guilds.MemberOf(players[0].Id)!, 1);
        foreach (var player in players)
            player.Raid = world.Raids.Today(id)!.Id;
    });

    /// <summary>The host program.</summary>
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

    /// <summary>What one game has sent of a kind, and what of it the server had not confirmed when the line broke: that may be there or not.</summary>
    private sealed class Tally
    {
        public long Sent { get; set; }

        public long Confirmed { get; set; }

        public long Doubtful { get; private set; }

        public void LineBroke() => Doubtful = Sent - Confirmed;

        public bool Allows(long kept) => kept <= Sent && kept >= Sent - Doubtful;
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
        private string? run;
        private long askedAt, triedAt;

        public Player(GameServer world, int number)
        {
            (Id, random, keys) = (world.Accounts.Create().Player, new Random(number), loginKeys = world.LoginKeys);
            world.Profiles.Ensure(Id);
            token = world.Tokens.Issue(Id);
        }

        public string Id { get; }

        public string Raid { get; set; } = "";

        public int Sent { get; private set; }

        public int Heard { get; private set; }

        public List<double> Pings { get; } = [];

        public Tally Damage { get; } = new();

        public Tally Contributions { get; } = new();

        public Tally Chat { get; } = new();

        public Tally Scores { get; } = new();

        /// <summary>Own messages that came back, or -1 when one came under two numbers.</summary>
        public int Said => messageIds.Count == messages.Count ? messages.Count : -1;

        /// <summary>Logged in.</summary>
        public bool IsBack { get; private set; }

        public async Task LogIn(ServerInvitation invitation)
        {
            socket = new TlsSocket(invitation);
            socket.MessageReceived += Hear;
            socket.Opened += () => _ = Send(PacketType.Login, new LoginData { Token = token, GameVersion = "1.0", ReconnectToken = run });
            socket.Closed += _ => LoseLine();
            while (!IsBack)
                await Wait(0.05);
        }

        public async Task JoinRaid()
        {
            await Send(PacketType.JoinGuildRaid, new JoinGuildRaidData { RaidId = Raid, MaxHp = 1000 });
            await Wait(1);
        }

        public async Task Play(TimeSpan time, bool pingsOnly = false)
        {
            // Nobody presses the button in the same moment as all others.
            await Wait(random.NextDouble() * 3);
            long began = Stopwatch.GetTimestamp();
            for (int beat = random.Next(80); Stopwatch.GetElapsedTime(began) < time; beat++)
            {
                await Wait(0.125);
                if (!IsBack)
                    continue;
                if (beat % 8 == 0 && askedAt == 0)
                {
                    askedAt = Stopwatch.GetTimestamp();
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

        /// <summary>The last hits are gathered within a fifth of a second.</summary>
        public Task Rest() => Wait(2);

        private async Task Wait(double seconds)
        {
            for (long began = Stopwatch.GetTimestamp(); Stopwatch.GetElapsedTime(began).TotalSeconds < seconds; socket!.Dispatch())
            {
                if (socket!.State == SocketState.Closed && !IsBack && (triedAt == 0 || Stopwatch.GetElapsedTime(triedAt).TotalSeconds > 0.5))
                {
                    triedAt = Stopwatch.GetTimestamp();
                    keys = loginKeys;
                    _ = socket.Connect();
                }
                await Task.Delay(5);
            }
        }

        private void LoseLine()
        {
            if (!IsBack)
                return;
            IsBack = false;
            askedAt = 0;
            foreach (var tally in new[] { Damage, Contributions, Chat, Scores })
                tally.LineBroke();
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
                // The line has just broken; that is heard in its turn.
            }
        }

        private void Hear(byte[] frame)
        {
            Heard++;
            var packet = PacketJson.Read(keys.Decrypt(Encoding.UTF8.GetString(frame)));
            switch (packet.Type)
            {
                case PacketType.LoginSuccess:
                    var login = packet.Record<LoginSuccessData>();
                    keys = new KeyPair(login.EncryptionKey, login.EncryptionIv);
                    run = login.ReconnectToken ?? run;
                    login.PlayerStatus.Guild!.GuildLastChatMessages.ForEach(Note);
                    IsBack = true;
                    break;
                case PacketType.ServerTime when askedAt != 0:
                    Pings.Add(Stopwatch.GetElapsedTime(askedAt).TotalMilliseconds);
                    askedAt = 0;
                    break;
                case PacketType.GuildRaidTick:
                    Damage.Confirmed = packet.Record<GuildRaidTickData>().ActivePlayers.Find(player => player.Id == Id)?.TotalDamage ?? Damage.Confirmed;
                    break;
                case PacketType.GuildContributionSuccess:
                    Contributions.Confirmed++;
                    break;
                case PacketType.GuildChatMessageRelay:
                    Note(packet.Record<GuildChatMessageRelayData>());
                    break;
                case PacketType.LeaderboardUpdateScoreSuccess:
                    Scores.Confirmed++;
                    break;
                case PacketType.Error:
                    Console.Error.WriteLine($"Refused: {packet.Record<ErrorData>().Message}");
                    break;
            }
        }

        private void Note(GuildChatMessageRelayData message)
        {
            if (message.SenderId != Id)
                return;
            messageIds.Add(message.id);
            messages.Add(message.Message!);
            Chat.Confirmed = messages.Count;
        }
    }
}
