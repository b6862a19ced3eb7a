namespace Game.Tests;

public class ItemCacheTests
{
    private static ConsumableItemPopUp Use(QVInventory.QVConsumableItemData voucher)
    {
        ST.UIManager.ConsumableItemPopUp(voucher);
        TestInput.Wait(1);
        var window = ST.UIManager.OverlayCanvasRect.GetInChildren<ConsumableItemPopUp>()!;
        TestInput.Click(window.useButton.Object);
        TestInput.Wait(0.5);
        return window;
    }

    [Theory]
    [InlineData(ConsumableItemType.HeroPass, false)]
    [InlineData(ConsumableItemType.HeroPassPlus, false)]
    [InlineData(ConsumableItemType.NoAds, false)]
    [InlineData(ConsumableItemType.ProvingGroundsPass, false)]
    [InlineData(ConsumableItemType.TradeSkillPass, false)]
    [InlineData(ConsumableItemType.TradeSkillPass, true)]
    public void Voucher_is_used_up_only_if_it_has_an_effect(ConsumableItemType type, bool isUnskilled)
    {
        var owned = ArmedHero.Create().inventory.GetConsumableInventory()!;
        RootManager.iapManager = SceneObject.Create("Store").Add<ZavikIAPManager>();
        ProfessionController.ProfessionData.anySkillLearnt = !isUnskilled;
        var voucher = new QVInventory.QVConsumableItemData(type, 1);
        owned.Add(voucher);
        Use(voucher);
        Assert.Equal(isUnskilled, owned.Contains(voucher));
        Assert.Equal(type == ConsumableItemType.TradeSkillPass && !isUnskilled ? 20 : 10, ProfessionController.GetLaborRegenAmount());
    }

    [Fact]
    public void Customization_ticket_is_kept_if_its_confirmation_is_closed()
    {
        var owned = ArmedHero.Create().inventory.GetConsumableInventory()!;
        ST.GameplayManager.gameState = GameState.InGame;
        var ticket = new QVInventory.QVConsumableItemData(ConsumableItemType.Customization, 1);
        owned.Add(ticket);
        var window = Use(ticket);
        Assert.False(window.group.Interactable);
        TestInput.Wait(0.2);
        TestInput.Click(Scene.FindFirst<GenericPopUp>()!.closeButton!.Object);
        TestInput.Wait(0.5);
        Assert.True(window.group.Interactable);
        Assert.Contains(ticket, owned);
    }

    [Fact]
    public void Weapon_chosen_from_item_cache_is_equipped()
    {
        var hero = ArmedHero.Create();
        hero.Give("IronGreatsword", ItemRank.Basic, equip: true);
        var owned = hero.inventory.GetConsumableInventory()!;
        var record = new QVInventory.QVConsumableItemData(ConsumableItemType.ItemCache, 0)
        {
            itemCacheContent = ItemCacheFactory.CreateItemCacheContent(
                [8, 1, 6], ItemRank.Common, ItemRefinementQuality.Normal, cacheRankPower: 1.25f, cacheItemLevel: 2, maxItemsCanSelect: 1,
                itemsExpiresAfterDays: null),
        };
        owned.Add(record);
        ST.UIManager.ConsumableItemPopUp(record);
        TestInput.Wait(1);

        // Closing the selection keeps the cache.
        var window = ST.UIManager.OverlayCanvasRect.GetInChildren<ConsumableItemPopUp>()!;
        var chooser = Open();
        TestInput.Click(chooser.popUp.closeButton!.Object);
        TestInput.Wait(0.5);
        Assert.Contains(record, owned);

        chooser = Open();
        var slots = chooser.itemsGrid.GetAllInChildren<ItemContainer>().ToList();
        Assert.False(chooser.selectButton.Interactable);
        TestInput.Click(slots[0].button.Object);
        // The second click of a double click doesn't deselect the item.
        TestInput.Click(slots[1].button.Object);
        TestInput.Click(slots[1].button.Object);
        Assert.Equal([1], chooser.selectedItemIds);
        Assert.Equal(ST.Text("claim_and_equip"), chooser.selectText.Text);
        TestInput.Click(chooser.selectButton.Object);
        TestInput.Wait(1);
        var equipped = hero.inventory.GetActiveEquipment()[EquipmentSlot.Weapon]!;
        Assert.Equal((1, ItemRank.Common, 2), (equipped.itemId.Value, equipped.itemGrade.Value, equipped.upgradeLevel.Value));
        Assert.Empty(owned);
        Assert.False(window.Alive() || chooser.Alive());

        ItemCacheController Open()
        {
            TestInput.Click(window.useButton.Object);
            TestInput.Wait(1);
            return ST.UIManager.OverlayCanvasRect.GetInChildren<ItemCacheController>()!;
        }
    }
}
