using System.Numerics;

namespace Game;

public static partial class GameProgressConfig
{
    public static partial class ShopSettings
    {
        /// <summary>Treasure chests that the player opens with keys or gems. Some are free.</summary>
        public static class ShopTreasureChest
        {
            public const float tenTimesBuyDiscountPercent = 5;

            // Not used by the game.
            public const int genericScrollChestCost = 250;
            public const int genericScrollChestDailyFreeChests = 2;
            public const int genericScrollChestFreeChestInterval = 1;
            public const int genericScrollChestFreeChestClaimIntervalInSeconds = 30;

            /// <summary>Not used by the game.</summary>
            public static readonly Vector2 genericScrollChestReward = new(25, 50);

            public static readonly ShopTreasureChestDefinition rareChest = new(
                costKeyType: CurrencyType.RareTreasureKey,
                costGems: 100,
                currencyReward: new() { [CurrencyType.Gold] = new(1_000, 5_000) },
                itemPossibilities: new() { [ItemRank.Basic] = 0.5f, [ItemRank.Common] = 0.3f, [ItemRank.Rare] = 0.2f },
                guaranteedMaxRewardRank: ItemRank.Rare,
                freeChests: 5,
                freeChestsInterval: 1,
                claimIntervalInSeconds: 300,
                freeChestsResetType: ResetType.IntervalInDailyMidnight,
                guaranteedMaxRewardAfterAttempts: 40,
                upgradeAttempts: 4,
                upgradeChance: 0.02f);

            public static readonly ShopTreasureChestDefinition epicChest = new(
                costKeyType: CurrencyType.EpicTreasureKey,
                costGems: 800,
                currencyReward: new() { [CurrencyType.Gold] = new(8_000, 40_000) },
                itemPossibilities: new() { [ItemRank.Rare] = 0.5f, [ItemRank.Epic] = 0.4f, [ItemRank.RadiantEpic] = 0.1f },
                guaranteedMaxRewardRank: ItemRank.RadiantEpic,
                freeChests: 1,
                freeChestsInterval: 1,
                claimIntervalInSeconds: 600,
                freeChestsResetType: ResetType.IntervalInDailyMidnight,
                guaranteedMaxRewardAfterAttempts: 40,
                upgradeAttempts: 3,
                upgradeChance: 0.0125f);

            public static readonly ShopTreasureChestDefinition legendaryChest = new(
                costKeyType: CurrencyType.LegendaryTreasureKey,
                costGems: 4_000,
                currencyReward: new() { [CurrencyType.Gold] = new(50_000, 200_000) },
                itemPossibilities: new()
                {
                    [ItemRank.Epic] = 0.45f,
                    [ItemRank.RadiantEpic] = 0.4f,
                    [ItemRank.Ascended] = 0.1f,
                    [ItemRank.RadiantAscended] = 0.05f,
                },
                guaranteedMaxRewardRank: ItemRank.Divine,
                freeChests: 1,
                freeChestsInterval: 7,
                claimIntervalInSeconds: 900,
                freeChestsResetType: ResetType.IntervalInWeeklyMidnight,
                guaranteedMaxRewardAfterAttempts: 40,
                upgradeAttempts: 0,
                upgradeChance: 0);

            public static readonly Dictionary<ShopTreasureChestType, ShopTreasureChestDefinition> itemChests = new()
            {
                [ShopTreasureChestType.Rare] = rareChest,
                [ShopTreasureChestType.Epic] = epicChest,
                [ShopTreasureChestType.Legendary] = legendaryChest,
            };

            public static readonly Dictionary<ShopTreasureChestType, int> freeChestsAvailableAfterPlayerLevel = new()
            {
                [ShopTreasureChestType.Rare] = 10,
                [ShopTreasureChestType.Epic] = 25,
                [ShopTreasureChestType.Legendary] = 40,
            };

            // Not used by the game.
            public static readonly ShopResourceChestDefinition armorScrollChest = ScrollChest(CurrencyType.ArmorUpgradeScroll, 250);
            public static readonly ShopResourceChestDefinition weaponScrollChest = ScrollChest(CurrencyType.WeaponUpgradeScroll, 285);
            public static readonly ShopResourceChestDefinition jewelryScrollChest = ScrollChest(CurrencyType.JewelryUpgradeScroll, 260);
            public static readonly ShopResourceChestDefinition trinketScrollChest = ScrollChest(CurrencyType.TrinketUpgradeScroll, 270);
            public static readonly ShopResourceChestDefinition followerScrollChest = ScrollChest(CurrencyType.FollowerUpgradeScroll, 270);

            /// <summary>Not used by the game.</summary>
            public static readonly ShopResourceChestDefinition[] scrollChests =
                [armorScrollChest, weaponScrollChest, jewelryScrollChest, trinketScrollChest, followerScrollChest];

            private static ShopResourceChestDefinition ScrollChest(CurrencyType scroll, int gems) => new(
                cost: new() { [CurrencyType.Gem] = gems },
                currencyReward: new() { [scroll] = genericScrollChestReward },
                freeChests: genericScrollChestDailyFreeChests,
                freeChestsInterval: genericScrollChestFreeChestInterval,
                claimIntervalInSeconds: genericScrollChestFreeChestClaimIntervalInSeconds,
                freeChestsResetType: ResetType.IntervalInDailyMidnight);
        }
    }
}

/// <summary>A chest that contains an item and currencies. The amount of each currency is random, within the given range.</summary>
/// <param name="itemPossibilities">Relative chances of the item ranks.</param>
/// <param name="claimIntervalInSeconds">Not used by the game.</param>
/// <param name="freeChestsResetType">Not used by the game.</param>
/// <param name="guaranteedMaxRewardAfterAttempts">
/// Each time the player has opened this many chests, the last one contains an item of the guaranteed rank or better.
/// </param>
/// <param name="upgradeAttempts">Number of clicks that can turn the chest into a better one. Each has a chance of <paramref name="upgradeChance"/>.</param>
public sealed record ShopTreasureChestDefinition(
    CurrencyType costKeyType,
    int costGems,
    Dictionary<CurrencyType, Vector2> currencyReward,
    Dictionary<ItemRank, float> itemPossibilities,
    ItemRank guaranteedMaxRewardRank,
    int freeChests,
    int freeChestsInterval,
    float claimIntervalInSeconds,
    ResetType freeChestsResetType,
    int guaranteedMaxRewardAfterAttempts,
    int upgradeAttempts,
    float upgradeChance);

/// <summary>Not used by the game: a chest that contains only currencies. The amount of each is random, within the given range.</summary>
public sealed record ShopResourceChestDefinition(
    Dictionary<CurrencyType, int> cost,
    Dictionary<CurrencyType, Vector2> currencyReward,
    int freeChests,
    float freeChestsInterval,
    float claimIntervalInSeconds,
    ResetType freeChestsResetType);
