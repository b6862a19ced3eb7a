using static Game.GameProgressConfig.ShopSettings;

namespace Game;

/// <summary>Shows the contents of a treasure chest and their chances. Items are listed for one rank at a time.</summary>
public class TreasureChestDropChancesPopUp : Component
{
    public GenericButton rarityButtonPrefab = null!;
    public RectTransform rarityButtonParent = null!;
    public RectTransform itemContainerParent = null!;
    public Label mainDescriptionText = null!;

    private ShopTreasureChestDefinition chest = null!;

    public void Initialize(ShopTreasureChestType chestType)
    {
        chest = ShopTreasureChest.itemChests[chestType];
        foreach (var rank in chest.itemPossibilities.Keys)
        {
            var button = rarityButtonPrefab.Instantiate(rarityButtonParent);
            button.SetButtonTitle(ShopItemContainerTreasureChest.Colored(rank));
            button.PlainAdd(() => UpdateContainers(rank));
        }
        var lines = new List<string>
        {
            ST.Text("treasure_chest_guaranteed", ShopItemContainerTreasureChest.Colored(chest.guaranteedMaxRewardRank), chest.guaranteedMaxRewardAfterAttempts),
        };
        foreach (var (currency, range) in chest.currencyReward)
            lines.Add($"<sprite name=\"{ST.CurrencyManager.GetCurrencyTag(currency)}\"> {ST.CurrencyManager.GetCurrencyName(currency, (int)range.Y)}: "
                + $"{ST.FormatNumber((int)range.X)} - {ST.FormatNumber((int)range.Y)}.");
        lines.Add(ST.Text("luck_wont_affect"));
        mainDescriptionText.Text = string.Join("\n", lines);
        UpdateContainers(chest.itemPossibilities.Keys.First());
    }

    private void UpdateContainers(ItemRank rank)
    {
        itemContainerParent.DestroyAllChildren();
        var ids = ST.ContentManager.GetAllItemsThatCanDropFromShopTreasure() ?? [];
        float chance = chest.itemPossibilities[rank] / ids.Count * 100;
        var color = ST.ContentManager.GetItemGradePresentationData(rank).color;
        foreach (int id in ids)
        {
            if (ContentDatabase.CreateItemData(id, rank, 1, ItemRefinementQuality.Weak) is not { } item)
                continue;
            item.rankRoll = -1;
            var slot = ItemContainer.AddTo(itemContainerParent);
            slot.SetData(item);
            slot.opensOnOverlay = true;
            slot.AddBottomText(chance.ToString("F2", TextCulture.Current) + "%", color);
        }
    }
}
