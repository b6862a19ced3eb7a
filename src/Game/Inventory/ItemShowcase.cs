namespace Game;

/// <summary>Item screens with something in them: <c>--view ItemShowcase --clip Slots</c>.</summary>
public sealed class ItemShowcase : Component
{
    public RectTransform grid = null!;

    /// <summary>One of each kind of slot.</summary>
    public void Slots()
    {
        var item = Items().GetEnumerator();
        for (int i = 0; i < 15 && item.MoveNext(); i++)
            Slot().SetData(item.Current);
        Slot().SetEmpty(EquipmentSlot.Head);
        Slot().SetEmpty(null);
        Slot().SetData(CurrencyType.Gold, 1234567);
        Slot().SetData(CurrencyType.Gem, 25);
        Slot().SetData(120, false);
        Slot().SetData(40, true);
        Slot().SetData(ShopTreasureChestType.Epic);
        Slot().SetData(ItemRank.Divine);
        Slot().SetData(new QVInventory.QVConsumableItemData(ConsumableItemType.HeroPass, 0));
        Slot().SetHeroPower(350);
        Slot().SetData(new GenericTrackReward(CurrencyType.Gem, 250));
        Slot().SetData(new GenericTrackReward(ItemRank.Celestial));
        var chosen = Slot();
        chosen.SetData(Make(8, ItemRank.Ascended, 44, 1.2f));
        chosen.SelectedForInteraction(true);
        var claimable = Slot();
        claimable.SetData(CurrencyType.Gem, 10);
        claimable.SetClaimable();
        var claimed = Slot();
        claimed.SetData(CurrencyType.Gem, 10);
        claimed.SetClaimed();
        claimed.AddBottomText("Day 3", Color.White);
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
