using System.Numerics;

namespace Game;

/// <summary>Abilities of the double blades mastery.</summary>
public partial class DoubleBladeTalents : TalentFamily
{
    // Ids of talents that change other abilities.
    private const int BlackPowderTalent = 84;
    private const int EchoStrikeTalent = 85;
    private const int WindsOfFleetTalent = 86;
    private const int DeathForAllTalent = 92;

    /// <summary>Id of the Chain Reaction talent. Its own damage must not trigger it again.</summary>
    private const int ChainReactionTalent = 200;

    private const float KnivesRadius = 5;
    private const float ShadowsRadius = 9;

    /// <summary>Squared distance within which Death From Above finds enemies.</summary>
    private const float DeathRange = 80;

    private const float DeathHeight = 8;
    private const float DeathRadius = 2.5f;

    // Parameters of learned talents that only change other abilities.
    [NotAuthored] public TalentEffectParams windsOfFleetCacheMS;
    [NotAuthored] public TalentEffectParams windsOfFleetCacheAS;
    [NotAuthored] public TalentEffectParams blackPowderCache;
    [NotAuthored] public TalentEffectParams echoStrikeCache;

    [NotAuthored] public int alacrityStacks;
    [NotAuthored] public float alacrityAddedAmount;
    private readonly List<SceneObject> activeAlacrityVfxes = [];

    public void WindsOfFleetSetterMS(TalentEffectParams parameters) => windsOfFleetCacheMS = parameters;

    public void WindsOfFleetSetterAS(TalentEffectParams parameters) => windsOfFleetCacheAS = parameters;

    public void BlackPowderSetter(TalentEffectParams parameters) => blackPowderCache = parameters;

    public void EchoStrikeSetter(TalentEffectParams parameters) => echoStrikeCache = parameters;

    /// <summary>While the hero has the Master Assassin aura, his damage has a chance to be followed by a second hit.</summary>
    public void ChainReaction(TalentEffectParams parameters)
    {
        if (owner.team != CharacterTeam.Player)
            return;
        owner.OnDamageDone += OnHit;
        owner.OnDecayingDamageDone += OnTick;
        SubscribeToResets(Reset, includeRebuilds: true);

        void OnHit(QVActor hitActor, float damage, string? source)
        {
            if (source != GetDamageSourceKey(ChainReactionTalent))
                Repeat(hitActor, damage);
        }

        void OnTick(DecayingDamageType type, float damage, string source, QVActor hitActor) => Repeat(hitActor, damage);

        void Repeat(QVActor hitActor, float damage)
        {
            if (Rng.Percent(parameters.chance) && hitActor.Alive() && !hitActor.IsDead && owner.IsAuraExists("MasterAssasinCritChance"))
                owner.DealDamage(
                    hitActor, ST.Percent(damage, parameters.power), damageSource: GetDamageSourceKey(parameters.talentId), ignoreDamageAmplifications: true);
        }

        void Reset()
        {
            owner.OnDamageDone -= OnHit;
            owner.OnDecayingDamageDone -= OnTick;
        }
    }

    /// <summary>Drops two blades on each of several nearby enemies.</summary>
    public void DeathFromAbove(TalentEffectParams parameters)
    {
        if (ST.PickRandomEnemies(owner.Transform.Position, DeathRange, parameters.count) is not { } targets)
            return;
        bool isForAll = owner.talents.IsTalentExists(DeathForAllTalent);
        foreach (var (i, target) in targets.Index())
        {
            this.CallAfter(() => Drop(target), i * 0.1f);
            this.CallAfter(() => Drop(target), i * 0.1f + 0.15f);
        }

        void Drop(Enemy target)
        {
            if (!target.Alive() || !target.CanBeTargeted)
                return;
            var (sin, cos) = MathF.SinCos(Rng.Between(0, MathF.Tau));
            var offset = new Vector3(sin, 0, cos) * (0.75f * MathF.Sqrt(Rng.Value));
            var start = target.Transform.Position.WithY(target.headTransform.Position.Y + DeathHeight) + offset;
            var aim = Rotations.Look(target.Transform.Position + offset - start);
            Show("DeathFromAboveAppear", start, 1, aim);
            ST.AudioManager.PlaySound("DeathFromAboveLaunch");
            var blade = CreateObject("DeathFromAboveProjectile", start, aim);
            blade.Destroy(0.857);
            var size = blade.Transform.LocalScale;
            blade.Transform.TweenScale(size, 0.25).From(Vector3.Zero).Ease(Ease.OutBack).Delay(0.1);
            blade.Transform.TweenFollow(target.Transform, offset, 0.65).Ease(Ease.InBack, 2.5f).Delay(0.25);
            this.CallAfter(() => Land(target, blade), 0.85f);
        }

        void Land(Enemy target, SceneObject blade)
        {
            if (!blade.Alive() || !target.Alive() || !target.CanBeTargeted)
                return;
            Show("DeathFromAboveHit", blade.Transform.Position, 1);
            ST.AudioManager.PlaySound("DeathFromAboveHit");
            if (isForAll)
                StrikeArea(target.Transform.Position, DeathRadius, parameters.power, parameters.talentId);
            else
                Strike(target, parameters.power, parameters.talentId);
        }
    }

