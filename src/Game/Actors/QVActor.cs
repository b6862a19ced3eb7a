using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>Base of every fighter: side, stats, auras, damage, death.</summary>
public abstract partial class QVActor : Component
{
    private const int AttackCountLimit = 200000;

    [Authored] protected CharacterTeam _team;

    public bool knockBackImmune;

    /// <summary>Neither knockback nor hit reactions.</summary>
    public bool getHitDistruptionDisabled;

    /// <summary>Damage numbers rise from here.</summary>
    public Transform headTransform = null!;

    /// <summary>What projectiles and aiming hands go for.</summary>
    public Transform centerTransform = null!;

    /// <summary>The visible body below the actor.</summary>
    public Transform bodyTransform = null!;

    [NotAuthored] public CharStats stats = null!;
    [NotAuthored] public ZavikAnimator animator = null!;

    /// <summary>The main part of the body that is drawn, or none.</summary>
    [NotAuthored] public Renderer? rendererComponent;

    /// <summary>Absent on actors that never move.</summary>
    [NotAuthored] public Body rb = null!;

    [NotAuthored] public Collider col = null!;

    /// <summary>The bar above the actor, or none.</summary>
    [NotAuthored] public HpBarController? hpBar;

    /// <summary>Names of the active auras, in the order in which they came.</summary>
    public readonly List<string> auras = [];

    [NotAuthored] public bool isDead;

    // What several features may ask of an actor at once. The plain fields below are the actor's own voice among them.
    public readonly Hold outOfPlay = new(), immunity = new(), stillness = new(), teaching = new();

    /// <summary>Out of play: teleport, landing, scripted phases.</summary>
    public bool isDisabled
    {
        get => outOfPlay.IsOn;
        set => outOfPlay.Set(this, value);
    }

    /// <summary>A lesson holds him: nobody hurts him, and he hurts nobody.</summary>
    public bool disabledByTutorial
    {
        get => teaching.IsOn;
        set => teaching.Set(this, value);
    }

    [NotAuthored] public bool isFrozen;
    [NotAuthored] public bool isStaggered;

    /// <summary>A talent or a tool steers the facing; movement leaves it alone.</summary>
    [NotAuthored] public bool rotationBeingChangedExternally;

    public bool isImmune
    {
        get => immunity.IsOn;
        set => immunity.Set(this, value);
    }

    /// <summary>The strong hit flash of bosses.</summary>
    [NotAuthored] public bool isSpecialEffectHit;

    [NotAuthored] public bool isSpecialEffectHitOnCd;

    // Callback lists that others assign, add to and raise.
    [NotAuthored] public Action? OnMove;
    [NotAuthored] public Action? OnIdle;
    [NotAuthored] public Action? OnDeath;
    [NotAuthored] public Action? OnJump;
    [NotAuthored] public Action? OnRevive;
    [NotAuthored] public Action? OnClimb;
    [NotAuthored] public Action? OnZipline;
    [NotAuthored] public Action? OnRail;
    [NotAuthored] public Action? OnSwim;
    [NotAuthored] public Action? OnWeaponHolster;

    /// <summary>Raised on the hero for each kill.</summary>
    [NotAuthored] public Action<Enemy>? OnEnemyKill;

    [NotAuthored] public Action<QVActor>? OnDeathProvideSelf;

    /// <summary>A running talent holds back the automatic attacks and the turning toward targets.</summary>
    [NotAuthored] public bool AttackDisabledByAnActiveTalent;

    /// <summary>For the hero's hits without options of their own.</summary>
    [NotAuthored] public DamageInfo? defaultDamageInfo;

    /// <summary>Hits cost no health but are told all the same.</summary>
    [NotAuthored] public bool actualDamageTakenPrevented;

    [NotAuthored] public bool testDummyTextShown;
    [NotAuthored] public bool isKnockbackOnCooldown;

    /// <summary>Attack hits so far, 0 to 199999; then it begins anew.</summary>
    [NotAuthored] public int attackCount;

    [NotAuthored] public bool teleportOnCooldown;

    /// <summary>Portals leave an actor alone that has just come through one.</summary>
    [NotAuthored] public bool JustTeleported;

