namespace Game;

/// <summary>
/// The hero page, with views for equipment and bag, stash, costumes, forging and refining. Created only once; the footer shows and hides it.
/// </summary>
public partial class HeroTab : Component
{
    public enum ViewState
    {
        Inventory = 0,
        Forge = 1,
        Costumes = 2,
        Stash = 3,
        Refining = 4,
    }

    /// <summary>Objects that are shown, and objects that are hidden, while a view is open.</summary>
    [Authored]
    public class HeroTabGroup
    {
        public SceneObject[] enable = [];
        public SceneObject[] disable = [];
    }

    /// <summary>Parents of the 3D models.</summary>
    [Authored]
    public class CharContainers
    {
        public Transform allTogether = null!;
        public Transform dummyCharContainer = null!;
        public Transform follower1Container = null!;
        public Transform follower2Container = null!;
    }

    [Authored]
    public class FilterButtons
    {
        public GenericButton all = null!;
        public GenericButton weapons = null!;
        public GenericButton equipped = null!;
        public GenericButton armors = null!;
        public GenericButton jewelry = null!;
        public GenericButton pets = null!;
        public GenericButton trinkets = null!;
        public GenericButton consumables = null!;
        public GenericButton relics = null!;
    }

    [Authored]
    public class ButtonGroup
    {
        public GenericButton buttonCharStats = null!;
        public GenericButton buttonSalvage = null!;
        public GenericButton buttonOrder = null!;
        public GenericButton buttonRefining = null!;
        public GenericButton buttonForging = null!;
        public GenericButton buttonForgingExchangeMaterials = null!;
        public GenericButton buttonCloseForging = null!;
        public GenericButton buttonCostumes = null!;
        public GenericButton buttonCloseCostumes = null!;
        public GenericButton buttonResources = null!;
        public GenericButton buttonResourcesForging = null!;
        public GenericButton buttonStash = null!;
        public GenericButton buttonStashClose = null!;
    }

    /// <summary>Whether the page has been initialized.</summary>
    [NotAuthored] public bool loaded;

    [NotAuthored] public SceneObject? activeLeftPet;
    [NotAuthored] public SceneObject? activeRightPet;
    [NotAuthored] public string activeLeftPetName = "";
    [NotAuthored] public string activeRightPetName = "";

    // Badges on the buttons for consumables, refining and forging.
    public SceneObject redConsumables = null!;
    public SceneObject redBadgeRefining = null!;
    public SceneObject redBadgeForging = null!;

    public OrderedDictionary<ViewState, HeroTabGroup> groups = [];
    public RefiningController? refining;
    public ForgingController? forging;
    public LayoutGroup stashGrid = null!;

    public CanvasGroup costumesCanvasGroup = null!;
    public UiSparks costumeParticles = null!;
    public CostumeContainerController costumeDisplayPrefab = null!;
    public LayoutGroup costumesGrid = null!;

    public Button heroPowerPopUpButton = null!;
    public Button inventoryCapacityButton = null!;
    public Button inventoryCapacityShopRedirectButton = null!;
    public Button loadoutButton = null!;
    public LayoutGroup inventoryGrid = null!;

    /// <summary>Target of the bubble that explains the capacity of the bag.</summary>
    public RectTransform inventoryCapacityButtonNotif = null!;

    public LayoutGroup consumablesGrid = null!;
    public UIDummyCharacter dummyChar = null!;

    /// <summary>Contains the grids.</summary>
    public ScrollView scrollView = null!;

    public Label charMainStats = null!;
    public Label orderByText = null!;
    public Label inventoryCapacityText = null!;
    public Label stashCapacityText = null!;
    public SceneObject stashEmpty = null!;
    public SceneObject bagEmpty = null!;
    public Image orderByIcon = null!;
    public CharContainers charContainers = new();
    public ButtonGroup buttons = new();
    public FilterButtons filterButtons = new();

    /// <summary>Draws the player's attention to important consumables.</summary>
    public SceneObject consumableButtonFinger = null!;

    /// <summary>A slot for each of the player's items, including those that are equipped or in the stash.</summary>
    public readonly List<ItemContainer> inventoryOnUi = [];

    [NotAuthored] public List<ItemContainer> consumableInventoryOnUi = [];
    [NotAuthored] public List<ItemContainer> itemContainersInStash = [];

    /// <summary>The displayed slot for each equipment slot.</summary>
    public OrderedDictionary<EquipmentSlot, ItemContainer> equipmentSlotsOnUi = [];

    [NotAuthored] public ViewState currentState;
    [NotAuthored] public InventoryFilter currentFilter;
    [NotAuthored] public float checkRedBadgeTimer;