    /// <summary>Makes the hero faster with each call, up to a limit. If it isn't called again for a while, the entire bonus ends.</summary>
    public void Alacrity(TalentEffectParams parameters)
    {
        string key = GetDamageSourceKey(parameters.talentId);
        this.OnceSoon(Reset, parameters.duration);
        if (alacrityStacks > 0 && auraTracker.IsAuraActive(key))
            auraTracker.UpdateCooldown(key, parameters.duration);
        if (alacrityStacks >= parameters.count)
            return;
        alacrityStacks++;
        alacrityAddedAmount += parameters.power;
        owner.stats.AddStat(Stat.MovementSpeed, parameters.power);
        auraTracker.AddAuraTracker(AuraType.Buff, key, alacrityStacks, parameters.duration);
        if (ST.MasteryManager.InstantiateTalentPrefab("SpeedLines", owner.Transform.Position, owner.Transform.Rotation, owner.Transform) is { } lines)
            activeAlacrityVfxes.Add(lines);

        void Reset()
        {
            owner.stats.RemoveStat(Stat.MovementSpeed, alacrityAddedAmount);
            alacrityStacks = 0;
            alacrityAddedAmount = 0;
            auraTracker.RemoveAuraTracker(key);
            foreach (var lines in activeAlacrityVfxes)
                TalentAbilities.DestroyEffect(lines.OrNull()?.Transform);
            activeAlacrityVfxes.Clear();
        }
    }

    /// <summary>Throws knives in all directions. Other talents add bombs or make the hero faster.</summary>
    public void FanOfKnives(TalentEffectParams parameters)
    {
        bool isSwept = IsTalentModifierExists("LilChainsChainSweep");
        float damage = Damage(parameters.power) * (1 + GetTalentModifierValue("LilChainsChainSweep", 1) / 100);
        float radius = KnivesRadius * (1 + GetTalentModifierValue("LilChainsChainSweep", 0) / 100);
        bool hasPowder = owner.talents.IsTalentExists(BlackPowderTalent);
        ST.AudioManager.PlaySound("FanOfKnives");
        var hitActors = ST.GameplayManager.GetEnemiesInArea(Transform.Position, radius);
        foreach (var hitActor in hitActors)
        {
            Deal(hitActor, damage, parameters.talentId);
            if (hasPowder)
                this.CallAfter(() => ThrowBlackPowder(hitActor, hitActors.Count), 0.25f);
        }
        if (owner.talents.IsTalentExists(WindsOfFleetTalent))
            GrantWindsOfFleet();
        Show(isSwept ? "LilChainsChainSweep" : "FanOfKnives", Center, 2);
    }

    /// <summary>Gathers shadows at the hero's position. They explode a second later.</summary>
    public void GatheringShadows(TalentEffectParams parameters)
    {
        var position = Center;
        bool hasEcho = owner.talents.IsTalentExists(EchoStrikeTalent);
        Show("GatheringShadows", position, 6);
        ST.AudioManager.PlaySound("GatheringShadows1");
        this.CallAfter(() => ST.AudioManager.PlaySound("GatheringShadows2"), 0.1f);
        this.CallAfter(BreakOut, 1);

        void BreakOut()
        {
            var hitActors = ST.GameplayManager.GetEnemiesInArea(position, ShadowsRadius);
            bool hasChains = hasEcho && IsTalentModifierExists("LilChainsEchoStrike");
            if (hasChains && hitActors.Count > 0)
                this.CallAfter(() => Show("LilChainsEchoStrike", ST.GetTargetsCenterPoint([.. hitActors]), 3), 0.5f);
            float damage = Damage(parameters.power), chains = hasChains ? ST.Percent(damage, GetTalentModifierValue("LilChainsEchoStrike", 0)) : 0;
            foreach (var actor in hitActors)
            {
                Deal(actor, damage, parameters.talentId);
                if (hasEcho && actor.CanBeTargeted)
                    this.CallAfter(() => Echo(actor, chains, hitActors.Count), 0.35f);
            }
        }

        void Echo(QVActor hitActor, float chains, int hitCount)
        {
            if (!hitActor.Alive())
                return;
            ST.AudioManager.PlaySound("EchoStrike");
            ShowHit("GatheringShadowsEcho", hitActor.centerTransform.Position, 2, hitCount);
            Strike(hitActor, echoStrikeCache.power, EchoStrikeTalent);
            if (chains > 0)
                this.CallAfter(() => Deal(hitActor, chains, EchoStrikeTalent), 0.5f);
        }
    }

    private void ThrowBlackPowder(QVActor target, int hitCount)
    {
        if (!target.Alive())
            return;
        ST.AudioManager.PlaySound("BlackPowder");
        ST.ProjectileManager.AddGuidedProjectile(new(
            isGuided: true, ST.MasteryManager.GetTalentPrefab("BlackPowderProjectile"),
            owner.headTransform.Position, new(owner, target), Burst, travelSpeed: 15,
            arcHeight: Any(), sideArcHeight: Any(), nonGuidedTargetPosition: target.headTransform.Position, sineFrequency: Any(), sineAmplitude: Any()));

        static float Any() => Rng.Between(0.5f, 1.5f);

        void Burst(ProjectileActors actors, Vector3 position)
        {
            if (!actors.receiver.Alive())
                return;
            Strike(actors.receiver, blackPowderCache.power, BlackPowderTalent);
            ShowHit("BlackPowderHit", position, 1.5, hitCount);
        }
    }

    private void GrantWindsOfFleet()
    {
        float seconds = windsOfFleetCacheMS.duration;
        owner.stats.AddTemporaryBonus(Stat.MovementSpeed, windsOfFleetCacheMS.power, seconds);
        owner.stats.AddTemporaryBonus(Stat.AttackSpeed, windsOfFleetCacheAS.power, seconds);
        auraTracker.AddAuraTracker(AuraType.Buff, GetDamageSourceKey(WindsOfFleetTalent), duration: seconds);
        Show("SpeedLines", owner.Transform.Position, seconds, owner.Transform.Rotation, owner.Transform);
    }
}
