namespace Server.Tests;

/// <summary>Tests how the server protects itself against manipulated games.</summary>
public sealed class LimitTests : IDisposable
{
    private const string Time = """{"type":"GetServerTime","data":{"auto":true}}""";

    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData("""{"type":"UpdateRegion","data":{"region_name":"x"}}""", "FailedToHandlePacketError")]
    [InlineData("""{"type":"SearchPlayer","data":{"player_name":3,"without_guild":"maybe"}}""", "FailedToReadPacketError")]
    [InlineData("""{"type":"\ud83dSearchPlayer","data":null}""", "FailedToReadPacketError")]
    [InlineData("""{"type":"SearchPlayer","data":{"player_name":"\ude00"}}""", "FailedToReadPacketError")]
    [InlineData("""{"\ud83d\u0041":1,"type":"GetServerTime"}""", "FailedToReadPacketError")]
    [InlineData("""{"type":"ServerTime","data":null}""", "FailedToHandlePacketError")]
    [InlineData("""{"type":"Login","data":null}""", "FailedToHandlePacketError")]
    [InlineData("""{"type":"NoSuchThing","data":null}""", "FailedToReadPacketError")]
    [InlineData("""{"type":999}""", "FailedToReadPacketError")]
    [InlineData("""{"type":"NoSuchThing","request":"7"}""", "FailedToReadPacketError")]
    [InlineData("""["type"]""", "FailedToReadPacketError")]
    [InlineData("no json", "FailedToReadPacketError")]
    [InlineData("", "FailedToReadPacketError")]
    public void Invalid_packet_gets_one_error_and_keeps_connection_open(string packet, string code)
    {
        var game = world.LogIn(world.NewPlayer().Player);

        Assert.Equal(code, game.Ask(packet)["data"]!["code"]!.ToString());
        Assert.Null(game.Receive());
        Assert.Equal("ServerTime", game.Ask(Time)["type"]!.ToString());
        Assert.Empty(world.Log);
    }

    [Fact]
    public void Packets_without_correct_encryption_are_rejected()
    {
        var game = world.LogIn(world.NewPlayer().Player);
        string otherKey = new KeyPair(new string('k', 32), new string('i', 16)).Encrypt(Time);

        foreach (string frame in new[] { otherKey, "not base64!", "AAAA", "" })
        {
            game.SendRaw(frame);
            Assert.Equal("FailedToReadPacketError", game.Receive()!["data"]!["code"]!.ToString());
        }
    }

    [Fact]
    public void Unreadable_first_packet_closes_connection()
    {
        var game = world.Connect();

        game.SendRaw("AAAA");

        Assert.Null(game.Receive());
        Assert.False(game.IsOpen);
    }

    [Fact]
    public void Only_saves_can_be_large()
    {
        var game = world.LogIn(world.NewPlayer().Player);
        string large = new('x', 100_000);

        Assert.Equal("FailedToReadPacketError", game.Ask($$"""{"type":"GetPlayerStatus","data":"{{large}}"}""")["data"]!["code"]!.ToString());
        Assert.Equal("SaveGameSuccess", game.Save(TestWorld.Save(1, 1, $", \"x\": \"{large}\""))["type"]!.ToString());
    }

    [Fact]
    public void Too_many_requests_are_rejected_and_then_close_connection()
    {
        var game = world.LogIn(world.NewPlayer().Player);
        int served = 0;
        int refused = 0;

        for (int i = 0; i < 700 && game.IsOpen; i++)
            _ = game.Ask(Time)["type"]!.ToString() == "ServerTime" ? served++ : refused++;

        Assert.InRange(served, 95, 100);
        Assert.Equal(501, refused);
        Assert.False(game.IsOpen);
    }

    [Fact]
    public void Saves_have_separate_rate_limit()
    {
        string player = world.NewPlayer().Player;
        var game = world.LogIn(player);
        for (int i = 1; i <= 20; i++)
            game.Save(TestWorld.Save(1, i));

        Assert.Equal("RateLimitError", game.Save(TestWorld.Save(1, 21))["data"]!["code"]!.ToString());
        Assert.Equal("RateLimitError", game.Ask("""{"type":"AddGuildBoost","data":{"guild_boost_period":"Weekly"}}""")["data"]!["code"]!.ToString());
        Assert.Equal(TestWorld.Save(1, 20), world.Server.Saves.Text(player));
        world.Time.Advance(TimeSpan.FromSeconds(0.2));
        Assert.Equal("SaveGameSuccess", game.Save(TestWorld.Save(1, 22))["type"]!.ToString());
    }

    /// <summary>
    /// The server must search the lists for the few entries in its database. If it searched its database for every entry of the lists, a manipulated save could
    /// block it.
    /// </summary>
    [Fact]
    public void Save_with_huge_lists_is_processed_quickly()
    {
        string player = world.NewPlayer().Player;
        world.Server.Purses.StoreReceipt(player, "paid", "{}");
        string list = "[" + string.Concat(Enumerable.Repeat("0,", 2_000_000)) + "\"paid\"]";
        using var save = System.Text.Json.JsonDocument.Parse(
            $$$"""{"playerAccountData":{"takenLetters":{{{list}}},"shopData":{"history":{"transactions":{{{list}}} } } } }""");
        var watch = System.Diagnostics.Stopwatch.StartNew();

        world.Server.Mailbox.RemoveCollectedLoot(player, save.RootElement);
        world.Server.Purses.Close(player, save.RootElement);

        Assert.Empty(world.Server.Purses.Open(player));
        Assert.InRange(watch.Elapsed.TotalSeconds, 0, 2);
    }
}
