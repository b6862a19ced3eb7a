namespace Autopilot;

/// <summary>Manages the hero's equipment and talents, as a sensible player would.</summary>
internal static class Upkeep
{
    /// <summary>Type of weapon that the hero uses as soon as he has found one.</summary>
    public static WeaponMasteryType Mastery { get; set; } = WeaponMasteryType.TwoHanded;

    private static QVInventory Bag => ST.GameplayManager.player.inventory;

    private static CurrencyManager Currencies => ST.CurrencyManager;

    /// <summary>Opens item caches, equips the best items, salvages the others, improves the equipment and learns talents.</summary>
    public static void ImproveHero()
    {
        OpenCaches();
        EquipBest();
        // Quests up to number 21 require items and materials, so keep everything until then.
        if (ST.QuestManager.IsQuestCompleted(21))
        {
            SalvageRest();
            // Quest 32 and quests that require forging need gold.
            bool isSavingGold = ST.QuestManager.IsQuestCompleted(31) && !ST.QuestManager.IsQuestCompleted(32)
                || ST.QuestManager.IsAskedFor(static task => task.type == QuestObjectiveType.Forge);
            foreach (var item in isSavingGold ? [] : EquippedItems())
                while (Forge(item)) { }
            while (!isSavingGold && UpgradeCheapest()) { }
        }
        LearnTalents(Mastery);
    }

    /// <summary>Returns the equipped items, starting with the weapon.</summary>
    private static List<QVInventory.QVItemData> EquippedItems() =>
        [.. Bag.inventory.Where(static item => item.isEquipped).OrderBy(static item => item.itemType.Value)];

    public static void OpenCaches()
    {
        foreach (var found in Bag.consumableInventory!.ToList())
        {
            if (found.itemCacheContent is not { } cache)
                continue;
            int chosen = cache.itemIds.Find(IsOwnType) is > 0 and var id ? id : cache.itemIds.MaxBy(DamageBonus);
            if (ContentDatabase.CreateItemData(chosen, cache.cacheRank, cache.cacheItemLevel, cache.cacheQuality, 0, cache.cacheRankPower) is { } item)
                Bag.AddItemToInventory(item, false);
            Bag.ConsumableUsed(found);
        }
    }

