using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>Never attacks. Once hit, it runs away with short breaks, and drops treasure when it dies.</summary>
public class EnemyLootGoblin : Enemy, IMapPoi
{
    /// <summary>Distance per frame below which the goblin counts as stuck.</summary>
    private const float StuckDistance = 0.01f;

    /// <summary>Depth below the terrain at which the goblin has fallen out of the world.</summary>
    private const float FallDepth = 1;

    private const float EdgeProbe = 2;
    private const float EdgeMargin = 4;
    private const float LootRadius = 5;
    private static readonly LayerMask edgeMask = ST.sightBlockMask | LayerMask.Of(Layer.Water, Layer.FallToDeath);

    /// <summary>Added to the start of ray casts, so that they begin above the ground.</summary>
    private static readonly Vector3 RayOffset = new(0, 0.5f, 0);

    public ParticleSystem? spawnVfx;
    public ParticleSystem? deathVfx;

    /// <summary>Distance to the next point that the goblin runs to.</summary>
    public float escapeOffset = 10;

    /// <summary>Distance from the hero at which the goblin stops and waits for him.</summary>
    public float maxDistanceFromTarget = 50;

    /// <summary>How long the goblin keeps its new direction after turning around, in seconds.</summary>
    public float unstuckTime = 2;

    [NotAuthored] public bool wait;

    /// <summary>Whether hits no longer stop the goblin. Set by the first hit that stops it, and cleared at its next break.</summary>
    [NotAuthored] public bool getHitCooldown;

    [NotAuthored] public bool unstucking;
    [NotAuthored] public bool waitForUnstucking;
    [NotAuthored] public Vector3 lastPosition;
    [NotAuthored] public Vector3 appearPos;

    private Routine? escape;
    private Call pause;

    public MapPOI? bindedMapPOI { get; set; }

    public Transform transform => Transform;

    public string GetPoiUid() => throw new NotSupportedException("Loot goblins aren't saved on the map, so they have no id.");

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
        {
            pathfinder.MaxSpeed = baseSpeed * 2;
            pathfinder.TurnSpeed = 720;
            pathfinder.StopDistance = 1;
        }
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

    private void ForcePause()
    {
        escape?.Stop();
        SetWaiting(true);
        pause = this.OnceSoon(StartEscape, Rng.Between(1, 2));
    }

    private void StartEscape()
    {
        if (Object.ActiveInHierarchy)
            escape = Run(RunAndRest());
    }

    private IEnumerator RunAndRest()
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

    protected override void Frame()
    {
        // The target is set shortly after the goblin has appeared.
        if (!activeTarget.Alive())
            return;
        if (IsLost(Transform.Position) && pathfinder.Alive())
            pathfinder.Teleport(lastPosition = Walkable(appearPos));
        if (!CanOperate || escape is null || waitForUnstucking || wait || disablingKnockback)
            return;
        // Make the goblin run again after a freeze or a pull has stopped it.
        if (pathfinder is { CanMove: false })
            SetWaiting(false);
        if (!unstucking && Vector3.Distance(Transform.Position, lastPosition) < StuckDistance)
            unstucking = true;
        EscapePlayer();
        lastPosition = Transform.Position;
        if (Vector3.Distance(Transform.Position, activeTarget.Transform.Position) > maxDistanceFromTarget)
            ForcePause();
    }

    /// <summary>Returns whether a position is outside the world, or at the bottom of an abyss where the hero can't follow.</summary>
    private static bool IsLost(Vector3 position) =>
        position.Y < Terrain.HeightAt(position) - FallDepth || Physics.CheckSphere(position, 0.1f, LayerMask.Of(Layer.FallToDeath));

    private void EscapePlayer()
    {
        var here = Transform.Position;
        var offset = unstucking || IsObstacleInFront() ? TurnAround() : (here - activeTarget!.Transform.Position).Unit() * escapeOffset;
        var goal = AdjustDestinationForEdges(Walkable(here + offset));
        if (pathfinder.Alive() && pathfinder.Enabled)
            pathfinder.Destination = goal;
    }

    private bool IsObstacleInFront() => Physics.RayCast(Transform.Position + RayOffset, Transform.Forward, 2, ST.sightBlockMask);

    /// <summary>Returns a random offset to a point behind the goblin. The goblin keeps this direction for a while.</summary>
    private Vector3 TurnAround()
    {
        unstucking = false;
        waitForUnstucking = true;
        this.CallAfter(() => waitForUnstucking = false, unstuckTime);
        return (-Transform.Forward).RotateVector(Rng.Between(-45, 45)) * escapeOffset * 2;
    }

    /// <summary>Returns the destination, or another one if it is in an abyss or in water.</summary>
    private Vector3 AdjustDestinationForEdges(Vector3 goal)
    {
        var probe = goal + Transform.Forward * EdgeProbe;
        if (!Physics.RayCast(probe + RayOffset, -Vector3.UnitY, out var hit, EdgeProbe + RayOffset.Y, edgeMask) || hit.Layer == Layer.FallToDeath)
            return goal + ((Transform.Position - probe).Unit() * EdgeMargin).Flat();
        return hit.Layer == Layer.Water ? Transform.Position + TurnAround() : goal;
    }

    public override void Die(bool ignoreEvent = false)
    {
        if (isDead)
            return;
        ST.MapManager.UnregisterPoi(this);
        isDead = true;
        RemoveHpBar();
        if (pathfinder.Alive())
            pathfinder.MayMove = false;
        escape?.Stop();
        pause.Cancel();
        animator.PlayAnim(animationName_Die, isUnInterruptable: true, isForced: true);
        // Raise this now, so that the death is saved together with the treasure. Otherwise players who quit while the loot is dropping would meet the goblin
        // again. When the loot has been dropped, base.Die raises the event again, which must have no effect.
        OnDeath.Raise();
        OnDeath.Clear();
        if (Object.ActiveInHierarchy)
            Run(DropTreasure(ignoreEvent, ignoreEvent ? [] : DrawTreasure()));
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

    private IEnumerator DropTreasure(bool ignoreEvent, List<OwedLoot> treasure)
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
        var position = Transform.Position;
        if (Rng.Value <= rewards.ItemDropChance)
        {
            float luck = hub.player.stats.GetActualStatCapped(Stat.Luck);
            int world = hub.GetWorldLevel(), item = ST.ContentManager.RandomItemID();
            if (item != -1)
                hub.Drop(item, GameProgressConfig.RollForItemRank(RewardingContentType.LootGoblin, luck, world),
                    GameProgressConfig.RollForItemRefinement(RewardingContentType.LootGoblin, luck, world), position);
            return;
        }
        // Only one currency is dropped. Try the rarest first, because gold always drops.
        foreach (var drop in rewards.CurrencyDrops.OrderBy(static drop => drop.Chance))
        {
            if (Rng.Value > drop.Chance)
                continue;
            int amount = Rng.Whole(drop.AmountMin, drop.AmountMax);
            if (drop.CurrencyType == CurrencyType.Gold)
                amount += (int)ST.Percent(amount, hub.player.stats.GetActualStatCapped(Stat.GoldDropBoost));
            hub.Drop(drop.CurrencyType, amount, position);
            return;
        }
    }
}
