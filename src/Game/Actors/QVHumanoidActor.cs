using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>An actor that can carry weapons: the hero, or a character displayed in a window.</summary>
public partial class QVHumanoidActor : QVActor
{
    /// <summary>Seconds without a target after which a fight is over.</summary>
    private const float CombatEnd = 2.5f;

    [NotAuthored] public Targeter targeter = null!;

    /// <summary>Aims the hero's arms at his enemies. Null if the actor doesn't aim with its arms.</summary>
    [NotAuthored] public AimController? aimController;

    [NotAuthored] public bool isMountActive;

    /// <summary>Whether the mount is hidden for now, for example while the hero climbs.</summary>
    [NotAuthored] public bool isMountHidden;

    [NotAuthored] public bool isMountHiddenByChoice;
    [NotAuthored] public MountController? activeMountInstance;

    /// <summary>Called before the hero's death, which can still be prevented with <see cref="nextDeathPrevented"/>.</summary>
    public Event OnPreDeath = new();

    [NotAuthored] public bool nextDeathPrevented;
    public Event OnProfessionHit = new();
    [NotAuthored] public bool inCombat;

    /// <summary>References to the parts of the current body.</summary>
    [NotAuthored] public CharTypeReferences charTypeReferences = null!;

    /// <summary>
    /// Whether the joystick can't make the hero run: because this has been set, he is disabled, or he is busy, for example with a jump or a ride.
    /// </summary>
    public bool cantMoveByInput
    {
        get => isWithoutInput || isDisabled || currentState != Standing && currentState != Running;
        set => isWithoutInput = value;
    }

    private bool isWithoutInput;

    [NotAuthored] public JumpStyle activeJumpStyle;
    [NotAuthored] public PlayerState currentState;

    // The movement states. Each actor has one instance of each.
    public readonly PlayerStandingState Standing = new();
    public readonly PlayerRunningState Running = new();
    public readonly PlayerJumpingState Jumping = new();
    public readonly PlayerClimbingState Climbing = new();
    public readonly PlayerRopeSlidingState RopeSliding = new();
    public readonly PlayerCartRailState RailCarting = new();
    public readonly PlayerRollState Rolling = new();
    public readonly PlayerSwimState Swimming = new();

    [NotAuthored] public QVInventory inventory = null!;

    private QVFollowerController? _followerController;

    public QVHumanoidActor() => currentState = Standing;

    public Event OnCombatStart = new();
    public Event OnCombatEnd = new();

    public QVFollowerController followerController => _followerController.OrNull() ?? (_followerController = Get<QVFollowerController>())!;

    /// <summary>Whether the hero is riding. Movement then animates the mount instead of his own body.</summary>
    public bool isUsingMountAnimations => isMountActive && !isMountHidden && activeMountInstance.Alive();

    /// <summary>Whether the mount must be shown again as soon as the hero can sit on it.</summary>
    public bool shouldBringMountBack => isMountActive && isMountHidden && !isMountHiddenByChoice;

    /// <summary>The direction to the targets while riding, otherwise the direction that the actor faces.</summary>
    public Vector3 Forward => FacesTargets ? ToTargets.Unit() : Transform.Forward;

    /// <summary>The direction to the right of <see cref="Forward"/>.</summary>
    public Vector3 Right => FacesTargets ? Vector3.Cross(Vector3.UnitY, ToTargets).Unit() : Transform.Right;

    private bool FacesTargets => isUsingMountAnimations && HasTargets && activeJumpStyle != JumpStyle.Dive;

    private bool HasTargets => targeter.Alive() && targeter.activeTargets.Count > 0;

    private Vector3 ToTargets => (ST.GetTargetsCenterPoint(targeter.activeTargets) - Transform.Position).Flat();

    public bool InCombat() => inCombat;

    public void OverrideTeam(CharacterTeam team) => _team = team;

    /// <summary>Not used by the game.</summary>
    public void SetImmune(bool immune) => immunity.Set(this, immune);

    protected override void Created()
    {
        base.Created();
        targeter = Get<Targeter>()!;
        aimController = Get<AimController>();
        inventory = Get<QVInventory>()!;
    }

    public override IEnumerator Start()
    {
        if (aimController.Alive())
        {
            aimController.owner = this;
            aimController.SetUp();
        }
        if (team == CharacterTeam.Player)
        {
            CalculateDamage();
            ST.MasteryManager.OnActiveTalentsUpdate += UpdateTargeterSpecs;
            stats.OnStatChange += ShouldUpdateDamageCache;
        }
        yield return base.Start();
    }

    // `PlayerController` calls this at the end of its own `Frame`, while the hero can act.
    protected override void Frame()
    {
        if (team != CharacterTeam.Player)
            return;
        PunchWithoutWeapon();
        CheckCombat();
    }

    /// <summary>Turns the actor toward the center of its targets, but only while it is standing.</summary>
    public void RotateTowardsTargets()
    {
        if (currentState == Standing && HasTargets && !AttackDisabledByAnActiveTalent)
            Transform.Rotation = Rotations.Look(ToTargets);
    }

    private void CheckCombat()
    {
        bool fights = ST.GameplayManager.IsInBossFight() || targeter.Alive() && targeter.timePassedSinceNoTargets < CombatEnd;
        if (fights == inCombat)
            return;
        inCombat = fights;
        Log.Info(fights ? "Combat started" : "Combat ended");
        (fights ? OnCombatStart : OnCombatEnd).Raise();
    }
}
