using System.Numerics;

namespace Game;

/// <summary>
/// Runs of the Eternal Rift: floors of waves with stairs between them, the level's boss on the last one.
/// This file holds what a run is; the others tell what happens in it.
/// </summary>
public partial class EternalRiftController : Component
{
    [NotAuthored] public EternalRiftWaveSpawner waveSpawner = null!;
    [NotAuthored] public EternalRiftTutorialController tutorialController = null!;
    [NotAuthored] public EternalRiftTemporaryAbilityController temporaryAbilityController = null!;

    /// <summary>The portals of the loaded world.</summary>
    [NotAuthored] public readonly List<EternalRiftPortalController> activePortalsOnMap = [];

    /// <summary>The run, which is also what the save goes on from; none outside.</summary>
    [NotAuthored] public ActiveRiftData? activeRiftData;

    /// <summary>From the way in until the world is there again.</summary>
    [NotAuthored] public bool eternalRiftActive;

    /// <summary>The player has pressed the button before the first floor.</summary>
    [NotAuthored] public bool playerReady;

    /// <summary>The first wave has come: play is under way, and may be left.</summary>
    [NotAuthored] public bool canExit;

    /// <summary>Won, lost or left; the hero is still there.</summary>
    [NotAuthored] public bool activeRiftEnded;

    /// <summary>The floor is cleared, its stairs are up.</summary>
    [NotAuthored] public bool activeFloorEnded;

    /// <summary>No group is left on the floor.</summary>
    [NotAuthored] public bool waitForWaveToFinishToSpawnStairs;

    /// <summary>A floor is loading.</summary>
    [NotAuthored] public bool floorTransitioning;

    /// <summary>Kills until the next group.</summary>
    [NotAuthored] public int activeWaveExactAmountToKill;

    /// <summary>Upgrades are chosen for the player.</summary>
    [NotAuthored] public bool isAutoSelectingUpgrades;

    private SceneObject? stairs;
    private float enemyFixTimer;

    /// <summary>A run has begun.</summary>
    public event Action? OnEternalRiftActivate;

    /// <summary>A run is left before its end.</summary>
    public event Action? OnEternalRiftEnd;

    /// <summary>A level was completed, or swept; says whether it was heroic.</summary>
    public event Action<bool>? OnEternalRiftComplete;

    /// <summary>Every frame in which a run is played.</summary>
    public event Action? EternalRiftUpdateTick;

    /// <summary>All that upgrades give ends here; whoever goes on begins anew.</summary>
    public event Action? OnResetTemporaryUpgradeRelatedStuff;

    private static GameplayManager Hub => ST.GameplayManager;

    private static PlayerController Hero => Hub.player;

    private static UIManager UI => ST.UIManager;

    private static EternalRiftLevelBarController eternalRiftHeader => UI.headerController!.eternalRiftHeader!;

    public GridGraph? gridGraph => PathService.Active?.Grid;

    /// <summary>The same list after every look at the arena.</summary>
    public IReadOnlyList<GridNode> activeWalkableNodes => gridGraph?.WalkableNodes ?? [];

    // Of the run.

    [NotAuthored]
    public int activeLevel
    {
        get => activeRiftData?.activeLevel ?? 0;
        set => activeRiftData!.activeLevel = value;
    }

    public int floorCount => activeRiftData?.floorCount ?? 0;

    [NotAuthored]
    public int reviveCount
    {
        get => activeRiftData?.reviveCount ?? 0;
        set => activeRiftData?.reviveCount = value;
    }

    public bool heroicModeOn => activeRiftData?.heroicModeOn == true;

    public bool IsHeroicMode() => heroicModeOn;

    public void SetHeroicMode(bool value) => activeRiftData!.heroicModeOn = value;

    public IReadOnlyList<GridNode> GetWalkableNodes() => activeWalkableNodes;

    /// <summary>Counts a level that was swept.</summary>
    public void ExternalEternalRiftCompleteInvoke(bool isHeroic) => OnEternalRiftComplete?.Invoke(isHeroic);

    /// <summary>Adds a portal, and forgets those whose world is gone.</summary>
    public void UpdateAvailablePortals(EternalRiftPortalController? portal)
    {
        activePortalsOnMap.RemoveAll(static known => !known.Alive());
        if (portal is not null && !activePortalsOnMap.Contains(portal))
            activePortalsOnMap.Add(portal);
    }

