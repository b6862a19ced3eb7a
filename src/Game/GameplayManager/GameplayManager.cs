namespace Game;

/// <summary>
/// Manages a running game: the game state, the game mode, the hero and the controllers of all features. Raises the events that they subscribe to.
/// </summary>
public partial class GameplayManager : Component
{
    public static readonly LayerMask enemyLayerMask = LayerMask.Of(Layer.Enemy);

    public PlayerClientData playerClientData = new();

    /// <summary>The red edges of the screen that warn of low health.</summary>
    public Image? hpVignette;

    public SceneObject? mainLightSource;
    public SceneObject? performanceMonitor;
    public bool EnablePerformanceMonitorOnAwake;

    /// <summary>Whether the world, the hero and the start menu have been created.</summary>
    [NotAuthored] public bool gameInitialized;

    [NotAuthored] public GameState gameState;
    [NotAuthored] public GameMode gameMode;

    /// <summary>The hero, or null until the world has loaded.</summary>
    [NotAuthored] public PlayerController player = null!;

    public bool gamePaused => paused.IsOn;

    /// <summary>Whether quests are offered to the hero and tracked. False during the first tutorial.</summary>
    [NotAuthored] public bool canPlayerReceiveQuests = true;

    /// <summary>True until a few seconds after the hero has spawned. New records of the hero power aren't celebrated until then.</summary>
    [NotAuthored] public bool gameJustLaunched = true;

    [NotAuthored] public string? LoadedStartMenuKey;

    /// <summary>Number of the current world, starting at 1, or -1 if it hasn't been read from the save yet.</summary>
    [NotAuthored] public int activeWorldLevel = -1;

    /// <summary>Whether the game starts as soon as the player has finished the first character customization.</summary>
    [NotAuthored] public bool initiateStartGameAfterCustomization;

    /// <summary>The boss that the hero is fighting, or null if there is none.</summary>
    [NotAuthored] public EnemyBoss? activeBossFight;

    // Events that only other classes raise.
    public Event OnConsumableItemUsed = new();
    public Event OnConsumableItemLoot = new();
    public Event<ItemDropController> OnItemLoot = new();
    public Event<ItemDropController> OnCurrencyLoot = new();
    public Event<ItemDropController> OnLabyrinthCurrencyRewardLoot = new();
    public Event OnItemUpgrade = new();

    /// <summary>Raised when the hero has received an item, or when one looks different, for example because it was upgraded, equipped or locked.</summary>
    public Event<QVInventory.QVItemData> OnItemChanged = new();

    public Event OnPathOfAscensionUpgrade = new();
    public Event OnItemSalvaged = new();
    public Event OnTeleportBookMark = new();
    public Event OnTeleportBookTeleport = new();

    // Events that only this class raises.
    public Event<EnemyBoss> OnBossFightStart = new();
    public Event OnBossFightEnd = new();
    public Event<ItemDropController> OnItemDrop = new();
    public Event<ItemTagController> OnLootDrop = new();
    public Event OnGameStart = new();
    public Event<TreasureChestGroundPickUpController> OnTreasureChestOpened = new();
    public Event<ItemRank> OnItemForge = new();
    public Event OnAnyItemRefine = new();
    public Event OnItemRefineSuccess = new();
    public Event<GameMode> OnGameModeChange = new();

    /// <summary>Raised every frame while the state is <see cref="GameState.InGame"/>.</summary>
    public Event OnGameUpdate = new();

    public Event OnAltarActivatedEvent = new();
    public Event OnWorldLevelChange = new();

    /// <summary>Raised when the hero power has changed. Arguments: its old and its new value.</summary>
    public Event<int, int> OnHeroPowerChange = new();

    public bool IsInGame() => gameState == GameState.InGame;
}
