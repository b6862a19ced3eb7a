namespace Game.Tests;

public class ItemCacheTests
{
    /// <summary>From the closed cache to the weapon in the hand.</summary>
    [Fact]
    public void One_weapon_of_a_cache_is_chosen_and_worn()
    {
        var hero = Armed.Hero();
        SaveManager.options = new();
        ST.UIManager.loading.Object.Active = false;
        hero.Give("IronGreatsword", ItemRank.Basic, equip: true);
        var owned = hero.inventory.GetConsumableInventory()!;
        var record = new QVInventory.QVConsumableItemData(ConsumableItemType.ItemCache, 0)
        {
            itemCacheContent = ItemCacheFactory.CreateItemCacheContent([8, 1, 6], ItemRank.Common, ItemRefinementQuality.Normal, 1.25f, 2, 1, null),
        };
        owned.Add(record);
        ST.UIManager.ConsumableItemPopUp(record);
        TestInput.Wait(1);

        // Whoever closes the choice keeps the cache.
        var window = ST.UIManager.OverlayCanvasRect.GetInChildren<ConsumableItemPopUp>()!;
        var chooser = Open();
        TestInput.Click(chooser.popUp.closeButton!.Object);
        TestInput.Wait(0.5);
        Assert.Contains(record, owned);

        chooser = Open();
        var slots = chooser.itemsGrid.GetAllInChildren<ItemContainer>().ToList();
        Assert.False(chooser.selectButton.Interactable);
        TestInput.Click(slots[0].button.Object);
        TestInput.Click(slots[1].button.Object);
        Assert.Equal([1], chooser.selectedItemIds);
        TestInput.Click(chooser.selectButton.Object);
        TestInput.Wait(1);
        var worn = hero.inventory.GetActiveEquipment()[EquipmentSlot.Weapon]!;
        Assert.Equal((1, ItemRank.Common, 2), (worn.itemId.Value, worn.itemGrade.Value, worn.upgradeLevel.Value));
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
