using System.Numerics;

namespace Game;

/// <summary>A ring that sometimes breathes fire at the owner's targets, if its rank is Epic or higher. At rank Eternal, a small dragon follows him.</summary>
public sealed class DragonRing : QVJewelry
{
    private const float BreathDamage = 115;
    private const float BreathVfxSeconds = 2;
    private const float ProjectileSpeed = 8;

    /// <summary>Chance of each attack to trigger the breath, in percent.</summary>
    public float dragonBreathChance = 20;

    public float procCooldown = 1;
    public float dragonBreathBurnDuration = 2;
    public float burnEveryX = 0.5f;

    [NotAuthored] public bool procOnCooldown;
    [NotAuthored] public QVFollowerController.Follower? lilDragon;

    private LilDragonReferences? dragonParts;
    private bool isBreathActive, isDragonSummoned;

    /// <summary>The dragon's damage, as a percentage of the hero's.</summary>
    public float basePower =>
        1500 + 2 * upgradeLevel + ST.Percent(2f * upgradeLevel, ContentDatabase.GetRefinementBuffValue(refinementRank));

    public float lilDragonDamage => ST.Percent(ST.GameplayManager.player.GetDamage(), basePower);

    public float breathDamage => ST.Percent(ST.GameplayManager.player.GetDamage(), BreathDamage);

    protected override void Unequipped()
    {
        if (lilDragon is null || !owner.Alive())
            return;
        ownerHumanoid?.followerController.DeleteFollower(lilDragon);
    }

    /// <summary>Activates the effects that the ring's rank unlocks.</summary>
    protected override void ItemChanged()
    {
        if (!isBreathActive && itemRank >= ItemRank.Epic)
        {
            isBreathActive = true;
            owner.OnAttackHit += OnOwnerHit;
        }
        lilDragon?.power = basePower;
        if (isDragonSummoned || itemRank < ItemRank.Eternal || ownerHumanoid?.followerController is not { } followers)
            return;
        isDragonSummoned = true;
        SummonDragon(followers).Forget();
    }

    private async Task SummonDragon(QVFollowerController followers)
    {
        var dragon = await followers.Spawnfollower("LilDragon");
        // The ring may have been unequipped in the meantime.
        if (!this.Alive())
        {
            followers.DeleteFollower(dragon);
            return;
        }
        lilDragon = dragon;
        dragon.power = basePower;
        dragon.followerComponent.OnAttackStart += FireProjectile;
        dragonParts = dragon.followerComponent.Get<LilDragonReferences>();
    }

    private void OnOwnerHit(int attackCount) => Breathe().Forget();

    private async Task Breathe()
    {
        if (procOnCooldown || ownerHumanoid is not { } humanoid || !Rng.Percent(dragonBreathChance))
            return;
        bool burns = itemRank >= ItemRank.Divine;
        procOnCooldown = true;
        this.CallAfter(() => procOnCooldown = false, procCooldown);
        foreach (var target in humanoid.targeter.activeTargets.ToArray())
        {
            if (!target.Alive())
                continue;
            LabeledHit(target, "Dragon Ring Breath", breathDamage);
            if (burns)
                DealDamageOverTime(target, 2 * breathDamage, dragonBreathBurnDuration, burnEveryX, DecayingDamageType.Fire);
            var breath = await ST.ContentManager.InstantiatePrefab("DragonRingBreath", target.center.Position + Vector3.UnitY * 0.5f);
            breath?.Destroy(BreathVfxSeconds);
            if (!this.Alive())
                return;
        }
    }

    private void FireProjectile(QVActor? target)
    {
        if (dragonParts is not { } parts || !target.Alive())
            return;
        parts.muzzleVfx.Play();
        var aim = target.Transform.Position + parts.Transform.Forward * 3 + Vector3.UnitY;
        var projectile = parts.attackPrefab.Instantiate(parts.muzzleVfx.Transform.Position, Quaternion.Identity);
        projectile.OnTouchTriggered += OnProjectileHit;
        projectile.Transform.TweenPosition(aim, ProjectileSpeed).BySpeed().Ease(Ease.Linear).OnEnd(() =>
        {
            if (parts.attackEndVfx is { } end)
                ST.GameplayManager.SpawnVfx(end, aim, Quaternion.Identity, 2);
            projectile.Object.Destroy();
        });
    }

    private void OnProjectileHit(QVActor hitActor)
    {
        if (this.Alive() && lilDragon is not null && hitActor.team == CharacterTeam.Enemy)
            ownerHumanoid?.followerController.FollowerDealDamage(hitActor, lilDragonDamage, SourceOf("Lil'Dragon"));
    }
}
