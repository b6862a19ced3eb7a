using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>Base class of all actors: team, stats, auras, damage and death.</summary>
public abstract partial class QVActor : Component
{
    private const int AttackCountLimit = 200000;

    [Authored] protected CharacterTeam _team;

    public bool knockBackImmune;

    /// <summary>Whether hits neither knock the actor back nor interrupt it.</summary>
    public bool getHitDistruptionDisabled;

    /// <summary>Damage numbers appear above this point.</summary>
    public Transform headTransform = null!;

    /// <summary>Projectiles and the hero's pistols aim at this point.</summary>
    public Transform centerTransform = null!;

    /// <summary>The visible body, or the actor's own transform if it has no separate one.</summary>
    public Transform bodyTransform = null!;

    [NotAuthored] public CharStats stats = null!;
    [NotAuthored] public ZavikAnimator animator = null!;

    /// <summary>The body's renderer, or null if nothing is drawn.</summary>
    [NotAuthored] public Renderer? rendererComponent;

    /// <summary>The physics body. Missing on actors that never move.</summary>
    [NotAuthored] public Body rb = null!;

    [NotAuthored] public Collider col = null!;

    /// <summary>The health bar above the actor, or null if it isn't shown.</summary>
    [NotAuthored] public HpBarController? hpBar;

    /// <summary>Names of the active auras, oldest first. An aura is a state that doesn't stack.</summary>
    public readonly List<string> auras = [];

    [NotAuthored] public bool isDead;

    // Each of these states can have several holders. Properties such as `isDisabled` only tell whether there is any.
    public readonly Hold outOfPlay = new(), immunity = new(), stillness = new(), teaching = new();

    /// <summary>Whether the actor is out of play, for example during a teleport, a landing or a scripted scene.</summary>
    public bool isDisabled => outOfPlay.IsOn;

    /// <summary>Whether the actor is held by a tutorial. During that time, it neither deals nor takes damage.</summary>
    public bool disabledByTutorial => teaching.IsOn;

    [NotAuthored] public bool isFrozen;
    [NotAuthored] public bool isStaggered;

    /// <summary>Whether a talent or a tool controls the actor's rotation. Movement doesn't change it during that time.</summary>
    [NotAuthored] public bool rotationBeingChangedExternally;

    public bool isImmune => immunity.IsOn;

    /// <summary>Whether the actor reacts to hits like a boss: with a weaker flash and push.</summary>
    [NotAuthored] public bool isSpecialEffectHit;

    [NotAuthored] public bool isSpecialEffectHitOnCd;

    public Event OnMove = new();
    public Event OnIdle = new();
    public Event OnDeath = new();
    public Event OnJump = new();
    public Event OnRevive = new();
    public Event OnClimb = new();
    public Event OnZipline = new();
    public Event OnRail = new();
    public Event OnSwim = new();
    public Event OnWeaponHolster = new();

    /// <summary>Called on the hero for each enemy that is killed.</summary>
    public Event<Enemy> OnEnemyKill = new();

    public Event<QVActor> OnDeathProvideSelf = new();

    /// <summary>Whether an active talent prevents automatic attacks and turning toward targets.</summary>
    [NotAuthored] public bool AttackDisabledByAnActiveTalent;

    /// <summary>Options for hits of the hero that don't have their own.</summary>
    [NotAuthored] public DamageInfo? defaultDamageInfo;

    /// <summary>Whether hits cost no health. Their events are still raised.</summary>
    [NotAuthored] public bool actualDamageTakenPrevented;

    [NotAuthored] public bool testDummyTextShown;
    [NotAuthored] public bool isKnockbackOnCooldown;

    /// <summary>Number of attacks since the last reset, including those that hit nobody. After 199,999 it starts again at 0.</summary>
    [NotAuthored] public int attackCount;

    [NotAuthored] public bool teleportOnCooldown;

    /// <summary>Whether the actor has just teleported. Portals ignore it during this time.</summary>
    [NotAuthored] public bool JustTeleported;

    private QVTalents? _talents;
    private CoreAbilities? _coreAbilities;
    private TalentAbilities? _talentAbilities;

    /// <summary>Raised when the hero has been teleported. Argument: his destination.</summary>
    public Event<Vector3> OnTeleport = new();

    public Event<string> OnAuraStart = new();
    public Event<string> OnAuraEnd = new();

    /// <summary>Raised when an attack strikes, even if it hits nobody. Argument: the new <see cref="attackCount"/>.</summary>
    public Event<int> OnAttackHit = new();

    /// <summary>
    /// Raised after a hit, even if the target dodged it. Some hits, such as damage over time, don't raise it. Arguments: target, amount and source.
    /// </summary>
    public Event<QVActor, float, string?> OnDamageDone = new();

    /// <summary>Called for each tick of damage over time. Arguments: type, amount, source and target.</summary>
    public Event<DecayingDamageType, float, string, QVActor> OnDecayingDamageDone = new();

