using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>
/// Raises skeletons with some of its blows. Higher ranks bind it to the hero's companions: a chain to his abomination hurts whom it crosses,
/// and each companion makes him stronger.
/// </summary>
public sealed class QVWeaponTheSoulreaper : QVScythe
{
    // Raised skeletons.
    private const float RaiseChance = 0.1f;
    private const float RaiseRadius = 4;
    private const float RaisedPower = 1000;
    private const float RaisedSeconds = 7;

    // The chain.
    private const float ChainInterval = 0.75f;
    private const float ChainDamage = 30;

    /// <summary>How far the chain reaches beyond both ends.</summary>
    private const float ChainOverhang = 4;

    private static readonly LayerMask enemyLayerMask = LayerMask.Of(Layer.Enemy);

    private readonly Hit[] crossed = new Hit[50];
    private QVFollowerController? heardFollowers;
    private List<LineRenderer>? bands;

    /// <summary>From the hero to his abomination; what hangs below it runs along.</summary>
    public LineRenderer soulLink = null!;

    public int overkillPerAlly = 1;

    /// <summary>Companions for which the hero has been given his share.</summary>
    [NotAuthored] public int activeBuffCount;

    [NotAuthored] public Transform? activeAbomination;

    [NotAuthored] public float chainHitTimer;

    private QVFollowerController? Followers => owner.talentAbilities.followerController;

    protected override void Started()
    {
        base.Started();
        if (!dummyItem && ((QVItem)this).owner.Alive())
            Run(HearOfCompanions());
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
        bands ??= soulLink.Object.GetAllInChildren<LineRenderer>();
        foreach (var band in bands)
            band.SetPoints(owner.centerTransform.Position + Vector3.UnitY * height, abomination.Position + Vector3.UnitY * 1.75f);
        chainHitTimer += Time.Step;
        if (chainHitTimer < ChainInterval)
            return;
        chainHitTimer = 0;
        HitChain(OwnerPlace + Vector3.UnitY, abomination.Position + Vector3.UnitY);
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        if (heardFollowers is null || GameLoop.IsEnding)
            return;
        heardFollowers.OnFollowerSpawn -= OnFollowerSpawn;
        heardFollowers.OnFollowerDespawn -= OnFollowerDespawn;
        ShareOverkill(0);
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
        var aside = Rng.InDisc() * RaiseRadius;
        var place = OwnerPlace + new Vector3(aside.X, 0, aside.Y);
        ST.MasteryManager.InstantiateTalentPrefab("SummonGroundVfx", place)?.Destroy(2);
        var skeleton = followers.Spawnfollower(template, place, poofOnSpawn: false);
        skeleton.power = RaisedPower;
        skeleton.followerComponent.Name = SourceOf("Soulreaper Skeletons");
        // The weapon may be gone by then.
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
        var way = (end - start).Unit();
        if (way == Vector3.Zero)
            return;
        int count = Physics.RayCastAll(start - way * ChainOverhang, way, crossed, Vector3.Distance(start, end) + 2 * ChainOverhang, enemyLayerMask);
        float damage = ChainDamage * owner.GetDamage();
        for (int i = 0; i < count; i++)
            if (crossed[i].Collider.Get<QVActor>() is { IsDead: false } struck)
                LabelledHit(struck, "Soulreaper Chain", damage);
    }

    private IEnumerator HearOfCompanions()
    {
        while (Followers is null)
            yield return null;
        heardFollowers = Followers;
        heardFollowers.OnFollowerSpawn += OnFollowerSpawn;
        heardFollowers.OnFollowerDespawn += OnFollowerDespawn;
        OnFollowerSpawn();
    }

    private void OnFollowerSpawn()
    {
        if (itemRank >= ItemRank.Eternal && heardFollowers!.GetCompanionCount() is var count && count > activeBuffCount)
            ShareOverkill(count);
    }

    private void OnFollowerDespawn()
    {
        if (heardFollowers!.GetCompanionCount() is var count && count < activeBuffCount)
            ShareOverkill(count);
    }

    private void ShareOverkill(int companions)
    {
        if (companions == activeBuffCount)
            return;
        owner.stats.AddStat(Stat.Overkill, (companions - activeBuffCount) * overkillPerAlly);
        activeBuffCount = companions;
        if (companions > 0)
            ST.GameplayManager.auraTrackerController.AddAuraTracker(AuraType.Buff, damageSourceTag, companions);
        else
            ST.GameplayManager.auraTrackerController.RemoveAuraTracker(damageSourceTag);
    }
}
