using System.Numerics;

namespace Game;

public class RifleTalents : TalentFamily
{
    // Ids of talents that change other abilities.
    private const int RadiationTalent = 61;
    private const int ShrapnelSurgeTalent = 66;
    private const int UltimateFragTalent = 70;
    private const int PyromaniacTalent = 234;

    private const float ShatterRadius = 3.25f;
    private const float ShatterDelay = 0.7f;
    private const float ShellRadius = 4;

    /// <summary>Squared distance within which the artillery strike marks enemies.</summary>
    private const float MarkRange = 150;
    private const float MarkSeconds = 6;

    /// <summary>Seconds within which all shells of an artillery strike have landed.</summary>
    private const float BarrageSeconds = 3;

    // Frag bomb: distance of each bounce, distance that additional bombs fly to the sides, and height of the bounces.
    private const float FragJumpDistance = 3.5f;
    private const float FragSideDistance = 3;
    private const float FragHeight = 2.5f;

    private const float NapalmRadius = 6;

    // Nuke: its initial height, how long it falls, and the delay between the impact and the damage, both in seconds.
    private const float NukeHeight = 15;
    private const float NukeFall = 1.85f;
    private const float NukeDelay = 0.4f;
    private const float NukeRadius = 8;
    private const float RadiationRadius = 7;

    [NotAuthored] public TalentEffectParams shatteringRoundsCache;
    [NotAuthored] public TalentEffectParams incendiaryRoundsCache;
    [NotAuthored] public TalentEffectParams fortificationShieldCache;

    /// <summary>The active shield, or null if there is none. There can't be a second one.</summary>
    [NotAuthored] public SceneObject? activeFortificationShield;

    /// <summary>Parameters of the bonus that the owner gets when napalm hits enough enemies.</summary>
    [NotAuthored] public TalentEffectParams pyromaniacCache;

    [NotAuthored] public TalentEffectParams radiationParams;

    /// <summary>Raised when a nuke that leaves radiation behind has exploded. Argument: its target position.</summary>
    public Event<Vector3> OnNukeExplosion = new();

    public void Pyromaniac(TalentEffectParams parameters) => pyromaniacCache = parameters;

    public void RadiationAftermath(TalentEffectParams parameters) => radiationParams = parameters;

    // Shattering and incendiary rounds are additional projectiles that fly along with the rifle's own.

    public void ShatteringRounds(TalentEffectParams parameters)
    {
        if (!Rng.Percent(parameters.chance))
            return;
        shatteringRoundsCache = parameters;
        ProjectileEnhanceTask(parameters.talentId, "EmptyObject", ShatteringRoundsOnHit).Forget();
    }

    public void ShatteringRoundsOnHit(ProjectileActors actors, Vector3 position, int talentId)
    {
        Show("ShatteringRounds", position, 3);
        this.CallAfter(() => StrikeArea(position, ShatterRadius, shatteringRoundsCache.power, talentId), ShatterDelay);
    }

    public void IncendiaryRounds(TalentEffectParams parameters)
    {
        if (!Rng.Percent(parameters.chance))
            return;
        incendiaryRoundsCache = parameters;
        ProjectileEnhanceTask(parameters.talentId, "IncendiaryRounds", IncendiaryRoundsOnHit).Forget();
    }

    public void IncendiaryRoundsOnHit(ProjectileActors actors, Vector3 position, int talentId)
    {
        if (actors.receiver.Alive())
            Inflict(DecayingDamageType.Fire, actors.receiver, incendiaryRoundsCache.power, incendiaryRoundsCache with { talentId = talentId });
    }

    /// <summary>Has a chance to create a shield. While it lasts, each hit that the owner takes heals him.</summary>
    public void FortificationShield(TalentEffectParams parameters)
    {
        if (activeFortificationShield is not null || !Rng.Percent(parameters.chance))
            return;
        fortificationShieldCache = parameters;
        var shield = activeFortificationShield = CreateObject("FortificationShield", owner.centerTransform.Position);
        var snapper = new Snapper { transform = shield.Transform, offset = Vector3.UnitY * 0.5f };
        activeSnappers.Add(snapper);
        owner.OnGetHit += FortificationShieldOnGetHit;
        auraTracker.AddAuraTracker(AuraType.Buff, GetDamageSourceKey(parameters.talentId), duration: parameters.duration);
        this.CallAfter(
            () =>
            {
                if (!shield.Alive())
                    return;
                foreach (var particles in shield.GetAllInChildren<ParticleSystem>())
                    particles.StopEmitting();
                shield.Transform.TweenScale(0, 1).Ease(Ease.InBack);
            },
            parameters.duration - 1);
        this.CallAfter(
            () =>
            {
                activeSnappers.Remove(snapper);
                owner.OnGetHit -= FortificationShieldOnGetHit;
            },
            parameters.duration);
        this.CallAfter(
            () =>
            {
                TalentAbilities.DestroyEffect(snapper.transform);
                activeFortificationShield = null;
            },
            parameters.duration + 2);
    }

