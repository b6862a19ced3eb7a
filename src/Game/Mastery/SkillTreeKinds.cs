namespace Game;

public enum SkillTreeNodeType
{
    White = 0,
    Red = 1,
    Yellow = 2,
    Green = 3,
}

public enum SkillTreeNodeTier
{
    Minor = 0,
    Normal = 1,
    Major = 2,
}

public enum SkillTreeNodePresetType
{
    MinorDamage = 0,
    NormalDamage = 1,
    MajorDamage = 2,
    MinorCritDamage = 3,
    NormalCritDamage = 4,
    MajorCritDamage = 5,
    MinorMastery = 6,
    NormalMastery = 7,
    MajorMastery = 8,
    NormalAttackSpeed = 9,
    MajorAttackSpeed = 10,
    NormalCritChance = 11,
    MajorCritChance = 12,
    NormalBurnDamage = 13,
    MajorBurnDamage = 14,
    NormalBleedDamage = 15,
    MajorBleedDamage = 16,
    NormalPoisonDamage = 17,
    MajorPoisonDamage = 18,
    MajorOverkill = 19,
    MajorSlayer = 20,
    MajorAllyDamage = 21,
    MajorArmorPenetration = 24,
    MinorHealth = 25,
    NormalHealth = 26,
    MajorHealth = 27,
    MinorArmor = 28,
    NormalArmor = 29,
    MajorArmor = 30,
    NormalHPRegen = 31,
    MajorHPRegen = 32,
    NormalLeech = 33,
    MajorLeech = 34,
    MajorDodge = 35,
    MajorResilience = 36,
    MinorLuck = 37,
    NormalLuck = 38,
    MajorLuck = 39,
    MinorXpBuff = 40,
    NormalXpBuff = 41,
    MajorXpBuff = 42,
    NormalMovementSpeed = 43,
    MajorMovementSpeed = 44,
    NormalGoldDrop = 45,
    MajorGoldDrop = 46,
}
