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
    [InlineData("wrong reconnect token", "You're signed in on another device.")]
    [InlineData("other player's reconnect token", "You're signed in on another device.")]
    public void Invalid_login_is_rejected_and_closes_connection(string flaw, string text)
    {
        var (player, token) = world.NewPlayer();
        var (other, _) = world.NewPlayer();
        string? reconnectToken = world.LogIn(player).ReconnectToken;
        string? othersReconnectToken = world.LogIn(other).ReconnectToken;
        var game = world.Connect();
        if (flaw == "old version")
            world.Server.Faults.Set("server", "version");
        if (flaw == "disabled")
            world.Execute($"ban {player}");
        if (flaw == "ended token")
            world.Time.Advance(TimeSpan.FromHours(1));

        var answer = flaw switch
        {
            "not logged in" => game.Ask("""{"type":"GetServerTime","data":{"auto":true}}"""),
            "no token" => game.LogIn("", null),
            "forged token" => game.LogIn(token.Replace(player, other), null),
            "unknown account" => game.LogIn(world.TokenOf("nobody"), null),
            "wrong reconnect token" => game.LogIn(token, null, "another"),
            "other player's reconnect token" => game.LogIn(token, null, othersReconnectToken),
            "ended token" => game.LogIn(token, null),
            _ => game.LogIn(token, null, reconnectToken),
        };

        Assert.Equal("Error", answer["type"]!.ToString());
        Assert.Equal("LoginError", answer["data"]!["code"]!.ToString());
        Assert.Equal(text, answer["data"]!["message"]!.ToString());
        Assert.False(game.IsOpen);
        Assert.True(game.Ended.IsCompleted);
    }

    [Fact]
    public void Player_whose_name_contains_spaces_can_be_kicked()
    {
        world.LogIn("Sir Bob", 10);
        Assert.EndsWith("was disconnected.", world.Execute("kick Sir Bob"));
    }

    [Fact]
    public void Expired_token_is_valid_for_same_session_for_one_day()
    {
        var (player, token) = world.NewPlayer();
        string reconnectToken = world.LogIn(player).ReconnectToken!;

        world.Time.Advance(TimeSpan.FromHours(24));
        Assert.Equal("LoginSuccess", world.Connect().LogIn(token, null, reconnectToken)["type"]!.ToString());

        world.Time.Advance(TimeSpan.FromHours(1));
        Assert.Equal("Error", world.Connect().LogIn(token, null, reconnectToken)["type"]!.ToString());
    }

    [Theory]
    [InlineData(3, 10, 3, 11, true)]
    [InlineData(3, 10, 3, 10, true)]
    [InlineData(3, 10, 3, 9, false)]
    [InlineData(3, 10, 4, 1, true)]
    [InlineData(3, 10, 2, 9000, false)]
    [InlineData(3, 10, -1, 0, false)]
    public void New_session_keeps_own_save_unless_stored_one_has_more_progress(
        long storedSessions, long storedSaves, long ownSessions, long ownSaves, bool keepsOwn)
    {
        string player = world.NewPlayer().Player;
        string stored = TestWorld.Save(storedSessions, storedSaves);
        string own = TestWorld.Save(ownSessions, ownSaves, """, "own": true""");
        world.LogIn(player, stored).Disconnect();

        var answer = world.Connect().LogIn(world.TokenOf(player), own);

        Assert.Equal(keepsOwn ? null : stored, answer["data"]!["save_data"]?.ToJsonString());
        Assert.Equal(keepsOwn ? own : stored, world.Server.Saves.Text(player));
    }

    [Theory]
    [InlineData("null")]
    [InlineData("""{"playerProgressData":{"sessionCount":99}}""")]
    [InlineData("[1]")]
    public void Session_without_valid_save_gets_stored_one(string invalidSave)
    {
        string player = world.NewPlayer().Player;
        string stored = TestWorld.Save(3, 10);
        world.LogIn(player, stored).Disconnect();

        var answer = world.Connect().LogIn(world.TokenOf(player), invalidSave);

        Assert.Equal(stored, answer["data"]!["save_data"]!.ToJsonString());
        Assert.Equal(stored, world.Server.Saves.Text(player));
    }

    [Fact]
    public void Second_device_replaces_first_one_for_good()
    {
        string player = world.NewPlayer().Player;
        var first = world.LogIn(player);

        var second = world.LogIn(player);

        Assert.Equal("Kick", first.Receive()!["type"]!.ToString());
        Assert.False(first.IsOpen);
        Assert.Equal("Error", world.Connect().LogIn(world.TokenOf(player), null, first.ReconnectToken)["type"]!.ToString());
        Assert.Equal("ServerTime", second.Ask("""{"type":"GetServerTime","data":{"auto":true}}""")["type"]!.ToString());
    }

    [Fact]
    public void Same_session_can_reconnect_without_kick_or_save()
    {
        string player = world.NewPlayer().Player;
        var before = world.LogIn(player);

        var after = world.Connect();
        var answer = after.LogIn(world.TokenOf(player), null, before.ReconnectToken);

        Assert.Null(answer["data"]!["save_data"]);
        Assert.Null(answer["data"]!["reconnect_token"]);
        Assert.Null(before.Receive());
        Assert.False(before.IsOpen);
        Assert.Equal("PlayerStatus", after.Ask("""{"type":"GetPlayerStatus","data":null}""")["type"]!.ToString());
    }

    [Fact]
    public void Each_login_gets_different_keys()
    {
        var (player, token) = world.NewPlayer();
        var first = world.Connect().LogIn(token, null)["data"]!;
        var second = world.Connect().LogIn(world.TokenOf(player), null)["data"]!;

        Assert.Matches("^[A-Za-z0-9]{32}$", first["encryption_key"]!.ToString());
        Assert.Matches("^[A-Za-z0-9]{16}$", first["encryption_iv"]!.ToString());
        Assert.NotEqual(first["encryption_key"]!.ToString(), second["encryption_key"]!.ToString());
    }

    [Fact]
    public void Errors_explain_that_the_disk_is_full()
    {
        string token = world.NewPlayer().Token, largeSave = TestWorld.Save(1, 2, $",\"more\":\"{new string('x', 100_000)}\"");
        var game = world.Connect();
        game.LogIn(token, TestWorld.Save(1, 1));
        world.Server.Data.Run("PRAGMA max_page_count = 1");

        Assert.Equal("The disk is full. Please free some space, then try again.", game.Save(largeSave)["data"]!["message"]!.ToString());
        Assert.Equal(
            "The disk is full. Please free some space, then start the game again.", world.Connect().LogIn(token, largeSave)["data"]!["message"]!.ToString());
    }
}
