namespace Game;

public enum ExtraShopPackPurchaseType
{
    /// <summary>Free, but the player has to watch a video.</summary>
    Ads = 0,
    Gems = 1,

    /// <summary>Costs real money.</summary>
    IAP = 2,
}

/// <summary>A small shop for the materials of one feature, such as buildings or jewels.</summary>
[DataFolder("extrashops")]
public sealed class ExtraShop : DataAsset
{
    public ExtraShopType shopId;
    public List<ExtraShopPackItem> extraShopPackItems = [];
}

public sealed class ExtraShopPackItem
{
    public ExtraShopPackPurchaseType purchaseType;

    /// <summary>Required hero level.</summary>
    public int requiredLevel;

    public bool isLimited;

    /// <summary>Identifies the purchase counter in the save. Only used if <see cref="isLimited"/> is set.</summary>
    public LimitedUseageContent limitType;
    public int limit;

    /// <summary>Whether the counter resets regularly. Otherwise the limit applies to all purchases ever made.</summary>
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
