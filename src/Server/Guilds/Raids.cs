using Microsoft.Data.Sqlite;

namespace Server;

internal sealed record Raid(string Id, string Guild, uint Day, uint Level, long Hp, long MaxHp);

/// <summary>
/// The guild's raid of the day: all members fight one boss, each once; who drops out comes back. Hits are gathered and kept five times a second, and nobody hears of a
/// hit before it is kept. Whoever is inside when the server ends is inside again when it is back: his game fights on.
/// </summary>
internal sealed class Raids
{
    /// <summary>
    /// The most damage in the time of one report, as a share of the boss's health. What is not used can be added to a single great blow.
    /// </summary>
    private const double MostDamage = 0.05;

    private const int DaysKept = 7;

    private static readonly TimeSpan tickTime = TimeSpan.FromSeconds(0.2);

    /// <summary>How long the arena may take to load.</summary>
    private static readonly TimeSpan arrivalTime = TimeSpan.FromSeconds(90);

    /// <summary>From the first report on. The game has then already ended the fight itself.</summary>
    private static readonly TimeSpan stayTime = TimeSpan.FromSeconds(65);

    private const string RaidColumns = "raid.id, guild, day, level, raid.hp, raid.max_hp";
    private const string RaiderColumns = "player, damage, raider.hp, raider.max_hp, seconds, x, y, z, inside";

    private readonly GameServer server;
    private readonly Dictionary<string, Stay> inside = [];

    /// <summary>Who was taken out while his line was down. The same run of the game hears it when it is back.</summary>
    private readonly Dictionary<string, (byte[] Run, GuildRaidRemoveReason Reason)> missed = [];
    private bool isTicking;

    public Raids(GameServer server)
    {
        this.server = server;
        var requests = server.Requests;
        requests.Add(PacketType.ViewGuildRaidInfo, ErrorPacketCode.ViewGuildRaidInfoError, ViewInfo);
        requests.Add(PacketType.ViewGuildRaidLevelInfo, ErrorPacketCode.ViewGuildRaidLevelInfoError, ViewLevel);
        requests.Add(PacketType.StartGuildRaid, ErrorPacketCode.StartGuildRaidError, request =>
            Start(server.Membership.Officer(request), request.Read<StartGuildRaidData>().RaidLevel, status =>
                request.Answer(PacketType.StartGuildRaidSuccess, new StartGuildRaidSuccessData { RaidStatus = status })));
        requests.Add(PacketType.JoinGuildRaid, ErrorPacketCode.JoinGuildRaidError, Join);
        requests.Add(PacketType.UpdatePlayerGuildRaidStatus, ErrorPacketCode.UpdatePlayerGuildRaidStatusError, Report);
        requests.Add(PacketType.ExitGuildRaid, ErrorPacketCode.FailedToHandlePacketError, request =>
        {
            if (inside.TryGetValue(request.Player, out var stay))
                stay.Record.Hp = 0;
            Remove(request.Player, GuildRaidRemoveReason.Exit);
        });
        server.Sessions.Left += player => server.Data.Transaction(() => Remove(player, GuildRaidRemoveReason.Exit));
        server.Sessions.Entered += Welcome;
        server.Calendar.DayBegins += EndOldRaids;
        foreach (var (raid, raider, damage) in server.Data.All(
            $"SELECT {RaidColumns}, {RaiderColumns} FROM raider JOIN raid ON raid.id = raid WHERE inside IS NOT NULL",
            row => (Read(row), ReadRaider(row, 6), row.GetInt64(14))))
            Begin(new Stay(server, raid, raider, server.Accounts.Find(raider.Id)?.Run ?? [], damage, hasBegun: damage + raider.SecondsSpentInside > 0));
    }

    /// <summary>A real player has come in.</summary>
    public event Action<Raid>? Joined;

    public event Action<Raid>? Won;

    private RaidRules Rules => server.Content.Raids.Value;

    /// <summary>The guild's raid of today, or null.</summary>
    public Raid? Today(string guild) => Last(guild) is { } raid && raid.Day == server.Clock.Day ? raid : null;

