namespace Game.Tests;

/// <summary>Tests the hero's tab and the item window with clicks.</summary>
public class HeroTabTests
{
    private readonly PlayerController hero;
    private readonly HeroTab tab;

    public HeroTabTests()
    {
        hero = ArmedHero.Create();
        foreach (string tutorial in new[] { "ForgingTutorial", "RefiningTutorialA", "UpgradeItem" })
            ST.SaveManager.playerProgressData.tutorialProgressData[tutorial] = true;
        tab = Templates.Get("HeroTab")!.Instantiate(ST.UIManager.MainCanvasRect3D).Get<HeroTab>()!;
        ST.UIManager.HeroTab = tab;
        TestInput.WaitUntil(() => tab.loaded);
        Log.Clear();
    }

    private static CurrencyManager Currencies => ST.CurrencyManager;

    private QVInventory.QVItemData Give(string key, ItemRank rank = ItemRank.Rare, int level = 1, bool equip = false)
    {
        var item = hero.Give(key, rank, equip: equip);
        item.upgradeLevel = level;
        return item;
    }

    private ItemPopUp OpenDetails(QVInventory.QVItemData item)
    {
        tab.UpdateContents();
        TestInput.Wait(0.7);
        TestInput.Click(
            (item.isEquipped ? tab.equipmentSlotsOnUi[hero.inventory.SlotOf(item)!.Value] : tab.inventoryOnUi.Single(slot => slot.itemData == item)).Object);
        TestInput.Wait(0.8);
        return ST.UIManager.BehindHeaderOverlayCanvas.GetInChildren<ItemPopUp>()!;
    }

    private IEnumerable<int> ShownItemIds(List<ItemContainer> slots) =>
        slots.Where(static slot => slot.Object.Active).OrderBy(static slot => slot.Transform.SiblingIndex).Select(static slot => slot.itemData!.itemId.Value);

