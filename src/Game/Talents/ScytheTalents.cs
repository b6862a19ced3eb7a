using System.Numerics;
using Follower = Game.QVFollowerController.Follower;

namespace Game;

public partial class ScytheTalents : TalentFamily
{
    // Talents that change an ability of another one.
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

    // Another pet's aura makes the monstrosity larger and stronger.
    private const string BaronAura = "BaronAbomination";
    private const float BaronScale = 1.25f;

    [NotAuthored] public TalentEffectParams plagueBurstParams;
    [NotAuthored] public TalentEffectParams arcaneAscensionParams;
    [NotAuthored] public TalentEffectParams pestilentStrikesParams;
    [NotAuthored] public TalentEffectParams deathsBargainParams;
    [NotAuthored] public TalentEffectParams barbedSplintersParams;
    [NotAuthored] public TalentEffectParams fleshMonstrosityParams;

    /// <summary>The standing skeletons, in the order in which they came.</summary>
    public readonly List<Follower> boneLegion = [];

    /// <summary>Summons since the last wizard, and one more; counted only by those who can call wizards.</summary>
    [NotAuthored] public int skeletonMageCounter = 1;

    [NotAuthored] public Follower? fleshMonstrosityActive;
    [NotAuthored] public bool isBaronAbominationApplied;
    [NotAuthored] public Vector3 originalAbominationScale;

    [NotAuthored] public SceneObject? activeBoneArmor;
    private Snapper? boneArmorSnapper;

    [NotAuthored] public bool shatteringStrikesOnCooldown;

    private bool HasMonstrosity => fleshMonstrosityActive?.followerComponent.Alive() == true;

    public void Plagueburst(TalentEffectParams parameters) => plagueBurstParams = parameters;

    public void ArcaneAscension(TalentEffectParams parameters) => arcaneAscensionParams = parameters;

    public void PestilentStrikes(TalentEffectParams parameters) => pestilentStrikesParams = parameters;

    public void DeathsBargain(TalentEffectParams parameters) => deathsBargainParams = parameters;

    public void BarbedSplinters(TalentEffectParams parameters) => barbedSplintersParams = parameters;

    /// <summary>A wide sweep ahead, until death's reach takes its place.</summary>
    public void ReapingStrike(TalentEffectParams parameters)
    {
        if (owner.talents.IsTalentExists(DeathsReachTalent) || ownerHumanoid is not { } reaper)
            return;
        ShowSweep("ReapingStrike", reaper, 0);
        var place = owner.Transform.Position + reaper.Forward * 3;
        this.CallAfter(
            () =>
            {
                ST.AudioManager.PlaySound("ReapingStrikeHit");
                StrikeArea(place, 6, parameters.power, parameters.talentId);
            },
            ReapingDelay);
    }

    /// <summary>Reaches far and strikes three times as hard; for some harder still, the worse they are.</summary>
    public void DeathsReach(TalentEffectParams parameters)
    {
        if (ownerHumanoid is not { } reaper)
            return;
        ShowSweep("DeathsReach", reaper, 1.5f);
        var place = owner.Transform.Position + reaper.Forward * 5;
        this.CallAfter(Hit, ReapingDelay);

        void Hit()
        {
            ST.AudioManager.PlaySound("ReapingStrikeHit");
            float damage = Damage(parameters.power) * 3, most = owner.stats.GetActualStatCapped(Stat.MaxHp);
            float missing = (most - owner.stats.GetActualStatCapped(Stat.CurrentHp)) / most * 100;
            float further = owner.talents.IsTalentExists(WoundedReachTalent) ? ST.Percent(damage, MathF.Max(0, missing) * 1.5f) : 0;
            foreach (var struck in ST.GameplayManager.GetEnemiesInArea(place, 10))
            {
                if (!struck.Alive())
                    continue;
                ST.AudioManager.PlaySound("DeathReachHit");
                Show("DeathReachHit", struck.centerTransform.Position, 2, Quaternion.Identity);
                Deal(struck, damage, parameters.talentId);
                if (further > 1)
                    Deal(struck, further, WoundedReachTalent);
            }
        }
    }

