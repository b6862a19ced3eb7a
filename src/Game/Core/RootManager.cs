namespace Game;

/// <summary>
/// Stores the managers. Each one registers itself here when it is created. To access them, use <see cref="ST"/>, for example `ST.UIManager`. A manager is null
/// until it has been created, so code that may run earlier must check this.
/// </summary>
public static class RootManager
{
    public static UIManager uiManager = null!;
    public static AudioManager audioManager = null!;
    public static GameplayManager gameplayManager = null!;
    public static AnimationManager animManager = null!;
    public static CameraManager cameraManager = null!;
    public static ContentDatabase gameContent = null!;
    public static WorldManager worldManager = null!;
    public static FloatingTextManager floatingTextManager = null!;
    public static EnemyManager enemyManager = null!;
    public static CurrencyManager currencyManager = null!;
    public static ProjectileManager projectileManager = null!;
    public static QuestManager questManager = null!;
    public static SaveManager saveManager = null!;
    public static MasteryManager masteryManager = null!;
    public static TutorialManager tutorialManager = null!;
    public static ZavikCloudManager cloudManager = null!;
    public static ZavikAdsManager adsManager = null!;
    public static ZavikIAPManager iapManager = null!;
    public static GameServerManager gameServerManager = null!;
    public static ConfigManager configManager = null!;
    public static MapManager mapManager = null!;
}
