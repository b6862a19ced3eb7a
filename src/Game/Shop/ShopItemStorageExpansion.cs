using static Game.GameProgressConfig.ShopSettings.StorageExpansion;

namespace Game;

/// <summary>Sells additional storage slots for gems. The price doubles with each purchase, up to a maximum.</summary>
public class ShopItemStorageExpansion : ShopTile
{
    public StorageExpansionType type;
    public Label increaseCountText = null!;
    public Label purchaseCountText = null!;

    private static PlayerShopData.StorageExpansionData Bought => ST.SaveManager.playerAccountData.shopData.storageExpansionData;

    protected override void Activated()
    {
        ST.CurrencyManager.OnCurrencyChange.While(this, CurrencyChanged);
        SetUp(type);
    }

    private void CurrencyChanged(CurrencyType currency, long before, long now)
    {
        if (currency == CurrencyType.Gem)
            SetUp(type);
    }

    /// <summary>Returns the slots added by each purchase, the maximum number of purchases, the number already made, and the next price.</summary>
    public static (int Step, int Max, int Count, int Price) GetOffer(StorageExpansionType type)
    {
        var (step, max, count, price) = type switch
        {
            StorageExpansionType.Inventory =>
                (perInventoryExpansionAmount, maxInventoryExpansion, Bought.inventorySlotExpansionCount, baseInventoryExpansionCost),
            StorageExpansionType.Stash => (perStashExpansionAmount, maxStashExpansion, Bought.stashSlotExpansionCount, baseStashExpansionCost),
            StorageExpansionType.Loadout => (perLoadoutExpansionAmount, maxLoadoutExpansion, Bought.loadoutSlotExpansionCount, baseLoadoutExpansionCost),
            _ => throw new ArgumentOutOfRangeException(nameof(type), type, null),
        };
        return (step, max, count, (int)Math.Min(price * Math.Pow(incrementalCostMultiplier, count), maxExpansionCostCap));
    }

    public void SetUp(StorageExpansionType expansionType)
    {
        type = expansionType;
        var (step, max, count, price) = GetOffer(type);
        increaseCountText.Text = $"+{step}";
        purchaseCountText.Text = count < max ? $"{count} / {max}" : $"<color=green>{count} / {max}</color>";
        button.ResetToDefault();
        if (count >= max)
        {
            button.SetButtonInteractivity(false);
            button.SetButtonTitle(ST.Text("max"));
            return;
        }
        button.SetCurrencySpender(CurrencyType.Gem, price);
        button.WhenPaid(() => ST.UIManager.ShopTab!.StorageExpansionBought(type));
        button.PlainAdd(ClickEffect);
    }
}
