using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>
/// What the talents of one mastery do. Every public operation that takes nothing but <see cref="TalentEffectParams"/> is an ability that content
/// can name. One of each family belongs to an actor who uses it.
/// </summary>
public abstract partial class TalentFamily : Component
{
    private TalentAbilities? _abilities;

    /// <summary>What all families of the actor share: his turn, what follows him, what his items change.</summary>
    protected TalentAbilities abilities => _abilities.OrNull() ?? (_abilities = Object.GetOrAdd<TalentAbilities>());

    protected QVActor owner => abilities.owner;

    protected QVHumanoidActor? ownerHumanoid => abilities.ownerHumanoid;

    protected QVFollowerController? followerController => abilities.followerController;

    protected static CooldownController cooldownController => ST.GameplayManager.cooldownController;

    protected static AuraTracker auraTracker => ST.GameplayManager.auraTrackerController;

    protected List<Snapper> activeSnappers => abilities.activeSnappers;

    /// <summary>Called in every frame.</summary>
    protected Action? updateTick
    {
        get => abilities.updateTick;
        set => abilities.updateTick = value;
    }

    protected float AttackPace => abilities.AttackPace;

    protected bool IsFightingSingleTarget() => abilities.IsFightingSingleTarget();

    protected static string GetDamageSourceKey(int talentId) => TalentAbilities.GetDamageSourceKey(talentId);

    protected bool IsTalentModifierExists(string key) => abilities.IsTalentModifierExists(key);

    protected float GetTalentModifierValue(string key, int index) => abilities.GetTalentModifierValue(key, index);

    protected const float HitEffectSeconds = 1.5f;

    protected static readonly DamageInfo withoutCrit = new(
        canCrit: false, canTriggerBloodVfx: false, canLifeSteal: true, canKnockback: true, FloatingTextType.Normal);

    /// <summary>Where the owner faces, also in the saddle.</summary>
    protected Vector3 Forward => ownerHumanoid?.Forward ?? owner.Transform.Forward;

    protected Vector3 Center => owner.centerTransform.Position;

    /// <summary>None without targets.</summary>
    protected Vector3? TargetsCenter => ownerHumanoid?.targeter.OrNull()?.GetCenterOfTargets();

    /// <summary>Lasting things of the hero's talents end when the talents are reset or another mastery becomes active.</summary>
    /// <param name="alsoOfRebuilds">Ends whenever the talents are applied anew, and so begins again with them.</param>
    protected void HearOfResets(Action end, bool alsoOfRebuilds = false)
    {
        if (owner.team != CharacterTeam.Player)
            return;
        StopHearingOfResets(end);
        if (alsoOfRebuilds)
            ST.MasteryManager.OnActiveTalentsPreUpdate += end;
        ST.MasteryManager.OnTalentsReset += end;
        ST.MasteryManager.OnMasteryChange += end;
    }

    protected void StopHearingOfResets(Action end)
    {
        if (owner.team != CharacterTeam.Player)
            return;
        ST.MasteryManager.OnActiveTalentsPreUpdate -= end;
        ST.MasteryManager.OnTalentsReset -= end;
        ST.MasteryManager.OnMasteryChange -= end;
    }

    /// <summary>Percent of the owner's damage.</summary>
    protected float Damage(float percent) => ST.Percent(owner.GetDamage(), percent);

    protected static float Raised(float damage, float percent) => damage + ST.Percent(damage, percent);

    protected static bool Passes(float chance) => chance >= Rng.Value * 100;

    /// <summary>One of the owner's stats is higher for a while.</summary>
    protected void LendStat(Stat stat, float amount, float seconds, Action? atEnd = null)
    {
        owner.stats.AddStat(stat, amount);
        this.CallAfter(
            () =>
            {
                owner.stats.RemoveStat(stat, amount);
                atEnd?.Invoke();
            },
            seconds);
    }

