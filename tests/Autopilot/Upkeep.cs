namespace Autopilot;

/// <summary>Manages the hero's equipment and talents, as a sensible player would.</summary>
internal static class Upkeep
{
    /// <summary>Type of weapon that the hero uses as soon as he has found one.</summary>
    public static WeaponMasteryType Mastery { get; set; } = WeaponMasteryType.TwoHanded;

    private static QVInventory Bag => ST.GameplayManager.player.inventory;

    private static HeroTab Page => ST.UIManager.HeroTab!;

    /// <summary>
    /// Uses new consumables, equips the best items, salvages the others, improves the equipment and learns talents. If there is nothing to do, no page opens.
    /// </summary>
    public static void ImproveHero()
    {
        // Tutorials may lead to another page.
        const int attempts = 3;
        for (int attempt = 0; attempt < attempts && !TryToImprove(); attempt++)
            Hand.Leave();
        Hand.Leave();
    }

    private static bool TryToImprove()
    {
        if (!UseConsumables() || !EquipBest())
            return false;
        // Quests up to number 21 require items and materials, so keep everything until then.
        if (ST.QuestManager.IsQuestCompleted(21))
        {
            if (!SalvageRest())
                return false;
            // Quest 32 and quests that require forging need gold.
            bool isSavingGold = ST.QuestManager.IsQuestCompleted(31) && !ST.QuestManager.IsQuestCompleted(32)
                || ST.QuestManager.IsAskedFor(static task => task.type == QuestObjectiveType.Forge);
            while (!isSavingGold && EquippedItems().Find(CanForge) is { } item)
                if (!Forge(item))
                    return false;
            if (!isSavingGold && !UpgradeEquipment())
                return false;
        }
        return LearnTalents();
    }

    /// <summary>
    /// Forges, upgrades, salvages or refines an item if an objective asks for it. Returns whether the objective has progressed. Failed attempts to refine count
    /// as well.
    /// </summary>
    public static bool TryToCraft(QuestObjective objective)
    {
        var before = objective.activeAmount;
        switch (objective.type)
        {
            case QuestObjectiveType.Forge when Bag.inventory.Where(item => item.itemGrade.Value + 1 >= objective.targetItemRank && CanForge(item))
                .MinBy(static item => item.itemGrade.Value) is { } item:
                Forge(item);
                break;
            case QuestObjectiveType.Upgrade when Bag.inventory.Where(static item => CanUpgrade(item, item.upgradeLevel, []))
                .MinBy(static item => item.upgradeLevel.Value) is { } item:
                Upgrade(item, 1);
                break;
            case QuestObjectiveType.Salvage when Bag.inventory.Find(IsUnneeded) is { } item:
                SalvageItem(item);
                break;
            case QuestObjectiveType.Refine when ToRefine() is var (item, catalyst):
                Refine(item, catalyst);
                break;
        }
        Hand.Leave();
        return objective.activeAmount > before;
    }

    /// <summary>Returns the equipped items, starting with the weapon.</summary>
    private static List<QVInventory.QVItemData> EquippedItems() =>
        [.. Bag.inventory.Where(static item => item.isEquipped).OrderBy(static item => item.itemType.Value)];

    private static bool UseConsumables()
    {
        while (Bag.consumableInventory!.Find(
            static found => found.itemCacheContent is not null || found.consumableType == ConsumableItemType.Mount && found.IsOfUse()) is { } next)
            if (!Use(next))
                return false;
        return true;
    }

