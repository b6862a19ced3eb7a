using System.Text.Json;
using static Server.Refusal;

namespace Server;

internal sealed record LeaderboardRules
{
    public RankReward[] Rewards { get; init; } = [];
}

internal sealed record RankReward(int From, int To, uint Medals);

/// <summary>
/// The leaderboards, most of them both for the week and for all time. The higher score ranks first, then the one that was reached first.
/// Simulated players rank below real ones with the same score. Every Monday, players get rewards for the weekly leaderboards.
/// </summary>
internal sealed class Leaderboards
{
    private const int MaxEntries = 100;
    private const uint AllTime = 0;
    private const int WeeksKept = 8;

    private static readonly Dictionary<LeaderboardId, (string Name, string Score, long Cap, bool IsWeekly)> bases = new()
    {
        [LeaderboardId.PlayerHeroPower] = ("Hero Power", "Power", Profiles.MaxPower, false),
        [LeaderboardId.PlayerBossTowerScore] = ("The Tower", "Score", 17_000, true),
        [LeaderboardId.PlayerHeroicProvingGroundsScore] = ("Proving Grounds", "Wave", 10_000, true),
        [LeaderboardId.PlayerEternalRiftLevel] = ("Eternal Rift", "Level", 10_000, true),
        [LeaderboardId.PlayerHeroicEternalRiftLevel] = ("Heroic Rift", "Level", 10_000, true),
        [LeaderboardId.GuildRaidLevel] = ("Guild Raid", "Level", 100, true),
        [LeaderboardId.GuildAttackPower] = ("Guild Power", "Power", long.MaxValue, false),
    };

    private readonly GameServer server;

    public Leaderboards(GameServer server)
    {
        this.server = server;
        server.Requests.Add(PacketType.AddLeaderboardScore, ErrorPacketCode.LeaderboardUpdateScoreError, AddScore);
        server.Requests.Add(PacketType.ViewLeaderboard, ErrorPacketCode.ViewLeaderboardError, View);
        server.Requests.Add(PacketType.GetLeaderboardScore, ErrorPacketCode.GetLeaderboardScoreError, ViewOwn);
        server.Calendar.DayBegins += PayEndedWeeks;
    }

    private LeaderboardRules Rules => server.Content.Leaderboards.Value;

    /// <summary>Stores the score of a player or guild if it is their best of all time or of this week.</summary>
    public void StoreScore(LeaderboardId board, string id, long score)
    {
        uint[] periods = bases[BaseOf(board).Base].IsWeekly ? [AllTime, server.Clock.Week] : [AllTime];
        foreach (uint period in periods)
            server.Data.Run(
                """
                INSERT INTO score (board, period, id, score, reached) VALUES ($1, $2, $3, $4, $5)
                ON CONFLICT (board, period, id) DO UPDATE SET score = excluded.score, reached = excluded.reached WHERE excluded.score > score
                """,
                (int)board,
                period,
                id,
                score,
                server.Clock.UtcNow.Stored());
    }

    /// <summary>
    /// Returns the main leaderboard that a leaderboard belongs to, and its weapon, which is null for main leaderboards. In the enum, each main leaderboard is
    /// followed by those for individual weapons, in the order of <see cref="LeaderboardSpec"/>.
    /// </summary>
    private static (LeaderboardId Base, LeaderboardSpec? Spec) BaseOf(LeaderboardId board)
    {
        var main = bases.Keys.Where(id => id <= board).Max();
        return main == board ? (board, null) : (main, (LeaderboardSpec)(board - main - 1));
    }

    private static bool IsOfGuilds(LeaderboardId board) => board is LeaderboardId.GuildRaidLevel or LeaderboardId.GuildAttackPower;

    private static bool HasWeapons(LeaderboardId board) => !IsOfGuilds(board) && board != LeaderboardId.PlayerHeroPower;

    private static LeaderboardId ParseBoard(string name) =>
        Enum.TryParse<LeaderboardId>(name, out var board) && Enum.IsDefined(board) && board.ToString() == name
            ? board
            : throw new Refusal("This leaderboard doesn't exist.");

