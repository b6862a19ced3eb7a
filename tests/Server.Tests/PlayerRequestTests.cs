using System.Globalization;

namespace Server.Tests;

public sealed class PlayerRequestTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>The game and the server use the same classes for packets, so only a comparison with fixed text reveals accidental changes.</summary>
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
    public void Answers_have_agreed_format(string packet, string answer)
    {
        var game = world.LogIn(world.NewPlayer().Player);

        game.Ask(packet);

        Assert.Equal(answer, game.LastReceived);
    }

    [Fact]
    public void Purchase_is_counted_once_and_not_answered()
    {
        var game = world.LogIn(world.NewPlayer().Player);
        const string purchase = """{"type":"ProductPurchased","data":{"receipt":{"product":"gempack_1500","transaction":"t1","date":"2026-01-01"}}}""";

        game.Send(purchase);
        game.Send(purchase);
        game.Send("""{"type":"ProductPurchased","data":{"receipt":"odd"}}""");
        game.Send("""{"type":"EnemiesKilled","data":null}""");

        Assert.Null(game.Receive());
        Assert.Equal(1, world.Server.Data.First("SELECT count(*) FROM purchase", row => row.GetInt64(0)));
    }

    [Fact]
    public void Failed_request_changes_nothing_and_only_sends_error()
    {
        string player = world.NewPlayer().Player;
        var game = world.LogIn(player);
        world.Server.Requests.Add(PacketType.UpdateRegion, ErrorPacketCode.InboxMessageError, request =>
        {
            world.Server.Accounts.SetTester(request.Player, true);
            request.Answer(PacketType.Pong);
            throw new InvalidOperationException();
        });

        Assert.Equal("InboxMessageError", game.Ask("""{"type":"UpdateRegion","data":null}""")["data"]!["code"]!.ToString());
        Assert.Null(game.Receive());
        Assert.False(world.Server.Accounts.Find(player)!.Tester);
    }

    [Fact]
    public void Host_can_link_Discord_account_by_code()
    {
        var game = world.LogIn(world.NewPlayer().Player);
        string code = game.Ask("""{"type":"ViewDiscordToken","data":null}""")["data"]!["discord_token"]!.ToString();

        world.Execute($"link {code} 4711");

        Assert.Equal("4711", game.Receive()!["data"]!["discord_id"]!.ToString());
        world.Time.Advance(TimeSpan.FromMinutes(10));
        world.Server.Pump();
        Assert.Contains("no player", world.Execute($"link {code} 4712"));
    }

    [Fact]
    public void Discord_account_is_linked_automatically_on_own_server()
    {
        var game = world.LogIn(world.NewPlayer().Player);
        game.Ask("""{"type":"ViewDiscordToken","data":null}""");

        world.Time.Advance(TimeSpan.FromSeconds(20));
        world.Server.Pump();

        Assert.Equal("UpdateDiscordId", game.Receive()!["type"]!.ToString());
    }

    [Fact]
    public void Changed_server_time_is_sent_to_games_and_kept_after_restart()
    {
        using var lasting = new TestWorld(onDisk: true);
        var game = lasting.LogIn(lasting.NewPlayer().Player);

        lasting.Execute("time set 2026-03-02T23:59:59");
        Assert.Equal("2026-03-02T23:59:59Z", game.Receive()!["data"]!["server_time"]!.ToString());
        lasting.Execute("time add 00:00:01");
        Assert.Equal("20515", game.Receive()!["data"]!["daily_period"]!.ToString());
        lasting.Restart();

        Assert.Equal(new DateTime(2026, 3, 3), lasting.Server.Clock.UtcNow);
        lasting.Execute("time real");
        Assert.Equal(new DateTime(2026, 1, 1, 12, 0, 0), lasting.Server.Clock.UtcNow);
    }

    [Fact]
    public void Server_can_start_again_whatever_date_has_been_set()
    {
        using var lasting = new TestWorld(onDisk: true);

        lasting.Execute("time set 9999-12-31");

        lasting.Restart();
    }

    /// <param name="machine">Dates of the computer's clock at several starts of the server.</param>
    /// <param name="server">Expected server dates at these starts.</param>
    [Theory]
    [InlineData("2000-01-01 2026-01-02", "2026-01-01 2026-01-02")]
    [InlineData("2026-02-10 2026-02-13 2026-01-02 2025-12-01", "2026-02-10 2026-02-13 2026-01-02 2026-01-02")]
    [InlineData("2025-12-30 2025-12-31", "2026-01-01 2025-12-31")]
    [InlineData("2026-01-10 2026-01-11 2026-01-03", "2026-01-10 2026-01-11 2026-01-03")]
    [InlineData("2026-02-10 2026-02-19 2026-01-15", "2026-02-10 2026-02-19 2026-01-15")]
    [InlineData("2026-01-08 2026-01-15 2026-01-22 2026-01-12", "2026-01-08 2026-01-15 2026-01-22 2026-01-22")]
    [InlineData("2026-03-01 2026-02-10 2026-03-02 2000-01-01 2026-03-03 2000-02-01", "2026-03-01 2026-03-01 2026-03-02 2026-03-02 2026-03-03 2026-03-03")]
    public void Single_start_with_wrong_clock_does_not_change_server_date(string machine, string server)
    {
        using var lasting = new TestWorld(onDisk: true);
        foreach (var (computerDate, serverDate) in machine.Split(' ').Zip(server.Split(' ')))
        {
            lasting.Restart(() => lasting.Time.AdjustTime(DateTimeOffset.Parse(computerDate + "T08:00Z", CultureInfo.InvariantCulture)));
            Assert.Equal((computerDate, serverDate), (computerDate, lasting.Server.Clock.UtcNow.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture)));
        }
    }

    [Theory]
    [InlineData(2026, 1, 4, 2922)]
    [InlineData(2026, 1, 5, 2923)]
    public void Week_starts_on_Monday(int year, int month, int day, int week)
    {
        world.Server.Clock.Set(new DateTime(year, month, day, 0, 0, 0, DateTimeKind.Utc));

        Assert.Equal((uint)week, world.Server.Clock.Week);
    }

    /// <summary>This is how the game knows which request has been answered, refused or not understood.</summary>
    [Theory]
    [InlineData("""{"type":"GetServerTime","data":{"auto":true},"request":7}""", 7)]
    [InlineData("""{"type":"GetPlayerInspect","data":{"player_id":"x"},"request":7}""", 7)]
    [InlineData("""{"type":"NewInALaterVersion","data":null,"request":7}""", 7)]
    [InlineData("""{"type":"GetServerTime","data":{"auto":true}}""", null)]
    public void Answer_repeats_the_number_of_the_request(string packet, int? number) =>
        Assert.Equal(number, (int?)world.LogIn(world.NewPlayer().Player).Ask(packet)["request"]);

    [Fact]
    public void Simulated_failures_affect_only_what_they_name()
    {
        var game = world.LogIn(world.NewPlayer().Player);
        const string time = """{"type":"GetServerTime","data":{"auto":true}}""";

        world.Execute("fail server error GetServerTime Try later.");
        Assert.Equal("Try later.", game.Ask(time)["data"]!["message"]!.ToString());
        world.Execute("fail server mute 24");
        game.Send(time);
        Assert.Null(game.Receive());
        world.Execute("fail server slow 500");
        game.Send(time);
        Assert.Null(game.Receive());
        world.Time.Advance(TimeSpan.FromMilliseconds(500));
        Assert.Equal("ServerTime", game.Receive()!["type"]!.ToString());
        world.Execute("fail none");
        Assert.Equal("ServerTime", game.Ask(time)["type"]!.ToString());
        world.Execute("fail server drop");
        game.Send(time);
        Assert.False(game.IsOpen);
        Assert.Contains("no failure", world.Execute("fail server nonsense"));
    }

    [Fact]
    public void Delayed_answers_keep_their_order()
    {
        var game = world.LogIn(world.NewPlayer().Player);
        world.Execute("fail server slow 500");
        game.Send("""{"type":"GetServerTime","data":{"auto":true},"request":1}""");
        world.Execute("fail none");
        game.Send("""{"type":"GetServerTime","data":{"auto":true},"request":2}""");
        world.Time.Advance(TimeSpan.FromMilliseconds(500));
        Assert.Equal([1, 2], new[] { game.Receive(), game.Receive() }.Select(answer => (int)answer!["request"]!));
    }
}