    public void Start(Member officer, uint level, Action<GuildRaidStatus>? answer = null)
    {
        var guild = server.Guilds.Find(officer.Guild)!;
        GuildRequests.Require(Today(guild.Id) is null, "Today's raid has already begun.");
        GuildRequests.Require(
            level >= 1 && level <= Math.Min(guild.HighestRaid + 1, GuildRaidStatus.MostLevel), "Your guild has to win the raid levels below this one first.");
        long hp = Rules.BossHp(level, PowersOf(guild.Id));
        var raid = new Raid($"{guild.Id}-{server.Clock.Day}", guild.Id, server.Clock.Day, level, hp, hp);
        server.Data.Run(
            "INSERT INTO raid (id, guild, day, started, level, hp, max_hp) VALUES ($1, $2, $3, $4, $5, $6, $6)",
            raid.Id,
            raid.Guild,
            raid.Day,
            server.Clock.UtcNow.Stored(),
            level,
            hp);
        server.Guilds.Log(guild.Id, $"{server.Profiles.NameOf(officer.Player)} started a raid of level {level}.");
        var status = StatusOf(raid);
        answer?.Invoke(status);
        server.Guilds.Tell(guild.Id, PacketType.GuildRaidStarted, new GuildRaidStartedData { RaidStatus = status });
    }

    /// <summary>Takes a player out, if he is inside: first he hears it, then the guild.</summary>
    public void Remove(string player, GuildRaidRemoveReason reason)
    {
        if (!inside.TryGetValue(player, out var stay) || Keep([stay]))
            return;
        End(stay, reason);
        server.Guilds.Tell(stay.Raid.Guild, PacketType.PlayerLeftGuildRaid, new PlayerLeftGuildRaidData { PlayerId = player });
    }

    /// <summary>He may not come in any more. Another guild's raid of the same day rewards him for having been there, also without a blow.</summary>
    public bool HasFought(Raid raid, string player) => StatusOf(raid).HasFought(player) || server.Data.First(
        "SELECT 1 FROM raider JOIN raid ON raid.id = raider.raid WHERE raider.player = $1 AND raid.day = $2 AND raid.id <> $3",
        _ => true,
        player,
        raid.Day,
        raid.Id);

    /// <summary>Somebody is inside.</summary>
    public bool IsUnderWay(Raid raid) => InsideOf(raid).Any();

    /// <summary>An invented member goes in and deals his part evenly, for as long as a fight lasts.</summary>
    public void Accompany(Raid raid, string player, uint health, double damage) =>
        Enter(raid, new GuildRaidPlayer { Id = player, Hp = health, MaxHp = health }, run: [], damage);

    /// <summary>A whole fight at once, while nobody looks.</summary>
    public void Strike(Raid raid, string player, uint health, double damage)
    {
        var raider = new GuildRaidPlayer { Id = player, Hp = health, MaxHp = health, SecondsSpentInside = RaidRules.FightSeconds };
        Write(raid, raider, inside: null);
        var stay = new Stay(server, raid, raider, run: [], damage: 0, hasBegun: true);
        stay.Hit(damage);
        Keep([stay]);
    }

    private static Raid Read(SqliteDataReader row) =>
        new(row.GetString(0), row.GetString(1), row.Count(2), row.Count(3), row.GetInt64(4), row.GetInt64(5));

    private static GuildRaidPlayer ReadRaider(SqliteDataReader row, int from = 0) => new()
    {
        Id = row.GetString(from),
        TotalDamage = row.GetInt64(from + 1),
        Hp = row.Count(from + 2),
        MaxHp = row.Count(from + 3),
        SecondsSpentInside = row.Count(from + 4),
        Position = new PlayerPosition { X = row.GetFloat(from + 5), Y = row.GetFloat(from + 6), Z = row.GetFloat(from + 7) },
    };

    /// <summary>Today's raid, or the one before.</summary>
    public Raid? Last(string guild) => server.Data.First(
        $"SELECT {RaidColumns} FROM raid WHERE guild = $1 AND day <= $2 ORDER BY day DESC", Read, guild, server.Clock.Day);

