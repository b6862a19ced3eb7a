namespace Game;

/// <summary>
/// The centre of a running game: state and mode, the tick that features live by, the hero and the controllers of all features.
/// </summary>
public partial class GameplayManager : Component
{
    /// <summary>The layer of enemies, for area queries.</summary>
    public static readonly LayerMask enemyLayerMask = LayerMask.Of(Layer.Enemy);

    public PlayerClientData playerClientData = new();

    /// <summary>The red edges of the screen when the hero is nearly dead.</summary>
    public Image? hpVignette;

    public SceneObject? mainLightSource;
    public SceneObject? performanceMonitor;
    public bool EnablePerformanceMonitorOnAwake;

    /// <summary>The start-up sequence has passed its notices.</summary>
    [NotAuthored] public bool gameInitialized;

    [NotAuthored] public GameState gameState;
    [NotAuthored] public GameMode gameMode;

    /// <summary>The hero; none before the world has loaded.</summary>
    [NotAuthored] public PlayerController player = null!;

    public bool gamePaused => paused.IsOn;

    /// <summary>The quests' own frames run only while this is set.</summary>
    [NotAuthored] public bool canPlayerReceiveQuests = true;

    /// <summary>True until a moment after the start: no notices about hero power meanwhile.</summary>
    [NotAuthored] public bool gameJustLaunched = true;

    [NotAuthored] public string? LoadedStartMenuKey;

    /// <summary>The active world, from 1; -1 means not yet known.</summary>
    [NotAuthored] public int activeWorldLevel = -1;

    /// <summary>Play begins when the first customization ends.</summary>
    [NotAuthored] public bool initiateStartGameAfterCustomization;

    /// <summary>The boss whose fight is registered.</summary>
    [NotAuthored] public EnemyBoss? activeBossFight;

    // Callback lists that the features themselves raise.
    [NotAuthored] public Action? OnConsumableItemUsed;
    [NotAuthored] public Action? OnConsumableItemLoot;
    [NotAuthored] public Action<ItemDropController>? OnItemLoot;
    [NotAuthored] public Action<ItemDropController>? OnCurrencyLoot;
    [NotAuthored] public Action<ItemDropController>? OnLabyrinthCurrencyRewardLoot;
    [NotAuthored] public Action? OnItemUpgrade;
    [NotAuthored] public Action? OnPathOfAscensionUpgrade;
    [NotAuthored] public Action? OnItemTransfuse;
    [NotAuthored] public Action? OnItemSalvaged;
    [NotAuthored] public Action? OnTeleportBookMark;
    [NotAuthored] public Action? OnTeleportBookTeleport;

    // Events of the hub.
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

    /// <summary>Every frame while the state is <see cref="GameState.InGame"/>.</summary>
    public event Action? OnGameUpdate;

    public event Action? OnAltarActivatedEvent;
    public event Action? OnWorldLevelChange;

    /// <summary>Old and new hero power.</summary>
    public event Action<int, int>? OnHeroPowerChange;

    public bool IsInGame() => gameState == GameState.InGame;
}
