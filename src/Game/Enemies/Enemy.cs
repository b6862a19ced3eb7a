using System.Numerics;

namespace Game;

/// <summary>
/// An enemy. This file contains its data. The other parts of the class contain its behavior. Subclasses add special attacks, and bosses behave differently.
/// </summary>
public partial class Enemy : QVActor
{
    public string animationName_Spawn = "Spawn";
    public string animationName_Idle = "Idle";
    public string animationName_Walk = "Walk";
    public string animationName_Run = "Run";
    public string animationName_GetHit = "GetHit";
    public string animationName_Die = "Die";

    // Not used by the game.
    public string animationName_AttackBasic = "Attack_Basic";
    public string animationName_AttackSecondary = "Attack_Secondary";
    public string animationName_AttackSpecial = "Attack_Special";

    public EnemyType type;
    public EnemyGenericType genericType;

    /// <summary>Whether the enemy has more health and deals more damage than others.</summary>
    public bool isToughEnemy;

    /// <summary>Whether this is a training dummy. While the hero uses a trial item, he can only attack training dummies.</summary>
    public bool isTestDummy;

    /// <summary>Speed in units per second, before the factor in <see cref="UsualSpeed"/>. Enemies with a speed of 0 never move.</summary>
    public float baseSpeed;

    /// <summary>The enemy's attacks. By default, the component on the same object.</summary>
    public EnemyAttackDataSetter? enemyAttackData;

    /// <summary>Points from which projectiles are fired.</summary>
    public List<Transform> projectileSpawnPoints = [];

    public SpriteRenderer? fakeShadow;
    public ParticleSystem? bloodDeath;
    public ParticleSystem? bloodGetHit;

    /// <summary>Moves the enemy. By default, the component on the same object.</summary>
    public PathAgent? pathfinder;

    /// <summary>
    /// Diameter of the ring under a targeted enemy, in units. Its square is added to the squared range of weapons, so giants need a value larger than their
    /// body: see docs/bosses.md.
    /// </summary>
    public float hitboxRadius = 1;

    /// <summary>Added to the height of the health bar.</summary>
    public float hpBarOffset = 0.5f;

    /// <summary>Seconds after which an enemy that returns home is teleported there.</summary>
    public float maxFleeTimer = 4;

    /// <summary>Squared distance within which the enemy notices the hero.</summary>
    public float aggroRange = 65;

    [NotAuthored] public EnemyState state = EnemyState.Spawning;

    /// <summary>Whether the enemy keeps its direction.</summary>
    [NotAuthored] public bool turningDisabled;

    [NotAuthored] public bool isMovementPaused;
    [NotAuthored] public bool isAttacking;

    [NotAuthored] public int level = 1;

    /// <summary>Factor for the enemy's damage, set by its world or game mode.</summary>
    [NotAuthored] public float localDamage = 1;

    /// <summary>Factor for the enemy's health, set by its world or game mode. Must be set before the enemy starts.</summary>
    [NotAuthored] public float localHealth = 1;

    [NotAuthored] public bool cantBeTargeted;

    /// <summary>Whether a boss only drops the loot of an elite.</summary>
    [NotAuthored] public bool bossDropReducedToElite;

    /// <summary>Whether <see cref="HideByDistance"/> ignores the enemy.</summary>
    [NotAuthored] public bool cantBeActivated;

    /// <summary>Whether another enemy summoned this one. It then gives no rewards, and doesn't count for quests or statistics.</summary>
    [NotAuthored] public bool isSummon;

    [NotAuthored] public Vector3 homePosition;
    [NotAuthored] public bool waitingForPlayerDisabledByUi;
    [NotAuthored] public bool actDelayed;

    /// <summary>
    /// Danger zones, breaths and walls of fire that belong to the enemy's attacks. They disappear if an attack is interrupted. The danger zones of
    /// projectiles in flight aren't included.
    /// </summary>
    [NotAuthored] public List<SceneObject> dangerZones = [];

    /// <summary>The actor that the enemy fights, or null.</summary>
    [NotAuthored] public QVActor? activeTarget;

    /// <summary>The spawner that created the enemy, or null.</summary>
    [NotAuthored] public Spawner? spawner;

    [NotAuthored] public float idleTimer;
    [NotAuthored] public float roamTimer;
    [NotAuthored] public float fleeTimer;

    /// <summary>Held while something carries or throws the enemy, and while it rushes at its target. During that time, it makes no decisions.</summary>
    public readonly Hold thrown = new();

    /// <inheritdoc cref="thrown"/>
    public bool disablingKnockback => thrown.IsOn;

    [NotAuthored] public bool teleporting;
    [NotAuthored] public bool isAttackOnCooldown;
    [NotAuthored] public int currentAttackIndex;
    [NotAuthored] public int currentAttackRepetition;

    /// <summary>
    /// Raised when the enemy has died. Spawners and game modes use this event. It hides the base class's event of the same name, which is usually raised
    /// earlier.
    /// </summary>
    public new Event OnDeath = new();

    [NotAuthored] public Routine? pauseRoutine;
    [NotAuthored] public Routine? aggroRoutine;

    /// <summary>Position of the target when a ranged attack with the shape `Basic` took aim.</summary>
    [NotAuthored] public Vector3 cacheTargetPosForStationaryRotation;

    /// <summary>Whether the enemy is part of a crowd. It then has fewer effects, and its body disappears as soon as it dies.</summary>
    [NotAuthored] public bool performantMode;

    public bool IsBoss => genericType == EnemyGenericType.BossMob;

    public bool isStationaryUnit => baseSpeed == 0;

    public float walkSpeed => runSpeed / 3;

    public float runSpeed => stats.GetActualStatCapped(Stat.MovementSpeed);

    public override bool CanTakeDamage => !isDead && !isDisabled && !isImmune && state != EnemyState.Flee;

    public override bool CanBeTargeted => !isDead && !isDisabled && !cantBeTargeted && state != EnemyState.Flee;

    public override bool CanOperate => !isDead && !isDisabled && !isFrozen;

    /// <summary>Not used by the game.</summary>
    public Vector3 GetHomePosition() => homePosition;

    /// <summary>Returns the enemy types that must be loaded together with this one, or null if there are none.</summary>
    public List<EnemyType>? GetTiedEnemyTypes() => (this as ISpawnMinion)?.MinionType;
}

/// <summary>An enemy that summons others.</summary>
public interface ISpawnMinion
{
    /// <summary>Types of the summoned enemies. They are loaded together with this enemy.</summary>
    List<EnemyType> MinionType { get; }
}
