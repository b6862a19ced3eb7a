using static Protocol.CurrencyType;

namespace Game;

public static partial class GameProgressConfig
{
    public static partial class ShopSettings
    {
        /// <summary>The monthly hero pass: its perks, its rewards, and the pass experience that activities give.</summary>
        public static class HeroPass
        {
            public const int heroPassXpPerRiftCompletion = 20;
            public const int heroPassXpPerLabCompletion = 25;
            public const int heroPassXpPerTowerCompletion = 25;
            public const int heroPassXpPerWorldBoss = 40;
            public const int heroPassXpPerEpicTreasureChest = 10;
            public const int heroPassXpPerQuestComplete = 30;
            public const int heroPassXpPerMob = 3;
            public const float heroPassXpPerMobChance = 0.03f;

            /// <summary>Highest hero level at which normal enemies give pass experience.</summary>
            public const int heroPassXpPerMobBelowPlayerLevel = 80;

            public static readonly HeroPassDefinition heroPass = new()
            {
                DailyFreeBasicChestBonus = 1,
                DailyGemReward = 250,
                DailyGoldReward = 60_000,
                XpBonus = 50,
                LuckBonus = 25,
                InventorySlots = 20,
                EternalRiftEntry = 3,
                LoyaltyBonus = 25,
                AfkTime = 3_600,
                RelicXpBuff = 25,
            };

            public static readonly HeroPassDefinition heroPassPlus = new()
            {
                WeeklyFreeLegendaryChestBonus = 1,
                DailyFreeEpicChestBonus = 1,
                DailyFreeBasicChestBonus = 2,
                DailyGemReward = 500,
                DailyGoldReward = 120_000,
                XpBonus = 100,
                LuckBonus = 50,
                InventorySlots = 30,
                EternalRiftEntry = 7,
                LoyaltyBonus = 50,
                AfkTime = 3_600,
                NoAdsAtAll = true,
                AutoSalvage = true,
                DoubleRiftSpeed = true,
                RelicXpBuff = 50,
            };

            /// <summary>Perks of the paid passes. The free pass has none.</summary>
            public static readonly Dictionary<HeroPassType, HeroPassDefinition> heroPasses = new()
            {
                [HeroPassType.HeroPass] = heroPass,
                [HeroPassType.HeroPassPlus] = heroPassPlus,
            };

            public static readonly Dictionary<string, string> propertyDisplayNameKeys = new()
            {
                [nameof(HeroPassDefinition.WeeklyFreeLegendaryChestBonus)] = "pass_perk_info_1",
                [nameof(HeroPassDefinition.DailyFreeEpicChestBonus)] = "pass_perk_info_2",
                [nameof(HeroPassDefinition.DailyFreeBasicChestBonus)] = "pass_perk_info_3",
                [nameof(HeroPassDefinition.DailyGemReward)] = "pass_perk_info_4",
                [nameof(HeroPassDefinition.DailyGoldReward)] = "pass_perk_info_5",
                [nameof(HeroPassDefinition.XpBonus)] = "pass_perk_info_6",
                [nameof(HeroPassDefinition.LuckBonus)] = "pass_perk_info_7",
                [nameof(HeroPassDefinition.InventorySlots)] = "pass_perk_info_8",
                [nameof(HeroPassDefinition.EternalRiftEntry)] = "pass_perk_info_9",
                [nameof(HeroPassDefinition.LoyaltyBonus)] = "pass_perk_info_11",
                [nameof(HeroPassDefinition.AfkTime)] = "pass_perk_info_12",
                [nameof(HeroPassDefinition.NoAdsAtAll)] = "pass_perk_info_13",
                [nameof(HeroPassDefinition.AutoSalvage)] = "pass_perk_info_14",
                [nameof(HeroPassDefinition.DoubleRiftSpeed)] = "pass_perk_info_15",
                [nameof(HeroPassDefinition.RelicXpBuff)] = "pass_perk_info_16",
            };