    public void FortificationShieldOnGetHit(QVActor? damager) =>
        owner.coreAbilities.Heal(ST.Percent(owner.stats.GetActualStatCapped(Stat.MaxHp), fortificationShieldCache.power));

    /// <summary>Marks the nearest enemies. The owner's next attack fires a shell at each of them, even if the marks have already disappeared.</summary>
    public void ArtilleryStrike(TalentEffectParams parameters)
    {
        var targets = ST.PickEnemies(owner.Transform.Position, MarkRange, parameters.count);
        if (targets.Count == 0)
            return;
        var marks = targets.ConvertAll(Mark);
        activeSnappers.AddRange(marks);
        var markEnd = Calls.After(this, MarkSeconds, CleanMarks);
        bool isBeam = IsTalentModifierExists("HeliblastArtilleryBeam");
        owner.OnAttackHit += CallArtilleryStrike;

        void CallArtilleryStrike(int attackCount)
        {
            owner.OnAttackHit -= CallArtilleryStrike;
            // The first shell that lands removes the marks. If none lands, they are removed after `BarrageSeconds`.
            markEnd.Cancel();
            markEnd = Calls.After(this, BarrageSeconds, CleanMarks);
            foreach (var target in targets)
                if (target.Alive() && target.CanBeTargeted)
                    Launch(target);
        }

        void Launch(Enemy target)
        {
            var order = new ProjectileOrder(
                isGuided: false, ST.MasteryManager.GetTalentPrefab(isBeam ? "EmptyObject" : "NukeProjectile"),
                ST.GetRandomPositionBehind(owner.Transform, distanceBehind: 20, lateralRange: 7, verticalRange: 4),
                new(owner, target), Land, Rng.Index(20, 40), arcHeight: 6, sideArcHeight: Rng.Between(-4, 4),
                nonGuidedTargetPosition: target.centerTransform.Position, easing: ZavikEase.InQuad);
            this.CallAfter(
                () =>
                {
                    if (target.Alive() && target.CanBeTargeted)
                        ST.ProjectileManager.AddGuidedProjectile(order);
                },
                Rng.Between(0, 1));
        }

        void Land(ProjectileActors actors, Vector3 position)
        {
            if (isBeam)
            {
                float share = GetTalentModifierValue("HeliblastArtilleryBeam", IsFightingSingleTarget() ? 2 : 1);
                HeliblastBeamStrike(
                    parameters.talentId, position, ST.Percent(Damage(parameters.power), share),
                    ShellRadius + ST.Percent(ShellRadius, GetTalentModifierValue("HeliblastArtilleryBeam", 0)), 1.25f);
            }
            else
                Explode("ArtilleryExplosion", position, parameters);
            CleanMarks();
        }

        void CleanMarks()
        {
            foreach (var mark in marks)
                EndSnapper(mark);
        }
    }

    /// <summary>Fires a second shot right after the first.</summary>
    public void DoubleShot(TalentEffectParams parameters)
    {
        if (ownerHumanoid is { } humanoid)
            this.CallAfter(
                () =>
                {
                    foreach (var weapon in humanoid.activeWeapons)
                        weapon.ForcedAttack(resetAttackSpeedAfterAttackCount: 1, overrideMultiplier: 5);
                },
                // Wait less at higher attack speed. Otherwise the owner's next attack could start before this shot.
                0.25f / AttackSpeedFactor);
    }

