namespace Game;

/// <summary>Lets the player choose how many times to buy an offer.</summary>
public class VendorSliderController : Component
{
    public GenericPopUpBehaviour popUp = null!;
    public Slider slider = null!;
    public ItemContainer spendItemContainer = null!;
    public ItemContainer buyItemContainer = null!;
    public GenericButton buyButton = null!;
    public Image[] arrows = [];

    private ShopVendorController.VendorShopItem item = null!;

    protected override void FirstFrame()
    {
        for (int i = 0; i < arrows.Length; i++)
            arrows[i].TweenAlpha(1, 0.4).From(0).Delay(i * 0.15).Loops(-1, LoopMode.BackAndForth);
    }

    /// <param name="maxAmount">Maximum number of purchases, or -1 if there is no limit.</param>
    public void SetUpSlider(ShopVendorController.VendorShopItem setItem, long maxAmount)
    {
        item = setItem;
        long steps = item.costAmount == 0 ? 0 : ST.CurrencyManager.GetAmount(item.cost) / item.costAmount;
        if (steps == 0 || item.Remaining == 0)
        {
            Object.Destroy();
            return;
        }
        // A slider needs at least two steps, so the second one is shown even if the player can't afford it.
        long max = Math.Max(2, steps);
        if (maxAmount > 0)
            max = Math.Min(max, maxAmount);
        slider.WholeNumbers = true;
        slider.Min = 1;
        slider.Max = max;
        slider.SetSilently(1);
        slider.Changed.Add(_ =>
        {
            ST.AudioManager.PlaySound("SliderClick");
            ST.GameplayManager.hapticController.OrNull()?.Haptic();
            UpdateCost();
        });
        UpdateCost();
    }

    private void UpdateCost()
    {
        long steps = (long)slider.Value, gain = steps * item.amount, price = steps * item.costAmount;
        spendItemContainer.SetData(item.cost, price);
        buyItemContainer.SetData(item.currency, gain);
        spendItemContainer.HideType();
        buyItemContainer.HideType();
        buyButton.ClearOnClick();
        buyButton.SetCurrencySpender(item.cost, price, ST.Text("pay") + " ", sideBySide: true);
        buyButton.WhenPaid(() => Complete(steps, gain));
    }

    private void Complete(long steps, long gain)
    {
        buyButton.ClearOnClick();
        if (item.limit is { } counter)
            ST.SaveManager.playerProgressData.RemoveUsedLimit(counter, -(int)steps);
        ST.GameplayManager.hapticController.OrNull()?.Haptic();
        ST.AudioManager.PlaySound("ItemBought");
        ST.UIManager.RewardsClaimed(new RewardCollection().Grant(item.currency, gain));
        popUp.Close();
    }
}
