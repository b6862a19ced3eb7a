using System.Collections;
using System.Numerics;

namespace Game;

// The greatsword turns, the ground breaks, and swords of light fall.
public partial class TwoHandedTalents : TalentFamily
{
    /// <summary>Light falls on all targets at once.</summary>
    private const int CallingOnAllTalent = 23;

    // Turning with the sword.
    private const float WhirlRadius = 5.5f;
    private const float WhirlHeight = 1.5f;
    private const float WhirlTurn = -1800;
    private const int WhirlLayer = 7;

    // The ground answers a little after the hero has landed.
    private const float SlamSeconds = 0.65f;
    private const float SlamRadius = 5;
    private const float AfterSlam = 0.75f;
    private const float ShockwaveRadius = 3.5f;

    private const float CallingSeconds = 0.4f;

    /// <summary>Half the size of the box that the sword of light strikes.</summary>
    private static readonly Vector3 judgedArea = new(3.5f, 5, 10);

    private const float JudgmentSeconds = 0.7f;
    private const float BladesRadius = 8;

    [NotAuthored] public float speedSurgeAmount;
    [NotAuthored] public bool speedSurgeActive;

    private Tween slamJump;

    /// <summary>The hero turns like a top and strikes everybody around.</summary>
    public void Whirlwind(TalentEffectParams parameters)
    {
        // A pet's gift: the wind turns by itself, and the hero goes on fighting.
        bool isFree = IsTalentModifierExists("LumieWhirlwind");
        float length = parameters.duration / AttackPace, interval = parameters.everyXSeconds / AttackPace;
        var wind = ShowAround("Whirlwind", WhirlHeight);
        owner.AddAura("Whirlwind");
        this.CallAfter(() => owner.RemoveAura("Whirlwind"), length);
        ST.AudioManager.PlaySound("Whirlwind");
        float percent = parameters.power + (IsFightingSingleTarget() ? parameters.count : 0);
        var turning = isFree ? default : TurnAround(length - 0.1f);
        var area = Run(TickingArea(parameters.talentId, percent, interval, length, WhirlRadius, wind, hitSoundKey: "bluntsharphit", tweenToKill: turning));
        if (!isFree && area is not null)
        {
            Run(abilities.ManageAttackDisablingCoroutine(area));
            Run(abilities.GoOnCountingAttacks(area));
        }
    }

    /// <summary>A ring of lightning around the hero.</summary>
    public void Whirlwind_Thunder(TalentEffectParams parameters)
    {
        var ring = ShowAround("WhirlwindThunder", WhirlHeight);
        ST.AudioManager.PlaySound("WhirlwindLightning");
        Run(TickingArea(
            parameters.talentId, parameters.power, parameters.everyXSeconds / AttackPace,
            parameters.duration / AttackPace, WhirlRadius, ring, "SmallLightning"));
    }

    /// <summary>Light falls on one of the targets, or on all of them.</summary>
    public void CelestialCallings(TalentEffectParams parameters)
    {
        if (!Passes(parameters.chance) || ownerHumanoid is not { targeter.activeTargets: { Count: > 0 } targets })
            return;
        ST.AudioManager.PlaySound("CelestialCalling");
        if (owner.talents.IsTalentExists(CallingOnAllTalent))
        {
            // A greatsword aims at one and strikes many: all who stand around are meant.
            foreach (var target in targets.Union(ST.GameplayManager.GetEnemiesInArea(owner.Transform.Position, SlamRadius)).ToArray())
            {
                Strike(target, parameters.power, parameters.talentId);
                Show("CelestialCalling", target.Transform.Position, 5);
            }
            this.CallAfter(() => ST.AudioManager.PlaySound("CelestialCallingHit"), CallingSeconds);
            return;
        }
        var chosen = Rng.Pick(targets.ToArray());
        Show("CelestialCalling", chosen.Transform.Position, 5);
        this.CallAfter(
            () =>
            {
                ST.AudioManager.PlaySound("CelestialCallingHit");
                Strike(chosen, parameters.power, parameters.talentId);
            },
            CallingSeconds);
    }

    /// <summary>The hero leaps and comes down on everybody around.</summary>
    public void GroundSlam(TalentEffectParams parameters)
    {
        abilities.StopAttacks();
        Run(Slam(Damage(parameters.power), parameters.talentId));
    }

    /// <summary>Stone breaks out of the ground below all who stand near.</summary>
    public void Slam_Earthshaping(TalentEffectParams parameters) => this.CallAfter(
        () =>
        {
            bool hasStruck = false;
            foreach (var near in ST.GameplayManager.GetEnemiesInArea(Transform.Position, SlamRadius))
                this.CallAfter(
                    () =>
                    {
                        if (!near.Alive())
                            return;
                        hasStruck = true;
                        Show("GroundSlam_Earthshaping", near.Transform.Position, 4);
                        Strike(near, parameters.power, parameters.talentId);
                    },
                    0.6f);
            this.CallAfter(
                () =>
                {
                    if (hasStruck)
                        ST.AudioManager.PlaySound("SlamEnd");
                },
                0.65f);
        },
        AfterSlam);

    /// <summary>A wave of stone runs ahead.</summary>
    public void Slam_Shockwave(TalentEffectParams parameters) => this.CallAfter(
        () =>
        {
            Show("GroundSlam_Shockwave", owner.Transform.Position, 4, TowardsTargets());
            Vector3 place = Transform.Position, ahead = Transform.Forward;
            // It sets out at his feet: whoever stands right before him is met, too.
            this.CallAfter(() => Meet(3.5f, 7), 0.25f);
            this.CallAfter(() => Meet(14), 0.5f);

            void Meet(params float[] ways)
            {
                foreach (var struck in ways.SelectMany(way => ST.GameplayManager.GetEnemiesInArea(place + ahead * way, ShockwaveRadius)).Distinct().ToList())
                    Strike(struck, parameters.power, parameters.talentId);
            }
        },
        AfterSlam);

