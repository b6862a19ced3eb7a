namespace Game;

/// <summary>What the player bought for money.</summary>
public partial class ShopPurchaseHistory
{
    /// <summary>Times bought, by product.</summary>
    public OrderedDictionary<string, int> shopHistory = [];

    /// <summary>Purchases that were granted and that the store may tell of again, by its numbers; the latest come last.</summary>
    public List<string> transactions = [];

    /// <summary>What he wanted to buy and has not got. It may be paid all the same: the game can end before the answer, and the answer can be lost.</summary>
    public List<ShopPayment> payments = [];

    /// <summary>How older saves kept packs that were being paid for: by their price point, which several share.</summary>
    public OrderedDictionary<string, PackOrder> orders = [];

    /// <summary>How older saves kept it; loading moves them.</summary>
    public List<ShopPurchaseRecord>? purchaseRecords = [];

    public void AddPurchaseRecord(string productId) => shopHistory[productId] = shopHistory.GetValueOrDefault(productId) + 1;

    /// <summary>Notes a purchase; false when it has been granted before, and the store only tells of it again.</summary>
    public bool AddTransaction(string? id)
    {
        if (string.IsNullOrEmpty(id))
            return true;
        if (transactions.Contains(id))
            return false;
        transactions.Add(id);
        return true;
    }

    /// <summary>What he has not got yet keeps its number: whoever tries again after a payment without an answer pays once.</summary>
    public string GetPaymentNumber(string productId, PackOrder? order)
    {
        var payment = payments.Find(payment => payment.product == productId && payment.order == order);
        if (payment is null)
            payments.Add(payment = new(Guid.NewGuid().ToString("N"), productId, order));
        return payment.number;
    }

    /// <summary>Ends a payment, and tells which pack it was for.</summary>
    public PackOrder? TakeOrder(string? number, string productId)
    {
        if (payments.Find(payment => payment.number == number) is not { } payment)
            return orders.Remove(productId, out var order) ? order : null;
        payments.Remove(payment);
        return payment.order;
    }

    /// <summary>Forgets purchases that the store has closed, but not the latest: it is silent about those paid on another device, and tells of them there.</summary>
    /// <param name="open">Those that it told of when it opened.</param>
    public void KeepTransactions(ICollection<string> open)
    {
        const int latest = 20;
        int old = transactions.Count - latest;
        transactions = [.. transactions.Where((id, index) => index >= old || open.Contains(id))];
    }

    public bool HasPurchasedProduct(string productId) => shopHistory.ContainsKey(productId);
}

/// <summary>A pack of an extra shop or of an event, by its place or number there.</summary>
public sealed record PackOrder(ExtraShopType? shop, SeasonalEventType? season, int pack);

/// <param name="order">What a price point pays for.</param>
public sealed record ShopPayment(string number, string product, PackOrder? order);

/// <summary>A purchase of an older save.</summary>
public class ShopPurchaseRecord(SecureString productId, DateTime boughtDate)
{
    public SecureString productId = productId;
    public DateTime boughtDate = boughtDate;
}

/// <summary>Which chests of the shop were opened.</summary>
public partial class ShopTreasureChestHistory
{
    /// <summary>Ever.</summary>
    public OrderedDictionary<ShopTreasureChestType, SecureInt> totalChestsCounter = [];

    /// <summary>Since the free ones were last renewed.</summary>
    public OrderedDictionary<ShopTreasureChestType, ShopTreasureChestData> chestRecordForResets = [];

    /// <summary>Paid, and still closed: the game may end before they are opened.</summary>
    public ClosedChests? closed;

    public event Action<ShopTreasureChestType>? OnShopTreasureChestOpened;

    /// <summary>The free ones can be opened again.</summary>
    public event Action<ShopTreasureChestType>? OnShopTreasureChestRenew;

    /// <param name="countTowardsReset">For free chests.</param>
    public void IncreaseCount(ShopTreasureChestType chestType, int amount, bool countTowardsReset)
    {
        totalChestsCounter[chestType] = GetTotalChestsOpened(chestType) + amount;
        if (countTowardsReset)
            RecordOf(chestType).openedCountBeforeReset += amount;
        OnShopTreasureChestOpened?.Invoke(chestType);
    }

    /// <summary>A free chest counts for the day on which it is taken: it may be opened on another.</summary>
    public void TakeFreeChest(ShopTreasureChestType chestType) => RecordOf(chestType).openedCountBeforeReset += 1;

    /// <summary>Renews the free chests until midnight some days ahead.</summary>
    public void ResetCountBeforeReset(ShopTreasureChestType chestType, int addDays)
    {
        var record = RecordOf(chestType);
        record.openedCountBeforeReset = 0;
        record.nextResetDate = ZavikTimeManager.ServerTime.Date.AddDays(addDays);
        OnShopTreasureChestRenew?.Invoke(chestType);
    }

    public int GetTotalChestsOpened(ShopTreasureChestType chestType) => totalChestsCounter.GetValueOrDefault(chestType);

    public int GetChestsOpenedBeforeReset(ShopTreasureChestType chestType) =>
        chestRecordForResets.GetValueOrDefault(chestType)?.openedCountBeforeReset ?? 0;

    /// <summary>The minimum date for a kind that was never renewed.</summary>
    public DateTime GetNextResetDate(ShopTreasureChestType chestType) =>
        chestRecordForResets.GetValueOrDefault(chestType)?.nextResetDate ?? DateTime.MinValue;

    /// <summary>What the shop gives for nothing, and more with each active pass, less what was opened.</summary>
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

    /// <param name="countTowardsReset">Free ones of older saves, which count only when they are opened.</param>
    /// <param name="risenTo">Under his taps, or none.</param>
    public sealed record ClosedChests(
        ShopTreasureChestType type, int amount, bool countTowardsReset, ShopTreasureChestType risenTo = ShopTreasureChestType.None);

    public class ShopTreasureChestData
    {
        public SecureInt openedCountBeforeReset;
        public DateTime nextResetDate;
    }
}