    /// <summary>As it stands now; null when its guild is gone, or the day, as the clock was set back across it.</summary>
    private Raid? Fresh(Raid raid) => server.Data.First(
        $"SELECT {RaidColumns} FROM raid WHERE id = $1 AND guild IN (SELECT id FROM guild)", Read, raid.Id);

    private List<long> PowersOf(string guild) => server.Guilds.MembersOf(guild).ConvertAll(member => server.Profiles.PowerOf(member.Player));

    private IEnumerable<Stay> InsideOf(Raid raid) => inside.Values.Where(stay => stay.Raid.Id == raid.Id);

    private GuildRaidStatus StatusOf(Raid raid)
    {
        var raiders = server.Data.All(
            $"SELECT {RaiderColumns} FROM raider WHERE raid = $1", row => (Record: ReadRaider(row), IsInside: !row.IsDBNull(8)), raid.Id);
        return new GuildRaidStatus
        {
            Id = raid.Id,
            Level = raid.Level,
            DailyPeriod = raid.Day,
            Boss = new GuildRaidBoss { Hp = raid.Hp, MaxHp = raid.MaxHp },
            PlayerStats = raiders.ToDictionary(raider => raider.Record.Id, raider => raider.Record),
            ActivePlayers = [.. raiders.Where(raider => raider.IsInside).Select(raider => raider.Record.Id)],
        };
    }

    private void ViewInfo(Request request)
    {
        var guild = server.Guilds.Find(server.Membership.Membership(request).Guild)!;
        request.Answer(PacketType.GuildRaidInfo, new GuildRaidInfoData
        {
            RaidStatus = Last(guild.Id) is { } raid ? StatusOf(raid) : null,
            HighestCompletedRaidLevel = guild.HighestRaid,
            CurrentDailyPeriod = server.Clock.Day,
        });
    }

    private void ViewLevel(Request request)
    {
        var guild = server.Guilds.Find(server.Membership.Membership(request).Guild)!;
        uint level = request.Read<ViewGuildRaidLevelInfoData>().RaidLevel;
        GuildRequests.Require(level is >= 1 and <= 2 * GuildRaidStatus.MostLevel, "There is no such raid level.");
        var rules = Rules;

        // The boss that is shown with his wounds keeps the health that he had at the start, whoever has joined since.
        long hp = Last(guild.Id) is { } raid && raid.Level == level ? raid.MaxHp : rules.BossHp(level, PowersOf(guild.Id));
        request.Answer(PacketType.GuildRaidLevelInfo, new GuildRaidLevelInfoData
        {
            RaidLevel = level,
            BossMaxHp = hp,
            SuggestedPower = rules.PowerToWin(level) + guild.Level * Guild.PowerPerLevel,
            GuildBondsReward = rules.BondsOf(level),
            GuildXpReward = server.Guilds.Boosted(guild, rules.XpOf(level)),
            Duration = RaidRules.DurationSeconds,
        });
    }

    private void Join(Request request)
    {
        var member = server.Membership.Membership(request);
        var wanted = request.Read<JoinGuildRaidData>();
        var raid = Today(member.Guild) is { } today && today.Id == wanted.RaidId ? today : throw new Refusal("This raid is over.");
        GuildRequests.Require(raid.Hp > 0, "The boss is already defeated.");
        GuildRequests.Require(!HasFought(raid, member.Player), "You have already taken part in today's raid.");
        var raider = new GuildRaidPlayer { Id = member.Player, Hp = wanted.MaxHp, MaxHp = wanted.MaxHp };
        // Who has dropped out goes on with the time that he had left.
        if (StatusOf(raid).PlayerStats.GetValueOrDefault(member.Player) is { TotalDamage: > 0 } before)
            (raider.TotalDamage, raider.SecondsSpentInside) = (before.TotalDamage, before.SecondsSpentInside);
        if (IsFinite(wanted.Position))
            raider.Position = wanted.Position;
        Enter(raid, raider, request.From.Run, damage: 0, status =>
            request.Answer(PacketType.JoinGuildRaidSuccess, new JoinGuildRaidSuccessData { RaidStatus = status }));
        Joined?.Invoke(raid);
    }