    /// <summary>A huge sword of light falls over ahead.</summary>
    public void DivineJudgment(TalentEffectParams parameters)
    {
        // Gifts of a pet, each on top of the one before.
        bool burns = IsTalentModifierExists("LumieRadiantBurn");
        bool isGreater = burns && IsTalentModifierExists("LumieDamageIncrease");
        bool hasBlades = isGreater && IsTalentModifierExists("LumieBladesOfJustice");
        float size = isGreater ? 1 + GetTalentModifierValue("LumieDamageIncrease", 1) / 100 : 1;
        Vector3 place = owner.Transform.Position, ahead = owner.Transform.Forward, impact = place + ahead * 3;
        var rotation = TowardsTargets();
        Show(burns ? "DivineJudgmentRadiant" : "DivineJudgment", impact, 5, rotation)?.Transform.LocalScale *= size;
        ST.AudioManager.PlaySound("DivineJudgment");
        this.CallAfter(Judge, JudgmentSeconds);

        void Judge()
        {
            float damage = Damage(parameters.power);
            if (isGreater)
                damage += ST.Percent(damage, GetTalentModifierValue("LumieDamageIncrease", 0));
            if (hasBlades && Passes(GetTalentModifierValue("LumieBladesOfJustice", 0)))
                CallBlades(place + ahead * 5, ST.Percent(damage, GetTalentModifierValue("LumieBladesOfJustice", 1)), parameters.talentId);
            foreach (var judged in ST.GameplayManager.GetEnemiesInBox(impact, judgedArea * size, rotation))
            {
                Deal(judged, damage, parameters.talentId);
                if (burns)
                    judged.coreAbilities.DecayingDamage(
                        ST.Percent(damage, GetTalentModifierValue("LumieRadiantBurn", 0)), 2, 0.5f, DecayingDamageType.Fire, owner,
                        GetDamageSourceKey(parameters.talentId));
            }
            ST.CameraManager.TriggerShake(CameraShake.Large);
            ST.AudioManager.PlaySound("BladeHit");
        }
    }

    /// <summary>Further judgments, one after the other.</summary>
    public void UltimateJudgment(TalentEffectParams parameters)
    {
        for (int i = 0; i < parameters.count; i++)
            this.CallAfter(() => DivineJudgment(parameters), 1 + i * 0.5f);
    }

    /// <summary>The hero runs faster for a while.</summary>
    public void SpeedSurge(TalentEffectParams parameters)
    {
        if (speedSurgeActive || parameters.chance <= Rng.Value * 100)
            return;
        Show("SpeedLines", owner.Transform.Position, parameters.duration, owner.Transform.Rotation, owner.Transform);
        (speedSurgeActive, speedSurgeAmount) = (true, parameters.power);
        string key = GetDamageSourceKey(parameters.talentId);
        auraTracker.AddAuraTracker(AuraType.Buff, key, duration: parameters.duration);
        LendStat(Stat.MovementSpeed, speedSurgeAmount, parameters.duration, () =>
        {
            auraTracker.RemoveAuraTracker(key);
            speedSurgeActive = false;
        });
    }

    /// <summary>The body turns round and round; then the weapon goes on.</summary>
    private Tween TurnAround(float seconds)
    {
        abilities.StopAttacks();
        owner.rotationBeingChangedExternally = true;
        // In the saddle the waist would follow the targets.
        var waist = ownerHumanoid is { isUsingMountAnimations: true } rider ? rider.aimController.OrNull()?.rig : null;
        float weight = waist?.Weight ?? 0;
        waist?.Weight = 0;
        owner.animator.PlayAnim("Whirlwind", layer: WhirlLayer);
        return owner.bodyTransform.TweenLocalRotation(new Vector3(0, WhirlTurn, 0), seconds, TurnMode.Literal).From(Vector3.Zero).Ease(Ease.Linear).OnStop(() =>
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
        // Whoever still hangs in the air comes down first.
        slamJump.Finish();
        var body = owner.bodyTransform;
        slamJump = body.TweenJump(body.LocalPosition, ownerHumanoid is { isUsingMountAnimations: true } ? 0.5f : 4, SlamSeconds, isLocal: true)
            .Ease(Ease.InQuad);
        yield return Wait.Seconds(SlamSeconds);
        Show("GroundSlam", owner.Transform.Position, 4);
        DealArea(Transform.Position, SlamRadius, damage, talentId);
        ST.AudioManager.PlaySound("SlamEnd");
    }

    private void CallBlades(Vector3 place, float damage, int talentId)
    {
        Show("LumieBladeOfJustice", place, 5, owner.Transform.Rotation);
        ST.AudioManager.PlaySound("LumieBladeOfJustice");
        this.CallAfter(() => DealArea(place, BladesRadius, damage, talentId), 0.35f);
    }

    /// <summary>To the middle of the targets; without any where the owner looks.</summary>
    private Quaternion TowardsTargets() => ownerHumanoid is { targeter.activeTargets: { Count: > 0 } targets }
        ? Rotations.Look((ST.GetTargetsCenterPoint(targets) - owner.Transform.Position).Flat())
        : owner.Transform.Rotation;
}