    /// <summary>Equips the best items. Ignores how much they have been upgraded, because salvaging an item returns the cost of its upgrades.</summary>
    public static void EquipBest()
    {
        foreach (var item in Bag.inventory.Where(static item => !item.isEquipped && !item.isStashed).OrderByDescending(Worth).ToList())
        {
            // If there are two slots for the item, this is the one with the worse item.
            var slot = ST.ContentManager.GetAppropriateSlot(item.itemId);
            // Some types of weapons only appear later in the game. Until then, use any weapon.
            if (item.itemType == ItemGreaterType.Resource
                || item.itemType == ItemGreaterType.Weapon && !IsOwnType(item.itemId) && Bag.activeEquipment[slot] is { } own && IsOwnType(own.itemId))
                continue;
            if (Bag.activeEquipment[slot] is not { } equipped || Worth(item) > Worth(equipped))
                Bag.EquipItem(item);
        }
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
    private static void SalvageRest()
    {
        foreach (var item in Bag.inventory.Where(static item => !Salvage.MustStay(item)).Skip(1).ToList())
            Salvage.Take(item, keepsLastWeapon: true);
    }

    public static bool SalvageAny() => Bag.inventory.ToList().Exists(static item => Salvage.Take(item, keepsLastWeapon: true));

    /// <summary>Returns the item that costs the least to refine, and its price. Null if the hero can't afford any.</summary>
    public static (QVInventory.QVItemData Item, List<UpgradeCostDetails> Cost)? ToRefine()
    {
        var choices =
            from item in Bag.inventory
            where item.itemType != ItemGreaterType.Relic && item.itemRefinementQuality < ItemRefinementQuality.Exceptional
            from catalyst in GameProgressConfig.GetAppropriateResourcesForItem(item.itemRefinementQuality, onlyCatalysts: true)
            let cost = GameProgressConfig.GetRefineCostForItemRefinement(item.itemRefinementQuality.Value + 1, item.itemType)
            select (item, Cost: (List<UpgradeCostDetails>)[.. cost, new(catalyst, 1)]);
        var affordable = choices.Where(static choice => GameProgressConfig.CanAffordCostDetails(choice.Cost)).ToList();
        return affordable.Count == 0 ? null : affordable.MinBy(static choice => choice.Cost[0].currencyAmount);
    }

    /// <summary>Pays for an attempt to refine an item, which always fails. Quests count failed attempts as well.</summary>
    public static bool RefineAny()
    {
        if (ToRefine() is not var (item, cost) || !Pay(cost))
            return false;
        ST.GameplayManager.OnItemRefineEvent(isSuccess: false);
        return true;
    }

    /// <summary>Forges the item with the lowest rank that the hero can afford to forge.</summary>
    public static bool ForgeAny() => Bag.inventory.OrderBy(static item => item.itemGrade.Value).ToList().Exists(Forge);

    public static bool UpgradeAny() => Bag.inventory.OrderBy(static item => item.upgradeLevel.Value).ToList().Exists(Upgrade);

    private static bool Forge(QVInventory.QVItemData item)
    {
        if (item.itemType == ItemGreaterType.Relic || item.itemGrade >= ItemRank.Eternal || !ST.QuestManager.IsQuestActiveOrCompleted(20))
            return false;
        var rank = item.itemGrade.Value + 1;
        if (ST.SaveManager.playerProgressData.eternalRiftData.highestCompletedLevel < GameProgressConfig.GetRequiredForgingRiftLevelRequirement(rank)
            || !Pay(GameProgressConfig.GetForgeCostForItemRank(rank, item.itemType)))
            return false;
        item.itemGrade = rank;
        item.ItemDataUpdated();
        Bag.DoItemRelatedUpdates(item.itemId);
        ST.GameplayManager.OnItemForgeEvent(rank);
        return true;
    }

    private static bool UpgradeCheapest()
    {
        foreach (var item in EquippedItems().OrderBy(static item => item.upgradeLevel.Value))
            if (Upgrade(item))
                return true;
        return false;
    }

    private static bool Upgrade(QVInventory.QVItemData item)
    {
        if (item.itemType == ItemGreaterType.Relic || item.upgradeLevel >= GameProgressConfig.GetMaxUpgradeLevelForRank(item.itemGrade)
            || !Pay(GameProgressConfig.GetUpgradeCostForItem(item.itemType, item.upgradeLevel)))
            return false;
        item.upgradeLevel++;
        item.ItemDataUpdated();
        Bag.DoItemRelatedUpdates(item.itemId);
        ST.GameplayManager.OnItemUpgrade?.Invoke();
        return true;
    }

    private static bool Pay(List<UpgradeCostDetails> costs)
    {
        if (!GameProgressConfig.CanAffordCostDetails(costs))
            return false;
        foreach (var cost in costs)
            Currencies.RemoveAmount(cost.currencyType, cost.currencyAmount);
        return true;
    }

    /// <summary>Spends all talent points. Rows that have just been unlocked come first.</summary>
    public static void LearnTalents(WeaponMasteryType mastery)
    {
        var masteries = ST.MasteryManager;
        bool isChanged = false;
        while (masteries.GetMasteryAvailablePoints(mastery) > 0 && NextTalent() is { } talent)
        {
            masteries.AddMasteryTalentPoints(mastery, talent, 1);
            isChanged = true;
        }
        if (isChanged)
            masteries.ApplyPlayerTalents(false);

        int? NextTalent()
        {
            var rows = masteries.GetMasteryPresentation(mastery).talentTree.tree.rows;
            for (int row = Math.Min(masteries.GetMasteryPointsSpent(mastery) / MasteryManager.levelPerRow, rows.Count - 1); row >= 0; row--)
                foreach (var node in rows[row].nodes)
                    if (node.talentData is { } data && PointsIn(data.id) < node.maxLevel
                        && (node.prequistedTalentId < 0 || PointsIn(node.prequistedTalentId) >= masteries.GetMaxLevelOfTalent(node.prequistedTalentId)))
                        return data.id;
            return null;
        }

        int PointsIn(int id) => masteries.GetMasteryTalentPoint(mastery, id);
    }
}
