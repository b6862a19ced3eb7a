using System.Numerics;

namespace Game;

/// <summary>A fighter with a body that carries weapons: the hero.</summary>
public partial class QVHumanoidActor : QVActor
{
    [NotAuthored] public Targeter targeter = null!;

    /// <summary>The arms that follow the enemies, or none.</summary>
    [NotAuthored] public AimController? aimController;

    /// <summary>The behaviours of the worn weapon; the first is the main one.</summary>
    public readonly List<QVWeapon> activeWeapons = [];

    [NotAuthored] public bool isMountActive;

    /// <summary>Put away for now: climbing, swimming, rides.</summary>
    [NotAuthored] public bool isMountHidden;

    [NotAuthored] public bool isMountHiddenByChoice;
    [NotAuthored] public MountController? activeMountInstance;

    /// <summary>Before the hero's death, which may still be refused.</summary>
    [NotAuthored] public Action? OnPreDeath;

    [NotAuthored] public bool nextDeathPrevented;
    [NotAuthored] public Action? OnProfessionHit;
    [NotAuthored] public bool inCombat;
    [NotAuthored] public bool punchOnCooldown;

    /// <summary>What others need of the body that is worn.</summary>
    [NotAuthored] public CharTypeReferences charTypeReferences = null!;

    /// <summary>The stick does not move the hero.</summary>
    [NotAuthored] public bool cantMoveByInput;

    [NotAuthored] public JumpStyle activeJumpStyle;
    [NotAuthored] public PlayerState currentState;

    // One object of each way to move, for the actor's whole life.
    public readonly PlayerStandingState Standing = new();
    public readonly PlayerRunningState Running = new();
    public readonly PlayerJumpingState Jumping = new();
    public readonly PlayerClimbingState Climbing = new();
    public readonly PlayerRopeSlidingState RopeSliding = new();
    public readonly PlayerCartRailState RailCarting = new();
    public readonly PlayerRollState Rolling = new();
    public readonly PlayerSwimState Swimming = new();

    [NotAuthored] public QVInventory inventory = null!;

    /// <summary>Base damage of a hit; follows stats and equipment a moment later.</summary>
    [NotAuthored] public float cachedDamage;

    [NotAuthored] public QVWeaponType activeWeaponType;

    private QVFollowerController? _followerController;

    public QVHumanoidActor() => currentState = Standing;

    public event Action? OnCombatStart;
    public event Action? OnCombatEnd;

    [NotAuthored] public bool isWeaponsHolstered { get; private set; }

    public QVFollowerController followerController => _followerController.OrNull() ?? (_followerController = Get<QVFollowerController>())!;

    public Transform weaponBack => charTypeReferences.backSpot;

    /// <summary>Movement moves the mount instead of the hero's own body.</summary>
    public bool isUsingMountAnimations => isMountActive && !isMountHidden && activeMountInstance.Alive();

    public bool shouldBringMountBack => isMountActive && isMountHidden && !isMountHiddenByChoice;

    /// <summary>On a mount, toward the targets' centre; else the actor's own.</summary>
    [NotBuilt]
    public Vector3 Forward
    {
        get
        {
            NotBuilt.Report();
            return Transform.Forward;
        }
    }

    /// <inheritdoc cref="Forward"/>
    [NotBuilt]
    public Vector3 Right
    {
        get
        {
            NotBuilt.Report();
            return Transform.Right;
        }
    }

    public override float OnGetDamage() => cachedDamage;

    public bool InCombat() => inCombat;

    [NotBuilt]
    public bool IsAttacking()
    {
        NotBuilt.Report();
        return false;
    }

    public void OverrideTeam(CharacterTeam team) => _team = team;

    public void SetImmune(bool immune) => isImmune = immune;

    [NotBuilt]
    public WeaponBehaviourType GetActiveWeaponBehaviourType()
    {
        NotBuilt.Report();
        return WeaponBehaviourType.Melee;
    }

    /// <summary>After every change of equipment.</summary>
    [NotBuilt]
    public void ItemRelatedUpdates(ItemGreaterType itemType) => NotBuilt.Report();

    [NotBuilt]
    public void UpdateActiveWeapons() => NotBuilt.Report();

    /// <summary>Fits the targeter to the weapon.</summary>
    [NotBuilt]
    public void UpdateTargeterSpecs() => NotBuilt.Report();

    /// <summary>Computes the base damage anew, once however often it is asked for.</summary>
    [NotBuilt]
    public void CalculateDamage() => NotBuilt.Report();

    [NotBuilt]
    public void ShouldUpdateDamageCache(Stat stat, float oldValue, float newValue) => NotBuilt.Report();

    // The marked moments of an attack animation.

    [NotBuilt]
    public void AttackStart() => NotBuilt.Report();

    [NotBuilt]
    public void AttackHit(AnimationEvent animationEvent) => NotBuilt.Report();

    public void AttackHitStop() { }

    [NotBuilt]
    public void AttackEnd() => NotBuilt.Report();

    [NotBuilt]
    public void RotateTowardsTargets() => NotBuilt.Report();

    /// <summary>Lets the arms follow the enemies, or not.</summary>
    [NotBuilt]
    public void ActivateAimController(bool y) => NotBuilt.Report();

    /// <summary>Weapons to the back, or into the hands again.</summary>
    [NotBuilt]
    public void HolsterWeapons(bool active) => NotBuilt.Report();

    [NotBuilt]
    public void PlayWeaponIdleAnimation() => NotBuilt.Report();
}
