namespace Game;

public static partial class GameProgressConfig
{
    public static class PlayerLevelingSettings
    {
        public const int maxPlayerLevel = 250;

        // Not used by the game.
        public const int BaseXP = 500;
        public const int PerLevelAddition = 100;
        public const float GrowthRate = 0.068f;
        public const float GlobalRequiredXpMultiplier = 1;

        public const float DamageStatReward_Per_PlayerLevel = 3;
        public const float MaxHpStatReward_Per_PlayerLevel = 10;

        public const int maxMasteryLevel = 60;
        public const int maxMasteryLevelCap = 250;
        public const int heroPowerPerMasteryLevel = 3;
        public const float PlayerLevelToMasteryLevelRatio = 2;
        public const float PlayerMasteryXpMultiplier = 0.8f;
        public const int maxMasteryShrineCount = 4;
        public const int maxMasteryTomeCount = 10;

        public const int SHOP_ENABLE_AFTER_LEVEL = 7;
        public const int CLAN_TAB_ENABLE_AFTER_LEVEL = 50;
        public const int MASTERY_TAB_ENABLE_AFTER_LEVEL = 2;

        public const int defaultBookOfTeleportSlots = 2;
        public const int basePricePerBookOfTeleportSlot = 5_000;
        public const int cumulativeAdditionPriceBookOfTeleportSlot = 1_000;
        public const int defaultLoadoutSlots = 3;

        /// <summary>Not used by the game.</summary>
        public const int defaultPlayerInventorySlots = 35;
        public const int defaultBagSlots = 85;
        public const int defaultStashSlots = 50;

        /// <summary>How long a hero can stand still before he counts as inactive, in seconds. Passes increase this time.</summary>
        public const int defaultPlayerMaxAfkTime = 3_600;

        public const float defaultCriticalDamageStat = 150;
        public const float NoWeaponAttackPerSecond = 0.75f;
        public const float NoWeaponAttackRange = 10;

        public static readonly Dictionary<Stat, float> perPowerShrineBuff = new()
        {
            [Stat.AllDamage] = 8,
            [Stat.MaxHp] = 50,
            [Stat.HpRegen] = 2,
        };

        public static readonly Dictionary<Stat, float> perMasteryLevelBonus = new()
        {
            [Stat.AllDamage] = 0.25f,
            [Stat.MaxHp] = 2,
        };
    }
}
