namespace Game;

public enum ExtraShopPackPurchaseType
{
    /// <summary>Free, after a video.</summary>
    Ads = 0,
    Gems = 1,

    /// <summary>A product of the store.</summary>
    IAP = 2,
}

/// <summary>A small shop beside the screen whose materials it sells. Its name is its type's.</summary>
[DataFolder("extrashops")]
public sealed class ExtraShop : DataAsset
{
    public ExtraShopType shopId;
    public List<ExtraShopPackItem> extraShopPackItems = [];
}

public sealed class ExtraShopPackItem
{
    public ExtraShopPackPurchaseType purchaseType;

    /// <summary>The level that the player needs.</summary>
    public int requiredLevel;

    public bool isLimited;

    /// <summary>Counts the purchases.</summary>
    public LimitedUseageContent limitType;
    public int limit;

    /// <summary>Whether the limit starts anew each period; otherwise it counts for good.</summary>
    public bool isResetting;
    public ResetType limitResetType;

    public string adPlacementId = "";
    public long gemCost;
    public string iapProductId = "";

    public bool dealPermanent;
    public bool dealGoodValue;
    public float dealPercent;
    public List<ExtraShopReward> rewards = [];
}

public sealed class ExtraShopReward
{
    public ExtraShopRewardItemType itemType;
    public ExtraShopCurrencyRewardData? currencyData;
    public ExtraShopConsumableItemRewardData? consumableItemData;
    public ExtraShopItemRewardData? itemData;
}

public sealed class ExtraShopCurrencyRewardData
{
    public CurrencyType currencyType;
    public long amount;
}

public sealed class ExtraShopConsumableItemRewardData
{
    public ConsumableItemType consumableType;
    public int itemId;
}

public sealed class ExtraShopItemRewardData
{
    public int itemId;
    public int upgradeLevel;
    public int itemRank;
    public int refinementQuality;
    public float rankPower;
}
