namespace Game;

/// <summary>What the player bought for money.</summary>
public partial class ShopPurchaseHistory
{
    /// <summary>Times bought, by product.</summary>
    public OrderedDictionary<string, int> shopHistory = [];

    /// <summary>How older saves kept it; loading moves them.</summary>
    public List<ShopPurchaseRecord>? purchaseRecords = [];
}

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

    public class ShopTreasureChestData
    {
        public SecureInt openedCountBeforeReset;
        public DateTime nextResetDate;
    }
}
