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

    // Raised by other classes. Only the class that declares an `event` can raise it, so these are plain delegates.
    [NotAuthored] public Action? OnConsumableItemUsed;
    [NotAuthored] public Action? OnConsumableItemLoot;
    [NotAuthored] public Action<ItemDropController>? OnItemLoot;
    [NotAuthored] public Action<ItemDropController>? OnCurrencyLoot;
    [NotAuthored] public Action<ItemDropController>? OnLabyrinthCurrencyRewardLoot;
    [NotAuthored] public Action? OnItemUpgrade;

    /// <summary>Raised when the hero has received an item, or when one looks different, for example because it was upgraded, equipped or locked.</summary>
    [NotAuthored] public Action<QVInventory.QVItemData>? OnItemChanged;

    [NotAuthored] public Action? OnPathOfAscensionUpgrade;
    [NotAuthored] public Action? OnItemSalvaged;
    [NotAuthored] public Action? OnTeleportBookMark;
    [NotAuthored] public Action? OnTeleportBookTeleport;

    // Events that only this class raises.
    public event Action<EnemyBoss>? OnBossFightStart;
    public event Action? OnBossFightEnd;
    public event Action<ItemDropController>? OnItemDrop;
    public event Action<ItemTagController>? OnLootDrop;
    public event Action? OnGameStart;
    public event Action<TreasureChestGroundPickUpController>? OnTreasureChestOpened;
    public event Action<ItemRank>? OnItemForge;
    public event Action? OnAnyItemRefine;
    public event Action? OnItemRefineSuccess;
    public event Action<GameMode>? OnGameModeChange;

    /// <summary>Raised every frame while the state is <see cref="GameState.InGame"/>.</summary>
    public event Action? OnGameUpdate;

    public event Action? OnAltarActivatedEvent;
    public event Action? OnWorldLevelChange;

    /// <summary>Raised when the hero power has changed. Arguments: its old and its new value.</summary>
    public event Action<int, int>? OnHeroPowerChange;

    public bool IsInGame() => gameState == GameState.InGame;
}
