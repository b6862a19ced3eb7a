using System.Numerics;
using System.Runtime.CompilerServices;

namespace Game;

/// <summary>
/// Base class for the special effects of eternal jewels. An effect exists while its jewel is in an equipped item, and is created again after every upgrade. Its
/// values come from the jewel's data, where each value is named after the property that reads it.
/// </summary>
public abstract class JewelEffect : Component
{
    private readonly Dictionary<string, float> parameters = [];
    private bool initialized;
    private bool genericAbilityOnCooldown;
    private bool isDue;
    private string actionAnimTag = "";

    [NotAuthored] public int Star { get; private set; }

    [NotAuthored] public int Level { get; private set; }

    [NotAuthored] public JewelDefinition Definition { get; private set; } = null!;

    protected static PlayerController player => ST.GameplayManager.player;

    /// <summary>Starts the effect. Call this once, after creating the component.</summary>
    public void Initialize(int setStar, int setLevel, JewelDefinition definition)
    {
        if (initialized)
        {
            Log.Error($"[JewelEffect] JewelEffect on {Object.Name} is already initialized.");
            return;
        }
        actionAnimTag = Guid.NewGuid().ToString();
        Star = setStar;
        Level = setLevel;
        Definition = definition;
        initialized = true;
        OnInitialized();
        player.OnAttackHit += OnAttackHit;
    }

    protected virtual void OnInitialized() { }

    /// <param name="attackCount">Sequence number of the hero's attack.</param>
    protected virtual void OnAttackHit(int attackCount) { }

    public bool IsStarUnlocked(int star) => Star >= star;

    /// <summary>Gets a value from the jewel's data. If several stars define it, uses the value of the highest star that the jewel has.</summary>
    public bool TryGetSpecialParam(string key, out float value)
    {
        value = 0;
        bool isFound = false;
        for (int star = 0; star <= Star; star++)
            if (TryGetSpecialParam(star, key, out float found))
            {
                value = found;
                isFound = true;
            }
        return isFound;
    }

    public bool TryGetSpecialParam(int starIndex, string key, out float value)
    {
        value = 0;
        if (Definition.starBenefits.GetValueOrDefault(starIndex) is not { benefitType: StarBenefitType.SpecialEffect } benefit
            || !benefit.parameters.TryGetValue(key, out var parameter))
            return false;
        value = parameter.ValueAt(Level);
        return true;
    }

    /// <summary>Returns the value with the same name as the calling property, or 0 if none of the jewel's stars defines it.</summary>
    protected float Parameter([CallerMemberName] string key = "")
    {
        if (!parameters.TryGetValue(key, out float value))
        {
            TryGetSpecialParam(key, out value);
            parameters[key] = value;
        }
        return value;
    }

    protected static int Whole(float value) => (int)MathF.Round(value);

    /// <summary>
    /// Returns whether <paramref name="attackCount"/> is a multiple of <paramref name="every"/>, which is first rounded to a whole number of at least 1.
    /// </summary>
    protected static bool IsNth(int attackCount, float every) => attackCount % Math.Max(1, Whole(every)) == 0;

    /// <summary>
    /// Returns whether the effect triggers now. If it should have triggered during its cooldown, it does so at the first attack afterwards.
    /// Otherwise attacking faster could make the effect rarer.
    /// </summary>
    protected bool IsDue(bool isTriggerAttack)
    {
        isDue |= isTriggerAttack;
        return isDue && !genericAbilityOnCooldown;
    }

    protected void InitCooldown(float duration)
    {
        if (genericAbilityOnCooldown)
            return;
        genericAbilityOnCooldown = true;
        isDue = false;
        DelayedAction(() => genericAbilityOnCooldown = false, duration);
    }

    /// <summary>Runs an action after a delay in seconds, unless the effect is destroyed first.</summary>
    protected void DelayedAction(Action action, float delay) => this.CallAfterStringTag(action, delay, actionAnimTag);

    protected static Vector3 GetCenterOfTargets() => player.targeter.GetCenterOfTargets() ?? player.Transform.Position;

    protected static QVActor? FirstTarget => player.targeter.activeTargets.FirstOrDefault() is { } first && first.Alive() && !first.IsDead ? first : null;

    protected static IEnumerable<QVActor> LivingEnemies(Vector3 center, float radius) =>
        ST.GameplayManager.GetEnemiesInArea(center, radius).Where(enemy => enemy.Alive() && !enemy.IsDead);

    /// <summary>Shows a visual effect and returns its instance, or null if the effect doesn't exist.</summary>
    protected static SceneObject? SpawnVfx(string vfxName, Vector3 position, float duration) =>
        ST.ContentManager.GetPrefabNonAsync(vfxName) is { } vfx ? ST.GameplayManager.SpawnVfx(vfx, position, Quaternion.Identity, duration) : null;

    /// <summary>
    /// Creates an area that calls <paramref name="strike"/> at regular intervals for each actor inside it. The calls stop early if the jewel is removed.
    /// </summary>
    protected FlamethrowerController? SpawnArea(string vfxName, Vector3 position, float duration, float interval, Action<QVActor> strike)
    {
        if (SpawnVfx(vfxName, position, duration)?.Get<FlamethrowerController>() is not { } area)
            return null;
        area.triggerInterval = interval;
        area.OnTriggersStay += (collider, _) =>
        {
            if (this.Alive() && collider.Get<QVActor>() is { } actor)
                strike(actor);
        };
        return area;
    }

    protected static float GetDamage(float damagePercent) => ST.Percent(player.GetDamage(), damagePercent);

    /// <summary>Returns the name under which the damage statistics list the effect. It includes the jewel's icon.</summary>
    protected string GetDamageSourceKey(string visualName) => $"{visualName}$$IconFrom++Jewel_{Definition.family}";

    protected void Hit(QVActor target, float amount, string visualName, bool penetrates = false) =>
        player.DealDamage(target, amount, damageSource: GetDamageSourceKey(visualName), penetrateActiveArmor: penetrates);

    protected void Afflict(QVActor target, float perTick, float duration, float interval, DecayingDamageType type, string visualName)
    {
        if (target.Alive() && !target.IsDead)
            target.coreAbilities.DecayingDamage(perTick, duration, interval, type, player, GetDamageSourceKey(visualName));
    }
}
