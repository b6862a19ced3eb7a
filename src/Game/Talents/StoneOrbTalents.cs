using System.Numerics;

namespace Game;

public partial class StoneOrbTalents : TalentFamily
{
    // Ids of talents that change other abilities.
    private const int ReformingShieldTalent = 142;
    private const int ShatteringFragmentsTalent = 145;
    private const int PiercingSplintersTalent = 148;
    private const int RuptureTalent = 152;
    private const int AfterShockTalent = 154;
    private const int UpheavalTalent = 161;

    /// <summary>Percentage of maximum health. The stone shield breaks if the owner takes more damage than this before it recovers.</summary>
    private const float damagePercentThreshold = 5;

    /// <summary>Interval in seconds at which the stone shield recovers from all damage taken so far.</summary>
    private const float resetDamageAccumulationInterval = 5;

    private const float FragmentsRadius = 5.5f;
    private const float SpikesRadius = 2.75f;
    private const float QuakeRadius = 4.85f;

    /// <summary>Squared distance within which the Rupture talent finds enemies.</summary>
    private const float RuptureRange = 100;

    private const float TombstoneRadius = 8;
    private const float TombstoneDelay = 2.25f;
    private const float UpheavalRadius = 5.5f;

    /// <summary>How far the wall rises from the ground.</summary>
    private const float WallHeight = 4;

    private static readonly Vector3 wallSize = new(7, 15, 2.25f);

    [NotAuthored] public bool stoneShieldOnCooldown;
    [NotAuthored] public bool regenerativeRootsOnCooldown;

    /// <summary>Armor that the stone shield currently grants. Stored so that it can be removed later.</summary>
    [NotAuthored] public int stoneShieldStatProvided;

    [NotAuthored] public float damageTakenWhileStoneShieldActive;
    [NotAuthored] public bool wardenSeismicSpeedActive;

    // Parameters of learned talents that only change other abilities.
    [NotAuthored] public TalentEffectParams shatteringFragmentsParams;
    [NotAuthored] public TalentEffectParams piercingSplintersParams;
    [NotAuthored] public TalentEffectParams ruptureParams;
    [NotAuthored] public TalentEffectParams afterShockParams;
    [NotAuthored] public TalentEffectParams upheavalParams;

    private TalentEffectParams stoneShieldParams, regenerativeRootsParams;
    private Snapper? stoneShieldVfx;
    private float damageAccumulationTimer;
    private FlamethrowerController? healField;

    public void ShatteringFragments(TalentEffectParams parameters) => shatteringFragmentsParams = parameters;

    public void PiercingSplinters(TalentEffectParams parameters) => piercingSplintersParams = parameters;

    public void Rupture(TalentEffectParams parameters) => ruptureParams = parameters;

    public void AfterShock(TalentEffectParams parameters) => afterShockParams = parameters;

    public void Upheaval(TalentEffectParams parameters) => upheavalParams = parameters;

    /// <summary>
    /// Surrounds the owner with stones, which increase his armor until he takes too much damage in a short time. Other talents make the shield damage
    /// enemies when it breaks, or restore it after a cooldown.
    /// </summary>
    public void StoneShield(TalentEffectParams parameters)
    {
        ResetShield();
        stoneShieldParams = parameters;
        SubscribeToResets(ResetShield, includeRebuilds: true);
        // Only the hero's shield recovers from damage.
        if (owner.team == CharacterTeam.Player)
            updateTick += StoneShieldUpdate;
        if (!stoneShieldOnCooldown)
            GainShield();
    }

    private void GainShield()
    {
        stoneShieldVfx = ShowAround("StoneShield", -0.05f);
        damageTakenWhileStoneShieldActive = 0;
        stoneShieldStatProvided = stoneShieldParams.count;
        owner.stats.AddStat(Stat.Armor, stoneShieldStatProvided);
        owner.OnGetHitProvidesDamage += BreakShield;
    }

