namespace Game.Tests;

/// <summary>Tests what happens if the server doesn't store a save.</summary>
public class RefusedSaveTests
{
    [Theory]
    [InlineData("", true)]
    [InlineData("error", false)]
    [InlineData("mute", false)]
    public void Forced_save_answers_whether_the_server_has_stored_it(string fault, bool isStored)
    {
        using var online = new OnlineGame();
        TestGame.Start();
        online.LogIn();
        if (fault.Length > 0)
            online.Server.Faults.Set("server", fault, "SaveGame");
        bool? answer = null;

        ST.SaveManager.SaveAndWait(result => answer = result);
        online.RunUntil(() => answer is not null);

        Assert.Equal(isStored, answer);
    }

    [Fact]
    public void Answers_belong_to_the_right_save_even_if_one_is_lost()
    {
        using var online = new OnlineGame();
        online.LogIn();
        online.Server.Faults.Set("server", "mute", "SaveGame");
        const string save = """{"playerProgressData":{},"playerWorldData":{},"playerAccountData":{}}""";
        var answers = new List<string>();
        Send("a");
        Send("b");
        Answer(PacketType.Error, new ErrorData { Code = ErrorPacketCode.SaveGameError });
        Answer(PacketType.SaveGameSuccess);
        Assert.Equal(["a False", "b True"], answers);

        // The answer to c is lost. When d is stored, the server also has everything that c contained.
        Send("c");
        Send("d");
        Answer(PacketType.SaveGameSuccess);
        online.Run(31);
        Send("e");
        Assert.Equal(["a False", "b True", "c True", "d False"], answers);
        online.Connection.GetWebSocket()!.Abort();
        online.RunUntil(() => answers.Count == 5);
        Assert.Equal("e False", answers[^1]);

        void Send(string name)
        {
            bool isSent = false;
            online.Connection.SendSaveGame(save, () => isSent = true, OnAnswer: isStored => answers.Add($"{name} {isStored}"));
            online.RunUntil(() => isSent);
        }

        void Answer(PacketType type, object? record = null) => online.Connection.HandlePacket(PacketJson.Read(PacketJson.Write(type, record)));
    }

    [Fact]
    public void Refused_save_is_repeated_and_the_player_is_told_once()
    {
        using var fixture = new GuildFixture(isFounded: false);
        var online = fixture.Online;
        int refused = 0;
        bool isStored = false;
        fixture.Server.OnError += _ => refused++;
        fixture.Server.OnSaveGameSuccess += () => isStored = true;
        var warnings = new HashSet<NotificationFeedMessageController>();

        online.Server.Faults.Set("server", "error", "SaveGame");
        ST.SaveManager.ForcedRemoteAndLocalSave();
        online.RunUntil(() =>
        {
            warnings.UnionWith(Scene.FindAll<NotificationFeedMessageController>().Where(static row => row.tmp.Text.Contains(ST.Text("save_not_on_server"))));
            return refused == 4;
        });
        Assert.Single(warnings);

        online.Server.Faults.Clear();
        online.RunUntil(() => isStored);
    }

    /// <summary>The save contains what the player has to pay for the guild.</summary>
    [Theory]
    [InlineData("error")]
    [InlineData("mute")]
    public void Guild_is_only_founded_after_the_server_has_stored_the_save(string fault)
    {
        using var fixture = new GuildFixture(isFounded: false);
        var online = fixture.Online;
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 65_000, true);

        online.Server.Faults.Set("server", fault, "SaveGame");
        FoundGuild();
        online.RunUntil(() => fixture.Feed.Contains(ST.Text("save_before_request_failed")));
        online.RunUntil(() => ST.SaveManager.playerAccountData.guildToPay is null);
        Assert.Null(online.Server.Guilds.MemberOf(fixture.PlayerId));

        // By then, the game no longer expects an answer to the first save.
        online.Run(30);
        online.Server.Faults.Clear();
        FoundGuild();
        online.RunUntil(fixture.Guild.IsPlayerInGuild);
        online.Run(1);
        Assert.Equal(45_000, ST.CurrencyManager.GetAmount(CurrencyType.Gem));

        void FoundGuild() => fixture.Guild.FoundGuild("Night Owls", "OWL", "", 0, 0, IngameLanguage.English);
    }
}
