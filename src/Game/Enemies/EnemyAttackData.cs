using System.Numerics;

namespace Game;

/// <summary>One attack of an enemy, as content describes it.</summary>
[DataFolder("attacks")]
public sealed class EnemyAttackData : DataAsset
{
    public EnemyAttack attack = new();
}

public sealed class EnemyAttack
{
    public EnemyAttackType type;

    /// <summary>Times it runs before the next one's turn.</summary>
    public int repeat = 1;

    /// <summary>Begins when the target is within this squared distance.</summary>
    public float squaredRange;

    /// <summary>Seconds after each run.</summary>
    public float cooldown;

    /// <summary>Seconds of wind-up, above 0.</summary>
    public float castTime = 1;

    /// <summary>What the enemy's own class knows the attack by.</summary>
    public string overrideTag = "";

    public RangedAttackDefinition rangedAttackDefinition;
    public MeleeAttackDefinition meleeAttackDefinition;
}

public struct RangedAttackDefinition
{
    /// <summary>A strip on the ground shows the line of fire.</summary>
    public bool showFrontalLineIndicator;

    public EnemyRangedAttackShapes shape;

    /// <summary>The one speed, or least and most.</summary>
    public Vector2 projectileSpeed;

    /// <summary>How far the targets of mortars lie apart.</summary>
    public Vector2 projectileSpread;

    /// <summary>A wave and muzzle.</summary>
    public int projectileCountAtSameTime;

    public int waves;
    public float waveInterval;
    public ZavikEase ease;
    public float easeMagnitude;
    public float archHeight;
    public float sideArcHeight;

    // Wobble: how far, how often.
    public float slitherSine;
    public float slitherFreq;

    /// <summary>Squared.</summary>
    public float hitSqr;

    /// <summary>Radius over which rain falls.</summary>
    public float areaSize;

    public float rainOffset;
    public float decayDuration;
    public string? specialEffectId;
}

public struct MeleeAttackDefinition
{
    public EnemyMeleeAttackShapes shape;
    public int waves;
    public float waveInterval;

    /// <summary>Across; its middle lies 3 units ahead.</summary>
    public float hitAreaSize;
}

/// <summary>The attacks of an enemy, by their place in the order.</summary>
public partial class EnemyAttackDataSetter : Component
{
    public bool isRandomAttackSequence;

    /// <summary>By 0, 1, 2 and so on.</summary>
    public OrderedDictionary<int, EnemyAttackStruct> attackSequence = [];

    public sealed class EnemyAttackStruct
    {
        public DefaultAttackAnimNames animKey;
        public EnemyAttackData data = null!;
        public SceneObject? projectilePrefab;
        public SceneObject? projectileOnFireVfx;

        /// <summary>At the target, or where a shot lands.</summary>
        public SceneObject? targetActorOnHitVfx;

        public SceneObject? groundHitVfx;

        /// <summary>Shown during the wind-up.</summary>
        public SceneObject? castVfx;
    }
}