    private void BreakShield(float damage)
    {
        damageTakenWhileStoneShieldActive += damage;
        float damageShare = damageTakenWhileStoneShieldActive / ST.Percent(owner.stats.GetActualStatCapped(Stat.MaxHp), damagePercentThreshold);
        if (damageShare <= 1)
        {
            ShowStones(damageShare);
            return;
        }
        ST.AudioManager.PlaySound("EarthShieldBreak");
        LoseShield();
        stoneShieldOnCooldown = true;
        auraTracker.AddAuraTracker(AuraType.Cooldown, GetDamageSourceKey(stoneShieldParams.talentId), duration: stoneShieldParams.cooldown);
        this.CallAfter(
            () =>
            {
                stoneShieldOnCooldown = false;
                if (owner.talents.IsTalentExists(ReformingShieldTalent))
                    GainShield();
            },
            stoneShieldParams.cooldown);
        if (owner.talents.IsTalentExists(ShatteringFragmentsTalent))
            ScatterFragments(damage);
    }

    /// <param name="lastHit">Damage that broke the shield. A pet can add part of this damage to the splinters, which then burn enemies.</param>
    private void ScatterFragments(float lastHit)
    {
        bool hasSplinters = owner.talents.IsTalentExists(PiercingSplintersTalent), areCelestial = IsTalentModifierExists("WardenCelestial");
        var splinters = piercingSplintersParams;
        foreach (var hitActor in ST.GameplayManager.GetEnemiesInArea(owner.Transform.Position, FragmentsRadius))
        {
            Strike(hitActor, shatteringFragmentsParams.power, ShatteringFragmentsTalent);
            if (hasSplinters)
                hitActor.coreAbilities.DecayingDamage(
                    Damage(splinters.power) + ST.Percent(lastHit, GetTalentModifierValue("WardenCelestial", 0)), splinters.duration,
                    Interval(splinters.everyXSeconds), areCelestial ? DecayingDamageType.Fire : DecayingDamageType.Bleed, owner,
                    GetDamageSourceKey(PiercingSplintersTalent));
        }
        Show("EarthShieldShatter", Center, 3, owner.Transform.Rotation);
        if (hasSplinters)
            Show(areCelestial ? "EarthShieldSplinterBurn" : "EarthShieldSplinter", Center, 2, owner.Transform.Rotation);
    }

    private void StoneShieldUpdate()
    {
        damageAccumulationTimer += Time.Step;
        if (damageAccumulationTimer < resetDamageAccumulationInterval)
            return;
        damageTakenWhileStoneShieldActive = damageAccumulationTimer = 0;
        ShowStones(0);
    }

    /// <summary>Hides stones in proportion to the damage that the shield has taken.</summary>
    /// <param name="damageShare">Damage so far, as a fraction (0 to 1) of the amount that breaks the shield.</param>
    private void ShowStones(float damageShare)
    {
        if (!(stoneShieldVfx?.transform).Alive() || stoneShieldVfx.transform.Object.Find("Stones")?.Transform is not { } stones)
            return;
        for (int i = 0; i < stones.ChildCount; i++)
            stones.Child(i).Object.Active = i >= (int)(damageShare * stones.ChildCount);
    }

    private void LoseShield()
    {
        EndSnapper(stoneShieldVfx);
        stoneShieldVfx = null;
        owner.stats.RemoveStat(Stat.Armor, stoneShieldStatProvided);
        stoneShieldStatProvided = 0;
        owner.OnGetHitProvidesDamage -= BreakShield;
    }

    private void ResetShield()
    {
        LoseShield();
        updateTick -= StoneShieldUpdate;
    }

    /// <summary>Regularly grows roots at the owner's position. They heal actors who stay in them.</summary>
    public void RegenerativeRoots(TalentEffectParams parameters)
    {
        ResetHealField();
        regenerativeRootsParams = parameters;
        SubscribeToResets(ResetHealField, includeRebuilds: true);
        NextHealField(0);
    }

    private void NextHealField(float seconds) => this.CallAfterStringTag(SpawnHealField, seconds, nameof(RegenerativeRoots));