            /// <summary>Rewards by level, starting at 0. Each entry has three: for the free pass, the hero pass and the hero pass plus.</summary>
            public static readonly List<List<GenericTrackReward>> PassRewards =
            [
                [new(RareTreasureKey, 1), new(EpicTreasureKey, 1), new(LegendaryTreasureKey, 1)],
                [new(ArmorUpgradeScroll, 100), new(ArmorUpgradeScroll, 200), new(ArmorUpgradeScroll, 300)],
                [new(Gem, 100), new(Gem, 200), new(Gem, 400)],
                [new(Gold, 40_000), new(Gold, 80_000), new(Gold, 120_000)],
                [new(JewelryUpgradeScroll, 100), new(JewelryUpgradeScroll, 200), new(JewelryUpgradeScroll, 300)],
                [new(PowerCore, 250), new(PowerCore, 500), new(PowerCore, 1_000)],
                [new(RareTreasureKey, 1), new(EpicTreasureKey, 1), new(LegendaryTreasureKey, 1)],
                [new(TrinketUpgradeScroll, 100), new(TrinketUpgradeScroll, 200), new(TrinketUpgradeScroll, 300)],
                [new(Gem, 100), new(Gem, 200), new(Gem, 400)],
                [new(Gold, 80_000), new(Gold, 160_000), new(Gold, 240_000)],
                [new(FollowerUpgradeScroll, 100), new(FollowerUpgradeScroll, 200), new(FollowerUpgradeScroll, 300)],
                [new(RareTreasureKey, 1), new(EpicTreasureKey, 1), new(LegendaryTreasureKey, 1)],
                [new(ItemRank.Rare), new(ItemRank.Epic), new(ItemRank.RadiantEpic)],
                [new(WeaponUpgradeScroll, 100), new(WeaponUpgradeScroll, 200), new(WeaponUpgradeScroll, 300)],
                [new(Gem, 100), new(Gem, 200), new(Gem, 400)],
                [new(Gold, 120_000), new(Gold, 240_000), new(Gold, 360_000)],
                [new(ArmorUpgradeScroll, 100), new(ArmorUpgradeScroll, 200), new(ArmorUpgradeScroll, 300)],
                [new(RareTreasureKey, 1), new(EpicTreasureKey, 1), new(LegendaryTreasureKey, 1)],
                [new(Gem, 100), new(Gem, 200), new(Gem, 400)],
                [new(TransfusionCore, 1), new(TransfusionCore, 1), new(TransfusionCore, 1)],
                [new(JewelryUpgradeScroll, 100), new(JewelryUpgradeScroll, 200), new(JewelryUpgradeScroll, 300)],
                [new(Gold, 160_000), new(Gold, 320_000), new(Gold, 480_000)],
                [new(RareTreasureKey, 1), new(EpicTreasureKey, 1), new(LegendaryTreasureKey, 1)],
                [new(TrinketUpgradeScroll, 100), new(TrinketUpgradeScroll, 200), new(TrinketUpgradeScroll, 300)],
                [new(RareTreasureKey, 1), new(BeastSoul, 1), new(BeastSoul, 2)],
                [new(FollowerUpgradeScroll, 100), new(FollowerUpgradeScroll, 200), new(FollowerUpgradeScroll, 300)],
                [new(Gem, 100), new(Gem, 200), new(Gem, 400)],
                [new(ItemRank.Epic), new(ItemRank.RadiantEpic), new(ItemRank.Ascended)],
                [new(WeaponUpgradeScroll, 100), new(WeaponUpgradeScroll, 200), new(WeaponUpgradeScroll, 300)],
                [new(RareTreasureKey, 1), new(AugmentShard, 25), new(AugmentStone, 1)],
                [new(Gem, 100), new(Gem, 400), new(Gem, 600)],
                [new(RareTreasureKey, 1), new(EpicTreasureKey, 1), new(LegendaryTreasureKey, 1)],
                [new(Gold, 250_000), new(Gold, 500_000), new(Gold, 750_000)],
                [new(Gem, 100), new(Gem, 400), new(Gem, 600)],
                [new(BeastSoul, 1), new(BeastSoul, 1), new(BeastSoul, 3)],
                [new(ArmorUpgradeScroll, 250), new(ArmorUpgradeScroll, 500), new(ArmorUpgradeScroll, 750)],
                [new(Gem, 100), new(Gem, 400), new(Gem, 600)],
                [new(EpicTreasureKey, 1), new(LegendaryTreasureKey, 1), new(LegendaryTreasureKey, 1)],
                [new(Gold, 500_000), new(Gold, 750_000), new(Gold, 1_000_000)],
                [new(AugmentShard, 10), new(AugmentShard, 50), new(AugmentStone, 2)],
                [new(JewelryUpgradeScroll, 250), new(JewelryUpgradeScroll, 500), new(JewelryUpgradeScroll, 750)],
                [new(Gem, 100), new(Gem, 600), new(Gem, 800)],
                [new(ItemRank.RadiantEpic), new(ItemRank.Ascended), new(ItemRank.RadiantAscended)],
                [new(EpicTreasureKey, 1), new(LegendaryTreasureKey, 1), new(LegendaryTreasureKey, 1)],
                [new(BeastSoul, 1), new(BeastSoul, 2), new(BeastSoul, 3)],
                [new(Gem, 100), new(Gem, 600), new(Gem, 800)],
                [new(TrinketUpgradeScroll, 250), new(TrinketUpgradeScroll, 500), new(TrinketUpgradeScroll, 750)],
                [new(Gold, 1_000_000), new(Gold, 2_000_000), new(Gold, 3_000_000)],
                [new(Gem, 100), new(Gem, 600), new(Gem, 800)],
                [new(AugmentShard, 25), new(AugmentStone, 1), new(AugmentStone, 3)],
                [new(Gem, 200), new(Gem, 800), new(Gem, 1_000)],
                [new(FollowerUpgradeScroll, 250), new(FollowerUpgradeScroll, 500), new(FollowerUpgradeScroll, 750)],
                [new(EpicTreasureKey, 1), new(LegendaryTreasureKey, 1), new(LegendaryTreasureKey, 1)],
                [new(Gem, 200), new(Gem, 800), new(Gem, 1_000)],
                [new(BeastSoul, 1), new(BeastSoul, 3), new(BeastSoul, 5)],
                [new(Gem, 200), new(Gem, 800), new(Gem, 1_000)],
                [new(WeaponUpgradeScroll, 250), new(WeaponUpgradeScroll, 500), new(WeaponUpgradeScroll, 750)],
                [new(ItemRank.Ascended), new(ItemRank.RadiantAscended), new(ItemRank.Divine)],
                [new(Gem, 200), new(Gem, 800), new(Gem, 1_000)],
                [new(AugmentShard, 50), new(AugmentStone, 2), new(PetCharm, 1)],
            ];

