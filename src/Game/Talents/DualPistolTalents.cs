using System.Numerics;

namespace Game;

public partial class DualPistolTalents : TalentFamily
{
    // Ids of talents that change other abilities.
    private const int BlastingVolleyTalent = 106;
    private const int BulletHellTalent = 107;
    private const int ExplosivePayloadTalent = 206;

    private const int PistolLayer = 4;

    private const float PayloadRadius = 3.5f;
    private const float StickyBombRadius = 3.5f;

    /// <summary>Seconds between the shots into the air and the rain.</summary>
    private const float RainDelay = 0.3f;

    private const float CannonRadius = 4;

    /// <summary>Squared distance within which sticky bombs find enemies.</summary>
    private const float BombRange = 200;

    [NotAuthored] public bool fanTheHammerOnCooldown;

    /// <summary>Number of active surges. Their bonuses add up.</summary>
    [NotAuthored] public int adrenalineSurgeCount;

    // Parameters of learned talents that only change other abilities.
    [NotAuthored] public TalentEffectParams blastingVolleyParams;
    [NotAuthored] public TalentEffectParams fireBulletHellParams;
    [NotAuthored] public TalentEffectParams scorchedEarthParams;
    [NotAuthored] public TalentEffectParams explosivePayloadParams;

    public void BlastingVolleyParamSetter(TalentEffectParams parameters) => blastingVolleyParams = parameters;

    public void FireBulletHellSetter(TalentEffectParams parameters) => fireBulletHellParams = parameters;

    public void ScorchedEarthSetter(TalentEffectParams parameters) => scorchedEarthParams = parameters;

    public void ExplosivePayload(TalentEffectParams parameters) => explosivePayloadParams = parameters;

    /// <summary>The point at which projectiles of the first pistol start, or null if there is no pistol.</summary>
    private Transform? Muzzle => ownerHumanoid?.activeWeapons.FirstOrDefault() is QVRangedWeapon pistol && pistol.Alive()
        ? pistol.projectileInstantiatePoint
        : null;

    /// <summary>Fires a rocket at each target. The damage is divided among the targets. Another talent makes the rockets explode.</summary>
    public void GuidedRockets(TalentEffectParams parameters)
    {
        bool isExplosive = owner.talents.IsTalentExists(ExplosivePayloadTalent);
        QueueShot("PistolBulletRain", Launch, countsAttacks: true);

        void Launch()
        {
            if (ownerHumanoid?.targeter.OrNull()?.activeTargets is not { Count: > 0 } active)
                return;
            QVActor[] targets = [.. active];
            for (int i = 0; i < targets.Length; i++)
            {
                var target = targets[i];
                this.CallAfter(() => Fire(target, targets.Length), i * Rng.Between(0.1f, 0.3f));
            }
        }

        void Fire(QVActor target, int rockets)
        {
            if (target.Alive() && !target.IsDead)
                ST.ProjectileManager.AddGuidedProjectile(new(
                    isGuided: true, ST.MasteryManager.GetTalentPrefab("GuidedRocket"), Center, new(owner, target),
                    (actors, position) => Hit(actors.receiver, position, rockets),
                    Rng.Between(2.25f, 3.5f), Rng.Between(4f, 6f), Rng.Between(-8f, 8f), sineFrequency: Rng.Between(-0.75f, 0.75f),
                    sineAmplitude: Rng.Between(-0.4f, 0.4f), easing: ZavikEase.InQuad, easingMagnitude: 1.5f,
                    useTransformPositionForTargetPos: target is not Enemy { IsBoss: true },
                    useTransformPositionForTargetPosOffset: new(0, 1.5f, 0)));
        }

        void Hit(QVActor hitActor, Vector3 position, int rockets)
        {
            if (!hitActor.Alive())
                return;
            float damage = Damage(parameters.power) / rockets;
            Deal(hitActor, damage, parameters.talentId);
            if (isExplosive)
                Explode(hitActor, position, damage);
            else
                Show("MiniExplosion", position, 1);
        }

        void Explode(QVActor hitActor, Vector3 position, float damage)
        {
            var payload = explosivePayloadParams;
            if (ST.GameplayManager.GetEnemiesInArea(position, PayloadRadius) is not { Count: > 0 } around)
                return;
            Show("GuidedRocketExplosion", position, 2);
            foreach (var enemy in around)
                if (enemy.Alive() && !enemy.IsDead)
                    Strike(enemy, payload.power, ExplosivePayloadTalent);
            if (!hitActor.Alive())
                return;
            float interval = Interval(payload.everyXSeconds);
            int ticks = Math.Max(1, (int)(payload.duration / interval));
            hitActor.coreAbilities.DecayingDamage(
                ST.Percent(damage, payload.count) / ticks, payload.duration, interval, DecayingDamageType.Fire, owner,
                "Explosive Deploy$$IconFrom++" + GetDamageSourceKey(ExplosivePayloadTalent));
        }
    }

