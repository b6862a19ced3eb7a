using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>
/// Base class for the talent abilities of a mastery. Each public method whose only parameter is <see cref="TalentEffectParams"/> is an ability that talent
/// data can refer to by name. Actors get an instance of a subclass when they first use one of its abilities.
/// </summary>
public abstract class TalentFamily : Component
{
    private TalentAbilities? _abilities;

    /// <summary>Methods that end the running abilities.</summary>
    private readonly HashSet<Action> endings = [];

    /// <summary>Increases with each hit of a large attack. When it reaches 1, the next beam is shown.</summary>
    private float dueBeams;

    /// <summary>Data and methods shared by the actor's talent abilities of all masteries.</summary>
    protected TalentAbilities abilities => _abilities.OrNull() ?? (_abilities = Object.GetOrAdd<TalentAbilities>());

    protected QVActor owner => abilities.owner;

    protected QVHumanoidActor? ownerHumanoid => abilities.ownerHumanoid;

    protected QVFollowerController? followerController => abilities.followerController;

    protected static AuraTracker auraTracker => ST.GameplayManager.auraTrackerController;

    protected List<Snapper> activeSnappers => abilities.activeSnappers;

    /// <summary>Called every frame.</summary>
    protected Action? updateTick
    {
        get => abilities.updateTick;
        set => abilities.updateTick = value;
    }

    protected float AttackSpeedFactor => abilities.AttackSpeedFactor;

    protected bool IsFightingSingleTarget() => abilities.IsFightingSingleTarget();

    protected static string GetDamageSourceKey(int talentId) => TalentAbilities.GetDamageSourceKey(talentId);

    protected bool IsTalentModifierExists(string key) => abilities.IsTalentModifierExists(key);

    protected float GetTalentModifierValue(string key, int index) => abilities.GetTalentModifierValue(key, index);

    protected const float HitEffectSeconds = 1.5f;

    protected static readonly DamageInfo withoutCrit = new(
        canCrit: false, canTriggerBloodVfx: false, canLifeSteal: true, canKnockback: true, FloatingTextType.Normal);

    /// <summary>Direction that the owner faces, including while he is riding.</summary>
    protected Vector3 Forward => ownerHumanoid?.Forward ?? owner.Transform.Forward;

    protected Vector3 Center => owner.centerTransform.Position;

    /// <summary>Center of the owner's targets, or null if there are none.</summary>
    protected Vector3? TargetsCenter => ownerHumanoid?.targeter.OrNull()?.GetCenterOfTargets();

    /// <summary>
    /// Calls a method once, when talents are reset or another mastery becomes active, so that it can end an ability. Works only for the hero.
    /// </summary>
    /// <param name="includeRebuilds">Whether to also call it before talents are applied again, which then restarts the ability.</param>
    protected void SubscribeToResets(Action end, bool includeRebuilds = false)
    {
        if (owner.team != CharacterTeam.Player || !endings.Add(end))
            return;
        var masteries = ST.MasteryManager;
        if (includeRebuilds)
            masteries.OnActiveTalentsPreUpdate += End;
        masteries.OnTalentsReset += End;
        masteries.OnMasteryChange += End;

        void End()
        {
            masteries.OnActiveTalentsPreUpdate -= End;
            masteries.OnTalentsReset -= End;
            masteries.OnMasteryChange -= End;
            endings.Remove(end);
            end();
        }
    }

    /// <summary>Returns a percentage of the owner's damage.</summary>
    protected float Damage(float percent) => ST.Percent(owner.GetDamage(), percent);

    protected static float IncreaseBy(float damage, float percent) => damage + ST.Percent(damage, percent);

    /// <summary>Shows a visual effect for a number of seconds. Returns null if its template is missing.</summary>
    protected static SceneObject? Show(string template, Vector3 position, double seconds, Quaternion? rotation = null, Transform? parent = null)
    {
        var effect = ST.MasteryManager.InstantiateTalentPrefab(template, position, rotation, parent);
        effect?.Destroy(seconds);
        return effect;
    }

