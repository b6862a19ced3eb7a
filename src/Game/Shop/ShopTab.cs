using static Game.GameProgressConfig.ShopSettings;

namespace Game;

/// <summary>The shop, which has ten tabs.</summary>
public partial class ShopTab : Component
{
    public const int treasuresTabUnlockLevel = 15, weaponsTabUnlockLevel = 40, petsTabUnlockLevel = 20, mountsTabUnlockLevel = 25, gemTabUnlockLevel = 20,
        goldTabUnlockLevel = 20, dailyGoodsTabUnlockLevel = 15, cosmeticsTabUnlockLevel = 15, otherTabUnlockLevel = 15;

    private const int ChestSalvageLevel = 51;

    /// <summary>A tab and the button that opens it.</summary>
    [Authored]
    public class ShopTabDefinition
    {
        public Button button = null!;
        public RectTransform tabToOpen = null!;
        public SceneObject? redBadge;
        public Color glowColor = Color.White;
    }

    public OrderedDictionary<ShopTabType, ShopTabDefinition> shopTabs = [];
    public Sprite tabSelectedSprite = null!;
    public Sprite tabUnselectedSprite = null!;
    public Image glowBg = null!;
    public ScrollView shopScrollRect = null!;

    /// <summary>Title of the selected tab.</summary>
    public Label sign = null!;
    public SceneObject blockerLoading = null!;
    public SceneObject autoSalvageGroup = null!;
    public Toggle autoSalvageTreasureChestToggle = null!;
    public Button heroPassDetailsButton = null!;
    public SceneObject heroPassRedBadge = null!;

    // Hidden until the player has unlocked the feature that uses these currencies.
    public SceneObject petCharmGroup = null!;
    public SceneObject transfusionCoreGroup = null!;
    public SceneObject augmentStonesGroup = null!;
    public SceneObject brokenRelicGroup = null!;
    public Button petCharmInfoButton = null!;
    public Button augmentStoneInfoButton = null!;
    public Button transfusionCoreInfoButton = null!;

    public ShopItemContainer customizationTicketContainer = null!;
    public List<ShopItemContainer> goldOffers = [];

    /// <summary>
    /// Offers gold on the first tab. Otherwise new players, who can't open the other tabs yet, would see little that doesn't cost real money.
    /// </summary>
    public ShopItemContainer purseOfGold = null!;

    [NotAuthored] public ShopTabType? currentTab;

    private float everySecondTimer;

    private static PlayerShopData Data => ST.SaveManager.playerAccountData.shopData;

    private static int PlayerLevel => ST.GameplayManager.playerLevelController.playerLevel;

    /// <summary>
    /// Whether items from the shop's chests are salvaged. The option is stored per device, so it is ignored for heroes who haven't unlocked it.
    /// </summary>
    public static bool SalvagesChests => SaveManager.options.autoSalvageTreasureChests && PlayerLevel >= ChestSalvageLevel;

    protected override void Created()
    {
        foreach (var tab in shopTabs.Values)
            tab.tabToOpen.Object.Active = false;
        SwitchTab(ShopTabType.Offers);
    }

    protected override void FirstFrame()
    {
        SetUpDailyGoods();
        customizationTicketContainer.SetUpShopItem(new(ConsumableItemType.Customization, 0), CurrencyType.Gem, CustomizationTicketPrice, showDeal: false, 0, 1);
        foreach (var (tile, offer) in goldOffers.Zip(GoldOffers))
            tile.SetUpShopItem(CurrencyType.Gold, offer.Gold, offer.BonusPercent > 0, offer.BonusPercent, offer.IconScale);
        purseOfGold.SetUpShopItem(CurrencyType.Gold, PurseOfGoldAmount, showDeal: false, 0, 1);
        heroPassDetailsButton.Click.Add(static () => ST.UIManager.OpenHeroPassPanel());
        SetUpRefreshDailyGoodsButton();
        Explain(petCharmInfoButton, "pet_charms", "pet_charms_help_short", 350);
        Explain(augmentStoneInfoButton, "augment_stones", "augmentation_help_short", 350);
        Explain(transfusionCoreInfoButton, "transfusion", "transfusion_help_short", 400);
        foreach (var (type, tab) in shopTabs)
        {
            tab.button.Click.Add(() => SwitchTab(type));
            tab.button.ExplainLock(() => ST.Text("unlock_at_level_x", UnlockLevel(type)));
        }

        static void Explain(Button button, string title, string text, int height) =>
            button.Click.Add(() => ST.UIManager.Explain(title, text, height));
    }

    protected override void Activated() => Run(Open());

