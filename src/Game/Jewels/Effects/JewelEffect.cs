using System.Numerics;
using System.Runtime.CompilerServices;

namespace Game;

/// <summary>
/// What an eternal jewel does in the hero's fights. It lives on an object of its own below the hero, made anew after every upgrade; its
/// numbers stand in the jewel's record, each under the name of the property that reads it.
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

    /// <summary>Once, by whoever has made it.</summary>
    public void Initialize(int setStar, int setLevel, JewelDefinition definition)
    {
        if (initialized)
        {
            Log.Error($"[JewelEffect] JewelEffect on {Object.Name} is already initialized.");
            return;
        }
        actionAnimTag = Guid.NewGuid().ToString();
        (Star, Level, Definition, initialized) = (setStar, setLevel, definition, true);
        OnInitialized();
        player.OnAttackHit += OnAttackHit;
    }

    protected virtual void OnInitialized() { }

    /// <param name="attackCount">The hero's running number of this attack.</param>
    protected virtual void OnAttackHit(int attackCount) { }

    protected override void Destroyed()
    {
        if (initialized && !GameLoop.IsEnding)
            player.OnAttackHit -= OnAttackHit;
    }

    // Numbers.

    public bool IsStarUnlocked(int star) => Star >= star;

    /// <summary>The highest reached star that names the value decides; 0 when none does.</summary>
    public bool TryGetSpecialParam(string key, out float value)
    {
        value = 0;
        bool isFound = false;
        for (int star = 0; star <= Star; star++)
            if (TryGetSpecialParam(star, key, out float found))
                (value, isFound) = (found, true);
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

    /// <summary>The value of the property that asks.</summary>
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

    /// <summary>Every so many attacks, at least every one.</summary>
    protected static bool IsNth(int attackCount, float every) => attackCount % Math.Max(1, Whole(every)) == 0;

    // Time.

    /// <summary>An attack that would have called it during its pause is made up for by the first one after: who attacks faster never waits longer.</summary>
    protected bool IsDue(bool isItsAttack)
    {
        isDue |= isItsAttack;
        return isDue && !genericAbilityOnCooldown;
    }

    protected void InitCooldown(float duration)
    {
        if (genericAbilityOnCooldown)
            return;
        (genericAbilityOnCooldown, isDue) = (true, false);
        DelayedAction(() => genericAbilityOnCooldown = false, duration);
    }

    /// <summary>Dies with the jewel's effect.</summary>
    protected void DelayedAction(Action action, float delay) => this.CallAfterStringTag(action, delay, actionAnimTag);

    // Whom and where.

    protected static Vector3 GetCenterOfTargets() => player.targeter.GetCenterOfTargets() ?? player.Transform.Position;

    protected static QVActor? FirstTarget => player.targeter.activeTargets.FirstOrDefault() is { } first && first.Alive() && !first.IsDead ? first : null;

    protected static IEnumerable<QVActor> LivingEnemies(Vector3 center, float radius) =>
        ST.GameplayManager.GetEnemiesInArea(center, radius).Where(enemy => enemy.Alive() && !enemy.IsDead);

    /// <summary>A missing picture costs nothing but itself.</summary>
    protected static SceneObject? SpawnVfx(string vfxName, Vector3 position, float duration) =>
        ST.ContentManager.GetPrefabNonAsync(vfxName) is { } vfx ? ST.GameplayManager.SpawnVfx(vfx, position, Quaternion.Identity, duration) : null;

    /// <summary>An area that strikes whoever stands in it, in rounds, while the jewel is worn.</summary>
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

    // Damage.

    protected static float GetDamage(float damagePercent) => ST.Percent(player.GetDamage(), damagePercent);

    /// <summary>Readouts show the jewel's picture beside the name.</summary>
    protected string GetDamageSourceKey(string visualName) => $"{visualName}$$IconFrom++Jewel_{Definition.family}";

    protected void Hit(QVActor target, float amount, string visualName, bool penetrates = false) =>
        player.DealDamage(target, amount, damageSource: GetDamageSourceKey(visualName), penetrateActiveArmor: penetrates);

    protected void Afflict(QVActor target, float perTick, float duration, float interval, DecayingDamageType type, string visualName)
    {
        if (target.Alive() && !target.IsDead)
            target.coreAbilities.DecayingDamage(perTick, duration, interval, type, player, GetDamageSourceKey(visualName));
    }
}
