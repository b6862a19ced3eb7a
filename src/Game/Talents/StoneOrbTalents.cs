using System.Numerics;

namespace Game;

public partial class StoneOrbTalents : TalentFamily
{
    // Talents that change an ability of another one.
    private const int ReformingShieldTalent = 142;
    private const int ShatteringFragmentsTalent = 145;
    private const int PiercingSplintersTalent = 148;
    private const int RuptureTalent = 152;
    private const int AfterShockTalent = 154;
    private const int UpheavalTalent = 161;

    /// <summary>The stone shield breaks when this percentage of the owner's health is lost within one window.</summary>
    private const float damagePercentThreshold = 5;

    /// <summary>Seconds.</summary>
    private const float resetDamageAccumulationInterval = 5;

    private const float FragmentsRadius = 5.5f;
    private const float SpikesRadius = 2.75f;
    private const float QuakeRadius = 4.85f;

    /// <summary>Squared.</summary>
    private const float RuptureRange = 100;

    private const float TombstoneRadius = 8;
    private const float TombstoneDelay = 2.25f;
    private const float UpheavalRadius = 5.5f;

    /// <summary>Depth of the wall, and how far it rises out of the ground.</summary>
    private const float WallDepth = 4;

    private static readonly Vector3 wallSize = new(7, 15, 2.25f);

    [NotAuthored] public bool stoneShieldOnCooldown;
    [NotAuthored] public bool regenerativeRootsOnCooldown;

    /// <summary>Armour that the owner has of the shield now.</summary>
    [NotAuthored] public int stoneShieldStatProvided;

    [NotAuthored] public float damageTakenWhileStoneShieldActive;
    [NotAuthored] public bool wardenSeismicSpeedActive;

    // Numbers of learned talents that do nothing by themselves: the abilities that they change read them here.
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

