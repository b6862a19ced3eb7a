using System.Collections;
using System.Numerics;

namespace Game;

// What serves every mastery.
public partial class TalentAbilities
{
    private const float HitEffectSeconds = 1.5f;

    private static readonly DamageInfo withoutCrit = new(
        canCrit: false, canTriggerBloodVfx: false, canLifeSteal: true, canKnockback: true, FloatingTextType.Normal);

    /// <summary>For damage done: lasting damage on whom the owner has struck.</summary>
    public void InflictBleed(TalentEffectParams parameters)
    {
        if (Passes(parameters.chance))
            Inflict(DecayingDamageType.Bleed, parameters);
    }

    /// <summary>As <see cref="InflictBleed"/>; without a chance always.</summary>
    public void InflictPoison(TalentEffectParams parameters)
    {
        if (parameters.chance <= 0 || parameters.chance > Rng.Value * 100)
            Inflict(DecayingDamageType.Poison, parameters);
    }

    /// <summary>For hits taken: strikes back.</summary>
    public void ThornsAura(TalentEffectParams parameters)
    {
        if (Passes(parameters.chance))
            Strike(parameters.OnGetHit_whoDidDamage, parameters.power, parameters.talentId, withoutCrit);
    }

    /// <summary>Where the owner faces, also in the saddle.</summary>
    private Vector3 Forward => ownerHumanoid?.Forward ?? owner.Transform.Forward;

    private Vector3 Center => owner.centerTransform.Position;

    /// <summary>None without targets.</summary>
    private Vector3? TargetsCenter => ownerHumanoid?.targeter.OrNull()?.GetCenterOfTargets();

    /// <summary>Lasting things of the hero's talents end when the talents are reset or another mastery becomes active.</summary>
    /// <param name="alsoOfRebuilds">Ends whenever the talents are applied anew, and so begins again with them.</param>
    private void HearOfResets(Action end, bool alsoOfRebuilds = false)
    {
        if (owner.team != CharacterTeam.Player)
            return;
        StopHearingOfResets(end);
        if (alsoOfRebuilds)
            ST.MasteryManager.OnActiveTalentsPreUpdate += end;
        ST.MasteryManager.OnTalentsReset += end;
        ST.MasteryManager.OnMasteryChange += end;
    }

    private void StopHearingOfResets(Action end)
    {
        if (owner.team != CharacterTeam.Player)
            return;
        ST.MasteryManager.OnActiveTalentsPreUpdate -= end;
        ST.MasteryManager.OnTalentsReset -= end;
        ST.MasteryManager.OnMasteryChange -= end;
    }

    /// <summary>Percent of the owner's damage.</summary>
    private float Damage(float percent) => ST.Percent(owner.GetDamage(), percent);

    private static float Raised(float damage, float percent) => damage + ST.Percent(damage, percent);

    private static bool Passes(float chance) => chance >= Rng.Value * 100;

    /// <summary>One of the owner's stats is higher for a while.</summary>
    private void LendStat(Stat stat, float amount, float seconds, Action? atEnd = null)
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
    private static SceneObject? Show(string template, Vector3 place, double seconds, Quaternion? rotation = null, Transform? parent = null)
    {
        var effect = ST.MasteryManager.InstantiateTalentPrefab(template, place, rotation, parent);
        effect?.Destroy(seconds);
        return effect;
    }

    /// <summary>What an ability moves about. It works unseen when the template is missing.</summary>
    private static SceneObject Make(string template, Vector3 place, Quaternion? rotation = null)
    {
        if (ST.MasteryManager.InstantiateTalentPrefab(template, place, rotation) is { } made)
            return made;
        var unseen = SceneObject.Create(template);
        (unseen.Transform.Position, unseen.Transform.Rotation) = (place, rotation ?? Quaternion.Identity);
        return unseen;
    }

    /// <summary>An effect that goes with the owner until <see cref="EndSnapper"/>, also into another scene.</summary>
    private Snapper ShowAround(string template, float height)
    {
        var effect = Make(template, owner.Transform.Position);
        SetDontDestroyOnLoad(effect);
        var snapper = new Snapper { transform = effect.Transform, offset = Vector3.UnitY * height };
        activeSnappers.Add(snapper);
        return snapper;
    }