    private void Enter(Raid raid, GuildRaidPlayer raider, byte[] run, double damage, Action<GuildRaidStatus>? answer = null)
    {
        Write(raid, raider, (long)damage);
        var stay = new Stay(server, raid, raider, run, damage, hasBegun: damage > 0);
        server.Data.OnCommit(() => Begin(stay));
        answer?.Invoke(StatusOf(raid));
        server.Guilds.Tell(raid.Guild, PacketType.PlayerJoinedGuildRaid, new PlayerJoinedGuildRaidData { Player = stay.Snapshot() });
    }

    private void Begin(Stay stay)
    {
        inside[stay.Player] = stay;
        if (stay.HasBegun)
            EndInTime(stay);
        else
            After(arrivalTime, stay, () => !stay.HasBegun, GuildRaidRemoveReason.Exit);
        StartTicking();
    }

    private void EndInTime(Stay stay) => After(stayTime - TimeSpan.FromSeconds(stay.Seconds), stay, () => true, GuildRaidRemoveReason.Timeout);

    private void Write(Raid raid, GuildRaidPlayer raider, long? inside) => server.Data.Run(
        """
        INSERT INTO raider (raid, player, hp, max_hp, seconds, x, y, z, inside) VALUES ($1, $2, $3, $4, $5, $6, $7, $8, $9)
        ON CONFLICT (raid, player) DO UPDATE SET
            hp = excluded.hp, max_hp = excluded.max_hp, seconds = excluded.seconds, x = excluded.x, y = excluded.y, z = excluded.z, inside = excluded.inside
        """,
        raid.Id,
        raider.Id,
        raider.Hp,
        raider.MaxHp,
        raider.SecondsSpentInside,
        raider.Position.X,
        raider.Position.Y,
        raider.Position.Z,
        inside);

    /// <summary>Ends the stay after a while, if it is still the same and the condition holds.</summary>
    private void After(TimeSpan time, Stay stay, Func<bool> condition, GuildRaidRemoveReason reason) => server.Queue.Later(time, () =>
    {
        if (inside.GetValueOrDefault(stay.Player) == stay && condition())
            server.Data.Transaction(() => Remove(stay.Player, reason));
    });

    private static bool IsFinite(PlayerPosition position) => float.IsFinite(position.X) && float.IsFinite(position.Y) && float.IsFinite(position.Z);

    private void Report(Request request)
    {
        if (!inside.TryGetValue(request.Player, out var stay))
            return;
        var report = request.Read<UpdatePlayerGuildRaidStatusData>();
        if (!stay.HasBegun)
        {
            stay.Begin();
            EndInTime(stay);
        }
        stay.Record.Hp = Math.Min(report.Hp, stay.Record.MaxHp);
        if (IsFinite(report.Position))
            stay.Record.Position = report.Position;
        stay.Reported(report.DamageDone);
    }

    private void StartTicking()
    {
        if (isTicking)
            return;
        isTicking = true;
        server.Queue.Later(tickTime, Tick);
    }

    private void Tick()
    {
        isTicking = false;
        if (inside.Count == 0)
            return;
        StartTicking();
        server.Data.Transaction(() =>
        {
            foreach (var stays in ByRaid(_ => true))
            {
                foreach (var companion in stays)
                    companion.FightOn();
                if (Keep(stays))
                    continue;
                if (Fresh(stays[0].Raid) is not { } raid)
                {
                    stays.ForEach(stay => End(stay, GuildRaidRemoveReason.GuildDisbanded));
                    continue;
                }
                Tell(stays, PacketType.GuildRaidTick, TickOf(stays, raid.Hp));
                foreach (var finished in stays.Where(stay => stay.IsFinished))
                    Remove(finished.Player, GuildRaidRemoveReason.Exit);
            }
        }, isLight: true);
    }

    private List<List<Stay>> ByRaid(Func<Stay, bool> isMeant) =>
        [.. inside.Values.Where(isMeant).GroupBy(stay => stay.Raid.Id).Select(group => group.ToList())];

    private static GuildRaidTickData TickOf(List<Stay> stays, long hp) => new() { BossHp = hp, ActivePlayers = stays.ConvertAll(stay => stay.Snapshot()) };

