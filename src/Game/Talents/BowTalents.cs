using System.Numerics;

namespace Game;

public partial class BowTalents : TalentFamily
{
    private const int LoneWolfTalent = 165;

    private const float BarrageDelay = 0.25f;
    private const float BarrageInterval = 0.15f;
    private const float BarrageSpeed = 6;

    private const float RainRadius = 5;
    private const float ArrowFallSeconds = 0.2f;

    private const float FlameRadius = 2;

    /// <summary>Squared distance within which lightning can jump to the next enemy.</summary>
    private const float LightningRange = 20;

    // Lethal Shot: how far behind the owner the arrow starts, how far in front of him it ends, and how long it flies, in seconds.
    private const float LethalStartOffset = 5;
    private const float LethalRange = 30;
    private const float LethalSeconds = 1;

    [NotAuthored] public TalentEffectParams flameArrowParams;
    [NotAuthored] public TalentEffectParams poisonArrowParams;
    [NotAuthored] public TalentEffectParams lightningArrowParams;
    [NotAuthored] public TalentEffectParams frostArrowParams;

    /// <summary>Parameters of the last rain of arrows. <see cref="RainOfChaos"/> uses them to wait until the rain has ended.</summary>
    [NotAuthored] public TalentEffectParams rainOfArrowsParamsCache;

    /// <summary>Parameters of the talent that improves <see cref="LethalShot"/> against single targets.</summary>
    [NotAuthored] public TalentEffectParams loneWolfParams;

    [NotAuthored] public ParticleSystem? activeRainOfArrow;
    [NotAuthored] public bool bowBarrageOnCooldown;

    public void LoneWolf(TalentEffectParams parameters) => loneWolfParams = parameters;

    /// <summary>Has a chance to fire a burst of quick shots.</summary>
    public void BowBarrage(TalentEffectParams parameters)
    {
        if (bowBarrageOnCooldown || !Rng.Percent(parameters.chance) || ownerHumanoid is not { targeter.activeTargets.Count: > 0 } humanoid)
            return;
        foreach (var weapon in humanoid.activeWeapons)
            ST.MasteryManager.InstantiateTalentPrefab("GunShine", weapon.Transform.Position, parent: weapon.Transform)?.Destroy(2);
        auraTracker.AddAuraTracker(AuraType.Cooldown, GetDamageSourceKey(parameters.talentId), duration: parameters.cooldown);
        bowBarrageOnCooldown = true;
        this.CallAfter(() => bowBarrageOnCooldown = false, parameters.cooldown);
        // Fire faster at higher attack speed. Otherwise the owner's next attacks would replace these shots.
        float speedFactor = AttackSpeedFactor;
        for (int i = 1; i <= parameters.count; i++)
            this.CallAfter(Shoot, (BarrageDelay + i * BarrageInterval) / speedFactor);

        void Shoot()
        {
            foreach (var weapon in humanoid.activeWeapons)
                weapon.ForcedAttack(
                listenForAttackCount: true, resetAttackSpeedAfterAttackCount: parameters.count, overrideMultiplier: BarrageSpeed * speedFactor);
        }
    }

    /// <summary>Rains several volleys of arrows on the center of the targets.</summary>
    public void RainOfArrows(TalentEffectParams parameters)
    {
        if (IsTalentModifierExists("AlphaWolfSummon") && Rng.Percent(GetTalentModifierValue("AlphaWolfSummon", 0)))
            SummonAdditionalWolf();
        parameters.everyXSeconds = Interval(parameters.everyXSeconds);
        rainOfArrowsParamsCache = parameters;
        var position = ownerHumanoid is { targeter.activeTargets: { Count: > 0 } targets } ? ST.GetTargetsCenterPoint(targets) : owner.Transform.Position;
        var rain = ST.MasteryManager.InstantiateTalentPrefab("RainOfArrows", position);
        rain?.Destroy(parameters.duration + 2);
        activeRainOfArrow = rain?.GetInChildren<ParticleSystem>();
        ST.AudioManager.PlaySound("ArrowRain");
        for (int i = 0; i < parameters.duration / parameters.everyXSeconds; i++)
            this.CallAfter(Volley, i * parameters.everyXSeconds);

        void Volley()
        {
            if (activeRainOfArrow.Alive())
                activeRainOfArrow.Play();
            this.CallAfter(() => StrikeArea(position, RainRadius, parameters.power, parameters.talentId), ArrowFallSeconds);
        }
    }

    /// <summary>Hits the area of the last rain of arrows once more when the rain ends.</summary>
    public void RainOfChaos(TalentEffectParams parameters)
    {
        if (!activeRainOfArrow.Alive())
            return;
        var position = activeRainOfArrow.Transform.Position;
        this.CallAfter(
            () =>
            {
                ST.MasteryManager.InstantiateTalentPrefab("RainOfChaos", position)?.Destroy(3);
                this.CallAfter(
                    () =>
                    {
                        ST.CameraManager.TriggerShake(CameraShake.ExtraSmall);
                        StrikeArea(position, RainRadius, parameters.power, parameters.talentId);
                    },
                    0.25f);
            },
            rainOfArrowsParamsCache.duration + rainOfArrowsParamsCache.everyXSeconds * 0.5f);
    }