    /// <summary>Fires shrapnel forward. Another talent then also fires it to both sides and backward.</summary>
    public void ShrapnelBlast(TalentEffectParams parameters)
    {
        float damage = Damage(parameters.power);
        if (IsFightingSingleTarget())
            damage += ST.Percent(damage, parameters.count);
        Blast(0, new(6), isSurge: false);
        if (owner.talents.IsTalentExists(ShrapnelSurgeTalent))
            this.CallAfter(Surge, 0.25f);

        void Surge()
        {
            foreach (float side in (ReadOnlySpan<float>)[90, 180, -90])
                Blast(side, new(3, 3, 6), isSurge: true);
        }

        void Blast(float side, Vector3 halfSize, bool isSurge)
        {
            var rotation = owner.Transform.Rotation * Rotations.FromEuler(0, side, 0);
            var forward = Vector3.Transform(Vector3.UnitZ, rotation);
            var position = owner.centerTransform.Position + forward * 0.75f;
            Show("ShrapnelBlast", position + Vector3.UnitY, 3, rotation);
            ST.AudioManager.PlaySound("ShortExplosion");
            this.CallAfter(() => Hit(position + forward * 3, halfSize, rotation, isSurge), 0.4f);
        }

        void Hit(Vector3 middle, Vector3 halfSize, Quaternion rotation, bool isSurge)
        {
            foreach (var hitActor in ST.GameplayManager.GetEnemiesInBox(middle, halfSize, rotation))
                if (!isSurge || hitActor is not Enemy { IsBoss: true })
                    Deal(hitActor, damage, parameters.talentId);
        }
    }

    /// <summary>
    /// Throws a bomb that bounces forward and explodes each time it hits the ground. Another talent adds two more bombs each time, which fly to the sides.
    /// </summary>
    public void FragBlast(TalentEffectParams parameters)
    {
        if (ownerHumanoid is not { } humanoid)
            return;
        Vector3 forward = humanoid.Forward, right = owner.Transform.Right;
        bool isUltimate = owner.talents.IsTalentExists(UltimateFragTalent);
        var bomb = MakeBomb(owner.centerTransform.Position);
        JumpOn(parameters.count);

        void JumpOn(int jumps)
        {
            if (jumps <= 0)
                bomb.Object.Destroy(0.1);
            else
                JumpAndExplode(bomb, bomb.Position + forward * FragJumpDistance, 0.5f, () =>
                {
                    var position = bomb.Position;
                    JumpOn(jumps - 1);
                    if (isUltimate)
                        Divide(position);
                });
        }

        void Divide(Vector3 position)
        {
            if (IsTalentModifierExists("HeliblastUltimateFragBeam"))
            {
                float damage = Damage(parameters.power);
                HeliblastBeamStrike(
                    parameters.talentId, position, damage + ST.Percent(damage, GetTalentModifierValue("HeliblastUltimateFragBeam", 0)), 4.25f);
                return;
            }
            this.CallAfter(
                () =>
                {
                    foreach (var direction in (ReadOnlySpan<Vector3>)[right, -right])
                    {
                        var part = MakeBomb(position);
                        JumpAndExplode(part, position + direction * FragSideDistance, 0.75f, () => part.Object.Destroy(0.1));
                    }
                },
                0.15f);
        }

        void JumpAndExplode(Transform jumping, Vector3 to, float seconds, Action landed) =>
            jumping.TweenJump(to, FragHeight, seconds).Ease(Ease.Linear).OnEnd(() =>
            {
                ST.AudioManager.PlaySound("FragBombJump");
                jumping.TweenRotation(Rng.Rotation(), seconds);
                Explode("FragExplosion", jumping.Position, parameters);
                landed();
            });

        static Transform MakeBomb(Vector3 position)
        {
            var bomb = CreateObject("FragBomb", position).Transform;
            bomb.TweenScale(1.5f, 0.25).From(Vector3.Zero).Ease(Ease.InSine);
            return bomb;
        }
    }

    /// <summary>Burns the current target and the enemies around it.</summary>
    public void Napalm(TalentEffectParams parameters)
    {
        if (ownerHumanoid?.targeter.OrNull()?.activeTargets.FirstOrDefault() is not { IsDead: false } target || !target.Alive())
            return;
        ST.AudioManager.PlaySound("NapalmThrow");
        var start = ST.GetRandomPositionBehind(owner.Transform, distanceBehind: 3, lateralRange: 2, verticalRange: 2) + Vector3.UnitY * 2;
        ST.ContentManager.InstantiatePrefabNonAsync("EnemyDeathPoof", start)?.Destroy(2);
        bool isPyromaniac = owner.talents.IsTalentExists(PyromaniacTalent);
        ST.ProjectileManager.AddGuidedProjectile(new(
            isGuided: true, ST.MasteryManager.GetTalentPrefab("NapalmProjectile"), start, new(owner, target), Burn, Rng.Between(6, 8),
            arcHeight: Rng.Between(2, 5),
            easing: ZavikEase.InQuad, easingMagnitude: 1.1f));

        void Burn(ProjectileActors actors, Vector3 position)
        {
            Show("NapalmExplode", position, 4);
            ST.AudioManager.PlaySound("NapalmHit");
            var hitActors = ST.GameplayManager.GetEnemiesInArea(position, NapalmRadius);
            if (isPyromaniac && hitActors.Count >= pyromaniacCache.count)
                GrantPyromaniacBonus();
            foreach (var burning in hitActors)
                Inflict(DecayingDamageType.Fire, burning, parameters.power, parameters);
        }
    }