    private void SpawnHealField()
    {
        if (regenerativeRootsOnCooldown || owner.IsDead)
        {
            NextHealField(TalentAbilities.MinInterval);
            return;
        }
        var (duration, cooldown) = (regenerativeRootsParams.duration, regenerativeRootsParams.cooldown);
        healField = ST.MasteryManager.InstantiateTalentPrefab("RegenerativeRoots", owner.Transform.Position)?.Get<FlamethrowerController>();
        if (!healField.Alive())
            return;
        SetDontDestroyOnLoad(healField.Object);
        healField.triggerInterval = Interval(regenerativeRootsParams.everyXSeconds);
        healField.OnTriggersStay += HealFieldOnHit;
        regenerativeRootsOnCooldown = true;
        auraTracker.AddAuraTracker(AuraType.Cooldown, GetDamageSourceKey(regenerativeRootsParams.talentId), duration: cooldown);
        this.CallAfter(() => regenerativeRootsOnCooldown = false, cooldown + duration);
        this.CallAfterStringTag(WitherHealField, duration, nameof(RegenerativeRoots));
        NextHealField(duration + cooldown);
    }

    private void HealFieldOnHit(Collider collider, FlamethrowerController field)
    {
        if (collider.Get<QVActor>() is { IsDead: false } healed)
            healed.coreAbilities.HealPercentage(regenerativeRootsParams.power, shouldVfx: true, shouldSfx: true);
    }

    private void WitherHealField()
    {
        if (!healField.Alive())
            return;
        healField.OnTriggersStay -= HealFieldOnHit;
        ShrinkAndDestroy(healField.Transform, 2);
        healField = null;
    }

    private void ResetHealField()
    {
        this.StopCall(nameof(RegenerativeRoots));
        TalentAbilities.DestroyEffect(healField.OrNull()?.Transform);
        healField = null;
    }

    /// <summary>Makes spikes erupt under the first target. With the Rupture talent, more spikes run from the owner to other enemies.</summary>
    public void EarthenSpikes(TalentEffectParams parameters)
    {
        if (ownerHumanoid?.targeter.OrNull()?.activeTargets.FirstOrDefault() is not { } target || !target.Alive())
            return;
        var position = target.Transform.Position;
        bool hasHit = false;
        Show("EarthenSpike", position, 3);
        this.CallAfter(Erupt, 0.2f);

        void Erupt()
        {
            ST.AudioManager.PlaySound("EarthSpike");
            StrikeArea(position, SpikesRadius, parameters.power, parameters.talentId);
            if (!owner.talents.IsTalentExists(RuptureTalent))
                return;
            foreach (var enemy in ST.PickRandomEnemies(owner.Transform.Position, RuptureRange, ruptureParams.count) ?? [])
                if (enemy.Alive() && !enemy.IsDead)
                    RunTo(enemy);
        }

        void RunTo(Enemy enemy)
        {
            var end = enemy.Transform.Position;
            var rotation = Rotations.Look(end - owner.Transform.Position);
            Show("Rupture", owner.Transform.Position, 3, rotation);
            this.CallAfter(() => Arrive(enemy, end, rotation), 0.25f);
        }

        void Arrive(Enemy enemy, Vector3 end, Quaternion rotation)
        {
            if (!enemy.Alive() || enemy.IsDead)
                return;
            var start = owner.Transform.Position;
            var hitActors = ST.GameplayManager.GetEnemiesInBox((start + end) / 2, new(1.5f, 1.5f, (Vector3.Distance(start, end) + 2) / 2), rotation);
            hitActors.RemoveAll(static actor => !actor.Alive() || actor.IsDead);
            foreach (var actor in hitActors)
                Strike(actor, ruptureParams.power, RuptureTalent);
            // Don't play the sound before the spikes have hit an enemy.
            hasHit |= hitActors.Count > 0;
            if (hasHit)
                ST.AudioManager.PlaySound("EarthSpike");
        }
    }

    /// <summary>Shakes the ground under the targets and damages enemies there. Another talent gives the earthquake a chance to repeat.</summary>
    public void Earthquake(TalentEffectParams parameters)
    {
        var position = TargetsCenter ?? owner.Transform.Position;
        Show("Earthquake", position, parameters.duration + 3);
        ST.AudioManager.PlaySound("Earthquake");
        ST.CameraManager.TriggerShake(CameraShake.Small);
        Run(TickingAreaStationary(parameters.talentId, parameters.power, parameters.everyXSeconds, parameters.duration, QuakeRadius, position));
        if (owner.talents.IsTalentExists(AfterShockTalent))
            this.CallAfter(
                () =>
                {
                    if (Rng.Percent(afterShockParams.chance))
                        Earthquake(parameters);
                },
                parameters.duration);
    }

