namespace Game;

/// <summary>
/// The game's balance: formulas as methods of this class, tables in nested classes. Changing the precision or rounding of a formula changes its results.
/// Don't modify the objects that methods return, because they are shared.
/// </summary>
public static partial class GameProgressConfig
{
    // Added to the luck and experience multipliers of all worlds. The debug values are unused.
    public const float GlobalLuckBoost = 0;
    public const float GlobalXpBoost = 0;
    public const float DEBUG_GlobalLuckBoost = 0;
    public const float DEBUG_GlobalXpBoost = 0;
    public const float DEBUG_GlobalEnemyHPBoost = 0;

    // Factors by world number, starting at 1. Higher worlds use the last value.
    public static readonly float[] WorldLevelChanceMultipliers = [1, 1.1f, 1.25f, 1.5f];
    public static readonly float[] WorldLevelXPMultipliers = [1, 5, 10, 22];
    public static readonly float[] WorldLevelGoldDropBoost = [1, 1.5f, 2, 2];
    public static readonly float[] WorldLevelBossHpBoost = [1, 1.5f, 2, 2];

    private const int XpCurveEndsAtLevel = 200;

    private static GameplayManager Hub => ST.GameplayManager;

    /// <summary>Returns the experience needed to complete a hero level or a weapon mastery level.</summary>
    public static float CalculateRequiredXPForNextLevel(int currentLevel)
    {
        int exponent = Math.Clamp(currentLevel, 0, XpCurveEndsAtLevel) - 1;
        float required = (float)(600 * Math.Pow(1.068f, exponent));
        return currentLevel < XpCurveEndsAtLevel
            ? required
            : required + ST.Percent(required, currentLevel - (XpCurveEndsAtLevel - 1) + 2.5f);
    }

    public static int CalculateXPReward(
        int playerLevel, int contentLevel, RewardingContentType contentType, float playerXpBoostStat, int worldLevel)
    {
        int xp = (int)(GetGlobalXpMultiplier(worldLevel) * GetRewards(contentType).Xp);
        xp = (int)(xp + ST.Percent(xp, playerXpBoostStat));
        xp = (int)(xp * LevelDifferenceFactor(contentLevel - playerLevel, contentType));
        if (contentType != RewardingContentType.Quest)
            return xp;
        xp += (int)(0.1f * Hub.playerLevelController.RequiredXpForNextLevel());
        return playerLevel >= 200 ? xp * 2 : xp;
    }

    public static int CalculateMasteryXPReward(
        int playerMasteryLevel, int playerCharLevel, int contentLevel, RewardingContentType contentType, float playerXpBoostStat,
        int worldLevel) =>
        (int)(CalculateXPReward(playerMasteryLevel, contentLevel, contentType, playerXpBoostStat, worldLevel)
            * PlayerLevelingSettings.PlayerLevelToMasteryLevelRatio * PlayerLevelingSettings.PlayerMasteryXpMultiplier);

    /// <summary>Returns the factor for experience. The world number only matters in the open world.</summary>
    public static float GetGlobalXpMultiplier(int worldLevel) =>
        ForWorldLevel(WorldLevelXPMultipliers, Hub.gameMode == GameMode.OpenWorld ? worldLevel : 1) + GlobalXpBoost;

    public static float GetWorldLevelGoldMultiplier(int worldLevel) => ForWorldLevel(WorldLevelGoldDropBoost, worldLevel);

    public static float GetGlobalLuckMultiplier(int worldLevel) => ForWorldLevel(WorldLevelChanceMultipliers, worldLevel) + GlobalLuckBoost;

    public static float CalculateMobHp(EnemyGenericType type, int level)
    {
        var mode = Hub.ActiveMode;
        bool isBoss = type == EnemyGenericType.BossMob;
        if (isBoss && mode?.BossHealth is { } exact)
            return exact;
        float hp = BaseMobHp(type, level);
        if (mode is not null)
            hp = mode.EnemyHealth(type, hp);
        else if (isBoss && Hub.gameMode == GameMode.OpenWorld)
            hp *= ForWorldLevel(WorldLevelBossHpBoost, Hub.GetWorldLevel());
        return hp * EnemySettings.GlobalMobHpMultiplier - 1;
    }

    public static float CalculateMobDamage(EnemyGenericType type, int level)
    {
        float multiplier = type switch
        {
            EnemyGenericType.BossMob => EnemySettings.Boss_Damage_Multiplier,
            EnemyGenericType.EliteMob => EnemySettings.Elite_Damage_Multiplier,
            _ => 1,
        };
        return (float)(multiplier * Math.Pow(level / EnemySettings.Divisor, EnemySettings.ExponentDamage) + 1);
    }