    /// <summary>Stones circle the owner and protect him until too much damage comes at once. For some they fly apart then, or come again later.</summary>
    public void StoneShield(TalentEffectParams parameters)
    {
        ResetShield();
        stoneShieldParams = parameters;
        HearOfResets(ResetShield, alsoOfRebuilds: true);
        // Only the hero's wounds are forgotten after a while.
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
        float part = damageTakenWhileStoneShieldActive / ST.Percent(owner.stats.GetActualStatCapped(Stat.MaxHp), damagePercentThreshold);
        if (part <= 1)
        {
            ShowStones(part);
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

    /// <param name="lastHit">A pet adds a share of it to the splinters, which then burn.</param>
    private void ScatterFragments(float lastHit)
    {
        bool hasSplinters = owner.talents.IsTalentExists(PiercingSplintersTalent), areCelestial = IsTalentModifierExists("WardenCelestial");
        var splinters = piercingSplintersParams;
        foreach (var struck in ST.GameplayManager.GetEnemiesInArea(owner.Transform.Position, FragmentsRadius))
        {
            Strike(struck, shatteringFragmentsParams.power, ShatteringFragmentsTalent);
            if (hasSplinters)
                struck.coreAbilities.DecayingDamage(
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

    /// <summary>One stone after the other is missing.</summary>
    /// <param name="broken">Part of what the shield can bear.</param>
    private void ShowStones(float broken)
    {
        if (!(stoneShieldVfx?.transform).Alive() || stoneShieldVfx.transform.Object.Find("Stones")?.Transform is not { } stones)
            return;
        for (int i = 0; i < stones.ChildCount; i++)
            stones.Child(i).Object.Active = i >= (int)(broken * stones.ChildCount);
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
        StopHearingOfResets(ResetShield);
        updateTick -= StoneShieldUpdate;
    }

    /// <summary>Again and again roots grow where the owner stands, and heal who stays in them.</summary>
    public void RegenerativeRoots(TalentEffectParams parameters)
    {
        ResetHealField();
        regenerativeRootsParams = parameters;
        HearOfResets(ResetHealField, alsoOfRebuilds: true);
        NextHealField(0);
    }

    private void NextHealField(float seconds) => this.CallAfterStringTag(SpawnHealField, seconds, nameof(RegenerativeRoots));

    private void SpawnHealField()
    {
        if (regenerativeRootsOnCooldown || owner.IsDead)
        {
            NextHealField(TalentAbilities.ShortestInterval);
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

    private void HealFieldOnHit(Collider met, FlamethrowerController field)
    {
        if (met.Get<QVActor>() is { IsDead: false } healed)
            healed.coreAbilities.HealPercentage(regenerativeRootsParams.power, true, true);
    }

    private void WitherHealField()
    {
        if (!healField.Alive())
            return;
        healField.OnTriggersStay -= HealFieldOnHit;
        DieDown(healField.Transform, 2);
        healField = null;
    }

    private void ResetHealField()
    {
        this.StopCall(nameof(RegenerativeRoots));
        StopHearingOfResets(ResetHealField);
        TalentAbilities.DestroyEffect(healField.OrNull()?.Transform);
        healField = null;
    }

    /// <summary>Spikes break out under the first target; for some they run on from the owner to others.</summary>
    public void EarthenSpikes(TalentEffectParams parameters)
    {
        if (ownerHumanoid?.targeter.OrNull()?.activeTargets.FirstOrDefault() is not { } target || !target.Alive())
            return;
        var place = target.Transform.Position;
        bool hasStruck = false;
        Show("EarthenSpike", place, 3);
        this.CallAfter(Erupt, 0.2f);

        void Erupt()
        {
            ST.AudioManager.PlaySound("EarthSpike");
            StrikeArea(place, SpikesRadius, parameters.power, parameters.talentId);
            if (!owner.talents.IsTalentExists(RuptureTalent))
                return;
            foreach (var enemy in ST.PickRandomEnemies(owner.Transform.Position, RuptureRange, ruptureParams.count) ?? [])
                if (enemy.Alive() && !enemy.IsDead)
                    RunTo(enemy);
        }

        void RunTo(Enemy enemy)
        {
            var end = enemy.Transform.Position;
            var turn = Rotations.Look(end - owner.Transform.Position);
            Show("Rupture", owner.Transform.Position, 3, turn);
            this.CallAfter(() => Arrive(enemy, end, turn), 0.25f);
        }

        void Arrive(Enemy enemy, Vector3 end, Quaternion turn)
        {
            if (!enemy.Alive() || enemy.IsDead)
                return;
            var start = owner.Transform.Position;
            var struck = ST.GameplayManager.GetEnemiesInBox((start + end) / 2, new(1.5f, 1.5f, (Vector3.Distance(start, end) + 2) / 2), turn);
            struck.RemoveAll(static actor => !actor.Alive() || actor.IsDead);
            foreach (var actor in struck)
                Strike(actor, ruptureParams.power, RuptureTalent);
            // Spikes are heard from the first one on that has hit somebody.
            hasStruck |= struck.Count > 0;
            if (hasStruck)
                ST.AudioManager.PlaySound("EarthSpike");
        }
    }

    /// <summary>The ground shakes below the targets; for some perhaps again, and again.</summary>
    public void Earthquake(TalentEffectParams parameters)
    {
        var place = TargetsCenter ?? owner.Transform.Position;
        Show("Earthquake", place, parameters.duration + 3);
        ST.AudioManager.PlaySound("Earthquake");
        ST.CameraManager.TriggerShake(CameraShake.Small);
        Run(TickingAreaStationary(parameters.talentId, parameters.power, parameters.everyXSeconds, parameters.duration, QuakeRadius, place));
        if (owner.talents.IsTalentExists(AfterShockTalent))
            this.CallAfter(
                () =>
                {
                    if (Rng.Value * 100 < afterShockParams.chance)
                        Earthquake(parameters);
                },
                parameters.duration);
    }

    /// <summary>A gravestone grows among the targets, drags everybody to it and strikes. For some the ground then throws them up.</summary>
    public void Tombstone(TalentEffectParams parameters)
    {
        var place = TargetsCenter ?? owner.Transform.Position;
        float damage = Damage(parameters.power);
        if (IsFightingSingleTarget())
            damage += ST.Percent(damage, parameters.chance);
        bool isUpheaval = owner.talents.IsTalentExists(UpheavalTalent);
        Show("Tombstone", place, 6);
        ST.AudioManager.PlaySound("RockDiscAppear");
        this.CallAfter(Slam, TombstoneDelay);

        void Slam()
        {
            ST.AudioManager.PlaySound("Tombstone");
            foreach (var enemy in EnemiesAround(place, TombstoneRadius))
            {
                DragTo(enemy, place, 0.4f);
                Deal(enemy, damage, parameters.talentId);
            }
            if (!isUpheaval)
                return;
            Show("Upheaval", place, 3);
            this.CallAfter(Lift, 0.4f);
        }

        void Lift()
        {
            ST.AudioManager.PlaySound("RockDiscSend");
            foreach (var enemy in EnemiesAround(place, UpheavalRadius))
            {
                if (TakeHoldOf(enemy, 0.9f) is { } body)
                    Tweens.Sequence(enemy)
                        .Append(Tweens.To(body, () => body.Velocity, velocity => body.Velocity = velocity, Vector3.UnitY * 11, 0.3).Ease(Ease.OutQuad))
                        .Append(Tweens.To(body, () => body.Velocity, velocity => body.Velocity = velocity, Vector3.UnitY * -22, 0.5).Ease(Ease.InQuad));
                Strike(enemy, upheavalParams.power, UpheavalTalent);
            }
        }
    }

    /// <summary>A wall rises before the owner and ends the shots of his enemies.</summary>
    public void SeismicBlock(TalentEffectParams parameters)
    {
        var turn = owner.Transform.Rotation;
        var place = owner.Transform.Position + owner.Transform.Forward * 2;
        if (IsTalentModifierExists("WardenSeismicSpeed") && !wardenSeismicSpeedActive)
            LendSeismicSpeed(parameters.duration);
        var wall = ST.MasteryManager.InstantiateTalentPrefab("SeismicBlock", place, turn);
        if (wall is not null)
        {
            SetDontDestroyOnLoad(wall);
            wall.Transform.TweenPosition(place, 0.5).From(place - Vector3.UnitY * WallDepth).Ease(Ease.OutSine);
        }
        updateTick += EndShots;
        this.CallAfter(Sink, parameters.duration);

        void EndShots() => ST.ProjectileManager.EndProjectilesInBounds(place, wallSize, turn, CharacterTeam.Enemy);

        void Sink()
        {
            updateTick -= EndShots;
            if (!wall.Alive())
                return;
            wall.Transform.TweenPosition(place - Vector3.UnitY * WallDepth, 0.5).Ease(Ease.InSine);
            wall.Destroy(0.6);
        }
    }

    /// <summary>A pet's gift.</summary>
    private void LendSeismicSpeed(float shownSeconds)
    {
        wardenSeismicSpeedActive = true;
        LendStat(
            Stat.AttackSpeed, GetTalentModifierValue("WardenSeismicSpeed", 0), GetTalentModifierValue("WardenSeismicSpeed", 1),
            () => wardenSeismicSpeedActive = false);
        auraTracker.AddAuraTracker(
            AuraType.Buff, "Item_74", duration: shownSeconds, suffixTextAddition: ST.ContentManager.GetStatName(Stat.AttackSpeed));
        if (ST.MasteryManager.GetTalentPrefab("DodgeBuff") is { } shown)
            ST.GameplayManager.SpawnVfx(shown, owner.Transform.Position, Quaternion.Identity, 3, owner.Transform);
    }
}
