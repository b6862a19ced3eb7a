using Newtonsoft.Json;

namespace Game;

/// <summary>Purchases and reward tracks, as stored in the save. All dates are server time.</summary>
public partial class PlayerShopData
{
    public ShopTab.DailyGoods shopDailyGoods = new();
    public HeroPass heroPass = new();
    public GrowthFund growthFund = new();
    public SigninTrackers signinTrackers = new();

    /// <summary>Subscriptions, by product ID.</summary>
    public OrderedDictionary<string, ShopSubscriptionData> shopSubscriptionData = [];

    /// <summary>Bundles that the player is eligible for, by product ID.</summary>
    public OrderedDictionary<string, bool> eligibleShopBundles = [];

    public ShopPurchaseHistory history = new();
    public ShopTreasureChestHistory treasureChestHistory = new();
    public StorageExpansionData storageExpansionData = new();
    public SecureLong totalGemsSpent;

    /// <summary>Server time at which the hero pass was last reset.</summary>
    public DateTime lastPassProgressExpirationDate;

    /// <summary>Not used by the game, but preserved in the save.</summary>
    public int playerValue;

    public partial class HeroPass
    {
        [JsonProperty] private SecureInt passLevel;

        /// <summary>Experience toward the next level.</summary>
        public SecureInt passXp;

        public HeroPassData freePassData = new();
        public HeroPassData heroPassData = new();
        public HeroPassData heroPassPlusData = new();

        /// <summary>Progress in one column of the pass.</summary>
        public class HeroPassData
        {
            public int lastClaimedLevelIndex = -1;
            public DateTime lastDailyRewardDate;
        }
    }

    public partial class GrowthFund
    {
        public int lastClaimedFreeLevelIndex = -1;
        public int lastClaimedPremiumLevelIndex = -1;
        public bool isPremium;
    }

    public partial class SigninTrackers
    {
        public SigninTrackerData weekly = new(7, WeeklyLoginPanel.WeeklyLoginSettings.BonusRewards);
        public SigninTrackerData monthly = new(30, MonthlyLoginPanel.MonthlyLoginSettings.BonusRewards);

        /// <param name="intervalDays">Number of days in a period. Not saved, because loading a save only fills existing trackers.</param>
        /// <param name="bonuses">Rewards by the number of claimed days they require. Not saved either.</param>
        public partial class SigninTrackerData(int intervalDays, OrderedDictionary<int, GenericTrackReward> bonuses)
        {
            /// <summary>First day of the current period, or <see cref="DateTime.MinValue"/> before the first one.</summary>
            public DateTime periodStartDate;

            public List<DateTime> claimedDaysFree = [];
            public List<DateTime> claimedDaysPremium = [];

            /// <summary>Bonuses that have been claimed, by the number of days they require.</summary>
            public List<int> claimedBonus = [];

            /// <summary>Whether the premium column has been bought for the current period.</summary>
            public bool isPremium;

            [JsonIgnore] public readonly int intervalDays = intervalDays;
        }
    }

    /// <summary>Number of expansions bought for each kind of storage.</summary>
    public class StorageExpansionData
    {
        public int inventorySlotExpansionCount;
        public int loadoutSlotExpansionCount;
        public int stashSlotExpansionCount;
        public int bookOfTeleportSlotExpansionCount;
    }

    public class ShopSubscriptionData
    {
        public DateTime expiresAt;
    }
}