    /// <summary>Returns the experience that the hero gets for completing a rift level. A heroic level counts as a much higher normal level.</summary>
    public static float GetEternalRiftXpReward(int riftLevel, int playerLevel, bool heroic)
    {
        if (heroic)
            riftLevel += EternalRiftSettings.heroicEquivalentNormalLevelOffset;
        float bonus = riftLevel % EternalRiftSettings.everyHardLevel == 0 ? 1.3f
            : riftLevel % EternalRiftSettings.everyMediumLevel == 0 ? 1.1f
            : 1;
        float xp = (float)Math.Round((double)(CalculateRequiredXPForNextLevel(riftLevel) / EternalRiftSettings.xpConvertScaling * bonus / 5)) * 5;
        float max = ST.Percent(Hub.playerLevelController.RequiredXpForNextLevel(), playerLevel < 150 ? EternalRiftSettings.maxXpRewardPercent : 5);
        xp = MathF.Max(0, MathF.Min(xp, max));
        xp += riftLevel / 5f * (xp / 100);
        if (heroic)
            xp *= 2;
        return playerLevel switch
        {
            < 200 => xp,
            < 225 => xp * 0.5f,
            _ => xp * (0.5f * 0.75f),
        };
    }

    public static int GetEternalRiftPowerCoreDropAmountForLevel(int level, bool heroic)
    {
        float cores = EternalRiftSettings.basePowerCoreAmount;
        int steps = (level - EternalRiftSettings.powerCoreDropAfterLevel) / EternalRiftSettings.powerCoreAmountIncreasePerXLevel;
        for (int i = 0; i < steps; i++)
            cores *= EternalRiftSettings.powerCoreAmountIncreasePercentage;
        return (int)Math.Clamp(heroic ? cores * 2 : cores, 0, 2000);
    }

    /// <summary>Returns the experience that a relic gets when the hero defeats a boss. Without overrides, the current level and difficulty are used.</summary>
    public static int CalculateRelicXp(GameMode gameplayManagerGameMode, int? levelOverride = null, bool? heroicModeOverride = null)
    {
        float xp = gameplayManagerGameMode == GameMode.OpenWorld
            ? RelicSettings.relicPerBossXp * (1 + 2 * (levelOverride ?? Hub.GetWorldLevel()))
            : Hub.ModeOf(gameplayManagerGameMode)?.RelicXp(levelOverride, heroicModeOverride) ?? 0;
        return (int)Math.Round((double)(xp + ST.Percent(xp, PassPerks.Sum(static pass => pass.RelicXpBuff))));
    }

    private static float ForWorldLevel(float[] table, int worldLevel) => table[Math.Min(worldLevel, table.Length) - 1];

    /// <summary>
    /// Returns a factor for experience: above 1 for content above the hero's level, below 1 for content below it. For bosses it is at least 0.5.
    /// </summary>
    private static float LevelDifferenceFactor(int levelsAbovePlayer, RewardingContentType contentType)
    {
        var (min, max) = (Rewards.ContentLevelDifferenceXPMultiplierMinMax.X, Rewards.ContentLevelDifferenceXPMultiplierMinMax.Y);
        float factor = levelsAbovePlayer switch
        {
            > Rewards.ContentLevelDifferenceXPMultiplierMaxLevelDifference => max,
            < -Rewards.ContentLevelDifferenceXPMultiplierMaxLevelDifference => min,
            _ => 1 + Rewards.ContentLevelDifferenceXPMultiplierDifferencePerLevel * levelsAbovePlayer,
        };
        return Math.Clamp(factor, contentType == RewardingContentType.Boss ? 0.5f : min, max);
    }

    internal static float BaseMobHp(EnemyGenericType type, int level)
    {
        var (multiplier, addition) = type switch
        {
            EnemyGenericType.EliteMob => (EnemySettings.Elite_HP_Multiplier, 0f),
            EnemyGenericType.BossMob => (EnemySettings.Boss_HP_Multiplier, EnemySettings.Boss_FlatHp_Addition),
            EnemyGenericType.LootGoblin => (EnemySettings.LootGoblin_HP_Multiplier, 0f),
            _ => (1f, 0f),
        };
        float exponent = EnemySettings.ExponentHp - MathF.Max((70 - level) / 100f, 0) * EnemySettings.ExponentHp;
        float growth = EnemySettings.HpGrowthMultiplier - MathF.Max(EnemySettings.HpGrowthMultiplier - level, 0);
        float levelHp = (float)(Math.Pow(level / EnemySettings.Divisor, exponent) * growth);
        return addition + multiplier * (levelHp + EnemySettings.BaseHp) + level * level;
    }
}
