using System.Numerics;

namespace Game;

public partial class RifleTalents : TalentFamily
{
    // Talents that add something to an ability of another one.
    private const int RadiationTalent = 61;
    private const int ShrapnelSurgeTalent = 66;
    private const int UltimateFragTalent = 70;
    private const int PyromaniacTalent = 234;

    private const float ShatterRadius = 3.25f;
    private const float ShatterDelay = 0.7f;
    private const float ShellRadius = 4;

    // Artillery.
    /// <summary>Squared.</summary>
    private const float MarkRange = 150;
    private const float MarkSeconds = 6;

    /// <summary>In which the last shell has landed.</summary>
    private const float BarrageSeconds = 3;

    // The bomb that jumps.
    private const float FragJump = 3.5f;
    private const float FragAside = 3;
    private const float FragHeight = 2.5f;

    private const float NapalmRadius = 6;

    // The nuke.
    private const float NukeHeight = 15;
    private const float NukeFall = 1.85f;
    private const float NukeDelay = 0.4f;
    private const float NukeRadius = 8;
    private const float RadiationRadius = 7;

    [NotAuthored] public TalentEffectParams shatteringRoundsCache;
    [NotAuthored] public TalentEffectParams incendiaryRoundsCache;
    [NotAuthored] public TalentEffectParams fortificationShieldCache;

    /// <summary>While there is one, no second shield begins.</summary>
    [NotAuthored] public SceneObject? activeFortificationShield;

    /// <summary>What a napalm that hits enough enemies lends its owner.</summary>
    [NotAuthored] public TalentEffectParams pyromaniacCache;

    [NotAuthored] public TalentEffectParams radiationParams;

    /// <summary>A nuke has gone off that leaves radiation behind; with the place it was meant for.</summary>
    public event Action<Vector3>? OnNukeExplosion;

    public void Pyromaniac(TalentEffectParams parameters) => pyromaniacCache = parameters;

    public void RadiationAftermath(TalentEffectParams parameters) => radiationParams = parameters;

    // Rounds that join the rifle's own.

    public void ShatteringRounds(TalentEffectParams parameters)
    {
        if (!Passes(parameters.chance))
            return;
        shatteringRoundsCache = parameters;
        ProjectileEnhanceTask(parameters.talentId, "EmptyObject", ShatteringRoundsOnHit).Forget();
    }

    public void ShatteringRoundsOnHit(ProjectileActors actors, Vector3 place, int talentId)
    {
        Show("ShatteringRounds", place, 3);
        this.CallAfter(() => StrikeArea(place, ShatterRadius, shatteringRoundsCache.power, talentId), ShatterDelay);
    }

    public void IncendiaryRounds(TalentEffectParams parameters)
    {
        if (!Passes(parameters.chance))
            return;
        incendiaryRoundsCache = parameters;
        ProjectileEnhanceTask(parameters.talentId, "IncendiaryRounds", IncendiaryRoundsOnHit).Forget();
    }

    public void IncendiaryRoundsOnHit(ProjectileActors actors, Vector3 place, int talentId)
    {
        if (actors.receiver.Alive())
            Inflict(DecayingDamageType.Fire, actors.receiver, incendiaryRoundsCache.power, incendiaryRoundsCache with { talentId = talentId });
    }

    /// <summary>Every hit taken heals for a while.</summary>
    public void FortificationShield(TalentEffectParams parameters)
    {
        if (activeFortificationShield is not null || !Passes(parameters.chance))
            return;
        fortificationShieldCache = parameters;
        var shield = activeFortificationShield = Make("FortificationShield", owner.centerTransform.Position);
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

    /// <summary>Marks the nearest enemies; the owner's next hit, however late, calls a shell on each.</summary>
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
            // The first shell that lands takes the marks away; they also go when none does.
            markEnd.Cancel();
            markEnd = Calls.After(this, BarrageSeconds, CleanMarks);
            foreach (var target in targets)
                if (target.Alive() && target.CanBeTargeted)
                    Launch(target);
        }

