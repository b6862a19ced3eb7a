using System.Numerics;

namespace Game;

/// <summary>The hero. The player controls him with the joystick.</summary>
public partial class PlayerController : QVHumanoidActor
{
    /// <summary>Maximum health of a hero without levels, equipment and talents.</summary>
    internal const float InitialHealth = 150;

    /// <summary>Effects of swimming, for each kind of water.</summary>
    public Dictionary<WaterType, ParticleSystem> waterVfxs = [];

    public ParticleSystem? slideVfx;
    public ParticleSystem? landVfx;
    public ParticleSystem? jumpVfx;

    /// <summary>Shown while the hero is immune after a revival.</summary>
    public ParticleSystem? resImmune;

    /// <summary>The hero's shadow.</summary>
    public SpriteRenderer? shadowRenderer;

    /// <summary>The ring that shows the attack range.</summary>
    public GroundShape? attackYardRenderer;

    /// <summary>Object that tilts with the ground under the hero.</summary>
    public Transform? matchNormals;

    public Transform? shadowParent;

    /// <summary>Parent of the ring that shows the attack range.</summary>
    public Transform? attackYardTransform;

    [NotAuthored] public ZiplineRope? activeRopeSlide;
    [NotAuthored] public CartPointerController? activeCartRail;

    /// <summary>Height of the drop in front of the hero, in units.</summary>
    [NotAuthored] public float activeJumpHeight;

    /// <summary>Position at which a climb ends.</summary>
    [NotAuthored] public Vector3 activeClimbTarget;

    [NotAuthored] public bool justUsedTheSlideRope;
    [NotAuthored] public CharAnimator oldAnimator = null!;
    [NotAuthored] public Joystick joystick = null!;

    /// <summary>Whether the next jump goes farther. Set after a ride.</summary>
    [NotAuthored] public bool shouldBoostJump;

    [NotAuthored] public float currentVignetteAlpha;

    /// <summary>Whether a window covers the game. The hero is frozen during this time.</summary>
    public bool disabledByUi
    {
        get => coveredByUi.IsOn || ST.UIManager.OrNull()?.coveredByWindow.IsOn == true;
        set => coveredByUi.Set(this, value);
    }

    public readonly Hold coveredByUi = new();

    [NotAuthored] public bool justPerformedJump;
    [NotAuthored] public bool gracePeriodForDamageTaken;
    [NotAuthored] public bool swappingLoadout;

    /// <summary>Whether the hero draws his weapons again after the loadout has changed.</summary>
    private bool drawsAfterSwap;

    /// <summary>Whether the attack ring has its combat color, because the hero has targets.</summary>
    [NotAuthored] public bool isInCombat;

    [NotAuthored] public bool isGrounded = true;
    public float stickToGroundForce = 500;

    /// <summary>Not used by the game.</summary>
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

    /// <summary>Whether the Book of Places can't mark the hero's position. He also doesn't roll after jumps in such an area.</summary>
    [NotAuthored] public bool cantMarkThisArea;

    /// <summary>Whether the hero is being revived. This lasts until he stands.</summary>
    [NotAuthored] public bool playerReviving;

    public float playerBaseMovementSpeed = 7.1f;

    /// <summary>Added to the squared distance within which loot comes to the hero. Raised for a while to collect all loot on the ground.</summary>
    [NotAuthored] public int LootDistance;

    /// <summary>Whether the hero stays in his position even if the joystick is moved.</summary>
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

    /// <summary>Whether the hero is teleporting with the Book of Places.</summary>
    [NotAuthored] public bool teleporting;

    /// <summary>Raised when the hero enters a trigger while he can act.</summary>
    public Event<Collider> OnTriggerEnterEvent = new();

    /// <summary>Raised repeatedly while the hero stands where he can practice a profession. Argument: the collider of that place.</summary>
    public Event<Collider> OnTriggerStayEvent = new();