    private void AddScore(Request request)
    {
        var reached = request.Read<LeaderBoardUpdateData>();
        var board = ParseBoard(reached.LeaderboardId);
        Require(bases.ContainsKey(board) && !IsOfGuilds(board), "This leaderboard doesn't accept scores.");
        Require(reached.Score > 0 && reached.Score <= bases[board].Cap, "This score isn't possible.");
        Require(reached.Spec is null || (HasWeapons(board) && Enum.IsDefined(reached.Spec.Value)), "This leaderboard has no weapon rankings.");
        StoreScore(board, request.Player, reached.Score);
        if (reached.Spec is { } weapon)
            StoreScore(board + 1 + (int)weapon, request.Player, reached.Score);
        request.Answer(PacketType.LeaderboardUpdateScoreSuccess, new LeaderboardUpdateScoreSuccessData { LeaderboardId = reached.LeaderboardId });
    }

    private uint PeriodOf(LeaderboardId board, LeaderboardPeriod period) => period switch
    {
        LeaderboardPeriod.AllTime => AllTime,
        LeaderboardPeriod.Weekly when bases[BaseOf(board).Base].IsWeekly => server.Clock.Week,
        _ => throw new Refusal("This leaderboard isn't available for this period."),
    };

    private void View(Request request)
    {
        var data = request.Read<ViewLeaderboardData>();
        var board = ParseBoard(data.LeaderboardId);
        uint period = PeriodOf(board, data.Period);
        var ranking = RankingOf(board, period, server.Clock.UtcNow);
        var (main, weapon) = BaseOf(board);
        var own = ranking.Of(Competitor(request.Player, board));
        request.Answer(PacketType.LeaderboardScreen, new LeaderboardScreenData
        {
            Name = weapon is null ? bases[main].Name : $"{bases[main].Name} ({weapon})",
            ScoreName = bases[main].Score,
            Score = own?.Score,
            Rank = own?.Rank,
            EntityType = IsOfGuilds(board) ? LeaderboardEntityType.Guild : LeaderboardEntityType.Player,
            Entries = [.. IsOfGuilds(board) ? ranking.Top(MaxEntries).Select(GuildEntry).OfType<LeaderboardEntityData>() : PlayerEntries(ranking.Top(MaxEntries))],
            Rewards = !Pays(board) || period == AllTime ? [] :
            [
                .. Rules.Rewards.Select(band => new LeaderboardRankReward
                {
                    MinRank = band.From,
                    MaxRank = band.To,
                    Reward = Mailbox.Pay(CurrencyType.LeaderboardMedal, band.Medals),
                }),
            ],
        });
    }

    private void ViewOwn(Request request)
    {
        var data = request.Read<GetLeaderboardScoreData>();
        var board = ParseBoard(data.LeaderboardId);
        var own = RankingOf(board, PeriodOf(board, data.Period), server.Clock.UtcNow).Of(Competitor(request.Player, board));
        request.Answer(
            PacketType.LeaderboardScore, new LeaderboardScoreData { LeaderboardId = data.LeaderboardId, Score = own?.Score, Rank = own?.Rank });
    }

    private string Competitor(string player, LeaderboardId board) => IsOfGuilds(board) ? server.Guilds.MemberOf(player)?.Guild ?? "" : player;

    private static bool Pays(LeaderboardId board) => bases.TryGetValue(board, out var rules) && rules.IsWeekly && !IsOfGuilds(board);

    /// <param name="at">Time for which the scores of simulated players are computed.</param>
    private Ranking RankingOf(LeaderboardId board, uint period, DateTime at)
    {
        if (board == LeaderboardId.GuildAttackPower)
            return new Ranking(server.Guilds.All().Select(guild => new Entry(guild.Id, server.Guilds.PowerOf(guild.Id), 0)));
        var scores = server.Data.All(
            "SELECT id, score, reached FROM score WHERE board = $1 AND period = $2",
            row => new Entry(row.GetString(0), row.GetInt64(1), row.GetInt64(2)),
            (int)board,
            period);
        return new Ranking(scores.Concat(board == LeaderboardId.GuildRaidLevel ? SimulatedGuilds() : SimulatedPlayers(board, period != AllTime, at)));
    }

    private IEnumerable<Entry> SimulatedGuilds() =>
        from guild in server.Guilds.All()
        where guild.HighestRaid > 0 && !server.Guilds.IsStored(guild.Id)
        select new Entry(guild.Id, guild.HighestRaid, long.MaxValue);

    private IEnumerable<Entry> SimulatedPlayers(LeaderboardId board, bool isWeekly, DateTime at)
    {
        var (main, weapon) = BaseOf(board);
        for (int number = 1; number <= server.Population.Count; number++)
            if ((weapon is null || server.Population.WeaponOf(number) == weapon) && server.Population.ScoreOf(number, main, isWeekly, at) is > 0 and var score)
                yield return new Entry(Population.PlayerId(number), score, long.MaxValue);
    }

