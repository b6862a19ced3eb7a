namespace Server.Tests;

public sealed class LeaderboardTests : IDisposable
{
    private readonly TestWorld world = new(onDisk: true);

    public void Dispose() => world.Dispose();

    [Fact]
    public void The_better_score_leads_and_then_whoever_was_first()
    {
        var (ann, ben, cleo) = (world.Enter("Ann", 10), world.Enter("Ben", 10), world.Enter("Cleo", 10));
        Report(ann, 50);
        world.Time.Advance(TimeSpan.FromSeconds(1));
        Report(ben, 50);
        Report(cleo, 70, LeaderboardSpec.Bow);
        Report(cleo, 20, LeaderboardSpec.Rifle);

        var board = View(ben, "PlayerEternalRiftLevel");
        Assert.Equal(["Cleo", "Ann", "Ben"], board.Entries.Select(entry => entry.Name));
        Assert.Equal((50L, 3L, LeaderboardEntityType.Player), (board.Score, board.Rank, board.EntityType));
        Assert.Equal((1, 1, 80u, 2000u), (board.Rewards[0].MinRank, board.Rewards[0].MaxRank, board.Rewards[0].Reward.Currencies[0].CurrencyType,
            board.Rewards[0].Reward.Currencies[0].CurrencyAmount));
        Assert.Equal(["Cleo"], View(ben, "PlayerEternalRiftLevelBow").Entries.Select(entry => entry.Name));
        Assert.Equal((20L, (long?)null), (View(cleo, "PlayerEternalRiftLevelRifle").Score, View(ben, "PlayerEternalRiftLevelRifle").Rank));
        Assert.Empty(View(ben, "PlayerEternalRiftLevel", LeaderboardPeriod.AllTime).Rewards);

        var own = ann.Get<LeaderboardScoreData>(
            PacketType.GetLeaderboardScore, new GetLeaderboardScoreData { LeaderboardId = "PlayerEternalRiftLevel", Period = LeaderboardPeriod.Weekly });
        Assert.Equal((50L, 2L), (own.Score, own.Rank));
    }

    [Theory]
    [InlineData("PlayerBossTowerScore", 17_000, null, true)]
    [InlineData("PlayerBossTowerScore", 17_001, null, false)]
    [InlineData("PlayerBossTowerScore", 0, null, false)]
    [InlineData("PlayerBossTowerScore", -1, null, false)]
    [InlineData("PlayerBossTowerScoreBow", 10, null, false)]
    [InlineData("PlayerHeroPower", 10, LeaderboardSpec.Bow, false)]
    [InlineData("PlayerHeroicProvingGroundsScore", 10, (LeaderboardSpec)9, false)]
    [InlineData("PlayerHeroicProvingGroundsScore", 10, LeaderboardSpec.Scythe, true)]
    [InlineData("GuildRaidLevel", 10, null, false)]
    [InlineData("23", 10, null, false)]
    [InlineData("Nonsense", 10, null, false)]
    public void Only_possible_scores_count(string board, long score, LeaderboardSpec? weapon, bool counts)
    {
        var ann = world.Enter("Ann", 10);

        string? refusal = ann.Refusal(PacketType.AddLeaderboardScore, new LeaderBoardUpdateData { LeaderboardId = board, Score = score, Spec = weapon });

        Assert.Equal(counts, refusal is null);
        Assert.Equal(counts, world.Server.Data.First("SELECT 1 FROM score", _ => true));
    }

    [Theory]
    [InlineData("PlayerHeroPower", LeaderboardPeriod.Weekly)]
    [InlineData("PlayerBossTowerScore", LeaderboardPeriod.Daily)]
    [InlineData("PlayerBossTowerScore", (LeaderboardPeriod)7)]
    [InlineData("-5", LeaderboardPeriod.AllTime, "This leaderboard doesn't exist.")]
    public void Boards_have_only_their_own_periods(string board, LeaderboardPeriod period, string refusal = "This leaderboard isn't available for this period.") => Assert.Equal(
        refusal,
        world.Enter("Ann", 10).Refusal(PacketType.ViewLeaderboard, new ViewLeaderboardData { LeaderboardId = board, Period = period }));

    /// <summary>The week ends while the server is off, running, or set across; a month may pass as well.</summary>
    [Theory]
    [InlineData("off", 3)]
    [InlineData("off", 40)]
    [InlineData("running", 4)]
    [InlineData("set", 4)]
    [InlineData("set", 31)]
    public void Every_ended_week_is_paid_once(string server, int days)
    {
        var (ann, ben) = (world.Enter("Ann", 10), world.Enter("Ben", 10));
        Report(ann, 90);
        Report(ben, 80);
        string player = ben.Player;

        // The first of January 2026 is a Thursday.
        world.Say("time set 2026-01-01T22:00:00");
        Assert.Empty(Medals(player));
        if (server == "set")
            world.Say($"time add {days}.00:00:00");
        else if (server == "running")
            world.Pass(TimeSpan.FromDays(days), TimeSpan.FromMinutes(5));
        else
            world.Restart(() => world.Time.Advance(TimeSpan.FromDays(days) + TimeSpan.FromHours(3)));

        Assert.Equal([1600u], Medals(player));
        world.Restart();
        world.Say("time add 7.00:00:00");
        world.Say("time add -21.00:00:00");
        world.Say("time add 21.00:00:00");
        Assert.Equal([1600u], Medals(player));
        Assert.Empty(world.Log);
    }

    [Fact]
    public void Guilds_compete_with_the_strength_of_their_members()
    {
        using var guilds = new GuildWorld();
        guilds.World.Enter("Karl", 1000).Ask(PacketType.CreateGuild, GuildWorld.Wanted("Lone Wolf", "LONE"));

        var board = View(guilds.Member, "GuildAttackPower", LeaderboardPeriod.AllTime);

        Assert.Equal([("Lone Wolf", 1000L), ("Night Owls", 900L)], board.Entries.Select(entry => (entry.Name, entry.Score)));
        Assert.Equal((900L, 2L, LeaderboardEntityType.Guild), (board.Score, board.Rank, board.EntityType));
        Assert.Null(View(guilds.Stranger, "GuildAttackPower", LeaderboardPeriod.AllTime).Rank);
    }

    private static void Report(TestGame game, long level, LeaderboardSpec? weapon = null) => Assert.Null(
        game.Refusal(PacketType.AddLeaderboardScore, new LeaderBoardUpdateData { LeaderboardId = "PlayerEternalRiftLevel", Score = level, Spec = weapon }));

    private static LeaderboardScreenData View(TestGame game, string board, LeaderboardPeriod period = LeaderboardPeriod.Weekly) =>
        game.Get<LeaderboardScreenData>(PacketType.ViewLeaderboard, new ViewLeaderboardData { LeaderboardId = board, Period = period });

    private uint[] Medals(string player) =>
    [
        .. world.Enter(player).Get<InboxMenuData>(PacketType.ViewInbox).Messages
            .SelectMany(mail => mail.Loot?.Currencies ?? [])
            .Where(currency => currency.CurrencyType == (uint)CurrencyType.LeaderboardMedal)
            .Select(currency => currency.CurrencyAmount),
    ];
}
