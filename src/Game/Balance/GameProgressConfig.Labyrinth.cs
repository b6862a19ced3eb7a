using System.Numerics;
using static Protocol.CurrencyType;

namespace Game;

public static partial class GameProgressConfig
{
    public static class LabyrinthSettings
    {
        /// <summary>Time limit in seconds.</summary>
        public const int labyrinthDuration = 600;

        public const int dailyFreeLabyrinth = 3;
        public const int BaseExtraLabyrinthDailyEntryPrice = 1_000;
        public const int nextLevelUnlockConditionAsCompletePreviousLevelTimes = 3;
        public const int reviveGemCostAfterFree = 300;
        public const int extensionGemCostAfterFree = 500;
        public const int extensionSeconds = 60;
        public const int extraLabyrinthRevealBossPositionCost = 1_000;
        public const int dailyFreeLabyrinthRevealBossPosition = 1;
        public const int extraLabyrinthSpeedBoostCost = 500;
        public const int dailyFreeLabyrinthSpeedBoost = 1;
        public const float labyrinthSpeedBoostAmount = 40;
        public const float labyrinthTreasureAppearChance = 0.6f;
        public const float labyrinthTreasureUpgradeToEpicChance = 0.175f;
        public const int maxNormalTreasures = 25;
        public const int maxNormalRewards = 35;
        public const int maxEpicTreasures = 5;
        public const int maxBigRewards = 15;
        public const int maxCrates = 15;

        private const int AffixSeed = 397;

        /// <summary>Data for each labyrinth level. Level 1 is the first environment.</summary>
        public static readonly Dictionary<LabyrinthEnvironment, LabyrinthLevelDefinition> labyrinthLevelDefinitions = new()
        {
            [LabyrinthEnvironment.Forest] = new(50, WeakCatalyst, 3, new(50, 55), 70, 2.5e7f, 0),
            [LabyrinthEnvironment.Desert] = new(60, NormalCatalyst, 2, new(70, 80), 100, 2e8f, 0),
            [LabyrinthEnvironment.Ice] = new(90, NormalCatalyst, 3, new(140, 160), 170, 1.55e9f, 0),
            [LabyrinthEnvironment.Lava] = new(120, SuperiorCatalyst, 2, new(250, 275), 310, 1.5e10f, 0),
            [LabyrinthEnvironment.Mystic] = new(140, ExceptionalCatalyst, 1, new(350, 375), 500, 8.5e10f, 0),
            [LabyrinthEnvironment.Canyon] = new(160, ExceptionalCatalyst, 2, new(700, 800), 800, 5e12f, 1),
            [LabyrinthEnvironment.Wasteland] = new(170, ExceptionalCatalyst, 3, new(1000, 1100), 1100, 1e13f, 1),
            [LabyrinthEnvironment.Clay] = new(180, ExceptionalCatalyst, 4, new(1400, 1500), 1500, 2.5e13f, 1),
            [LabyrinthEnvironment.Ruins] = new(190, ExceptionalCatalyst, 5, new(1900, 2000), 1750, 5e13f, 1),
            [LabyrinthEnvironment.Highlands] = new(200, ExceptionalCatalyst, 6, new(2400, 2500), 2000, 1e14f, 2),
        };

        public static readonly List<LabyrinthRewardSetup> bigRewards =
        [
            new(LesserLuckShard, 2, 1, 0.025f, multiplyByLevel: false, 1),
            new(GreaterLuckShard, 3, 1, 0.0175f, multiplyByLevel: false, 1),
            new(UltimateLuckShard, 4, 1, 0.015f, multiplyByLevel: false, 1),
            new(EpicTreasureKey, 3, 1, 0.026f, multiplyByLevel: false, 1),
            new(LegendaryTreasureKey, 5, 1, 0.01f, multiplyByLevel: false, 1),
            new(BeastSoul, 5, 1, 0.008f, multiplyByLevel: true, 1.5f),
            new(AugmentStone, 10, 1, 0.005f, multiplyByLevel: false, 1),
            new(Gem, 1, 8, 0.25f, multiplyByLevel: true, 1.25f),
            new(PowerCore, 1, 10, 0.3f, multiplyByLevel: true, 1.4f),
        ];

