namespace Game;

/// <summary>Manages the user interface: canvases, windows, pop-ups and notifications.</summary>
public partial class UIManager : Component
{
    /// <summary>Not used by the code.</summary>
    public Transform mainCanvasParent = null!;

    /// <summary>Parent of the canvases for play and menu mode. The overlay canvases have another parent.</summary>
    public SceneObject allCanvasGroup = null!;

    public CanvasGroup[] overlayCanvasGroups = [];
    public CanvasGroup notificationCanvasGroup = null!;
    public RectTransform FinalLayerCanvas = null!;

    /// <summary>Shown only while the world tab is open.</summary>
    public RectTransform Behind3DCanvas = null!;

    /// <summary>The main canvas. Its size is that of the game window in units.</summary>
    public RectTransform MainCanvasRect = null!;

    /// <summary>The canvas for interfaces with 3D models, such as the hero tab, and for bubbles.</summary>
    public RectTransform MainCanvasRect3D = null!;

    public RectTransform FooterCanvasRect = null!;
    public RectTransform HeaderCanvasRect = null!;

    /// <summary>Contains pop-ups, panels and loading screens.</summary>
    public RectTransform OverlayCanvasRect = null!;

    /// <summary>Contains cast bars, progress rings and symbols at positions in the world. Health bars aren't part of it.</summary>
    public RectTransform WorldCanvasRect = null!;

    /// <summary>Contains windows that appear behind the header.</summary>
    public RectTransform BehindHeaderOverlayCanvas = null!;

    public RectTransform MessageFeedCanvas = null!;

    /// <summary>Parent of messages.</summary>
    public RectTransform overlayMessageFeed = null!;

    public MainMenuView? MainMenuView;
    public HeaderController? headerController;
    public FooterController? footer;
    public BossHeaderController? bossHeaderController;
    public NotificationFeedController? notificationFeedController;
    public Joystick? joyStick;

    /// <summary>Opens the menu in play mode.</summary>
    public Button showMenuButton = null!;
    public SceneObject showMenuButtonRedBadge = null!;

    /// <summary>Covers the game while it starts.</summary>
    public CanvasGroup loading = null!;

    /// <summary>Flashes at the edges of the screen.</summary>
    public Image feedBackVignette = null!;

    /// <summary>Reminders next to the menu button. A click opens the mastery or hero tab.</summary>
    public Image? masteryTabUnSpentPointNotification;
    public Image? heroTabSomethingToEquipNotification;

    public CanvasGroup[] mainMenuElements = [];

    public CanvasGroup fadeOutPrefab = null!;
    public SceneObject? gemsPopUpPrefab;
    public SceneObject overallRayCastBlockerPrefab = null!;

    /// <summary>Template of <see cref="activeGenericBlocker"/>.</summary>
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

    /// <summary>Icon of the rewards for a new hero level.</summary>
    public Sprite? levelUpSprite;

    /// <summary>Icon of the rewards for a new mastery level.</summary>
    public Sprite? masteryUpSprite;

    // The pages of the tabs, set by the footer when it creates them.
    [NotAuthored] public ShopTab? ShopTab { get; set; }
    [NotAuthored] public HeroTab? HeroTab { get; set; }
    [NotAuthored] public WorldTab? WorldTab { get; set; }
    [NotAuthored] public MasteryTab? MasteryTab { get; set; }
    [NotAuthored] public SceneObject? EmptyClanTab { get; set; }

    /// <summary>
    /// Called by the footer when a tab opens. Argument: 0 for the shop, 1 for the hero, 2 for the world, 3 for the masteries, 4 for the guild.
    /// </summary>
    public Event<int> OnFooterTabSelected = new();

    /// <summary>Held by all open windows. Banners wait until they are closed, and notifications move to the lower edge.</summary>
    public readonly Hold windows = new();

    /// <summary>Held by the banner in the center of the game window. Other banners have to wait.</summary>
    public readonly Hold banner = new();

    /// <summary>
    /// Held by windows that keep the hero from acting, and from being attacked, while they are open. Windows choose this with <see cref="Window.whileOpen"/>.
    /// </summary>
    public readonly Hold coveredByWindow = new();

    /// <summary>Not used by the game.</summary>
    [NotAuthored]
    public bool PlayerDisabledByUiExternal
    {
        get => coveredByWindow.IsOn;
        set => coveredByWindow.Set(this, value);
    }

    // Windows that can only be open once. Null while they are closed.
    [NotAuthored] public ShopVendorController? activeVendor;
    [NotAuthored] public MailboxUI? activeMailbox;
    [NotAuthored] public TeleportBookUI? activeTeleportBook;
    [NotAuthored] public LeaderboardController? activeLeaderboard;
    [NotAuthored] public GuildPanelController? activeGuildMenu;
    [NotAuthored] public RewardTracksPanel? activeRewardTrackPanel;

    /// <summary>Whether the dialogue of a quest is open or loading.</summary>
    [NotAuthored] public bool questUiOpen;
    [NotAuthored] public bool charStatsWindowOpen;

    /// <summary>Called when a window or pop-up of a seasonal event closes.</summary>
    public Event OnSeasonalPopupClosed = new();
    [NotAuthored] public List<SeasonalEventPanel> viewingSeasonalEventPanel = [];

    public LanguagePresentationData languagePresentationData => Data.Single<LanguagePresentationData>();

    public GuildResourcesData guildResourcesData => Data.Single<GuildResourcesData>();

    public UIRelatedDataConfig uiData => Data.Single<UIRelatedDataConfig>();

    protected override void Created()
    {
        RootManager.uiManager = this;
        loading.Object.Active = true;
        showMenuButton.Click.Add(OnShowMenuButtonPressed);
        // A click on a reminder opens the tab that needs the player's attention.
        heroTabSomethingToEquipNotification?.GetInChildren<Button>()?.Click.Add(() => OpenFromWorld(static bar =>
        {
            bar.RedirectToHeroTab();
            // Change the filter, because the player's last choice could hide the item.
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
        // The quest tracker is only shown in play mode.
        HideQuestPanel();
    }
}
