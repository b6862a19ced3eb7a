namespace Game;

public static partial class GameProgressConfig
{
    public static class EternalRiftSettings
    {
        // Rank, refinement and chance of the unique items that bosses of heroic runs drop.
        public const ItemRank heroicUniqueDropItemRank = ItemRank.Ascended;
        public const ItemRefinementQuality heroicUniqueDropRefinement = ItemRefinementQuality.Normal;
        public const float heroicUniqueBaseDropChance = 0.0055f;
        public const int heroicUniqueDropChancePerXLevel = 50;
        public const float heroicUniqueDropChancePerXLevels = 0.003f;
        public const float heroicUniqueDropMaxChance = 0.08f;

        // Levels divisible by `everyHardLevel` are hard. Others are medium if they are divisible by `everyMediumLevel`.
        public const int baseEnemyLevel = 10;
        public const int dailyFreeRifts = 10;

        /// <summary>Not used by the game.</summary>
        public const int resetEveryDay = 1;
        public const int everyHardLevel = 10;
        public const int everyMediumLevel = 5;
        public const int changeEnvironmentEveryLevel = 10;
        public const int minLevelForViewLeaderboard = 60;
        public const int maxHigherLevelCanBeSeen = 100;
        public const int reviveGemCostAfterFree = 300;

        // How the experience for completing a level is calculated. The first three values aren't used by the game.
        public const float completedLevelReducedXpRewardMultiplier = 1;
        public const float hardLevelXpBonus = 0.3f;
        public const float mediumLevelXpBonus = 0.1f;
        public const float xpConvertScaling = 3;
        public const float maxXpRewardPercent = 10;

        public const float normalMobLootDropChanceDuringEternalRift = 0.4f;
        public const float itemNormalRefinementDropChance = 0.02f;

        // Experience gems. They raise the hero's temporary level, which lasts until the end of the run. The chance of small gems isn't used by the game.
        public const float small_xp_gem_chance = 1;
        public const float medium_xp_gem_chance = 0.4f;
        public const float large_xp_gem_chance = 0.25f;
        public const float huge_xp_gem_chance = 0.125f;
        public const float massive_xp_gem_chance = 0.035f;
        public const float small_xp_gem_xp = 130;
        public const float medium_xp_gem_xp = 300;
        public const float large_xp_gem_xp = 650;
        public const float huge_xp_gem_xp = 1250;
        public const float massive_xp_gem_xp = 3200;
        public const float medium_xp_gem_start_after_temporary_level = 4;
        public const float large_xp_gem_start_after_temporary_level = 8;
        public const float huge_xp_gem_start_after_temporary_level = 15;
        public const float massive_xp_gem_start_after_temporary_level = 25;
        public const float baseXpRequiredToLevelUp = 2600;
        public const float cumulativeXpGrowthRate = 450;

        public const float crateSpawnInterval = 20;
        public const int maxActiveCrates = 5;
        public const int crateGoldAmount = 2_000;
        public const int crateDustAmount = 6;

        public const int powerCoreDropAfterLevel = 20;
        public const int basePowerCoreAmount = 25;
        public const int powerCoreAmountIncreasePerXLevel = 5;
        public const float powerCoreAmountIncreasePercentage = 1.1f;

        public const int goldBoostEveryXLevel = 10;
        public const int goldBoostSecondTierAtLevel = 250;
        public const float goldBoostPercentageUpFirstTier = 0.2f;
        public const float goldBoostPercentageUpSecondTier = 0.1f;
        public const float goldBoostMaxMultiplier = 7.5f;

        public const int maxLevelForSingleForgingDust = 150;
        public const int singleForgingDustPerLevel = 2;
        public const int maxLevelForReducedForgingDust = 826;
        public const int reducedForgingDustInterval = 3;
        public const int reducedForgingDustPerInterval = 1;

        // Vault floors. Durations and intervals are in seconds.
        public const float goldVaultChance = 0.0225f;
        public const float forgingDustVaultChance = 0.035f;
        public const float minTimePassedSince_NextVaultFloor = 60;
        public const int Max_VaultFloor_SpawnDaily = 5;
        public const int Min_PlayerLevelFor_VaultFloor = 40;
        public const int vaultFloorCrateCount = 20;
        public const int vaultFloorDuration = 30;
        public const float vaultFloorEnemySpawnInterval = 1;
        public const int vaultFloorMaxEnemyCount = 30;

        // Heroic runs. Durations are in seconds. The minimum level isn't used by the game.
        public const int minHeroicLevel = 1;
        public const int heroicEquivalentNormalLevelOffset = 130;
        public const float heroicRiftEnemyLevelMultiplier = 1.4f;
        public const int heroicLevelDuration = 240;
        public const int additionalDurationPerFloor = 60;
        public const int extensionSeconds = 60;
        public const int heroicExtensionGemCost = 1_000;
        public const int heroicReviveGemCost = 1_250;
        public const int heroicRewardMultiplier = 2;

        // Lowest levels with two affixes and with three affixes.
        public const int affixLevel_2 = 100;
        public const int affixLevel_3 = 250;

        public static float GetUniqueDropChanceFor(int level) => MathF.Min(
            level / heroicUniqueDropChancePerXLevel * heroicUniqueDropChancePerXLevels + heroicUniqueBaseDropChance,
            heroicUniqueDropMaxChance);

        /// <summary>Returns the affixes of a level. They are the same for all players.</summary>
        public static List<AffixController.AffixType> GetEternalRiftAffixesForLevel(int level) =>
            DrawAffixes(level, level < affixLevel_2 ? 1 : level < affixLevel_3 ? 2 : 3);

        public static int GetForgingDustRewardForLevel(int level, bool heroic)
        {
            level = Math.Min(level, maxLevelForReducedForgingDust);
            int dust = level <= maxLevelForSingleForgingDust
                ? level * singleForgingDustPerLevel
                : (level - maxLevelForSingleForgingDust) / reducedForgingDustInterval * reducedForgingDustPerInterval
                    + maxLevelForSingleForgingDust * singleForgingDustPerLevel;
            return heroic ? dust * heroicRewardMultiplier : dust;
        }

        /// <summary>Returns the percentage that a level adds to gold drops.</summary>
        public static float GetGoldBoostPercentForLevel(int level, bool heroic)
        {
            float boost = level < goldBoostSecondTierAtLevel
                ? level / goldBoostEveryXLevel * goldBoostPercentageUpFirstTier
                : (level - goldBoostSecondTierAtLevel) / goldBoostEveryXLevel * goldBoostPercentageUpSecondTier + 5;
            float percent = MathF.Min(boost, goldBoostMaxMultiplier) * 100 * (heroic ? heroicRewardMultiplier : 1);
            return (float)Math.Round((double)percent, 2, MidpointRounding.AwayFromZero);
        }

        public static float GetGoldVaultFloorChance(int level) => goldVaultChance;

        public static float GetForgingDustVaultFloorChance(int level) => forgingDustVaultChance;

        public static int GetVaultFloorDuration(int level) => vaultFloorDuration;

        public static int GetHeroicLevelDuration(int level) => heroicLevelDuration;
    }
}
