namespace Game;

// The numbers of the perks, and the words that tell them.
public partial class PathOfAscensionController
{
    /// <summary>What a level of a colour's perk does; empty for what has none.</summary>
    public string GetAbilityTextForSpecialityLevelAndColor(SkillTreeNodeType type, int specialityLevel) => type switch
    {
        SkillTreeNodeType.Red => RedPerkDetail.Describe(specialityLevel),
        SkillTreeNodeType.Green => GreenPerkDetail.Describe(specialityLevel),
        SkillTreeNodeType.Yellow => YellowPerkDetail.Describe(specialityLevel),
        _ => "",
    };

    private static string Words(string key, params ReadOnlySpan<object?> values) =>
        ST.GetLocalizedString(LocalizationTable.SpecialItemDescriptions, key, values);

    /// <summary>A stomp every few hits, and what it leaves behind.</summary>
    public static class GreenPerkDetail
    {
        public const int StompEveryNthAttack1 = 7;
        public const float StompBaseDamagePercent = 2000;
        public const float StompDamageIncreasePercentPerXArmor = 2, StompDamageIncreasePerXArmor = 100;
        public const int StompArmorBuff = 1000;
        public const float StompArmorBuffDuration = 5;
        public const int StompDamageTakenReductionPercent = 15;
        public const float StompDamageTakenReductionDuration = 5;
        public const float StompDamageIncreasePercentAgainstSingleTarget = 100;

        // The texts of the second and the fourth level stand under each other's key.
        internal static string Describe(int level) => level switch
        {
            1 => Words("green_tree_perk_1", StompEveryNthAttack1, StompBaseDamagePercent),
            2 => Words("green_tree_perk_4", StompDamageTakenReductionPercent, StompDamageTakenReductionDuration),
            3 => Words("green_tree_perk_3", StompArmorBuff, StompArmorBuffDuration),
            4 => Words("green_tree_perk_2", StompDamageIncreasePercentPerXArmor, StompDamageIncreasePerXArmor),
            5 => Words("green_tree_perk_5", StompDamageIncreasePercentAgainstSingleTarget),
            _ => "",
        };
    }

    /// <summary>Chests, goblins and what they leave.</summary>
    public static class YellowPerkDetail
    {
        public const float TreasureChestIncreasedGoldPercent = 50;
        public const float LootGoblinSpawnChance = 0.15f;

        /// <summary>Minutes.</summary>
        public const int LootGoblinCooldown = 60;
        public const string LootGoblinCooldownKey = "AYellowTreLootGoblinCooldown";
        public const int LootGoblinSoulGemDrop = 250;
        public const float ForgingDustLootedFromGroundIncreasedPercent = 15;

        internal static string Describe(int level) => level switch
        {
            1 => Words("yellow_tree_perk_1", TreasureChestIncreasedGoldPercent),
            2 => Words("yellow_tree_perk_2"),
            3 => Words("yellow_tree_perk_3", LootGoblinSpawnChance * 100, LootGoblinCooldown),
            4 => Words("yellow_tree_perk_4", LootGoblinSoulGemDrop),
            5 => Words("yellow_tree_perk_5", ForgingDustLootedFromGroundIncreasedPercent),
            _ => "",
        };
    }

    /// <summary>A heavy strike every few hits.</summary>
    public static class RedPerkDetail
    {
        public const int EternalJusticeEveryNthAttack1 = 15, EternalJusticeEveryNthAttack2 = 8;
        public const float EternalJusticeBaseDamagePercent = 10000;
        public const float EternalJusticeExplosionDamagePercent = 75;
        public const float EternalJusticeDamageExtraIncreasePercent = 100;
        public const float EternalJusticeDotDamagePercent = 50;

        public static int EternalJusticeEveryNthAttack =>
            Hub.pathOfAscensionController.IsPerkActive(SkillTreeNodeType.Red, 4) ? EternalJusticeEveryNthAttack2 : EternalJusticeEveryNthAttack1;

        public static DecayingDamageType GetEternalJusticeDotDamageType() => ST.GetDotTypeForMastery();

        internal static string Describe(int level) => level switch
        {
            1 => Words("red_tree_perk_1", EternalJusticeEveryNthAttack1, EternalJusticeBaseDamagePercent),
            2 => Words("red_tree_perk_2", EternalJusticeExplosionDamagePercent),
            3 => Words("red_tree_perk_3", EternalJusticeDamageExtraIncreasePercent),
            4 => Words("red_tree_perk_4", EternalJusticeEveryNthAttack2),
            5 => Words("red_tree_perk_5", EternalJusticeDotDamagePercent),
            _ => "",
        };
    }
}
