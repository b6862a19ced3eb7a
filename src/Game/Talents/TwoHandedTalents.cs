using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>Abilities of the two-handed mastery.</summary>
public class TwoHandedTalents : TalentFamily
{
    /// <summary>Id of the talent that makes <see cref="CelestialCallings"/> hit all targets.</summary>
    private const int CallingOnAllTalent = 23;

    private const float WhirlRadius = 5.5f;
    private const float WhirlHeight = 1.5f;
    private const float SpinAngle = -1800;
    private const int WhirlLayer = 7;

    // Ground Slam: duration of the hero's leap, radius of the damage, and seconds until the effects that other talents add.
    private const float SlamSeconds = 0.65f;
    private const float SlamRadius = 5;
    private const float FollowUpDelay = 0.75f;
    private const float ShockwaveRadius = 3.5f;

    private const float CallingSeconds = 0.4f;

    /// <summary>Half the size of the area that <see cref="DivineJudgment"/> hits.</summary>
    private static readonly Vector3 judgmentHalfSize = new(3.5f, 5, 10);

    private const float JudgmentSeconds = 0.7f;
    private const float BladesRadius = 8;

    [NotAuthored] public float speedSurgeAmount;
    [NotAuthored] public bool speedSurgeActive;

    private Tween slamJump;

    /// <summary>Spins the hero around, which damages all nearby enemies.</summary>
    public void Whirlwind(TalentEffectParams parameters)
    {
        // If a pet grants this modifier, the whirlwind works on its own, and the hero continues to attack.
        bool continuesAttacking = IsTalentModifierExists("LumieWhirlwind");
        float length = parameters.duration / AttackSpeedFactor, interval = parameters.everyXSeconds / AttackSpeedFactor;
        var wind = ShowAround("Whirlwind", WhirlHeight);
        owner.AddAura("Whirlwind");
        this.CallAfter(() => owner.RemoveAura("Whirlwind"), length);
        ST.AudioManager.PlaySound("Whirlwind");
        float percent = parameters.power + (IsFightingSingleTarget() ? parameters.count : 0);
        var spin = continuesAttacking ? default : Spin(length - 0.1f);
        var area = Run(TickingArea(parameters.talentId, percent, interval, length, WhirlRadius, wind, hitSoundKey: "bluntsharphit", tweenToKill: spin));
        if (!continuesAttacking && area is not null)
        {
            Run(abilities.ManageAttackDisablingCoroutine(area));
            Run(abilities.KeepCountingAttacks(area));
        }
    }

    /// <summary>Surrounds the hero with a ring of lightning, which damages nearby enemies.</summary>
    public void Whirlwind_Thunder(TalentEffectParams parameters)
    {
        var ring = ShowAround("WhirlwindThunder", WhirlHeight);
        ST.AudioManager.PlaySound("WhirlwindLightning");
        Run(TickingArea(
            parameters.talentId, parameters.power, parameters.everyXSeconds / AttackSpeedFactor,
            parameters.duration / AttackSpeedFactor, WhirlRadius, ring, "SmallLightning"));
    }

    /// <summary>Has a chance to hit a random target with light. Another talent makes it hit all of them.</summary>
    public void CelestialCallings(TalentEffectParams parameters)
    {
        if (!Rng.Percent(parameters.chance) || ownerHumanoid is not { targeter.activeTargets: { Count: > 0 } targets })
            return;
        ST.AudioManager.PlaySound("CelestialCalling");
        if (owner.talents.IsTalentExists(CallingOnAllTalent))
        {
            // Include nearby enemies that aren't targets, because greatswords also hit them with each attack.
            var all = targets.Union(ST.GameplayManager.GetEnemiesInArea(owner.Transform.Position, SlamRadius)).ToArray();
            foreach (var target in all)
            {
                Strike(target, parameters.power, parameters.talentId);
                ShowHit("CelestialCalling", target.Transform.Position, 5, all.Length);
            }
            this.CallAfter(() => ST.AudioManager.PlaySound("CelestialCallingHit"), CallingSeconds);
            return;
        }
        var mainTarget = Rng.Pick(targets.ToArray());
        Show("CelestialCalling", mainTarget.Transform.Position, 5);
        this.CallAfter(
            () =>
            {
                ST.AudioManager.PlaySound("CelestialCallingHit");
                Strike(mainTarget, parameters.power, parameters.talentId);
            },
            CallingSeconds);
    }