    /// <summary>Refreshes the shop as soon as the store is available. Before that, there are no prices.</summary>
    private System.Collections.IEnumerator Open()
    {
        blockerLoading.Active = true;
        while (!ZavikIAPManager.IsInitialized)
            yield return null;
        UpdateGroups();
        ST.GameplayManager.UpdateShopBundleEligibility();
        ST.GameplayManager.playerLevelController.OnPlayerLevelUp.While(this, OnLevelUp);
        ZavikIAPManager.OnAnyPurchaseComplete.While(this, UpdateBundles);
        UpdateTreasureChests();
        UpdateBundles();
        blockerLoading.Active = false;
        UpdateTabRedBadges();
        UpdateTabLocks();
        UpdateAutoSalvage();
        // Continue with chests that the player couldn't open before the game was closed.
        if (Data.treasureChestHistory.closed is { } chests && !Scene.FindFirst<ShopTreasureChestInterface>().Alive())
            ST.UIManager.OpenShopTreasureChest(chests.type, chests.amount, chests.countTowardsReset, isIncreaseAmount: true, chests.risenTo);
    }

    protected override void Deactivated() => ST.UIManager.footer.OrNull()?.CheckForShopTabRedBadge();

    private void OnLevelUp(int level) => UpdateTabLocks();

    protected override void Frame()
    {
        if ((everySecondTimer += Time.Step) >= 1)
        {
            everySecondTimer = 0;
            ST.UIManager.footer.OrNull()?.CheckForShopTabRedBadge();
        }
        UpdateTabRedBadges();
        DailyGoodsUpdate();
    }

    public void SwitchTab(ShopTabType type)
    {
        if (currentTab == type)
            return;
        if (currentTab is { } previousTab)
        {
            shopTabs[previousTab].tabToOpen.Object.Active = false;
            ShowTabButton(previousTab, false);
        }
        currentTab = type;
        var tab = shopTabs[type];
        tab.tabToOpen.Object.Active = true;
        this.CallAfter(() => Cascade.PlayPage(tab.tabToOpen), 0);
        tab.tabToOpen.Get<CanvasGroup>()?.TweenAlpha(1, 0.4).From(0);
        ShowTabButton(type, true);
        sign.TextKey = $"shop_page_{type.ToString().ToLowerInvariant()}";
        Tweens.Stop(glowBg);
        glowBg.TweenColor(tab.glowColor.WithAlpha(0.1f), 0.25);
        ST.AudioManager.PlaySound("ClickSound");
        DoVerticalScroll(1);
    }

    private void ShowTabButton(ShopTabType type, bool isSelected)
    {
        var button = shopTabs[type].button;
        button.Get<Image>()!.Sprite = isSelected ? tabSelectedSprite : tabUnselectedSprite;
        button.Rect.Size = isSelected ? new(132, 118) : new(94, 98);
    }

    public void DoVerticalScroll(float normalizedPosition) => shopScrollRect.TweenScrollY(normalizedPosition, 0.25);

    public bool UpdateTabRedBadges()
    {
        heroPassRedBadge.Active = HasGift(ShopTabType.Offers);
        bool hasAny = false;
        foreach (var (type, tab) in shopTabs)
            if (tab.redBadge is { } badge)
                hasAny |= badge.Active = HasGift(type);
        return hasAny;
    }

    public static bool HasAnyGift() => HasGift(ShopTabType.Offers) || HasGift(ShopTabType.DailyGoods) || HasGift(ShopTabType.Treasures);

    /// <summary>
    /// Returns whether a tab is unlocked and has something free to claim. This includes rewards whose reset is due but hasn't been applied yet.
    /// </summary>
    private static bool HasGift(ShopTabType type)
    {
        var now = ZavikTimeManager.ServerTime;
        return IsOpen(type) && type switch
        {
            ShopTabType.Offers => Data.heroPass.AnyRewardAvailable(),
            ShopTabType.DailyGoods => now >= Data.shopDailyGoods.expireDate || Data.shopDailyGoods.dailyGoods.Exists(static good => good.freeClaimLeft > 0),
            ShopTabType.Treasures => Data.treasureChestHistory.closed is not null || HasChest(ShopTreasureChestType.Rare)
                || HasChest(ShopTreasureChestType.Epic) || HasChest(ShopTreasureChestType.Legendary),
            _ => false,
        };

        bool HasChest(ShopTreasureChestType kind) =>
            PlayerLevel >= ShopTreasureChest.freeChestsAvailableAfterPlayerLevel[kind]
            && (now >= Data.treasureChestHistory.GetNextResetDate(kind) || Data.treasureChestHistory.GetFreeChestsLeft(kind) > 0);
    }

    private static bool IsOpen(ShopTabType type) => PlayerLevel >= UnlockLevel(type) || ST.SaveManager.playerAccountData.IsTestAccount();

    private void UpdateTabLocks()
    {
        foreach (var (type, tab) in shopTabs)
        {
            tab.button.Interactable = IsOpen(type);
            tab.button.Object.ShowGray(!tab.button.Interactable);
        }
    }

