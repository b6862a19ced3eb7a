using static Protocol.CurrencyType;

namespace Game;

public partial class BossTowerController
{
    /// <summary>Rules for the levels of the tower. All players get the same fights, which depend only on the level and, for the anomaly, on the day.</summary>
    public static class BossTowerFeatureSettings
    {
        public const int BaseExtraTheTowerDailyEntryPrice = 2000;
        public const float bossTowerTimeLimitInSeconds = 300, bossTowerTimeExtensionInSeconds = 60;
        public const int extensionGemCost = 1500, reviveGemCost = 2000;
        public const int dailyFreeEntries = 4, dailyExtraEntries = 6;
        public const int extraBossTowerBossDamageCost = 1000, dailyFreeBossTowerBossDamage = 1;
        public const float BossTowerDamageBoostAmount = 5;
        public const int extraBossTowerSpeedBoostCost = 500, dailyFreeBossTowerSpeedBoost = 1;
        public const float BossTowerSpeedBoostAmount = 20;

        private const int GoldPerLevel = 20_000;
        private const int FortifiedEvery = 10;
        private const int FirstAnomaly = 30;
        private const float FightMinutes = 5;
        private const float HealthStep = 5e12f;
        private const double HealthGrowth = 1.01;

        /// <summary>
        /// Bosses in the order in which they take turns, each with the first tower level and the first guild raid level at which it can appear.
        /// </summary>
        private static readonly (EnemyType Boss, int Tower, int Raid)[] bossPool =
        [
            (EnemyType.BossElderDragon, 0, 0), (EnemyType.BossMoltenLord, 0, 0), (EnemyType.BossSwampHound, 0, 0), (EnemyType.BossWargoth, 0, 0),
            (EnemyType.BossRezizozu, 20, 10), (EnemyType.BossGravemaw, 20, 10), (EnemyType.BossZozivoda, 40, 20), (EnemyType.BossThornvyr, 40, 20),
            (EnemyType.BossGlaciron, 80, 40), (EnemyType.BossTheCage, 80, 40),
        ];

        private static readonly CurrencyType[] firstTimeColumns = [AugmentStone, LegendaryTreasureKey, RareTreasureKey, EpicTreasureKey, Gem];

        /// <summary>
        /// Amounts of the currencies in <see cref="firstTimeColumns"/>. There is one row for every ten levels. The last one also applies to all higher levels.
        /// </summary>
        private static readonly int[][] firstTimeClearRewards =
        [
            [0, 0, 2, 0, 200], [0, 0, 0, 1, 300], [0, 0, 2, 2, 500], [0, 1, 0, 1, 750], [0, 1, 0, 2, 1000], [1, 1, 0, 2, 1250], [1, 1, 0, 3, 1500],
            [1, 2, 0, 0, 1750], [1, 2, 0, 1, 2000], [1, 2, 0, 2, 2250], [1, 2, 0, 2, 2350], [2, 2, 0, 2, 2450], [2, 2, 0, 3, 2550], [2, 2, 0, 3, 2650],
            [2, 2, 0, 3, 2750], [2, 2, 0, 3, 3000],
        ];

        private static readonly CurrencyType[] defaultColumns =
            [AugmentShard, ForgingDust, WeaponUpgradeScroll, ArmorUpgradeScroll, TrinketUpgradeScroll, JewelryUpgradeScroll, FollowerUpgradeScroll];

        /// <summary>Amounts of the currencies in <see cref="defaultColumns"/>, with one row for every ten levels.</summary>
        private static readonly int[][] defaultRewards =
        [
            [0, 100, 25, 50, 40, 40, 40], [10, 200, 59, 75, 65, 65, 65], [20, 300, 70, 150, 100, 100, 100], [25, 400, 100, 200, 150, 150, 150],
            [30, 500, 150, 250, 200, 200, 200], [35, 600, 200, 300, 250, 250, 250], [40, 700, 300, 400, 350, 350, 350], [45, 800, 400, 500, 450, 450, 450],
            [50, 900, 500, 600, 550, 550, 550], [60, 1000, 600, 700, 650, 650, 650], [70, 1100, 700, 800, 750, 750, 750], [80, 1200, 800, 900, 850, 850, 850],
            [90, 1300, 900, 1000, 950, 950, 950], [100, 1400, 1000, 1100, 1050, 1050, 1050], [110, 1500, 1100, 1200, 1150, 1150, 1150],
            [120, 1600, 1200, 1300, 1250, 1250, 1250],
        ];

