using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>Never strikes. Once hit it runs, in short bursts, and whoever catches it stands in a rain of treasure.</summary>
public partial class EnemyLootGoblin : Enemy, IMapPoi
{
    private const int PauseCall = 3132005;

    /// <summary>Moved less than this in a frame, it is stuck.</summary>
    private const float Stuck = 0.01f;

    /// <summary>Whoever is this far below the land has fallen out of the world.</summary>
    private const float Lost = 1;

    private const float EdgeProbe = 2;
    private const float EdgeMargin = 4;
    private const float LootRadius = 5;
    private static readonly LayerMask edgeMask = ST.sightBlockMask | LayerMask.Of(Layer.Water, Layer.FallToDeath);

    /// <summary>Casts begin above the ground that it stands on.</summary>
    private static readonly Vector3 Knees = new(0, 0.5f, 0);

    public ParticleSystem? spawnVfx;
    public ParticleSystem? deathVfx;

    /// <summary>Length of a step of its flight.</summary>
    public float escapeOffset = 10;

    /// <summary>When the hero is left so far behind, it waits for him.</summary>
    public float maxDistanceFromTarget = 50;

    /// <summary>Seconds for which it runs back when it is stuck.</summary>
    public float unstuckTime = 2;

    [NotAuthored] public bool wait;

    /// <summary>The next hit does not stop it.</summary>
    [NotAuthored] public bool getHitCooldown;

    [NotAuthored] public bool unstucking;
    [NotAuthored] public bool waitForUnstucking;
    [NotAuthored] public Vector3 lastPosition;
    [NotAuthored] public Vector3 appearPos;

    private Routine? flight;

    public MapPOI? bindedMapPOI { get; set; }

    public Transform transform => Transform;

    public string GetPoiUid() => throw new NotSupportedException("A goblin is on no saved map.");

    public void RegisterPoi() => ST.MapManager.RegisterPoi(this, MapPoiType.LootGoblinSpawn);

    public PoiStatus? GetPoiStatus() => null;

    public override IEnumerator Start()
    {
        RegisterPoi();
        spawnVfx.OrNull()?.Play();
        getHitDistruptionDisabled = true;
        yield return base.Start();
        yield return Wait.Seconds(0.1);
        appearPos = lastPosition = Transform.Position;
        activeTarget = ST.GameplayManager.player;
        if (pathfinder.Alive())
            (pathfinder.MaxSpeed, pathfinder.TurnSpeed, pathfinder.StopDistance) = (baseSpeed * 2, 720, 1);
    }

    public override void OnTakeDamage(QVActor? damager, float amount, DamageInfo? damageInfo)
    {
        if (isDead)
            return;
        if (!wait && !getHitCooldown)
        {
            ForcePause();
            getHitCooldown = true;
        }
        if (damageInfo?.canTriggerBloodVfx == true)
            bloodGetHit.OrNull()?.Play();
    }

    // Bursts and pauses.

    private void ForcePause()
    {
        flight?.Stop();
        SetWaiting(true);
        this.CallAfter(StartFlight, Rng.Between(1, 2), PauseCall);
    }

    private void StartFlight()
    {
        if (Object.ActiveInHierarchy)
            flight = Run(FlyAndRest());
    }

    private IEnumerator FlyAndRest()
    {
        while (true)
        {
            SetWaiting(false);
            yield return Wait.Seconds(Rng.Between(4, 5));
            SetWaiting(true);
            yield return Wait.Seconds(Rng.Between(1, 2));
        }
    }

    private void SetWaiting(bool waits)
    {
        wait = waits;
        if (waits)
            getHitCooldown = false;
        if (pathfinder.Alive())
            pathfinder.MayMove = !waits;
        animator.PlayAnim(waits ? "Alert" : animationName_Run, isForced: true, isCrossFade: true);
    }

    // The way.

    protected override void Frame()
    {
        // Until it has arrived it has no target.
        if (!activeTarget.Alive())
            return;
        if (IsLost(Transform.Position) && pathfinder.Alive())
            pathfinder.Teleport(lastPosition = Walkable(appearPos));
        if (!CanOperate || flight is null || waitForUnstucking || wait)
            return;
        if (!unstucking && Vector3.Distance(Transform.Position, lastPosition) < Stuck)
            unstucking = true;
        EscapePlayer();
        lastPosition = Transform.Position;
        if (Vector3.Distance(Transform.Position, activeTarget.Transform.Position) > maxDistanceFromTarget)
            ForcePause();
    }