    private static bool Use(QVInventory.QVConsumableItemData found)
    {
        if (!OpenView(HeroTab.ViewState.Inventory, HeroTab.InventoryFilter.Consumables)
            || !Hand.Click(() => Page.consumableInventoryOnUi.Find(slot => slot.consumableData == found))
            || !Hand.Click(() => Hand.Open<ConsumableItemPopUp>()?.useButton))
            return false;
        if (found.itemCacheContent is { } cache)
        {
            foreach (int id in cache.itemIds.OrderByDescending(IsOwnType).ThenByDescending(DamageBonus).Take(cache.maxItemsCanSelect))
                Hand.Click(() => Scene.FindFirst<ItemCacheController>()?.itemsGrid.Object.GetAllInChildren<ItemContainer>()
                    .Find(slot => slot.itemData?.itemId.Value == id));
            Hand.Click(() => Scene.FindFirst<ItemCacheController>()?.selectButton);
        }
        bool isUsed = Hand.WaitFor(() => !Bag.consumableInventory!.Contains(found));
        Hand.WaitFor(static () => Hand.Open<GainedRewardsDisplayer>() is not null, 0.5);
        Hand.CloseWindows();
        return isUsed;
    }

    /// <summary>Equips the best items. Ignores how much they have been upgraded, because salvaging an item returns the cost of its upgrades.</summary>
    private static bool EquipBest()
    {
        foreach (var item in Bag.inventory.Where(static item => !item.isEquipped && !item.isStashed).OrderByDescending(Worth).ToList())
        {
            if (item.itemType == ItemGreaterType.Resource)
                continue;
            // The hero can't wear two identical pets or trinkets. If there are two slots for the item, the better item stays in the first one.
            var replaced = item.itemType.Value is ItemGreaterType.Follower or ItemGreaterType.Trinket
                ? EquippedItems().Find(own => own.itemId == item.itemId)
                : null;
            bool isCopy = replaced is not null;
            replaced ??= Bag.activeEquipment[ST.ContentManager.GetAppropriateSlot(item.itemId)];
            // Some types of weapons only appear later in the game. Until then, use any weapon.
            if (replaced is not null
                && (Worth(item) <= Worth(replaced) || item.itemType == ItemGreaterType.Weapon && !IsOwnType(item.itemId) && IsOwnType(replaced.itemId)))
                continue;
            if (isCopy && !PressEquip(replaced!) || !PressEquip(item))
                return false;
        }
        return true;
    }

    /// <summary>Equips an item, or takes it off.</summary>
    private static bool PressEquip(QVInventory.QVItemData item)
    {
        bool wasEquipped = item.isEquipped;
        return Open(item) && Hand.Click(() => Hand.Open<ItemPopUp>()?.equipButton) && Hand.WaitFor(() => item.isEquipped != wasEquipped);
    }

    /// <summary>Opens the window of an item that the hero owns.</summary>
    private static bool Open(QVInventory.QVItemData item) => OpenView(HeroTab.ViewState.Inventory) && Hand.Click(() => SlotOf(item))
        && Hand.WaitFor(() => Hand.Open<ItemPopUp>()?.itemData == item);

    private static ItemContainer? SlotOf(QVInventory.QVItemData item) =>
        (item.isEquipped && Page.currentState == HeroTab.ViewState.Inventory ? Page.equipmentSlotsOnUi.Values.ToList() : Page.inventoryOnUi)
        .Find(slot => slot.itemData == item);

    private static bool OpenView(HeroTab.ViewState view, HeroTab.InventoryFilter filter = HeroTab.InventoryFilter.All)
    {
        if (!Hand.OpenPage(Page))
            return false;
        if (Page.currentState != HeroTab.ViewState.Inventory && Page.currentState != view && !Hand.Click(() => Page.buttons.buttonCloseForging))
            return false;
        if (Page.currentState != view
            && (!Hand.Click(() => view == HeroTab.ViewState.Forge ? Page.buttons.buttonForging : Page.buttons.buttonRefining)
                || !Hand.WaitFor(() => Page.currentState == view)))
            return false;
        return Page.currentFilter == filter
            || Hand.Click(() => filter == HeroTab.InventoryFilter.All ? Page.filterButtons.all : Page.filterButtons.consumables);
    }