        /// <summary>Highest level with rewards other than gold.</summary>
        private const int MaxRewardLevel = 999;

        /// <summary>Health of each level's boss, in millions per minute of the planned fight duration.</summary>
        private static readonly double[] bossHealthPerLevel =
        [
            0.075f, 0.2f, 25, 50, 100, 200, 300, 400, 450, 500,
            500, 600, 800, 900, 1000, 1200, 1500, 2000, 2300, 2430,
            3000, 5000, 7000, 9000, 11000, 13000, 15000, 17000, 19000, 20000,
            25000, 31250, 37500, 43750, 50000, 56250, 62500, 68750, 75000, 81250,
            87500, 93750, 100000, 106250, 112500, 118750, 125000, 131250, 137500, 143750,
            160000, 200000, 260000, 350000, 500000, 700000, 1000000, 1400000, 1800000, 2300000,
            2800000, 3400000, 4000000, 4700000, 5400000, 6200000, 7000000, 7900000, 9000000, 10300000,
            11700000, 13200000, 14800000, 16500000, 18300000, 20000000, 22000000, 24000000, 26000000, 28000000,
            30000000, 33000000, 36000000, 39000000, 42000000, 45000000, 48000000, 51000000, 54000000, 60000000,
            66000000, 72000000, 79000000, 86000000, 93000000, 101000000, 109000000, 117000000, 125000000, 133000000,
            140000000, 147000000, 154000000, 161000000, 168000000, 176000000, 184000000, 192000000, 201000000, 210000000,
            216000000, 223000000, 231000000, 238000000, 246000000, 254000000, 262000000, 271000000, 279000000, 288000000,
            295000000, 303000000, 310000000, 318000000, 326000000, 334000000, 343000000, 351000000, 360000000, 370000000,
            377000000, 384000000, 392000000, 400000000, 408000000, 417000000, 426000000, 435000000, 444000000, 453000000,
            461000000, 469000000, 477000000, 485000000, 493000000, 502000000, 511000000, 520000000, 530000000, 540000000,
            547000000, 555000000, 564000000, 572000000, 581000000, 590000000, 599000000, 609000000, 618000000, 628000000,
            636000000, 645000000, 653000000, 662000000, 671000000, 680000000, 690000000, 700000000, 710000000, 720000000,
        ];

        // In these methods, levels start from 0. Only the methods for rewards expect the level that the player sees, which starts from 1.

        public static BossTowerLevelSetup GetBossTowerLevelSetupFor(int level)
        {
            var setUp = new BossTowerLevelSetup
            {
                level = level,
                bossType = GetBossType(level, clanRaid: false),
                affixes = GetAffixesForLevel(level),
                anomalies = GetAnomaliesForLevel(level),
            };
            // The Cage never gets the beam pillar. The orbs replace it.
            if (setUp.bossType == EnemyType.BossTheCage && setUp.anomalies?.Remove(AnomalyType.BeamPillar) == true)
                setUp.anomalies.Add(AnomalyType.OrbRush);
            return setUp;
        }

        /// <summary>Not used by the game.</summary>
        public static int GetUnlockLevel(EnemyType boss, bool clanRaid) => Array.Find(bossPool, entry => entry.Boss == boss) is var entry && clanRaid
            ? entry.Raid
            : entry.Tower;

        public static EnemyType[] GetBossPoolForLevel(int level, bool reduced) =>
            [.. bossPool.Where(entry => (reduced ? entry.Raid : entry.Tower) <= level + 1).Select(static entry => entry.Boss)];

        /// <param name="level">Level, starting from 0.</param>
        public static EnemyType GetBossType(int level, bool clanRaid)
        {
            var pool = GetBossPoolForLevel(level, clanRaid);
            return pool[level % pool.Length];
        }

        public static int GetBossLevelForLevel(int level) => level * 20 + 50;

