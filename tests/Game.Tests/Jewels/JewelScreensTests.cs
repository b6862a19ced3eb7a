using static Game.Tests.WindowHelper;

namespace Game.Tests;

/// <summary>Tests carving, upgrading and equipping jewels: with exactly enough currency, with too little, and if the window is closed halfway.</summary>
public class JewelScreensTests
{
    private static readonly JewelIdentification ruby = new() { rank = ItemRank.Eternal, family = JewelFamily.Ruby };

    private readonly PlayerController hero = ArmedHero.Create();
    private readonly JewelsData jewels = ST.SaveManager.playerProgressData.jewelsData;

    private JewelProgress Unlock(JewelIdentification jewel, int level = 1, int star = 0)
    {
        jewels.UnlockJewel(jewel.rank, jewel.family);
        var progress = jewels.GetJewelProgress(jewel.rank, jewel.family)!;
        progress.level = level;
        progress.star = star;
        return progress;
    }

    /// <summary>Gives the player exactly the price, minus a missing amount of its last currency.</summary>
    private static void GivePrice(OrderedDictionary<CurrencyType, long> price, int missing = 0)
    {
        foreach (var (currency, amount) in price)
            SetAmount(currency, amount - (currency == price.Keys.Last() ? missing : 0));
    }

    [Theory]
    [InlineData(0, 20)]
    [InlineData(1, 19)]
    public void Jewel_level_can_only_be_bought_for_its_full_price(int missing, int level)
    {
        var jewel = Unlock(ruby, 19);
        var price = JewelFeatureSettings.GetLevelUpCost(ruby.rank, 0)!;
        GivePrice(price, missing);
        var popUp = Open<JewelPopUp>(() => ST.UIManager.OpenJewelPopUp(jewel, readOnly: false, openOnOverlay: true));
        TestInput.Click(popUp.upgradeButton.Object);
        Assert.Equal(level, jewel.level);
        Assert.Equal(missing > 0 ? price[CurrencyType.Gold] : 0, AmountOf(CurrencyType.Gold));
        // The next upgrade is a star, which the player can't afford.
        TestInput.Wait(0.1);
        Assert.False(popUp.upgradeButton.button.Interactable);
    }

    [Theory]
    [InlineData(0, false, true)]
    [InlineData(0, true, true)]
    [InlineData(1, false, false)]
    public void Jewel_star_is_paid_on_confirmation_if_it_is_still_affordable(int spentMeanwhile, bool closesHalfway, bool isBought)
    {
        var jewel = Unlock(ruby, 20);
        GivePrice(JewelFeatureSettings.GetStarUpCost(ruby.rank, 0));
        var popUp = Open<JewelPopUp>(() => ST.UIManager.OpenJewelPopUp(jewel, readOnly: false, openOnOverlay: true));
        TestInput.Click(popUp.upgradeButton.Object);
        SetAmount(CurrencyType.Gold, AmountOf(CurrencyType.Gold) - spentMeanwhile);
        if (closesHalfway)
        {
            popUp.Get<GenericPopUpBehaviour>()!.Close();
            TestInput.Wait(0.5);
        }
        ClickPopUpButton(1);
        Assert.Equal((isBought ? 1 : 0, isBought ? 0 : 1), (jewel.star, AmountOf(CurrencyType.PerfectJewelFragment)));
        if (!isBought)
            return;
        TestInput.Wait(1.5);
        TestInput.Click(Scene.FindFirst<JewelPromotion>()!.Object);
        TestInput.Wait(1);
        Assert.Null(Scene.FindFirst<JewelPromotion>());
    }

    [Fact]
    public void Jewel_cannot_be_put_into_a_removed_item()
    {
        var (bow, progress) = (hero.Give("WoodenBow", ItemRank.Eternal), Unlock(ruby));
        var page = Open<JewelEquipPopUp>(() => ST.UIManager.OpenJewelEquipPopUp(progress));
        Assert.False(page.emptyLine.Active);
        hero.inventory.RemoveItem(bow);
        Assert.True(page.emptyLine.Active);
        jewels.EquipJewel(bow, ruby);
        Assert.False(jewels.IsJewelEquipped(ruby.rank, ruby.family));
    }

