using System.Numerics;

namespace Game;

/// <summary>
/// Everybody whom the hero fights: data and place in the world. What an enemy does stands in the other parts of this class;
/// kinds override their hooks, bosses bring their own behaviour.
/// </summary>
public partial class Enemy : QVActor
{
    public string animationName_Spawn = "Spawn";
    public string animationName_Idle = "Idle";
    public string animationName_Walk = "Walk";
    public string animationName_Run = "Run";
    public string animationName_GetHit = "GetHit";
    public string animationName_Die = "Die";
    public string animationName_AttackBasic = "Attack_Basic";
    public string animationName_AttackSecondary = "Attack_Secondary";
    public string animationName_AttackSpecial = "Attack_Special";

    public EnemyType type;
    public EnemyGenericType genericType;

    /// <summary>A fifth more health and damage.</summary>
    public bool isToughEnemy;

    /// <summary>The only enemies that a hero with a trial item may strike.</summary>
    public bool isTestDummy;

    /// <summary>Units per second; 0 stands for ever.</summary>
    public float baseSpeed;

    /// <summary>Its attacks in their order; the component of the same object.</summary>
    public EnemyAttackDataSetter? enemyAttackData;

    /// <summary>Where shots leave.</summary>
    public List<Transform> projectileSpawnPoints = [];

    public SpriteRenderer? fakeShadow;
    public ParticleSystem? bloodDeath;
    public ParticleSystem? bloodGetHit;

    /// <summary>Walks the enemy; the component of the same object.</summary>
    public PathAgent? pathfinder;

    /// <summary>
    /// Widens targeting ranges (by its square), and is the width of the circle under it. Giants
    /// need more than their body has: see the page on bosses.
    /// </summary>
    public float hitboxRadius = 1;

    /// <summary>Lifts the health bar.</summary>
    public float hpBarOffset = 0.5f;

    /// <summary>Seconds of flight after which it appears at home.</summary>
    public float maxFleeTimer = 4;

    /// <summary>Notices the hero within this squared distance.</summary>
    public float aggroRange = 65;

    [NotAuthored] public EnemyState state = EnemyState.Spawning;

    /// <summary>Keeps its direction.</summary>
    [NotAuthored] public bool turningDisabled;

    [NotAuthored] public bool isMovementPaused;
    [NotAuthored] public bool isAttacking;

    /// <summary>Drives health and damage.</summary>
    [NotAuthored] public int level = 1;

    /// <summary>Weight of its blows at this place.</summary>
    [NotAuthored] public float localBlows = 1;

    /// <summary>Multiple of its health at this place; counts when it starts.</summary>
    [NotAuthored] public float localHealth = 1;

    [NotAuthored] public bool cantBeTargeted;

    /// <summary>A boss that pays like an elite.</summary>
    [NotAuthored] public bool bossDropReducedToElite;

    /// <summary>Hiding by distance leaves it alone.</summary>
    [NotAuthored] public bool cantBeActivated;

    /// <summary>Called by another enemy: counts in no statistic and drops no health.</summary>
    [NotAuthored] public bool isSummon;

    [NotAuthored] public Vector3 homePosition;
    [NotAuthored] public bool waitingForPlayerDisabledByUi;
    [NotAuthored] public bool actDelayed;

    /// <summary>Whom it fights.</summary>
    [NotAuthored] public QVActor? activeTarget;

    /// <summary>What has placed it in the world.</summary>
    [NotAuthored] public Spawner? spawner;

    [NotAuthored] public float idleTimer;
    [NotAuthored] public float roamTimer;
    [NotAuthored] public float fleeTimer;

    /// <summary>Something carries it along: it decides nothing until all that do let go.</summary>
    public readonly Hold thrown = new();

    /// <summary><see cref="thrown"/>; its own voice there is that of a rush.</summary>
    public bool disablingKnockback
    {
        get => thrown.IsOn;
        set => thrown.Set(this, value);
    }

    [NotAuthored] public bool teleporting;
    [NotAuthored] public bool isAttackOnCooldown;
    [NotAuthored] public int currentAttackIndex;
    [NotAuthored] public int currentAttackRepetition;

    /// <summary>Raised last of all in its death. Spawners and modes listen here; the actor's own list of this name is told earlier.</summary>
    [NotAuthored] public new Action? OnDeath;

    [NotAuthored] public Routine? pauseRoutine;
    [NotAuthored] public Routine? aggroRoutine;

    /// <summary>Where the target stood when a plain shot was wound up.</summary>
    [NotAuthored] public Vector3 cacheTargetPosForStationaryRotation;

    /// <summary>For crowds: no effects at death, and the body goes at once.</summary>
    [NotAuthored] public bool performantMode;

    public bool isStationaryUnit => baseSpeed == 0;

    public float walkSpeed => runSpeed / 3;

    public float runSpeed => stats.GetActualStatCapped(Stat.MovementSpeed);

    public override bool CanTakeDamage => !isDead && !isDisabled && !isImmune && state != EnemyState.Flee;

    public override bool CanBeTargeted => !isDead && !isDisabled && !cantBeTargeted && state != EnemyState.Flee;

    public override bool CanOperate => !isDead && !isDisabled && !isFrozen;

    public Vector3 GetHomePosition() => homePosition;

    /// <summary>The types that must be loaded with this one.</summary>
    public List<EnemyType>? GetTiedEnemyTypes() => (this as ISpawnMinion)?.MinionType;
}

/// <summary>An enemy that calls others.</summary>
public interface ISpawnMinion
{
    /// <summary>Loaded together with the caller.</summary>
    List<EnemyType> MinionType { get; }
}
