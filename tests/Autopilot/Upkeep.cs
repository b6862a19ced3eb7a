namespace Autopilot;

/// <summary>What a sensible player does with all that he has won.</summary>
internal static class Upkeep
{
    /// <summary>He keeps to one sort of weapon.</summary>
    public static WeaponMasteryType Mastery { get; set; } = WeaponMasteryType.TwoHanded;

    private static QVInventory Bag => ST.GameplayManager.player.inventory;

    private static CurrencyManager Purse => ST.CurrencyManager;

    /// <summary>Opens caches, wears the best, sells the rest, and spends scrolls, materials and talent points.</summary>
    public static void Grow()
    {
        OpenCaches();
        WearBest();
        // Until somebody asks him to forge and to upgrade he keeps things and scrolls.
        if (ST.QuestManager.IsQuestCompleted(21))
        {
            SalvageRest();
            // Quest 32 has told him what that gold is for, and so does whoever asks him to forge.
            bool isSaving = ST.QuestManager.IsQuestCompleted(31) && !ST.QuestManager.IsQuestCompleted(32)
                || ST.QuestManager.IsAskedFor(static task => task.type == QuestObjectiveType.Forge);
            foreach (var item in isSaving ? [] : Worn())
                while (Forge(item)) { }
            while (!isSaving && UpgradeCheapest()) { }
        }
        LearnTalents(Mastery);
    }

    /// <summary>The worn weapon first.</summary>
    private static List<QVInventory.QVItemData> Worn() => [.. Bag.inventory.Where(static item => item.isEquipped).OrderBy(static item => item.itemType.Value)];

    public static void OpenCaches()
    {
        foreach (var found in Bag.consumableInventory!.ToList())
        {
            if (found.itemCacheContent is not { } cache)
                continue;
            int chosen = cache.itemIds.Find(IsOwnKind) is > 0 and var id ? id : cache.itemIds.MaxBy(Strengthens);
            if (ContentDatabase.CreateItemData(chosen, cache.cacheRank, cache.cacheItemLevel, cache.cacheQuality, 0, cache.cacheRankPower) is { } item)
                Bag.AddItemToInventory(item, false);
            Bag.ConsumableUsed(found);
        }
    }

    /// <summary>A better rank wins, then the better roll: what the old piece has cost comes back when it is sold.</summary>
    public static void WearBest()
    {
        foreach (var item in Bag.inventory.Where(static item => !item.isEquipped && !item.isStashed).OrderByDescending(Worth).ToList())
        {
            // Of two slots the worse one gives way.
            var slot = ST.ContentManager.GetAppropriateSlot(item.itemId);
            // Some sorts come late: until then any weapon will do.
            if (item.itemType == ItemGreaterType.Resource
                || item.itemType == ItemGreaterType.Weapon && !IsOwnKind(item.itemId) && Bag.activeEquipment[slot] is { } own && IsOwnKind(own.itemId))
                continue;
            if (Bag.activeEquipment[slot] is not { } worn || Worth(item) > Worth(worn))
                Bag.EquipItem(item);
        }
    }

    /// <summary>Of two of a rank that of a boss is the better one.</summary>
    private static float Worth(QVInventory.QVItemData item) => (int)item.itemGrade.Value * 10 + item.rankRoll + (int)item.itemRefinementQuality.Value * 0.2f
        + (ST.ContentManager.GetItemData(item.itemId)!.isSpecificEnemyDrop ? 2 : 0);

    private static bool IsOwnKind(int item) => ST.ContentManager.GetItemData(item)?.prefab?.Get<QVWeapon>()?.data.masteryType == Mastery;

    private static Stat OwnDamage =>
        Mastery is WeaponMasteryType.TwoHanded or WeaponMasteryType.DoubleBlade or WeaponMasteryType.SwordAndShield or WeaponMasteryType.Scythe
            ? Stat.MeleeDamage
            : Stat.RangedDamage;

    /// <summary>What it adds to his blows: a warrior's necklace does nothing for a bow.</summary>
    private static float Strengthens(int item) =>
        ST.ContentManager.GetItemPrefab(item)!.Get<QVItem>()!.GetBonusStats(ItemRank.Basic, ItemRefinementQuality.Normal, 1)
            .Where(static bonus => bonus.stat == Stat.AllDamage || bonus.stat == OwnDamage).Sum(static bonus => bonus.amount);

    /// <summary>All but one thing: somebody may ask for it.</summary>
    private static void SalvageRest()
    {
        foreach (var item in Bag.inventory.Where(static item => !Salvage.MustStay(item)).Skip(1).ToList())
            Salvage.Take(item, keepsLastWeapon: true);
    }

    public static bool SalvageAny() => Bag.inventory.ToList().Exists(static item => Salvage.Take(item, keepsLastWeapon: true));

    /// <summary>The cheapest thing that he can refine, and with what.</summary>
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

    /// <summary>One try: it counts even if it fails.</summary>
    public static bool RefineAny()
    {
        if (ToRefine() is not var (item, cost) || !Pay(cost))
            return false;
        ST.GameplayManager.OnItemRefineEvent(isSuccess: false);
        return true;
    }

    /// <summary>The cheapest thing that he has.</summary>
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
        foreach (var item in Worn().OrderBy(static item => item.upgradeLevel.Value))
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
            Purse.RemoveAmount(cost.currencyType, cost.currencyAmount);
        return true;
    }

    /// <summary>Down the tree as soon as a row opens, then what was left out.</summary>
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
                    if (node.talentData is { } data && Has(data.id) < node.maxLevel
                        && (node.prequistedTalentId < 0 || Has(node.prequistedTalentId) >= masteries.GetMaxLevelOfTalent(node.prequistedTalentId)))
                        return data.id;
            return null;
        }

        int Has(int id) => masteries.GetMasteryTalentPoint(mastery, id);
    }
}