    /// <summary>Out of the world, or at the bottom of an abyss, where nobody can follow.</summary>
    private static bool IsLost(Vector3 place) =>
        place.Y < Terrain.HeightAt(place) - Lost || Physics.CheckSphere(place, 0.1f, LayerMask.Of(Layer.FallToDeath));

    private void EscapePlayer()
    {
        var here = Transform.Position;
        var way = unstucking || IsObstacleInFront() ? TurnAround() : (here - activeTarget!.Transform.Position).Unit() * escapeOffset;
        var goal = AdjustDestinationForEdges(Walkable(here + way));
        if (pathfinder.Alive() && pathfinder.Enabled)
            pathfinder.Destination = goal;
    }

    private bool IsObstacleInFront() => Physics.RayCast(Transform.Position + Knees, Transform.Forward, 2, ST.sightBlockMask);

    /// <summary>Back, a little aside, and for a while without looking for another way.</summary>
    private Vector3 TurnAround()
    {
        unstucking = false;
        waitForUnstucking = true;
        this.CallAfter(() => waitForUnstucking = false, unstuckTime);
        return (-Transform.Forward).RotateVector(Rng.Between(-45, 45)) * escapeOffset * 2;
    }

    /// <summary>Neither into a chasm nor into water.</summary>
    private Vector3 AdjustDestinationForEdges(Vector3 goal)
    {
        var probe = goal + Transform.Forward * EdgeProbe;
        if (!Physics.RayCast(probe + Knees, -Vector3.UnitY, out var hit, EdgeProbe + Knees.Y, edgeMask) || hit.Layer == Layer.FallToDeath)
            return goal + ((Transform.Position - probe).Unit() * EdgeMargin).Flat();
        return hit.Layer == Layer.Water ? Transform.Position + TurnAround() : goal;
    }

    // The treasure.

    public override void Die(bool ignoreEvent = false)
    {
        if (isDead)
            return;
        ST.MapManager.UnregisterPoi(this);
        isDead = true;
        if (pathfinder.Alive())
            pathfinder.MayMove = false;
        flight?.Stop();
        this.StopCall(PauseCall);
        animator.PlayAnim(animationName_Die, isUnInterruptable: true, isForced: true);
        // Its death counts together with its treasure: who ended the game in that shower would meet it again.
        OnDeath?.Invoke();
        OnDeath = null;
        if (Object.ActiveInHierarchy)
            Run(LetGo(ignoreEvent, ignoreEvent ? [] : DrawTreasure()));
    }

    private List<OwedLoot> DrawTreasure()
    {
        var range = GameProgressConfig.GetRewards(RewardingContentType.LootGoblin).ItemDropMinMax;
        float count = Rng.Between(range.X, range.Y + 1);
        var treasure = new List<OwedLoot>();
        while (treasure.Count < count)
            treasure.Add(ST.GameplayManager.Owe("loot_goblin", DropLoot));
        ST.SaveManager.SavePlayerProgressData();
        return treasure;
    }

    private IEnumerator LetGo(bool ignoreEvent, List<OwedLoot> treasure)
    {
        deathVfx.OrNull()?.Play();
        yield return Wait.Seconds(1);
        foreach (var piece in treasure)
        {
            ST.GameplayManager.Pay(piece, Transform.Position + Rng.InSphere() * LootRadius);
            yield return Wait.Seconds(0.05);
        }
        base.Die(ignoreEvent);
    }

    private void DropLoot()
    {
        var hub = ST.GameplayManager;
        var rewards = GameProgressConfig.GetRewards(RewardingContentType.LootGoblin);
        var place = Transform.Position;
        if (Rng.Value <= rewards.ItemDropChance)
        {
            float luck = hub.player.stats.GetActualStatCapped(Stat.Luck);
            int world = hub.GetWorldLevel(), item = ST.ContentManager.RandomItemID();
            if (item != -1)
                hub.Drop(item, GameProgressConfig.RollForItemRank(RewardingContentType.LootGoblin, luck, world),
                    GameProgressConfig.RollForItemRefinement(RewardingContentType.LootGoblin, luck, world), place);
            return;
        }
        // The rarest comes first, since only one kind is dropped and gold is certain.
        foreach (var drop in rewards.CurrencyDrops.OrderBy(static drop => drop.Chance))
        {
            if (Rng.Value > drop.Chance)
                continue;
            int amount = Rng.Whole(drop.AmountMin, drop.AmountMax);
            if (drop.CurrencyType == CurrencyType.Gold)
                amount += (int)ST.Percent(amount, hub.player.stats.GetActualStatCapped(Stat.GoldDropBoost));
            hub.Drop(drop.CurrencyType, amount, place);
            return;
        }
    }
}
