namespace Game;

/// <summary>
/// Canvases, pop-ups, notices and the opening of screens. One file a concern; this one holds what all of them share.
/// </summary>
public partial class UIManager : StagedComponent
{
    // The canvases and what always stands on them.
    public Transform mainCanvasParent = null!;

    /// <summary>Root of the play and menu canvases; overlays stand beside it.</summary>
    public SceneObject allCanvasGroup = null!;

    public CanvasGroup[] overlayCanvasGroups = [];
    public CanvasGroup notificationCanvasGroup = null!;
    public RectTransform FinalLayerCanvas = null!;

    /// <summary>Shown only while the world tab is open.</summary>
    public RectTransform Behind3DCanvas = null!;

    /// <summary>Its size is the size of the interface.</summary>
    public RectTransform MainCanvasRect = null!;

    /// <summary>With 3D models: bubbles and the hero tab.</summary>
    public RectTransform MainCanvasRect3D = null!;

    public RectTransform FooterCanvasRect = null!;
    public RectTransform HeaderCanvasRect = null!;

    /// <summary>Pop-ups, panels and loading screens.</summary>
    public RectTransform OverlayCanvasRect = null!;

    /// <summary>Bars above actors.</summary>
    public RectTransform WorldCanvasRect = null!;

    /// <summary>Screens that stay below the header.</summary>
    public RectTransform BehindHeaderOverlayCanvas = null!;

    public RectTransform MessageFeedCanvas = null!;

    /// <summary>Parent of message lines.</summary>
    public RectTransform overlayMessageFeed = null!;

    public MainMenuView? MainMenuView;
    public HeaderController? headerController;
    public FooterController? footer;
    public BossHeaderController? bossHeaderController;
    public NotificationFeedController? notificationFeedController;
    public Joystick? joyStick;

    /// <summary>Brings the menu back in play mode.</summary>
    public Button showMenuButton = null!;
    public SceneObject showMenuButtonRedBadge = null!;

    /// <summary>The cover over the start of the game.</summary>
    public CanvasGroup loading = null!;

    /// <summary>The flash along the edges of the screen.</summary>
    public Image feedBackVignette = null!;

    /// <summary>Red dots on the footer's tabs.</summary>
    public Image? masteryTabUnSpentPointNotification;
    public Image? heroTabSomethingToEquipNotification;

    public CanvasGroup[] mainMenuElements = [];

    // Templates.
    public CanvasGroup fadeOutPrefab = null!;
    public SceneObject? gemsPopUpPrefab;
    public SceneObject overallRayCastBlockerPrefab = null!;
    public SceneObject independentHiddenBlocker = null!;
    public AvatarDisplayController? avatarDisplayPrefab;
    public Image uiCurrencyIconPrefab = null!;
    public GenericButton genericButtonPrefab = null!;
    public GenericPopUp GenericPopUpPrefab = null!;
    public BottomPopUpController BottomPopUpPrefab = null!;
    public GainedRewardsDisplayer gainedRewardsDisplayerPrefab = null!;
    public ItemPopUp? itemPopUpPrefab;
    public RadialProgressController radialProgressPrefab = null!;
    public LoadingController loadingPrefab = null!;
    public BubbleNotificationController bubbleNotifPrefab = null!;
    public GenericBlockerLoading genericBlockerWindowPrefab = null!;

    public ButtonPresentation[] buttonPresentations = [];

    /// <summary>The picture of what a new player level brings.</summary>
    public Sprite? levelUpSprite;

    /// <summary>The same for masteries.</summary>
    public Sprite? masteryUpSprite;

    // The tabs, set by the footer when it builds its screens.
    [NotAuthored] public ShopTab? ShopTab { get; set; }
    [NotAuthored] public HeroTab? HeroTab { get; set; }
    [NotAuthored] public WorldTab? WorldTab { get; set; }
    [NotAuthored] public MasteryTab? MasteryTab { get; set; }
    [NotAuthored] public SceneObject? EmptyClanTab { get; set; }

    /// <summary>Raised by the footer with the chosen tab: 0 shop, 1 hero, 2 world, 3 mastery, 4 guild.</summary>
    [NotAuthored] public Action<int>? OnFooterTabSelected { get; set; }

    /// <summary>Everything that lies over the world and wants to be read: news wait, or keep to the edge.</summary>
    public readonly Hold windows = new();

    /// <summary>The banner in the middle of the world; there is room for one at a time.</summary>
    public readonly Hold banner = new();

    /// <summary>Windows that hold the hero still while they are open: <c>coveredByWindow.While(this)</c>.</summary>
    public readonly Hold coveredByWindow = new();

    [NotAuthored]
    public bool PlayerDisabledByUiExternal
    {
        get => coveredByWindow.IsOn;
        set => coveredByWindow.Set(this, value);
    }

    // Open screens of which there is one.
    [NotAuthored] public ShopVendorController? activeVendor;
    [NotAuthored] public MailboxUI? activeMailbox;
    [NotAuthored] public TeleportBookUI? activeTeleportBook;
    [NotAuthored] public LeaderboardController? activeLeaderboard;
    [NotAuthored] public GuildPanelController? activeGuildMenu;
    [NotAuthored] public RewardTracksPanel? activeRewardTrackPanel;

    /// <summary>Set from the request for a quest's dialogue until it is gone.</summary>
    [NotAuthored] public bool questUiOpen;
    [NotAuthored] public bool charStatsWindowOpen;

    /// <summary>Raised by the windows and pop-ups of seasonal events when they close.</summary>
    [NotAuthored] public Action? OnSeasonalPopupClosed;
    [NotAuthored] public List<SeasonalEventPanel> viewingSeasonalEventPanel = [];

    // Authored records that screens read here.
    public LanguagePresentationData languagePresentationData => Data.Single<LanguagePresentationData>();

    public GuildResourcesData guildResourcesData => Data.Single<GuildResourcesData>();

    public UIRelatedDataConfig uiData => Data.Single<UIRelatedDataConfig>();

    protected override void Created()
    {
        RootManager.uiManager = this;
        loading.Object.Active = true;
        showMenuButton.Click.Add(OnShowMenuButtonPressed);
        // A reminder leads to what it means.
        heroTabSomethingToEquipNotification?.GetInChildren<Button>()?.Click.Add(() => OpenFromWorld(static bar =>
        {
            bar.RedirectToHeroTab();
            // The thing may be hidden by the filter that he chose last.
            ST.UIManager.HeroTab.OrNull()?.FilterButtonClicked(bar.remindsOfConsumable ? HeroTab.InventoryFilter.Consumables : HeroTab.InventoryFilter.All);
        }));
        masteryTabUnSpentPointNotification?.GetInChildren<Button>()?.Click.Add(() => OpenFromWorld(static bar => bar.RedirectToMasteries()));
        Pointer.MultiTouch = false;
        Tweens.Reserve(2000, 100);
    }

    protected override void FirstFrame()
    {
        UpdateCanvasScaler();
        SaveManager.options.OnOptionsChanged += CheckForOptionStatus;
        ShowQuestPanel(Preferences.GetInt(QuestPanelState, 1) == 1, instant: true);
        // The tracker belongs to play mode.
        HideQuestPanel();
    }

    protected override void Destroyed() => SaveManager.options.OnOptionsChanged -= CheckForOptionStatus;
}
