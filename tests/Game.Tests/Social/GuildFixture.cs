namespace Game.Tests;

/// <summary>Connects a hero's game to the real server, and creates other players who exist only on that server.</summary>
internal sealed class GuildFixture : IDisposable
{
    /// <param name="isFounded">Whether the hero leads a guild.</param>
    public GuildFixture(bool isFounded = true)
    {
        Hub = TestGame.Start();
        Online.LogIn();
        TestGame.AddHero(Hub);
        Hub.gameState = GameState.InGame;
        Hub.playerLevelController.playerLevel = 40;
        SaveManager.options.showNotificationFeedMessages = true;

        foreach (var root in Scene.Roots)
            root.SurvivesSceneLoads = true;

        // Subscribe now. In the game, the connection already exists when the scene is loaded.
        Guild.Subscribe(Server);
        Hub.playerClientData.Initialize();
        Online.Run(2);
        if (!isFounded)
            return;
        Online.Connection.SendCreateGuild("Night Owls", "OWL", "", 1, 2, IngameLanguage.English);
        Online.RunUntil(Guild.IsPlayerInGuild);
        Online.Run(0.1);
    }

    public OnlineGame Online { get; } = new();

    public GameplayManager Hub { get; }

    public GuildController Guild => Hub.guildController;

    public GameServerManager Server => Online.Connection;

    public string GuildId => Guild.GetPlayerGuildId()!;

    public string PlayerId => Online.Services.Accounts.PlayerId!;

    /// <summary>The text of all notifications in the feed.</summary>
    public string Feed => string.Join('\n', Scene.FindAll<NotificationFeedMessageController>().Select(row => row.tmp.Text));

    /// <summary>Creates another player on the server and returns the player's id.</summary>
    public string AddPlayer(string name, bool joins = true)
    {
        string player = Online.Server.Accounts.Create().Player;
        using var save = System.Text.Json.JsonDocument.Parse($$$"""{"playerAccountData":{"playerName":"{{{name}}}","maxHeroPower":100}}""");
        Online.Server.Profiles.Update(player, save.RootElement);
        if (joins)
            ChangeOnServer(() => Online.Server.Guilds.Join(GuildId, player));
        return player;
    }

    /// <summary>Changes something on the server, and gives the game time to receive the news.</summary>
    public void ChangeOnServer(Action action)
    {
        Online.Server.Data.Transaction(action);
        Online.Run(0.2);
    }

    public void Dispose() => Online.Dispose();
}