    private void Tell(List<Stay> stays, PacketType type, PacketRecord record) => server.Sessions.Send(stays.ConvertAll(stay => stay.Player), type, record);

    /// <summary>Writes down what raiders of one raid have done since the last time. True when that has won it.</summary>
    private bool Keep(List<Stay> stays)
    {
        var before = Fresh(stays[0].Raid);
        long dealt = 0;
        foreach (var stay in stays)
        {
            // The last blow counts for what the boss has left: nobody's part is larger than that.
            dealt += stay.Taken(most: (before?.Hp ?? 0) - dealt);
            server.Data.Run(
                "UPDATE raider SET damage = $3, hp = $4, seconds = $5, x = $6, y = $7, z = $8 WHERE raid = $1 AND player = $2",
                stay.Raid.Id,
                stay.Player,
                stay.Record.TotalDamage,
                stay.Record.Hp,
                stay.Seconds,
                stay.Record.Position.X,
                stay.Record.Position.Y,
                stay.Record.Position.Z);
        }
        if (dealt == 0 || before is null)
            return false;
        server.Data.Run("UPDATE raid SET hp = max(0, hp - $2) WHERE id = $1", before.Id, dealt);
        if (before.Hp == 0 || before.Hp > dealt)
            return false;
        Win(before with { Hp = 0 });
        return true;
    }

    private void Win(Raid raid)
    {
        var rules = Rules;
        var guild = server.Guilds.Find(raid.Guild)!;
        var fighting = InsideOf(raid).ToList();
        Tell(fighting, PacketType.GuildRaidTick, TickOf(fighting, 0));
        var final = StatusOf(raid);
        server.Guilds.Tell(guild.Id, PacketType.GuildRaidCompleted, new GuildRaidCompletedData { RaidStatus = final });
        foreach (var stay in fighting)
            End(stay, GuildRaidRemoveReason.RaidCompleted);
        // Whose line has been down for too long has won with the others.
        server.Data.OnCommit(() =>
        {
            foreach (string raider in final.PlayerStats.Keys)
                if (missed.TryGetValue(raider, out var removal))
                    missed[raider] = (removal.Run, GuildRaidRemoveReason.RaidCompleted);
        });

        server.Guilds.Set(guild.Id, "highest_raid", Math.Max(guild.HighestRaid, raid.Level));
        server.Leaderboards.Keep(LeaderboardId.GuildRaidLevel, guild.Id, raid.Level);
        server.Guilds.Log(guild.Id, $"The guild won the raid of level {raid.Level}.");
        server.Guilds.Grow(guild.Id, server.Guilds.Boosted(guild, rules.XpOf(raid.Level)));
        foreach (string raider in final.PlayerStats.Keys.Where(raider => Guilds.IsReal(raider) && server.Accounts.Find(raider) is not null))
            server.Mailbox.Send(
                raider, "raid", [guild.Name, raid.Level], letter => letter.Loot = Mailbox.Pay(CurrencyType.ClanBond, rules.BondsOf(raid.Level)));
        Won?.Invoke(raid);
    }

    private void End(Stay stay, GuildRaidRemoveReason reason)
    {
        server.Data.Run("UPDATE raider SET inside = NULL WHERE raid = $1 AND player = $2", stay.Raid.Id, stay.Player);
        server.Data.OnCommit(() =>
        {
            inside.Remove(stay.Player);
            var removal = new RemovedFromGuildRaidData { Reason = reason };
            bool hears = server.Sessions.Of(stay.Player) is { } connection && IsSameRun(connection, stay.Run)
                && connection.Send(PacketType.RemovedFromGuildRaid, removal);
            if (!hears && stay.Run.Length > 0)
                missed[stay.Player] = (stay.Run, reason);
        });
    }

    private static bool IsSameRun(Connection connection, byte[] run) => run.AsSpan().SequenceEqual(connection.Run);