    [Fact]
    public void Hero_appears_after_his_equipment_has_loaded()
    {
        var figure = tab.Object.GetInChildren<UIDummyCharacter>()!;
        TestInput.WaitUntil(() => figure.Transform.LocalScale.X > 0);
        Assert.Equal((true, false), (figure.charDresser.hasEquipment, figure.charDresser.IsBusy()));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Item_tutorial_needs_an_equip_button_and_ends_when_it_is_clicked(bool isReadOnly)
    {
        ST.SaveManager.playerProgressData.tutorialProgressData.Remove("UpgradeItem");
        var helmet = Give("AdventurerHead");
        if (isReadOnly)
        {
            ST.UIManager.ItemPopUp(helmet);
            ST.UIManager.BehindHeaderOverlayCanvas.GetInChildren<ItemPopUp>()!.SetReadOnly();
            TestInput.Wait(1);
            Assert.False(ST.TutorialManager.tutorialActive);
            return;
        }
        var window = OpenDetails(helmet);
        for (int step = 0; step < 3; step++)
        {
            Assert.True(ST.TutorialManager.tutorialActive);
            TestInput.Click(new System.Numerics.Vector2(20, 20));
            TestInput.Wait(0.7);
        }
        TestInput.Click(window.equipButton.Object);
        Assert.True(helmet.isEquipped);
        TestInput.Wait(0.5);
        Assert.True(ST.TutorialManager.IsTutorialCompleted("UpgradeItem"));
    }

    [Fact]
    public void Item_tutorial_waits_for_an_equippable_item()
    {
        ST.SaveManager.playerProgressData.tutorialProgressData.Remove("UpgradeItem");
        Give("LuckyCoin", equip: true);
        OpenDetails(Give("LuckyCoin"));
        Assert.False(ST.TutorialManager.tutorialActive);
    }

    [Fact]
    public void Window_of_a_duplicate_trinket_names_the_item_to_unequip_first()
    {
        hero.Give("LuckyCoin");
        hero.Give("Pill");
        var window = OpenDetails(Give("LuckyCoin"));
        Assert.Matches("^Unequip your .*Lucky Coin", window.masteryText.Text);
        TestInput.Click(window.equipButton.Object);
        Assert.False(window.itemData!.isEquipped);
    }

    /// <summary>If other duplicates had a badge, the player could only get rid of it by salvaging them.</summary>
    [Theory]
    [InlineData("LuckyCoin", ItemRank.Rare, false)]
    [InlineData("LuckyCoin", ItemRank.Epic, true)]
    [InlineData("Pill", ItemRank.Common, true)]
    public void Duplicate_trinket_has_badge_only_if_its_rank_is_higher(string trinket, ItemRank rank, bool hasBadge)
    {
        Give("LuckyCoin", equip: true);
        Give(trinket, rank);
        tab.UpdateContents();
        Assert.Equal((hasBadge, hasBadge), (tab.inventoryOnUi[1].redDot.Active, tab.equipmentSlotsOnUi[EquipmentSlot.Trinket2].redDot.Active));
    }

    [Fact]
    public void Item_is_equipped_and_unequipped_by_clicks()
    {
        var helmet = Give("AdventurerHead");
        var window = OpenDetails(helmet);
        TestInput.Click(window.equipButton.Object);
        TestInput.Wait(0.5);
        Assert.True(helmet.isEquipped && !window.Alive() && !ST.UIManager.itemPopUpActive);
        Assert.Same(helmet, tab.equipmentSlotsOnUi[EquipmentSlot.Head].itemData);
        Assert.Empty(ShownItemIds(tab.inventoryOnUi));

        TestInput.Click(OpenDetails(helmet).equipButton.Object);
        TestInput.Wait(0.5);
        Assert.Null(hero.inventory.activeEquipment[EquipmentSlot.Head]);
        Assert.True(tab.equipmentSlotsOnUi[EquipmentSlot.Head] is { itemData: null, redDot.Active: true });
    }

    /// <summary>Otherwise the tag would appear when the hero takes the item off, or when it comes back from the stash.</summary>
    [Theory]
    [InlineData(false, false, true)]
    [InlineData(true, false, false)]
    [InlineData(false, true, false)]
    public void Only_new_items_in_the_bag_are_marked_as_new(bool isEquipped, bool wasStashed, bool isMarked)
    {
        var boots = Give("AdventurerBoots", equip: isEquipped);
        if (wasStashed)
        {
            tab.MoveItem(boots);
            tab.MoveItem(boots);
        }
        Assert.Equal(isMarked, tab.inventoryOnUi.Single().newItemBadge.Active);
    }

    [Fact]
    public void Item_window_unequips_its_item_even_if_it_has_changed_slots()
    {
        var shown = Give("RingOfMight", equip: true);
        var other = Give("RingOfHaste", equip: true);
        tab.UpdateContents();
        tab.Object.Active = false;
        hero.inventory.UnequipAllItems();
        hero.inventory.EquipItem(other);
        hero.inventory.EquipItem(shown);
        ST.UIManager.ItemPopUp(shown);
        TestInput.Wait(0.8);
        TestInput.Click(ST.UIManager.BehindHeaderOverlayCanvas.GetInChildren<ItemPopUp>()!.equipButton.Object);
        Assert.True(other.isEquipped && !shown.isEquipped);
    }

    [Fact]
    public void First_upgrade_unlocks_bulk_upgrades_for_the_listed_price()
    {
        var sword = Give("IronGreatsword", ItemRank.Basic, equip: true);
        int upgrades = 0;
        ST.GameplayManager.OnItemUpgrade += () => upgrades++;
        long scrolls = 0, gold = 0;
        for (int level = 1; level < 5; level++)
        {
            var cost = GameProgressConfig.GetUpgradeCostForItem(ItemGreaterType.Weapon, level);
            scrolls += cost[0].currencyAmount;
            gold += cost[1].currencyAmount;
        }
        Currencies.SetAmount(CurrencyType.WeaponUpgradeScroll, scrolls, triggerEvent: true);
        Currencies.SetAmount(CurrencyType.Gold, gold, triggerEvent: true);

        var window = OpenDetails(sword);
        Assert.False(window.upgradeToMax.Object.Active);
        TestInput.Click(window.upgradeButton.Object);
        TestInput.Wait(1);
        TestInput.Click(window.upgradeToMax.Object);
        TestInput.Wait(0.2);
        Assert.Equal(
            (5, 4, 0L, 0L),
            (sword.upgradeLevel.Value, upgrades, Currencies.GetAmount(CurrencyType.WeaponUpgradeScroll), Currencies.GetAmount(CurrencyType.Gold)));
        Assert.False(window.upgradeButton.button.Interactable);
    }

    [Fact]
    public void Item_window_sells_no_upgrades_while_it_is_closing()
    {
        var sword = Give("IronGreatsword", ItemRank.Basic, equip: true);
        Currencies.SetAmount(CurrencyType.WeaponUpgradeScroll, 1000, triggerEvent: true);
        Currencies.SetAmount(CurrencyType.Gold, 100_000, triggerEvent: true);
        var window = OpenDetails(sword);
        window.Close();
        TestInput.Click(window.upgradeButton.Object);
        Assert.Equal(
            (1, 1000L, 100_000L), (sword.upgradeLevel.Value, Currencies.GetAmount(CurrencyType.WeaponUpgradeScroll), Currencies.GetAmount(CurrencyType.Gold)));
    }

    [Fact]
    public void Item_can_be_salvaged_only_while_it_is_not_secured()
    {
        Give("IronGreatsword", equip: true);
        var ring = Give("RingOfMight");
        var window = OpenDetails(ring);
        // The second click of a double click doesn't undo the first.
        TestInput.Click(window.secureButton.Object);
        TestInput.Click(window.secureButton.Object);
        TestInput.Wait(0.5);
        Assert.True(ring.isSecured && !window.salvageButton.Object.Active);
        TestInput.Click(window.secureButton.Object);
        TestInput.Wait(0.5);
        TestInput.Click(window.salvageButton.Object);
        TestInput.Wait(1);
        TestInput.Click(ST.UIManager.OverlayCanvasRect.GetInChildren<GenericPopUp>()!.buttons[1].Object);
        TestInput.Wait(0.5);
        Assert.DoesNotContain(ring, hero.inventory.GetInventory());
        Assert.True(!window.Alive() && Currencies.GetAmount(CurrencyType.ForgingDust) > 0);
        Assert.Empty(ShownItemIds(tab.inventoryOnUi));
    }

    /// <summary>After a confirmation has closed, the button works again a moment before the next one can open, so both clicks could request one.</summary>
    [Fact]
    public void Double_click_on_salvage_opens_one_confirmation()
    {
        var window = OpenDetails(Give("RingOfMight"));
        TestInput.Click(window.salvageButton.Object);
        TestInput.Wait(1);
        TestInput.Click(ST.UIManager.OverlayCanvasRect.GetInChildren<GenericPopUp>()!.buttons[0].Object);
        TestInput.WaitUntil(() => TestInput.PositionOf(window.salvageButton.Object) is not null);
        TestInput.Click(window.salvageButton.Object);
        TestInput.Click(window.salvageButton.Object);
        Assert.Single(ST.UIManager.OverlayCanvasRect.Object.GetAllInChildren<GenericPopUp>());
    }

    [Fact]
    public void Views_and_filters_show_the_right_items()
    {
        int equipped = Give("IronGreatsword", equip: true).itemId, ring = Give("RingOfMight").itemId, relic = Give("Aegis").itemId;
        var stashed = Give("AdventurerHead");
        stashed.isStashed = true;
        var testItem = Give("RingOfHaste");
        testItem.isTestItem = true;

        tab.SwitchState(HeroTab.ViewState.Inventory);
        Assert.Equal(new HashSet<int> { ring, relic, testItem.itemId }, ShownItemIds(tab.inventoryOnUi).ToHashSet());
        TestInput.Click(tab.filterButtons.relics.Object);
        TestInput.Click(tab.filterButtons.relics.Object);
        Assert.Equal([relic], ShownItemIds(tab.inventoryOnUi));
        tab.SwitchState(HeroTab.ViewState.Refining);
        Assert.Equal(new HashSet<int> { equipped, ring, stashed.itemId }, ShownItemIds(tab.inventoryOnUi).ToHashSet());
        tab.FilterButtonClicked(HeroTab.InventoryFilter.Equipped);
        Assert.Equal([equipped], ShownItemIds(tab.inventoryOnUi));
        tab.FilterButtonClicked(HeroTab.InventoryFilter.Equipped);
        tab.SwitchState(HeroTab.ViewState.Stash);
        Assert.Equal([stashed.itemId], ShownItemIds(tab.itemContainersInStash));
        tab.MoveItem(stashed);
        Assert.Empty(tab.itemContainersInStash);
        Assert.Contains(stashed.itemId.Value, ShownItemIds(tab.inventoryOnUi));
    }

    [Fact]
    public void Stash_is_sorted_when_it_opens_and_when_an_item_is_added()
    {
        int weak = Give("AdventurerHead", ItemRank.Basic).itemId, strong = Give("RingOfMight", ItemRank.Epic).itemId;
        hero.inventory.GetInventory().ForEach(static item => item.isStashed = true);
        tab.SwitchState(HeroTab.ViewState.Stash);
        Assert.Equal([strong, weak], ShownItemIds(tab.itemContainersInStash));
        var strongest = Give("RingOfHaste", ItemRank.Eternal);
        tab.MoveItem(strongest);
        Assert.Equal([strongest.itemId, strong, weak], ShownItemIds(tab.itemContainersInStash));
    }

    [Fact]
    public void Moving_an_item_to_the_stash_unequips_it()
    {
        var equipped = Give("IronGreatsword", equip: true);
        tab.MoveItem(equipped);
        Assert.Equal((true, false, null), (equipped.isStashed, equipped.isEquipped, hero.inventory.SlotOf(equipped)));
    }

    [Fact]
    public void Sorting_is_stable_and_can_group_sets()
    {
        var first = Give("RingOfMight");
        var second = Give("RingOfMight");
        var boots = Give("DragonBoots");
        var head = Give("DragonHead", ItemRank.Rare);
        var plain = Give("AdventurerChest", ItemRank.Eternal);
        List<QVInventory.QVItemData> bag = [first, boots, plain, second, head];
        Assert.Equal([head, boots, plain, first, second], HeroTab.Sorted(bag, static item => item, HeroTab.InventoryOrder.OrderBySetType));
        Assert.Equal(
            [plain, first, second], HeroTab.Sorted(bag, static item => item, HeroTab.InventoryOrder.OrderByRank).Where(item => item != head && item != boots));
    }

    [Fact]
    public void Items_hidden_during_sorting_keep_their_full_size()
    {
        Give("AdventurerHead");
        tab.FilterButtonClicked(HeroTab.InventoryFilter.Weapons);
        tab.SwitchState(HeroTab.ViewState.Inventory);
        tab.OnOrderButtonClicked();
        tab.FilterButtonClicked(HeroTab.InventoryFilter.All);
        TestInput.Wait(0.5);
        var slot = Assert.Single(tab.inventoryOnUi);
        slot.ClickEffect();
        TestInput.Wait(0.5);
        Assert.Equal(1, slot.Transform.LocalScale.X);
    }

    [Fact]
    public void Sort_icon_points_straight_up_or_down_after_quick_clicks()
    {
        for (int i = 0; i < 3; i++)
        {
            tab.OnOrderButtonClicked();
            TestInput.Wait(0.2);
        }
        TestInput.Wait(1);
        Assert.Equal(1, MathF.Abs(tab.orderByIcon.Transform.LocalRotation.Z), 0.001);
    }

    [Theory]
    [InlineData(0, 0, true)]
    [InlineData(-1, 0, false)]
    [InlineData(0, -1, false)]
    public void Equipped_item_has_badge_while_its_upgrade_is_affordable(int moreScrolls, int moreGold, bool expected)
    {
        var sword = Give("IronGreatsword", ItemRank.Basic, level: 3, equip: true);
        var cost = GameProgressConfig.GetUpgradeCostForItem(ItemGreaterType.Weapon, 3);
        Currencies.SetAmount(cost[0].currencyType, cost[0].currencyAmount + moreScrolls, triggerEvent: true);
        Currencies.SetAmount(CurrencyType.Gold, cost[1].currencyAmount + moreGold, triggerEvent: true);
        tab.UpdateContents();
        var badge = tab.equipmentSlotsOnUi[EquipmentSlot.Weapon].redDot;
        Assert.Equal(expected, badge.Active);
        sword.upgradeLevel = GameProgressConfig.GetMaxUpgradeLevelForRank(ItemRank.Basic);
        tab.UpdateContents();
        Assert.False(badge.Active);
    }
}
