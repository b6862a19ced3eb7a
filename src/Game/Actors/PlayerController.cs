using System.Numerics;

namespace Game;

/// <summary>The hero, steered by the stick.</summary>
public partial class PlayerController : QVHumanoidActor
{
    /// <summary>Splash and wake in each kind of water.</summary>
    public Dictionary<WaterType, ParticleSystem> waterVfxs = [];

    public ParticleSystem? slideVfx;
    public ParticleSystem? landVfx;
    public ParticleSystem? jumpVfx;

    /// <summary>Shown while the revived hero cannot be hurt.</summary>
    public ParticleSystem? resImmune;

    /// <summary>The dark spot under the hero.</summary>
    public GroundShape? shadowRenderer;

    /// <summary>The ring that shows the attack range.</summary>
    public GroundShape? attackYardRenderer;

    /// <summary>Turned to the slope under the hero.</summary>
    public Transform? matchNormals;

    public Transform? shadowParent;

    /// <summary>Carries the ring that shows the attack range.</summary>
    public Transform? attackYardTransform;

    [NotAuthored] public ZiplineRope? activeRopeSlide;
    [NotAuthored] public CartPointerController? activeCartRail;

    /// <summary>The drop ahead.</summary>
    [NotAuthored] public float activeJumpHeight;

    /// <summary>Where a climb ends.</summary>
    [NotAuthored] public Vector3 activeClimbTarget;

    [NotAuthored] public bool justUsedTheSlideRope;
    [NotAuthored] public CharAnimator oldAnimator = null!;
    [NotAuthored] public Joystick joystick = null!;

    /// <summary>The next jump is stronger.</summary>
    [NotAuthored] public bool shouldBoostJump;

    [NotAuthored] public float currentVignetteAlpha;

    /// <summary>A screen covers the game: the hero freezes.</summary>
    [NotAuthored] public bool disabledByUi;

    [NotAuthored] public bool justPerformedJump;
    [NotAuthored] public bool gracePeriodForDamageTaken;
    [NotAuthored] public bool swappingLoadout;

    /// <summary>The attack ring shows that targets are held.</summary>
    [NotAuthored] public bool isInCombat;

    [NotAuthored] public bool isGrounded = true;
    public float stickToGroundForce = 500;
    public float slopeSlideGravity = 42;
    [NotAuthored] public Vector3 groundNormal = Vector3.UnitY;
    [NotAuthored] public float groundAngle;
    [NotAuthored] public bool onSteepSlope;
    [NotAuthored] public Vector3 activeJumpDirection;
    [NotAuthored] public bool notificationActive;
    [NotAuthored] public float activeWaterSurface;
    [NotAuthored] public WaterType activeWaterType;
    [NotAuthored] public bool launchedInAir;
    [NotAuthored] public bool launchedInAirWaiting;
    [NotAuthored] public bool canMoveDisabled;
    [NotAuthored] public bool isResImmune;

    /// <summary>The teleport book may not mark this place, and landings do not roll here.</summary>
    [NotAuthored] public bool cantMarkThisArea;

    /// <summary>From the start of a revive until the hero stands.</summary>
    [NotAuthored] public bool playerReviving;

    public float playerBaseMovementSpeed = 7.1f;

    /// <summary>Raised while all loot on the ground is gathered.</summary>
    [NotAuthored] public int LootDistance;

    /// <summary>A talent holds the hero in his place.</summary>
    [NotAuthored] public bool remainStationary;

    [NotAuthored] public Vector3 velocityCache;
    [NotAuthored] public bool genericDeathPopUpPrevention;
    [NotAuthored] public bool environmentalDeathWhileInGameModes;
    [NotAuthored] public bool heroicLanding;
    [NotAuthored] public Vector3 bodyScaleCache = Vector3.One;
    [NotAuthored] public bool inventoryFullErrorCooldown;
    [NotAuthored] public float appliedMountMovementSpeedBonus;
    [NotAuthored] public bool isMountBonusMovementSpeedApplied;
    [NotAuthored] public Loading<SceneObject>? mountHandle;

    /// <summary>The teleport book is at work.</summary>
    [NotAuthored] public bool teleporting;

    public event Action<Collider>? OnTriggerEnterEvent;

    /// <summary>While the hero stands where a profession can be plied.</summary>
    public event Action<Collider>? OnTriggerStayEvent;

    /// <summary>Old and new state.</summary>
    public event Action<PlayerState, PlayerState>? OnStateChange;

    public event Action? OnPlayerHeroicLand;

    public override bool CanDealDamage =>
        !isDead && !isDisabled && currentState != RopeSliding && !isWeaponsHolstered && !disabledByUi && !disabledByTutorial && !swappingLoadout;

    public override bool CanTakeDamage => base.CanTakeDamage && !disabledByUi && !gracePeriodForDamageTaken && !swappingLoadout;

    public override bool CanBeTargeted => base.CanBeTargeted && !disabledByUi && !isImmune && !swappingLoadout;

    public override bool CanOperate => base.CanOperate && !disabledByUi && !swappingLoadout;

    protected override void Created()
    {
        _team = CharacterTeam.Player;
        base.Created();
    }

    /// <summary>Once after the hero was made.</summary>
    [NotBuilt]
    public void SetUp() => NotBuilt.Report();

    /// <summary>Gives the hero his body.</summary>
    [NotBuilt]
    public void SetChar() => NotBuilt.Report();

    /// <summary>Lets the legs keep pace with the movement speed.</summary>
    [NotBuilt]
    public void UpdateAnimatorSpeed(float speed) => NotBuilt.Report();

    [NotBuilt]
    public void SwitchState(PlayerState state) => NotBuilt.Report();

    [NotBuilt]
    public bool isJoystickMoving
    {
        get
        {
            NotBuilt.Report();
            return false;
        }
    }

    /// <summary>Units per second on the ground.</summary>
    [NotBuilt]
    public float MovementSpeed()
    {
        NotBuilt.Report();
        return playerBaseMovementSpeed;
    }

    public override float OnGetDefaultMovementSpeed() => MovementSpeed();

    /// <summary>Moves the hero as the stick says; states call it in their fixed steps.</summary>
    [NotBuilt]
    public void CanMove() => NotBuilt.Report();

    /// <summary>Trial items strike only dummies.</summary>
    public bool IsUsingTestItem => inventory.OrNull()?.testItemEquipped == true;

    public void Disable(bool active) => isDisabled = cantMoveByInput = active;

    /// <summary>Lets go of the stick and freezes the hero.</summary>
    [NotBuilt]
    public void StopMoving() => NotBuilt.Report();

    [NotBuilt]
    public void SwappingLoadout(bool b) => NotBuilt.Report();

    /// <param name="hpPercentage">Share of the most health, 0 to 1.</param>
    [NotBuilt]
    public void TakeEnvironmentalDamage(float hpPercentage) => NotBuilt.Report();
}
