using System.Numerics;
using Follower = Game.QVFollowerController.Follower;

namespace Game;

public class ScytheTalents : TalentFamily
{
    // Ids of talents that change other abilities.
    private const int DeathsReachTalent = 209;
    private const int WoundedReachTalent = 210;
    private const int PlagueburstTalent = 212;
    private const int ArcaneAscensionTalent = 215;
    private const int PestilentStrikesTalent = 217;
    private const int BarbedSplintersTalent = 222;
    private const int DeathsBargainTalent = 232;

    private const float ReapingDelay = 0.5f;
    private const float NovaRadius = 8;
    private const float WizardSeconds = 2;

    // A pet's aura that makes the flesh monstrosity larger and stronger.
    private const string BaronAura = "BaronAbomination";
    private const float BaronScale = 1.25f;

    [NotAuthored] public TalentEffectParams plagueBurstParams;
    [NotAuthored] public TalentEffectParams arcaneAscensionParams;
    [NotAuthored] public TalentEffectParams pestilentStrikesParams;
    [NotAuthored] public TalentEffectParams deathsBargainParams;
    [NotAuthored] public TalentEffectParams barbedSplintersParams;
    [NotAuthored] public TalentEffectParams fleshMonstrosityParams;

    /// <summary>The permanent skeletons, oldest first.</summary>
    public readonly List<Follower> boneLegion = [];

    /// <summary>Counts the mages since the last wizard, including the next one, so it starts at 1. Only changes if the owner can summon wizards.</summary>
    [NotAuthored] public int skeletonMageCounter = 1;

    [NotAuthored] public Follower? fleshMonstrosityActive;
    [NotAuthored] public bool isBaronAbominationApplied;
    [NotAuthored] public Vector3 originalAbominationScale;

    [NotAuthored] public SceneObject? activeBoneArmor;
    private Snapper? boneArmorSnapper;

    [NotAuthored] public bool shatteringStrikesOnCooldown;

    private Call legionCall, monstrosityCall, boneArmorCall;

    private bool HasMonstrosity => fleshMonstrosityActive?.followerComponent.Alive() == true;

    public void Plagueburst(TalentEffectParams parameters) => plagueBurstParams = parameters;

    public void ArcaneAscension(TalentEffectParams parameters) => arcaneAscensionParams = parameters;

    public void PestilentStrikes(TalentEffectParams parameters) => pestilentStrikesParams = parameters;

    public void DeathsBargain(TalentEffectParams parameters) => deathsBargainParams = parameters;

    public void BarbedSplinters(TalentEffectParams parameters) => barbedSplintersParams = parameters;

    /// <summary>Hits enemies in front of the owner. Does nothing if he has learned <see cref="DeathsReach"/>, which replaces it.</summary>
    public void ReapingStrike(TalentEffectParams parameters)
    {
        if (owner.talents.IsTalentExists(DeathsReachTalent) || ownerHumanoid is not { } humanoid)
            return;
        ShowSweep("ReapingStrike", humanoid, 0);
        var position = owner.Transform.Position + humanoid.Forward * 3;
        this.CallAfter(
            () =>
            {
                ST.AudioManager.PlaySound("ReapingStrikeHit");
                StrikeArea(position, 6, parameters.power, parameters.talentId);
            },
            ReapingDelay);
    }

    /// <summary>Hits enemies in a large area for triple damage. Another talent adds damage based on the owner's missing health.</summary>
    public void DeathsReach(TalentEffectParams parameters)
    {
        if (ownerHumanoid is not { } humanoid)
            return;
        ShowSweep("DeathsReach", humanoid, 1.5f);
        var position = owner.Transform.Position + humanoid.Forward * 5;
        this.CallAfter(Hit, ReapingDelay);

        void Hit()
        {
            ST.AudioManager.PlaySound("ReapingStrikeHit");
            float damage = Damage(parameters.power) * 3, maxHealth = owner.stats.GetActualStatCapped(Stat.MaxHp);
            float missingHealth = (maxHealth - owner.stats.GetActualStatCapped(Stat.CurrentHp)) / maxHealth * 100;
            float extraDamage = owner.talents.IsTalentExists(WoundedReachTalent) ? ST.Percent(damage, MathF.Max(0, missingHealth) * 1.5f) : 0;
            var hitActors = ST.GameplayManager.GetEnemiesInArea(position, 10);
            foreach (var hitActor in hitActors)
            {
                if (!hitActor.Alive())
                    continue;
                ST.AudioManager.PlaySound("DeathReachHit");
                ShowHit("DeathReachHit", hitActor.centerTransform.Position, 2, hitActors.Count);
                Deal(hitActor, damage, parameters.talentId);
                if (extraDamage > 1)
                    Deal(hitActor, extraDamage, WoundedReachTalent);
            }
        }
    }