            /// <summary>Rewards for each level after the last one in <see cref="PassRewards"/>: one for each pass, in the same order.</summary>
            public static readonly List<GenericTrackReward> EndlessPassRewards = [new(Gem, 150), new(Gem, 200), new(Gem, 400)];

            public static HeroPassDefinition GetHeroPassBonus(HeroPassType passType) => heroPasses[passType];

            /// <summary>Returns a line of rich text for each perk of the pass.</summary>
            /// <param name="except">Names of perks to leave out.</param>
            public static List<string> GetHeroPassProperties(HeroPassDefinition heroPassDetails, params ReadOnlySpan<string> except)
            {
                List<string> lines = [];
                foreach (var (perk, key) in propertyDisplayNameKeys)
                    if (!except.Contains(perk) && PerkLine(heroPassDetails, perk, ST.Text(key)) is { } line)
                        lines.Add(line);
                return lines;
            }

            /// <summary>Not used by the game.</summary>
            public static GenericTrackReward GetPassRewardForLevel(HeroPassType passType, int level) => passType switch
            {
                HeroPassType.FreePass => PassRewards[level][0],
                HeroPassType.HeroPass => PassRewards[level][1],
                HeroPassType.HeroPassPlus => PassRewards[level][2],
                _ => throw new ArgumentOutOfRangeException(nameof(passType), passType, null),
            };

            public static List<List<GenericTrackReward>> GetPassRewards() => PassRewards;

            public static List<GenericTrackReward> GetEndlessPassRewards() => EndlessPassRewards;

            public static int GetHeroPassLevelCount() => PassRewards.Count;