    /// <summary>Whether the hero page is open.</summary>
    public static bool IsOpen => ST.UIManager.OrNull()?.footer.OrNull()?.activeTabIndex == FooterController.Hero;

    public ScrollView ScrollView => scrollView;

    // Not used by the game.
    public LayoutGroup InventoryGrid => inventoryGrid;
    public SceneObject GetOrderButton => buttons.buttonOrder.Object;
    public FilterButtons GetFilterButtons => filterButtons;

    private static PlayerController Player => ST.GameplayManager.player;

    private static QVInventory Inventory => Player.inventory;

    public static bool IsOpenIn(ViewState view) => IsOpen && ST.UIManager.HeroTab.OrNull()?.currentState == view;

    /// <summary>Not used by the game.</summary>
    public ViewState GetState() => currentState;

    public bool IsHideTestAndTimedItemsState() => currentState is ViewState.Forge or ViewState.Refining;

    protected override void FirstFrame() => this.WhenHeroIsHere(HeroSpawnOrder.Screens, OnHeroSpawned);

    private void OnHeroSpawned()
    {
        WireButtons();
        UpdateLoadoutButton();
        Subscribe();
        SwitchState(ViewState.Inventory);
        UpdateItemSlots();
        UpdatePlayerInfo();
        OrderInventory(inventoryOnUi, ignoreAnimation: true);
        UpdateCapacityIndicator();
        UpdatePets();
        CheckForTutorial();
        CheckConsumablesRedBadge();
        loaded = true;
    }

    protected override void Activated()
    {
        if (ST.UIManager.OrNull()?.heroTabSomethingToEquipNotification is { } notification)
            notification.Object.Active = false;
        if (!loaded)
            return;
        if (currentFilter == InventoryFilter.Consumables)
        {
            currentFilter = InventoryFilter.All;
            filterButtons.consumables.SetButtonGenericType(ButtonGenericTypes.Default);
        }
        ST.AudioManager.PlaySound("HeroTabOpen");
        Subscribe();
        SwitchState(ViewState.Inventory);
        ScrollTop(0.5f, 0.1f);
        CheckForTutorial();
        CheckConsumablesRedBadge();
    }

    protected override void Frame()
    {
        if (loaded)
            CheckForRedBadgeRefiningAndForging();
    }

    private void Subscribe()
    {
        var game = ST.GameplayManager;
        game.OnConsumableItemUsed.While(this, UpdateConsumablesInventory);
        game.OnConsumableItemLoot.While(this, UpdateConsumablesInventory);
        game.OnHeroPowerChange.While(this, OnHeroPowerChange);
        game.OnItemChanged.While(this, ItemChanged);
        Inventory.OnItemEquipped.While(this, OnPlayerItemChange);
        Inventory.OnItemUnEquipped.While(this, OnPlayerItemChange);
        Player.stats.OnStatChange.While(this, OnStatChange);
        ST.ContentManager.OnItemExpired.While(this, ItemExpired);
    }

    private void ItemExpired(QVInventory.QVItemData item) => UpdateInventory();

    private void ItemChanged(QVInventory.QVItemData item) => UpdateContents();

    private void WireButtons()
    {
        inventoryCapacityShopRedirectButton.Click.Add(ST.UIManager.RedirectToStorageExpansion);
        inventoryCapacityButton.Click.Add(() => ShowBubble(inventoryCapacityButtonNotif, ST.Text("inventory_slots")));
        heroPowerPopUpButton.Click.Add(OnHeroPowerPopUpClicked);
        On(buttons.buttonResources, OnResourcesButtonClicked);
        On(buttons.buttonResourcesForging, OnResourcesButtonClicked);
        On(buttons.buttonCloseForging, () => SwitchState(ViewState.Inventory));
        On(buttons.buttonStashClose, () => SwitchState(ViewState.Inventory));
        On(buttons.buttonCloseCostumes, () => SwitchState(ViewState.Inventory));
        On(buttons.buttonStash, () => SwitchState(ViewState.Stash));
        On(buttons.buttonCostumes, () => SwitchState(ViewState.Costumes));
        On(buttons.buttonForgingExchangeMaterials, OpenExchangeMaterialsVendor);
        On(buttons.buttonOrder, OnOrderButtonClicked);
        On(buttons.buttonCharStats, OnCharStatsButtonClicked);
        foreach (var (filter, button) in Filters())
        {
            On(button, () => FilterButtonClicked(filter));
            button.button.IsToggle = true;
        }

        static void On(GenericButton button, Action action) => button.SetButtonOnClick(_ => action());
    }

    /// <summary>Shows a bubble that follows its target.</summary>
    private static void ShowBubble(Transform target, string text) =>
        ST.UIManager.BubbleNotification(target, text, 1.5f, attachToTarget: true, targetType: TutorialTargetType.RectTransformSSCamera);
}
