using static Game.GameProgressConfig.ShopSettings;

namespace Game;

/// <summary>Sells treasure chests of one type: one for free or for gems, ten for gems, or one for each key the player owns.</summary>
public class ShopItemContainerTreasureChest : Component
{
    private const int MaxKeys = 25, MaxKeysWhenSalvaging = 5_000;

    public ShopTreasureChestType assignedChestType;
    public Label line1 = null!;
    public Label line2 = null!;
    public Label nextFreeText = null!;
    public Label freeAfterLevelText = null!;
    public SceneObject redDotFree = null!;
    public SceneObject freeBlocker = null!;
    public GenericButton buttonPayWithKey = null!;
    public GenericButton buttonBuyOneTime = null!;
    public GenericButton buttonBuyTenTimes = null!;
    public Button inspectButton = null!;

    private static ShopTreasureChestHistory History => ST.SaveManager.playerAccountData.shopData.treasureChestHistory;

    public ShopTreasureChestDefinition chestDetails => ShopTreasureChest.itemChests[assignedChestType];

    public int OneTimePrice => chestDetails.costGems;

    public int TenTimesPrice => chestDetails.costGems * 10 - (int)ST.Percent(chestDetails.costGems * 10, ShopTreasureChest.tenTimesBuyDiscountPercent);

    protected override void Created() => inspectButton.Click.Add(Inspect);

    protected override void Activated()
    {
        ST.CurrencyManager.OnCurrencyChange.While(this, CurrencyChanged);
        Updated();
    }

    private void CurrencyChanged(CurrencyType currency, long before, long now)
    {
        if (currency == CurrencyType.Gem || currency == chestDetails.costKeyType)
            Updated();
    }

    protected override void Frame() => UpdateFreeChests();

    public void Inspect() => ST.UIManager.OpenTreasureChestDropChancesPopUp(assignedChestType);

    public string GetRewardedPlacementId() => $"TreasureChest{assignedChestType}";

    public void Updated()
    {
        var chest = chestDetails;
        foreach (var button in (ReadOnlySpan<GenericButton>)[buttonBuyOneTime, buttonBuyTenTimes, buttonPayWithKey])
            button.ResetToDefault();
        int free = History.GetFreeChestsLeft(assignedChestType);
        redDotFree.Active = free >= 1;
        buttonBuyOneTime.SetButtonGenericType(free >= 1 ? ButtonGenericTypes.Yellow : ButtonGenericTypes.Positive);
        if (free >= 1)
        {
            buttonBuyOneTime.SetButtonTitle($"{free} {ST.Text("free")}");
            buttonBuyOneTime.SetRewarded(GetRewardedPlacementId());
        }
        else
            buttonBuyOneTime.SetCurrencySpender(CurrencyType.Gem, OneTimePrice, Line(1));
        Bind(buttonBuyOneTime, 1, free >= 1);

        int unlockLevel = ShopTreasureChest.freeChestsAvailableAfterPlayerLevel[assignedChestType];
        freeBlocker.Active = ST.GameplayManager.playerLevelController.playerLevel < unlockLevel;
        if (freeBlocker.Active)
        {
            redDotFree.Active = false;
            buttonBuyOneTime.SetButtonInteractivity(false);
            freeAfterLevelText.Text = $"{ST.Text("free")}\n{ST.Text("level_x", unlockLevel)}";
        }

        int period = chest.guaranteedMaxRewardAfterAttempts;
        int remaining = period - History.GetTotalChestsOpened(assignedChestType) % period;
        line1.Text = remaining == 1
            ? ST.Text("treasure_chest_guaranteed_next", Colored(chest.guaranteedMaxRewardRank))
            : ST.Text("treasure_chest_guaranteed", Colored(chest.guaranteedMaxRewardRank), remaining);
        line2.Text = ST.Text("treasure_chest_contains", string.Join(", ", chest.itemPossibilities.Keys.Select(Colored)));

        long maxKeys = ShopTab.SalvagesChests ? MaxKeysWhenSalvaging : MaxKeys;
        int keys = (int)Math.Clamp(ST.CurrencyManager.GetAmount(chest.costKeyType), 1, maxKeys);
        buttonPayWithKey.SetCurrencySpender(chest.costKeyType, keys, Line(keys));
        Bind(buttonPayWithKey, keys, countTowardsReset: false);
        buttonBuyTenTimes.SetCurrencySpender(CurrencyType.Gem, TenTimesPrice, Line(10));
        Bind(buttonBuyTenTimes, 10, countTowardsReset: false);

        static string Line(int count) => $"<size=28>{ST.Text("open")} x {count}</size>";
    }

    public static string Colored(ItemRank rank) =>
        $"<color={ST.ColorToHex(ST.ContentManager.GetItemGradePresentationData(rank).color)}>{ST.ContentManager.GetItemRankName(rank)}</color>";

    private void Bind(GenericButton button, int count, bool countTowardsReset) => button.WhenPaid(() => RewardChest(count, countTowardsReset));

    /// <param name="countTowardsReset">Whether this is a free chest.</param>
    public void RewardChest(int amount, bool countTowardsReset)
    {
        if (countTowardsReset)
            History.TakeFreeChest(assignedChestType);
        History.closed = new(assignedChestType, amount, countTowardsReset: false);
        ST.UIManager.OpenShopTreasureChest(assignedChestType, amount, countTowardsReset: false, isIncreaseAmount: true);
        ST.SaveManager.ForcedRemoteAndLocalSave();
        Updated();
    }

    /// <summary>Resets the free chests when they are due. Until then, shows the remaining time if none are left.</summary>
    public void UpdateFreeChests()
    {
        int seconds = (int)(History.GetNextResetDate(assignedChestType) - ZavikTimeManager.ServerTime).TotalSeconds;
        if (seconds < 1)
        {
            History.ResetCountBeforeReset(assignedChestType, chestDetails.freeChestsInterval);
            Updated();
            return;
        }
        nextFreeText.Object.Active = History.GetFreeChestsLeft(assignedChestType) < 1;
        if (nextFreeText.Object.Active)
            nextFreeText.Text = ST.Text("refresh_in", ST.FormatSeconds(seconds, includeWeek: false, includeSeconds: true));
    }
}