            /// <summary>Returns the pass experience needed to complete a level.</summary>
            public static int GetHeroPassRequiredXp(int level) => level > GetHeroPassLevelCount() ? 1_000 : 10 * level + 50;

            /// <summary>Returns the price in gems for completing a level immediately.</summary>
            public static int GetHeroPassLevelUpgradeCost(int level) => 20 * level + 500;

            /// <summary>Returns the line for a perk, or null if there is nothing to show.</summary>
            private static string? PerkLine(HeroPassDefinition pass, string perk, string label) => perk switch
            {
                nameof(pass.WeeklyFreeLegendaryChestBonus) when pass.WeeklyFreeLegendaryChestBonus < 1 => null,
                nameof(pass.WeeklyFreeLegendaryChestBonus) => OnOneLine($"{pass.WeeklyFreeLegendaryChestBonus}", label),
                nameof(pass.DailyFreeEpicChestBonus) when pass.DailyFreeEpicChestBonus < 1 => null,
                nameof(pass.DailyFreeEpicChestBonus) => OnOneLine($"{pass.DailyFreeEpicChestBonus}", label),
                nameof(pass.DailyFreeBasicChestBonus) => OnOneLine($"{pass.DailyFreeBasicChestBonus}", label),
                nameof(pass.DailyGemReward) => OnOneLine($"{pass.DailyGemReward}", label),
                nameof(pass.DailyGoldReward) => OnOneLine($"{pass.DailyGoldReward}", label),
                nameof(pass.XpBonus) => OnOneLine($"{pass.XpBonus}%", label),
                nameof(pass.LuckBonus) => OnOneLine($"{pass.LuckBonus}%", label),
                nameof(pass.InventorySlots) => OnTwoLines($"{pass.InventorySlots}", label),
                nameof(pass.EternalRiftEntry) => OnOneLine($"{pass.EternalRiftEntry}", label),
                nameof(pass.LoyaltyBonus) => OnTwoLines($"{pass.LoyaltyBonus}%", label),
                nameof(pass.AfkTime) => OnTwoLines(ST.FormatSecondsNoZero(pass.AfkTime), label),
                nameof(pass.NoAdsAtAll) => IfIncluded(pass.NoAdsAtAll, label),
                nameof(pass.AutoSalvage) => IfIncluded(pass.AutoSalvage, label),
                nameof(pass.DoubleRiftSpeed) => IfIncluded(pass.DoubleRiftSpeed, label),
                nameof(pass.RelicXpBuff) => OnTwoLines($"{pass.RelicXpBuff}%", label),
                _ => null,
            };

            private static string OnOneLine(string amount, string label) => $"<color=green>+{amount}</color> {label}";

            private static string OnTwoLines(string amount, string label) => $"<color=green>+{amount}</color><br>{label}";

            private static string? IfIncluded(bool isIncluded, string label) =>
                isIncluded ? $"{label} <br><color=green>{ST.Text("included")}</color>" : null;
        }
    }
}

/// <summary>
/// The perks of a paid pass. If the player has both passes, their perks add up. Those in <see cref="PassPerks.FreeForEveryone"/> have no effect.
/// </summary>
public sealed class HeroPassDefinition
{
    // Additional free chests in the shop.
    public int WeeklyFreeLegendaryChestBonus { get; set; }
    public int DailyFreeEpicChestBonus { get; set; }
    public int DailyFreeBasicChestBonus { get; set; }

    // Granted once per day (server time).
    public int DailyGemReward { get; set; }
    public int DailyGoldReward { get; set; }

    // Added to the hero's stats, in percentage points.
    public float XpBonus { get; set; }
    public float LuckBonus { get; set; }

    public int InventorySlots { get; set; }
    public int EternalRiftEntry { get; set; }

    /// <summary>Increase of the loyalty points from missions, in percent.</summary>
    public float LoyaltyBonus { get; set; }

    /// <summary>Additional seconds until a hero who doesn't move counts as inactive.</summary>
    public int AfkTime { get; set; }

    public bool NoAdsAtAll { get; set; }
    public bool AutoSalvage { get; set; }
    public bool DoubleRiftSpeed { get; set; }

    /// <summary>Increase of the experience that relics gain, in percent.</summary>
    public float RelicXpBuff { get; set; }
}