    /// <summary>Returns how good an item is. Among items of the same rank, those that only certain enemies drop are better.</summary>
    private static float Worth(QVInventory.QVItemData item) => (int)item.itemGrade.Value * 10 + item.rankRoll + (int)item.itemRefinementQuality.Value * 0.2f
        + (ST.ContentManager.GetItemData(item.itemId)!.isSpecificEnemyDrop ? 2 : 0);

    private static bool IsOwnType(int item) => ST.ContentManager.GetItemData(item)?.prefab?.Get<QVWeapon>()?.data.masteryType == Mastery;

    private static Stat OwnDamage =>
        Mastery is WeaponMasteryType.TwoHanded or WeaponMasteryType.DoubleBlade or WeaponMasteryType.SwordAndShield or WeaponMasteryType.Scythe
            ? Stat.MeleeDamage
            : Stat.RangedDamage;

    /// <summary>Returns by how much an item increases the damage of the hero's type of weapon.</summary>
    private static float DamageBonus(int item) =>
        ST.ContentManager.GetItemPrefab(item)!.Get<QVItem>()!.GetBonusStats(ItemRank.Basic, ItemRefinementQuality.Normal, 1)
            .Where(static bonus => bonus.stat == Stat.AllDamage || bonus.stat == OwnDamage).Sum(static bonus => bonus.amount);

    /// <summary>Salvages all items that the hero doesn't need, except for one, because a quest may require it.</summary>
    private static bool SalvageRest() => Bag.inventory.Where(IsUnneeded).Skip(1).ToList().TrueForAll(SalvageItem);

    // The game also secures items that the player has chosen from a cache. Only keep those that are secured because they are rare.
    private static bool IsUnneeded(QVInventory.QVItemData item) =>
        !item.isEquipped && !item.isStashed && !item.isSpecialItem && !item.isTestItem && !item.isTimedItem && item.itemType != ItemGreaterType.Relic
            && !ST.ContentManager.IsSecuredOnDrop(item.itemId);

    private static bool SalvageItem(QVInventory.QVItemData item) => Open(item)
        && (!item.isSecured || Hand.Click(() => Hand.Open<ItemPopUp>()?.secureButton))
        && Hand.Click(() => Hand.Open<ItemPopUp>()?.salvageButton)
        && Hand.Click(() => Hand.Open<GenericPopUp>()?.buttons[1])
        && Hand.WaitFor(() => !Bag.inventory.Contains(item));

    /// <summary>Returns the item that costs the least to refine, and the catalyst for it. Null if the hero can't afford any.</summary>
    public static (QVInventory.QVItemData Item, CurrencyType Catalyst)? ToRefine()
    {
        var choices =
            from item in Bag.inventory
            where item.itemType != ItemGreaterType.Relic && item.itemRefinementQuality < ItemRefinementQuality.Exceptional
            from catalyst in GameProgressConfig.GetAppropriateResourcesForItem(item.itemRefinementQuality, onlyCatalysts: true)
            let cost = GameProgressConfig.GetRefineCostForItemRefinement(item.itemRefinementQuality.Value + 1, item.itemType)
            where GameProgressConfig.CanAffordCostDetails([.. cost, new(catalyst, 1)])
            orderby cost[0].currencyAmount
            select (item, catalyst);
        return choices.Select(static choice => ((QVInventory.QVItemData, CurrencyType)?)choice).FirstOrDefault();
    }

    private static void Refine(QVInventory.QVItemData item, CurrencyType catalyst)
    {
        if (OpenView(HeroTab.ViewState.Refining) && Hand.Click(() => SlotOf(item))
            && Hand.Click(() => Page.inventoryGrid.Object.GetAllInChildren<ItemContainer>().Find(slot => slot.currencyData.Value == catalyst))
            && Hand.Click(() => Page.refining!.refineButton)
            && (!SaveManager.options.confirmationOnRefinement || Hand.Click(() => Hand.Open<GenericPopUp>()?.buttons[1])))
            // The result takes a moment to appear.
            TestInput.Wait(3);
    }