    /// <summary>
    /// Raised when the hero has been hit, or an actor with <see cref="actualDamageTakenPrevented"/>. Argument: the attacker, or null for hazards such as traps.
    /// </summary>
    public Event<QVActor?> OnGetHit = new();

    public Event<float> OnGetHitProvidesDamage = new();
    public Event<float> OnGetHitProvidesDamageBeforeMitigation = new();

    public CharacterTeam team => _team;

    public Transform head => headTransform;

    public Transform center => centerTransform;

    /// <summary>
    /// Holds the actor's body in place or releases it. While it is held, physics can't move it. It is free again when every holder has released it.
    /// </summary>
    public void HoldBody(object holder, bool isHeld)
    {
        stillness.Set(holder, isHeld);
        if (rb.Alive())
            rb.IsKinematic = stillness.IsOn;
    }

    /// <summary>Whether the actor can deal damage. An actor that can't be targeted, because it is hidden or shielded, can still attack.</summary>
    public virtual bool CanDealDamage => !isDead && !isDisabled && !disabledByTutorial && !isStaggered && !isFrozen && ST.GameplayManager.IsInGame();

    public virtual bool CanTakeDamage => !isDead && !isDisabled && !isImmune && !disabledByTutorial && ST.GameplayManager.IsInGame();

    public virtual bool CanBeTargeted => !isDead && !isDisabled && !disabledByTutorial && ST.GameplayManager.IsInGame();

    public virtual bool IsDead => isDead;

    public virtual bool CanOperate => !isDead && !isDisabled && !isFrozen && ST.GameplayManager.IsInGame();

    protected override void Created()
    {
        stats = Object.GetOrAdd<CharStats>();
        animator = Object.GetOrAdd<ZavikAnimator>();
        rendererComponent = GetInChildren<Renderer>();
        rb = Get<Body>()!;
        col = Get<Collider>()!;
        // Simple actors have no separate body parts, so their own transform is used for all of them.
        headTransform = headTransform.OrNull() ?? Transform;
        centerTransform = centerTransform.OrNull() ?? Transform;
        bodyTransform = bodyTransform.OrNull() ?? Transform;
    }

    protected sealed override void FirstFrame() => Run(Start());

    /// <summary>Routine that starts when the actor becomes active for the first time. Overrides must also run the base class's routine.</summary>
    public virtual IEnumerator Start()
    {
        // Create this component now instead of at the first hit, because it also regenerates health.
        _ = coreAbilities;
        bool all = team != CharacterTeam.Enemy;
        defaultDamageInfo = new(all, all, all, all, FloatingTextType.Normal);
        yield break;
    }

    /// <summary>Called after this actor has hit a target, even if the target dodged or is immune.</summary>
    public virtual void OnDealDamage(QVActor target, float amount) { }

    /// <summary>Called after the actor has taken a hit. If the hit was deadly, the actor is already dead.</summary>
    public virtual void OnTakeDamage(QVActor? damager, float amount, DamageInfo? damageInfo) { }

    /// <summary>Returns the base damage of a hit.</summary>
    public virtual float OnGetDamage() => 0;

    /// <summary>Returns the movement speed to which the actor returns after being slowed or frozen.</summary>
    public virtual float OnGetDefaultMovementSpeed() => 0;

    public float GetDamage() => OnGetDamage();

    public float GetDefaultMovementSpeed() => OnGetDefaultMovementSpeed();

    public float CurrentHealthPercent
    {
        get
        {
            float current = stats.GetActualStatCapped(Stat.CurrentHp), max = stats.GetActualStatCapped(Stat.MaxHp);
            return current <= 0 || max <= 0 ? 0 : current / max * 100;
        }
    }

    // Other components of the actor. They are added on first use.

    public QVTalents talents => _talents.OrNull() ?? (_talents = Object.GetOrAdd<QVTalents>());

    public CoreAbilities coreAbilities
    {
        get
        {
            var found = _coreAbilities.OrNull() ?? (_coreAbilities = Object.GetOrAdd<CoreAbilities>());
            found.owner ??= this;
            return found;
        }
    }

    public TalentAbilities talentAbilities
    {
        get
        {
            if (_talentAbilities.Alive())
                return _talentAbilities;
            _talentAbilities = Object.GetOrAdd<TalentAbilities>();
            _talentAbilities.owner = this;
            return _talentAbilities;
        }
    }

    public void AddAura(string auraName)
    {
        if (auras.Contains(auraName))
            return;
        auras.Add(auraName);
        OnAuraStart.Raise(auraName);
    }

    public bool IsAuraExists(string auraName) => auras.Contains(auraName);

    public void RemoveAura(string auraName)
    {
        if (auras.Remove(auraName))
            OnAuraEnd.Raise(auraName);
    }

    public void OnAttackStartEvent() { }

    /// <summary>Counts an attack. Call this when the attack strikes, even if it hits nobody.</summary>
    public void OnAttackHitEvent()
    {
        attackCount = (attackCount + 1) % AttackCountLimit;
        OnAttackHit.Raise(attackCount);
    }

    public void ResetAttackCount() => attackCount = 0;
}
