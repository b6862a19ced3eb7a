using System.Numerics;

namespace Game;

public static partial class GameProgressConfig
{
    public static class GuildSettings
    {
        public const int guildNameLengthMin = CreateGuildData.MinNameLength;
        public const int guildNameLengthMax = CreateGuildData.MaxNameLength;
        public const int guildTagLengthMin = CreateGuildData.MinTagLength;
        public const int guildTagLengthMax = CreateGuildData.MaxTagLength;
        public const int guildDescriptionLengthMax = CreateGuildData.MaxDescriptionLength;
        public const int guildCreationCost = 20_000;
        public const int maxGuildLevel = GuildProgressData.MaxLevel;
        public const int requiredPlayerLevelForPathOfGrowthMultiplier = 3;
        public const float guildBoostMultiplier = 2;

        /// <summary>Calculates the boss for a raid level, which starts at 1. All members get the same result.</summary>
        public static class BossCalculator
        {
            // Not used by the game.
            public const int CalculateForMemberCount = 18;
            public const double TimeInSeconds = 60;

            /// <summary>Relative growth per level after the end of the tables, for example 0.05 for 5%.</summary>
            public const double GrowthRate = 0.065;

            /// <summary>Lowest raid level at which the boss has two affixes.</summary>
            public const int affixLevel_2 = 10;

            public static readonly int[] StaticBossLevels =
                [100, 150, 200, 250, 300, 350, 400, 450, 500, 600, 700, 800, 900, 1000, 1050, 1100, 1150, 1200, 1250, 1300];

            /// <summary>Not used by the game.</summary>
            public static readonly double[] StaticDps =
            [
                9_000_000, 12_000_000, 15_000_000, 20_000_000, 23_000_000, 30_000_000, 40_000_000, 50_000_000, 70_000_000, 100_000_000,
                150_000_000, 200_000_000, 400_000_000, 700_000_000, 1_000_000_000, 2_000_000_000, 4_000_000_000, 6_000_000_000,
                8_000_000_000, 10_000_000_000,
            ];

            /// <summary>Not used by the game.</summary>
            public static readonly double[] StaticSuggestedPower =
            [
                20_000, 25_000, 30_000, 40_000, 45_000, 60_000, 80_000, 100_000, 140_000, 200_000, 300_000, 400_000, 800_000, 1_400_000,
                2_000_000, 4_000_000, 8_000_000, 12_000_000, 16_000_000, 20_000_000,
            ];

            /// <summary>Not used by the game.</summary>
            public static readonly EnemyType[] clanBossRotation =
            [
                EnemyType.BossSwampHound, EnemyType.BossElderDragon, EnemyType.BossMoltenLord, EnemyType.BossWargoth,
                EnemyType.BossRezizozu, EnemyType.BossZozivoda, EnemyType.BossGravemaw, EnemyType.BossThornvyr, EnemyType.BossGlaciron,
                EnemyType.BossTheCage,
            ];

            public static Vector3 GetPlayerSpawnPos => new(8, 0, -10);

            public static Vector3 GetBossSpawnPos => new(-3.4f, 0, 4.2f);

            public static int GetBossLevel(int level) =>
                level <= StaticBossLevels.Length ? StaticBossLevels[level - 1] : (int)(Growth(level) * StaticBossLevels[^1]);

            public static EnemyType GetClanBossType(int level) =>
                BossTowerController.BossTowerFeatureSettings.GetBossType(level - 1, clanRaid: true);

            public static List<AffixController.AffixType> GetAffixesForLevel(int level) =>
                DrawAffixes(level, level < affixLevel_2 ? 1 : 2);

            /// <summary>Not used by the game.</summary>
            public static double GetAverageDps(int level) => FromTable(StaticDps, level);

            /// <summary>Not used by the game.</summary>
            public static float GetBossHealth(int level) => (float)(GetAverageDps(level) * CalculateForMemberCount * TimeInSeconds);

            /// <summary>Not used by the game.</summary>
            public static double GetSuggestedPower(int level) => FromTable(StaticSuggestedPower, level);

            private static double FromTable(double[] table, int level) =>
                level <= table.Length ? table[level - 1] : table[^1] * Growth(level);

            private static double Growth(int level) => Math.Pow(1 + GrowthRate, level - StaticBossLevels.Length);
        }
    }

    /// <summary>Returns a number of different affixes. The same seed always returns the same ones.</summary>
    private static List<AffixController.AffixType> DrawAffixes(int seed, int count)
    {
        var generator = new SeededGenerator(seed);
        var all = Enum.GetValues<AffixController.AffixType>();
        List<AffixController.AffixType> drawn = [];
        while (drawn.Count < count)
        {
            var affix = all[generator.Next(all.Length)];
            if (!drawn.Contains(affix))
                drawn.Add(affix);
        }
        return drawn;
    }
}
