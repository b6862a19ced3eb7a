namespace Workshop;

/// <summary>Lets a page be looked at alone: managers, canvases and a player who owns something.</summary>
public sealed class InterfaceStage : Component
{
    private const float LongestLogin = 5;

    private static bool isConnecting;

    /// <summary>Mailbox, guild and leaderboards ask the server as soon as they stand: until then they wait for its line.</summary>
    public static bool IsReady => !isConnecting || Time.RealNow > LongestLogin || ST.GameServerManager is { ConnectedAndLoggedIn: true };

    protected override void Created()
    {
        if (ST.UIManager.Alive())
            return;
        var managers = SceneObject.Create("Managers");
        var hub = TestGround.MakeGame(managers);
        managers.Add<WorldManager>().world = SceneObject.Create("World").Transform;
        hub.playerLevelController.playerLevel = 60;
        ST.UIManager.loading.Object.Active = false;
        // Somebody whose stats, talents and looks pages can tell of. He stands still.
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
        // Prices come from the store.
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