        /// <summary>Returns the boss's health. Above the last level of the table, it increases by 1% per level and is rounded.</summary>
        public static float GetBossHealthForLevel(int level)
        {
            int last = bossHealthPerLevel.Length - 1;
            float minute = (float)(bossHealthPerLevel[Math.Min(level, last)] * 1e6);
            if (level > last)
                minute = (float)(Math.Round(Math.Pow(HealthGrowth, level - last) * minute / HealthStep) * HealthStep);
            return minute * FightMinutes;
        }

        /// <summary>
        /// Returns the boss's additional armor. The first boss has little health for a hero at this point of the story, so armor has to prolong his fight.
        /// </summary>
        public static float GetBossArmorForLevel(int level) => level == 0 ? 400 : 0;

        /// <summary>
        /// Returns the factor for the boss's damage, and the number of health globes that appear whenever he has lost a quarter of his health. With full
        /// damage, the first boss would kill the hero in five hits.
        /// </summary>
        public static (float Damage, int Globes) GetBossDamageFactorForLevel(int level) => level == 0 ? (0.65f, 1) : (1, 0);

        public static int GetAffixCountForLevel(int level) => level switch { < 10 => 0, < 30 => 1, < 60 => 2, _ => 3 };

        public static List<AffixController.AffixType>? GetAffixesForLevel(int level)
        {
            // The same seed gives the same numbers on every device.
            var random = new Random(level);
            var pool = AffixController.GetAllAffixes(AffixController.AffixType.Fortified);
            var affixes = new List<AffixController.AffixType>();
            for (int i = GetAffixCountForLevel(level); i > 0; i--)
            {
                int drawn = random.Next(pool.Count);
                affixes.Add(pool[drawn]);
                pool.RemoveAt(drawn);
            }
            if ((level + 1) % FortifiedEvery == 0)
                affixes.Add(AffixController.AffixType.Fortified);
            return affixes.Count > 0 ? affixes : null;
        }

        public static List<AnomalyType>? GetAnomaliesForLevel(int level)
        {
            if (level < FirstAnomaly)
                return null;
            var anomalies = Enum.GetValues<AnomalyType>();
            return [anomalies[new Random(SeededGenerator.DayHash(ZavikTimeManager.ServerTime) ^ level).Next(anomalies.Length)]];
        }

        public static OrderedDictionary<CurrencyType, int> GetFirstTimeClearRewardsForLevel(int level)
        {
            var rewards = Rewards(level, firstTimeClearRewards, firstTimeColumns);
            rewards[Gold] *= 2;
            if (level is >= 10 and < 50 && level % 2 == 0)
                rewards[AugmentStone] = rewards.GetValueOrDefault(AugmentStone) + 1;
            return rewards;
        }

        public static OrderedDictionary<CurrencyType, int> GetDefaultRewardsForLevel(int level) => Rewards(level, defaultRewards, defaultColumns);

        private static OrderedDictionary<CurrencyType, int> Rewards(int level, int[][] rows, CurrencyType[] columns)
        {
            var rewards = new OrderedDictionary<CurrencyType, int>();
            var row = rows[Math.Min(level / 10, rows.Length - 1)];
            for (int i = 0; i < row.Length && level <= MaxRewardLevel; i++)
                if (row[i] > 0)
                    rewards.Add(columns[i], row[i]);
            rewards[Gold] = level * GoldPerLevel;
            return rewards;
        }
    }

    /// <summary>The boss, affixes and anomalies of a level.</summary>
    public class BossTowerLevelSetup
    {
        /// <summary>Level, starting from 0.</summary>
        public int level;

        public EnemyType bossType;
        public List<AffixController.AffixType>? affixes;
        public List<AnomalyType>? anomalies;
    }

    /// <summary>
    /// Returns the score for the leaderboard: 100 points for every level below this one, and up to 100 for this one. These decrease to 0 within six minutes.
    /// </summary>
    public int CalculateScore()
    {
        float low = (currentLevelSetup?.level ?? 0) * 100, high = low + 100;
        return (int)(high + (low - high) * Math.Clamp(elapsedSeconds / 360f, 0, 1));
    }
}