    /// <summary>Makes the hero leap. He damages all nearby enemies when he lands.</summary>
    public void GroundSlam(TalentEffectParams parameters)
    {
        abilities.StopAttacks();
        Run(Slam(Damage(parameters.power), parameters.talentId));
    }

    /// <summary>Makes stone erupt from the ground under all nearby enemies.</summary>
    public void Slam_Earthshaping(TalentEffectParams parameters) => this.CallAfter(
        () =>
        {
            bool hasHit = false;
            var hitActors = ST.GameplayManager.GetEnemiesInArea(Transform.Position, SlamRadius);
            foreach (var near in hitActors)
                this.CallAfter(
                    () =>
                    {
                        if (!near.Alive())
                            return;
                        hasHit = true;
                        ShowHit("GroundSlam_Earthshaping", near.Transform.Position, 4, hitActors.Count);
                        Strike(near, parameters.power, parameters.talentId);
                    },
                    0.6f);
            this.CallAfter(
                () =>
                {
                    if (hasHit)
                        ST.AudioManager.PlaySound("SlamEnd");
                },
                0.65f);
        },
        FollowUpDelay);

    /// <summary>Sends a wave of stone forward.</summary>
    public void Slam_Shockwave(TalentEffectParams parameters) => this.CallAfter(
        () =>
        {
            Show("GroundSlam_Shockwave", owner.Transform.Position, 4, GetRotationToTargets());
            Vector3 position = Transform.Position, forward = Transform.Forward;
            // The wave starts at the hero's feet, so it must also hit enemies right in front of him.
            this.CallAfter(() => HitEnemies(3.5f, 7), 0.25f);
            this.CallAfter(() => HitEnemies(14), 0.5f);

            void HitEnemies(params float[] distances)
            {
                foreach (var hitActor in distances
                .SelectMany(distance => ST.GameplayManager.GetEnemiesInArea(position + forward * distance, ShockwaveRadius)).Distinct().ToList())
                    Strike(hitActor, parameters.power, parameters.talentId);
            }
        },
        FollowUpDelay);

    /// <summary>Drops a huge sword of light in front of the hero.</summary>
    public void DivineJudgment(TalentEffectParams parameters)
    {
        // Modifiers granted by a pet. Each one requires those before it.
        bool burns = IsTalentModifierExists("LumieRadiantBurn");
        bool isGreater = burns && IsTalentModifierExists("LumieDamageIncrease");
        bool hasBlades = isGreater && IsTalentModifierExists("LumieBladesOfJustice");
        float size = isGreater ? 1 + GetTalentModifierValue("LumieDamageIncrease", 1) / 100 : 1;
        Vector3 position = owner.Transform.Position, forward = owner.Transform.Forward, impact = position + forward * 3;
        var rotation = GetRotationToTargets();
        Show(burns ? "DivineJudgmentRadiant" : "DivineJudgment", impact, 5, rotation)?.Transform.LocalScale *= size;
        ST.AudioManager.PlaySound("DivineJudgment");
        this.CallAfter(Judge, JudgmentSeconds);

        void Judge()
        {
            float damage = Damage(parameters.power);
            if (isGreater)
                damage += ST.Percent(damage, GetTalentModifierValue("LumieDamageIncrease", 0));
            if (hasBlades && Rng.Percent(GetTalentModifierValue("LumieBladesOfJustice", 0)))
                CallBlades(position + forward * 5, ST.Percent(damage, GetTalentModifierValue("LumieBladesOfJustice", 1)), parameters.talentId);
            foreach (var hitActor in ST.GameplayManager.GetEnemiesInBox(impact, judgmentHalfSize * size, rotation))
            {
                Deal(hitActor, damage, parameters.talentId);
                if (burns)
                    hitActor.coreAbilities.DecayingDamage(
                        ST.Percent(damage, GetTalentModifierValue("LumieRadiantBurn", 0)), 2, 0.5f, DecayingDamageType.Fire, owner,
                        GetDamageSourceKey(parameters.talentId));
            }
            ST.CameraManager.TriggerShake(CameraShake.Large);
            ST.AudioManager.PlaySound("BladeHit");
        }
    }

