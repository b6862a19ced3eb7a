using System.Collections;
using System.Reflection;

namespace Game;

/// <summary>
/// What the talents of an actor share: whose turn it is, what follows him, what his items change. What they do stands in the families:
/// <see cref="TalentFamily"/>.
/// </summary>
public partial class TalentAbilities : Component
{
    /// <summary>Abilities step at least so many seconds, whatever their level has made of the interval.</summary>
    public const float ShortestInterval = 0.1f;

    private static readonly Dictionary<string, Action<TalentAbilities, TalentEffectParams>> handlers = (
        from family in typeof(TalentFamily).Assembly.GetTypes()
        where family.IsSubclassOf(typeof(TalentFamily))
        from operation in family.GetMethods(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly)
        where operation.ReturnType == typeof(void) && operation.GetParameters() is [{ ParameterType: var type }] && type == typeof(TalentEffectParams)
        select operation).ToDictionary(static operation => operation.Name, static operation => (Action<TalentAbilities, TalentEffectParams>)
            typeof(TalentAbilities).GetMethod(nameof(Bind), BindingFlags.NonPublic | BindingFlags.Static)!.MakeGenericMethod(operation.DeclaringType!)
                .Invoke(null, [operation])!);

    private QVActor? _owner;
    private QVHumanoidActor? _ownerHumanoidActor;
    private QVFollowerController? _followerController;
    private MasteryManager? heardMasteries;

    /// <summary>While one of them runs, the owner's own attacks wait.</summary>
    public readonly List<Routine> attackDisablingRoutines = [];

    /// <summary>Called in every frame; abilities add and remove what they need.</summary>
    [NotAuthored] public Action? updateTick;

    [NotAuthored]
    public QVActor owner
    {
        get => _owner.OrNull() ?? (_owner = Get<QVActor>()!);
        set => _owner = value;
    }

    /// <summary>None on an actor without a body that carries weapons.</summary>
    public QVHumanoidActor? ownerHumanoid => _ownerHumanoidActor.OrNull() ?? (_ownerHumanoidActor = Get<QVHumanoidActor>());

    public QVFollowerController? followerController => _followerController.OrNull() ?? (_followerController = Get<QVFollowerController>());

    private static CooldownController cooldownController => ST.GameplayManager.cooldownController;

    private static AuraTracker auraTracker => ST.GameplayManager.auraTrackerController;

    public QVActor GetOwner() => owner;

    public QVHumanoidActor? GetOwnerHumanoid() => ownerHumanoid;

    public QVFollowerController? GetFollowerComponent() => followerController;

    public void SetOwner(QVActor actor) => owner = actor;

    /// <summary>What the talents of one mastery do for this actor.</summary>
    public T Of<T>() where T : TalentFamily, new() => Object.GetOrAdd<T>();

    private static Action<TalentAbilities, TalentEffectParams> Bind<T>(MethodInfo operation) where T : TalentFamily, new()
    {
        var run = operation.CreateDelegate<Action<T, TalentEffectParams>>();
        return (abilities, parameters) => run(abilities.Of<T>(), parameters);
    }

    /// <summary>The ability of a name, or none.</summary>
    public static Action<TalentAbilities, TalentEffectParams>? FindHandler(string name) => handlers.GetValueOrDefault(name);

    /// <summary>Names a talent as the source of damage, and in the panel of buffs.</summary>
    public static string GetDamageSourceKey(int talentId) => "Talent_" + talentId;

    public bool IsFightingSingleTarget() => ST.IsSingleTargetFight(owner.Transform.Position);

    /// <summary>A clip of the owner's body; none with a warning when there is none of that name.</summary>
    public Clip? GetAnimationClip(string clipName)
    {
        var clip = owner.animator.animatorComponent.OrNull()?.FindClip(clipName);
        if (clip is null)
            Log.Warning($"TalentAbilities: Animation clip '{clipName}' not found.");
        return clip;
    }

    protected override void Started()
    {
        owner.OnAuraStart += ProcessAuraStart;
        owner.OnAuraEnd += ProcessAuraEnd;
        if (owner.team != CharacterTeam.Player)
            return;
        heardMasteries = ST.MasteryManager;
        heardMasteries.OnTalentsReset += TalentsReset;
        heardMasteries.OnMasteryChange += TalentsReset;
    }

    protected override void Frame()
    {
        updateTick?.Invoke();
        DualPistolsUpdateTick();
        MoveSnappers();
        owner.AttackDisabledByAnActiveTalent = attackDisablingRoutines.Count > 0;
    }

    /// <summary>Routines end with it: nothing may wait for them.</summary>
    protected override void Deactivated()
    {
        attackDisablingRoutines.Clear();
        isPistolAbilityPlaying = false;
    }

    protected override void Destroyed()
    {
        if (_owner is not null)
        {
            _owner.OnAuraStart -= ProcessAuraStart;
            _owner.OnAuraEnd -= ProcessAuraEnd;
        }
        if (heardMasteries is null)
            return;
        heardMasteries.OnTalentsReset -= TalentsReset;
        heardMasteries.OnMasteryChange -= TalentsReset;
    }

    /// <summary>Holds back the owner's own attacks until a routine is over. Run it beside that routine.</summary>
    internal IEnumerator ManageAttackDisablingCoroutine(Routine routine)
    {
        attackDisablingRoutines.Add(routine);
        // At once: a weapon must not begin a blow in this very frame.
        owner.AttackDisabledByAnActiveTalent = true;
        while (!routine.IsOver)
            yield return null;
        attackDisablingRoutines.Remove(routine);
    }

    /// <summary>
    /// Attacks that a routine holds back count at their usual pace: whatever comes with every so many of them comes all the same, or the ability
    /// would cost more than it brings. Run it beside that routine.
    /// </summary>
    internal IEnumerator GoOnCountingAttacks(Routine routine)
    {
        if (ownerHumanoid is not { activeWeapons: [var weapon, ..] } fighter)
            yield break;
        for (bool isOver = false; !isOver;)
        {
            yield return Wait.Seconds(weapon.GetCooldown());
            isOver = routine.IsOver;
            // Pistols wait for the arms to be up again.
            if (!weapon.Alive() || isOver && weapon.active)
                yield break;
            if (fighter.CanDealDamage && fighter.targeter.OrNull()?.activeTargets.Count > 0)
                fighter.OnAttackHitEvent();
        }
    }

    /// <summary>Lets an effect stay when its maker moves or the scene changes.</summary>
    internal static void SetDontDestroyOnLoad(SceneObject effect)
    {
        effect.Transform.SetParent(null);
        effect.SurvivesSceneLoads = true;
    }
}