    private QVTalents? _talents;
    private CoreAbilities? _coreAbilities;
    private TalentAbilities? _talentAbilities;

    /// <summary>Where a finished teleport has led.</summary>
    public event Action<Vector3>? OnTeleport;

    public event Action<string>? OnAuraStart;
    public event Action<string>? OnAuraEnd;

    /// <summary>The new count of attack hits.</summary>
    public event Action<int>? OnAttackHit;

    /// <summary>Target, amount, source of the damage.</summary>
    public event Action<QVActor, float, string?>? OnDamageDone;

    /// <summary>Kind, amount, key and target of a tick of lasting damage.</summary>
    [NotAuthored] public Action<DecayingDamageType, float, string, QVActor>? OnDecayingDamageDone;

    /// <summary>Who has struck; none for traps.</summary>
    public event Action<QVActor?>? OnGetHit;

    public event Action<float>? OnGetHitProvidesDamage;
    public event Action<float>? OnGetHitProvidesDamageBeforeMitigation;

    public CharacterTeam team => _team;

    public Transform head => headTransform;

    public Transform center => centerTransform;

    // What an actor may do now. Asked in every frame: no side effects.

    /// <summary>Nothing moves the body but what is written to its place, until all who hold it let go.</summary>
    public void HoldBody(object holder, bool isHeld)
    {
        stillness.Set(holder, isHeld);
        if (rb.Alive())
            rb.IsKinematic = stillness.IsOn;
    }

    /// <summary>Does not ask whether he can be targeted: a hidden or shielded fighter still strikes.</summary>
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
        // Simple figures name no parts of their body: their own place stands for all of them.
        headTransform = headTransform.OrNull() ?? Transform;
        centerTransform = centerTransform.OrNull() ?? Transform;
        bodyTransform = bodyTransform.OrNull() ?? Transform;
    }

    protected sealed override void Started() => Run(Start());

    /// <summary>Begins when the actor first becomes active. An override runs the base's routine beside its own.</summary>
    public virtual IEnumerator Start()
    {
        // Created now and not at the first blow, since it also lets wounds heal.
        _ = coreAbilities;
        bool all = team != CharacterTeam.Enemy;
        defaultDamageInfo = new(all, all, all, all, FloatingTextType.Normal);
        yield break;
    }

    /// <summary>After the target has taken a hit of this actor.</summary>
    public virtual void OnDealDamage(QVActor target, float amount) { }

    /// <summary>After a hit, its death and its events.</summary>
    public virtual void OnTakeDamage(QVActor? damager, float amount, DamageInfo? damageInfo) { }

    /// <summary>The base damage of one hit.</summary>
    public virtual float OnGetDamage() => 0;

    /// <summary>The speed that slow and freeze give back.</summary>
    public virtual float OnGetDefaultMovementSpeed() => 0;

    public float GetDamage() => OnGetDamage();

    public float GetDefaultMovementSpeed() => OnGetDefaultMovementSpeed();

    public float CurrentHealthPercent
    {
        get
        {
            float current = stats.GetActualStatCapped(Stat.CurrentHp), most = stats.GetActualStatCapped(Stat.MaxHp);
            return current <= 0 || most <= 0 ? 0 : current / most * 100;
        }
    }

    // The actor's other components, added when first asked for.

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

    // Auras: named states that do not stack.

    public void AddAura(string auraName)
    {
        if (auras.Contains(auraName))
            return;
        auras.Add(auraName);
        OnAuraStart?.Invoke(auraName);
    }

    public bool IsAuraExists(string auraName) => auras.Contains(auraName);

    public void RemoveAura(string auraName)
    {
        if (auras.Remove(auraName))
            OnAuraEnd?.Invoke(auraName);
    }

    // Attacks.

    public void OnAttackStartEvent() { }

    /// <summary>Counts one attack hit.</summary>
    public void OnAttackHitEvent()
    {
        attackCount = (attackCount + 1) % AttackCountLimit;
        OnAttackHit?.Invoke(attackCount);
    }

    public void ResetAttackCount() => attackCount = 0;
}