    // Each ability named "…ArrowEnhance" adds arrows that fly along with the bow's own.

    public void FlameArrowEnhance(TalentEffectParams parameters)
    {
        flameArrowParams = parameters;
        ProjectileEnhanceTask(parameters.talentId, "FlameArrowEnhance", FlameArrowOnHit).Forget();
    }

    public void FlameArrowOnHit(ProjectileActors actors, Vector3 position, int talentId)
    {
        if (!actors.receiver.Alive())
            return;
        StrikeArea(position, FlameRadius, flameArrowParams.power, talentId, withoutCrit);
        ST.MasteryManager.InstantiateTalentPrefab("FlameArrowExplosion", position)?.Destroy(2);
    }

    public void PoisonArrowEnhance(TalentEffectParams parameters)
    {
        poisonArrowParams = parameters;
        ProjectileEnhanceTask(parameters.talentId, "PoisonArrowEnhance", PoisonArrowOnHit).Forget();
    }

    public void PoisonArrowOnHit(ProjectileActors actors, Vector3 position, int talentId)
    {
        if (actors.receiver.Alive())
            Inflict(DecayingDamageType.Poison, actors.receiver, poisonArrowParams.power, poisonArrowParams with { talentId = talentId });
    }

    public void LightningArrowEnhance(TalentEffectParams parameters)
    {
        if (!Rng.Percent(parameters.chance))
            return;
        lightningArrowParams = parameters;
        ProjectileEnhanceTask(parameters.talentId, "LightningArrowEnhance", LightningArrowOnHit).Forget();
    }

    public void LightningArrowOnHit(ProjectileActors actors, Vector3 position, int talentId) =>
        SpreadingLightning(actors.receiver, lightningArrowParams).Forget();

    /// <summary>Hits an enemy with lightning. After each hit, the lightning has a chance to jump to another enemy, even one that it has already hit.</summary>
    public async Task SpreadingLightning(QVActor? receiver, TalentEffectParams parameters)
    {
        while (receiver.Alive() && this.Alive())
        {
            Strike(receiver, parameters.power, parameters.talentId);
            ST.MasteryManager.InstantiateTalentPrefab("SmallLightning", receiver.centerTransform.Position)?.Destroy(2);
            if (!Rng.Percent(parameters.chance))
                return;
            await Later.Seconds(0.2, realTime: true);
            if (receiver.Alive())
                receiver = ST.PickEnemy(receiver.Transform.Position, LightningRange, exception: receiver);
        }
    }

    public void FrostArrowEnhance(TalentEffectParams parameters)
    {
        if (!Rng.Percent(parameters.chance))
            return;
        frostArrowParams = parameters;
        ProjectileEnhanceTask(parameters.talentId, "FrostArrowEnhance", FrostArrowOnHit).Forget();
    }

    public void FrostArrowOnHit(ProjectileActors actors, Vector3 position, int talentId)
    {
        if (actors.receiver.Alive())
            actors.receiver.coreAbilities.Freeze(frostArrowParams.duration);
    }

    /// <summary>Fires a huge arrow that pierces all enemies in its path.</summary>
    public void LethalShot(TalentEffectParams parameters)
    {
        var forward = ownerHumanoid is { isUsingMountAnimations: true } rider ? rider.Forward : owner.Transform.Forward;
        var start = owner.Transform.Position - forward * LethalStartOffset + Vector3.UnitY;
        var end = owner.Transform.Position + forward * LethalRange + Vector3.UnitY;
        ST.Puff(start, 1.5f);

        float power = parameters.power;
        bool isLoneWolf = owner.talents.IsTalentExists(LoneWolfTalent) && IsFightingSingleTarget();
        if (isLoneWolf)
            power += ST.Percent(power, loneWolfParams.power);
        if (IsTalentModifierExists("AlphaWolfSummon") && Rng.Percent(isLoneWolf ? 100 : GetTalentModifierValue("AlphaWolfSummon", 0)))
            SummonAdditionalWolf();

        if (ST.MasteryManager.InstantiateTalentPrefab("LethalShot", start, Rotations.Look(forward)) is not { } shot)
            return;
        SetDontDestroyOnLoad(shot);
        var controller = shot.Get<LethalShotController>()!;
        controller.OnHit += Pierce;
        controller.Launch(isLoneWolf);
        ST.CameraManager.TriggerShake(CameraShake.Small);
        shot.Transform.TweenPosition(end, LethalSeconds).Ease(Ease.InQuad).OnEnd(() => shot.Destroy());

        void Pierce(QVActor hitActor)
        {
            if (!hitActor.Alive() || hitActor.team == CharacterTeam.Player)
                return;
            Strike(hitActor, power, parameters.talentId);
            if (isLoneWolf)
                Inflict(DecayingDamageType.Poison, hitActor, ST.Percent(power, loneWolfParams.power), loneWolfParams with { talentId = parameters.talentId });
        }
    }
}
