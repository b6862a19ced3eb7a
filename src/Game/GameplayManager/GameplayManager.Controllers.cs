namespace Game;

public partial class GameplayManager
{
    // Feature controllers. Each is on the object of the same name in the Managers scene.
    public LoyaltyController loyaltyController = null!;
    public AfkController afkController = null!;
    public PlayerLevelController playerLevelController = null!;

    /// <summary>Not used by the code.</summary>
    public TutorialController tutorialController = null!;
    public GlobalCallController globalCallController = null!;
    public HapticController hapticController = null!;
    public EternalRiftController eternalRiftController = null!;
    public RegionController regionController = null!;
    public LabyrinthController labyrinthController = null!;
    public PointerController pointerController = null!;
    public GuildController guildController = null!;
    public PlayerMountController playerMountController = null!;
    public AffixController affixController = null!;
    public ProfessionController professionController = null!;
    public CooldownController cooldownController = null!;
    public BuildingsController buildingsController = null!;
    public CollectionRecorder collectionRecorder = null!;

    /// <summary>Not used by the game.</summary>
    public ROCController roomsOfCuriositiesController = null!;
    public BossTowerController bossTowerController = null!;
    public ResetController resetController = null!;
    public PrestigeController prestigeController = null!;
    public AuraTracker auraTrackerController = null!;
    public SeasonalEventsController seasonalEventsController = null!;
    public ProvingGroundsController provingGroundsController = null!;
    public PathOfAscensionController pathOfAscensionController = null!;
    public ExtraShopController extraShopController = null!;
    public JewelsController jewelsController = null!;

    /// <summary>The current game mode, or null in the open world and during character customization.</summary>
    public IGameMode? ActiveMode => ModeOf(gameMode);

    /// <summary>Rules of the current game mode, or of the open world.</summary>
    public ModeRules Rules => ModeRules.Of(gameMode);

    public IGameMode? ModeOf(GameMode mode) => mode switch
    {
        GameMode.EternalRift => eternalRiftController,
        GameMode.Labyrinth => labyrinthController,
        GameMode.BossTower => bossTowerController,
        GameMode.ProvingGrounds => provingGroundsController,
        GameMode.ClanRaid => guildController,
        _ => null,
    };
}