    /// <summary>Loads real players and their guilds with a single query, because this page is opened often.</summary>
    private IEnumerable<LeaderboardEntityData> PlayerEntries(List<Entry> entries)
    {
        var storedEntries = server.Data.All(
            """
            SELECT profile.player, profile.name, avatar, guild.id, guild.name
            FROM json_each($1) JOIN profile ON profile.player = value LEFT JOIN member USING (player) LEFT JOIN guild ON guild.id = member.guild
            """,
            row => new LeaderboardEntityData
            {
                Id = row.GetString(0),
                Name = row.GetString(1),
                AvatarIndex = row.Count(2),
                Parent = Parent(row.TextOrNull(3), row.TextOrNull(4)),
            },
            JsonSerializer.Serialize(entries.Select(entry => entry.Id))).ToDictionary(entity => entity.Id);
        foreach (var entry in entries)
        {
            var entity = storedEntries.GetValueOrDefault(entry.Id) ?? SimulatedEntry(entry.Id);
            if (entity is null)
                continue;
            entity.Score = entry.Score;
            yield return entity;
        }
    }

    private LeaderboardEntityData? SimulatedEntry(string id)
    {
        if (server.Population.PlayerOf(id) is not { } number)
            return null;
        var person = server.Population.Person(number);
        var guild = server.Guilds.MemberOf(id) is { } member ? server.Guilds.Find(member.Guild) : null;
        return new LeaderboardEntityData { Id = id, Name = person.Name, AvatarIndex = person.Avatar, Parent = Parent(guild?.Id, guild?.Name) };
    }

    private static LeaderboardEntityParentData? Parent(string? id, string? name) => id is null ? null : new() { Id = id, Name = name! };

    private LeaderboardEntityData? GuildEntry(Entry entry) => server.Guilds.Find(entry.Id) is not { } guild ? null : new LeaderboardEntityData
    {
        Id = guild.Id,
        Name = guild.Name,
        EmblemIndex = guild.Emblem,
        IconIndex = guild.Icon,
        Score = entry.Score,
    };

    /// <summary>
    /// Sends the rewards for all weeks that have ended, including those that ended while the server was off. Each score is rewarded only
    /// once, whatever happens to the clock.
    /// </summary>
    private void PayEndedWeeks()
    {
        var ended = server.Data.All(
            "SELECT DISTINCT board, period FROM score WHERE period > 0 AND period < $1 AND NOT is_paid",
            row => (Board: (LeaderboardId)row.GetInt32(0), Week: row.Count(1)),
            server.Clock.Week);
        foreach (var (board, week) in ended)
        {
            if (Pays(board))
                Pay(board, week);
            server.Data.Run("UPDATE score SET is_paid = 1 WHERE board = $1 AND period = $2", (int)board, week);
        }
        server.Data.Run($"DELETE FROM score WHERE period > 0 AND period < $1 - {WeeksKept}", server.Clock.Week);
    }

    private void Pay(LeaderboardId board, uint week)
    {
        var ranking = RankingOf(board, week, ServerClock.StartOfWeek(week + 1).AddMilliseconds(-1));
        var unpaid = server.Data.All(
            "SELECT id FROM score WHERE board = $1 AND period = $2 AND NOT is_paid", row => row.GetString(0), (int)board, week);
        foreach (string player in unpaid)
            if (ranking.Of(player) is { } place
                && Array.Find(Rules.Rewards, band => band.From <= place.Rank && place.Rank <= band.To) is { } band
                && server.Accounts.Find(player) is not null)
                server.Mailbox.Send(
                    player,
                    "leaderboard",
                    [place.Rank, bases[board].Name],
                    letter => letter.Loot = Mailbox.Pay(CurrencyType.LeaderboardMedal, band.Medals));
    }

    private sealed record Entry(string Id, long Score, long Reached);

    private sealed class Ranking(IEnumerable<Entry> entries)
    {
        private readonly List<Entry> sorted = [.. entries.OrderByDescending(entry => entry.Score).ThenBy(entry => entry.Reached)];

        public List<Entry> Top(int count) => sorted.GetRange(0, Math.Min(count, sorted.Count));

        public (long Score, long Rank)? Of(string id) =>
            sorted.FindIndex(entry => entry.Id == id) is >= 0 and var place ? (sorted[place].Score, place + 1) : null;
    }
}
