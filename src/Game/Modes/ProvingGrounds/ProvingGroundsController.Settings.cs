using static Protocol.EnemyType;

namespace Game;

public partial class ProvingGroundsController
{
    /// <summary>Rules for the proving grounds.</summary>
    public static class ProvingGroundsFeatureSettings
    {
        public const int dailyEntries = 3, passExtraEntryAmount = 1, randomAffixCount = 2;

        public const CurrencyType rewardCurrencyType = CurrencyType.SoulGem;
        public const int rewardPerWave = 10, passSoulGemBonusPercent = 50, heroicModeSoulGemBonus = 20;

        public const float heroicModeEnemyHpIncreasePercent = 20, eliteEnemyHPPercent = 60, allMobHpPercentAddition = 25,
            enemyDamageIncreasePercentPerWave = 0.2f;

        // Durations in seconds.
        public const float timeLimitInSeconds = 180, comboDecayTime = 1.75f, enemySpawnTimer = 0.35f, enemyFillTimer = 0.35f;

        // Kills in a combo for each skipped wave, kills after which the combo is shown, and kills needed to clear a wave.
        public const int waveSkipPerCombo = 50, comboStartShowingThreshold = 25, perWaveKillTargetCount = 550;

        public const int checkPointPerWave = 10, maxConcurrentEnemyCount = 40, maxSpawnEnemyClamp = 8;
        public const int baseEnemyLevel = 30, enemyLevelPerWave = 10;

        /// <summary>Enemies by wave. The last row is followed by the first one again. Enemies that are listed twice appear twice as often.</summary>
        public static readonly EnemyType[][] enemySetUpForWaves =
        [
            [Bud, Blooom, Blossom],
            [Bomb, FrostBomb],
            [Scorpion, ScorpionKing, MiniBossScorpionKing],
            [Wolf, Wolf, Werewolf, MiniBossWerewolf],
            [GolemEarth, GolemFire, GolemIce, MiniBossEarthGolem],
            [Snakelet, Snake, SnakeNaga, SnakeKing],
            [Gloom, Grim, Grim, Wraith, Reaper],
            [Cacti, Cactus, Cactoss, Cactuar],
            [Gazy, Gazer, Gazmos, Gazmoth],
            [Creep, Creeper, Creepster, Creepking],
            [Stump, Treant, ElderEnt, AncientEnt],
            [Wormling, Earthworm, BigWorm, WormQueen],
            [Spiderling, Spider, Arachne, Arachnid],
            [Soul, Haunt, Spirit, Specter],
            [Impy, Demon, Demon, Devil, ImpLord],
            [Horrling, Horror, Shadow, ShadowKing],
            [Spook, Ghost, Phantom, EnemyType.Shade],
            [DragonInferno, DragonInferno, DragonInfernoSnow, MiniBossDragonInferno],
            [EnemyType.Skeleton, SkeletonGiant, SkeletonMage, SkeletonWizard],
        ];

        private static ProvingGroundsData Record => ST.SaveManager.playerProgressData.provingGroundsData;

        public static int GetMaxDailyAttempts() => Record.provingGroundsPassActive ? dailyEntries + passExtraEntryAmount : dailyEntries;

        public static int GetEnemyLevelForWave(int waveIndex) => baseEnemyLevel + enemyLevelPerWave * waveIndex;

        /// <summary>
        /// Returns the factor for the damage of enemies. It is lower before the first checkpoint, because new players would otherwise be overwhelmed.
        /// </summary>
        public static float GetDamageFactorForWave(int waveIndex) => MathF.Min(1, 0.1f + 0.9f * waveIndex / checkPointPerWave);

        public static EnemyType GetRandomEnemyTypeForWave(int waveIndex) => Rng.Pick(enemySetUpForWaves[waveIndex % enemySetUpForWaves.Length]);

        public static List<EnemyType> GetAllEnemyTypesForLoading() => [.. enemySetUpForWaves.SelectMany(static row => row)];

        public static long CalculateRewardPerWave()
        {
            long reward = rewardPerWave;
            if (Record.provingGroundsPassActive)
                reward += ST.Percent(reward, passSoulGemBonusPercent);
            return Record.IsHeroicModeActive() ? reward + ST.Percent(reward, heroicModeSoulGemBonus) : reward;
        }

        public static long CalculateTotalRewardForWave(int wave) => CalculateRewardPerWave() * wave;

        /// <summary>Returns how many waves the hero advances when he clears one.</summary>
        public static int GetAdvance(int combo) => combo < comboStartShowingThreshold ? 1 : Math.Max(1, combo / waveSkipPerCombo);

        /// <summary>Returns whether the player has entries left or can claim a free pack.</summary>
        public static bool ShouldShowRedBadge() =>
            ST.SaveManager.playerProgressData.GetUsedLimit(LimitedUseageContent.ProvingGroundsDailyEntries) < GetMaxDailyAttempts() || IsFreePackWaiting;

        public static bool IsFreePackWaiting =>
            ST.GameplayManager.extraShopController.OrNull()?.AnyFreePacksAvailableForClaim(ExtraShopType.ProvingGroundsShop) == true;
    }
}
