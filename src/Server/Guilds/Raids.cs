using Microsoft.Data.Sqlite;
using static Server.Refusal;

namespace Server;

internal sealed record Raid(string Id, string Guild, uint Day, uint Level, long Hp, long MaxHp);

/// <summary>
/// The guild's raid of the day. All members fight the same boss, once each; players who lose the connection can return. Damage is stored
/// five times per second, and sent to the players only after that. After a restart of the server, players who were in the raid are still in
/// it, and their games continue the fight.
/// </summary>
internal sealed class Raids
{
    /// <summary>
    /// Maximum damage that counts per report, as a fraction of the boss's health. Unused amounts add up, so a single large hit may exceed it.
    /// </summary>
    private const double MaxDamage = 0.05;

    private const int DaysKept = 7;

    private static readonly TimeSpan tickInterval = TimeSpan.FromSeconds(0.2);

    /// <summary>Time that a player's game has to load the arena.</summary>
    private static readonly TimeSpan arrivalTimeout = TimeSpan.FromSeconds(90);

    /// <summary>Maximum duration of a fight, starting with the first report. Normally the game has already ended the fight by then.</summary>
    private static readonly TimeSpan maxFightTime = TimeSpan.FromSeconds(65);

    /// <summary>
    /// Time that a player can be disconnected in total without losing time of the fight. The game is paused meanwhile. Limited, because the server
    /// can't check whether it really is.
    /// </summary>
    private static readonly TimeSpan maxInterruption = TimeSpan.FromSeconds(30);

    private readonly GameServer server;
    private readonly Dictionary<string, Stay> inside = [];

    /// <summary>Players who were removed from a raid while they were disconnected. The same run of the game is told when it reconnects.</summary>
    private readonly Dictionary<string, (byte[] Run, GuildRaidRemoveReason Reason)> missed = [];

    /// <summary>Time that players have been given back today because they were disconnected. Also counts if they leave the raid and return.</summary>
    private readonly Dictionary<string, TimeSpan> interruptions = [];
    private bool isTicking;

