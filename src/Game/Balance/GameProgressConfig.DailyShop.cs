namespace Game;

public static partial class GameProgressConfig
{
    public static partial class ShopSettings
    {
        /// <summary>Offers in the daily shop, which change every day.</summary>
        public static class DailyShop
        {
            public const int freeClaimsInterval = 1;
            public const int dailyFreeGenericGemReward = 250;
            public const int dailyShopScrollAmount_Armor = 200;
            public const int dailyShopScrollAmount_Weapon = 150;
            public const int dailyShopScrollAmount_Trinket = 175;
            public const int dailyShopScrollAmount_Jewelry = 175;
            public const int dailyShopScrollAmount_Pet = 175;

            // Range of ranks for random items.
            public const ItemRank minItemRank = ItemRank.Common;
            public const ItemRank maxItemRank = ItemRank.RadiantEpic;

            public const int DailyShopInstantResetGemCost = 2_500;

            private const int ClaimIntervalInSeconds = 300;

            public static readonly DailyShopDefinition dailyShopGold =
                CurrencyGood(CurrencyType.Gold, 100_000, freeClaims: 3, timesCanBeBought: 1, CurrencyType.Gem, 150);

            public static readonly DailyShopDefinition dailyShopGem =
                CurrencyGood(CurrencyType.Gem, dailyFreeGenericGemReward, freeClaims: 3, timesCanBeBought: 1, CurrencyType.Gold, 250_000);

            public static readonly DailyShopDefinition dailyShopArmorScrollCurrency =
                Material(CurrencyType.ArmorUpgradeScroll, dailyShopScrollAmount_Armor);

            public static readonly DailyShopDefinition dailyShopWeaponScrollCurrency =
                Material(CurrencyType.WeaponUpgradeScroll, dailyShopScrollAmount_Weapon);

            public static readonly DailyShopDefinition dailyShopJewelryScrollCurrency =
                Material(CurrencyType.JewelryUpgradeScroll, dailyShopScrollAmount_Jewelry);

            public static readonly DailyShopDefinition dailyShopTrinketScrollCurrency =
                Material(CurrencyType.TrinketUpgradeScroll, dailyShopScrollAmount_Trinket);

            public static readonly DailyShopDefinition dailyShopFollowerScrollCurrency =
                Material(CurrencyType.FollowerUpgradeScroll, dailyShopScrollAmount_Pet);

            public static readonly DailyShopDefinition dailyShopRandomItem = RandomItem(CurrencyType.Gem);
            public static readonly DailyShopDefinition dailyShopRandomItemGold = RandomItem(CurrencyType.Gold);
            public static readonly DailyShopDefinition dailyShopForgingDustCurrency = Material(CurrencyType.ForgingDust, 250);

            public static readonly DailyShopDefinition[] dailyShopItems =
            [
                dailyShopGold, dailyShopGem, dailyShopArmorScrollCurrency, dailyShopWeaponScrollCurrency, dailyShopJewelryScrollCurrency,
                dailyShopTrinketScrollCurrency, dailyShopFollowerScrollCurrency, dailyShopRandomItem, dailyShopRandomItemGold,
                dailyShopForgingDustCurrency,
            ];

            private static DailyShopDefinition CurrencyGood(
                CurrencyType currency, int amount, int freeClaims, int timesCanBeBought, CurrencyType costCurrency, int cost) =>
                new(ItemDropType.Currency, itemData: null, currency, amount, freeClaims, timesCanBeBought, freeClaimsInterval, ClaimIntervalInSeconds,
                    ResetType.IntervalInDailyMidnight, costCurrency, cost);

            private static DailyShopDefinition Material(CurrencyType currency, int amount) =>
                CurrencyGood(currency, amount, freeClaims: 1, timesCanBeBought: 3, CurrencyType.Gem,
                    CurrencyConverter.GenericConversion(currency, CurrencyType.Gem, amount));

            /// <summary>The item and its price are chosen when the day's offers are created.</summary>
            private static DailyShopDefinition RandomItem(CurrencyType costCurrency) =>
                new(ItemDropType.Item, itemData: null, CurrencyType.Gem, 1, 0, 1, 0, 0, ResetType.IntervalInSeconds, costCurrency, 0);
        }
    }
}

/// <summary>An offer in the daily shop: an item or an amount of a currency. The player can claim some offers for free before buying them.</summary>
/// <param name="freeClaimsInterval">Not used by the game.</param>
/// <param name="claimIntervalInSeconds">Not used by the game.</param>
/// <param name="freeChestsResetType">Not used by the game.</param>
public sealed record DailyShopDefinition(
    ItemDropType genericType,
    QVInventory.QVItemData? itemData,
    CurrencyType currencyType,
    int amount,
    int freeClaims,
    int timesCanBeBought,
    float freeClaimsInterval,
    float claimIntervalInSeconds,
    ResetType freeChestsResetType,
    CurrencyType costCurrencyType,
    int costAmount);
