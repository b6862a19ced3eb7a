using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>A fighter with a body that carries weapons: the hero.</summary>
public partial class QVHumanoidActor : QVActor
{
    /// <summary>Seconds without a target after which a fight is over.</summary>
    private const float CombatEnd = 2.5f;

    [NotAuthored] public Targeter targeter = null!;

    /// <summary>The arms that follow the enemies, or none.</summary>
    [NotAuthored] public AimController? aimController;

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

    /// <summary>What others need of the body that is worn.</summary>
    [NotAuthored] public CharTypeReferences charTypeReferences = null!;

    /// <summary>The stick does not move the hero.</summary>
    public bool cantMoveByInput
    {
        get => withoutInput.IsOn;
        set => withoutInput.Set(this, value);
    }

    public readonly Hold withoutInput = new();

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

    private QVFollowerController? _followerController;

    public QVHumanoidActor() => currentState = Standing;

    public event Action? OnCombatStart;
    public event Action? OnCombatEnd;

    public QVFollowerController followerController => _followerController.OrNull() ?? (_followerController = Get<QVFollowerController>())!;

    /// <summary>Movement moves the mount instead of the hero's own body.</summary>
    public bool isUsingMountAnimations => isMountActive && !isMountHidden && activeMountInstance.Alive();

    /// <summary>Whoever dies on a wall or a rope lies on the ground.</summary>
    public bool shouldBringMountBack => isMountActive && isMountHidden && !isMountHiddenByChoice && !isDead;

    /// <summary>In the saddle toward the targets; else where the actor looks.</summary>
    public Vector3 Forward => FacesTargets ? ToTargets.Unit() : Transform.Forward;

    /// <inheritdoc cref="Forward"/>
    public Vector3 Right => FacesTargets ? Vector3.Cross(Vector3.UnitY, ToTargets).Unit() : Transform.Right;

    private bool FacesTargets => isUsingMountAnimations && HasTargets && activeJumpStyle != JumpStyle.Dive;

    private bool HasTargets => targeter.Alive() && targeter.activeTargets.Count > 0;

    private Vector3 ToTargets => (ST.GetTargetsCenterPoint(targeter.activeTargets) - Transform.Position).Flat();

    public bool InCombat() => inCombat;

    public void OverrideTeam(CharacterTeam team) => _team = team;

    public void SetImmune(bool immune) => isImmune = immune;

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

    /// <summary>The hero's controller runs it last, while he can act.</summary>
    protected override void Frame()
    {
        if (team != CharacterTeam.Player)
            return;
        PunchWithoutWeapon();
        CheckCombat();
    }

    /// <summary>Turns the standing actor to the middle of his targets.</summary>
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
        (fights ? OnCombatStart : OnCombatEnd)?.Invoke();
    }
}