        void Launch(Enemy target)
        {
            var order = new ProjectileOrder(
                false, ST.MasteryManager.GetTalentPrefab(isBeam ? "EmptyObject" : "NukeProjectile"), ST.GetRandomPositionBehind(owner.Transform, 20, 7, 4),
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

        void Land(ProjectileActors actors, Vector3 place)
        {
            if (isBeam)
            {
                float share = GetTalentModifierValue("HeliblastArtilleryBeam", IsFightingSingleTarget() ? 2 : 1);
                HeliblastBeamStrike(
                    parameters.talentId, place, ST.Percent(Damage(parameters.power), share),
                    ShellRadius + ST.Percent(ShellRadius, GetTalentModifierValue("HeliblastArtilleryBeam", 0)), 1.25f);
            }
            else
                Explode("ArtilleryExplosion", place, parameters);
            CleanMarks();
        }

        void CleanMarks()
        {
            foreach (var mark in marks)
                EndSnapper(mark);
        }
    }

    /// <summary>A second shot right after the first.</summary>
    public void DoubleShot(TalentEffectParams parameters)
    {
        if (ownerHumanoid is { } shooter)
            this.CallAfter(
                () =>
                {
                    foreach (var weapon in shooter.activeWeapons)
                        weapon.ForcedAttack(resetAttackSpeedAfterAttackCount: 1, overrideMultiplier: 5);
                },
                // The next attack would begin before the shot falls if he is fast.
                0.25f / AttackPace);
    }

    /// <summary>Iron flies ahead; for some then to the other sides, too.</summary>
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
            var turn = owner.Transform.Rotation * Rotations.FromEuler(0, side, 0);
            var ahead = Vector3.Transform(Vector3.UnitZ, turn);
            var place = owner.centerTransform.Position + ahead * 0.75f;
            Show("ShrapnelBlast", place + Vector3.UnitY, 3, turn);
            ST.AudioManager.PlaySound("ShortExplosion");
            this.CallAfter(() => Hit(place + ahead * 3, halfSize, turn, isSurge), 0.4f);
        }