    public Raids(GameServer server)
    {
        this.server = server;
        var requests = server.Requests;
        requests.Add(PacketType.ViewGuildRaidInfo, ErrorPacketCode.ViewGuildRaidInfoError, ViewInfo);
        requests.Add(PacketType.ViewGuildRaidLevelInfo, ErrorPacketCode.ViewGuildRaidLevelInfoError, ViewLevel);
        requests.Add(PacketType.StartGuildRaid, ErrorPacketCode.StartGuildRaidError, request =>
            Start(server.GuildRequests.Officer(request), request.Read<StartGuildRaidData>().RaidLevel, status =>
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
        foreach (var raid in server.Data.All($"SELECT {RaidColumns} FROM raid WHERE id IN (SELECT raid FROM raider WHERE inside IS NOT NULL)", Read))
            foreach (var (raider, simulatedDamage) in RaidersOf(raid))
                if (simulatedDamage is { } damage)
                    Begin(new Stay(server, raid, raider, server.Accounts.Find(raider.Id)?.Run ?? [], damage, hasBegun: damage + raider.SecondsSpentInside > 0));
    }

    /// <summary>Raised when a real player has entered a raid.</summary>
    public event Action<Raid>? Joined;

    public event Action<Raid>? Won;

    private RaidRules Rules => server.Content.Raids.Value;

    /// <summary>Returns the guild's raid for today, or null if there is none.</summary>
    public Raid? Today(string guild) => Last(guild) is { } raid && raid.Day == server.Clock.Day ? raid : null;

    public void Start(Member officer, uint level, Action<GuildRaidStatus>? answer = null)
    {
        var guild = server.Guilds.Find(officer.Guild)!;
        Require(Today(guild.Id) is null, "Today's raid has already started.");
        Require(
            level >= 1 && level <= Math.Min(guild.HighestRaid + 1, GuildRaidStatus.MaxLevel), "Your guild must complete the previous raid level first.");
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
        server.Guilds.Log(guild.Id, $"{server.Profiles.NameOf(officer.Player)} started a level {level} raid.");
        var status = StatusOf(raid);
        answer?.Invoke(status);
        server.Guilds.Tell(guild.Id, PacketType.GuildRaidStarted, new GuildRaidStartedData { RaidStatus = status });
    }

    /// <summary>Removes a player from the raid. Does nothing if the player isn't in one. The player is told first, then the guild.</summary>
    public void Remove(string player, GuildRaidRemoveReason reason)
    {
        if (!inside.TryGetValue(player, out var stay))
            return;
        StoreDamage([stay], out bool isWon);
        if (isWon)
            return;
        End(stay, reason);
        server.Guilds.Tell(stay.Raid.Guild, PacketType.PlayerLeftGuildRaid, new PlayerLeftGuildRaidData { PlayerId = player });
    }

    /// <summary>
    /// Returns whether a player can no longer enter the raid. This includes everybody who was in another guild's raid on the same day, even
    /// without dealing damage, because that raid rewards them.
    /// </summary>
    public bool HasFought(Raid raid, string player) => StatusOf(raid).HasFought(player) || server.Data.First(
        "SELECT 1 FROM raider JOIN raid ON raid.id = raider.raid WHERE raider.player = $1 AND raid.day = $2 AND raid.id <> $3",
        _ => true,
        player,
        raid.Day,
        raid.Id);

    /// <summary>Returns whether anybody is in the raid.</summary>
    public bool IsUnderWay(Raid raid) => InsideOf(raid).Any();

    /// <summary>Lets a simulated member enter the raid and deal an amount of damage evenly over a whole fight.</summary>
    public void Accompany(Raid raid, string player, uint health, double damage) =>
        Enter(raid, new GuildRaidPlayer { Id = player, Hp = health, MaxHp = health }, run: [], damage);

    /// <summary>Simulates a member's whole fight at once, when no real player is in the raid.</summary>
    public void Strike(Raid raid, string player, uint health, double damage)
    {
        var raider = new GuildRaidPlayer { Id = player, Hp = health, MaxHp = health, SecondsSpentInside = RaidRules.FightSeconds };
        Write(raid, raider, inside: null);
        var stay = new Stay(server, raid, raider, run: [], damage: 0, hasBegun: true);
        stay.Hit(damage);
        StoreDamage([stay], out _);
    }

    /// <summary>The columns that <see cref="Read"/> needs, in its order.</summary>
    private const string RaidColumns = "id, guild, day, level, hp, max_hp";

    private static Raid Read(SqliteDataReader row) =>
        new(row.GetString(0), row.GetString(1), row.Count(2), row.Count(3), row.GetInt64(4), row.GetInt64(5));

    /// <summary>
    /// Returns everybody who has taken part in a raid. <c>SimulatedDamage</c> is null for players who aren't in the raid now, and 0 for real players
    /// who are.
    /// </summary>
    private List<(GuildRaidPlayer Record, long? SimulatedDamage)> RaidersOf(Raid raid) => server.Data.All(
        "SELECT player, damage, hp, max_hp, seconds, x, y, z, inside FROM raider WHERE raid = $1",
        row => (
            new GuildRaidPlayer
            {
                Id = row.GetString(0),
                TotalDamage = row.GetInt64(1),
                Hp = row.Count(2),
                MaxHp = row.Count(3),
                SecondsSpentInside = row.Count(4),
                Position = new PlayerPosition { X = row.GetFloat(5), Y = row.GetFloat(6), Z = row.GetFloat(7) },
            },
            row.IsDBNull(8) ? (long?)null : row.GetInt64(8)),
        raid.Id);

    /// <summary>Returns the guild's latest raid, or null if there is none.</summary>
    public Raid? Last(string guild) => server.Data.First(
        $"SELECT {RaidColumns} FROM raid WHERE guild = $1 AND day <= $2 ORDER BY day DESC", Read, guild, server.Clock.Day);

    /// <summary>
    /// Returns the current state of a raid. Returns null if its guild no longer exists, or if the clock was set back to a day before the
    /// raid.
    /// </summary>
    private Raid? Reload(Raid raid) => server.Data.First(
        $"SELECT {RaidColumns} FROM raid WHERE id = $1 AND guild IN (SELECT id FROM guild)", Read, raid.Id);

    private List<long> PowersOf(string guild) => server.Guilds.MembersOf(guild).ConvertAll(member => server.Profiles.PowerOf(member.Player));

    private IEnumerable<Stay> InsideOf(Raid raid) => inside.Values.Where(stay => stay.Raid.Id == raid.Id);

    private GuildRaidStatus StatusOf(Raid raid)
    {
        var raiders = RaidersOf(raid);
        return new GuildRaidStatus
        {
            Id = raid.Id,
            Level = raid.Level,
            DailyPeriod = raid.Day,
            Boss = new GuildRaidBoss { Hp = raid.Hp, MaxHp = raid.MaxHp },
            PlayerStats = raiders.ToDictionary(raider => raider.Record.Id, raider => raider.Record),
            ActivePlayers = [.. raiders.Where(raider => raider.SimulatedDamage is not null).Select(raider => raider.Record.Id)],
        };
    }

    private void ViewInfo(Request request)
    {
        var guild = server.Guilds.Find(server.GuildRequests.MemberOf(request).Guild)!;
        request.Answer(PacketType.GuildRaidInfo, new GuildRaidInfoData
        {
            RaidStatus = Last(guild.Id) is { } raid ? StatusOf(raid) : null,
            HighestCompletedRaidLevel = guild.HighestRaid,
            CurrentDailyPeriod = server.Clock.Day,
        });
    }

    private void ViewLevel(Request request)
    {
        var guild = server.Guilds.Find(server.GuildRequests.MemberOf(request).Guild)!;
        uint level = request.Read<ViewGuildRaidLevelInfoData>().RaidLevel;
        Require(level is >= 1 and <= 2 * GuildRaidStatus.MaxLevel, "This raid level doesn't exist.");
        var rules = Rules;

        // The boss of the current raid keeps its initial health, even if members have joined since.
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
        var member = server.GuildRequests.MemberOf(request);
        var data = request.Read<JoinGuildRaidData>();
        var raid = Today(member.Guild) is { } today && today.Id == data.RaidId ? today : throw new Refusal("This raid is over.");
        Require(raid.Hp > 0, "The boss has already been defeated.");
        Require(!HasFought(raid, member.Player), "You've already fought in today's raid.");
        var raider = new GuildRaidPlayer { Id = member.Player, Hp = data.MaxHp, MaxHp = data.MaxHp };
        // Players who lost the connection continue with the time they had left.
        if (StatusOf(raid).PlayerStats.GetValueOrDefault(member.Player) is { TotalDamage: > 0 } before)
        {
            raider.TotalDamage = before.TotalDamage;
            raider.SecondsSpentInside = before.SecondsSpentInside;
        }
        if (IsFinite(data.Position))
            raider.Position = data.Position;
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
            After(arrivalTimeout, stay, () => !stay.HasBegun, GuildRaidRemoveReason.Exit);
        StartTicking();
    }

    /// <summary>Ends the fight when its time is up. If the player is disconnected at that moment, the time that they have left is only known later.</summary>
    private void EndInTime(Stay stay)
    {
        long? beganAt = stay.BeganAt;
        var remaining = maxFightTime - TimeSpan.FromSeconds(stay.Seconds);
        After(remaining, stay, () => stay.BeganAt == beganAt && !server.Sessions.IsReconnecting(stay.Player), GuildRaidRemoveReason.Timeout);
    }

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

    /// <summary>Removes a player after a delay, if they haven't left in the meantime and the condition is met.</summary>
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
        stay.AddReportedDamage(report.DamageDone);
    }

    private void StartTicking()
    {
        if (isTicking)
            return;
        isTicking = true;
        server.Queue.Later(tickInterval, Tick);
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
                foreach (var raider in stays)
                    raider.SimulateFight();
                StoreDamage(stays, out bool isWon);
                if (isWon)
                    continue;
                if (Reload(stays[0].Raid) is not { } raid)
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

    /// <summary>Stores what players in the same raid have done since the last call. If this wins the raid, it ends for everybody who is in it.</summary>
    private void StoreDamage(List<Stay> stays, out bool isWon)
    {
        isWon = false;
        var before = Reload(stays[0].Raid);
        long dealt = 0;
        foreach (var stay in stays)
        {
            // The last hit counts only for the health that the boss had left.
            dealt += stay.TakePendingDamage(max: (before?.Hp ?? 0) - dealt);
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
            return;
        server.Data.Run("UPDATE raid SET hp = max(0, hp - $2) WHERE id = $1", before.Id, dealt);
        isWon = before.Hp > 0 && before.Hp <= dealt;
        if (isWon)
            Win(before with { Hp = 0 });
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
        // Players who were removed while they were disconnected share the victory. They learn about it when they reconnect.
        server.Data.OnCommit(() =>
        {
            foreach (string raider in final.PlayerStats.Keys)
                if (missed.TryGetValue(raider, out var removal))
                    missed[raider] = (removal.Run, GuildRaidRemoveReason.RaidCompleted);
        });

        server.Guilds.Set(guild.Id, "highest_raid", Math.Max(guild.HighestRaid, raid.Level));
        server.Leaderboards.StoreScore(LeaderboardId.GuildRaidLevel, guild.Id, raid.Level);
        server.Guilds.Log(guild.Id, $"The guild beat raid level {raid.Level}.");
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
            bool isInformed = server.Sessions.Of(stay.Player) is { } connection && IsSameRun(connection, stay.Run)
                && connection.Send(PacketType.RemovedFromGuildRaid, removal);
            if (!isInformed && stay.Run.Length > 0)
                missed[stay.Player] = (stay.Run, reason);
        });
    }

    private static bool IsSameRun(Connection connection, byte[] run) => run.AsSpan().SequenceEqual(connection.Run);

    /// <summary>
    /// Handles a player who logs in during a raid. A game that was restarted has lost the fight, so the player is removed. A game that was
    /// only disconnected continues the fight, or is told how it ended.
    /// </summary>
    private void Welcome(Connection connection)
    {
        string player = connection.Player!;
        if (inside.TryGetValue(player, out var stay))
        {
            if (!IsSameRun(connection, stay.Run))
                server.Data.Transaction(() => Remove(player, GuildRaidRemoveReason.Exit));
            else if (stay.HasBegun)
            {
                var before = interruptions.GetValueOrDefault(player);
                interruptions[player] = before + stay.Resume(maxInterruption - before);
                EndInTime(stay);
            }
        }
        if (missed.Remove(player, out var removal) && IsSameRun(connection, removal.Run))
            connection.Send(PacketType.RemovedFromGuildRaid, new RemovedFromGuildRaidData { Reason = removal.Reason });
    }

    private void EndOldRaids()
    {
        interruptions.Clear();
        foreach (var stays in ByRaid(stay => stay.Raid.Day != server.Clock.Day))
        {
            StoreDamage(stays, out bool isWon);
            if (!isWon)
                stays.ForEach(stay => End(stay, GuildRaidRemoveReason.PeriodExpired));
        }

        // Of the older raids, only a guild's latest one is ever shown.
        server.Data.Run(
            $"""
            DELETE FROM raid WHERE day < $1 - {DaysKept} AND (
                guild NOT IN (SELECT id FROM guild) OR EXISTS (SELECT 1 FROM raid AS later WHERE later.guild = raid.guild AND later.day > raid.day))
            """,
            server.Clock.Day);
    }

    /// <summary>The time that a player spends in a raid.</summary>
    /// <param name="damage">Total damage that a simulated player will deal, or 0 for real players.</param>
    private sealed class Stay(GameServer server, Raid raid, GuildRaidPlayer record, byte[] run, double damage, bool hasBegun)
    {
        private long lastReport = server.Time.GetTimestamp();
        private double pending;
        private double reported;
        private long? reportsSince;

        public Raid Raid => raid;

        public GuildRaidPlayer Record => record;

        public string Player => record.Id;

        /// <summary>Identifies the run of the game that is in the raid. Empty for simulated players.</summary>
        public byte[] Run => run;

        /// <summary>Timestamp at which the fight began, or would have begun without interruptions. Null until the first report.</summary>
        public long? BeganAt { get; private set; } = hasBegun ? Beginning(server, record) : null;

        public bool HasBegun => BeganAt is not null;

        public uint Seconds => BeganAt is { } began ? (uint)server.Time.GetElapsedTime(began).TotalSeconds : record.SecondsSpentInside;

        /// <summary>Whether this is a simulated player who has dealt all of their damage.</summary>
        public bool IsFinished => damage > 0 && Seconds >= RaidRules.FightSeconds;

        public void Begin() => BeganAt = Beginning(server, record);

        /// <summary>
        /// Gives a player who has reconnected the time back that has passed since their last report, but at most <paramref name="max"/>. Returns
        /// this time.
        /// </summary>
        public TimeSpan Resume(TimeSpan max)
        {
            var time = server.Time.GetElapsedTime(lastReport);
            if (time > max)
                time = max;
            BeganAt += (long)(time.TotalSeconds * server.Time.TimestampFrequency);
            return time;
        }

        /// <summary>Returns the timestamp at which the fight would have begun if the player had never left.</summary>
        private static long Beginning(GameServer server, GuildRaidPlayer record) =>
            server.Time.GetTimestamp() - record.SecondsSpentInside * server.Time.TimestampFrequency;

        public void Hit(double amount) => pending += amount;

        /// <summary>
        /// Adds the damage that the player's game reports. The limit depends on the time, so reporting more often doesn't allow more
        /// damage.
        /// </summary>
        public void AddReportedDamage(long amount)
        {
            lastReport = server.Time.GetTimestamp();
            double times = 1 + server.Time.GetElapsedTime(reportsSince ??= server.Time.GetTimestamp()).TotalSeconds / GuildRaidStatus.ReportSeconds;
            double counted = Math.Clamp(amount, 0, Math.Max(0, raid.MaxHp * MaxDamage * times - reported));
            reported += counted;
            Hit(counted);
        }

        /// <summary>Returns the damage dealt since the last call and adds it to the player's record.</summary>
        public long TakePendingDamage(long max)
        {
            long damage = Math.Min((long)pending, max);
            Take(damage);
            server.Data.OnRollback(() => Take(-damage));
            return damage;

            void Take(long amount)
            {
                pending -= amount;
                record.TotalDamage += amount;
            }
        }

        /// <summary>Moves a simulated player around the boss and deals their damage evenly.</summary>
        public void SimulateFight()
        {
            if (damage == 0)
                return;
            double seconds = server.Time.GetElapsedTime(BeganAt!.Value).TotalSeconds;
            Hit(damage * Math.Min(1, seconds / RaidRules.FightSeconds) - record.TotalDamage - pending);
            double angle = seconds / 6 + Player[^1];
            record.Position = new PlayerPosition { X = (float)(-3.4 + 5 * Math.Cos(angle)), Z = (float)(4.2 + 5 * Math.Sin(angle)) };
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
