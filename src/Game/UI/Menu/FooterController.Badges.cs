namespace Game;

// The badges on the tabs, and the reminders next to them.
public partial class FooterController
{
    /// <summary>Hero level at which equipment reminders stop.</summary>
    private const int BeginnerLevel = 50;

    private void SubscribeForBadges()
    {
        Hub.OnItemChanged += _ => UpdateFooterBadges();
        Hub.OnConsumableItemLoot += OnConsumableLoot;
        Hub.OnConsumableItemUsed += UpdateFooterBadges;
        ST.CurrencyManager.OnCurrencyChange += CheckForHeroTabRedBadge;
        ST.MasteryManager.OnMasteryLevelUp += CheckForMasteryTabRedBadge;
        ST.MasteryManager.OnActiveTalentsUpdate += CheckForMasteryTabRedBadge;
        var shop = ST.SaveManager.playerAccountData.shopData;
        shop.treasureChestHistory.OnShopTreasureChestOpened += _ => CheckForShopTabRedBadge();
        shop.treasureChestHistory.OnShopTreasureChestRenew += _ => CheckForShopTabRedBadge();
        shop.heroPass.OnHeroPassLevelRewardClaimed += CheckForShopTabRedBadge;
        shop.heroPass.OnHeroPassLevelUp += CheckForShopTabRedBadge;
    }

    public void UpdateFooterBadges()
    {
        CheckForMasteryTabRedBadge();
        CheckForShopTabRedBadge();
        CheckForHeroTabRedBadge(CurrencyType.None, 0, 0);
    }

    /// <summary>Reminds the player to open a new item cache. Beginners get their best weapons from item caches.</summary>
    private void OnConsumableLoot()
    {
        if (Hub.player.inventory.consumableInventory?.LastOrDefault()?.consumableType == ConsumableItemType.ItemCache)
            RemindOfItemCacheIn(4);
    }

    private void RemindOfItemCacheIn(float seconds) => this.OnceSoon(ShowItemCacheReminder, seconds);

    /// <summary>
    /// Shows a bubble next to the reminder as soon as there is room for it. Does nothing if the reminder has disappeared, for example because the
    /// player has opened the item cache.
    /// </summary>
    private void ShowItemCacheReminder()
    {
        if (UI.heroTabSomethingToEquipNotification.OrNull() is not { Object.Active: true } reminder)
            return;
        if (reminder.Object.ActiveInHierarchy && UI.HasRoomForBanner)
            UI.BubbleNotification(reminder.Transform, ST.Text("choice_waits"), duration: 4, attachToTarget: true, offset: new(0, -130, 0));
        else
            RemindOfItemCacheIn(1);
    }

    public void CheckForShopTabRedBadge() => navigationTabs[Shop].tab.RedBadgeActive(AnyShopFreeClaim());

    public bool AnyShopFreeClaim() => ShopTab.HasAnyGift();

    public void CheckForMasteryTabRedBadge()
    {
        int points = ST.MasteryManager.GetActiveMasteryAvailablePoints();
        navigationTabs[Mastery].tab.RedBadgeActive(points > 0);
        UI.masteryTabUnSpentPointNotification.OrNull()?.Object.Active = points >= 3 && CanRemind(Mastery);
    }

    /// <summary>Updates the badge of the hero tab. Quick changes are combined, and changes that can't affect the badge are ignored.</summary>
    public void CheckForHeroTabRedBadge(CurrencyType currency, long before, long after)
    {
        const int minGoldChange = 1000;
        if (currency is >= CurrencyType.SmallRiftXpGem and <= CurrencyType.MassiveRiftXpGem or CurrencyType.LoyaltyPoint)
            return;
        if (currency == CurrencyType.Gold && Hub.playerLevelController.playerLevel > BeginnerLevel && Math.Abs(before - after) < minGoldChange)
            return;
        this.OnceSoon(UpdateHeroBadge, 0.1f);
    }

    /// <summary>Whether the reminder is about a consumable and not about equipment.</summary>
    internal bool remindsOfConsumable;

    private bool CanRemind(int tab) => activeTabIndex != tab && Hub.gameState == GameState.InGame;

    /// <summary>Updates the badge and the reminder, which show that there is an item to equip or upgrade, or a consumable to use.</summary>
    private void UpdateHeroBadge()
    {
        var inventory = Hub.player.inventory;
        bool isBeginner = Hub.playerLevelController.playerLevel < BeginnerLevel;
        var badge = navigationTabs[Hero].tab;
        Remind(false);
        bool isSpecial = remindsOfConsumable = inventory.consumableInventory?.Any(c =>
            c.consumableType == ConsumableItemType.Mount && c.IsOfUse() || c.consumableType == ConsumableItemType.ItemCache && isBeginner) == true;
        badge.RedBadgeActive(isSpecial);
        var candidates = new Dictionary<EquipmentSlot, List<QVInventory.QVItemData>>();
        foreach (var item in inventory.inventory)
            if (!item.isEquipped && !item.isStashed && !inventory.HasEquivalentEquipped(item))
            {
                var slot = ST.ContentManager.GetAppropriateSlot(item.itemId);
                if (!candidates.TryGetValue(slot, out var list))
                    candidates[slot] = list = [];
                list.Add(item);
            }

        bool show = false, isUpgradable = false;
        foreach (var (slot, equipped) in inventory.activeEquipment)
        {
            var others = candidates.GetValueOrDefault(slot);
            if (equipped is null)
            {
                if (others is null)
                    continue;
                badge.RedBadgeActive(true);
                Remind(isSpecial ? activeTabIndex != Hero : isBeginner ? CanRemind(Hero) : show);
                return;
            }
            isUpgradable |= CanUpgrade(equipped);
            if (!isBeginner || others?.Exists(other => other.itemGrade.Value > equipped.itemGrade.Value) != true)
                continue;
            show = CanRemind(Hero);
            if (show)
                break;
        }
        if (isUpgradable)
            badge.RedBadgeActive(true);
        if (isSpecial)
            show = activeTabIndex != Hero;
        Remind(show && (isSpecial || Hub.playerLevelController.playerLevel <= BeginnerLevel));
    }

    private static void Remind(bool show) => UI.heroTabSomethingToEquipNotification.OrNull()?.Object.Active = show;

    private static bool CanUpgrade(QVInventory.QVItemData item)
    {
        if (item.isStarterItem || item.upgradeLevel >= GameProgressConfig.GetMaxUpgradeLevelForRank(item.itemGrade))
            return false;
        var costs = GameProgressConfig.GetUpgradeCostForItem(item.itemType, item.upgradeLevel);
        return costs.Take(2).All(static cost => ST.CurrencyManager.GetAmount(cost.currencyType) >= cost.currencyAmount);
    }
}
