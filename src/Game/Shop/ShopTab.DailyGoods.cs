using static Game.GameProgressConfig.ShopSettings;

namespace Game;

// Offers that are replaced every day.
public partial class ShopTab
{
    public ShopItemContainer shopItemContainerPrefab = null!;
    public RectTransform dailyGoodsGrid = null!;
    public Label dailyGoodsExpireText = null!;
    public GenericButton dailyGoodsRefreshButton = null!;

    public void SetUpDailyGoods()
    {
        dailyGoodsGrid.DestroyAllChildren();
        var now = ZavikTimeManager.ServerTime;
        if (now >= Data.shopDailyGoods.expireDate || Data.shopDailyGoods.dailyGoods is not { Count: > 0 })
        {
            Data.shopDailyGoods = DailyGoods.Create(now);
            ST.SaveManager.ForcedRemoteAndLocalSave();
        }
        foreach (var good in Data.shopDailyGoods.dailyGoods)
            shopItemContainerPrefab.Instantiate(dailyGoodsGrid).SetUpShopItem(good);
        ShowCountdown();
    }

    private void ShowCountdown() => dailyGoodsExpireText.Text = ST.Text(
        "refresh_in",
        ST.FormatSeconds((int)(Data.shopDailyGoods.expireDate - ZavikTimeManager.ServerTime).TotalSeconds, includeWeek: false, includeSeconds: true));

    public void DailyGoodsUpdate()
    {
        ShowCountdown();
        if (ZavikTimeManager.ServerTime >= Data.shopDailyGoods.expireDate)
            SetUpDailyGoods();
    }

    /// <summary>Sets up the button that replaces the offers immediately, for gems.</summary>
    public void SetUpRefreshDailyGoodsButton()
    {
        dailyGoodsRefreshButton.SetButtonVisibility(true);
        dailyGoodsRefreshButton.SetCurrencySpender(CurrencyType.Gem, DailyShop.DailyShopInstantResetGemCost, ST.Text("refresh_daily_goods"), sideBySide: true);
        dailyGoodsRefreshButton.WhenPaid(() =>
        {
            Data.shopDailyGoods.expireDate = ZavikTimeManager.ServerTime.AddSeconds(1);
            dailyGoodsRefreshButton.ClearOnClick();
            dailyGoodsRefreshButton.SetButtonVisibility(false);
            this.CallAfter(SetUpRefreshDailyGoodsButton, 1);
        });
    }

    /// <summary>The offers of a day, as stored in the save.</summary>
    public class DailyGoods
    {
        private const int RandomGoods = 5;

        /// <summary>Server time at which the offers are replaced.</summary>
        public DateTime expireDate;

        public List<DailyGood> dailyGoods = [];

        /// <summary>Creates the offers of a day: gold, gems, an item and five random ones. Gold and gems come first, then items, then other currencies.</summary>
        public static DailyGoods Create(DateTime now)
        {
            var pool = DailyShop.dailyShopItems.ToList();
            var (gold, gems) = (pool.Find(static row => row.currencyType == CurrencyType.Gold)!, pool.Find(static row => row.currencyType == CurrencyType.Gem)!);
            var item = pool.Find(static row => row is { genericType: ItemDropType.Item, currencyType: CurrencyType.Gem })!;
            pool.Remove(gold);
            pool.Remove(gems);
            var goods = new List<DailyGood?> { CreateGood(gold), CreateGood(gems), CreateGood(item) };
            for (int i = 0; i < RandomGoods; i++)
                goods.Add(CreateGood(Rng.Pick(pool)));
            var sorted = goods.OfType<DailyGood>().OrderBy(static good => good.rewardCurrencyType switch
            {
                _ when good.itemData is not null => 2,
                CurrencyType.Gold => 0,
                CurrencyType.Gem => 1,
                _ => 3,
            });
            return new() { expireDate = now.Date.AddDays(1), dailyGoods = [.. sorted] };

            // Returns null if there is no item to sell.
            DailyGood? CreateGood(DailyShopDefinition row)
            {
                var itemData = row.genericType == ItemDropType.Item ? RandomItem() : null;
                return row.genericType == ItemDropType.Item && itemData is null ? null : new()
                {
                    genericType = row.genericType,
                    itemData = itemData,
                    rewardCurrencyType = row.currencyType,
                    rewardAmount = row.amount,
                    freeClaimLeft = row.freeClaims,
                    lastClaimed = now,
                    costCurrencyType = row.costCurrencyType,
                    canBeBoughtLeft = row.timesCanBeBought,
                    canBeBoughtMax = row.timesCanBeBought,
                    costAmount = itemData is null
                        ? row.costAmount
                        : CurrencyConverter.ConvertItemToCurrency(itemData.itemType, itemData.itemGrade, row.costCurrencyType),
                };
            }
        }

        private static QVInventory.QVItemData? RandomItem()
        {
            int id = ST.ContentManager.RandomItemID();
            return id < 0 ? null : ContentDatabase.CreateItemData(
                id, GameProgressConfig.GetRandomItemRankInRange(DailyShop.minItemRank, DailyShop.maxItemRank), 1, (ItemRefinementQuality)Rng.Index(3),
                ST.GameplayManager.player.stats.GetActualStatCapped(Stat.Luck) + 1_500);
        }
    }

    /// <summary>A daily offer. The player can first claim it for free, and then buy it until it is sold out.</summary>
    public class DailyGood
    {
        /// <summary>Whether this is an item or a currency.</summary>
        public SecureEnum<ItemDropType> genericType;

        public QVInventory.QVItemData? itemData;

        /// <summary>Currency that the player gets. Not used for items.</summary>
        public CurrencyType rewardCurrencyType;

        public SecureInt rewardAmount;
        public SecureInt freeClaimLeft;
        public SecureInt canBeBoughtLeft = 1;
        public SecureInt canBeBoughtMax = 1;

        /// <summary>Whether no purchases are left.</summary>
        public SecureBool isClaimed;

        public DateTime lastClaimed;
        public SecureEnum<CurrencyType> costCurrencyType;
        public SecureInt costAmount;
        public bool restockInitialized;

        public long GetPrice() =>
            itemData is { } item ? CurrencyConverter.ConvertItemToCurrency(item.itemType, item.itemGrade, costCurrencyType) : costAmount;

        /// <summary>Counts a free claim or a purchase, and gives the player the goods. Charge the player before calling this.</summary>
        public RewardCollection Take()
        {
            if (freeClaimLeft >= 1)
                freeClaimLeft -= 1;
            else
            {
                canBeBoughtLeft -= 1;
                isClaimed = canBeBoughtLeft < 1;
            }
            restockInitialized = true;
            lastClaimed = ZavikTimeManager.ServerTime;
            var rewards = new RewardCollection();
            return itemData is { } item ? rewards.Grant(item) : rewards.Grant(rewardCurrencyType, rewardAmount);
        }
    }
}
