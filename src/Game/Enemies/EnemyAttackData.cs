using System.Numerics;

namespace Game;

/// <summary>Data for an attack of an enemy.</summary>
[DataFolder("attacks")]
public sealed class EnemyAttackData : DataAsset
{
    public EnemyAttack attack = new();
}

public sealed class EnemyAttack
{
    public EnemyAttackType type;

    /// <summary>Number of times the attack is used before the next one follows.</summary>
    public int repeat = 1;

    /// <summary>Squared distance from the target within which the attack starts.</summary>
    public float squaredRange;

    /// <summary>Seconds between the end of the attack and the next one.</summary>
    public float cooldown;

    /// <summary>Seconds of wind-up before the hit. Must be greater than 0.</summary>
    public float castTime = 1;

    /// <summary>Identifies an attack of the type `Override` in the enemy's class, which implements it.</summary>
    public string overrideTag = "";

    public RangedAttackDefinition rangedAttackDefinition;
    public MeleeAttackDefinition meleeAttackDefinition;
}

public struct RangedAttackDefinition
{
    /// <summary>Whether a danger zone shows the line of fire. Normal enemies only show it where all enemies hunt the hero.</summary>
    public bool showFrontalLineIndicator;

    public EnemyRangedAttackShapes shape;

    /// <summary>Minimum and maximum speed. Shapes with a fixed speed use the first value.</summary>
    public Vector2 projectileSpeed;

    /// <summary>Maximum distance between the target and the impact of a `Mortar` projectile, along the x and z axes.</summary>
    public Vector2 projectileSpread;

    /// <summary>Number of projectiles per wave and spawn point.</summary>
    public int projectileCountAtSameTime;

    public int waves;
    public float waveInterval;
    public ZavikEase ease;
    public float easeMagnitude;
    public float archHeight;

    /// <summary>Not used by the game.</summary>
    public float sideArcHeight;

    // Amplitude and frequency of the projectile's sideways movement.
    public float slitherSine;
    public float slitherFreq;

    /// <summary>Squared distance at which the projectile hits. 0 means 1.</summary>
    public float hitSqr;

    /// <summary>Radius of the area in which `Rain` projectiles fall.</summary>
    public float areaSize;

    public float rainOffset;

    // Not used by the game.
    public float decayDuration;
    public string? specialEffectId;
}

public struct MeleeAttackDefinition
{
    public EnemyMeleeAttackShapes shape;
    public int waves;
    public float waveInterval;

    /// <summary>Diameter of the hit area. Its center is 3 units ahead of the enemy.</summary>
    public float hitAreaSize;
}

/// <summary>The attacks of an enemy.</summary>
public class EnemyAttackDataSetter : Component
{
    public bool isRandomAttackSequence;

    /// <summary>The attacks. The keys are their positions in the sequence: 0, 1, 2 and so on.</summary>
    public OrderedDictionary<int, EnemyAttackStruct> attackSequence = [];

    public sealed class EnemyAttackStruct
    {
        public DefaultAttackAnimNames animKey;
        public EnemyAttackData data = null!;
        public SceneObject? projectilePrefab;
        public SceneObject? projectileOnFireVfx;

        /// <summary>Shown at the target, or where a projectile lands.</summary>
        public SceneObject? targetActorOnHitVfx;

        public SceneObject? groundHitVfx;

        /// <summary>Shown during the wind-up.</summary>
        public SceneObject? castVfx;
    }
}