    [Fact]
    public void Jewels_of_other_players_are_read_only()
    {
        var jewel = Unlock(ruby, 20);
        GivePrice(JewelFeatureSettings.GetStarUpCost(ruby.rank, 0));
        var popUp = Open<JewelPopUp>(() => ST.UIManager.OpenJewelPopUp(jewel, readOnly: true, openOnOverlay: true));
        Assert.False(popUp.buttonGroup.Active || popUp.costGroup.Active);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Jewel_window_shows_no_item_for_other_players_jewels(bool isOtherPlayersItem)
    {
        var bow = hero.Give("WoodenBow", ItemRank.Eternal, equip: false);
        Unlock(ruby);
        jewels.EquipJewel(bow, ruby);
        var inspected = bow;
        if (isOtherPlayersItem)
        {
            inspected = ContentDatabase.CreateItemData(bow.itemId, ItemRank.Eternal, 1, ItemRefinementQuality.Normal)!;
            inspected.jewels = [new() { rank = ruby.rank, family = ruby.family }];
        }
        ST.TutorialManager.MarkAsCompleteTutorial("UpgradeItem");
        Open<ItemPopUp>(() => ST.UIManager.ItemPopUp(inspected));
        TestInput.Click("BigJewelSocket/Button");
        TestInput.WaitUntil(() => Scene.FindFirst<JewelPopUp>().Alive());
        Assert.Equal(!isOtherPlayersItem, Scene.FindFirst<JewelPopUp>()!.setInGroup.Active);
    }

    [Fact]
    public void Window_opened_in_landscape_fits_portrait()
    {
        Screen.Resize(1920, 1080);
        var jewel = Unlock(ruby, 20);
        var popUp = Open<JewelPopUp>(() => ST.UIManager.OpenJewelPopUp(jewel, readOnly: true, openOnOverlay: true));
        Screen.Resize(1080, 1920);
        TestInput.Wait(0.1);
        var heights = (popUp.statsContainerParent.Height, popUp.animateGroup.Height);
        popUp.UpdateSelf();
        Assert.Equal((popUp.statsContainerParent.Height, popUp.animateGroup.Height), heights);
    }

    [Theory]
    [InlineData(239, 1, false)]
    [InlineData(240, 2, false)]
    [InlineData(240, 2, true)]
    [InlineData(119, 0, false)]
    [InlineData(4000, 25, false)]
    public void Carving_is_paid_and_saved_before_its_animation(int stones, int carvings, bool closesHalfway)
    {
        SetAmount(CurrencyType.RawGemstone, stones);
        var panel = Open<JewelsPanel>(ST.UIManager.OpenJewelsPanel);
        TestInput.Click("TabCarving");
        TestInput.Wait(0.6);
        if (carvings == 0)
        {
            Assert.False(panel.attemptButtonSingle.button.Interactable || panel.attemptButtonMultiple.button.Interactable);
            return;
        }
        float power = ST.SaveManager.playerAccountData.lastHeroPower;
        TestInput.Click(panel.attemptButtonMultiple.Object);
        TestInput.Wait(1);
        Assert.Equal(power, ST.SaveManager.playerAccountData.lastHeroPower);
        int newJewels = jewels.GetOwnedJewels().Count();
        long fragments = JewelFeatureSettings.jewelDropChances.Keys.Sum(rank => AmountOf(JewelFeatureSettings.GetRewardTypeForJewelRank(rank)));
        Assert.Equal((stones - carvings * 120, carvings), (AmountOf(CurrencyType.RawGemstone), newJewels + fragments));
        Assert.Equal(carvings, ST.SaveManager.playerProgressData.GetStatistics(Statistics.JewelCarvings));
        if (closesHalfway)
        {
            panel.Get<GenericPopUpBehaviour>()!.Close();
            TestInput.Wait(3);
            Assert.False(ST.UIManager.disableCurrencyNotification);
            Assert.Null(Scene.FindFirst<GainedRewardsDisplayer>());
            return;
        }
        TestInput.WaitUntil(() => Scene.FindFirst<GainedRewardsDisplayer>() is { waitBeforeClose: false });
        Scene.FindFirst<GainedRewardsDisplayer>()!.Close();
        TestInput.Wait(0.5);
        Assert.Equal(
            jewels.GetOwnedJewels().Count(jewel => jewel.rank > ItemRank.Divine),
            ST.UIManager.OverlayCanvasRect.Object.GetAllInChildren<JewelPromotion>().Count());
    }

    [Fact]
    public void Click_equips_a_jewel_unless_two_perfect_ones_are_equipped()
    {
        TestInput.WaitUntil(() => hero.inventory.loaded);
        string[] equipped = ["AdventurerChest", "AdventurerBoots", "AdventurerHead"];
        var items = equipped.Select(key => hero.Give(key, ItemRank.Eternal)).ToList();
        var spare = hero.Give("AdventurerGloves", ItemRank.Eternal, equip: false);
        hero.Give("AdventurerPants", ItemRank.Celestial3, equip: false);
        foreach (var (item, family) in items.Zip([JewelFamily.Jade, JewelFamily.Topaz]))
        {
            Unlock(new() { rank = ItemRank.Eternal, family = family });
            jewels.EquipJewel(item, new() { rank = ItemRank.Eternal, family = family });
        }
        var jewel = Unlock(ruby);
        var popUp = Open<JewelEquipPopUp>(() => ST.UIManager.OpenJewelEquipPopUp(jewel));
        var rows = popUp.Object.GetAllInChildren<JewelEquipItemSelector>();
        Assert.Equal([.. items, spare], rows.Select(row => row.GetItemContainer().itemData));
        Assert.False(rows[3].Object.Active);

        ClickSocket(2);
        Assert.True(popUp.Alive() && !jewels.IsJewelEquipped(ruby.rank, ruby.family));
        TestInput.Click("FilterAll");
        TestInput.Wait(0.2);
        ClickSocket(3);
        Assert.Same(jewel, Assert.Single(spare.jewels!));
        TestInput.Wait(1);
        Assert.False(popUp.Alive());

        void ClickSocket(int row) => TestInput.Click(rows[row].jewelSocketDisplayerContainer.Children[0].Object);
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(true, true)]
    public void Items_in_the_bag_are_shown_if_no_equipped_item_has_a_free_socket(bool isEquippedItemFull, bool isBagShown)
    {
        var equipped = hero.Give("AdventurerChest", ItemRank.Eternal);
        var spare = hero.Give("AdventurerGloves", ItemRank.Eternal, equip: false);
        if (isEquippedItemFull)
            foreach (var family in Enum.GetValues<JewelFamily>().Take(JewelFeatureSettings.GetSocketCount(equipped)))
            {
                Unlock(new() { rank = ItemRank.Rare, family = family });
                jewels.EquipJewel(equipped, new() { rank = ItemRank.Rare, family = family });
            }
        var popUp = Open<JewelEquipPopUp>(() => ST.UIManager.OpenJewelEquipPopUp(Unlock(ruby)));
        var rows = popUp.Object.GetAllInChildren<JewelEquipItemSelector>(includeInactive: false);
        Assert.Equal(isBagShown ? [equipped, spare] : [equipped], rows.Select(row => row.GetItemContainer().itemData));
    }

    [Fact]
    public void Open_windows_show_that_an_item_was_upgraded_and_unequipped()
    {
        ST.TutorialManager.MarkAsCompleteTutorial("UpgradeItem");
        var bow = hero.Give("WoodenBow", ItemRank.Eternal);
        SetAmount(CurrencyType.Gold, 10_000);
        SetAmount(CurrencyType.WeaponUpgradeScroll, 100);
        var (jade, topaz) = (new JewelIdentification { rank = ItemRank.Rare, family = JewelFamily.Jade }, ruby with { family = JewelFamily.Topaz });
        Unlock(topaz);
        jewels.EquipJewel(bow, topaz);
        var collection = Open<JewelsPanel>(ST.UIManager.OpenJewelsPanel);
        var popUp = Open<JewelEquipPopUp>(() => ST.UIManager.OpenJewelEquipPopUp(Unlock(jade)));
        var slot = popUp.Object.GetInChildren<JewelEquipItemSelector>()!.GetItemContainer();
        TestInput.Click(slot.Object);
        TestInput.Wait(1);
        TestInput.Click(Scene.FindFirst<ItemPopUp>()!.upgradeButton.Object);
        TestInput.Click(Scene.FindFirst<ItemPopUp>()!.equipButton.Object);
        Assert.Equal(("Lv. 2", false), (slot.levelText.Text, slot.stateText.Object.Active));
        var displayer = collection.Object.GetAllInChildren<JewelProgressDisplayer>().First(jewel => jewel.IsEquipped);
        Assert.Equal((false, true), (displayer.equippedIndicator.Active, displayer.socketedIndicator.Active));
    }

    [Fact]
    public void Fragments_in_the_list_of_carving_chances_explain_themselves()
    {
        var panel = Open<JewelsPanel>(ST.UIManager.OpenJewelsPanel);
        panel.SwitchToTab(JewelsPanel.JewelsPanelTab.Carving);
        TestInput.Click("DropChancesButton");
        TestInput.Wait(0.5);
        TestInput.Click(Scene.FindFirst<JewelDropChanceContainer>()!.jewelFragmentContainer.Object);
        Assert.NotNull(ST.UIManager.OverlayCanvasRect.GetInChildren<BubbleNotificationController>());
    }

    [Fact]
    public void Collection_remembers_its_filters()
    {
        Unlock(ruby);
        Preferences.SetInt(JewelsPanel.PP_MainFilter, 2);
        Preferences.SetInt(JewelsPanel.PP_SubFilter, 1);
        Preferences.SetInt(JewelsPanel.PP_StatFilterIndex, 99);
        var panel = Open<JewelsPanel>(ST.UIManager.OpenJewelsPanel);
        // The saved index is too high, so the last stat is selected. It is ally damage, which rubies increase.
        Assert.Equal("Eternal Ruby", Shown());
        TestInput.Click("OpenFilters");
        TestInput.Wait(0.5);
        TestInput.Click("TierAll");
        TestInput.Click("OwnedOnlyToggle");
        TestInput.Click("DoneFilters");
        Assert.Equal("Eternal Ruby", Shown());
        TestInput.Click(panel.tiersContainer.Object.GetAllInChildren<JewelProgressDisplayer>(includeInactive: false).First().Object);
        TestInput.WaitUntil(() => Scene.FindFirst<JewelPopUp>().Alive());

        string Shown() => string.Join(' ', panel.tiersContainer.Object.GetAllInChildren<JewelTierGroup>(includeInactive: false).Select(group =>
            $"{group.BoundTier} {string.Join(' ', group.Object.GetAllInChildren<JewelProgressDisplayer>(includeInactive: false).Select(jewel => jewel.Family))}"));
    }
}
