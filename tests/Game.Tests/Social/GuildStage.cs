namespace Game.Tests;

/// <summary>A hero whose game talks to the real server, and other players whom only the server knows.</summary>
internal sealed class GuildStage : IDisposable
{
    /// <param name="isFounded">He leads a guild.</param>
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

        // The real scene is made when the server is already there.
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

    public string Own => World.Services.Accounts.PlayerId!;

    /// <summary>All lines of the feed.</summary>
    public string Feed => string.Join('\n', Scene.FindAll<NotificationFeedMessageController>().Select(row => row.tmp.Text));

    /// <summary>Another player, known to the server alone.</summary>
    public string AddPlayer(string name, bool joins = true)
    {
        string player = World.Server.Accounts.Create().Player;
        using var save = System.Text.Json.JsonDocument.Parse($$$"""{"playerAccountData":{"playerName":"{{{name}}}","maxHeroPower":100}}""");
        World.Server.Profiles.Keep(player, save.RootElement);
        if (joins)
            Do(() => World.Server.Guilds.Join(Id, player));
        return player;
    }

    /// <summary>Something happens on the server, and the game hears of it.</summary>
    public void Do(Action action)
    {
        World.Server.Data.Transaction(action);
        World.Pass(0.2);
    }

    public void Dispose() => World.Dispose();
}
