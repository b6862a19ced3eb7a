namespace Game.Tests;

/// <summary>Tests forging and refining with exactly enough of each currency, and with one unit too few.</summary>
public class ForgeTests
{
    private readonly PlayerController hero;
    private readonly QVInventory.QVItemData item;

    public ForgeTests()
    {
        hero = ArmedHero.Create();
        item = hero.Give("WoodenBow", equip: false);
        foreach (string tutorial in new[] { "ForgingTutorial", "RefiningTutorialA", "UpgradeItem" })
            ST.SaveManager.playerProgressData.tutorialProgressData[tutorial] = true;
        ST.UIManager.HeroTab = Templates.Get("HeroTab")!.Instantiate(ST.UIManager.MainCanvasRect3D).Get<HeroTab>()!;
        SaveManager.options = new() { confirmationOnRefinement = false };
        TestInput.WaitUntil(() => Tab.loaded);
    }

    private static HeroTab Tab => ST.UIManager.HeroTab!;

    private static void SetCurrencies(List<UpgradeCostDetails> cost, int missing = 0)
    {
        foreach (var part in cost)
            ST.CurrencyManager.SetAmount(part.currencyType, part.currencyAmount - missing, triggerEvent: true);
    }

    private void OpenAndSelectItem(HeroTab.ViewState view)
    {
        Tab.SwitchState(view);
        TestInput.Wait(1);
        TestInput.Click(Tab.inventoryOnUi.First(s => s.itemData == item).Object);
        TestInput.Wait(0.6);
    }

    [Fact]
    public void Item_can_only_be_forged_if_the_player_can_pay_for_it()
    {
        var cost = GameProgressConfig.GetForgeCostForItemRank(ItemRank.Common, item.itemType);
        SetCurrencies(cost, missing: 1);
        OpenAndSelectItem(HeroTab.ViewState.Forge);
        var forge = Tab.forging!;
        Assert.False(forge.forgeButton.Object.ActiveInHierarchy);

        SetCurrencies(cost);
        TestInput.Wait(0.5);
        var reported = new List<ItemRank>();
        ST.GameplayManager.OnItemForge += reported.Add;
        TestInput.Click(forge.forgeButton.Object);
        // The item is forged and reported immediately. Otherwise it could be lost if the player leaves the page or ends the game.
        TestInput.Wait(0.05);
        Assert.Equal([ItemRank.Common], reported);
        Tab.SwitchState(HeroTab.ViewState.Inventory);
        Assert.Equal((ItemRank.Common, 0), (item.itemGrade.Value, cost.Sum(c => ST.CurrencyManager.GetAmount(c.currencyType))));
        TestInput.Wait(1.5);
        Assert.Null(forge.selectedItemContainer.itemData);
        Assert.Equal([ItemRank.Common], reported);
        Tab.SwitchState(HeroTab.ViewState.Forge);
        TestInput.Wait(0.5);
        Assert.False(forge.upgradedVersionContainer.Object.Active);
    }

    [Theory]
    [InlineData(HeroTab.ViewState.Forge)]
    [InlineData(HeroTab.ViewState.Refining)]
    public void Selected_item_shows_that_it_was_equipped(HeroTab.ViewState view)
    {
        OpenAndSelectItem(view);
        var slot = view == HeroTab.ViewState.Forge ? Tab.forging!.selectedItemContainer : Scene.FindFirst<RefiningController>()!.selectedItemContainer;
        TestInput.Click(slot.Object);
        TestInput.Wait(1);
        TestInput.Click(Scene.FindFirst<ItemPopUp>()!.equipButton.Object);
        TestInput.Wait(1);
        Assert.True(slot.stateText.Object.Active);
    }

    [Fact]
    public void Badge_shows_whether_an_item_can_be_forged_even_after_currencies_have_changed()
    {
        hero.Give("WoodenStaff");
        var cost = GameProgressConfig.GetForgeCostForItemRank(ItemRank.Common, item.itemType);
        SetCurrencies(cost, missing: 1);
        Tab.SwitchState(HeroTab.ViewState.Forge);
        TestInput.Wait(0.5);
        var badge = Tab.inventoryOnUi.First(s => s.itemData == item).redDot;
        Assert.False(badge.Active);
        SetCurrencies(cost);
        TestInput.Wait(0.1);
        Assert.True(badge.Active);
    }

    [Theory]
    [InlineData(CurrencyType.ExceptionalCatalyst, 0, false, true)]
    [InlineData(CurrencyType.ExceptionalCatalyst, 0, true, true)]
    [InlineData(CurrencyType.ExceptionalCatalyst, 1, false, false)]
    [InlineData(CurrencyType.None, 0, false, false)]
    public void Refining_charges_the_price_once_and_requires_a_catalyst(CurrencyType catalyst, int missing, bool leavesPage, bool isRefined)
    {
        item.itemRefinementQuality = ItemRefinementQuality.Poor;
        var cost = GameProgressConfig.GetRefineCostForItemRefinement(ItemRefinementQuality.Weak, item.itemType);
        SetCurrencies(cost, missing);
        if (catalyst != CurrencyType.None)
            ST.CurrencyManager.SetAmount(catalyst, 2, triggerEvent: true);
        OpenAndSelectItem(HeroTab.ViewState.Refining);
        var refining = Tab.refining!;
        if (catalyst != CurrencyType.None)
        {
            TestInput.Click(Tab.inventoryGrid.Object.GetAllInChildren<ItemContainer>(includeInactive: false).First(t => t.currencyData == catalyst).Object);
            TestInput.Wait(0.3);
        }
        Assert.Equal(isRefined, refining.refineButton.Object.ActiveInHierarchy);
        if (!isRefined)
            return;
        int reported = 0;
        item.OnUpdate += () => reported++;
        TestInput.Click(refining.refineButton.Object);
        if (leavesPage)
        {
            TestInput.Wait(0.5);
            Tab.SwitchState(HeroTab.ViewState.Inventory);
        }
        TestInput.Wait(5);
        Assert.Equal(1, reported);
        Assert.Equal(ItemRefinementQuality.Weak, item.itemRefinementQuality.Value);
        Assert.Equal((1, 0), (ST.CurrencyManager.GetAmount(catalyst), cost.Sum(c => ST.CurrencyManager.GetAmount(c.currencyType))));
        Assert.False(refining.refineButton.Object.ActiveInHierarchy);
    }

    [Fact]
    public void New_loot_does_not_replace_the_list_of_catalysts()
    {
        item.itemRefinementQuality = ItemRefinementQuality.Poor;
        ST.CurrencyManager.SetAmount(CurrencyType.WeakCatalyst, 1, triggerEvent: true);
        OpenAndSelectItem(HeroTab.ViewState.Refining);

        hero.Give("WoodenBow", equip: false);
        TestInput.Wait(0.5);

        Assert.Equal(
            [CurrencyType.WeakCatalyst],
            Tab.inventoryGrid.Object.GetAllInChildren<ItemContainer>(includeInactive: false).Select(static slot => slot.currencyData.Value));
    }
}