    /// <summary>
    /// Raises a tombstone among the targets that pulls nearby enemies toward it and damages them. Another talent then throws them into the air.
    /// </summary>
    public void Tombstone(TalentEffectParams parameters)
    {
        var position = TargetsCenter ?? owner.Transform.Position;
        float damage = Damage(parameters.power);
        if (IsFightingSingleTarget())
            damage += ST.Percent(damage, parameters.chance);
        bool isUpheaval = owner.talents.IsTalentExists(UpheavalTalent);
        Show("Tombstone", position, 6);
        ST.AudioManager.PlaySound("RockDiscAppear");
        this.CallAfter(Slam, TombstoneDelay);

        void Slam()
        {
            ST.AudioManager.PlaySound("Tombstone");
            foreach (var enemy in EnemiesAround(position, TombstoneRadius))
            {
                DragTo(enemy, position, 0.4f);
                Deal(enemy, damage, parameters.talentId);
            }
            if (!isUpheaval)
                return;
            Show("Upheaval", position, 3);
            this.CallAfter(Lift, 0.4f);
        }

        void Lift()
        {
            ST.AudioManager.PlaySound("RockDiscSend");
            foreach (var enemy in EnemiesAround(position, UpheavalRadius))
            {
                if (PrepareThrow(enemy, 0.9f) is { } body)
                    Tweens.Sequence(enemy)
                        .Append(Tweens.To(body, () => body.Velocity, velocity => body.Velocity = velocity, Vector3.UnitY * 11, 0.3).Ease(Ease.OutQuad))
                        .Append(Tweens.To(body, () => body.Velocity, velocity => body.Velocity = velocity, Vector3.UnitY * -22, 0.5).Ease(Ease.InQuad));
                Strike(enemy, upheavalParams.power, UpheavalTalent);
            }
        }
    }

    /// <summary>Raises a wall in front of the owner that stops enemy projectiles.</summary>
    public void SeismicBlock(TalentEffectParams parameters)
    {
        var rotation = owner.Transform.Rotation;
        var position = owner.Transform.Position + owner.Transform.Forward * 2;
        if (IsTalentModifierExists("WardenSeismicSpeed") && !wardenSeismicSpeedActive)
            AddSeismicSpeed(parameters.duration);
        var wall = ST.MasteryManager.InstantiateTalentPrefab("SeismicBlock", position, rotation);
        if (wall is not null)
        {
            SetDontDestroyOnLoad(wall);
            wall.Transform.TweenPosition(position, 0.5).From(position - Vector3.UnitY * WallHeight).Ease(Ease.OutSine);
        }
        updateTick += EndShots;
        this.CallAfter(LowerWall, parameters.duration);

        void EndShots() => ST.ProjectileManager.EndProjectilesInBounds(position, wallSize, rotation, CharacterTeam.Enemy);

        void LowerWall()
        {
            updateTick -= EndShots;
            if (!wall.Alive())
                return;
            wall.Transform.TweenPosition(position - Vector3.UnitY * WallHeight, 0.5).Ease(Ease.InSine);
            wall.Destroy(0.6);
        }
    }

    /// <summary>Adds the attack speed bonus that a pet grants for <see cref="SeismicBlock"/>.</summary>
    private void AddSeismicSpeed(float shownSeconds)
    {
        wardenSeismicSpeedActive = true;
        owner.stats.AddTemporaryBonus(
            Stat.AttackSpeed, GetTalentModifierValue("WardenSeismicSpeed", 0), GetTalentModifierValue("WardenSeismicSpeed", 1),
            () => wardenSeismicSpeedActive = false);
        auraTracker.AddAuraTracker(
            AuraType.Buff, "Item_74", duration: shownSeconds, suffixTextAddition: ST.ContentManager.GetStatName(Stat.AttackSpeed));
        if (ST.MasteryManager.GetTalentPrefab("DodgeBuff") is { } template)
            ST.GameplayManager.SpawnVfx(template, owner.Transform.Position, Quaternion.Identity, 3, owner.Transform);
    }
}
