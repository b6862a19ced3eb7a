namespace Game;

/// <summary>
/// Where each manager puts itself when it is created. Everybody else asks <see cref="ST"/>, `ST.UIManager`;
/// a slot is empty until then, and callers that may run earlier test it.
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