    /// <summary>Raised when the hero's movement state has changed. Arguments: the old and the new state.</summary>
    public Event<PlayerState, PlayerState> OnStateChange = new();

    public Event OnPlayerHeroicLand = new();

    public override bool CanDealDamage =>
        !isDead && !isDisabled && currentState != RopeSliding && !isWeaponsHolstered && !disabledByUi && !disabledByTutorial && !swappingLoadout;

    public override bool CanTakeDamage => base.CanTakeDamage && !disabledByUi && !gracePeriodForDamageTaken && !swappingLoadout;

    public override bool CanBeTargeted => base.CanBeTargeted && !disabledByUi && !isImmune && !swappingLoadout;

    public override bool CanOperate => base.CanOperate && !disabledByUi && !swappingLoadout;

    private static PlayerWorldData World => ST.SaveManager.playerWorldData;

    public static bool canClimb => World.climbUnlocked;

    public static bool canZipline => World.ropeSlideUnlocked;

    public static bool canSwim => World.swimUnlocked;

    /// <summary>Whether the hero has equipped a trial item, which can only hit training dummies.</summary>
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

    /// <summary>Call this once after the hero has been created.</summary>
    public void SetUp()
    {
        SaveManager.options.OnOptionsChanged += CheckForOptionStatus;
        SetDefaultStats();
        SetChar();
        KeepMarksBetweenScenes();
        if (SaveManager.options.showPlayerHealthBar)
            AddHpBar();
        ST.MasteryManager.OnActiveTalentsUpdate += ResetAttackCount;
        ST.MasteryManager.OnMasteryChange += ResetAttackCount;
        ST.MasteryManager.OnTalentsReset += ResetAttackCount;
        ST.OnSceneTransition += ResetAttackCount;
        inventory.OnItemEquipped += OnItemChange;
        inventory.OnItemUnEquipped += OnItemChange;
    }

    /// <summary>Creates the hero's body.</summary>
    public void SetChar()
    {
        if (ST.ContentManager.InstantiatePrefabNonAsync("CharBody", Transform.Position, Transform.Rotation, Transform) is not { } created)
            return;
        charTypeReferences = created.Get<CharTypeReferences>()!;
        charTypeReferences.SyncCharWithHumanoidActor(this);
        rendererComponent = created.GetInChildren<SkinnedRenderer>();
        UpdateAnimatorSpeed(stats.GetActualStatCapped(Stat.MovementSpeed));
        oldAnimator.SetAnimation(AnimationType.Idle);
        if (currentState == Running)
            oldAnimator.SetAnimation(AnimationType.Run);
        charTypeReferences.charDresser.WearOutfit(ST.SaveManager.playerAccountData.outfitData, ignoreCostume: false).Forget();
    }

