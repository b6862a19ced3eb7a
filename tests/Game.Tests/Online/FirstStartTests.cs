using System.Text.Json;
using Newtonsoft.Json;

namespace Game.Tests;

/// <summary>Tests the start of the game, from the title to the open world.</summary>
public sealed class FirstStartTests
{
    [Fact]
    public void New_guest_gets_from_the_title_to_the_open_world()
    {
        using var online = new OnlineGame();
        Log.Clear();
        Scene.AddNow("Boot");
        online.Run(2);
        var start = Scene.FindFirst<GameInitializeController>()!;
        TestInput.Click("GuestLoginButton");
        online.RunUntil(() => ST.SaveManager.Alive());
        // Simulates an earlier attempt that has timed out and fails only now.
        start.OnGameServerConnected();
        Assert.True(ST.GameServerManager!.ConnectedAndLoggedIn);
        Assert.Null(ST.GameServerManager.InitialPlayerStatus);
        online.RunUntil(() => ST.GameplayManager.player.Alive());
        online.RunUntil(() => ZavikIAPManager.IsInitialized && !ST.IsSceneTransitioning);
        Check.NoErrors();
    }

    [Fact]
    public void Enter_starts_the_game_on_the_title()
    {
        using var online = new OnlineGame();
        Scene.AddNow("Boot");
        online.Run(2);
        TestInput.Tap(Key.Enter);
        online.RunUntil(() => online.Services.Accounts.IsSignedIn);
    }

    /// <summary>If the player already has a hero, the reminder would lead to an older hero instead of the current one.</summary>
    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void Reminder_to_sign_in_is_shown_only_to_players_without_a_hero(bool hasHero, int messages)
    {
        using var online = new OnlineGame();
        Preferences.SetInt("WayBack", (int)AuthType.Facebook);
        if (hasHero)
            online.SignIn();
        online.Services.Accounts.SignOut();
        Scene.AddNow("Boot");
        online.Run(2);
        Assert.Equal(messages, Scene.FindFirst<GameInitializeController>()!.messageFeed.Children.Count);
    }

    [Theory]
    [InlineData("server", "hang")]
    [InlineData("server", "refuse")]
    [InlineData("server", "mute", "Login")]
    [InlineData("cloud", "no-answer")]
    public void Start_without_an_answer_shows_a_message_and_the_buttons_again(string service, string fault, string text = "")
    {
        using var online = new OnlineGame();
        online.Server.Faults.Set(service, fault, text);
        Scene.AddNow("Boot");
        online.Run(2);
        TestInput.Click("GuestLoginButton");
        online.RunUntil(() => !Scene.FindFirst<GameInitializeController>()!.guestLoginButton.Object.Active);
        online.Run(12);
        var start = Scene.FindFirst<GameInitializeController>()!;
        Assert.True(start.guestLoginButton.Object.Active && start.messageFeed.Children.Count > 0);
        Assert.False(online.Services.Accounts.IsSignedIn);

        online.Server.Faults.Clear();
        TestInput.Click("GuestLoginButton");
        online.RunUntil(() => start.isInitializeChainCompleted);
        Assert.True(ST.GameServerManager!.ConnectedAndLoggedIn);
    }

    [Fact]
    public void Local_save_without_account_data_and_position_can_be_loaded()
    {
        using var online = new OnlineGame();
        online.SignIn();
        string player = online.Services.Accounts.PlayerId!;
        Preferences.SetString(SaveManager.GetPlayerLocalSaveKey(), SaveManager.EncryptString(
            """{"playerProgressData":{"level":4},"playerWorldData":{}}""",
            SaveManager.ConvertToFixedLength(player, 32),
            SaveManager.ConvertToFixedLength(player, 16)));
        online.Services.Accounts.SignOut();
        Scene.AddNow("Boot");
        online.Run(2);
        TestInput.Click("GuestLoginButton");
        online.RunUntil(() => ST.GameplayManager.OrNull()?.player.Alive() == true);
        Assert.Equal(4, ST.GameplayManager.playerLevelController.playerLevel);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Unreadable_save_shows_one_message_and_the_player_can_try_again(bool hasOlderCopy)
    {
        const string newer = """{"playerProgressData":{"inventoryData":[{"itemGrade":"Shiny"}]},"playerWorldData":{},"playerAccountData":{}}""";
        using var online = new OnlineGame();
        online.SignIn();
        string player = online.Services.Accounts.PlayerId!;
        if (hasOlderCopy)
        {
            string older = JsonConvert.SerializeObject(SaveManager.DefaultCombinedPlayerSaveData(), SaveManager.jsonSettings);
            Preferences.SetString(
                SaveManager.GetPlayerLocalSaveKey(),
                SaveManager.EncryptString(older, SaveManager.ConvertToFixedLength(player, 32), SaveManager.ConvertToFixedLength(player, 16)));
        }
        online.Services.Accounts.SignOut();
        online.Server.Saves.Import(player, new(9, 9), JsonDocument.Parse(newer).RootElement);
        Scene.AddNow("Boot");
        online.Run(2);
        var start = Scene.FindFirst<GameInitializeController>()!;
        for (int i = 0; i < 2; i++)
        {
            TestInput.Click("GuestLoginButton");
            online.RunUntil(() => !start.loadingScreen.Active);
            online.Run(1);
            Assert.Null(Scene.FindFirst<GenericBlockerIndependent>());
            Assert.Equal(ST.Text("save_unreadable"), Assert.Single(start.messageFeed.GetAllInChildren<LoadingMessageFeedPrefabController>()).text.Text);
            Assert.Equal((true, ""), (start.guestLoginButton.Object.Active, start.loadingText.Text));
        }
        Assert.Equal(newer, online.Server.Saves.Text(player));
    }

    /// <summary>After a crash of the computer, a file can be empty or end in the middle. The game must not remove such an item from the save.</summary>
    [Theory]
    [InlineData("")]
    [InlineData("""{ "id": 1, """)]
    public void Game_does_not_start_with_a_damaged_item_file(string content)
    {
        using var online = new OnlineGame();
        string file = Path.Combine(AppContext.BaseDirectory, "workshop", "data", "items", "Damaged.json");
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, content);
        Data.Reload();
        try
        {
            Scene.AddNow("Boot");
            online.Run(2);
            TestInput.Click("GuestLoginButton");
            var start = Scene.FindFirst<GameInitializeController>()!;
            online.RunUntil(() => start.messageFeed.Children.Count > 0);
            Assert.Equal(ST.Text("save_unreadable"), Assert.Single(start.messageFeed.GetAllInChildren<LoadingMessageFeedPrefabController>()).text.Text);
        }
        finally
        {
            File.Delete(file);
            Data.Reload();
        }
    }
}
