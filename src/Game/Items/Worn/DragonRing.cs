using System.Numerics;

namespace Game;

/// <summary>Breathes fire on the wearer's targets now and then; an eternal one brings a small dragon along.</summary>
public sealed class DragonRing : QVJewelry
{
    private const float BreathDamage = 115;
    private const float BreathVfxLife = 2;
    private const float BoltSpeed = 8;

    /// <summary>In percent, for each hit.</summary>
    public float dragonBreathChance = 20;

    public float procCooldown = 1;
    public float dragonBreathBurnDuration = 2;
    public float burnEveryX = 0.5f;

    [NotAuthored] public bool procOnCooldown;
    [NotAuthored] public QVFollowerController.Follower? lilDragon;

    private LilDragonReferences? dragonParts;
    private bool breathes, isDragonCalled;

    /// <summary>The dragon's damage in percent of the hero's.</summary>
    public float basePower =>
        1500 + 2 * upgradeLevel + ST.Percent(2f * upgradeLevel, ContentDatabase.GetRefinementBuffValue(refinementRank));

    public float lilDragonDamage => ST.Percent(ST.GameplayManager.player.GetDamage(), basePower);

    public float breathDamage => ST.Percent(ST.GameplayManager.player.GetDamage(), BreathDamage);

    protected override void Started()
    {
        base.Started();
        if (!IsWorn)
            return;
        itemData.OnUpdate += Apply;
        Apply();
    }

    protected override void Destroyed()
    {
        if (GameLoop.IsEnding)
            return;
        itemData?.OnUpdate -= Apply;
        base.Destroyed();
        if (!owner.Alive())
            return;
        owner.OnAttackHit -= OnOwnerHit;
        if (lilDragon is null)
            return;
        lilDragon.followerComponent.OnAttackStart -= SpitFire;
        ownerHumanoid?.followerController.DeleteFollower(lilDragon);
    }

    /// <summary>Also when the ring gains a rank or a level while it is worn.</summary>
    private void Apply()
    {
        if (!breathes && itemRank >= ItemRank.Epic)
        {
            breathes = true;
            owner.OnAttackHit += OnOwnerHit;
        }
        lilDragon?.power = basePower;
        if (isDragonCalled || itemRank < ItemRank.Eternal || ownerHumanoid?.followerController is not { } followers)
            return;
        isDragonCalled = true;
        CallDragon(followers).Forget();
    }

    private async Task CallDragon(QVFollowerController followers)
    {
        var dragon = await followers.Spawnfollower("LilDragon");
        // The ring may have come off meanwhile.
        if (!this.Alive())
        {
            followers.DeleteFollower(dragon);
            return;
        }
        lilDragon = dragon;
        dragon.power = basePower;
        dragon.followerComponent.OnAttackStart += SpitFire;
        dragonParts = dragon.followerComponent.Get<LilDragonReferences>();
    }

    private void OnOwnerHit(int attackCount) => Breathe().Forget();

    private async Task Breathe()
    {
        if (procOnCooldown || ownerHumanoid is not { } wearer || Rng.Value * 100 > dragonBreathChance)
            return;
        bool burns = itemRank >= ItemRank.Divine;
        procOnCooldown = true;
        this.CallAfter(() => procOnCooldown = false, procCooldown);
        foreach (var target in wearer.targeter.activeTargets.ToArray())
        {
            if (!target.Alive())
                continue;
            LabelledHit(target, "Dragon Ring Breath", breathDamage);
            if (burns)
                Burn(target, 2 * breathDamage, dragonBreathBurnDuration, burnEveryX, DecayingDamageType.Fire);
            var breath = await ST.ContentManager.InstantiatePrefab("DragonRingBreath", target.center.Position + Vector3.UnitY * 0.5f);
            breath?.Destroy(BreathVfxLife);
            if (!this.Alive())
                return;
        }
    }

    private void SpitFire(QVActor? target)
    {
        if (dragonParts is not { } parts || !target.Alive())
            return;
        parts.muzzleVfx.Play();
        var aim = target.Transform.Position + parts.Transform.Forward * 3 + Vector3.UnitY;
        var bolt = parts.attackPrefab.Instantiate(parts.muzzleVfx.Transform.Position, Quaternion.Identity);
        bolt.OnTouchTriggered += BoltHit;
        bolt.Transform.TweenPosition(aim, BoltSpeed).BySpeed().Ease(Ease.Linear).OnEnd(() =>
        {
            if (parts.attackEndVfx is { } end)
                ST.GameplayManager.SpawnVfx(end, aim, Quaternion.Identity, 2);
            bolt.Object.Destroy();
        });
    }

    private void BoltHit(QVActor struck)
    {
        if (this.Alive() && lilDragon is not null && struck.team == CharacterTeam.Enemy)
            ownerHumanoid?.followerController.FollowerDealDamage(struck, lilDragonDamage, SourceOf("Lil'Dragon"));
    }
}
