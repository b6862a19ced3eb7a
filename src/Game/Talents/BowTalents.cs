using System.Numerics;

namespace Game;

public partial class BowTalents : TalentFamily
{
    private const int LoneWolfTalent = 165;

    // Barrage.
    private const float BarrageDelay = 0.25f;
    private const float BarrageInterval = 0.15f;
    private const float BarrageSpeed = 6;

    // Rain.
    private const float RainRadius = 5;
    private const float ArrowsFall = 0.2f;

    private const float FlameRadius = 2;

    /// <summary>Squared.</summary>
    private const float LightningJump = 20;

    // The lethal shot starts behind the owner and crosses the field.
    private const float LethalStart = 5;
    private const float LethalReach = 30;
    private const float LethalSeconds = 1;

    [NotAuthored] public TalentEffectParams flameArrowParams;
    [NotAuthored] public TalentEffectParams poisonArrowParams;
    [NotAuthored] public TalentEffectParams lightningArrowParams;
    [NotAuthored] public TalentEffectParams frostArrowParams;

    /// <summary>The last rain times the chaos that follows it.</summary>
    [NotAuthored] public TalentEffectParams rainOfArrowsParamsCache;

    /// <summary>What the lethal shot adds against a single target.</summary>
    [NotAuthored] public TalentEffectParams loneWolfParams;

    [NotAuthored] public ParticleSystem? activeRainOfArrow;
    [NotAuthored] public bool bowBarrageOnCooldown;

    public void LoneWolf(TalentEffectParams parameters) => loneWolfParams = parameters;

    /// <summary>A burst of quick shots.</summary>
    public void BowBarrage(TalentEffectParams parameters)
    {
        if (bowBarrageOnCooldown || parameters.chance < Rng.Value * 100 || ownerHumanoid is not { targeter.activeTargets.Count: > 0 } archer)
            return;
        foreach (var weapon in archer.activeWeapons)
            ST.MasteryManager.InstantiateTalentPrefab("GunShine", weapon.Transform.Position, parent: weapon.Transform)?.Destroy(2);
        auraTracker.AddAuraTracker(AuraType.Cooldown, GetDamageSourceKey(parameters.talentId), duration: parameters.cooldown);
        bowBarrageOnCooldown = true;
        this.CallAfter(() => bowBarrageOnCooldown = false, parameters.cooldown);
        // As much quicker as he is: his next shots would swallow these.
        float pace = AttackPace;
        for (int i = 1; i <= parameters.count; i++)
            this.CallAfter(Shoot, (BarrageDelay + i * BarrageInterval) / pace);

        void Shoot()
        {
            foreach (var weapon in archer.activeWeapons)
                weapon.ForcedAttack(listenForAttackCount: true, resetAttackSpeedAfterAttackCount: parameters.count, overrideMultiplier: BarrageSpeed * pace);
        }
    }

    /// <summary>Volleys on the middle of the targets.</summary>
    public void RainOfArrows(TalentEffectParams parameters)
    {
        if (IsTalentModifierExists("AlphaWolfSummon") && GetTalentModifierValue("AlphaWolfSummon", 0) >= Rng.Value * 100)
            SummonAdditionalWolf();
        parameters.everyXSeconds = Interval(parameters.everyXSeconds);
        rainOfArrowsParamsCache = parameters;
        var place = ownerHumanoid is { targeter.activeTargets: { Count: > 0 } targets } ? ST.GetTargetsCenterPoint(targets) : owner.Transform.Position;
        var rain = ST.MasteryManager.InstantiateTalentPrefab("RainOfArrows", place);
        rain?.Destroy(parameters.duration + 2);
        activeRainOfArrow = rain?.GetInChildren<ParticleSystem>();
        ST.AudioManager.PlaySound("ArrowRain");
        for (int i = 0; i < parameters.duration / parameters.everyXSeconds; i++)
            this.CallAfter(Volley, i * parameters.everyXSeconds);

        void Volley()
        {
            if (activeRainOfArrow.Alive())
                activeRainOfArrow.Play();
            this.CallAfter(() => StrikeArea(place, RainRadius, parameters.power, parameters.talentId), ArrowsFall);
        }
    }

    /// <summary>One heavy strike where the last rain came down, as it ends.</summary>
    public void RainOfChaos(TalentEffectParams parameters)
    {
        if (!activeRainOfArrow.Alive())
            return;
        var place = activeRainOfArrow.Transform.Position;
        this.CallAfter(
            () =>
            {
                ST.MasteryManager.InstantiateTalentPrefab("RainOfChaos", place)?.Destroy(3);
                this.CallAfter(
                    () =>
                    {
                        ST.CameraManager.TriggerShake(CameraShake.ExtraSmall);
                        StrikeArea(place, RainRadius, parameters.power, parameters.talentId);
                    },
                    0.25f);
            },
            rainOfArrowsParamsCache.duration + rainOfArrowsParamsCache.everyXSeconds * 0.5f);
    }