    /// <summary>Repeats <see cref="DivineJudgment"/> several times.</summary>
    public void UltimateJudgment(TalentEffectParams parameters)
    {
        for (int i = 0; i < parameters.count; i++)
            this.CallAfter(() => DivineJudgment(parameters), 1 + i * 0.5f);
    }

    /// <summary>Has a chance to temporarily increase the hero's movement speed.</summary>
    public void SpeedSurge(TalentEffectParams parameters)
    {
        if (speedSurgeActive || !Rng.Percent(parameters.chance))
            return;
        Show("SpeedLines", owner.Transform.Position, parameters.duration, owner.Transform.Rotation, owner.Transform);
        speedSurgeActive = true;
        speedSurgeAmount = parameters.power;
        string key = GetDamageSourceKey(parameters.talentId);
        auraTracker.AddAuraTracker(AuraType.Buff, key, duration: parameters.duration);
        owner.stats.AddTemporaryBonus(Stat.MovementSpeed, speedSurgeAmount, parameters.duration, () =>
        {
            auraTracker.RemoveAuraTracker(key);
            speedSurgeActive = false;
        });
    }

    /// <summary>Spins the hero's body for a number of seconds, and then plays the weapon's animation again.</summary>
    private Tween Spin(float seconds)
    {
        abilities.StopAttacks();
        owner.rotationBeingChangedExternally = true;
        // Stop the waist of a riding hero from turning toward his targets.
        var waist = ownerHumanoid is { isUsingMountAnimations: true } rider ? rider.aimController.OrNull()?.rig : null;
        float weight = waist?.Weight ?? 0;
        waist?.Weight = 0;
        owner.animator.PlayAnim("Whirlwind", layer: WhirlLayer);
        return owner.bodyTransform.TweenLocalRotation(new Vector3(0, SpinAngle, 0), seconds, TurnMode.Literal).From(Vector3.Zero).Ease(Ease.Linear).OnStop(() =>
        {
            owner.rotationBeingChangedExternally = false;
            owner.bodyTransform.LocalRotation = Quaternion.Identity;
            waist?.Weight = weight;
            abilities.AnimationCorrection();
        });
    }

    private IEnumerator Slam(float damage, int talentId)
    {
        ST.AudioManager.PlaySound("SlamStart");
        // End the previous leap first if the hero is still in the air.
        slamJump.Finish();
        var body = owner.bodyTransform;
        slamJump = body.TweenJump(Vector3.Zero, ownerHumanoid is { isUsingMountAnimations: true } ? 0.5f : 4, SlamSeconds, isLocal: true)
            .Ease(Ease.InQuad);
        yield return Wait.Seconds(SlamSeconds);
        Show("GroundSlam", owner.Transform.Position, 4);
        DealArea(Transform.Position, SlamRadius, damage, talentId);
        ST.AudioManager.PlaySound("SlamEnd");
    }

    private void CallBlades(Vector3 position, float damage, int talentId)
    {
        Show("LumieBladeOfJustice", position, 5, owner.Transform.Rotation);
        ST.AudioManager.PlaySound("LumieBladeOfJustice");
        this.CallAfter(() => DealArea(position, BladesRadius, damage, talentId), 0.35f);
    }

    /// <summary>Returns the rotation toward the center of the targets, or the owner's rotation if there are none.</summary>
    private Quaternion GetRotationToTargets() => ownerHumanoid is { targeter.activeTargets: { Count: > 0 } targets }
        ? Rotations.Look((ST.GetTargetsCenterPoint(targets) - owner.Transform.Position).Flat())
        : owner.Transform.Rotation;
}