    private static bool CanForge(QVInventory.QVItemData item) =>
        item.itemType != ItemGreaterType.Relic && item.itemGrade < ItemRank.Eternal && !item.isTestItem && !item.isTimedItem
            && ST.QuestManager.IsQuestActiveOrCompleted(20)
            && ST.SaveManager.playerProgressData.eternalRiftData.highestCompletedLevel
                >= GameProgressConfig.GetRequiredForgingRiftLevelRequirement(item.itemGrade.Value + 1)
            && GameProgressConfig.CanAffordCostDetails(GameProgressConfig.GetForgeCostForItemRank(item.itemGrade.Value + 1, item.itemType));

    private static bool Forge(QVInventory.QVItemData item)
    {
        var rank = item.itemGrade.Value;
        bool isForged = OpenView(HeroTab.ViewState.Forge) && Hand.Click(() => SlotOf(item)) && Hand.Click(() => Page.forging!.forgeButton)
            && Hand.WaitFor(() => item.itemGrade > rank);
        // A celebration follows important ranks.
        Hand.WaitFor(static () => Hand.Open<ItemForgedPromotion>() is not null, 0.8);
        Hand.CloseWindows();
        return isForged;
    }

    /// <summary>
    /// Spends scrolls and gold on the equipped items with the lowest levels. Plans all upgrades first, so that each item's window opens only once.
    /// </summary>
    private static bool UpgradeEquipment()
    {
        var levels = EquippedItems().ToDictionary(static item => item, static item => item.upgradeLevel.Value);
        var spent = new Dictionary<CurrencyType, long>();
        while (levels.Where(entry => CanUpgrade(entry.Key, entry.Value, spent)).OrderBy(static entry => entry.Value).Select(static entry => entry.Key)
            .FirstOrDefault() is { } item)
            foreach (var cost in GameProgressConfig.GetUpgradeCostForItem(item.itemType, levels[item]++))
                spent[cost.currencyType] = spent.GetValueOrDefault(cost.currencyType) + cost.currencyAmount;
        foreach (var (item, level) in levels)
            if (level > item.upgradeLevel && !Upgrade(item, level - item.upgradeLevel))
                return false;
        return true;
    }

    /// <summary>Returns whether the hero can upgrade an item from this level to the next, after he has spent some of his currencies.</summary>
    private static bool CanUpgrade(QVInventory.QVItemData item, int level, Dictionary<CurrencyType, long> spent) =>
        item.itemType != ItemGreaterType.Relic && level < GameProgressConfig.GetMaxUpgradeLevelForRank(item.itemGrade)
            && GameProgressConfig.GetUpgradeCostForItem(item.itemType, level).TrueForAll(
                cost => ST.CurrencyManager.GetAmount(cost.currencyType) - spent.GetValueOrDefault(cost.currencyType) >= cost.currencyAmount);

    private static bool Upgrade(QVInventory.QVItemData item, int levels)
    {
        if (!Open(item))
            return false;
        for (int targetLevel = item.upgradeLevel + levels; item.upgradeLevel < targetLevel;)
            if (!Hand.Click(() => Hand.Open<ItemPopUp>()?.upgradeButton))
                return false;
        Hand.CloseWindows();
        return true;
    }

    /// <summary>Spends all talent points of the equipped weapon.</summary>
    private static bool LearnTalents()
    {
        const int firstQuest = 2;
        while (ST.QuestManager.IsQuestCompleted(firstQuest) && NextTalent() is { } talent)
        {
            var page = ST.UIManager.MasteryTab!;
            if (!Hand.OpenPage(page) || !Hand.Click(() => page.talentSlots.Find(slot => slot.bindedTalentId == talent)))
                return false;
            while (NextTalent() == talent)
                if (!Hand.Click(() => page.tooltip.upgradeRankButton))
                    return false;
            Hand.Click(() => page.tooltip.closeButton);
        }
        return true;

        static int? NextTalent() => TalentChoice.Next(ST.MasteryManager.activeMasteryCache);
    }
}