    /// <summary>Shows the effect of an attack on one of the enemies that it hits.</summary>
    /// <param name="hitCount">
    /// Number of enemies hit by the same attack. If there are many, the effects are smaller, and only some have a beam or a bolt of lightning.
    /// </param>
    protected void ShowHit(string template, Vector3 position, double seconds, int hitCount)
    {
        // If they were even smaller, they would disappear inside the enemies.
        const float minSize = 0.7f;
        float size = GameplayManager.HitVfxSize(hitCount);
        if (Show(template, position, seconds) is not { } effect || size == 1)
            return;
        var beams = effect.GetAllInChildren<LineRenderer>();
        if (beams.Count > 0 && (dueBeams += size * size) >= 1)
        {
            dueBeams--;
            return;
        }
        beams.ForEach(static beam => beam.Object.Active = false);
        effect.Transform.LocalScale *= MathF.Max(minSize, size);
    }

    /// <summary>Creates an object for an ability to move. If the template is missing it is empty, and the ability still works.</summary>
    protected static SceneObject CreateObject(string template, Vector3 position, Quaternion? rotation = null)
    {
        if (ST.MasteryManager.InstantiateTalentPrefab(template, position, rotation) is { } created)
            return created;
        var emptyObject = SceneObject.Create(template);
        emptyObject.Transform.Position = position;
        emptyObject.Transform.Rotation = rotation ?? Quaternion.Identity;
        return emptyObject;
    }

    /// <summary>Shows an effect that follows the owner, even into other scenes, until <see cref="EndSnapper"/> is called.</summary>
    protected Snapper ShowAround(string template, float height)
    {
        var effect = CreateObject(template, owner.Transform.Position);
        SetDontDestroyOnLoad(effect);
        var snapper = new Snapper { transform = effect.Transform, offset = Vector3.UnitY * height };
        activeSnappers.Add(snapper);
        return snapper;
    }

    protected void EndSnapper(Snapper? snapper)
    {
        if (snapper is null)
            return;
        activeSnappers.Remove(snapper);
        TalentAbilities.DestroyEffect(snapper.transform);
    }

    /// <summary>Shrinks an effect, stops its particles, and destroys it after the given number of seconds.</summary>
    protected static void ShrinkAndDestroy(Transform? effect, double seconds)
    {
        if (!effect.Alive())
            return;
        foreach (var particles in effect.Object.GetAllInChildren<ParticleSystem>())
            particles.StopEmitting(withChildren: false);
        effect.TweenScale(0, 0.4);
        effect.Object.Destroy(seconds);
    }

    /// <summary>Deals a percentage of the owner's damage to a target.</summary>
    protected void Strike(QVActor? target, float percent, int talentId, DamageInfo? damageInfo = null) =>
        owner.DealDamage(target, Damage(percent), damageInfo, damageSource: GetDamageSourceKey(talentId));

    /// <summary>Deals an amount of damage to a target.</summary>
    protected void Deal(QVActor? target, float amount, int talentId) => owner.DealDamage(target, amount, damageSource: GetDamageSourceKey(talentId));

    protected void DealArea(Vector3 center, float radius, float amount, int talentId)
    {
        foreach (var hitActor in ST.GameplayManager.GetEnemiesInArea(center, radius))
            Deal(hitActor, amount, talentId);
    }

    protected void StrikeArea(Vector3 center, float radius, float percent, int talentId, DamageInfo? damageInfo = null)
    {
        foreach (var hitActor in ST.GameplayManager.GetEnemiesInArea(center, radius))
            Strike(hitActor, percent, talentId, damageInfo);
    }

    protected void Inflict(DecayingDamageType type, TalentEffectParams parameters)
    {
        if (parameters.OnDamageDone_whoTookDamage is { } hitActor && hitActor.Alive())
            Inflict(type, hitActor, parameters.power, parameters);
    }

    protected void Inflict(DecayingDamageType type, QVActor hitActor, float percent, TalentEffectParams parameters) =>
        hitActor.coreAbilities.DecayingDamage(
            Damage(percent), parameters.duration, Interval(parameters.everyXSeconds), type, owner,
            GetDamageSourceKey(parameters.talentId));

    protected static float Interval(float everyXSeconds) => MathF.Max(everyXSeconds, TalentAbilities.MinInterval);