    /// <summary>Damages all nearby enemies, and also the owner himself.</summary>
    public void BloodNova(TalentEffectParams parameters)
    {
        bool isPlague = owner.talents.IsTalentExists(PlagueburstTalent), isBargain = owner.talents.IsTalentExists(DeathsBargainTalent);
        var position = owner.centerTransform.Position;
        ST.AudioManager.PlaySound("BloodNova");
        Show(isPlague ? "Plagueburst" : "BloodNova", position, 4, Quaternion.Identity);
        this.CallAfter(Burst, 0.3f);

        void Burst()
        {
            float damage = Damage(parameters.power);
            float selfDamage = ST.Percent(owner.stats.GetActualStatCapped(Stat.MaxHp), parameters.count);
            bool poisons = isPlague && IsFightingSingleTarget();
            if (isPlague)
            {
                damage += ST.Percent(damage, plagueBurstParams.power);
                ST.AudioManager.PlaySound("Plagueburst");
            }
            if (isBargain)
                selfDamage += ST.Percent(selfDamage, deathsBargainParams.count);
            foreach (var hitActor in ST.GameplayManager.GetEnemiesInArea(position, NovaRadius))
            {
                Deal(hitActor, damage, parameters.talentId);
                if (poisons && hitActor.Alive())
                    hitActor.coreAbilities.DecayingDamage(
                        damage * 0.7f, 2, 0.49f, DecayingDamageType.Poison, owner, GetDamageSourceKey(plagueBurstParams.talentId));
            }
            owner.TakeDamage(selfDamage, ignoreArmor: true);
        }
    }

    /// <summary>Summons permanent skeletons. If called again, replaces missing ones and updates their power.</summary>
    public void BoneLegion(TalentEffectParams parameters)
    {
        legionCall = this.OnceSoon(Fill);
        SubscribeToResets(BoneLegionDisable);

        void Fill()
        {
            boneLegion.RemoveAll(skeleton => !skeleton.followerComponent.Alive());
            while (boneLegion.Count < parameters.count)
            {
                var offset = Rng.InDisc() * 4;
                if (Summon("Skeleton", owner.Transform.Position + new Vector3(offset.X, 0, offset.Y)) is not { } skeleton)
                    break;
                skeleton.followerComponent.Name = GetDamageSourceKey(parameters.talentId);
                boneLegion.Add(skeleton);
            }
            foreach (var skeleton in boneLegion)
                skeleton.power = parameters.power;
        }
    }

    public void BoneLegionDisable()
    {
        legionCall.Cancel();
        foreach (var skeleton in boneLegion)
            followerController?.DeleteFollower(skeleton);
        boneLegion.Clear();
    }

