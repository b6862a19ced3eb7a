namespace Game;

/// <summary>Real-money purchases, as stored in the save.</summary>
public class ShopPurchaseHistory
{
    /// <summary>Number of purchases, by product ID.</summary>
    public OrderedDictionary<string, int> shopHistory = [];

    /// <summary>IDs of transactions that have been granted, latest last. The store may report them again.</summary>
    public List<string> transactions = [];

    /// <summary>
    /// Purchases that were started but not granted. The player may have paid anyway, if the game was closed too early or the store's answer was lost.
    /// </summary>
    public List<ShopPayment> payments = [];

    /// <summary>
    /// Unfinished purchases of packs in older saves, by product ID. Newer saves use <see cref="payments"/>, because several packs share a product.
    /// </summary>
    public OrderedDictionary<string, PackOrder> orders = [];

    /// <summary>Purchases in older saves. Loading a save moves them to <see cref="shopHistory"/>.</summary>
    public List<ShopPurchaseRecord>? purchaseRecords = [];

    public void AddPurchaseRecord(string productId) => shopHistory[productId] = shopHistory.GetValueOrDefault(productId) + 1;

    /// <summary>Records a transaction. Returns false if it has already been granted and the store is only reporting it again.</summary>
    public bool AddTransaction(string? id)
    {
        if (string.IsNullOrEmpty(id))
            return true;
        if (transactions.Contains(id))
            return false;
        transactions.Add(id);
        return true;
    }

    /// <summary>
    /// Returns the ID for a purchase. An unfinished purchase keeps its ID, so that a player who tries again after a lost answer isn't charged twice.
    /// </summary>
    public string GetPaymentNumber(string productId, PackOrder? order)
    {
        var payment = payments.Find(payment => payment.product == productId && payment.order == order);
        if (payment is null)
            payments.Add(payment = new(Guid.NewGuid().ToString("N"), productId, order));
        return payment.number;
    }

    /// <summary>Removes a finished payment. Returns the pack that it was for, or null if it wasn't for a pack.</summary>
    public PackOrder? TakeOrder(string? number, string productId)
    {
        if (payments.Find(payment => payment.number == number) is not { } payment)
            return orders.Remove(productId, out var order) ? order : null;
        payments.Remove(payment);
        return payment.order;
    }

    /// <summary>
    /// Removes old transactions that the store no longer reports. The latest ones are kept, because the store may still report them on another device.
    /// </summary>
    /// <param name="open">IDs of the transactions that the store has reported since the game was started.</param>
    public void RemoveOldTransactions(ICollection<string> open)
    {
        const int minKept = 20;
        int firstKept = transactions.Count - minKept;
        transactions = [.. transactions.Where((id, index) => index >= firstKept || open.Contains(id))];
    }

    public bool HasPurchasedProduct(string productId) => shopHistory.ContainsKey(productId);
}

/// <summary>A pack of an extra shop (by its index) or of a seasonal event (by its ID).</summary>
public sealed record PackOrder(ExtraShopType? shop, SeasonalEventType? season, int pack);

/// <param name="order">The pack that is being bought, or null if the product isn't a pack.</param>
public sealed record ShopPayment(string number, string product, PackOrder? order);

/// <summary>A purchase in an older save.</summary>
public class ShopPurchaseRecord(SecureString productId, DateTime boughtDate)
{
    public SecureString productId = productId;

    /// <summary>Not used by the game.</summary>
    public DateTime boughtDate = boughtDate;
}

/// <summary>Treasure chests opened in the shop, as stored in the save.</summary>
public class ShopTreasureChestHistory
{
    /// <summary>Total number of opened chests, by type.</summary>
    public OrderedDictionary<ShopTreasureChestType, SecureInt> totalChestsCounter = [];

    /// <summary>Number of free chests taken since the last reset, and date of the next one, by type.</summary>
    public OrderedDictionary<ShopTreasureChestType, ShopTreasureChestData> chestRecordForResets = [];

    /// <summary>Chests that the player has bought or got for free, but not opened yet, or null. Saved because the game may be closed before that.</summary>
    public ClosedChests? closed;

    public Event<ShopTreasureChestType> OnShopTreasureChestOpened = new();

    /// <summary>Raised when free chests are available again.</summary>
    public Event<ShopTreasureChestType> OnShopTreasureChestRenew = new();

    /// <param name="countTowardsReset">Whether to count the chests as free ones.</param>
    public void IncreaseCount(ShopTreasureChestType chestType, int amount, bool countTowardsReset)
    {
        totalChestsCounter[chestType] = GetTotalChestsOpened(chestType) + amount;
        if (countTowardsReset)
            RecordOf(chestType).openedCountBeforeReset += amount;
        OnShopTreasureChestOpened.Raise(chestType);
    }

    /// <summary>Counts a free chest immediately, because it may only be opened on another day.</summary>
    public void TakeFreeChest(ShopTreasureChestType chestType) => RecordOf(chestType).openedCountBeforeReset += 1;

    /// <summary>Makes the free chests available again. The next reset is at midnight, the given number of days from now.</summary>
    public void ResetCountBeforeReset(ShopTreasureChestType chestType, int addDays)
    {
        var record = RecordOf(chestType);
        record.openedCountBeforeReset = 0;
        record.nextResetDate = ZavikTimeManager.ServerTime.Date.AddDays(addDays);
        OnShopTreasureChestRenew.Raise(chestType);
    }

    public int GetTotalChestsOpened(ShopTreasureChestType chestType) => totalChestsCounter.GetValueOrDefault(chestType);

    public int GetChestsOpenedBeforeReset(ShopTreasureChestType chestType) =>
        chestRecordForResets.GetValueOrDefault(chestType)?.openedCountBeforeReset ?? 0;

    /// <summary>Returns when the free chests will be available again, or <see cref="DateTime.MinValue"/> if they have never been reset.</summary>
    public DateTime GetNextResetDate(ShopTreasureChestType chestType) =>
        chestRecordForResets.GetValueOrDefault(chestType)?.nextResetDate ?? DateTime.MinValue;

    /// <summary>Returns the number of free chests that are left, including those from active passes.</summary>
    public int GetFreeChestsLeft(ShopTreasureChestType assignedChestType)
    {
        int free = GameProgressConfig.ShopSettings.ShopTreasureChest.itemChests[assignedChestType].freeChests + PassPerks.Sum(pass => assignedChestType switch
        {
            ShopTreasureChestType.Legendary => pass.WeeklyFreeLegendaryChestBonus,
            ShopTreasureChestType.Epic => pass.DailyFreeEpicChestBonus,
            ShopTreasureChestType.Rare => pass.DailyFreeBasicChestBonus,
            _ => 0,
        });
        return Math.Max(0, free - GetChestsOpenedBeforeReset(assignedChestType));
    }

    private ShopTreasureChestData RecordOf(ShopTreasureChestType chestType)
    {
        if (!chestRecordForResets.TryGetValue(chestType, out var record))
            chestRecordForResets[chestType] = record = new();
        return record;
    }

    /// <param name="countTowardsReset">Whether these are free chests that haven't been counted yet. Only true in older saves.</param>
    /// <param name="risenTo">Type to which the player has already upgraded the chest, or None.</param>
    public sealed record ClosedChests(
        ShopTreasureChestType type, int amount, bool countTowardsReset, ShopTreasureChestType risenTo = ShopTreasureChestType.None);

    public class ShopTreasureChestData
    {
        public SecureInt openedCountBeforeReset;
        public DateTime nextResetDate;
    }
}
