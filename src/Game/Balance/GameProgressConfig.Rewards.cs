using System.Numerics;
using static Protocol.CurrencyType;

namespace Game;

public static partial class GameProgressConfig
{
    /// <summary>Returns the rewards for a kind of content, such as bosses or treasure chests.</summary>
    public static Rewards.RewardSettings GetRewards(RewardingContentType type) => Rewards.types[type];

    public static class Rewards
    {
        public sealed class RewardSettings
        {
            /// <summary>Base experience, before all bonuses and before the level difference is taken into account.</summary>
            public required int Xp { get; init; }

            /// <summary>Each entry is rolled separately. A currency can occur more than once.</summary>
            public required List<CurrencyDropDefinition> CurrencyDrops { get; init; }

            /// <summary>Chance (0 to 1) that an attempt drops an item.</summary>
            public required float ItemDropChance { get; init; }

            public required ItemRank MinItemRank { get; init; }
            public required ItemRank MaxItemRank { get; init; }
            public required ItemRefinementQuality MaxItemRefinement { get; init; }

            /// <summary>Minimum and maximum number of attempts to drop an item.</summary>
            public required Vector2 ItemDropMinMax { get; init; }

            /// <summary>Factor for the chances of all ranks.</summary>
            public required float ItemQualityChanceBoost { get; init; }
        }

        /// <summary>Level difference above which the experience no longer changes.</summary>
        public const int ContentLevelDifferenceXPMultiplierMaxLevelDifference = 5;

        public const float ContentLevelDifferenceXPMultiplierDifferencePerLevel = 0.2f;

        public static readonly Vector2 ContentLevelDifferenceXPMultiplierMinMax = new(0.1f, 2);

        public static readonly RewardSettings NormalMobRewardSettings = new()
        {
            Xp = 25,
            ItemDropMinMax = new(1, 1),
            ItemDropChance = 0.01f,
            MinItemRank = ItemRank.Basic,
            MaxItemRank = ItemRank.Common,
            MaxItemRefinement = ItemRefinementQuality.Poor,
            ItemQualityChanceBoost = 1,
            CurrencyDrops =
            [
                new(Gold, 15, 25, 1), new(WeaponUpgradeScroll, 1, 1, 0.02f), new(ArmorUpgradeScroll, 1, 2, 0.02f),
                new(JewelryUpgradeScroll, 1, 1, 0.02f), new(TrinketUpgradeScroll, 1, 1, 0.02f),
                new(FollowerUpgradeScroll, 1, 1, 0.02f), new(RareTreasureKey, 1, 1, 0.005f),
            ],
        };

        public static readonly RewardSettings EliteMobRewardSettings = new()
        {
            Xp = 600,
            ItemDropMinMax = new(1, 2),
            ItemDropChance = 0.2f,
            MinItemRank = ItemRank.Basic,
            MaxItemRank = ItemRank.Rare,
            MaxItemRefinement = ItemRefinementQuality.Weak,
            ItemQualityChanceBoost = 1.5f,
            CurrencyDrops =
            [
                new(Gold, 100, 250, 1), new(Gem, 1, 2, 0.005f), new(WeaponUpgradeScroll, 1, 2, 0.1f),
                new(ArmorUpgradeScroll, 1, 4, 0.1f), new(JewelryUpgradeScroll, 1, 2, 0.1f),
                new(TrinketUpgradeScroll, 1, 2, 0.1f), new(FollowerUpgradeScroll, 1, 2, 0.1f),
                new(RareTreasureKey, 1, 1, 0.075f), new(LesserLuckShard, 1, 1, 0.005f),
            ],
        };

        public static readonly RewardSettings BossRewardSettings = new()
        {
            Xp = 3000,
            ItemDropMinMax = new(2, 4),
            ItemDropChance = 1,
            MinItemRank = ItemRank.Rare,
            MaxItemRank = ItemRank.Epic,
            MaxItemRefinement = ItemRefinementQuality.Normal,
            ItemQualityChanceBoost = 3,
            CurrencyDrops =
            [
                new(Gold, 15000, 25000, 1), new(Gem, 20, 50, 1), new(WeaponUpgradeScroll, 25, 25, 0.4f),
                new(ArmorUpgradeScroll, 25, 60, 0.4f), new(JewelryUpgradeScroll, 25, 25, 0.4f),
                new(TrinketUpgradeScroll, 25, 25, 0.4f), new(FollowerUpgradeScroll, 25, 25, 0.4f),
                new(RareTreasureKey, 1, 1, 0.4f), new(EpicTreasureKey, 1, 1, 0.125f), new(LegendaryTreasureKey, 1, 1, 0.03f),
                new(LesserLuckShard, 1, 1, 0.015f), new(GreaterLuckShard, 1, 1, 0.012f), new(UltimateLuckShard, 1, 1, 0.01f),
                new(BeastSoul, 1, 1, 0.01f), new(TransfusionCore, 1, 1, 0.01f),
            ],
        };

