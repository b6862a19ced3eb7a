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
    public SpriteRenderer? shadowRenderer;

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
    public bool disabledByUi
    {
        get => coveredByUi.IsOn || ST.UIManager.OrNull()?.coveredByWindow.IsOn == true;
        set => coveredByUi.Set(this, value);
    }

    public readonly Hold coveredByUi = new();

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

    private static PlayerWorldData World => ST.SaveManager.playerWorldData;

    public static bool canClimb => World.climbUnlocked;

    public static bool canZipline => World.ropeSlideUnlocked;

    public static bool canSwim => World.swimUnlocked;

    /// <summary>Trial items strike only dummies.</summary>
    public bool IsUsingTestItem => inventory.OrNull()?.testItemEquipped == true;

    protected override void Created()
    {
        _team = CharacterTeam.Player;
        base.Created();
        joystick = ST.UIManager.joyStick!;
        oldAnimator = Get<CharAnimator>()!;
        currentState = Standing;
        Standing.EnterState(this);
    }

    /// <summary>Once after the hero was made.</summary>
    public void SetUp()
    {
        SaveManager.options.OnOptionsChanged += CheckForOptionStatus;
        SetDefaultStats();
        SetChar();
        LayOutMarks();
        if (SaveManager.options.showPlayerHealthBar)
            AddHpBar();
        ST.MasteryManager.OnActiveTalentsUpdate += ResetAttackCount;
        ST.MasteryManager.OnMasteryChange += ResetAttackCount;
        ST.MasteryManager.OnTalentsReset += ResetAttackCount;
        ST.OnSceneTransition += ResetAttackCount;
        inventory.OnItemEquipped += OnItemChange;
        inventory.OnItemUnEquipped += OnItemChange;
    }

    /// <summary>What outlives him must not keep him, and with him his whole scene.</summary>
    protected override void Destroyed()
    {
        base.Destroyed();
        SaveManager.options.OnOptionsChanged -= CheckForOptionStatus;
        ST.OnSceneTransition -= ResetAttackCount;
    }

    /// <summary>Gives the hero his body.</summary>
    public void SetChar()
    {
        if (ST.ContentManager.InstantiatePrefabNonAsync("CharBody", Transform.Position, Transform.Rotation, Transform) is not { } made)
            return;
        charTypeReferences = made.Get<CharTypeReferences>()!;
        charTypeReferences.SyncCharWithHumanoidActor(this);
        rendererComponent = made.GetInChildren<SkinnedRenderer>();
        UpdateAnimatorSpeed(stats.GetActualStatCapped(Stat.MovementSpeed));
        oldAnimator.SetAnimation(AnimationType.Idle);
        if (currentState == Running)
            oldAnimator.SetAnimation(AnimationType.Run);
        charTypeReferences.charDresser.WearOutfit(ST.SaveManager.playerAccountData.outfitData, false).Forget();
    }

    /// <summary>Lets the legs keep pace with the movement speed.</summary>
    /// <param name="speed">The stat.</param>
    public void UpdateAnimatorSpeed(float speed)
    {
        if (charTypeReferences.Alive())
            charTypeReferences.animatorComponent.SetFloat(
                "MoveSpeed", speed / 100 * (speed > 0 ? 0.55f : 0.9f) * 0.75f + 1 + charTypeReferences.animatorSpeedAddition);
    }

    public void SwitchState(PlayerState state)
    {
        if (state == currentState)
            return;
        var old = currentState;
        old.ExitState(this);
        currentState = state;
        state.EnterState(this);
        OnStateChange?.Invoke(old, state);
    }

    public void Disable(bool active) => Disable(this, active);

    /// <summary>Takes him out of play, or lets go; he acts again when nobody holds him any more.</summary>
    public void Disable(object holder, bool active)
    {
        outOfPlay.Set(holder, active);
        withoutInput.Set(holder, active);
    }

    /// <summary>Lets go of the stick and freezes the hero.</summary>
    public void StopMoving()
    {
        joystick.OnPointerUp();
        rb.Velocity = Vector3.Zero;
        HoldBody(this, true);
        Disable(true);
        joystick.OnPointerUp();
        activeMountInstance.OrNull()?.SetIdle();
    }

    public void SwappingLoadout(bool b)
    {
        swappingLoadout = b;
        HolsterWeapons(b);
        coveredByUi.Set(nameof(SwappingLoadout), b);
        teaching.Set(nameof(SwappingLoadout), b);
    }

    /// <param name="hpPercentage">Share of the most health, 0 to 1.</param>
    public void TakeEnvironmentalDamage(float hpPercentage) => TakeDamage(stats.GetActualStatCapped(Stat.MaxHp) * hpPercentage);

    protected override void Frame()
    {
        FallPrevention();
        HandleAttackDistance();
        if (!ST.GameplayManager.IsInGame() || !CanOperate)
            return;
        HpCheck();
        // His legs answer the keys in the same picture.
        RunOrStand();
        if (isGrounded)
            LayMarks(Rotations.Between(Vector3.UnitY, groundNormal));
        else
            DropShadow();
        currentState.UpdateState(this);
        base.Frame();
    }

    /// <summary>Looks where he is going at each step: from one picture to the next he may run a long way beyond an edge.</summary>
    protected override void FixedFrame()
    {
        BrakeChar();
        if (!ST.GameplayManager.IsInGame())
            return;
        GoOnAfterScreens();
        if (CanOperate)
        {
            RunOrStand();
            CheckForParkour();
        }
        // A ride may end under a screen: who does not feel the ground slides down every slope.
        else if (currentState == Standing && !isDead)
            GroundDetection();
        currentState.FixedUpdateState(this);
        StickToGround();
    }

    private void RunOrStand()
    {
        if (!cantMoveByInput)
            SwitchState(isSteered ? Running : Standing);
    }

    private void SetDefaultStats()
    {
        stats.SetStat(Stat.MaxHp, 150, true);
        stats.SetStat(Stat.CurrentHp, 150, true);
        stats.SetStat(Stat.HpRegen, 2, true);
        stats.SetStat(Stat.MovementSpeed, 6, true);
    }

    /// <summary>Shadow and attack ring stay with the hero when scenes change.</summary>
    private void LayOutMarks()
    {
        if (shadowParent.Alive())
        {
            var home = shadowParent.Parent;
            shadowParent.SetParent(null);
            shadowParent.Object.SurvivesSceneLoads = true;
            shadowParent.SetParent(home);
        }
        if (attackYardTransform.Alive())
        {
            attackYardTransform.SetParent(null);
            attackYardTransform.Object.SurvivesSceneLoads = true;
            attackYardTransform.SetParent(ST.WorldManager.OrNull()?.world);
        }
    }

    /// <summary>A burst of changes dresses the hero once.</summary>
    private void OnItemChange(EquipmentSlot slot, QVInventory.QVItemData itemData)
    {
        const string tag = "PlayerItemChangedEventSchedule";
        this.OnceSoon(tag, () => charTypeReferences.OrNull()?.charDresser.WearEquipmentSet(inventory.activeEquipment), 0.15f);
    }
}
