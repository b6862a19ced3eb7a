using System.Diagnostics;
using System.Text;
using Protocol;
using Server;

namespace Benchmarks;

/// <summary>
/// 200 games on one server, over its real socket and with its data on the disk: ten guilds whose members all fight their raid, chat,
/// contribute, look at rankings and save. Everybody's ping tells how long the server keeps them waiting.
/// </summary>
internal static class FullServer
{
    private const int Games = 200, GuildSize = 20, Seconds = 30;

    /// <summary>How many times as long as on the quiet server 99 of 100 pings may take, and milliseconds that are always fine.</summary>
    private const double MostTimes = 10, AlwaysFine = 100;

    public static int Run() => RunAsync().GetAwaiter().GetResult();

    private static async Task<int> RunAsync()
    {
        var folder = Directory.CreateTempSubdirectory("full-server");
        try
        {
            using var server = GameServer.Start(new ServerOptions { DataFolder = folder.FullName, Log = Console.Error.WriteLine });
            var players = await Task.WhenAll(Enumerable.Range(0, Games).Select(number => Player.LogIn(server, number)));
            foreach (var guild in players.Chunk(GuildSize))
                await Gather(server, guild);

            // The machine's own delays: a busy one slows both alike.
            await Task.WhenAll(players.Select(player => player.Play(TimeSpan.FromSeconds(Seconds / 3.0), pingsOnly: true)));
            double quiet = Slow(players);
            players.ToList().ForEach(player => player.Pings.Clear());

            var watch = Stopwatch.StartNew();
            var cpu = Process.GetCurrentProcess().TotalProcessorTime;
            await Task.WhenAll(players.Select(player => player.Play(TimeSpan.FromSeconds(Seconds))));
            double most = Math.Max(AlwaysFine, MostTimes * quiet);
            Console.WriteLine($"{Games} games, {players.Sum(player => player.Sent) / watch.Elapsed.TotalSeconds:F0} requests and {players.Sum(player => player.Heard) / watch.Elapsed.TotalSeconds:F0} messages a second");
            Console.WriteLine($"processor          {(Process.GetCurrentProcess().TotalProcessorTime - cpu) / watch.Elapsed:F1} cores, games included");
            Console.WriteLine($"99 of 100 pings    answered within {Slow(players):F0} ms (at most {most:F0}), {quiet:F0} on the quiet server");
            long counted = await server.Queue.Ask(() => server.Data.First("SELECT sum(damage) FROM raider", row => row.GetInt64(0)));
            long dealt = players.Sum(player => player.Dealt);
            Console.WriteLine($"hits dealt         {dealt}, counted {counted}, refused requests {players.Sum(player => player.Refused)}");
            bool isGood = Slow(players) <= most && counted == dealt;
            Console.WriteLine(isGood ? "good" : "TOO MUCH");
            return isGood ? 0 : 1;
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }

    private static double Slow(Player[] players)
    {
        double[] pings = [.. players.SelectMany(player => player.Pings).Order()];
        return pings[pings.Length * 99 / 100];
    }

    private static Task Gather(GameServer server, Player[] players) => server.Queue.Ask(() => server.Data.Together(() =>
    {
        string id = Secrets.Text(12);
        server.Guilds.Add(new Guild { Id = id, Name = id, Tag = id[..4] });
        foreach (var player in players)
            server.Guilds.Join(id, player.Id, player == players[0] ? PlayerGuildRank.Master : PlayerGuildRank.Member);
        server.Raids.Start(server.Guilds.MemberOf(players[0].Id)!, 1);
        foreach (var player in players)
            player.Raid = server.Raids.Today(id)!.Id;
    }));

    private sealed class Player
    {
        private readonly Random random;
        private readonly TlsSocket socket;
        private KeyPair keys;
        private long askedAt;

        private Player(GameServer server, string id, int number)
        {
            (Id, random, keys) = (id, new Random(number), server.LoginKeys);
            socket = new TlsSocket(server.Invitation!);
            socket.MessageReceived += Hear;
        }

        public string Id { get; }

        public string Raid { get; set; } = "";

        public int Sent { get; private set; }

        public int Heard { get; private set; }

        public int Refused { get; private set; }

        public long Dealt { get; private set; }

        public List<double> Pings { get; } = [];

        public static async Task<Player> LogIn(GameServer server, int number)
        {
            var (id, token) = await server.Queue.Ask(() =>
            {
                var account = server.Accounts.Create();
                return (account.Player, server.Tokens.Issue(account.Player).Token);
            });
            var player = new Player(server, id, number);
            _ = player.socket.Connect();
            while (player.socket.State != SocketState.Open)
                await Task.Delay(5);
            await player.Send(PacketType.Login, new LoginData { Token = token, GameVersion = "1.0" });
            while (player.keys == server.LoginKeys)
            {
                player.socket.Dispatch();
                await Task.Delay(5);
            }
            return player;
        }

        public async Task Play(TimeSpan time, bool pingsOnly = false)
        {
            // Nobody presses the button in the same moment as all others.
            await Wait(random.NextDouble() * 3);
            if (!pingsOnly)
                await Send(PacketType.JoinGuildRaid, new JoinGuildRaidData { RaidId = Raid, MaxHp = 1000 });
            long began = Stopwatch.GetTimestamp();
            for (int beat = random.Next(80); Stopwatch.GetElapsedTime(began) < time; beat++)
            {
                await Wait(0.125);
                if (beat % 8 == 0 && askedAt == 0)
                {
                    askedAt = Stopwatch.GetTimestamp();
                    await Send(PacketType.GetServerTime, new GetServerTimeData());
                }
                if (pingsOnly)
                    continue;
                Dealt += 1000;
                await Send(PacketType.UpdatePlayerGuildRaidStatus, new UpdatePlayerGuildRaidStatusData { DamageDone = 1000, Hp = 900 });
                if (beat % 40 == 1)
                    await Send(PacketType.GuildChatMessage, new GuildChatMessageData { Message = "Almost there!" });
                if (beat % 40 == 11)
                    await Send(PacketType.SendGuildContribution, new SendGuildContributionData { ContributionCurrency = CurrencyType.Gold });
                if (beat % 80 == 21)
                    await Send(PacketType.ViewLeaderboard, new ViewLeaderboardData { LeaderboardId = "PlayerEternalRiftLevel", Period = LeaderboardPeriod.Weekly });
                if (beat % 80 == 31)
                    await Send(PacketType.AddLeaderboardScore, new LeaderBoardUpdateData { LeaderboardId = "PlayerEternalRiftLevel", Score = beat });
                if (beat % 80 == 51)
                    await Send(PacketType.SpendGems, new SpendGemsData { Amount = 10 });
            }

            // The last hits are gathered within a fifth of a second.
            await Wait(1);
        }

        private async Task Wait(double seconds)
        {
            for (long began = Stopwatch.GetTimestamp(); Stopwatch.GetElapsedTime(began).TotalSeconds < seconds; socket.Dispatch())
                await Task.Delay(5);
        }

        private Task Send(PacketType type, PacketRecord record)
        {
            Sent++;
            return socket.SendText(keys.Encrypt(PacketJson.Write(type, record)));
        }

        private void Hear(byte[] frame)
        {
            Heard++;
            var packet = PacketJson.Read(keys.Decrypt(Encoding.UTF8.GetString(frame)));
            if (packet.Type == PacketType.LoginSuccess && packet.Record<LoginSuccessData>() is var login)
                keys = new KeyPair(login.EncryptionKey, login.EncryptionIv);
            else if (packet.Type == PacketType.Error)
                Refused++;
            else if (packet.Type == PacketType.ServerTime && askedAt != 0)
            {
                Pings.Add(Stopwatch.GetElapsedTime(askedAt).TotalMilliseconds);
                askedAt = 0;
            }
        }
    }
}