    /// <summary>Has a chance to summon a skeleton mage for a while. With another talent, a wizard regularly appears instead and attacks from the sky.</summary>
    public void UnholySurge(TalentEffectParams parameters)
    {
        if (!Rng.Percent(parameters.chance))
            return;
        bool countsMages = owner.talents.IsTalentExists(ArcaneAscensionTalent);
        bool isWizard = countsMages && arcaneAscensionParams.count != 0 && skeletonMageCounter % arcaneAscensionParams.count == 0;
        if (isWizard)
            skeletonMageCounter = 0;
        if (countsMages)
            skeletonMageCounter++;
        var position = ST.GetRandomPositionBehind(owner.Transform, distanceBehind: 4, lateralRange: 6, verticalRange: 3);
        if (Summon(isWizard ? "SkeletonWizard" : "SkeletonMage", position) is not { } mage)
            return;
        ST.AudioManager.PlaySound("SummonMinion");
        if (isWizard && ownerHumanoid is { } humanoid)
            // All wizards share the component of the template, so this also changes the target of attacks that haven't landed yet.
            ST.MasteryManager.GetTalentPrefab("SkeletonWizard")?.Get<SkeletonWizardMinion>()?.SetUp(
                humanoid, arcaneAscensionParams.power, (humanoid.targeter.OrNull()?.GetCenterOfTargets() ?? owner.Transform.Position) + Vector3.UnitY * 0.5f,
                GetDamageSourceKey(arcaneAscensionParams.talentId));
        else
            (mage.power, mage.followerComponent.Name) = (parameters.power, GetDamageSourceKey(parameters.talentId));
        this.CallAfter(() => followerController?.DeleteFollower(mage), isWizard ? WizardSeconds : parameters.duration);
    }

    /// <summary>Summons a large permanent minion. If called again, only updates its power.</summary>
    public void FleshMonstrosity(TalentEffectParams parameters)
    {
        fleshMonstrosityParams = parameters;
        monstrosityCall = this.OnceSoon(SummonMonstrosity);
        SubscribeToResets(FleshMonstrosityDisable);
        if (owner.team != CharacterTeam.Player)
            return;
        UnsubscribeFromBaron();
        owner.OnAuraStart += BaronAuraStarted;
        owner.OnAuraEnd += BaronAuraEnded;
    }

    private void SummonMonstrosity()
    {
        if (!HasMonstrosity)
        {
            fleshMonstrosityActive = Summon(
                "FleshMonstrosity", ST.GetRandomPositionBehind(owner.Transform, distanceBehind: 2, lateralRange: 2, verticalRange: 2));
            if (fleshMonstrosityActive is null)
                return;
            fleshMonstrosityActive.followerComponent.Name = GetDamageSourceKey(fleshMonstrosityParams.talentId);
            originalAbominationScale = fleshMonstrosityActive.transform.LocalScale;
            isBaronAbominationApplied = false;
        }
        fleshMonstrosityActive!.power = fleshMonstrosityParams.power;
        if (owner.IsAuraExists(BaronAura))
            BaronAuraStarted(BaronAura);
        if (fleshMonstrosityActive.followerComponent.Get<AbominationMinion>() is not { } minion)
            return;
        minion.pestilentOn = owner.talents.IsTalentExists(PestilentStrikesTalent);
        if (!minion.pestilentOn || ownerHumanoid is not { } humanoid)
            return;
        var poison = pestilentStrikesParams;
        minion.SetUp(humanoid, poison.power, GetDamageSourceKey(poison.talentId), poison.everyXSeconds, poison.duration);
        minion.pestilentPower = poison.power;
    }

    /// <summary>Makes the monstrosity stronger until talents are applied again, and larger until the aura ends.</summary>
    private void BaronAuraStarted(string aura)
    {
        if (aura != BaronAura)
            return;
        if (HasMonstrosity)
        {
            fleshMonstrosityActive!.power = fleshMonstrosityParams.power + ST.Percent(fleshMonstrosityParams.power, Baron.eternalAbominationBuffStatic);
            fleshMonstrosityActive.transform.LocalScale = originalAbominationScale * BaronScale;
        }
        isBaronAbominationApplied = true;
    }

    private void BaronAuraEnded(string aura)
    {
        if (aura != BaronAura)
            return;
        if (HasMonstrosity && isBaronAbominationApplied)
            fleshMonstrosityActive!.transform.LocalScale = originalAbominationScale;
        isBaronAbominationApplied = false;
    }

    public void FleshMonstrosityDisable()
    {
        monstrosityCall.Cancel();
        UnsubscribeFromBaron();
        if (HasMonstrosity)
            followerController?.DeleteFollower(fleshMonstrosityActive!);
        fleshMonstrosityActive = null;
        isBaronAbominationApplied = false;
    }

    private void UnsubscribeFromBaron()
    {
        owner.OnAuraStart -= BaronAuraStarted;
        owner.OnAuraEnd -= BaronAuraEnded;
    }