    /// <summary>Fires into the air, so that bullets rain down on the targets. Another talent makes them burn, and a pet can add a cannon shot.</summary>
    public void BulletRain(TalentEffectParams parameters)
    {
        float radius = parameters.count + 0.55f, interval = Interval(parameters.everyXSeconds);
        Vector3 position = default;
        QueueShot("PistolBulletRain", Shoot, _ => position = TargetsCenter ?? owner.Transform.Position + owner.Transform.Forward * 5);

        void Shoot()
        {
            if (IsTalentModifierExists("CapnSquawkBulletRainCannon"))
                FireCannon(ST.Percent(Damage(parameters.power * parameters.duration / interval), GetTalentModifierValue("CapnSquawkBulletRainCannon", 0)));
            if (ShowAtMuzzle("DragonBlastFire") is { } flash)
                flash.Transform.LocalScale *= 0.5f;
            if (ShowRain("BulletRain") is { } rain)
                rain.Transform.LocalScale = new(0.5f + 0.1f * parameters.count, 1, 0.5f + 0.1f * parameters.count);
            ST.AudioManager.PlaySound("BulletRainFire");
            this.CallAfter(Rain, RainDelay);
        }

        void Rain()
        {
            for (int i = 0; i < parameters.duration / 0.1f; i++)
                this.CallAfter(static () => ST.AudioManager.PlaySound("BulletRain"), i * Rng.Between(0.04f, 0.1f));
            if (owner.talents.IsTalentExists(BulletHellTalent))
            {
                ShowRain("BulletRainFire");
                foreach (var burning in ST.GameplayManager.GetEnemiesInArea(position, radius))
                    Inflict(DecayingDamageType.Fire, burning, fireBulletHellParams.power, parameters with { talentId = BulletHellTalent });
            }
            Run(TickingAreaStationary(parameters.talentId, parameters.power, interval, parameters.duration, radius, position));
        }

        SceneObject? ShowRain(string template)
        {
            var rain = Show(template, position, parameters.duration + 2, owner.Transform.Rotation);
            foreach (var particles in rain?.GetAllInChildren<ParticleSystem>() ?? [])
                particles.Duration = parameters.duration;
            return rain;
        }

        void FireCannon(float damage)
        {
            var stand = owner.Transform.Position - (owner.Transform.Right + owner.Transform.Forward) * 2.5f;
            Show("CapnSquawkCannon", stand, 2.75, Rotations.Look(position - stand));
            this.CallAfter(
                () =>
                {
                    Bombard(position, damage, parameters.talentId);
                    ST.CameraManager.TriggerShake(CameraShake.ExtraSmall);
                },
                0.6f);
        }
    }

    /// <summary>Has a chance to fire a series of quick shots.</summary>
    public void FanTheHammer(TalentEffectParams parameters)
    {
        if (fanTheHammerOnCooldown || !Rng.Percent(parameters.chance) || ownerHumanoid is not { targeter.activeTargets.Count: > 0 } shooter)
            return;
        fanTheHammerOnCooldown = true;
        foreach (var weapon in shooter.activeWeapons)
            Show("GunShine", weapon.Transform.Position, 2, parent: weapon.Transform);
        auraTracker.AddAuraTracker(AuraType.Cooldown, GetDamageSourceKey(parameters.talentId), duration: parameters.cooldown);
        this.CallAfter(() => fanTheHammerOnCooldown = false, parameters.cooldown);
        ST.AudioManager.PlaySound("FanTheHammer");
        for (int i = 1; i <= parameters.count; i++)
            this.CallAfter(
                () =>
                {
                    foreach (var weapon in shooter.activeWeapons)
                        weapon.ForcedAttack();
                },
                0.5f + 0.1f * i);
    }

