using System.Numerics;

namespace Game;

public partial class MagicStaffTalents : TalentFamily
{
    // Ids of talents that change other abilities.
    private const int ShatteringIceTalent = 123;
    private const int StaticDischargeTalent = 127;
    private const int ShatteringOrbsTalent = 129;

    /// <summary>Height above the ground of flames that surround the owner.</summary>
    private const float FlameHeight = 0.15f;

    private const float FlameStormRadius = 3.85f;
    private const float ShatteringIceRadius = 2.5f;
    private const float ThunderstormRadius = 5.5f;

    // Values for the frozen orb.
    private const float OrbHeight = 0.25f;
    private const float OrbDistance = 12;
    private const float OrbRadius = 4;
    private const float OrbSlow = 50;
    private const float OrbBurstRadius = 4.25f;

    /// <summary>Seconds after thawing during which the orb's explosion can't freeze an enemy again.</summary>
    private const float OrbFreezeCooldown = 3;

    [NotAuthored] public bool flameStormActive;
    [NotAuthored] public bool flameStormOnCooldown;
    [NotAuthored] public bool iceLanceOnCooldown;
    [NotAuthored] public TalentEffectParams shatteringIceParams;
    [NotAuthored] public TalentEffectParams staticDischargeParams;
    [NotAuthored] public TalentEffectParams shatteringOrbsParams;

    public void ShatteringIce(TalentEffectParams parameters) => shatteringIceParams = parameters;

    public void StaticDischarge(TalentEffectParams parameters) => staticDischargeParams = parameters;

    public void ShatteringOrbs(TalentEffectParams parameters) => shatteringOrbsParams = parameters;

    /// <summary>
    /// Surrounds the owner with flames, which increase his armor and damage actors who hit him. Lasts until the talents are applied again.
    /// </summary>
    public void FlameShield(TalentEffectParams parameters)
    {
        owner.stats.AddStat(Stat.Armor, parameters.count);
        var flames = ShowAround("FireShield", FlameHeight);
        ST.AudioManager.PlaySound("FireShield");
        owner.OnGetHit += Burn;
        SubscribeToResets(End, includeRebuilds: true);

        void Burn(QVActor? damager)
        {
            if (!damager.Alive() || owner.IsDead)
                return;
            ST.AudioManager.PlaySound("FireShield");
            Strike(damager, parameters.power, parameters.talentId);
        }

        void End()
        {
            owner.stats.RemoveStat(Stat.Armor, parameters.count);
            EndSnapper(flames);
            owner.OnGetHit -= Burn;
        }
    }

    /// <summary>Has a chance to surround the owner with a storm of fire, which damages enemies and increases one of his stats.</summary>
    public void FlameStorm(TalentEffectParams parameters)
    {
        if (flameStormActive || flameStormOnCooldown || !Rng.Percent(parameters.chance))
            return;
        var storm = ShowAround("Flamestorm", FlameHeight);
        flameStormActive = flameStormOnCooldown = true;
        string key = GetDamageSourceKey(parameters.talentId);
        ST.AudioManager.PlaySound("Flamestorm");
        Run(TickingArea(
            parameters.talentId, parameters.power, parameters.everyXSeconds, parameters.duration, FlameStormRadius, storm, dontDestroy: true));
        owner.stats.AddStat(parameters.stat, parameters.count);
        auraTracker.AddAuraTracker(AuraType.Buff, key, duration: parameters.duration, index: 0);
        this.CallAfter(End, parameters.duration);

        void End()
        {
            owner.stats.RemoveStat(parameters.stat, parameters.count);
            flameStormActive = false;
            activeSnappers.Remove(storm);
            ShrinkAndDestroy(storm.transform, 2);
            auraTracker.AddAuraTracker(AuraType.Cooldown, key, duration: parameters.cooldown, index: 1);
            this.CallAfter(() => flameStormOnCooldown = false, parameters.cooldown);
        }
    }

    /// <summary>Adds a projectile to the owner's shot that burns the target.</summary>
    public void BurningProjectiles(TalentEffectParams parameters)
    {
        ProjectileEnhanceTask(parameters.talentId, "FlameArrowEnhance", Burn).Forget();

        void Burn(ProjectileActors actors, Vector3 position, int talentId)
        {
            if (actors.receiver.Alive())
                Inflict(DecayingDamageType.Fire, actors.receiver, parameters.power, parameters);
        }
    }

    /// <summary>Has a chance to fire ice lances from behind the owner, each at a random target. Another talent makes them explode.</summary>
    public void IceLance(TalentEffectParams parameters)
    {
        if (iceLanceOnCooldown || !Rng.Percent(parameters.chance) || ownerHumanoid is not { targeter.activeTargets: { Count: > 0 } active })
            return;
        iceLanceOnCooldown = true;
        var targets = active.ToArray();
        for (int i = 0; i < parameters.count; i++)
        {
            ST.AudioManager.PlaySound("IceLance");
            var start = owner.Transform.Position + owner.Transform.Forward * Rng.Between(-4f, -3f) + owner.Transform.Right * Rng.Between(-4f, 4f)
                + Vector3.UnitY * 3;
            ST.ProjectileManager.AddGuidedProjectile(new(
                isGuided: true, ST.MasteryManager.GetTalentPrefab("IceLance"), start, new(owner, Rng.Pick(targets)), Hit, travelSpeed: Rng.Between(8f, 12f),
                animatedAppear: true, easing: ZavikEase.InQuad, easingMagnitude: Rng.Between(3f, 4f)));
        }
        this.CallAfter(() => iceLanceOnCooldown = false, parameters.cooldown);

        void Hit(ProjectileActors actors, Vector3 position)
        {
            Strike(actors.receiver, parameters.power, parameters.talentId);
            if (!owner.talents.IsTalentExists(ShatteringIceTalent))
                return;
            Show("ShatteringIce", position, 3);
            StrikeArea(position, ShatteringIceRadius, shatteringIceParams.power, ShatteringIceTalent);
        }
    }