    // Arrows that join the bow's own.

    public void FlameArrowEnhance(TalentEffectParams parameters)
    {
        flameArrowParams = parameters;
        ProjectileEnhanceTask(parameters.talentId, "FlameArrowEnhance", FlameArrowOnHit).Forget();
    }

    public void FlameArrowOnHit(ProjectileActors actors, Vector3 place, int talentId)
    {
        if (!actors.receiver.Alive())
            return;
        StrikeArea(place, FlameRadius, flameArrowParams.power, talentId, withoutCrit);
        ST.MasteryManager.InstantiateTalentPrefab("FlameArrowExplosion", place)?.Destroy(2);
    }

    public void PoisonArrowEnhance(TalentEffectParams parameters)
    {
        poisonArrowParams = parameters;
        ProjectileEnhanceTask(parameters.talentId, "PoisonArrowEnhance", PoisonArrowOnHit).Forget();
    }

    public void PoisonArrowOnHit(ProjectileActors actors, Vector3 place, int talentId)
    {
        if (actors.receiver.Alive())
            Inflict(DecayingDamageType.Poison, actors.receiver, poisonArrowParams.power, poisonArrowParams with { talentId = talentId });
    }

    public void LightningArrowEnhance(TalentEffectParams parameters)
    {
        if (parameters.chance < Rng.Value * 100)
            return;
        lightningArrowParams = parameters;
        ProjectileEnhanceTask(parameters.talentId, "LightningArrowEnhance", LightningArrowOnHit).Forget();
    }

    public void LightningArrowOnHit(ProjectileActors actors, Vector3 place, int talentId) =>
        SpreadingLightning(actors.receiver, lightningArrowParams).Forget();

    /// <summary>Jumps from enemy to enemy for as long as its chance holds; it may come back.</summary>
    public async Task SpreadingLightning(QVActor? receiver, TalentEffectParams parameters)
    {
        while (receiver.Alive() && this.Alive())
        {
            Strike(receiver, parameters.power, parameters.talentId);
            ST.MasteryManager.InstantiateTalentPrefab("SmallLightning", receiver.centerTransform.Position)?.Destroy(2);
            if (parameters.chance < Rng.Value * 100)
                return;
            await Later.Seconds(0.2, realTime: true);
            if (receiver.Alive())
                receiver = ST.PickEnemy(receiver.Transform.Position, LightningJump, exception: receiver);
        }
    }

    public void FrostArrowEnhance(TalentEffectParams parameters)
    {
        if (parameters.chance < Rng.Value * 100)
            return;
        frostArrowParams = parameters;
        ProjectileEnhanceTask(parameters.talentId, "FrostArrowEnhance", FrostArrowOnHit).Forget();
    }

    public void FrostArrowOnHit(ProjectileActors actors, Vector3 place, int talentId)
    {
        if (actors.receiver.Alive())
            actors.receiver.coreAbilities.Freeze(frostArrowParams.duration);
    }

    /// <summary>A huge arrow that pierces all in its way.</summary>
    public void LethalShot(TalentEffectParams parameters)
    {
        var ahead = ownerHumanoid is { isUsingMountAnimations: true } rider ? rider.Forward : owner.Transform.Forward;
        var start = owner.Transform.Position - ahead * LethalStart + Vector3.UnitY;
        var end = owner.Transform.Position + ahead * LethalReach + Vector3.UnitY;
        if (ST.ContentManager.InstantiatePrefabNonAsync("EnemyDeathPoof", start) is { } poof)
        {
            poof.Transform.LocalScale *= 1.5f;
            poof.Destroy(2);
        }

        float power = parameters.power;
        bool isLoneWolf = owner.talents.IsTalentExists(LoneWolfTalent) && IsFightingSingleTarget();
        if (isLoneWolf)
            power += ST.Percent(power, loneWolfParams.power);
        if (IsTalentModifierExists("AlphaWolfSummon") && (isLoneWolf ? 100 : GetTalentModifierValue("AlphaWolfSummon", 0)) >= Rng.Value * 100)
            SummonAdditionalWolf();

        if (ST.MasteryManager.InstantiateTalentPrefab("LethalShot", start, Rotations.Look(ahead)) is not { } shot)
            return;
        SetDontDestroyOnLoad(shot);
        var controller = shot.Get<LethalShotController>()!;
        controller.OnHit += Pierce;
        controller.Launch(isLoneWolf);
        ST.CameraManager.TriggerShake(CameraShake.Small);
        shot.Transform.TweenPosition(end, LethalSeconds).Ease(Ease.InQuad).OnEnd(() => shot.Destroy());

        void Pierce(QVActor struck)
        {
            if (!struck.Alive() || struck.team == CharacterTeam.Player)
                return;
            Strike(struck, power, parameters.talentId);
            if (isLoneWolf)
                Inflict(DecayingDamageType.Poison, struck, ST.Percent(power, loneWolfParams.power), loneWolfParams with { talentId = parameters.talentId });
        }
    }
}