        public static readonly RewardSettings QuestRewardSettings = new()
        {
            Xp = 1000,
            ItemDropMinMax = new(0, 0),
            ItemDropChance = 0,
            MinItemRank = ItemRank.Basic,
            MaxItemRank = ItemRank.Basic,
            MaxItemRefinement = ItemRefinementQuality.Weak,
            ItemQualityChanceBoost = 0,
            CurrencyDrops =
            [
                new(Gold, 1500, 1500, 1), new(Gem, 10, 10, 0.5f),
            ],
        };

        public static readonly RewardSettings TreasureChestRewardSettings = new()
        {
            Xp = 250,
            ItemDropMinMax = new(1, 3),
            ItemDropChance = 0.25f,
            MinItemRank = ItemRank.Basic,
            MaxItemRank = ItemRank.Rare,
            MaxItemRefinement = ItemRefinementQuality.Weak,
            ItemQualityChanceBoost = 1,
            CurrencyDrops =
            [
                new(Gold, 1500, 3000, 1), new(Gem, 5, 15, 1), new(WeaponUpgradeScroll, 1, 2, 0.1f),
                new(ArmorUpgradeScroll, 1, 4, 0.1f), new(JewelryUpgradeScroll, 1, 3, 0.1f),
                new(TrinketUpgradeScroll, 1, 3, 0.1f), new(FollowerUpgradeScroll, 1, 3, 0.1f),
                new(RareTreasureKey, 1, 1, 0.04f), new(LesserLuckShard, 1, 1, 0.0025f),
            ],
        };

        public static readonly RewardSettings TreasureChestEpicRewardSettings = new()
        {
            Xp = 500,
            ItemDropMinMax = new(2, 4),
            ItemDropChance = 1,
            MinItemRank = ItemRank.Basic,
            MaxItemRank = ItemRank.Epic,
            MaxItemRefinement = ItemRefinementQuality.Normal,
            ItemQualityChanceBoost = 1.5f,
            CurrencyDrops =
            [
                new(Gold, 3000, 10000, 1), new(Gem, 25, 50, 1), new(WeaponUpgradeScroll, 10, 15, 0.3f),
                new(ArmorUpgradeScroll, 10, 25, 0.3f), new(JewelryUpgradeScroll, 10, 15, 0.3f),
                new(TrinketUpgradeScroll, 10, 15, 0.3f), new(FollowerUpgradeScroll, 10, 15, 0.3f),
                new(RareTreasureKey, 1, 1, 0.25f), new(EpicTreasureKey, 1, 1, 0.1f), new(LesserLuckShard, 1, 1, 0.015f),
                new(GreaterLuckShard, 1, 1, 0.0025f),
            ],
        };

        public static readonly RewardSettings TreasureChestLegendaryRewardSettings = new()
        {
            Xp = 850,
            ItemDropMinMax = new(1, 2),
            ItemDropChance = 1,
            MinItemRank = ItemRank.Epic,
            MaxItemRank = ItemRank.Ascended,
            MaxItemRefinement = ItemRefinementQuality.Superior,
            ItemQualityChanceBoost = 2,
            CurrencyDrops =
            [
                new(Gold, 50000, 100000, 1), new(Gem, 40, 70, 1), new(LegendaryTreasureKey, 1, 1, 0.5f),
                new(ForgingDust, 50, 150, 0.5f), new(ForgingDust, 50, 150, 0.5f), new(ForgingDust, 50, 150, 0.5f),
                new(ForgingDust, 50, 150, 0.5f), new(BeastSoul, 1, 1, 0.25f),
            ],
        };