    /// <summary>Looks at the arena, around which the grid lies from now on.</summary>
    public void UpdateGraph()
    {
        const int size = 30;
        if (gridGraph is not { } grid)
            return;
        (grid.Columns, grid.Rows, grid.NodeSize, grid.Center) = (size, size, 1.5f, new(0, -0.1f, 0));
        grid.Scan();
    }

    internal void ResetUpgrades() => OnResetTemporaryUpgradeRelatedStuff?.Invoke();

    protected override void Created()
    {
        waveSpawner = Object.GetOrAdd<EternalRiftWaveSpawner>();
        tutorialController = Object.GetOrAdd<EternalRiftTutorialController>();
        temporaryAbilityController = Object.GetOrAdd<EternalRiftTemporaryAbilityController>();
    }

    protected override void Frame()
    {
        if (!eternalRiftActive || activeRiftEnded || activeRiftData is null)
            return;
        if (playerReady && ST.MasteryManager.activeMasteryCache != activeRiftData.startedWithMastery)
            activeRiftData.didMasteryChangeDuringActiveRift = true;
        HandleEnemyFix();
        HandleSpeedMode();
        if (waitForWaveToFinishToSpawnStairs && !activeFloorEnded)
        {
            ShouldBringStairs();
            return;
        }
        if (Time.Scale == 0)
            return;
        bool isPlaying = canExit && !activeFloorEnded;
        if (heroicModeOn || inVaultFloor && isPlaying)
            DecreaseTimeLeft();
        if (isPlaying)
            HandleCrates();
        EternalRiftUpdateTick?.Invoke();
    }

    private Dictionary<Enemy, (Vector3 Place, int Attacks)> lastSeen = [];

    /// <summary>Whoever has strayed too far comes back; whoever cannot come to the hero is put where he can.</summary>
    private void HandleEnemyFix()
    {
        const float interval = 3, farSquared = 1500;
        enemyFixTimer += Time.Step;
        if (enemyFixTimer < interval)
            return;
        enemyFixTimer = 0;
        var seen = new Dictionary<Enemy, (Vector3, int)>();
        foreach (var enemy in ST.EnemyManager.activeEnemies)
        {
            if (!enemy.Alive() || enemy.genericType is EnemyGenericType.BossMob or EnemyGenericType.Crate)
                continue;
            if (Vector3.DistanceSquared(enemy.Transform.Position, enemy.homePosition) >= farSquared)
                enemy.TeleportToHome();
            else if (IsStuck(enemy) || IsSunken(enemy))
                BringNear(enemy);
            else
                seen[enemy] = (enemy.Transform.Position, enemy.attackCount);
        }
        lastSeen = seen;
    }

    /// <summary>
    /// Wants to fight, and has neither moved nor struck since the last look. In the crowd around the hero one may wait, and a goblin waits for its first hit.
    /// </summary>
    private bool IsStuck(Enemy enemy)
    {
        const float crowd = 5;
        return enemy is not EnemyLootGoblin
            && enemy is { state: EnemyState.Combat, CanOperate: true, actDelayed: false, isAttacking: false, isAttackOnCooldown: false }
            && lastSeen.TryGetValue(enemy, out var before) && before.Attacks == enemy.attackCount
            && Vector3.DistanceSquared(before.Place, enemy.Transform.Position) < 1
            && Vector3.DistanceSquared(Hero.Transform.Position, enemy.Transform.Position) > crowd * crowd;
    }

    /// <summary>Nobody reaches it below the floor, and while it lives no next group comes.</summary>
    private bool IsSunken(Enemy enemy) =>
        !enemy.isDead && gridGraph?.Nearest(enemy.Transform.Position) is { } node && enemy.Transform.Position.Y < node.Position.Y - 1;

    private void BringNear(Enemy enemy)
    {
        const float distance = 7;
        var wish = Hero.Transform.Position + Vector3.UnitZ.RotateVector(Rng.Between(0, 360)) * distance;
        if (gridGraph?.Nearest(wish) is not { } node)
            return;
        EternalRiftWaveSpawner.ShowArrival("EnemyAppearVfx", node.Position);
        enemy.AppearAt(node.Position);
    }
}
