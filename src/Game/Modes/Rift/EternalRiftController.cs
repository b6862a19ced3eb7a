using System.Numerics;

namespace Game;

/// <summary>
/// Runs the Eternal Rift: floors with waves of enemies, stairs between them, and the boss of the level on the last floor. This file contains the state of a
/// run. The other files contain what happens in it.
/// </summary>
public partial class EternalRiftController : Component
{
    [NotAuthored] public EternalRiftWaveSpawner waveSpawner = null!;
    [NotAuthored] public EternalRiftTutorialController tutorialController = null!;
    [NotAuthored] public EternalRiftTemporaryAbilityController temporaryAbilityController = null!;

    /// <summary>Portals in the loaded world.</summary>
    [NotAuthored] public readonly List<EternalRiftPortalController> activePortalsOnMap = [];

    /// <summary>The current run, or null outside the rift. The save contains the same object.</summary>
    [NotAuthored] public ActiveRiftData? activeRiftData;

    /// <summary>Whether the hero is in the rift or on his way there or back.</summary>
    [NotAuthored] public bool eternalRiftActive;

    /// <summary>Whether the player has pressed the start button.</summary>
    [NotAuthored] public bool playerReady;

    /// <summary>Whether the first wave has started. From then on, the player can leave.</summary>
    [NotAuthored] public bool canExit;

    /// <summary>Whether the run has been won, lost or left. The hero may still be in the rift.</summary>
    [NotAuthored] public bool activeRiftEnded;

    /// <summary>Whether the floor has been cleared, so that its stairs have appeared.</summary>
    [NotAuthored] public bool activeFloorEnded;

    /// <summary>Whether all wave groups of the floor have been defeated.</summary>
    [NotAuthored] public bool waitForWaveToFinishToSpawnStairs;

    /// <summary>Whether the hero is on his way to another floor.</summary>
    [NotAuthored] public bool floorTransitioning;

    /// <summary>Number of enemies that must be defeated before the next wave group appears.</summary>
    [NotAuthored] public int activeWaveExactAmountToKill;

    /// <summary>Whether upgrades are chosen automatically.</summary>
    [NotAuthored] public bool isAutoSelectingUpgrades;

    private SceneObject? stairs;
    private float enemyFixTimer;

    /// <summary>Raised when the hero has arrived for a run.</summary>
    public Event OnEternalRiftActivate = new();

    /// <summary>Raised when the hero leaves a run that he hasn't won.</summary>
    public Event OnEternalRiftEnd = new();

    /// <summary>Raised when a level has been completed or swept. Argument: whether it was heroic.</summary>
    public Event<bool> OnEternalRiftComplete = new();

    /// <summary>Raised every frame while a run is in progress.</summary>
    public Event EternalRiftUpdateTick = new();

    /// <summary>Raised when all upgrades end. Abilities that should continue must be started again.</summary>
    public Event OnResetTemporaryUpgradeRelatedStuff = new();

    private static GameplayManager Hub => ST.GameplayManager;

    private static PlayerController Hero => Hub.player;

    private static UIManager UI => ST.UIManager;

    private static EternalRiftLevelBarController eternalRiftHeader => UI.headerController!.eternalRiftHeader!;

    public GridGraph? gridGraph => PathService.Active?.Grid;

    /// <summary>Walkable positions in the arena. Each scan updates this same list.</summary>
    public IReadOnlyList<GridNode> activeWalkableNodes => gridGraph?.WalkableNodes ?? [];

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

    /// <summary>Not used by the game.</summary>
    public IReadOnlyList<GridNode> GetWalkableNodes() => activeWalkableNodes;

    /// <summary>Counts a swept level as completed.</summary>
    public void ExternalEternalRiftCompleteInvoke(bool isHeroic) => OnEternalRiftComplete.Raise(isHeroic);

    /// <summary>Adds a portal, and removes those of worlds that are no longer loaded.</summary>
    public void UpdateAvailablePortals(EternalRiftPortalController? portal)
    {
        activePortalsOnMap.RemoveAll(static portal => !portal.Alive());
        if (portal is not null && !activePortalsOnMap.Contains(portal))
            activePortalsOnMap.Add(portal);
    }

    /// <summary>Moves the path grid to the arena and scans it.</summary>
    public void UpdateGraph()
    {
        const int gridSize = 30;
        if (gridGraph is not { } grid)
            return;
        grid.Columns = gridSize;
        grid.Rows = gridSize;
        grid.NodeSize = 1.5f;
        grid.Center = new(0, -0.1f, 0);
        grid.Scan();
    }

    internal void ResetUpgrades() => OnResetTemporaryUpgradeRelatedStuff.Raise();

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
        EternalRiftUpdateTick.Raise();
    }

    private Dictionary<Enemy, (Vector3 Position, int Attacks)> lastSeen = [];

    /// <summary>Moves enemies back to where they appeared if they are too far away from there. Moves stuck or sunken enemies near the hero.</summary>
    private void HandleEnemyFix()
    {
        const float checkInterval = 3, maxDistanceSquared = 1500;
        enemyFixTimer += Time.Step;
        if (enemyFixTimer < checkInterval)
            return;
        enemyFixTimer = 0;
        var seen = new Dictionary<Enemy, (Vector3, int)>();
        foreach (var enemy in ST.EnemyManager.activeEnemies)
        {
            if (!enemy.Alive() || enemy.genericType is EnemyGenericType.BossMob or EnemyGenericType.Crate)
                continue;
            if (Vector3.DistanceSquared(enemy.Transform.Position, enemy.homePosition) >= maxDistanceSquared)
                enemy.TeleportToHome();
            else if (IsStuck(enemy) || IsSunken(enemy))
                BringNear(enemy);
            else
                seen[enemy] = (enemy.Transform.Position, enemy.attackCount);
        }
        lastSeen = seen;
    }

    /// <summary>
    /// Returns whether an enemy is fighting, but has neither moved nor attacked since the last check. Ignores enemies near the hero, which may be waiting in a
    /// crowd, and loot goblins, which wait until they are hit.
    /// </summary>
    private bool IsStuck(Enemy enemy)
    {
        const float crowdRadius = 5;
        return enemy is not EnemyLootGoblin
            && enemy is { state: EnemyState.Combat, CanOperate: true, actDelayed: false, isAttacking: false, isAttackOnCooldown: false }
            && lastSeen.TryGetValue(enemy, out var before) && before.Attacks == enemy.attackCount
            && Vector3.DistanceSquared(before.Position, enemy.Transform.Position) < 1
            && Vector3.DistanceSquared(Hero.Transform.Position, enemy.Transform.Position) > crowdRadius * crowdRadius;
    }

    /// <summary>Returns whether an enemy has sunk below the floor. The hero couldn't reach it there, and the next wave group would never appear.</summary>
    private bool IsSunken(Enemy enemy) =>
        !enemy.isDead && gridGraph?.Nearest(enemy.Transform.Position) is { } node && enemy.Transform.Position.Y < node.Position.Y - 1;

    private void BringNear(Enemy enemy)
    {
        const float distance = 7;
        var position = Hero.Transform.Position + Vector3.UnitZ.RotateVector(Rng.Between(0, 360)) * distance;
        if (gridGraph?.Nearest(position) is not { } node)
            return;
        EternalRiftWaveSpawner.ShowArrival("EnemyAppearVfx", node.Position);
        enemy.AppearAt(node.Position);
    }
}
