namespace Game;

public partial class ShopTab : Component
{
    /// <summary>The day's offers, as the save keeps them.</summary>
    public class DailyGoods
    {
        /// <summary>On the server's clock.</summary>
        public DateTime expireDate;

        public List<DailyGood> dailyGoods = [];
    }

    public class DailyGood
    {
        /// <summary>An item or a currency.</summary>
        public SecureEnum<ItemDropType> genericType;

        public QVInventory.QVItemData? itemData;

        /// <summary>An item's only steers the order.</summary>
        public CurrencyType rewardCurrencyType;

        public SecureInt rewardAmount;
        public SecureInt freeClaimLeft;
        public SecureInt canBeBoughtLeft = 1;
        public SecureInt canBeBoughtMax = 1;

        /// <summary>Sold out.</summary>
        public SecureBool isClaimed;

        public DateTime lastClaimed;
        public SecureEnum<CurrencyType> costCurrencyType;
        public SecureInt costAmount;
        public bool restockInitialized;
    }
}
