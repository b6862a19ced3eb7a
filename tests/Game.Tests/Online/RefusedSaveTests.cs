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
        var answers = new List<string>();
        Send("lost", "mute");
        Send("refused", "error");
        Send("stored", "slow");
        online.RunUntil(() => answers.Count == 2);
        online.Connection.GetWebSocket()!.Abort();
        online.RunUntil(() => answers.Count == 3);
        Assert.Equal(["refused False", "stored True", "lost False"], answers);

        void Send(string name, string fault)
        {
            online.Server.Faults.Set("server", fault, "SaveGame");
            bool isSent = false;
            online.Connection.SendSaveGame(
                """{"playerProgressData":{},"playerWorldData":{},"playerAccountData":{}}""", () => isSent = true,
                OnAnswer: isStored => answers.Add($"{name} {isStored}"));
            online.RunUntil(() => isSent);
            online.Run(0.5);
        }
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

    /// <summary>The connection lasts, so the game doesn't learn that the answer is lost.</summary>
    [Fact]
    public void Unanswered_save_counts_as_failed()
    {
        using var fixture = new GuildFixture(isFounded: false);
        fixture.Online.Server.Faults.Set("server", "mute", "SaveGame");
        ST.SaveManager.ForcedRemoteAndLocalSave();
        fixture.Online.Run(42);
        Assert.Contains(ST.Text("save_not_on_server"), fixture.Feed);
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

        online.Server.Faults.Clear();
        FoundGuild();
        online.RunUntil(fixture.Guild.IsPlayerInGuild);
        online.Run(1);
        Assert.Equal(45_000, ST.CurrencyManager.GetAmount(CurrencyType.Gem));

        void FoundGuild() => fixture.Guild.FoundGuild("Night Owls", "OWL", "", 0, 0, IngameLanguage.English);
    }
}