    /// <summary>Creates a stationary thunderstorm over the targets. Another talent adds a discharge at the end.</summary>
    public void Thunderstorm(TalentEffectParams parameters)
    {
        var position = TargetsCenter ?? owner.Transform.Position + owner.Transform.Forward * 5;
        float interval = Interval(parameters.everyXSeconds);
        ST.AudioManager.PlaySound("Thunderstorm");
        for (int i = 1; i <= parameters.duration / interval; i++)
            this.CallAfter(() => Lightning(parameters.power, parameters.talentId), i * interval);
        if (owner.talents.IsTalentExists(StaticDischargeTalent))
            this.CallAfter(Discharge, parameters.duration + interval * 0.5f);
        foreach (var part in Show("Thunderstorm", position, parameters.duration + 2)?.Transform.Children ?? [])
        {
            // Show clouds and lightning for the entire duration, which grows with the talent's level and with items.
            part.Get<FadingShape>()?.stays = parameters.duration;
            part.Get<ShowAfterTime>()?.until = parameters.duration;
        }

        void Lightning(float power, int talentId)
        {
            ST.AudioManager.PlaySound("LightningHitSfx");
            StrikeArea(position, ThunderstormRadius, power, talentId);
        }

        void Discharge()
        {
            Show("StaticDischarge", position, 5);
            this.CallAfter(
                () =>
                {
                    ST.CameraManager.TriggerShake(CameraShake.Small);
                    Lightning(staticDischargeParams.power, StaticDischargeTalent);
                },
                0.45f);
        }
    }

    /// <summary>
    /// Rolls an orb forward that slows nearby enemies and damages them repeatedly. Another talent makes it explode when it first reaches an enemy,
    /// or at the end of its path.
    /// </summary>
    public void FrozenOrb(TalentEffectParams parameters)
    {
        var forward = ownerHumanoid?.Forward ?? owner.Transform.Forward;
        var (start, end) = (owner.Transform.Position + forward, owner.Transform.Position + forward * OrbDistance);
        if (ownerHumanoid?.targeter.OrNull()?.activeTargets.FirstOrDefault() is { } first && first.Alive())
            end.Y = first.Transform.Position.Y;
        end.Y += OrbHeight;
        var orb = CreateObject("FrozenOrb", start + Vector3.UnitY * OrbHeight, owner.Transform.Rotation);
        ST.AudioManager.PlaySound("FrozenOrb");
        float interval = Interval(parameters.everyXSeconds);
        bool hasBurst = false;
        orb.Transform.TweenPosition(end, parameters.duration).Ease(Ease.OutSine).OnEnd(End);
        var slowed = new HashSet<Enemy>();
        for (int i = 1; i <= parameters.duration / interval; i++)
            this.CallAfter(Chill, i * interval);

        void Chill()
        {
            if (!orb.Alive())
                return;
            var enemies = ST.GameplayManager.GetEnemiesInArea(orb.Transform.Position, OrbRadius);
            foreach (var near in enemies)
            {
                if (near is Enemy enemy && slowed.Add(enemy))
                    Slow(enemy, ST.Percent(near.stats.GetActualStatCapped(Stat.MovementSpeed), OrbSlow));
                Strike(near, parameters.power, parameters.talentId);
            }
            if (enemies.Count > 0)
                Burst(orb.Transform.Position);
        }

        void Slow(Enemy near, float amount)
        {
            near.stats.RemoveStat(Stat.MovementSpeed, amount);
            this.CallAfter(
                () =>
                {
                    // Thawing sets the speed of frozen enemies.
                    if (near.Alive() && !near.isFrozen)
                        near.stats.SetStat(Stat.MovementSpeed, MathF.Min(near.stats.GetActualStatCapped(Stat.MovementSpeed) + amount, near.UsualSpeed));
                },
                parameters.duration);
        }

        void End()
        {
            ShrinkAndDestroy(orb.Transform, 2);
            this.CallAfter(() => Burst(end), interval * 0.5f);
        }

        void Burst(Vector3 position)
        {
            if (hasBurst || !owner.talents.IsTalentExists(ShatteringOrbsTalent))
                return;
            hasBurst = true;
            ST.AudioManager.PlaySound("FrozenOrbExplosion");
            Show("FrozenOrbExplosion", position, 3);
            this.CallAfter(
                () =>
                {
                    foreach (var hitActor in ST.GameplayManager.GetEnemiesInArea(position, OrbBurstRadius))
                    {
                        // Don't freeze enemies that have just thawed. Otherwise the ability could freeze them permanently.
                        if (hitActor.coreAbilities.SecondsSinceThaw >= OrbFreezeCooldown)
                            hitActor.coreAbilities.Freeze(shatteringOrbsParams.duration);
                        Strike(hitActor, shatteringOrbsParams.power, ShatteringOrbsTalent);
                    }
                },
                0.15f);
        }
    }
}
