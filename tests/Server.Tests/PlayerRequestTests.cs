using System.Globalization;

namespace Server.Tests;

public sealed class PlayerRequestTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>Game and server share their records, so a common mistake shows only against fixed text.</summary>
    [Theory]
    [InlineData(
        """{"type":"GetServerTime","data":{"auto":true}}""", """{"type":"ServerTime","data":{"daily_period":20454,"server_time":"2026-01-01T12:00:00Z"}}""")]
    [InlineData("""{"type":24}""", """{"type":"ServerTime","data":{"daily_period":20454,"server_time":"2026-01-01T12:00:00Z"}}""")]
    [InlineData(
        """{"type":"GetPlayerStatus","data":null}""",
        """{"type":"PlayerStatus","data":{"guild":null,"unread_inbox_message_count":1,"server_time":"2026-01-01T12:00:00Z","discord_id":null,"server_tester":false}}""")]
    [InlineData(
        """{"type":"GetGameFeatures","data":null}""",
        """{"type":"GameFeatures","data":{"features":{"HeroPassTrack":true,"GrowthFundTrack":true,"WeeklySigninTrack":true,"MonthlySigninTrack":true}}}""")]
    [InlineData("""{"type":"Ping","data":null}""", """{"type":"Pong","data":null}""")]
    public void Answers_have_the_agreed_form(string packet, string answer)
    {
        var game = world.Enter(world.NewPlayer().Player);

        game.Ask(packet);

        Assert.Equal(answer, game.LastHeard);
    }

    [Fact]
    public void A_purchase_counts_once_and_is_never_answered()
    {
        var game = world.Enter(world.NewPlayer().Player);
        const string Purchase = """{"type":"ProductPurchased","data":{"receipt":{"product":"gempack_1500","transaction":"t1","date":"2026-01-01"}}}""";

        game.Send(Purchase);
        game.Send(Purchase);
        game.Send("""{"type":"ProductPurchased","data":{"receipt":"odd"}}""");
        game.Send("""{"type":"EnemiesKilled","data":null}""");

        Assert.Null(game.Hear());
        Assert.Equal(1, world.Server.Data.First("SELECT count(*) FROM purchase", row => row.GetInt64(0)));
    }

    [Fact]
    public void A_request_that_fails_halfway_changes_nothing_and_reports_no_success()
    {
        string player = world.NewPlayer().Player;
        var game = world.Enter(player);
        world.Server.Requests.Add(PacketType.UpdateRegion, ErrorPacketCode.InboxMessageError, request =>
        {
            world.Server.Accounts.SetTester(request.Player, true);
            request.Answer(PacketType.Pong);
            throw new InvalidOperationException();
        });

        Assert.Equal("InboxMessageError", game.Ask("""{"type":"UpdateRegion","data":null}""")["data"]!["code"]!.ToString());
        Assert.Null(game.Hear());
        Assert.False(world.Server.Accounts.Find(player)!.Tester);
    }

    [Fact]
    public void The_host_links_a_player_by_the_code_on_his_screen()
    {
        var game = world.Enter(world.NewPlayer().Player);
        string code = game.Ask("""{"type":"ViewDiscordToken","data":null}""")["data"]!["discord_token"]!.ToString();

        world.Say($"link {code} 4711");

        Assert.Equal("4711", game.Hear()!["data"]!["discord_id"]!.ToString());
        world.Time.Advance(TimeSpan.FromMinutes(10));
        world.Server.Pump();
        Assert.Contains("no player", world.Say($"link {code} 4712"));
    }

    [Fact]
    public void Who_plays_alone_is_linked_without_a_host()
    {
        var game = world.Enter(world.NewPlayer().Player);
        game.Ask("""{"type":"ViewDiscordToken","data":null}""");

        world.Time.Advance(TimeSpan.FromSeconds(20));
        world.Server.Pump();

        Assert.Equal("UpdateDiscordId", game.Hear()!["type"]!.ToString());
    }

    [Fact]
    public void A_set_clock_reaches_every_game_at_once_and_outlives_a_restart()
    {
        using var lasting = new TestWorld(onDisk: true);
        var game = lasting.Enter(lasting.NewPlayer().Player);

        lasting.Say("time set 2026-03-02T23:59:59");
        Assert.Equal("2026-03-02T23:59:59Z", game.Hear()!["data"]!["server_time"]!.ToString());
        lasting.Say("time add 00:00:01");
        Assert.Equal("20515", game.Hear()!["data"]!["daily_period"]!.ToString());
        lasting.Restart();

        Assert.Equal(new DateTime(2026, 3, 3), lasting.Server.Clock.UtcNow);
        lasting.Say("time real");
        Assert.Equal(new DateTime(2026, 1, 1, 12, 0, 0), lasting.Server.Clock.UtcNow);
    }

    /// <summary>An empty battery, a wrong month: the machine's date at some starts, and the server's.</summary>
    [Theory]
    [InlineData("2000-01-01 2026-01-02", "2026-01-01 2026-01-02")]
    [InlineData("2026-02-10 2026-02-13 2026-01-02 2025-12-01", "2026-02-10 2026-02-13 2026-01-02 2026-01-02")]
    [InlineData("2025-12-30 2025-12-31", "2026-01-01 2025-12-31")]
    [InlineData("2026-01-10 2026-01-11 2026-01-03", "2026-01-10 2026-01-11 2026-01-03")]
    [InlineData("2026-02-10 2026-02-19 2026-01-15", "2026-02-10 2026-02-19 2026-01-15")]
    [InlineData("2026-01-08 2026-01-15 2026-01-22 2026-01-12", "2026-01-08 2026-01-15 2026-01-22 2026-01-22")]
    [InlineData("2026-03-01 2026-02-10 2026-03-02 2000-01-01 2026-03-03 2000-02-01", "2026-03-01 2026-03-01 2026-03-02 2026-03-02 2026-03-03 2026-03-03")]
    public void One_start_with_a_wrong_clock_ends_nothing(string machine, string server)
    {
        using var lasting = new TestWorld(onDisk: true);
        foreach (var (told, believed) in machine.Split(' ').Zip(server.Split(' ')))
        {
            lasting.Restart(() => lasting.Time.AdjustTime(DateTimeOffset.Parse(told + "T08:00Z", CultureInfo.InvariantCulture)));
            Assert.Equal((told, believed), (told, lasting.Server.Clock.UtcNow.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture)));
        }
    }

    [Theory]
    [InlineData(2026, 1, 4, 2922)]
    [InlineData(2026, 1, 5, 2923)]
    public void Weeks_change_on_Monday(int year, int month, int day, int week)
    {
        world.Server.Clock.Set(new DateTime(year, month, day, 0, 0, 0, DateTimeKind.Utc));

        Assert.Equal((uint)week, world.Server.Clock.Week);
    }

    [Fact]
    public void Failures_on_purpose_hit_what_they_name()
    {
        var game = world.Enter(world.NewPlayer().Player);
        const string Time = """{"type":"GetServerTime","data":{"auto":true}}""";

        world.Say("fail server error GetServerTime Try later.");
        Assert.Equal("Try later.", game.Ask(Time)["data"]!["message"]!.ToString());
        world.Say("fail server mute 24");
        game.Send(Time);
        Assert.Null(game.Hear());
        world.Say("fail server slow 500");
        game.Send(Time);
        Assert.Null(game.Hear());
        world.Time.Advance(TimeSpan.FromMilliseconds(500));
        Assert.Equal("ServerTime", game.Hear()!["type"]!.ToString());
        world.Say("fail none");
        Assert.Equal("ServerTime", game.Ask(Time)["type"]!.ToString());
        world.Say("fail server drop");
        game.Send(Time);
        Assert.False(game.IsOpen);
        Assert.Contains("no failure", world.Say("fail server nonsense"));
    }
}