        public static readonly RewardSettings TreasureChestMythicRewardSettings = new()
        {
            Xp = 2000,
            ItemDropMinMax = new(1, 2),
            ItemDropChance = 1,
            MinItemRank = ItemRank.Epic,
            MaxItemRank = ItemRank.Divine,
            MaxItemRefinement = ItemRefinementQuality.Superior,
            ItemQualityChanceBoost = 3,
            CurrencyDrops =
            [
                new(Gold, 300000, 500000, 1), new(Gem, 400, 500, 1), new(LegendaryTreasureKey, 1, 1, 1),
                new(ForgingDust, 170, 300, 1), new(ForgingDust, 170, 300, 1), new(ForgingDust, 170, 300, 1),
                new(ForgingDust, 170, 300, 1), new(ForgingDust, 170, 300, 1), new(BeastSoul, 1, 3, 1),
                new(BeastSoul, 1, 3, 1), new(TomeOfKnowledge, 1, 1, 0.025f),
            ],
        };

        public static readonly RewardSettings LootGoblinRewardSettings = new()
        {
            Xp = 2500,
            ItemDropMinMax = new(10, 35),
            ItemDropChance = 0.2f,
            MinItemRank = ItemRank.Rare,
            MaxItemRank = ItemRank.RadiantEpic,
            MaxItemRefinement = ItemRefinementQuality.Normal,
            ItemQualityChanceBoost = 2,
            CurrencyDrops =
            [
                new(Gold, 1000, 7500, 1), new(Gem, 1, 10, 0.15f), new(ForgingDust, 10, 100, 0.25f),
                new(WeaponUpgradeScroll, 1, 75, 0.1f), new(ArmorUpgradeScroll, 1, 125, 0.11f),
                new(JewelryUpgradeScroll, 1, 75, 0.12f), new(TrinketUpgradeScroll, 1, 75, 0.13f),
                new(FollowerUpgradeScroll, 1, 50, 0.14f), new(RareTreasureKey, 1, 5, 0.2f),
                new(EpicTreasureKey, 1, 1, 0.025f), new(LegendaryTreasureKey, 1, 1, 0.005f),
                new(LesserLuckShard, 1, 1, 0.0075f), new(GreaterLuckShard, 1, 1, 0.005f),
                new(UltimateLuckShard, 1, 1, 0.005f), new(BeastSoul, 1, 1, 0.002f),
            ],
        };

        public static readonly Dictionary<RewardingContentType, RewardSettings> types = new()
        {
            [RewardingContentType.NormalMob] = NormalMobRewardSettings,
            [RewardingContentType.EliteMob] = EliteMobRewardSettings,
            [RewardingContentType.Boss] = BossRewardSettings,
            [RewardingContentType.Quest] = QuestRewardSettings,
            [RewardingContentType.TreasureChest] = TreasureChestRewardSettings,
            [RewardingContentType.TreasureChestEpic] = TreasureChestEpicRewardSettings,
            [RewardingContentType.LootGoblin] = LootGoblinRewardSettings,
            [RewardingContentType.TreasureChestLegendary] = TreasureChestLegendaryRewardSettings,
            [RewardingContentType.TreasureChestMythic] = TreasureChestMythicRewardSettings,
        };

        /// <summary>Currencies that the header shows in a world, by world number.</summary>
        public static readonly Dictionary<int, List<CurrencyType>> WorldSpecificCurrencyTrackersForHeader = new()
        {
            [4] = [Ashes, DuvivirovurEssence],
        };

        /// <summary>Additional drops in a world, by world number.</summary>
        public static readonly Dictionary<int, Dictionary<RewardingContentType, List<CurrencyDropDefinition>>> WorldSpecificDrops = new()
        {
            [4] = new()
            {
                [RewardingContentType.NormalMob] = [new(Ashes, 1, 1, 1)],
                [RewardingContentType.EliteMob] = [new(Ashes, 1, 2, 1)],
                [RewardingContentType.Boss] = [new(Ashes, 250, 250, 1), new(DuvivirovurEssence, 50, 50, 1)],
                [RewardingContentType.TreasureChestEpic] = [new(DuvivirovurEssence, 1, 1, 0.25f)],
                [RewardingContentType.TreasureChestLegendary] = [new(DuvivirovurEssence, 1, 2, 0.5f)],
                [RewardingContentType.TreasureChestMythic] = [new(DuvivirovurEssence, 8, 10, 1)],
            },
        };
    }
}

/// <summary>A random amount of a currency (both limits inclusive) that drops with a chance between 0 and 1.</summary>
public sealed record CurrencyDropDefinition(CurrencyType CurrencyType, int AmountMin, int AmountMax, float Chance);
