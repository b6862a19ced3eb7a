using System.Collections;
using System.Reflection;

namespace Game;

/// <summary>
/// Data and methods shared by all talent abilities of an actor, such as the queue of animated abilities and the talent modifiers of his items. The abilities
/// themselves are in the subclasses of <see cref="TalentFamily"/>.
/// </summary>
public partial class TalentAbilities : Component
{
    /// <summary>Minimum seconds between ticks of an ability. At high levels, the calculated interval can be 0 or negative.</summary>
    public const float MinInterval = 0.1f;

    private static readonly Dictionary<string, Action<TalentAbilities, TalentEffectParams>> handlers = (
        from family in typeof(TalentFamily).Assembly.GetTypes()
        where family.IsSubclassOf(typeof(TalentFamily))
        from method in family.GetMethods(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly)
        where method.ReturnType == typeof(void) && method.GetParameters() is [{ ParameterType: var type }] && type == typeof(TalentEffectParams)
        select method).ToDictionary(static method => method.Name, static method => (Action<TalentAbilities, TalentEffectParams>)
            typeof(TalentAbilities).GetMethod(nameof(Bind), BindingFlags.NonPublic | BindingFlags.Static)!.MakeGenericMethod(method.DeclaringType!)
                .Invoke(null, [method])!);

    private QVActor? _owner;
    private QVHumanoidActor? _ownerHumanoidActor;
    private QVFollowerController? _followerController;

    /// <summary>Running routines during which the owner can't attack.</summary>
    public readonly List<Routine> attackDisablingRoutines = [];

    /// <summary>Whether the owner can't attack because of a talent of this component.</summary>
    private bool hasDisabledAttacks;

    /// <summary>Called every frame. Abilities add and remove their own callbacks.</summary>
    [NotAuthored] public Action? updateTick;

    [NotAuthored]
    public QVActor owner
    {
        get => _owner.OrNull() ?? (_owner = Get<QVActor>()!);
        set => _owner = value;
    }

    /// <summary>The owner, or null if he isn't a humanoid who can hold weapons.</summary>
    public QVHumanoidActor? ownerHumanoid => _ownerHumanoidActor.OrNull() ?? (_ownerHumanoidActor = Get<QVHumanoidActor>());

    public QVFollowerController? followerController => _followerController.OrNull() ?? (_followerController = Get<QVFollowerController>());

    /// <summary>Not used by the game.</summary>
    private static CooldownController cooldownController => ST.GameplayManager.cooldownController;

    private static AuraTracker auraTracker => ST.GameplayManager.auraTrackerController;

    /// <summary>Not used by the game.</summary>
    public QVActor GetOwner() => owner;

    /// <summary>Not used by the game.</summary>
    public QVHumanoidActor? GetOwnerHumanoid() => ownerHumanoid;

    /// <summary>Not used by the game.</summary>
    public QVFollowerController? GetFollowerComponent() => followerController;

    /// <summary>Not used by the game.</summary>
    public void SetOwner(QVActor actor) => owner = actor;

    /// <summary>Returns this actor's abilities of one mastery. Adds the component if it doesn't exist yet.</summary>
    public T Of<T>() where T : TalentFamily, new() => Object.GetOrAdd<T>();

    private static Action<TalentAbilities, TalentEffectParams> Bind<T>(MethodInfo method) where T : TalentFamily, new()
    {
        var run = method.CreateDelegate<Action<T, TalentEffectParams>>();
        return (abilities, parameters) => run(abilities.Of<T>(), parameters);
    }

    /// <summary>Returns the ability with the given name, or null if there is none.</summary>
    public static Action<TalentAbilities, TalentEffectParams>? FindHandler(string name) => handlers.GetValueOrDefault(name);

    /// <summary>Returns the key that identifies a talent in damage statistics and in the aura tracker.</summary>
    public static string GetDamageSourceKey(int talentId) => "Talent_" + talentId;

    public bool IsFightingSingleTarget() => ST.IsSingleTargetFight(owner.Transform.Position);

    /// <summary>Returns an animation clip of the owner. Logs a warning and returns null if there is none with this name.</summary>
    public Clip? GetAnimationClip(string clipName)
    {
        var clip = owner.animator.animatorComponent.OrNull()?.FindClip(clipName);
        if (clip is null)
            Log.Warning($"TalentAbilities: Animation clip '{clipName}' not found.");
        return clip;
    }

    protected override void FirstFrame()
    {
        owner.OnAuraStart += ProcessAuraStart;
        owner.OnAuraEnd += ProcessAuraEnd;
        if (owner.team != CharacterTeam.Player)
            return;
        ST.MasteryManager.OnTalentsReset += TalentsReset;
        ST.MasteryManager.OnMasteryChange += TalentsReset;
    }

    protected override void Frame()
    {
        updateTick?.Invoke();
        DualPistolsUpdateTick();
        MoveSnappers();
        // Not when the routine ends, because the next ability in the queue may follow without a pause.
        if (attackDisablingRoutines.Count == 0)
            AllowAttacks();
    }

    private void AllowAttacks()
    {
        if (hasDisabledAttacks)
            owner.AttackDisabledByAnActiveTalent = hasDisabledAttacks = false;
    }

    protected override void Deactivated()
    {
        // Routines end when the component is deactivated, so nothing may wait for them any longer.
        attackDisablingRoutines.Clear();
        AllowAttacks();
        isPistolAbilityPlaying = false;
    }

    /// <summary>Prevents the owner from attacking until another routine is over. Start it together with that routine.</summary>
    internal IEnumerator ManageAttackDisablingCoroutine(Routine routine)
    {
        attackDisablingRoutines.Add(routine);
        // Set this immediately. Otherwise a weapon could still start an attack in this frame.
        owner.AttackDisabledByAnActiveTalent = hasDisabledAttacks = true;
        while (!routine.IsOver)
            yield return null;
        attackDisablingRoutines.Remove(routine);
    }

    /// <summary>
    /// Counts the attacks that the owner would have made during another routine, so that talents triggered by a number of attacks aren't delayed.
    /// Otherwise frequent abilities could reduce his total damage. Start it together with that routine.
    /// </summary>
    internal IEnumerator KeepCountingAttacks(Routine routine)
    {
        if (ownerHumanoid is not { activeWeapons: [var weapon, ..] } humanoid)
            yield break;
        for (bool isOver = false; !isOver;)
        {
            yield return Wait.Seconds(weapon.GetCooldown());
            isOver = routine.IsOver;
            // After the routine, count one more attack for pistols, which can't attack until the arms are raised again.
            if (!weapon.Alive() || isOver && weapon.active)
                yield break;
            if (humanoid.CanDealDamage && humanoid.targeter.OrNull()?.activeTargets.Count > 0)
                humanoid.OnAttackHitEvent();
        }
    }

    /// <summary>Detaches an effect from its parent and keeps it when the scene changes.</summary>
    internal static void SetDontDestroyOnLoad(SceneObject effect)
    {
        effect.Transform.SetParent(null);
        effect.SurvivesSceneLoads = true;
    }
}
