using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>
/// A scythe that sometimes raises a skeleton when it attacks. At rank Celestial and above, a chain between the hero and his flesh monstrosity damages enemies
/// it touches. At rank Eternal, each follower grants the hero a bonus.
/// </summary>
public sealed class QVWeaponTheSoulreaper : QVScythe
{
    // Values for the skeletons that the scythe raises.
    private const float RaiseChance = 0.1f;
    private const float RaiseRadius = 4;
    private const float RaisedPower = 1000;
    private const float RaisedSeconds = 7;

    // Values for the chain between the hero and his flesh monstrosity.
    private const float ChainInterval = 0.75f;
    private const float ChainDamage = 30;

    /// <summary>How far beyond each of its ends the chain still hits enemies.</summary>
    private const float ChainOverhang = 4;

    private static readonly LayerMask enemyLayerMask = LayerMask.Of(Layer.Enemy);

    private readonly Hit[] hits = new Hit[50];
    private QVFollowerController? subscribedFollowers;
    private List<LineRenderer>? lines;

    /// <summary>The chain between the hero and his flesh monstrosity. Its children follow the same line.</summary>
    public LineRenderer soulLink = null!;

    public int overkillPerAlly = 1;

    /// <summary>Number of followers that the hero's current bonus is based on.</summary>
    [NotAuthored] public int activeBuffCount;

    [NotAuthored] public Transform? activeAbomination;

    [NotAuthored] public float chainHitTimer;

    private QVFollowerController? Followers => owner.talentAbilities.followerController;

    protected override void FirstFrame()
    {
        base.FirstFrame();
        if (!dummyItem && ((QVItem)this).owner.Alive())
            Run(SubscribeToFollowers());
    }

    protected override void Frame()
    {
        base.Frame();
        if (dummyItem || !((QVItem)this).owner.Alive())
            return;
        if (!activeAbomination.Alive())
            activeAbomination = itemRank >= ItemRank.Celestial ? owner.talentAbilities.Of<ScytheTalents>().TryGetAbomination() : null;
        soulLink.Object.Active = activeAbomination is not null;
        if (activeAbomination is not { } abomination)
            return;
        float height = owner.isUsingMountAnimations ? 1.3f : 0.15f;
        lines ??= soulLink.Object.GetAllInChildren<LineRenderer>();
        foreach (var line in lines)
            line.SetPoints(owner.centerTransform.Position + Vector3.UnitY * height, abomination.Position + Vector3.UnitY * 1.75f);
        chainHitTimer += Time.Step;
        if (chainHitTimer < ChainInterval)
            return;
        chainHitTimer = 0;
        HitChain(OwnerPosition + Vector3.UnitY, abomination.Position + Vector3.UnitY);
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        if (subscribedFollowers is null || GameLoop.IsEnding)
            return;
        SetOverkillBonus(0);
    }

    public override void OnHit(AnimationEvent? animationEvent)
    {
        base.OnHit(animationEvent);
        if (Rng.Value < RaiseChance)
            RaiseSkeleton();
    }

    private void RaiseSkeleton()
    {
        if (Followers is not { } followers || ST.MasteryManager.GetTalentPrefab("Skeleton") is not { } template)
            return;
        var offset = Rng.InDisc() * RaiseRadius;
        var position = OwnerPosition + new Vector3(offset.X, 0, offset.Y);
        ST.MasteryManager.InstantiateTalentPrefab("SummonGroundVfx", position)?.Destroy(2);
        var skeleton = followers.Spawnfollower(template, position, poofOnSpawn: false);
        skeleton.power = RaisedPower;
        skeleton.followerComponent.Name = SourceOf("Soulreaper Skeletons");
        // Schedule this on GameplayManager, because the weapon may no longer exist by then.
        ST.GameplayManager.CallAfter(
            () =>
            {
                if (followers.Alive())
                    followers.DeleteFollower(skeleton);
            },
            RaisedSeconds);
    }

    private void HitChain(Vector3 start, Vector3 end)
    {
        var direction = (end - start).Unit();
        if (direction == Vector3.Zero)
            return;
        int count = Physics.RayCastAll(start - direction * ChainOverhang, direction, hits, Vector3.Distance(start, end) + 2 * ChainOverhang, enemyLayerMask);
        float damage = ChainDamage * owner.GetDamage();
        for (int i = 0; i < count; i++)
            if (hits[i].Collider.Get<QVActor>() is { IsDead: false } hitActor)
                LabeledHit(hitActor, "Soulreaper Chain", damage);
    }

    private IEnumerator SubscribeToFollowers()
    {
        while (Followers is null)
            yield return null;
        subscribedFollowers = Followers;
        subscribedFollowers.OnFollowerSpawn += OnFollowerSpawn;
        subscribedFollowers.OnFollowerDespawn += OnFollowerDespawn;
        OnFollowerSpawn();
    }

    private void OnFollowerSpawn()
    {
        if (itemRank >= ItemRank.Eternal && subscribedFollowers!.GetCompanionCount() is var count && count > activeBuffCount)
            SetOverkillBonus(count);
    }

    private void OnFollowerDespawn()
    {
        if (subscribedFollowers!.GetCompanionCount() is var count && count < activeBuffCount)
            SetOverkillBonus(count);
    }

    private void SetOverkillBonus(int followerCount)
    {
        if (followerCount == activeBuffCount)
            return;
        activeBuffCount = followerCount;
        SetBonus(Stat.Overkill, followerCount * overkillPerAlly);
        if (followerCount > 0)
            ST.GameplayManager.auraTrackerController.AddAuraTracker(AuraType.Buff, damageSourceTag, followerCount);
        else
            ST.GameplayManager.auraTrackerController.RemoveAuraTracker(damageSourceTag);
    }
}