    /// <summary>Returns the flesh monstrosity, or null if there is none.</summary>
    public Transform? TryGetAbomination() => HasMonstrosity ? fleshMonstrosityActive!.transform : null;

    /// <summary>Shows bones around the owner. This is only a visual effect: other effects of the talent grant the bonuses.</summary>
    public void BoneArmor(TalentEffectParams parameters)
    {
        boneArmorCall = this.OnceSoon(ShowBones);
        SubscribeToResets(BoneArmorDisable);

        void ShowBones()
        {
            if (!activeBoneArmor.Alive())
            {
                boneArmorSnapper = ShowAround("BoneArmor", 0.4f);
                activeBoneArmor = boneArmorSnapper?.transform?.Object;
            }
            if (activeBoneArmor?.GetInChildren<ParticleSystem>() is not { } bones)
                return;
            if (bones.Bursts.Count > 0)
                bones.Bursts[0].count = parameters.count;
            bones.StopAndClear();
            bones.Play();
        }
    }

    public void BoneArmorDisable()
    {
        boneArmorCall.Cancel();
        EndSnapper(boneArmorSnapper);
        activeBoneArmor = null;
        boneArmorSnapper = null;
    }

    /// <summary>Has a chance to fire one splinter for each of the owner's followers, each at a random target.</summary>
    public void ShatteringStrikes(TalentEffectParams parameters)
    {
        int followerCount = followerController?.GetCompanionCount() ?? 0;
        if (shatteringStrikesOnCooldown || !Rng.Percent(parameters.chance) || followerCount == 0
            || ownerHumanoid is not { targeter.activeTargets: { Count: > 0 } active })
            return;
        bool isBarbed = owner.talents.IsTalentExists(BarbedSplintersTalent);
        var targets = active.ToArray();
        for (int i = 0; i < followerCount; i++)
        {
            var start = owner.Transform.Position - owner.Transform.Forward * 6 + owner.Transform.Right * Rng.Between(-5, 5) + Vector3.UnitY * 3;
            ST.ProjectileManager.AddGuidedProjectile(new(
                isGuided: true, ST.MasteryManager.GetTalentPrefab("ShatteringStrikes"), start, new(owner, Rng.Pick(targets)), Hit, travelSpeed: 8,
                animatedAppear: true,
                easing: ZavikEase.InQuad, easingMagnitude: 2));
        }
        auraTracker.AddAuraTracker(AuraType.Cooldown, GetDamageSourceKey(parameters.talentId), followerCount, parameters.cooldown);
        shatteringStrikesOnCooldown = true;
        this.CallAfter(() => shatteringStrikesOnCooldown = false, parameters.cooldown);

        void Hit(ProjectileActors actors, Vector3 position)
        {
            if (!actors.caster.Alive() || !actors.receiver.Alive())
                return;
            Strike(actors.receiver, parameters.power, parameters.talentId);
            Show("ShatteringStrikesHit", position, 1.5);
            if (isBarbed)
                Inflict(
                    DecayingDamageType.Bleed, actors.receiver, barbedSplintersParams.power,
                    barbedSplintersParams with { everyXSeconds = barbedSplintersParams.everyXSeconds - 0.05f });
        }
    }

    private static void ShowSweep(string template, QVHumanoidActor humanoid, float height)
    {
        ST.AudioManager.PlaySound("ReapingStrikeAppear");
        Show(template, humanoid.Transform.Position + Vector3.UnitY * height, 4, Rotations.Look(humanoid.Forward) * Rotations.FromEuler(0, 180, 0));
    }

    /// <summary>Summons a minion from the ground. Returns null if the owner can't have followers or the template is missing.</summary>
    private Follower? Summon(string template, Vector3 position)
    {
        if (followerController is not { } followers || ST.MasteryManager.GetTalentPrefab(template) is not { } minion)
            return null;
        position = ST.OnGround(position);
        Show("SummonGroundVfx", position, 2, Quaternion.Identity);
        return followers.Spawnfollower(minion, position, poofOnSpawn: false);
    }
}