    /// <summary>Adjusts the speed of the running animation to the hero's movement speed.</summary>
    /// <param name="speed">Value of the movement speed stat.</param>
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
        OnStateChange.Raise(old, state);
    }

    public void Disable(bool active) => Disable(this, active);

    /// <summary>Disables the hero, or releases him. He can act again when every holder has released him.</summary>
    public void Disable(object holder, bool active) => outOfPlay.Set(holder, active);

    /// <summary>Stops and protects the hero, and puts his weapons away, until <see cref="Release"/> is called with the same holder.</summary>
    public void Suspend(object holder)
    {
        joystick.OnPointerUp();
        Disable(holder, true);
        immunity.Set(holder, true);
        HolsterWeapons(true);
    }

    /// <summary>Ends everything with which a holder stops or protects the hero. Game modes don't have to call this when he leaves.</summary>
    public void Release(object holder)
    {
        Disable(holder, false);
        immunity.Set(holder, false);
        HoldBody(holder, false);
        HolsterWeapons(false);
    }

    /// <summary>Releases the joystick and freezes the hero.</summary>
    public void StopMoving()
    {
        joystick.OnPointerUp();
        rb.Velocity = Vector3.Zero;
        HoldBody(this, true);
        Disable(true);
        joystick.OnPointerUp();
        activeMountInstance.OrNull()?.SetIdle();
    }

    /// <summary>Puts the hero's weapons on his back while his loadout changes. If they are already there, as during a ride, they stay there.</summary>
    public void SwappingLoadout(bool isSwapping)
    {
        swappingLoadout = isSwapping;
        if (isSwapping)
            drawsAfterSwap = !isWeaponsHolstered;
        if (drawsAfterSwap)
            HolsterWeapons(isSwapping);
        coveredByUi.Set(nameof(SwappingLoadout), isSwapping);
        teaching.Set(nameof(SwappingLoadout), isSwapping);
    }

    /// <param name="hpPercentage">Fraction (0 to 1) of the maximum health.</param>
    public void TakeEnvironmentalDamage(float hpPercentage) => TakeDamage(stats.GetActualStatCapped(Stat.MaxHp) * hpPercentage);

    protected override void Frame()
    {
        FallPrevention();
        HandleAttackDistance();
        UpdateMount();
        if (!ST.GameplayManager.IsInGame() || !CanOperate)
            return;
        HpCheck();
        // Do this here as well, so that the hero's legs react to a key in the same frame.
        RunOrStand();
        if (isGrounded)
            TiltMarks(Rotations.Between(Vector3.UnitY, groundNormal));
        else
            DropShadow();
        currentState.UpdateState(this);
        base.Frame();
    }

    // Check the hero's surroundings every physics step. Between two rendered frames, he could run far beyond an edge.
    protected override void FixedFrame()
    {
        BrakeChar();
        if (!ST.GameplayManager.IsInGame())
            return;
        ResumeAfterWindows();
        if (CanOperate)
        {
            RunOrStand();
            CheckForParkour();
        }
        // Keep detecting the ground while a window covers the game. If a ride ended in the meantime, the hero would otherwise slide down every slope.
        else if (currentState == Standing && !isDead)
            GroundDetection();
        // A hero who has died in the air would otherwise slide down the slope on which he lands.
        else if (isDead)
            isGrounded |= Physics.RayCast(Transform.Position + Vector3.UnitY * 0.2f, -Vector3.UnitY, 0.3f, groundMask);
        currentState.FixedUpdateState(this);
        StickToGround();
        if (isGrounded && isShadowDropped)
        {
            isShadowDropped = false;
            HoldShadow(ShadowAlpha);
        }
    }

    private void RunOrStand()
    {
        if (!cantMoveByInput)
            SwitchState(isSteered ? Running : Standing);
    }

    private void SetDefaultStats()
    {
        stats.SetStat(Stat.MaxHp, InitialHealth, isDefaultSetting: true);
        stats.SetStat(Stat.CurrentHp, InitialHealth, isDefaultSetting: true);
        stats.SetStat(Stat.HpRegen, 2, isDefaultSetting: true);
        stats.SetStat(Stat.MovementSpeed, 6, isDefaultSetting: true);
    }

    /// <summary>Keeps the shadow and the attack ring when another scene is loaded.</summary>
    private void KeepMarksBetweenScenes()
    {
        if (shadowParent.Alive())
        {
            var parent = shadowParent.Parent;
            shadowParent.SetParent(null);
            shadowParent.Object.SurvivesSceneLoads = true;
            shadowParent.SetParent(parent);
        }
        if (attackYardTransform.Alive())
        {
            attackYardTransform.SetParent(null);
            attackYardTransform.Object.SurvivesSceneLoads = true;
            attackYardTransform.SetParent(ST.WorldManager.OrNull()?.world);
        }
    }

    /// <summary>Updates the hero's clothes. Changes in quick succession are combined.</summary>
    private void OnItemChange(EquipmentSlot slot, QVInventory.QVItemData itemData) =>
        this.OnceSoon(() => charTypeReferences.OrNull()?.charDresser.WearEquipmentSet(inventory.activeEquipment), 0.15f);
}
