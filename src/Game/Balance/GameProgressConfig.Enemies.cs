namespace Game;

public static partial class GameProgressConfig
{
    public static class EnemySettings
    {
        public const float GlobalMobHpMultiplier = 0.95f;

        /// <summary>Not used by the game.</summary>
        public const float GlobalMobDamageMultiplier = 1;
        public const float HpGrowthMultiplier = 150;
        public const float BaseHp = 30;

        /// <summary>Not used by the game.</summary>
        public const float BaseDamage = 1;
        public const float ExponentHp = 3.55f;
        public const float ExponentDamage = 2.55f;
        public const float Divisor = 5;

        public const float Tough_HP_Multiplier = 1.2f;
        public const float Tough_Damage_Multiplier = 1.2f;
        public const float Elite_HP_Multiplier = 5;
        public const float Elite_Damage_Multiplier = 3;
        public const float Boss_HP_Multiplier = 24;
        public const float Boss_Damage_Multiplier = 6;
        public const float Boss_FlatHp_Addition = 30000;
        public const float Boss_EternalRiftHp_Multiplier = 6;
        public const float Boss_EternalRiftHp_Cumulative = 7500;

        public const float LootGoblin_HP_Multiplier = 2;
        public const float LootGoblin_HP_LevelMultiplier = 1.2f;

        /// <summary>Seconds from the start of the game until loot goblins can appear.</summary>
        public const float LootGoblin_MinTimePassedSince_StartUp = 60;

        /// <summary>Minimum number of seconds between two loot goblins.</summary>
        public const float LootGoblin_MinTimePassedSince_NextGoblin = 30;

        public const int Max_LootGoblin_SpawnDaily = 5;
        public const int Min_PlayerLevelFor_LootGoblin = 80;
    }

    public static class StatScaling
    {
        /// <summary>Amount of armor that halves the damage taken.</summary>
        public const float fiftyPercentArmorReductionThreshold = 90;

        /// <summary>Amount of negative armor that doubles the damage taken.</summary>
        public const float fiftyPercentDamageIncreaseThresholdOnMinusArmor = 100;
    }
}