    /// <summary>Strikes all around, and the owner himself.</summary>
    public void BloodNova(TalentEffectParams parameters)
    {
        bool isPlague = owner.talents.IsTalentExists(PlagueburstTalent), isBargain = owner.talents.IsTalentExists(DeathsBargainTalent);
        var place = owner.centerTransform.Position;
        ST.AudioManager.PlaySound("BloodNova");
        Show(isPlague ? "Plagueburst" : "BloodNova", place, 4, Quaternion.Identity);
        this.CallAfter(Burst, 0.3f);

        void Burst()
        {
            float damage = Damage(parameters.power);
            float price = ST.Percent(owner.stats.GetActualStatCapped(Stat.MaxHp), parameters.count);
            bool poisons = isPlague && IsFightingSingleTarget();
            if (isPlague)
            {
                damage += ST.Percent(damage, plagueBurstParams.power);
                ST.AudioManager.PlaySound("Plagueburst");
            }
            if (isBargain)
                price += ST.Percent(price, deathsBargainParams.count);
            foreach (var struck in ST.GameplayManager.GetEnemiesInArea(place, NovaRadius))
            {
                Deal(struck, damage, parameters.talentId);
                if (poisons && struck.Alive())
                    struck.coreAbilities.DecayingDamage(
                        damage * 0.7f, 2, 0.49f, DecayingDamageType.Poison, owner, GetDamageSourceKey(plagueBurstParams.talentId));
            }
            owner.TakeDamage(price, ignoreArmor: true);
        }
    }

