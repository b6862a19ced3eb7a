namespace Workshop;

/// <summary>Shows windows about items with sample data: <c>--view ItemShowcase --clip Slots</c>.</summary>
public sealed class ItemShowcase : Component
{
    public RectTransform grid = null!;

    /// <summary>Shows each kind of item slot.</summary>
    public void Slots()
    {
        var item = Items().GetEnumerator();
        for (int i = 0; i < 15 && item.MoveNext(); i++)
            Slot().SetData(item.Current);
        Slot().SetEmpty(EquipmentSlot.Head);
        Slot().SetEmpty(null);
        Slot().SetData(CurrencyType.Gold, 1234567);
        Slot().SetData(CurrencyType.Gem, 25);
        Slot().SetData(120, masteryXp: false);
        Slot().SetData(40, masteryXp: true);
        Slot().SetData(ShopTreasureChestType.Epic);
        Slot().SetData(ItemRank.Divine);
        Slot().SetData(new QVInventory.QVConsumableItemData(ConsumableItemType.HeroPass, 0));
        Slot().SetHeroPower(350);
        Slot().SetData(new GenericTrackReward(CurrencyType.Gem, 250));
        Slot().SetData(new GenericTrackReward(ItemRank.Celestial));
        var container = Slot();
        container.SetData(Make(8, ItemRank.Ascended, 44, 1.2f));
        container.SelectedForInteraction(true);
        var claimable = Slot();
        claimable.SetData(CurrencyType.Gem, 10);
        claimable.SetClaimable();
        var claimed = Slot();
        claimed.SetData(CurrencyType.Gem, 10);
        claimed.SetClaimed();
        claimed.AddBottomText("Day 3", Color.White);
    }

    /// <summary>Opens the hero tab with many items.</summary>
    public void Hero()
    {
        Fill();
        Open();
    }

    public void NewHero() => Open();

    public void Stash() => OpenIn(HeroTab.ViewState.Stash);

    public void Wardrobe() => OpenIn(HeroTab.ViewState.Costumes);

    public void Forge() => OpenIn(HeroTab.ViewState.Forge);

    /// <summary>Opens the details of the equipped weapon, with enough gold to upgrade it.</summary>
    public void Weapon() => Details(static item => item.itemType == ItemGreaterType.Weapon && item.isEquipped);

    /// <summary>Upgrades the equipped weapon once. The window offers to upgrade it to the maximum only after that.</summary>
    public void Upgrade()
    {
        Weapon();
        this.CallAfter(() => ST.UIManager.BehindHeaderOverlayCanvas.GetInChildren<ItemPopUp>()!.upgradeButton.button.Press(), 1);
    }

    public void NewWeapon() => Details(
        static item => item.itemType == ItemGreaterType.Weapon && !item.isEquipped && !item.isStashed && item.itemGrade > ItemRank.Celestial);

    public void Armor() => Details(static item => item.itemType == ItemGreaterType.Armor && !item.isEquipped && !item.isStashed && item.isSecured);

    public void Pet() => Details(static item => item.itemType == ItemGreaterType.Follower && !item.isEquipped);

    public void Relic() => Details(static item => item.itemType == ItemGreaterType.Relic);

    public void Trinket() => Details(static item => item.itemType == ItemGreaterType.Trinket && !item.isEquipped && item.itemGrade < ItemRank.Epic);

    public void Consumables()
    {
        Fill();
        ST.GameplayManager.player.inventory.GetConsumableInventory()!.Add(new(ConsumableItemType.Mount, 1));
        var tab = Open();
        this.CallAfter(() => tab.FilterButtonClicked(HeroTab.InventoryFilter.Consumables), 2);
    }

    /// <summary>Opens an item cache with weapons, such as a quest reward.</summary>
    public void Cache()
    {
        Fill();
        Open();
        var cache = ItemCacheFactory.CreateItemCacheContent(
            [8, 77, 9, 102, 6, 7, 1, 2, 3], ItemRank.Common, ItemRefinementQuality.Normal, cacheRankPower: 1.25f, cacheItemLevel: 2, maxItemsCanSelect: 1,
            itemsExpiresAfterDays: null);
        ST.UIManager.OpenItemCache(cache, onSelected: null, onClose: null);
    }

    public void Rings()
    {
        Fill();
        Open();
        ST.UIManager.OpenItemCache(
            ItemCacheFactory.CreateItemCacheContent(
                [24, 25, 27, 28], ItemRank.Rare, ItemRefinementQuality.Normal, cacheRankPower: 1.25f, cacheItemLevel: 20, maxItemsCanSelect: 1,
                itemsExpiresAfterDays: null),
            onSelected: null, onClose: null);
    }

    /// <summary>Opens the details of an unopened item cache.</summary>
    public void Consumable()
    {
        Fill();
        Open();
        var cache = ItemCacheFactory.CreateItemCacheContent(
            [8, 1, 6], ItemRank.Common, ItemRefinementQuality.Normal, cacheRankPower: 1.25f, cacheItemLevel: 2, maxItemsCanSelect: 1,
            itemsExpiresAfterDays: null);
        var record = new QVInventory.QVConsumableItemData(ConsumableItemType.ItemCache, 0) { itemCacheContent = cache };
        ST.GameplayManager.player.inventory.GetConsumableInventory()!.Add(record);
        ST.UIManager.ConsumableItemPopUp(record);
    }