    private void EndSnapper(Snapper? snapper)
    {
        if (snapper is null)
            return;
        activeSnappers.Remove(snapper);
        DestroyEffect(snapper.transform);
    }

    /// <summary>An effect that no longer does anything shrinks; what is in the air comes to its end.</summary>
    private static void DieDown(Transform? effect, double seconds)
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
    private void Strike(QVActor? target, float percent, int talentId, DamageInfo? damageInfo = null) =>
        owner.DealDamage(target, Damage(percent), damageInfo, damageSource: GetDamageSourceKey(talentId));

    /// <summary>The same with an amount of its own.</summary>
    private void Deal(QVActor? target, float amount, int talentId) => owner.DealDamage(target, amount, damageSource: GetDamageSourceKey(talentId));

    private void DealArea(Vector3 center, float radius, float amount, int talentId)
    {
        foreach (var struck in ST.GameplayManager.GetEnemiesInArea(center, radius))
            Deal(struck, amount, talentId);
    }

    private void StrikeArea(Vector3 center, float radius, float percent, int talentId, DamageInfo? damageInfo = null)
    {
        foreach (var struck in ST.GameplayManager.GetEnemiesInArea(center, radius))
            Strike(struck, percent, talentId, damageInfo);
    }

    private void Inflict(DecayingDamageType type, TalentEffectParams parameters)
    {
        if (parameters.OnDamageDone_whoTookDamage is { } struck && struck.Alive())
            Inflict(type, struck, parameters.power, parameters);
    }

    private void Inflict(DecayingDamageType type, QVActor struck, float percent, TalentEffectParams parameters) =>
        struck.coreAbilities.DecayingDamage(
            Damage(percent), parameters.duration, Interval(parameters.everyXSeconds), type, owner,
            GetDamageSourceKey(parameters.talentId));

    private static float Interval(float everyXSeconds) => MathF.Max(everyXSeconds, ShortestInterval);

    /// <summary>Strikes again and again around an effect that moves with its snapper, then ends both.</summary>
    private IEnumerator TickingArea(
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
    private IEnumerator TickingAreaStationary(int talentId, float damagePercent, float tickFreq, float duration, float size, Vector3 position)
    {
        tickFreq = Interval(tickFreq);
        for (float elapsed = 0; elapsed < duration; elapsed += tickFreq)
        {
            StrikeArea(position, size, damagePercent, talentId);
            yield return Wait.Seconds(tickFreq);
        }
    }

    /// <summary>The same with a fixed amount.</summary>
    private IEnumerator TickingAreaStationarySpecificDamage(int talentId, float damage, float tickFreq, float duration, float size, Vector3 position)
    {
        tickFreq = Interval(tickFreq);
        for (float elapsed = 0; elapsed < duration; elapsed += tickFreq)
        {
            DealArea(position, size, damage, talentId);
            yield return Wait.Seconds(tickFreq);
        }
    }

    /// <summary>Adds a projectile of the talent to the shot that has just left each ranged weapon, one for every target.</summary>
    private async Task ProjectileEnhanceTask(int talentId, string templateKey, Action<ProjectileActors, Vector3, int> actionOnHit)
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

    private static IEnumerable<Enemy> EnemiesAround(Vector3 place, float radius) => ST.GameplayManager.GetEnemiesInArea(place, radius).OfType<Enemy>();

    /// <summary>An enemy's body, to be thrown about: he does nothing of his own meanwhile. None of bosses, who stand firm.</summary>
    private Body? TakeHoldOf(Enemy enemy, float seconds)
    {
        if (enemy.genericType == EnemyGenericType.BossMob)
            return null;
        enemy.StopMoving();
        var throwing = new object();
        enemy.thrown.Set(throwing, true);
        enemy.CallAfter(() => enemy.thrown.Set(throwing, false), seconds);
        return enemy.rb.OrNull();
    }

    private void DragTo(Enemy enemy, Vector3 place, float seconds) =>
        TakeHoldOf(enemy, seconds)?.AddVelocity((place - enemy.Transform.Position).Unit() * 15);
}