        void Hit(Vector3 middle, Vector3 halfSize, Quaternion turn, bool isSurge)
        {
            foreach (var struck in ST.GameplayManager.GetEnemiesInBox(middle, halfSize, turn))
                if (!isSurge || struck is not Enemy { genericType: EnemyGenericType.BossMob })
                    Deal(struck, damage, parameters.talentId);
        }
    }

    /// <summary>A bomb that explodes wherever it touches the ground.</summary>
    public void FragBlast(TalentEffectParams parameters)
    {
        if (ownerHumanoid is not { } thrower)
            return;
        Vector3 ahead = thrower.Forward, aside = owner.Transform.Right;
        bool isUltimate = owner.talents.IsTalentExists(UltimateFragTalent);
        var bomb = MakeBomb(owner.centerTransform.Position);
        JumpOn(parameters.count);

        void JumpOn(int jumps)
        {
            if (jumps <= 0)
                bomb.Object.Destroy(0.1);
            else
                JumpAndExplode(bomb, bomb.Position + ahead * FragJump, 0.5f, () =>
                {
                    var place = bomb.Position;
                    JumpOn(jumps - 1);
                    if (isUltimate)
                        Divide(place);
                });
        }

        void Divide(Vector3 place)
        {
            if (IsTalentModifierExists("HeliblastUltimateFragBeam"))
            {
                float damage = Damage(parameters.power);
                HeliblastBeamStrike(
                    parameters.talentId, place, damage + ST.Percent(damage, GetTalentModifierValue("HeliblastUltimateFragBeam", 0)), 4.25f);
                return;
            }
            this.CallAfter(
                () =>
                {
                    foreach (var way in (ReadOnlySpan<Vector3>)[aside, -aside])
                    {
                        var part = MakeBomb(place);
                        JumpAndExplode(part, place + way * FragAside, 0.75f, () => part.Object.Destroy(0.1));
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

        static Transform MakeBomb(Vector3 place)
        {
            var made = Make("FragBomb", place).Transform;
            made.TweenScale(1.5f, 0.25).From(Vector3.Zero).Ease(Ease.InSine);
            return made;
        }
    }

    /// <summary>Sets the surroundings of the present target on fire.</summary>
    public void Napalm(TalentEffectParams parameters)
    {
        if (ownerHumanoid?.targeter.OrNull()?.activeTargets.FirstOrDefault() is not { IsDead: false } target || !target.Alive())
            return;
        ST.AudioManager.PlaySound("NapalmThrow");
        var start = ST.GetRandomPositionBehind(owner.Transform, 3, 2, 2) + Vector3.UnitY * 2;
        ST.ContentManager.InstantiatePrefabNonAsync("EnemyDeathPoof", start)?.Destroy(2);
        bool isPyromaniac = owner.talents.IsTalentExists(PyromaniacTalent);
        ST.ProjectileManager.AddGuidedProjectile(new(
            true, ST.MasteryManager.GetTalentPrefab("NapalmProjectile"), start, new(owner, target), Burn, Rng.Between(6, 8), arcHeight: Rng.Between(2, 5),
            easing: ZavikEase.InQuad, easingMagnitude: 1.1f));

        void Burn(ProjectileActors actors, Vector3 place)
        {
            Show("NapalmExplode", place, 4);
            ST.AudioManager.PlaySound("NapalmHit");
            var struck = ST.GameplayManager.GetEnemiesInArea(place, NapalmRadius);
            if (isPyromaniac && struck.Count >= pyromaniacCache.count)
                LendPyromaniacStat();
            foreach (var burning in struck)
                Inflict(DecayingDamageType.Fire, burning, parameters.power, parameters);
        }
    }

    private void LendPyromaniacStat()
    {
        auraTracker.AddAuraTracker(
            AuraType.Buff, GetDamageSourceKey(pyromaniacCache.talentId), (int)pyromaniacCache.power, pyromaniacCache.duration, index: 0);
        LendStat(pyromaniacCache.stat, pyromaniacCache.power, pyromaniacCache.duration);
    }

    /// <summary>Falls on the middle of the targets.</summary>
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
        ST.AudioManager.PlaySound("NukeStart", 0.5f);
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
                        OnNukeExplosion?.Invoke(aim);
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

    /// <summary>A beam out of the sky, for items that change an ability into one. Whoever has given the item hears of it.</summary>
    /// <param name="damage">Of each hit, not a share.</param>
    public void HeliblastBeamStrike(int talentId, Vector3 position, float damage, float radius, float scaleMultiplier = 1)
    {
        if (ST.MasteryManager.GetTalentPrefab("HeliblastBeam") is { } beam)
            ST.GameplayManager.SpawnVfx(beam, position, Quaternion.Identity, 1).Transform.LocalScale *= scaleMultiplier;
        DealArea(position, radius, damage, talentId);
        followerController?.InvokeEvent("HeliblastBeamStrike");
    }

    private void Explode(string template, Vector3 place, TalentEffectParams parameters)
    {
        Show(template, place, 4);
        StrikeArea(place, ShellRadius, parameters.power, parameters.talentId);
        ST.CameraManager.TriggerShake(CameraShake.ExtraSmall);
        ST.AudioManager.PlaySound("ShortExplosion");
    }

    private Snapper Mark(Enemy target)
    {
        var mark = Make("MarkedTarget", target.centerTransform.Position).Transform;
        mark.TweenScale(1.15f, 0.25).From(Vector3.Zero).Ease(Ease.InSine);
        return new() { transform = mark, snapTo = target.centerTransform, destroySelf = true };
    }
}