    private void GrantPyromaniacBonus()
    {
        auraTracker.AddAuraTracker(
            AuraType.Buff, GetDamageSourceKey(pyromaniacCache.talentId), (int)pyromaniacCache.power, pyromaniacCache.duration, index: 0);
        owner.stats.AddTemporaryBonus(pyromaniacCache.stat, pyromaniacCache.power, pyromaniacCache.duration);
    }

    /// <summary>Drops a nuke on the center of the targets.</summary>
    public void NuclearStrike(TalentEffectParams parameters)
    {
        var aim = TargetsCenter ?? owner.Transform.Position;
        var ground = aim + Vector3.UnitY * 1.5f;
        bool leavesRadiation = owner.talents.IsTalentExists(RadiationTalent);
        if (leavesRadiation)
            OnNukeExplosion += RadiationAfterTrigger;
        if (IsTalentModifierExists("HeliblastNuclearBeam"))
            HeliblastBeamStrike(
                parameters.talentId, aim, ST.Percent(Damage(parameters.power), GetTalentModifierValue("HeliblastNuclearBeam", 0)), 4);
        ST.AudioManager.PlaySound("NukeStart", volumeScale: 0.5f);
        if (ST.MasteryManager.InstantiateTalentPrefab("NukeProjectile", ground + Vector3.UnitY * NukeHeight, Rotations.FromEuler(90, 0, 0)) is { } bomb)
        {
            bomb.Transform.TweenScale(0.7f, 0.75).From(Vector3.Zero).Ease(Ease.InSine);
            bomb.Transform.TweenPosition(ground, NukeFall).Ease(Ease.InSine);
            bomb.Destroy(NukeFall + 0.5);
        }
        this.CallAfter(Land, NukeFall);

        void Land()
        {
            Show("NuclearBlast", ground, NukeDelay + 4);
            ST.AudioManager.PlaySound("Nuke");
            this.CallAfter(
                () =>
                {
                    StrikeArea(ground, NukeRadius, parameters.power, parameters.talentId);
                    ST.CameraManager.TriggerShake(CameraShake.Medium);
                    if (leavesRadiation)
                        OnNukeExplosion.Raise(aim);
                },
                NukeDelay);
        }
    }

    public void RadiationAfterTrigger(Vector3 nukePosition)
    {
        OnNukeExplosion -= RadiationAfterTrigger;
        Show("RadiationAftermath", nukePosition, radiationParams.duration);
        Run(TickingAreaStationary(
            radiationParams.talentId, radiationParams.power, radiationParams.everyXSeconds, radiationParams.duration, RadiationRadius, nukePosition));
    }

    /// <summary>Calls down a beam from the sky, and reports it to the pet. Used by abilities that the pet has changed.</summary>
    /// <param name="damage">Amount of damage to each enemy, not a percentage.</param>
    public void HeliblastBeamStrike(int talentId, Vector3 position, float damage, float radius, float scaleMultiplier = 1)
    {
        if (ST.MasteryManager.GetTalentPrefab("HeliblastBeam") is { } beam)
            ST.GameplayManager.SpawnVfx(beam, position, Quaternion.Identity, 1).Transform.LocalScale *= scaleMultiplier;
        DealArea(position, radius, damage, talentId);
        followerController?.InvokeEvent("HeliblastBeamStrike");
    }

    private void Explode(string template, Vector3 position, TalentEffectParams parameters)
    {
        Show(template, position, 4);
        StrikeArea(position, ShellRadius, parameters.power, parameters.talentId);
        ST.CameraManager.TriggerShake(CameraShake.ExtraSmall);
        ST.AudioManager.PlaySound("ShortExplosion");
    }

    private Snapper Mark(Enemy target)
    {
        var mark = CreateObject("MarkedTarget", target.centerTransform.Position).Transform;
        mark.TweenScale(1.15f, 0.25).From(Vector3.Zero).Ease(Ease.InSine);
        return new() { transform = mark, snapTo = target.centerTransform, destroySelf = true };
    }
}