    /// <summary>Shows a large number of rewards.</summary>
    public void ManyRewards() => ST.UIManager.RewardsClaimed(new()
    {
        itemRewards = [.. Enumerable.Range(0, 38)
            .Select(static i => new ItemReward { itemId = i % 2 == 0 ? 75 : 24, itemGrade = ItemRank.Epic, upgradeLevel = 20 })],
        jewelIdentifications = [new() { rank = ItemRank.Divine, family = JewelFamily.Ruby }],
    });

    public void Rewards() => ST.UIManager.RewardsClaimed(new()
    {
        xpReward = 1200,
        currencyRewards = [new() { currencyType = CurrencyType.Gold, currencyAmount = 25000 }, new() { currencyType = CurrencyType.Gem, currencyAmount = 40 },
            new() { currencyType = CurrencyType.ForgingDust, currencyAmount = 320 }],
        itemRewards = [new() { itemId = 75, itemGrade = ItemRank.Divine, upgradeLevel = 1, rankRoll = 1.4f },
            new() { itemId = 24, itemGrade = ItemRank.Rare, upgradeLevel = 1, rankRoll = 0.8f }],
    });

    /// <summary>Opens the details of another player's item.</summary>
    public void OtherPlayersItem()
    {
        Fill();
        Open();
        ST.UIManager.ItemPopUp(Make(75, ItemRank.Divine1, 60, 1.4f));
    }

    private void Details(Predicate<QVInventory.QVItemData> which)
    {
        Fill();
        Open();
        // Wait until new equipment has changed the hero's damage, which some texts contain.
        this.CallAfter(() => ST.UIManager.ItemPopUp(ST.GameplayManager.player.inventory.GetInventory().Find(which)), 0.1f);
    }

    private void OpenIn(HeroTab.ViewState view)
    {
        Fill();
        var tab = Open();
        this.CallAfter(() => tab.SwitchState(view), 0.3f);
    }

    private HeroTab Open()
    {
        Object.Active = false;
        foreach (string tutorial in new[] { "ForgingTutorial", "RefiningTutorialA", "UpgradeItem" })
            ST.SaveManager.playerProgressData.tutorialProgressData[tutorial] = true;
        var tab = Templates.Get("HeroTab")!.Instantiate(ST.UIManager.MainCanvasRect3D).Get<HeroTab>()!;
        ST.UIManager.HeroTab = tab;
        return tab;
    }

    private static void Fill()
    {
        var inventory = ST.GameplayManager.player.inventory;
        int i = 0;
        foreach (int id in ST.ContentManager.getAllItems())
        {
            var item = Make(id, (ItemRank)(i * 7 % 15), i * 13 % 90, i * 37 % 16 / 10f + 0.5f);
            item.itemRefinementQuality = (ItemRefinementQuality)(i % 5);
            item.isSecured = i % 9 == 1;
            item.isStashed = i % 6 == 5;
            bool isEquipped = !item.isStashed && inventory.activeEquipment[ST.ContentManager.GetAppropriateSlot(id)] is null && i % 5 != 0;
            inventory.AddItemToInventory(item, isEquipped);
            item.seenInInventoryFlag = i % 8 != 0;
            i++;
        }
        foreach (var currency in Enum.GetValues<CurrencyType>())
            ST.CurrencyManager.PlayerCurrencyInventory[currency] = 4000;
        ST.CurrencyManager.PlayerCurrencyInventory[CurrencyType.Gold] = 2_500_000;
        inventory.GetConsumableInventory()!.Add(new(ConsumableItemType.HeroPass, 0));
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.AddRange([20, 32]);
        ST.SaveManager.playerAccountData.ownedCostumes.Add(Protocol.Costumes.Panda);
    }

    private ItemContainer Slot() => Templates.Get("ItemContainer")!.Instantiate(grid).Get<ItemContainer>()!;

    private static IEnumerable<QVInventory.QVItemData> Items()
    {
        int[] ids = [1, 8, 42, 100, 24, 10, 15, 104, 110, 103, 105, 20, 13, 17, 112];
        for (int i = 0; i < ids.Length; i++)
        {
            var item = Make(ids[i], (ItemRank)i, i * 9, i % 5 * 0.4f + 0.4f);
            item.itemRefinementQuality = (ItemRefinementQuality)(i % 5);
            item.isSecured = i % 4 == 1;
            item.isStashed = i == 6;
            item.isTestItem = i == 3;
            if (i == 5)
                item.expirationDate = ZavikTimeManager.ServerTime.AddDays(2);
            yield return item;
        }
    }

    private static QVInventory.QVItemData Make(int id, ItemRank rank, int level, float roll) =>
        ContentDatabase.CreateItemData(id, rank, level, ItemRefinementQuality.Normal, rankRollOverride: roll)!;
}