        public static readonly List<LabyrinthRewardSetup> smallRewards =
        [
            new(Gold, 1, 20_000, 0.075f, multiplyByLevel: true, 1.6f),
            new(Gem, 1, 4, 0.06f, multiplyByLevel: true, 1.1f),
            new(ForgingDust, 1, 20, 0.11f, multiplyByLevel: true, 1.5f),
            new(ArmorUpgradeScroll, 1, 20, 0.15f, multiplyByLevel: true, 1.5f),
            new(FollowerUpgradeScroll, 1, 20, 0.15f, multiplyByLevel: true, 1.5f),
            new(WeaponUpgradeScroll, 1, 20, 0.15f, multiplyByLevel: true, 1.5f),
            new(JewelryUpgradeScroll, 1, 20, 0.15f, multiplyByLevel: true, 1.5f),
            new(TrinketUpgradeScroll, 1, 20, 0.15f, multiplyByLevel: true, 1.5f),
            new(AugmentShard, 4, 1, 0.04f, multiplyByLevel: true, 1.3f),
        ];

        public static LabyrinthLevelDefinition GetLabyrinthLevelDefinition(LabyrinthEnvironment environment) =>
            labyrinthLevelDefinitions[environment];

        /// <param name="level">Starts at 0.</param>
        public static float GetLabyrinthLevelBossHp(int level) => GetLabyrinthLevelDefinition((LabyrinthEnvironment)level).bossHp;

        /// <param name="level">Starts at 1.</param>
        public static List<LabyrinthRewardSetup> GetPotentialRewardsForLevel(int level, bool isBig) =>
            (isBig ? bigRewards : smallRewards).FindAll(reward => reward.minLevel <= level);

        /// <summary>
        /// Returns a random reward with the amount for this level, or null if there is none. Only rewards whose chance is at least <paramref name="roll"/> are
        /// considered.
        /// </summary>
        /// <param name="level">Starts at 1.</param>
        /// <param name="roll">A random number between 0 and 1.</param>
        public static LabyrinthRewardSetup? GetLabyrinthReward(bool isBig, int level, float roll)
        {
            var candidates = GetPotentialRewardsForLevel(level, isBig).FindAll(reward => roll <= reward.chance);
            if (candidates.Count == 0)
                return null;
            var reward = Rng.Pick(candidates);
            return reward with { amount = reward.AmountAt(level) };
        }

        /// <summary>Returns today's affixes for a level, or null if it has none. They are the same for all players.</summary>
        /// <param name="level">Starts at 0.</param>
        public static List<AffixController.AffixType>? GetAffixesForLevel(int level)
        {
            int count = GetLabyrinthLevelDefinition((LabyrinthEnvironment)level).affixCount;
            if (count == 0)
                return null;
            var remaining = AffixController.GetAllAffixes(AffixController.AffixType.Fortified);
            var generator = new SeededGenerator(
                SeededGenerator.Hash(SeededGenerator.DayText(ZavikTimeManager.ServerTime)) ^ level ^ AffixSeed);
            List<AffixController.AffixType> drawn = [];
            while (drawn.Count < count && remaining.Count > 0)
            {
                int index = generator.Next(remaining.Count);
                drawn.Add(remaining[index]);
                remaining.RemoveAt(index);
            }
            return drawn;
        }
    }
}

/// <param name="requiredLevel">Hero level needed to enter.</param>
public sealed record LabyrinthLevelDefinition(
    int requiredLevel,
    CurrencyType specificCatalyst,
    int specificCatalystAmount,
    Vector2 enemyLevelRange,
    int bossLevel,
    float bossHp,
    int affixCount);

/// <param name="minLevel">First labyrinth level in which the reward can be found.</param>
/// <param name="multiplyByLevel">
/// Whether the amount is multiplied by <paramref name="levelMultiplier"/> for each level above <paramref name="minLevel"/>.
/// </param>
public sealed record LabyrinthRewardSetup(
    CurrencyType currencyType,
    int minLevel,
    int amount,
    float chance,
    bool multiplyByLevel,
    float levelMultiplier)
{
    public int AmountAt(int level) => multiplyByLevel ? (int)MathF.Ceiling(MathF.Pow(levelMultiplier, level - minLevel) * amount) : amount;
}
