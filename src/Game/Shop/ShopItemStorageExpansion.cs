using static Game.GameProgressConfig.ShopSettings.StorageExpansion;

namespace Game;

/// <summary>More room for gems, at a price that doubles.</summary>
public partial class ShopItemStorageExpansion : ShopTile
{
    public StorageExpansionType type;
    public Label increaseCountText = null!;
    public Label purchaseCountText = null!;

    private static PlayerShopData.StorageExpansionData Bought => ST.SaveManager.playerAccountData.shopData.storageExpansionData;

    protected override void Activated()
    {
        ST.CurrencyManager.OnCurrencyChange += CurrencyChanged;
        SetUp(type);
    }

    protected override void Deactivated() => ST.CurrencyManager.OnCurrencyChange -= CurrencyChanged;

    private void CurrencyChanged(CurrencyType currency, long before, long now)
    {
        if (currency == CurrencyType.Gem)
            SetUp(type);
    }

    /// <summary>What one purchase adds, how many there are, how many were made, and what the next one costs.</summary>
    public static (int Step, int Most, int Count, int Price) Look(StorageExpansionType type)
    {
        var (step, most, count, price) = type switch
        {
            StorageExpansionType.Inventory =>
                (perInventoryExpansionAmount, maxInventoryExpansion, Bought.inventorySlotExpansionCount, baseInventoryExpansionCost),
            StorageExpansionType.Stash => (perStashExpansionAmount, maxStashExpansion, Bought.stashSlotExpansionCount, baseStashExpansionCost),
            StorageExpansionType.Loadout => (perLoadoutExpansionAmount, maxLoadoutExpansion, Bought.loadoutSlotExpansionCount, baseLoadoutExpansionCost),
            _ => throw new ArgumentOutOfRangeException(nameof(type), type, null),
        };
        return (step, most, count, (int)Math.Min(price * Math.Pow(incrementalCostMultiplier, count), maxExpansionCostCap));
    }

    public void SetUp(StorageExpansionType expansionType)
    {
        type = expansionType;
        var (step, most, count, price) = Look(type);
        increaseCountText.Text = $"+{step}";
        purchaseCountText.Text = count < most ? $"{count} / {most}" : $"<color=green>{count} / {most}</color>";
        button.ResetToDefault();
        if (count >= most)
        {
            button.SetButtonInteractivity(false);
            button.SetButtonTitle(ST.Text("max"));
            return;
        }
        button.SetCurrencySpender(CurrencyType.Gem, price);
        button.SetButtonOnClick(success =>
        {
            if (success)
                ST.UIManager.ShopTab!.StorageExpansionBought(type);
        });
        button.PlainAdd(ClickEffect);
    }
}
