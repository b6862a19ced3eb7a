using Newtonsoft.Json;

namespace Game;

/// <summary>What the save keeps of the shop and its passes. All dates are the server's.</summary>
public partial class PlayerShopData
{
    public ShopTab.DailyGoods shopDailyGoods = new();
    public HeroPass heroPass = new();
    public GrowthFund growthFund = new();
    public SigninTrackers signinTrackers = new();

    /// <summary>By product.</summary>
    public OrderedDictionary<string, ShopSubscriptionData> shopSubscriptionData = [];

    /// <summary>Only the bundles that are eligible.</summary>
    public OrderedDictionary<string, bool> eligibleShopBundles = [];

    public ShopPurchaseHistory history = new();
    public ShopTreasureChestHistory treasureChestHistory = new();
    public StorageExpansionData storageExpansionData = new();
    public SecureLong totalGemsSpent;

    /// <summary>When the hero pass last began anew.</summary>
    public DateTime lastPassProgressExpirationDate;

    /// <summary>Kept for the server; the game never changes it.</summary>
    public int playerValue;

    public partial class HeroPass
    {
        [JsonProperty] private SecureInt passLevel;

        /// <summary>Towards the next level.</summary>
        public SecureInt passXp;

        public HeroPassData freePassData = new();
        public HeroPassData heroPassData = new();
        public HeroPassData heroPassPlusData = new();

        /// <summary>One column of the pass.</summary>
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

        /// <param name="intervalDays">Not saved: reading fills the trackers made above.</param>
        /// <param name="bonuses">By the number of days that earn them. Not saved either.</param>
        public partial class SigninTrackerData(int intervalDays, OrderedDictionary<int, GenericTrackReward> bonuses)
        {
            /// <summary>The minimum date before the first period.</summary>
            public DateTime periodStartDate;

            public List<DateTime> claimedDaysFree = [];
            public List<DateTime> claimedDaysPremium = [];

            /// <summary>Indexes.</summary>
            public List<int> claimedBonus = [];

            /// <summary>For this period.</summary>
            public bool isPremium;

            [JsonIgnore] public readonly int intervalDays = intervalDays;
        }
    }

    /// <summary>How many enlargements were bought.</summary>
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
