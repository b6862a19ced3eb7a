namespace Game.Tests;

/// <summary>Connects a hero's game to the real server, and creates other players who exist only on that server.</summary>
internal sealed class GuildStage : IDisposable
{
    /// <param name="isFounded">Whether the hero leads a guild.</param>
    public GuildStage(bool isFounded = true)
    {
        Hub = Playing.Start();
        World.LogIn();
        Playing.AddHero(Hub);
        Hub.gameState = GameState.InGame;
        Hub.playerLevelController.playerLevel = 40;
        SaveManager.options.showNotificationFeedMessages = true;

        foreach (var root in Scene.Roots)
            root.SurvivesSceneLoads = true;

        // Subscribe now. In the game, the connection already exists when the scene is loaded.
        Guild.Subscribe(Server);
        Hub.playerClientData.Initialize();
        World.Pass(2);
        if (!isFounded)
            return;
        World.Connection.SendCreateGuild("Night Owls", "OWL", "", 1, 2, IngameLanguage.English);
        World.Until(Guild.IsPlayerInGuild);
        World.Pass(0.1);
    }

    public OnlineWorld World { get; } = new();

    public GameplayManager Hub { get; }

    public GuildController Guild => Hub.guildController;

    public GameServerManager Server => World.Connection;

    public string Id => Guild.GetPlayerGuildId()!;

    public string OwnId => World.Services.Accounts.PlayerId!;

    /// <summary>The text of all notifications in the feed.</summary>
    public string Feed => string.Join('\n', Scene.FindAll<NotificationFeedMessageController>().Select(row => row.tmp.Text));

    /// <summary>Creates another player on the server and returns the player's id.</summary>
    public string AddPlayer(string name, bool joins = true)
    {
        string player = World.Server.Accounts.Create().Player;
        using var save = System.Text.Json.JsonDocument.Parse($$$"""{"playerAccountData":{"playerName":"{{{name}}}","maxHeroPower":100}}""");
        World.Server.Profiles.Keep(player, save.RootElement);
        if (joins)
            Do(() => World.Server.Guilds.Join(Id, player));
        return player;
    }

    /// <summary>Changes something on the server, and gives the game time to receive the news.</summary>
    public void Do(Action action)
    {
        World.Server.Data.Transaction(action);
        World.Pass(0.2);
    }

    public void Dispose() => World.Dispose();
}