    /// <summary>Repeatedly damages enemies around a moving effect. Then ends the effect, unless <paramref name="dontDestroy"/> is set.</summary>
    protected IEnumerator TickingArea(
        int talentId, float damagePercent, float tickFreq, float duration, float size, Snapper snapper, string? hitVfxKey = null, string? hitSoundKey = null,
        Tween tweenToKill = default, bool dontDestroy = false)
    {
        tickFreq = Interval(tickFreq);
        for (float elapsed = 0; elapsed < duration && owner.CanOperate && snapper.transform.Alive();)
        {
            var hitActors = ST.GameplayManager.GetEnemiesInArea(snapper.transform.Position, size);
            foreach (var target in hitActors)
            {
                if (!target.Alive() || target.IsDead)
                    continue;
                Strike(target, damagePercent, talentId);
                if (hitVfxKey is not null)
                    ShowHit(hitVfxKey, target.centerTransform.Position, HitEffectSeconds, hitActors.Count);
            }
            if (hitActors.Count > 0 && hitSoundKey is not null)
                ST.AudioManager.PlaySound(hitSoundKey);
            float wait = MathF.Min(tickFreq, duration - elapsed);
            elapsed += wait;
            // The remaining time may be a rounding error, which must not cause another hit.
            if (duration - elapsed < 0.001f || !owner.CanOperate)
                break;
            yield return Wait.Seconds(wait);
        }
        tweenToKill.Stop();
        if (dontDestroy)
            yield break;
        EndSnapper(snapper);
    }

    /// <summary>Repeatedly damages enemies around a position. Doesn't show any effect there.</summary>
    protected IEnumerator TickingAreaStationary(int talentId, float damagePercent, float tickFreq, float duration, float size, Vector3 position)
    {
        tickFreq = Interval(tickFreq);
        for (float elapsed = 0; elapsed < duration; elapsed += tickFreq)
        {
            StrikeArea(position, size, damagePercent, talentId);
            yield return Wait.Seconds(tickFreq);
        }
    }

    /// <summary>Repeatedly deals a fixed amount of damage to enemies around a position.</summary>
    protected IEnumerator TickingAreaStationarySpecificDamage(int talentId, float damage, float tickFreq, float duration, float size, Vector3 position)
    {
        tickFreq = Interval(tickFreq);
        for (float elapsed = 0; elapsed < duration; elapsed += tickFreq)
        {
            DealArea(position, size, damage, talentId);
            yield return Wait.Seconds(tickFreq);
        }
    }

    /// <summary>Adds projectiles to the latest shot of each ranged weapon: one for each target, with the same path.</summary>
    protected async Task ProjectileEnhanceTask(int talentId, string templateKey, Action<ProjectileActors, Vector3, int> actionOnHit)
    {
        await Later.Milliseconds(10);
        if (!this.Alive() || ownerHumanoid is not { } humanoid || !humanoid.targeter.Alive())
            return;
        var template = ST.MasteryManager.GetTalentPrefab(templateKey);
        foreach (var weapon in humanoid.activeWeapons)
        {
            if (weapon is not QVRangedWeapon { cachedProjectileOrder: var shot })
                continue;
            if (!shot.actors.caster.Alive())
                return;
            foreach (var target in humanoid.targeter.activeTargets)
                ST.ProjectileManager.AddGuidedProjectile(shot with
                {
                    projectilePrefab = template,
                    actors = new(owner, target),
                    actionOnHit = (actors, position) => actionOnHit(actors, position, talentId),
                });
        }
    }

    protected static IEnumerable<Enemy> EnemiesAround(Vector3 position, float radius) => ST.GameplayManager.GetEnemiesInArea(position, radius).OfType<Enemy>();

    /// <summary>
    /// Returns an enemy's body so that it can be thrown. The enemy can't act for the given number of seconds. Returns null for bosses, who can't be thrown.
    /// </summary>
    protected Body? PrepareThrow(Enemy enemy, float seconds)
    {
        if (enemy.IsBoss)
            return null;
        var holder = new object();
        enemy.BeginThrow(holder);
        enemy.CallAfter(() => enemy.thrown.Set(holder, false), seconds);
        return enemy.rb.OrNull();
    }

    protected void DragTo(Enemy enemy, Vector3 position, float seconds) =>
        PrepareThrow(enemy, seconds)?.AddVelocity((position - enemy.Transform.Position).Unit() * 15);

    /// <inheritdoc cref="TalentAbilities.SetDontDestroyOnLoad"/>
    protected static void SetDontDestroyOnLoad(SceneObject effect) => TalentAbilities.SetDontDestroyOnLoad(effect);
}
