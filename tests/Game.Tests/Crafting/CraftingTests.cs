using static Game.Tests.WindowHelper;

namespace Game.Tests;

/// <summary>Tests augmentation, transfusion, relic extraction and salvaging: prices, conditions, and what happens if a window is closed early.</summary>
public class CraftingTests
{
    private readonly PlayerController hero = ArmedHero.Create();

    private static void Pick(InventoryRenderer picker, QVInventory.QVItemData item)
    {
        TestInput.Click(picker.inventoryOnUi.First(slot => slot.itemData == item).Object);
        TestInput.Wait(0.5);
    }

    [Theory]
    [InlineData(1.25f, 3, true, 0.45f, 0.74f)]
    [InlineData(1.25f, 1, false, 0.3f, 0.62f)]
    [InlineData(0.65f, 3, true, 0.2f, 0.34f)]
    [InlineData(1.9f, 3, true, 0.8833f, 1.1733f)]
    public void Augment_stones_and_luck_raise_the_range_of_a_roll(float rankRoll, int stones, bool luck, float min, float max)
    {
        var (low, high) = AugmentationSettings.GetRange(AugmentationSettings.Normalize(rankRoll), stones, luck);
        Assert.Equal((min, max), (low, high), (a, b) => Math.Abs(a.Item1 - b.Item1) < 0.001f && Math.Abs(a.Item2 - b.Item2) < 0.001f);
        for (int i = 0; i < 200; i++)
            Assert.InRange(AugmentationSettings.Roll(AugmentationSettings.Normalize(rankRoll), stones, luck), min - 0.001f, Math.Min(1, max + 0.011f));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Augmentation_is_paid_and_applied_before_the_result_is_shown(bool asksToConfirm)
    {
        SaveManager.options.confirmationOnAugmentation = asksToConfirm;
        var bow = hero.Give("WoodenBow", roll: 1.25f, equip: false);
        long price = AugmentationSettings.GetGoldCost(ItemGreaterType.Weapon);
        SetAmount(CurrencyType.Gold, price);
        SetAmount(CurrencyType.AugmentStone, 5);
        SetAmount(CurrencyType.UltimateLuckShard, 1);
        SetAmount(CurrencyType.ProtectionSigil, 1);
        var panel = Open<AugmentationController>(ST.UIManager.OpenAugmentationPanel);
        Pick(panel.inventoryRenderer, bow);
        Assert.Equal(5, panel.inventoryRenderer.inventoryOnUi.Count);
        TestInput.Click(panel.autoFillMaterialsButton.Object);
        TestInput.Wait(1);
        TestInput.Click(panel.augmentButton.Object);
        if (asksToConfirm)
            ClickPopUpButton(1);
        Assert.Equal((0, 2, 0, 0), (AmountOf(CurrencyType.Gold), AmountOf(CurrencyType.AugmentStone), AmountOf(CurrencyType.UltimateLuckShard), AmountOf(
            CurrencyType.ProtectionSigil)));
        Assert.InRange(bow.rankRoll, 1.25f, 1.64f);

        TestInput.Wait(0.5);
        // The materials fly into the item. They must be visible even if the player has none left.
        Assert.True(panel.luckShardContainer.Object.Active && panel.protectionSigilContainer.Object.Active);
        float kept = bow.rankRoll;
        TestInput.Click(panel.skipListener.Object);
        TestInput.Click(panel.continueButton.Object);
        TestInput.Wait(1);
        Assert.Equal((kept, bow), (bow.rankRoll, panel.selectedItemData));
        Assert.False(panel.augmentButton.Object.Active);
    }

    [Fact]
    public void Item_protected_by_a_sigil_never_loses_power()
    {
        var bow = hero.Give("WoodenBow", roll: 1.25f, equip: false);
        SetAmount(CurrencyType.Gold, 1_000_000_000);
        SetAmount(CurrencyType.AugmentStone, 60);
        SetAmount(CurrencyType.ProtectionSigil, 20);
        var panel = Open<AugmentationController>(ST.UIManager.OpenAugmentationPanel);
        Pick(panel.inventoryRenderer, bow);
        TestInput.Click(panel.autoFillMaterialsButton.Object);
        TestInput.Wait(1);
        for (int roll = 0; roll < 20; roll++)
        {
            float before = bow.rankRoll;
            panel.RollConfirmed();
            Assert.True(bow.rankRoll >= before);
        }
        Assert.Equal(0, AmountOf(CurrencyType.ProtectionSigil));
    }

    /// <summary>The salvage window can be opened from the augmentation window.</summary>
    [Fact]
    public void Salvaged_item_is_no_longer_selected_for_augmentation()
    {
        var bow = hero.Give("WoodenBow", roll: 1.25f, equip: false);
        SetAmount(CurrencyType.AugmentStone, 1);
        var panel = Open<AugmentationController>(ST.UIManager.OpenAugmentationPanel);
        Pick(panel.inventoryRenderer, bow);
        hero.inventory.RemoveItem(bow);
        Assert.Null(panel.selectedItemData);
    }

    /// <summary>The player may lose the augment stones while being asked to confirm.</summary>
    [Theory]
    [InlineData(0, false)]
    [InlineData(1, false)]
    [InlineData(1, true)]
    public void Confirmed_augmentation_is_paid_only_if_the_player_still_has_the_stones(int stonesLeft, bool closesWindow)
    {
        var bow = hero.Give("WoodenBow", roll: 1.25f, equip: false);
        long price = AugmentationSettings.GetGoldCost(ItemGreaterType.Weapon);
        SetAmount(CurrencyType.Gold, price);
        SetAmount(CurrencyType.AugmentStone, 1);
        var panel = Open<AugmentationController>(ST.UIManager.OpenAugmentationPanel);
        Pick(panel.inventoryRenderer, bow);
        TestInput.Click(panel.autoFillMaterialsButton.Object);
        TestInput.Wait(1);
        TestInput.Click(panel.augmentButton.Object);
        ST.CurrencyManager.PlayerCurrencyInventory[CurrencyType.AugmentStone] = stonesLeft;
        if (closesWindow)
            panel.Close();
        ClickPopUpButton(1);
        TestInput.Wait(0.5);
        Assert.Equal((stonesLeft == 0 ? price : 0, 0), (AmountOf(CurrencyType.Gold), AmountOf(CurrencyType.AugmentStone)));
        Assert.Equal(stonesLeft == 0, bow.rankRoll == 1.25f);
    }

    [Fact]
    public void New_item_badge_is_shown_once_and_consumables_are_not_listed()
    {
        var picker = Open<TransfusionPanelController>(ST.UIManager.OpenTransfusionPanel).inventoryRenderer;
        var newItem = hero.Give("AdventurerBoots", equip: false);
        bool IsNew() => picker.inventoryOnUi.Find(slot => slot.itemData == newItem)!.newItemBadge.Active;
        Assert.True(IsNew());
        picker.UpdateExternal();
        Assert.False(IsNew());
        picker.ChangeFilter(ItemGreaterType.Resource);
        Assert.DoesNotContain(picker.inventoryOnUi, slot => slot.Object.Active);
        // The filter for relics isn't available for transfusion, so it must not hide the items.
        picker.ChangeFilter(ItemGreaterType.Relic);
        Assert.Contains(picker.inventoryOnUi, slot => slot.Object.Active);
    }

    [Fact]
    public void Picker_says_that_it_is_empty_only_while_its_filter_hides_all_materials()
    {
        SetAmount(CurrencyType.AugmentStone, 1);
        SetAmount(CurrencyType.ProtectionSigil, 0);
        var picker = Open<AugmentationController>(ST.UIManager.OpenAugmentationPanel).inventoryRenderer;
        picker.ShowCurrencyTab();
        TestInput.Step();
        var filters = picker.filterButtonsParent.Object.GetAllInChildren<GenericButton>().FindAll(static button => button.Object.Active);
        bool SaysEmptyAfterClick(int filter)
        {
            TestInput.Click(filters[filter].Object);
            return picker.emptyLine.Active;
        }
        Assert.Equal((false, true, false), (SaysEmptyAfterClick(1), SaysEmptyAfterClick(2), SaysEmptyAfterClick(0)));
    }

    [Fact]
    public void Transfusion_swaps_the_upgrades_of_two_items_for_one_core()
    {
        var (upgraded, plain) = (hero.Give("WoodenBow", ItemRank.Epic, 1.5f), hero.Give("WoodenBow", ItemRank.Basic, 0.75f, equip: false));
        var boots = hero.Give("AdventurerBoots", equip: false);
        upgraded.upgradeLevel = 20;
        upgraded.itemRefinementQuality = ItemRefinementQuality.Superior;
        SetAmount(CurrencyType.TransfusionCore, 0);
        var panel = Open<TransfusionPanelController>(ST.UIManager.OpenTransfusionPanel);
        Pick(panel.inventoryRenderer, upgraded);
        // Only items of the same kind can be chosen now.
        Assert.DoesNotContain(panel.inventoryRenderer.inventoryOnUi, slot => slot.Object.Active && slot.itemData == boots);
        Pick(panel.inventoryRenderer, plain);
        Assert.False(panel.transfuseButton.Object.Active);

        SetAmount(CurrencyType.TransfusionCore, 1);
        Pick(panel.inventoryRenderer, plain);
        Pick(panel.inventoryRenderer, plain);
        TestInput.Click(panel.transfuseButton.Object);
        panel.popUp.Close();
        ClickPopUpButton(1);
        Assert.Equal(0, AmountOf(CurrencyType.TransfusionCore));
        Assert.Equal(
            (ItemRank.Epic, 20, ItemRefinementQuality.Superior, 0.75f),
            (plain.itemGrade.Value, plain.upgradeLevel.Value, plain.itemRefinementQuality.Value, plain.rankRoll));
        Assert.Equal((ItemRank.Basic, 1.5f, false), (upgraded.itemGrade.Value, upgraded.rankRoll, upgraded.isEquipped.Value));
    }

    [Fact]
    public void Transfusion_that_would_change_nothing_is_not_offered()
    {
        var (better, other) = (hero.Give("WoodenBow", roll: 1.5f), hero.Give("WoodenBow", roll: 0.75f, equip: false));
        SetAmount(CurrencyType.TransfusionCore, 1);
        var panel = Open<TransfusionPanelController>(ST.UIManager.OpenTransfusionPanel);
        Pick(panel.inventoryRenderer, better);
        Pick(panel.inventoryRenderer, other);
        Assert.False(panel.transfuseButton.Object.Active);
        other.upgradeLevel = 2;
        TestInput.Wait(0.1);
        Assert.True(panel.transfuseButton.Object.Active);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Selected_item_shows_that_it_was_locked_upgraded_and_equipped(bool isAugmentation)
    {
        ST.TutorialManager.MarkAsCompleteTutorial("UpgradeItem");
        var bow = hero.Give("WoodenBow", ItemRank.Epic, equip: false);
        SetAmount(CurrencyType.Gold, 10_000);
        SetAmount(CurrencyType.WeaponUpgradeScroll, 100);
        var (picker, selected) = isAugmentation
            ? Open<AugmentationController>(ST.UIManager.OpenAugmentationPanel) is var a ? (a.inventoryRenderer, a.selectedItemContainer) : default
            : Open<TransfusionPanelController>(ST.UIManager.OpenTransfusionPanel) is var t ? (t.inventoryRenderer, t.itemA) : default;
        Pick(picker, bow);
        TestInput.Click(selected.Object);
        TestInput.Wait(1);
        var details = Scene.FindFirst<ItemPopUp>()!;
        TestInput.Click(details.secureButton.Object);
        Assert.True(selected.locked.Object.Active);
        TestInput.Click(details.upgradeButton.Object);
        TestInput.Click(details.equipButton.Object);
        Assert.Equal(("Lv. 2", ST.Text("equipped")), (selected.levelText.Text, selected.stateText!.Text));
    }

    [Fact]
    public void Augmentation_is_no_longer_offered_if_an_upgrade_has_spent_the_gold()
    {
        ST.TutorialManager.MarkAsCompleteTutorial("UpgradeItem");
        var bow = hero.Give("WoodenBow", ItemRank.Epic, equip: false);
        foreach (var (currency, amount) in new[] { (CurrencyType.Gold, 15_000_000), (CurrencyType.AugmentStone, 3), (CurrencyType.WeaponUpgradeScroll, 100) })
            SetAmount(currency, amount);
        var panel = Open<AugmentationController>(ST.UIManager.OpenAugmentationPanel);
        Pick(panel.inventoryRenderer, bow);
        panel.AutoFillOnClick();
        TestInput.Wait(1);
        Assert.True(panel.augmentButton.button.Interactable);
        TestInput.Click(panel.selectedItemContainer.Object);
        TestInput.Wait(1);
        TestInput.Click(Scene.FindFirst<ItemPopUp>()!.upgradeButton.Object);
        TestInput.Wait(0.5);
        Assert.False(panel.augmentButton.button.Interactable);
    }

    [Theory]
    [InlineData(0, false, true)]
    [InlineData(0, true, true)]
    [InlineData(-1, false, false)]
    public void Extracting_a_relic_returns_its_forging_materials(int gemDifference, bool closesWindow, bool isOffered)
    {
        var relic = hero.Give("Aegis", ItemRank.Epic);
        var refund = GameProgressConfig.GetSalvageReturn(relic).ForgingMaterialReward;
        SetAmount(CurrencyType.Gem, RelicSettings.relicForgingResetCost + gemDifference);
        var panel = Open<RelicReset>(ST.UIManager.OpenExtractRelicPanel);
        Pick(panel.inventoryRenderer, relic);
        Assert.Equal(isOffered, panel.extractButton.Object.Active);
        if (!isOffered)
            return;
        TestInput.Click(panel.extractButton.Object);
        if (closesWindow)
            panel.popUp.Close();
        ClickPopUpButton(1);
        Assert.Equal((ItemRank.Basic, false), (relic.itemGrade.Value, relic.isEquipped.Value));
        Assert.All(refund, part => Assert.Equal(part.Value, AmountOf(part.Key)));
        Assert.Equal(0, AmountOf(CurrencyType.Gem));
    }

    [Fact]
    public void Clicking_the_forged_item_closes_its_celebration()
    {
        var item = hero.Give("RingOfMight", ItemRank.Divine);
        var window = Open<ItemForgedPromotion>(() => ST.UIManager.ShowItemForgedPromotion(item));
        var slot = (RectTransform)window.itemContainer.Transform;
        TestInput.Click(slot.ToScreen(slot.Area.Center));
        TestInput.Wait(0.5);
        Assert.False(window.Alive());
    }

    [Fact]
    public void Salvaging_follows_the_rules_and_keeps_the_last_weapon()
    {
        // Beginners don't see notifications.
        ST.GameplayManager.playerLevelController.playerLevel = 20;
        ST.UIManager.HeroTab = Templates.Get("HeroTab")!.Instantiate(ST.UIManager.MainCanvasRect3D).Get<HeroTab>()!;
        TestInput.WaitUntil(() => ST.UIManager.HeroTab.loaded);
        var spare = hero.Give("AdventurerGloves", ItemRank.Common, equip: false);
        ST.SaveManager.playerProgressData.loadouts[1] = new() { equipmentUniqueIds = { [EquipmentSlot.Gloves] = spare.uniqueId } };
        var kept = new[]
        {
            spare, hero.Give("WoodenBow", equip: false), hero.Give("AdventurerBoots", ItemRank.Epic, equip: false), hero.Give("AdventurerChest"),
        };
        hero.Give("WoodenBow", equip: false);
        hero.Give("AdventurerBoots", ItemRank.Common, equip: false).upgradeLevel = 4;
        var panel = Open<SalvagePopUp>(ST.UIManager.OpenSalvagePopUp);
        Assert.NotEmpty(panel.youWillReceiveTextGrid.Children);
        var ranks = SaveManager.options.selectedSalvageRanks.Where(static rank => rank.Value).Select(static rank => rank.Key).ToArray();
        Array.ForEach(ranks, rank => panel.ToggleChanged(rank, false));
        Assert.False(panel.salvageButton.Interactable);
        Array.ForEach(ranks, rank => panel.ToggleChanged(rank, true));
        TestInput.Click(panel.salvageButton.Object);
        TestInput.Wait(0.1);
        Assert.Equal("Salvage 2 items?", Scene.FindFirst<GenericPopUp>()!.message.Text);
        ClickPopUpButton(1);
        Assert.Equal(kept, hero.inventory.GetInventory());
        var notification = Assert.Single(Scene.FindAll<NotificationFeedMessageController>());
        CurrencyType[] returned = [CurrencyType.Gold, CurrencyType.ArmorUpgradeScroll, CurrencyType.ForgingDust];
        Assert.Equal(ST.Text("page_gave", string.Join("  ", returned.Select(static type => CraftingTools.Line(type, AmountOf(type))))), notification.tmp.Text);
        TestInput.Wait(1);
        Assert.False(panel.Alive());
    }
}