    public static int UnlockLevel(ShopTabType type) => type switch
    {
        ShopTabType.Offers => 0,
        ShopTabType.Treasures => treasuresTabUnlockLevel,
        ShopTabType.Weapons => weaponsTabUnlockLevel,
        ShopTabType.Pets => petsTabUnlockLevel,
        ShopTabType.Mounts => mountsTabUnlockLevel,
        ShopTabType.Gem => gemTabUnlockLevel,
        ShopTabType.Gold => goldTabUnlockLevel,
        ShopTabType.DailyGoods => dailyGoodsTabUnlockLevel,
        ShopTabType.Cosmetics => cosmeticsTabUnlockLevel,
        _ => otherTabUnlockLevel,
    };

    /// <summary>Opens the gems tab.</summary>
    public void RedirectToResources() => OpenTab(ShopTabType.Gem);

    public void RedirectToGold() => OpenTab(ShopTabType.Gold);

    public void RedirectToCosmetics() => OpenTab(ShopTabType.Cosmetics);

    public void RedirectToMounts() => OpenTab(ShopTabType.Mounts);

    public void RedirectToOther() => OpenTab(ShopTabType.Other);

    /// <summary>Opens the tab that contains the storage expansions.</summary>
    public void RedirectToStorageExpansion() => OpenTab(ShopTabType.Other);

    public void RedirectToOffers() => OpenTab(ShopTabType.Offers);

    /// <summary>Scrolls to a product once the tab's layout is complete.</summary>
    public void ShowProduct(string productId) => this.CallAfter(() =>
    {
        if (Object.GetAllInChildren<ShopItemContainerIAP>(includeInactive: false).FirstOrDefault(tile => tile.iapId == productId) is { } tile)
            tile.GetInParents<ScrollView>()?.ShowItem((RectTransform)tile.Transform);
    }, 0.1f);

    private void OpenTab(ShopTabType type) => this.CallAfter(() => SwitchTab(type), 0);

    public void ExternalUpdate() => UpdateTreasureChests();

    public void UpdateTreasureChests() => Object.GetAllInChildren<ShopItemContainerTreasureChest>(includeInactive: true).ForEach(static tile => tile.Updated());

    public void UpdateBundles()
    {
        Object.GetAllInChildren<ShopProductTile>(includeInactive: true).ForEach(static tile => tile.TryUpdateIAPStatus());
        // The bundles closest to the hero's level come first.
        foreach (var bundle in Object.GetAllInChildren<ShopBundleContainerIAP>(includeInactive: true)
            .OrderByDescending(static bundle => Math.Abs(PlayerLevel - bundle.ItemLevel)))
            bundle.Transform.SetAsFirstSibling();
    }

    private void UpdateGroups()
    {
        var quests = ST.QuestManager;
        petCharmGroup.Active = transfusionCoreGroup.Active = quests.IsQuestCompleted(34);
        augmentStonesGroup.Active = ST.SaveManager.playerProgressData.bossTowerData.highestCompletedLevel >= 8 || PlayerLevel >= 60;
        brokenRelicGroup.Active = quests.IsQuestCompleted(73);
    }

    private void UpdateAutoSalvage()
    {
        autoSalvageGroup.Active = PlayerLevel >= ChestSalvageLevel;
        autoSalvageTreasureChestToggle.SetSilently(SaveManager.options.autoSalvageTreasureChests);
        autoSalvageTreasureChestToggle.Changed.Clear();
        autoSalvageTreasureChestToggle.Changed.Add(isOn =>
        {
            SaveManager.options.autoSalvageTreasureChests = isOn;
            ST.SaveManager.SaveOptions();
            UpdateTreasureChests();
        });
    }

    public void StorageExpansionBought(StorageExpansionType expansionType)
    {
        var bought = Data.storageExpansionData;
        string name;
        switch (expansionType)
        {
            case StorageExpansionType.Inventory: bought.inventorySlotExpansionCount++; name = "inventory"; break;
            case StorageExpansionType.Stash: bought.stashSlotExpansionCount++; name = "stash"; break;
            default: bought.loadoutSlotExpansionCount++; name = "loadout"; break;
        }
        ST.UIManager.ShowBasicPopUp(ST.Text("awesome"), ST.Text("expanded_title"), ST.Text("expanded_slot", ST.Text(name)), 420);
        ST.AudioManager.PlaySound("ShopIAPSuccess");
        UpdateStorageExpansionButtons();
    }

    public void UpdateStorageExpansionButtons() =>
        Object.GetAllInChildren<ShopItemStorageExpansion>(includeInactive: true).ForEach(static tile => tile.SetUp(tile.type));

    /// <summary>Creates a pet for display, with the rank and power that the sold pet has. Returns null if the item doesn't exist.</summary>
    internal static QVInventory.QVItemData? CreatePetForDisplay(int itemId)
    {
        if (ContentDatabase.CreateItemData(itemId, ItemRank.Epic, 1, ItemRefinementQuality.Normal) is not { } pet)
            return null;
        pet.rankRoll = 1.25f;
        pet.isSpecialItem = pet.isSecured = true;
        return pet;
    }
}