    /// <summary>Skeletons that stay. Called again it only calls the missing ones and changes their strength.</summary>
    public void BoneLegion(TalentEffectParams parameters)
    {
        this.OnceSoon(nameof(BoneLegion), Fill);
        HearOfResets(BoneLegionDisable);

        void Fill()
        {
            boneLegion.RemoveAll(skeleton => !skeleton.followerComponent.Alive());
            while (boneLegion.Count < parameters.count)
            {
                var aside = Rng.InDisc() * 4;
                if (Summon("Skeleton", owner.Transform.Position + new Vector3(aside.X, 0, aside.Y)) is not { } skeleton)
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
        this.StopCall(nameof(BoneLegion));
        StopHearingOfResets(BoneLegionDisable);
        foreach (var skeleton in boneLegion)
            followerController?.DeleteFollower(skeleton);
        boneLegion.Clear();
    }

    /// <summary>A skeleton mage for a while; for some every so-manieth is a wizard who strikes from the sky.</summary>
    public void UnholySurge(TalentEffectParams parameters)
    {
        if (!Passes(parameters.chance))
            return;
        bool countsMages = owner.talents.IsTalentExists(ArcaneAscensionTalent);
        bool isWizard = countsMages && arcaneAscensionParams.count != 0 && skeletonMageCounter % arcaneAscensionParams.count == 0;
        if (isWizard)
            skeletonMageCounter = 0;
        if (countsMages)
            skeletonMageCounter++;
        if (Summon(isWizard ? "SkeletonWizard" : "SkeletonMage", ST.GetRandomPositionBehind(owner.Transform, 4, 6, 3)) is not { } mage)
            return;
        ST.AudioManager.PlaySound("SummonMinion");
        if (isWizard && ownerHumanoid is { } caster)
            // One strike at a time: the last call says where it lands.
            ST.MasteryManager.GetTalentPrefab("SkeletonWizard")?.Get<SkeletonWizardMinion>()?.SetUp(
                caster, arcaneAscensionParams.power, (caster.targeter.OrNull()?.GetCenterOfTargets() ?? owner.Transform.Position) + Vector3.UnitY * 0.5f,
                GetDamageSourceKey(arcaneAscensionParams.talentId));
        else
            (mage.power, mage.followerComponent.Name) = (parameters.power, GetDamageSourceKey(parameters.talentId));
        this.CallAfter(() => followerController?.DeleteFollower(mage), isWizard ? WizardSeconds : parameters.duration);
    }

    /// <summary>One great minion that stays. Called again it only changes its strength.</summary>
    public void FleshMonstrosity(TalentEffectParams parameters)
    {
        fleshMonstrosityParams = parameters;
        this.OnceSoon(nameof(fleshMonstrosityActive), SummonMonstrosity);
        HearOfResets(FleshMonstrosityDisable);
        if (owner.team != CharacterTeam.Player)
            return;
        StopHearingOfBaron();
        owner.OnAuraStart += BaronAuraStarted;
        owner.OnAuraEnd += BaronAuraEnded;
    }

    private void SummonMonstrosity()
    {
        if (!HasMonstrosity)
        {
            fleshMonstrosityActive = Summon("FleshMonstrosity", ST.GetRandomPositionBehind(owner.Transform, 2, 2, 2));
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
        if (!minion.pestilentOn || ownerHumanoid is not { } master)
            return;
        var poison = pestilentStrikesParams;
        minion.SetUp(master, poison.power, GetDamageSourceKey(poison.talentId), poison.everyXSeconds, poison.duration);
        minion.pestilentPower = poison.power;
    }

    /// <summary>The strength lasts until the talents are applied the next time, the size as long as the aura.</summary>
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
        this.StopCall(nameof(fleshMonstrosityActive));
        StopHearingOfResets(FleshMonstrosityDisable);
        StopHearingOfBaron();
        if (HasMonstrosity)
            followerController?.DeleteFollower(fleshMonstrosityActive!);
        (fleshMonstrosityActive, isBaronAbominationApplied) = (null, false);
    }

    private void StopHearingOfBaron()
    {
        owner.OnAuraStart -= BaronAuraStarted;
        owner.OnAuraEnd -= BaronAuraEnded;
    }

    /// <summary>The monstrosity, for weapons that are bound to it.</summary>
    public Transform? TryGetAbomination() => HasMonstrosity ? fleshMonstrosityActive!.transform : null;

    /// <summary>Bones around the owner. They are only seen; what they give is a stat of the talent.</summary>
    public void BoneArmor(TalentEffectParams parameters)
    {
        this.OnceSoon(nameof(activeBoneArmor), ShowBones);
        HearOfResets(BoneArmorDisable);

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
        this.StopCall(nameof(activeBoneArmor));
        StopHearingOfResets(BoneArmorDisable);
        EndSnapper(boneArmorSnapper);
        (activeBoneArmor, boneArmorSnapper) = (null, null);
    }

    /// <summary>Every companion throws a splinter at one of the targets.</summary>
    public void ShatteringStrikes(TalentEffectParams parameters)
    {
        int companions = followerController?.GetCompanionCount() ?? 0;
        if (shatteringStrikesOnCooldown || !Passes(parameters.chance) || companions == 0
            || ownerHumanoid is not { targeter.activeTargets: { Count: > 0 } active })
            return;
        bool isBarbed = owner.talents.IsTalentExists(BarbedSplintersTalent);
        var targets = active.ToArray();
        for (int i = 0; i < companions; i++)
        {
            var start = owner.Transform.Position - owner.Transform.Forward * 6 + owner.Transform.Right * Rng.Between(-5, 5) + Vector3.UnitY * 3;
            ST.ProjectileManager.AddGuidedProjectile(new(
                true, ST.MasteryManager.GetTalentPrefab("ShatteringStrikes"), start, new(owner, Rng.Pick(targets)), Hit, travelSpeed: 8, animatedAppear: true,
                easing: ZavikEase.InQuad, easingMagnitude: 2));
        }
        auraTracker.AddAuraTracker(AuraType.Cooldown, GetDamageSourceKey(parameters.talentId), companions, parameters.cooldown);
        shatteringStrikesOnCooldown = true;
        this.CallAfter(() => shatteringStrikesOnCooldown = false, parameters.cooldown);

        void Hit(ProjectileActors actors, Vector3 place)
        {
            if (!actors.caster.Alive() || !actors.receiver.Alive())
                return;
            Strike(actors.receiver, parameters.power, parameters.talentId);
            Show("ShatteringStrikesHit", place, 1.5);
            if (isBarbed)
                Inflict(
                    DecayingDamageType.Bleed, actors.receiver, barbedSplintersParams.power,
                    barbedSplintersParams with { everyXSeconds = barbedSplintersParams.everyXSeconds - 0.05f });
        }
    }

    private static void ShowSweep(string template, QVHumanoidActor reaper, float height)
    {
        ST.AudioManager.PlaySound("ReapingStrikeAppear");
        Show(template, reaper.Transform.Position + Vector3.UnitY * height, 4, Rotations.Look(reaper.Forward) * Rotations.FromEuler(0, 180, 0));
    }

    /// <summary>Lets a minion rise out of the ground; none when there is nobody whom it could follow.</summary>
    private Follower? Summon(string template, Vector3 place)
    {
        if (followerController is not { } followers || ST.MasteryManager.GetTalentPrefab(template) is not { } minion)
            return null;
        place = ST.OnGround(place);
        Show("SummonGroundVfx", place, 2, Quaternion.Identity);
        return followers.Spawnfollower(minion, place, poofOnSpawn: false);
    }
}
