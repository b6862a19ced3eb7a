namespace Game;

// Values and descriptions of the perks.
public partial class PathOfAscensionController
{
    /// <summary>Returns the description of one level of a color's perk, or an empty string if it doesn't exist.</summary>
    public string GetAbilityTextForSpecialityLevelAndColor(SkillTreeNodeType type, int specialityLevel) => type switch
    {
        SkillTreeNodeType.Red => RedPerkDetail.Describe(specialityLevel),
        SkillTreeNodeType.Green => GreenPerkDetail.Describe(specialityLevel),
        SkillTreeNodeType.Yellow => YellowPerkDetail.Describe(specialityLevel),
        _ => "",
    };

    private static string PerkText(string key, params ReadOnlySpan<object?> values) =>
        ST.GetLocalizedString(LocalizationTable.SpecialItemDescriptions, key, values);

    /// <summary>A stomp every few hits, which can also strengthen the hero for a few seconds.</summary>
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

        // The keys of the texts for levels 2 and 4 are swapped.
        internal static string Describe(int level) => level switch
        {
            1 => PerkText("green_tree_perk_1", StompEveryNthAttack1, StompBaseDamagePercent),
            2 => PerkText("green_tree_perk_4", StompDamageTakenReductionPercent, StompDamageTakenReductionDuration),
            3 => PerkText("green_tree_perk_3", StompArmorBuff, StompArmorBuffDuration),
            4 => PerkText("green_tree_perk_2", StompDamageIncreasePercentPerXArmor, StompDamageIncreasePerXArmor),
            5 => PerkText("green_tree_perk_5", StompDamageIncreasePercentAgainstSingleTarget),
            _ => "",
        };
    }

    /// <summary>Better rewards from treasure chests and loot goblins, and more forging dust from the ground.</summary>
    public static class YellowPerkDetail
    {
        public const float TreasureChestIncreasedGoldPercent = 50;
        public const float LootGoblinSpawnChance = 0.15f;

        /// <summary>Cooldown of the loot goblins from chests, in minutes.</summary>
        public const int LootGoblinCooldown = 60;
        public const string LootGoblinCooldownKey = "AYellowTreLootGoblinCooldown";
        public const int LootGoblinSoulGemDrop = 250;
        public const float ForgingDustLootedFromGroundIncreasedPercent = 15;

        internal static string Describe(int level) => level switch
        {
            1 => PerkText("yellow_tree_perk_1", TreasureChestIncreasedGoldPercent),
            2 => PerkText("yellow_tree_perk_2"),
            3 => PerkText("yellow_tree_perk_3", LootGoblinSpawnChance * 100, LootGoblinCooldown),
            4 => PerkText("yellow_tree_perk_4", LootGoblinSoulGemDrop),
            5 => PerkText("yellow_tree_perk_5", ForgingDustLootedFromGroundIncreasedPercent),
            _ => "",
        };
    }

    /// <summary>A powerful strike every few hits.</summary>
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
            1 => PerkText("red_tree_perk_1", EternalJusticeEveryNthAttack1, EternalJusticeBaseDamagePercent),
            2 => PerkText("red_tree_perk_2", EternalJusticeExplosionDamagePercent),
            3 => PerkText("red_tree_perk_3", EternalJusticeDamageExtraIncreasePercent),
            4 => PerkText("red_tree_perk_4", EternalJusticeEveryNthAttack2),
            5 => PerkText("red_tree_perk_5", EternalJusticeDotDamagePercent),
            _ => "",
        };
    }
}
