namespace Server.Tests;

public sealed class LeaderboardTests : IDisposable
{
    private readonly TestWorld world = new(onDisk: true);

    public void Dispose() => world.Dispose();

    [Fact]
    public void Leaderboard_is_sorted_by_score_and_then_by_time()
    {
        var (ann, ben, cleo) = (world.LogIn("Ann", 10), world.LogIn("Ben", 10), world.LogIn("Cleo", 10));
        ReportScore(ann, 50);
        world.Time.Advance(TimeSpan.FromSeconds(1));
        ReportScore(ben, 50);
        ReportScore(cleo, 70, LeaderboardSpec.Bow);
        ReportScore(cleo, 20, LeaderboardSpec.Rifle);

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
    public void Impossible_scores_are_rejected(string board, long score, LeaderboardSpec? weapon, bool counts)
    {
        var ann = world.LogIn("Ann", 10);

        string? refusal = ann.Refusal(PacketType.AddLeaderboardScore, new LeaderBoardUpdateData { LeaderboardId = board, Score = score, Spec = weapon });

        Assert.Equal(counts, refusal is null);
        Assert.Equal(counts, world.Server.Data.First("SELECT 1 FROM score", _ => true));
    }

    [Theory]
    [InlineData("PlayerHeroPower", LeaderboardPeriod.Weekly)]
    [InlineData("PlayerBossTowerScore", LeaderboardPeriod.Daily)]
    [InlineData("PlayerBossTowerScore", (LeaderboardPeriod)7)]
    [InlineData("-5", LeaderboardPeriod.AllTime, "This leaderboard doesn't exist.")]
    public void Leaderboard_rejects_periods_that_it_does_not_have(string board, LeaderboardPeriod period, string refusal = "This leaderboard isn't available for this period.") => Assert.Equal(
        refusal,
        world.LogIn("Ann", 10).Refusal(PacketType.ViewLeaderboard, new ViewLeaderboardData { LeaderboardId = board, Period = period }));

    /// <summary>The week ends while the server is off or running, or because the server time is changed. More than one week can pass.</summary>
    [Theory]
    [InlineData("off", 3)]
    [InlineData("off", 40)]
    [InlineData("running", 4)]
    [InlineData("set", 4)]
    [InlineData("set", 31)]
    public void Weekly_reward_is_given_once(string server, int days)
    {
        var (ann, ben) = (world.LogIn("Ann", 10), world.LogIn("Ben", 10));
        ReportScore(ann, 90);
        ReportScore(ben, 80);
        string player = ben.Player;

        // January 1, 2026 is a Thursday.
        world.Execute("time set 2026-01-01T22:00:00");
        Assert.Empty(Medals(player));
        if (server == "set")
            world.Execute($"time add {days}.00:00:00");
        else if (server == "running")
            world.Pass(TimeSpan.FromDays(days), TimeSpan.FromMinutes(5));
        else
            world.Restart(() => world.Time.Advance(TimeSpan.FromDays(days) + TimeSpan.FromHours(3)));

        Assert.Equal([1600u], Medals(player));
        world.Restart();
        world.Execute("time add 7.00:00:00");
        world.Execute("time add -21.00:00:00");
        world.Execute("time add 21.00:00:00");
        Assert.Equal([1600u], Medals(player));
        Assert.Empty(world.Log);
    }

    [Fact]
    public void Scores_of_later_weeks_are_deleted_if_a_tester_sets_the_clock_back()
    {
        var ann = world.LogIn("Ann", 10);
        world.Execute("time add 14.00:00:00");
        ReportScore(ann, 90);

        world.Execute("time add -14.00:00:00");
        world.Execute("time add 14.00:00:00");

        Assert.Null(View(ann, "PlayerEternalRiftLevel").Score);
        Assert.Equal(90, View(ann, "PlayerEternalRiftLevel", LeaderboardPeriod.AllTime).Score);
    }

    [Fact]
    public void Score_of_guild_is_total_power_of_members()
    {
        using var guilds = new GuildWorld();
        guilds.World.LogIn("Karl", 1000).Ask(PacketType.CreateGuild, GuildWorld.NewGuild("Lone Wolf", "LONE"));

        var board = View(guilds.Member, "GuildAttackPower", LeaderboardPeriod.AllTime);

        Assert.Equal([("Lone Wolf", 1000L), ("Night Owls", 900L)], board.Entries.Select(entry => (entry.Name, entry.Score)));
        Assert.Equal((900L, 2L, LeaderboardEntityType.Guild), (board.Score, board.Rank, board.EntityType));
        Assert.Null(View(guilds.Stranger, "GuildAttackPower", LeaderboardPeriod.AllTime).Rank);
    }

    private static void ReportScore(TestGame game, long level, LeaderboardSpec? weapon = null) => Assert.Null(
        game.Refusal(PacketType.AddLeaderboardScore, new LeaderBoardUpdateData { LeaderboardId = "PlayerEternalRiftLevel", Score = level, Spec = weapon }));

    private static LeaderboardScreenData View(TestGame game, string board, LeaderboardPeriod period = LeaderboardPeriod.Weekly) =>
        game.Get<LeaderboardScreenData>(PacketType.ViewLeaderboard, new ViewLeaderboardData { LeaderboardId = board, Period = period });

    private uint[] Medals(string player) =>
    [
        .. world.LogIn(player).Get<InboxMenuData>(PacketType.ViewInbox).Messages
            .SelectMany(mail => mail.Loot?.Currencies ?? [])
            .Where(currency => currency.CurrencyType == (uint)CurrencyType.LeaderboardMedal)
            .Select(currency => currency.CurrencyAmount),
    ];
}
