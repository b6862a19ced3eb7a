namespace Server.Tests;

public sealed class LoginTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData("not logged in", "Please log in first.")]
    [InlineData("old version", "Please update your game to the latest version.")]
    [InlineData("no token", "Your sign-in has expired. Please sign in again.")]
    [InlineData("forged token", "Your sign-in has expired. Please sign in again.")]
    [InlineData("ended token", "Your sign-in has expired. Please sign in again.")]
    [InlineData("unknown account", "This account is disabled.")]
    [InlineData("disabled", "This account is disabled.")]
    [InlineData("other run", "You are signed in on another device.")]
    [InlineData("other player's run", "You are signed in on another device.")]
    public void A_login_that_is_not_in_order_is_refused_and_the_line_closed(string flaw, string text)
    {
        var (player, token) = world.NewPlayer();
        var (other, _) = world.NewPlayer();
        string? run = world.Enter(player).RunToken;
        string? othersRun = world.Enter(other).RunToken;
        var game = world.Connect();
        if (flaw == "old version")
            world.Server.Faults.Set("server", "version");
        if (flaw == "disabled")
            world.Say($"ban {player}");
        if (flaw == "ended token")
            world.Time.Advance(TimeSpan.FromHours(1));

        var answer = flaw switch
        {
            "not logged in" => game.Ask("""{"type":"GetServerTime","data":{"auto":true}}"""),
            "no token" => game.LogIn("", null),
            "forged token" => game.LogIn(token.Replace(player, other), null),
            "unknown account" => game.LogIn(world.TokenOf("nobody"), null),
            "other run" => game.LogIn(token, null, "another"),
            "other player's run" => game.LogIn(token, null, othersRun),
            "ended token" => game.LogIn(token, null),
            _ => game.LogIn(token, null, run),
        };

        Assert.Equal("Error", answer["type"]!.ToString());
        Assert.Equal("LoginError", answer["data"]!["code"]!.ToString());
        Assert.Equal(text, answer["data"]!["message"]!.ToString());
        Assert.False(game.IsOpen);
        Assert.True(game.Ended.IsCompleted);
    }

    [Fact]
    public void An_ended_token_still_serves_the_same_run_for_a_day()
    {
        var (player, token) = world.NewPlayer();
        string run = world.Enter(player).RunToken!;

        world.Time.Advance(TimeSpan.FromHours(24));
        Assert.Equal("LoginSuccess", world.Connect().LogIn(token, null, run)["type"]!.ToString());

        world.Time.Advance(TimeSpan.FromHours(1));
        Assert.Equal("Error", world.Connect().LogIn(token, null, run)["type"]!.ToString());
    }

    [Theory]
    [InlineData(3, 10, 3, 11, true)]
    [InlineData(3, 10, 3, 10, true)]
    [InlineData(3, 10, 3, 9, false)]
    [InlineData(3, 10, 4, 1, true)]
    [InlineData(3, 10, 2, 9000, false)]
    [InlineData(3, 10, -1, 0, false)]
    public void A_new_run_keeps_its_save_unless_the_stored_one_is_further_on(long sessions, long saves, long brought, long broughtSaves, bool keeps)
    {
        string player = world.NewPlayer().Player;
        string stored = TestWorld.Save(sessions, saves);
        string own = TestWorld.Save(brought, broughtSaves, """, "own": true""");
        world.Enter(player, stored).Leave();

        var answer = world.Connect().LogIn(world.TokenOf(player), own);

        Assert.Equal(keeps ? null : stored, answer["data"]!["save_data"]?.ToJsonString());
        Assert.Equal(keeps ? own : stored, world.Server.Saves.Text(player));
    }

    [Theory]
    [InlineData("null")]
    [InlineData("""{"playerProgressData":{"sessionCount":99}}""")]
    [InlineData("[1]")]
    public void A_run_without_a_usable_save_gets_the_stored_one(string brought)
    {
        string player = world.NewPlayer().Player;
        string stored = TestWorld.Save(3, 10);
        world.Enter(player, stored).Leave();

        var answer = world.Connect().LogIn(world.TokenOf(player), brought);

        Assert.Equal(stored, answer["data"]!["save_data"]!.ToJsonString());
        Assert.Equal(stored, world.Server.Saves.Text(player));
    }

    [Fact]
    public void A_second_device_takes_over_and_the_first_cannot_come_back()
    {
        string player = world.NewPlayer().Player;
        var first = world.Enter(player);

        var second = world.Enter(player);

        Assert.Equal("Kick", first.Hear()!["type"]!.ToString());
        Assert.False(first.IsOpen);
        Assert.Equal("Error", world.Connect().LogIn(world.TokenOf(player), null, first.RunToken)["type"]!.ToString());
        Assert.Equal("ServerTime", second.Ask("""{"type":"GetServerTime","data":{"auto":true}}""")["type"]!.ToString());
    }

    [Fact]
    public void The_same_run_comes_back_after_a_drop_without_a_kick_or_a_save()
    {
        string player = world.NewPlayer().Player;
        var before = world.Enter(player);

        var after = world.Connect();
        var answer = after.LogIn(world.TokenOf(player), null, before.RunToken);

        Assert.Null(answer["data"]!["save_data"]);
        Assert.Null(answer["data"]!["reconnect_token"]);
        Assert.Null(before.Hear());
        Assert.False(before.IsOpen);
        Assert.Equal("PlayerStatus", after.Ask("""{"type":"GetPlayerStatus","data":null}""")["type"]!.ToString());
    }

    [Fact]
    public void Every_login_brings_keys_of_its_own()
    {
        var (player, token) = world.NewPlayer();
        var first = world.Connect().LogIn(token, null)["data"]!;
        var second = world.Connect().LogIn(world.TokenOf(player), null)["data"]!;

        Assert.Matches("^[A-Za-z0-9]{32}$", first["encryption_key"]!.ToString());
        Assert.Matches("^[A-Za-z0-9]{16}$", first["encryption_iv"]!.ToString());
        Assert.NotEqual(first["encryption_key"]!.ToString(), second["encryption_key"]!.ToString());
    }

    [Fact]
    public void Who_cannot_log_in_because_the_disk_is_full_reads_why()
    {
        string token = world.NewPlayer().Token;
        world.Server.Data.Run("PRAGMA max_page_count = 1");

        var answer = world.Connect().LogIn(token, TestWorld.Save(1, 1, $",\"more\":\"{new string('x', 100_000)}\""));

        Assert.Equal("The disk is full. Please free some space, then start the game again.", answer["data"]!["message"]!.ToString());
    }
}
