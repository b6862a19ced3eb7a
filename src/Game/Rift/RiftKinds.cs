namespace Game;

public enum EternalRiftEnemyClass
{
    NormalMelee = 0,
    NormalRanged = 1,
    Tough = 2,
    Elite = 3,
    Boss = 4,
}

public enum EternalRiftTemporaryUpgradeType
{
    Ability = 0,
    StatAmp = 1,
    EvolvedAbility = 2,
}
