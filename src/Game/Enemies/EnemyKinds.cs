namespace Game;

public enum EnemyState
{
    Spawning = 0,
    Idle = 1,
    Roaming = 2,
    Combat = 3,
    Dead = 4,
    Flee = 5,
}

public enum EnemyMovement
{
    Walk = 0,
    Run = 1,
    Rush = 2,
}

public enum EnemyAttackType
{
    Melee = 0,
    Range = 1,
    Override = 2,
}

public enum DefaultAttackAnimNames
{
    Attack_Basic = 0,
    Attack_Secondary = 1,
    Attack_Special = 2,
}

public enum EnemyMeleeAttackShapes
{
    Basic = 0,
    SwipeFront = 1,
    ConeFront = 2,
    SmashFront = 3,
    Whirl = 4,
    Rush = 5,
    Leap = 6,
    SpecialEffect = 7,
}

public enum EnemyRangedAttackShapes
{
    Basic = 0,
    V = 1,
    Burst = 2,
    HalfCircle = 3,
    Circle = 4,
    Rain = 5,
    Mortar = 6,
    Homing = 7,

    /// <summary>Not used by the game.</summary>
    DecayingHoming = 8,
    SpecialEffect = 9,
}

public enum SpawnerType
{
    Regular = 0,
    Boss = 1,
    LootGoblin = 2,
    Dummy = 3,
}

/// <summary>Items on the ground that take effect when the hero touches them.</summary>
public enum PowerUpType
{
    /// <summary>Not set. A crate then chooses at random.</summary>
    None = -1,
    GainGold = 0,
    Bomb = 1,
    Magnet = 2,
    Health = 3,
    Time = 4,
    ForgingDust = 5,
}