    /// <summary>Throws bombs that stick to enemies and explode after a moment. Another talent makes them scatter projectiles in all directions.</summary>
    public void StickyBomb(TalentEffectParams parameters)
    {
        QueueShot("PistolStickyBombsShot", () =>
        {
            for (int i = 0; i < parameters.count; i++)
            {
                bool isEven = i % 2 == 0;
                this.CallAfter(() => Throw(isEven ? 2 : -2), 0.075f * i);
            }
        }, countsAttacks: true);

        void Throw(float sideArc)
        {
            if (ST.PickRandomEnemy(owner.Transform.Position, BombRange) is not { } target)
                return;
            Show("StickyBombThrow", Center + owner.Transform.Forward * 0.75f, 2, owner.Transform.Rotation);
            ST.AudioManager.PlaySound("BombThrow");
            ST.ProjectileManager.AddGuidedProjectile(new(
                isGuided: true, ST.MasteryManager.GetTalentPrefab("StickyBomb"), Center + owner.Transform.Forward, new(owner, target),
                (actors, position) => Stick(actors.receiver, position), Rng.Between(5f, 8f), 3, sideArc, easing: ZavikEase.OutQuad, easingMagnitude: 0.9f));
        }

        void Stick(QVActor target, Vector3 position)
        {
            var bomb = CreateObject("StickyBombStick", position);
            var snapper = new Snapper { transform = bomb.Transform, offset = new(0, 0.5f, 0) };
            // Dead bodies soon disappear, so the bomb doesn't follow a dead target.
            if (target.Alive() && !target.IsDead)
            {
                snapper.snapTo = target.centerTransform;
                activeSnappers.Add(snapper);
            }
            ST.AudioManager.PlaySound("StickyBombBeep");
            this.CallAfter(() => Burst(snapper), 1.9f);
        }

        void Burst(Snapper bomb)
        {
            activeSnappers.Remove(bomb);
            if (!bomb.transform.Alive())
                return;
            var position = bomb.transform.Position;
            StrikeArea(position, StickyBombRadius, parameters.power, parameters.talentId);
            if (owner.talents.IsTalentExists(BlastingVolleyTalent))
                for (int i = 0; i < blastingVolleyParams.count; i++)
                    Shoot(position + Vector3.UnitY,
                        Vector3.Transform(owner.Transform.Forward, Rotations.FromEuler(0, 360f / blastingVolleyParams.count * i, 0)));
            bomb.transform.Object.Destroy(2);
        }

        void Shoot(Vector3 from, Vector3 direction)
        {
            if (ST.MasteryManager.InstantiateTalentPrefab("BlastingVolley", from, Rotations.Look(direction)) is not { } shot)
                return;
            var flight = shot.Get<BlastingVolley>()!;
            flight.onTriggerEnter += Pierce;
            shot.Transform.TweenPosition(from + direction * 10, 0.65).Ease(Ease.OutQuad).OnEnd(() =>
            {
                flight.onTriggerEnter.Clear();
                ShrinkAndDestroy(shot.Transform, 2);
            });
        }

        void Pierce(Collider collider)
        {
            if (collider.Get<QVActor>() is { team: CharacterTeam.Enemy } hitActor)
                Strike(hitActor, blastingVolleyParams.power, BlastingVolleyTalent);
        }
    }

    /// <summary>Has a chance to increase one of the owner's stats for a while. Two such bonuses can be active at the same time.</summary>
    public void AdrenalineSurge(TalentEffectParams parameters)
    {
        if (adrenalineSurgeCount > 1 || !Rng.Percent(parameters.chance))
            return;
        adrenalineSurgeCount++;
        Log.Info($"AdrenalineSurge: {adrenalineSurgeCount}");
        Show("SpeedLines", owner.Transform.Position, parameters.duration, owner.Transform.Rotation, owner.Transform);
        auraTracker.AddAuraTracker(AuraType.Buff, GetDamageSourceKey(parameters.talentId), duration: parameters.duration);
        owner.stats.AddTemporaryBonus(parameters.stat, parameters.power, parameters.duration, () => adrenalineSurgeCount--);
    }

    private void QueueShot(string clipName, Action strike, Action<float>? begin = null, bool countsAttacks = false) =>
        abilities.QueueAnimated(clipName, PistolLayer, strike, begin, () => ownerHumanoid?.PlayWeaponIdleAnimation(), countsAttacks);

    private SceneObject? ShowAtMuzzle(string template) => Muzzle is { } muzzle
        ? Show(template, muzzle.Position, 2, muzzle.Rotation)
        : Show(template, Center + owner.Transform.Forward * 1.25f, 2, owner.Transform.Rotation);

    /// <summary>Makes a pet's cannonball explode on the ground.</summary>
    private void Bombard(Vector3 position, float damage, int talentId)
    {
        Show("ArtilleryExplosion", position, 4);
        DealArea(position, CannonRadius, damage, talentId);
        ST.AudioManager.PlaySound("ShortExplosion");
    }
}
