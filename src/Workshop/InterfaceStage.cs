namespace Workshop;

/// <summary>Lets the viewer show a single page. Creates managers, canvases, and a hero with masteries and talents.</summary>
public sealed class InterfaceStage : Component
{
    private const float MaxLoginSeconds = 5;

    private static bool isConnecting;

    /// <summary>
    /// Whether pages can be opened. The mailbox, guilds and leaderboards request data immediately, so wait a few seconds for the connection to the server.
    /// </summary>
    public static bool IsReady => !isConnecting || Time.RealNow > MaxLoginSeconds || ST.GameServerManager.OrNull() is { ConnectedAndLoggedIn: true };

    protected override void Created()
    {
        if (ST.UIManager.Alive())
            return;
        var managers = SceneObject.Create("Managers");
        var hub = TestGround.CreateGame(managers);
        managers.Add<WorldManager>().world = SceneObject.Create("World").Transform;
        hub.playerLevelController.playerLevel = 60;
        ST.UIManager.loading.Object.Active = false;
        // Pages show the stats, talents and appearance of this hero. He doesn't move.
        hub.player = Templates.Get("Player")!.Instantiate().Get<PlayerController>()!;
        hub.player.SetUp();
        hub.player.Enabled = false;
        hub.player.rb.IsKinematic = true;
        var masteries = ST.MasteryManager;
        masteries.activeMasteryCache = WeaponMasteryType.Bow;
        foreach (var (type, level) in new[] { (WeaponMasteryType.Bow, 34), (WeaponMasteryType.TwoHanded, 12), (WeaponMasteryType.MagicStaff, 5) })
            (masteries.GetMastery(type).level, masteries.GetMastery(type).xp) = (level, 900);
        foreach (var (talent, points) in new[] { (28, 5), (29, 5), (30, 2), (31, 5), (32, 4), (34, 3), (36, 5) })
            masteries.GetTalentPoints()[talent] = points;
        ST.CurrencyManager.PlayerCurrencyInventory[CurrencyType.TomeOfKnowledge] = 2;
        // Start the store, because it provides the prices.
        hub.gameInitialized = true;
        var store = managers.Add<ZavikIAPManager>();
        store.Run(store.TryStart());
        isConnecting = OutsideServices.AreSet;
        if (isConnecting)
            Connect(hub);
    }

    private static void Connect(GameplayManager hub)
    {
        var server = Templates.Get("GameServer")!.Instantiate().Get<GameServerManager>()!;
        server.Initialize();
        server.OnOpen += () => server.Login(OutsideServices.Current.Accounts.AccessToken!, SaveManager.DefaultCombinedPlayerSaveData());
        server.OnLoginSuccess += LoggedIn;
        server.ConnectToWebSocket().Forget();

        void LoggedIn(LoginSuccessData login)
        {
            server.OnLoginSuccess -= LoggedIn;
            ZavikTimeManager.Initialize();
            hub.playerClientData.Initialize();
        }
    }
}