    /// <summary>An effect that is gone after some seconds; none when its template is missing.</summary>
    protected static SceneObject? Show(string template, Vector3 place, double seconds, Quaternion? rotation = null, Transform? parent = null)
    {
        var effect = ST.MasteryManager.InstantiateTalentPrefab(template, place, rotation, parent);
        effect?.Destroy(seconds);
        return effect;
    }

    /// <summary>What an ability moves about. It works unseen when the template is missing.</summary>
    protected static SceneObject Make(string template, Vector3 place, Quaternion? rotation = null)
    {
        if (ST.MasteryManager.InstantiateTalentPrefab(template, place, rotation) is { } made)
            return made;
        var unseen = SceneObject.Create(template);
        (unseen.Transform.Position, unseen.Transform.Rotation) = (place, rotation ?? Quaternion.Identity);
        return unseen;
    }

    /// <summary>An effect that goes with the owner until <see cref="EndSnapper"/>, also into another scene.</summary>
    protected Snapper ShowAround(string template, float height)
    {
        var effect = Make(template, owner.Transform.Position);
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

    /// <summary>An effect that no longer does anything shrinks; what is in the air comes to its end.</summary>
    protected static void DieDown(Transform? effect, double seconds)
    {
        if (!effect.Alive())
            return;
        foreach (var particles in effect.Object.GetAllInChildren<ParticleSystem>())
            particles.StopEmitting(withChildren: false);
        effect.TweenScale(0, 0.4);
        effect.Object.Destroy(seconds);
    }

    /// <summary>One hit of a talent.</summary>
    /// <param name="percent">Of the owner's damage.</param>
    protected void Strike(QVActor? target, float percent, int talentId, DamageInfo? damageInfo = null) =>
        owner.DealDamage(target, Damage(percent), damageInfo, damageSource: GetDamageSourceKey(talentId));

    /// <summary>The same with an amount of its own.</summary>
    protected void Deal(QVActor? target, float amount, int talentId) => owner.DealDamage(target, amount, damageSource: GetDamageSourceKey(talentId));

    protected void DealArea(Vector3 center, float radius, float amount, int talentId)
    {
        foreach (var struck in ST.GameplayManager.GetEnemiesInArea(center, radius))
            Deal(struck, amount, talentId);
    }

    protected void StrikeArea(Vector3 center, float radius, float percent, int talentId, DamageInfo? damageInfo = null)
    {
        foreach (var struck in ST.GameplayManager.GetEnemiesInArea(center, radius))
            Strike(struck, percent, talentId, damageInfo);
    }

    protected void Inflict(DecayingDamageType type, TalentEffectParams parameters)
    {
        if (parameters.OnDamageDone_whoTookDamage is { } struck && struck.Alive())
            Inflict(type, struck, parameters.power, parameters);
    }

    protected void Inflict(DecayingDamageType type, QVActor struck, float percent, TalentEffectParams parameters) =>
        struck.coreAbilities.DecayingDamage(
            Damage(percent), parameters.duration, Interval(parameters.everyXSeconds), type, owner,
            GetDamageSourceKey(parameters.talentId));

    protected static float Interval(float everyXSeconds) => MathF.Max(everyXSeconds, TalentAbilities.ShortestInterval);

    /// <summary>Strikes again and again around an effect that moves with its snapper, then ends both.</summary>
    protected IEnumerator TickingArea(
        int talentId, float damagePercent, float tickFreq, float duration, float size, Snapper snapper, string? hitVfxKey = null, string? hitSoundKey = null,
        Tween tweenToKill = default, bool dontDestroy = false)
    {
        tickFreq = Interval(tickFreq);
        for (float elapsed = 0; elapsed < duration && owner.CanOperate && snapper.transform.Alive();)
        {
            var struck = ST.GameplayManager.GetEnemiesInArea(snapper.transform.Position, size);
            foreach (var target in struck)
            {
                if (!target.Alive() || target.IsDead)
                    continue;
                Strike(target, damagePercent, talentId);
                if (hitVfxKey is not null)
                    ST.MasteryManager.InstantiateTalentPrefab(hitVfxKey, target.centerTransform.Position)?.Destroy(HitEffectSeconds);
            }
            if (struck.Count > 0 && hitSoundKey is not null)
                ST.AudioManager.PlaySound(hitSoundKey);
            float wait = MathF.Min(tickFreq, duration - elapsed);
            elapsed += wait;
            if (elapsed >= duration || !owner.CanOperate)
                break;
            yield return Wait.Seconds(wait);
        }
        tweenToKill.Stop();
        if (dontDestroy)
            yield break;
        EndSnapper(snapper);
    }

    /// <summary>Strikes again and again around a place. The effect there is the caller's.</summary>
    protected IEnumerator TickingAreaStationary(int talentId, float damagePercent, float tickFreq, float duration, float size, Vector3 position)
    {
        tickFreq = Interval(tickFreq);
        for (float elapsed = 0; elapsed < duration; elapsed += tickFreq)
        {
            StrikeArea(position, size, damagePercent, talentId);
            yield return Wait.Seconds(tickFreq);
        }
    }

    /// <summary>The same with a fixed amount.</summary>
    protected IEnumerator TickingAreaStationarySpecificDamage(int talentId, float damage, float tickFreq, float duration, float size, Vector3 position)
    {
        tickFreq = Interval(tickFreq);
        for (float elapsed = 0; elapsed < duration; elapsed += tickFreq)
        {
            DealArea(position, size, damage, talentId);
            yield return Wait.Seconds(tickFreq);
        }
    }

    /// <summary>Adds a projectile of the talent to the shot that has just left each ranged weapon, one for every target.</summary>
    protected async Task ProjectileEnhanceTask(int talentId, string templateKey, Action<ProjectileActors, Vector3, int> actionOnHit)
    {
        await Later.Milliseconds(10);
        if (!this.Alive() || ownerHumanoid is not { } shooter || !shooter.targeter.Alive())
            return;
        var template = ST.MasteryManager.GetTalentPrefab(templateKey);
        foreach (var weapon in shooter.activeWeapons)
        {
            if (weapon is not QVRangedWeapon { cachedProjectileOrder: var shot })
                continue;
            if (!shot.actors.caster.Alive())
                return;
            foreach (var target in shooter.targeter.activeTargets)
                ST.ProjectileManager.AddGuidedProjectile(new(
                    shot.isGuided, template, shot.projectileSpawnPosition, new(owner, target), (actors, place) => actionOnHit(actors, place, talentId),
                    shot.travelSpeed, shot.arcHeight, shot.sideArcHeight, shot.nonGuidedTargetPosition, shot.animatedAppear, shot.sineFrequency,
                    shot.sineAmplitude, shot.easing, shot.easingMagnitude, shot.ricochet));
        }
    }

    protected static IEnumerable<Enemy> EnemiesAround(Vector3 place, float radius) => ST.GameplayManager.GetEnemiesInArea(place, radius).OfType<Enemy>();

    /// <summary>An enemy's body, to be thrown about: he does nothing of his own meanwhile. None of bosses, who stand firm.</summary>
    protected Body? TakeHoldOf(Enemy enemy, float seconds)
    {
        if (enemy.genericType == EnemyGenericType.BossMob)
            return null;
        enemy.StopMoving();
        var throwing = new object();
        enemy.thrown.Set(throwing, true);
        enemy.CallAfter(() => enemy.thrown.Set(throwing, false), seconds);
        return enemy.rb.OrNull();
    }

    protected void DragTo(Enemy enemy, Vector3 place, float seconds) =>
        TakeHoldOf(enemy, seconds)?.AddVelocity((place - enemy.Transform.Position).Unit() * 15);

    /// <summary>Lets an effect stay when its maker moves or the scene changes.</summary>
    protected static void SetDontDestroyOnLoad(SceneObject effect) => TalentAbilities.SetDontDestroyOnLoad(effect);
}