    /// <summary>A game that was started anew knows nothing of the fight. One that was only away fights on, or hears how it ended.</summary>
    private void Welcome(Connection connection)
    {
        string player = connection.Player!;
        if (inside.TryGetValue(player, out var stay) && !IsSameRun(connection, stay.Run))
            server.Data.Transaction(() => Remove(player, GuildRaidRemoveReason.Exit));
        if (missed.Remove(player, out var removal) && IsSameRun(connection, removal.Run))
            connection.Send(PacketType.RemovedFromGuildRaid, new RemovedFromGuildRaidData { Reason = removal.Reason });
    }

    private void EndOldRaids()
    {
        foreach (var stays in ByRaid(stay => stay.Raid.Day != server.Clock.Day))
            if (!Keep(stays))
                stays.ForEach(stay => End(stay, GuildRaidRemoveReason.PeriodExpired));

        // Of the older ones only a guild's last is ever looked at.
        server.Data.Run(
            $"""
            DELETE FROM raid WHERE day < $1 - {DaysKept} AND (
                guild NOT IN (SELECT id FROM guild) OR EXISTS (SELECT 1 FROM raid AS later WHERE later.guild = raid.guild AND later.day > raid.day))
            """,
            server.Clock.Day);
    }

    /// <summary>One raider's time inside.</summary>
    /// <param name="damage">What an invented player is going to deal; 0 for real ones.</param>
    private sealed class Stay(GameServer server, Raid raid, GuildRaidPlayer record, byte[] run, double damage, bool hasBegun)
    {
        private long? beganAt = hasBegun ? Beginning(server, record) : null;
        private double pending;
        private double reported;
        private long? reportsSince;

        public Raid Raid => raid;

        public GuildRaidPlayer Record => record;

        public string Player => record.Id;

        /// <summary>Identifies the game that is inside; empty for invented players.</summary>
        public byte[] Run => run;

        public bool HasBegun => beganAt is not null;

        public uint Seconds => beganAt is { } began ? (uint)server.Time.GetElapsedTime(began).TotalSeconds : record.SecondsSpentInside;

        /// <summary>An invented player has dealt his part.</summary>
        public bool IsFinished => damage > 0 && Seconds >= RaidRules.FightSeconds;

        public void Begin() => beganAt = Beginning(server, record);

        /// <summary>As if he had been inside without a break.</summary>
        private static long Beginning(GameServer server, GuildRaidPlayer record) =>
            server.Time.GetTimestamp() - record.SecondsSpentInside * server.Time.TimestampFrequency;

        public void Hit(double amount) => pending += amount;

        /// <summary>What his game says that he has done. Whoever reports more often may deal no more for it.</summary>
        public void Reported(long amount)
        {
            double times = 1 + server.Time.GetElapsedTime(reportsSince ??= server.Time.GetTimestamp()).TotalSeconds / GuildRaidStatus.ReportSeconds;
            double counted = Math.Clamp(amount, 0, Math.Max(0, raid.MaxHp * MostDamage * times - reported));
            reported += counted;
            Hit(counted);
        }

        /// <summary>What was hit since the last time.</summary>
        public long Taken(long most)
        {
            long taken = Math.Min((long)pending, most);
            Take(taken);
            server.Data.OnRollback(() => Take(-taken));
            return taken;

            void Take(long amount)
            {
                pending -= amount;
                record.TotalDamage += amount;
            }
        }

        /// <summary>An invented player circles the boss and hits evenly.</summary>
        public void FightOn()
        {
            if (damage == 0)
                return;
            double seconds = server.Time.GetElapsedTime(beganAt!.Value).TotalSeconds;
            Hit(damage * Math.Min(1, seconds / RaidRules.FightSeconds) - record.TotalDamage - pending);
            double turn = seconds / 6 + Player[^1];
            record.Position = new PlayerPosition { X = (float)(-3.4 + 5 * Math.Cos(turn)), Z = (float)(4.2 + 5 * Math.Sin(turn)) };
        }

        public GuildRaidPlayer Snapshot() => new()
        {
            Id = record.Id,
            TotalDamage = record.TotalDamage,
            Hp = record.Hp,
            MaxHp = record.MaxHp,
            SecondsSpentInside = Seconds,
            Position = record.Position,
        };
    }
}
