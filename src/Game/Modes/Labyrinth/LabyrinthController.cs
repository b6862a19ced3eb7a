using System.Numerics;
using static Game.GameProgressConfig;

namespace Game;

/// <summary>
/// Runs the labyrinth: ten minutes in a random level with chests, waves of enemies and a boss. This file covers the run itself. Its start, its end and the
/// creation of the level are in other files.
/// </summary>
public partial class LabyrinthController : Component
{
    private const float CheckInterval = 0.15f;

    /// <summary>Distance within which the hero sees the boss. During the fight, the mist clears within this distance of the boss.</summary>
    private const float BossSight = 30;

    /// <summary>Seconds between the boss's death and the appearance of the portal home. During that time, the camera shows the boss.</summary>
    private const float WayHomeDelay = 6;

    /// <summary>Buffer for raycasts. It is large enough for the six floors of blocks that can be between the camera and the hero.</summary>
    private readonly Hit[] raycastHits = new Hit[40];

    /// <summary>Blocks between the camera and the hero.</summary>
    private readonly HashSet<LabyrinthTile> hiddenTiles = [];

    /// <summary>Tiles that are still hidden in the mist.</summary>
    private readonly List<LabyrinthTile> undiscovered = [];
    private readonly List<LabyrinthEventTrigger> eventTriggers = [];
    private readonly List<ItemDropController> spawnedRewards = [];
    private readonly List<Vector3> cachedRandomPositions = [];

    /// <summary>Bonuses that the player has chosen at the start of the run.</summary>
    private readonly Dictionary<Stat, float> chosenBonuses = [];

    private ActiveLabyrinth? activeLabyrinth;
    private LabyrinthWalls? walls;
    private EnemyBoss? activeBoss;
    private LabyrinthPositionCircle? positionCircle;
    private List<AffixController.AffixType>? affixes;
    private double nextCheckTime;
    private float timeAccumulator;
    private bool bossCheckpointSet;

    /// <summary>Whether the player has bought the path to the boss for this run, and whether the arrow still leads to the two fires at its beginning.</summary>
    private bool isBossRevealed, isLedToFires;

    /// <summary>Whether the hero is in the labyrinth or on his way there or back.</summary>
    [NotAuthored] public bool labyrinthActive;

    /// <summary>Whether the player has started the run.</summary>
    [NotAuthored] public bool labyrinthStarted;

    /// <summary>Whether the run is ending. False again if the player buys more time.</summary>
    [NotAuthored] public bool activeLabyrinthEnded;

    /// <summary>Whether the level has been created.</summary>
    [NotAuthored] public bool setUpComplete;

    /// <summary>Whether the game is paused because the player is being offered more time.</summary>
    [NotAuthored] public bool pauseTime;

    /// <summary>Whether the run has started and isn't in its last seconds, so that the player can leave it from the menu.</summary>
    [NotAuthored] public bool canExit;

    /// <summary>The current level, starting from 1.</summary>
    [NotAuthored] public int activeLabyrinthLevel;

    /// <summary>Position at which the hero arrives. Later, the position at which he is revived.</summary>
    [NotAuthored] public Vector3 playerStartPos;

    /// <summary>Number of revivals and time extensions in this run.</summary>
    [NotAuthored] public int reviveCount, extensionCount;

    /// <summary>Seconds until the end of the run.</summary>
    [NotAuthored] public int timeLeft;
    [NotAuthored] public int treasuresLeft, rewardsLeft, walkedNodes, bossKilled;
    [NotAuthored] public int normalTreasureCount, epicTreasureCount, normalRewardCount, bigRewardCount, crateCount;

    /// <summary>Portals in the loaded world.</summary>
    [NotAuthored] public readonly List<LabyrinthPortalController> activePortalsOnMap = [];

    /// <summary>Raised when a run has been won or swept.</summary>
    public Event OnLabyrinthCompleted = new();

    /// <summary>Raised when the hero arrives, before the level is created.</summary>
    public Event OnLabyrinthActivate = new();

    /// <summary>An action that runs once, when <see cref="timeLeft"/> has reached a certain value.</summary>
    private sealed class LabyrinthEventTrigger(int triggerTime, Action onTrigger)
    {
        public readonly int triggerTime = triggerTime;
        public readonly Action onTrigger = onTrigger;
        public bool hasTriggered;
    }

    private static GameplayManager Hub => ST.GameplayManager;

    private static PlayerController playerController => Hub.player;

    private static Transform player => playerController.Transform;

    private static UIManager UI => ST.UIManager;

    private static LabyrinthHeaderController header => UI.headerController!.labyrinthHeaderController!;

    private static LayerMask climbableLayer { get; } = LayerMask.Of(Layer.Climbable);

    private LabyrinthLevelDefinition Definition => LabyrinthSettings.GetLabyrinthLevelDefinition(Environment);

    private LabyrinthEnvironment Environment => (LabyrinthEnvironment)(activeLabyrinthLevel - 1);

    private LabyrinthData.LabyrinthEnvironmentSettings Setting => GetLabyrinthData().GetEnvironmentSettings(Environment);

    public ActiveLabyrinth? GetActiveLabyrinth() => activeLabyrinth;

    public static LabyrinthData GetLabyrinthData() => Data.Single<LabyrinthData>();

    /// <summary>Counts a swept run as won. Players who sweep a level get its rewards without playing it.</summary>
    public void ExternalLabCompleteInvoke() => OnLabyrinthCompleted.Raise();

    public void AddTime(int seconds) => timeLeft += seconds;

    /// <summary>Adds a portal, and removes those of worlds that are no longer loaded.</summary>
    public void UpdateAvailablePortals(LabyrinthPortalController? portal)
    {
        activePortalsOnMap.RemoveAll(static portal => !portal.Alive());
        if (portal is not null && !activePortalsOnMap.Contains(portal))
            activePortalsOnMap.Add(portal);
    }

    public void EnableSpeedBoost() => playerController.stats.SetBonus(Stat.MovementSpeed, LabyrinthSettings.labyrinthSpeedBoostAmount, chosenBonuses);

    public void RevealBoss()
    {
        isBossRevealed = isLedToFires = true;
        var fires = activeLabyrinth!.bossCheckpointPos;
        // Attach the arrow to the boss, so that it disappears if the hero reaches him by another path.
        Hub.pointerController.AddPointer(
            activeBoss!.Transform, fires, textAbove: ST.Text("boss"), remainingDistance: Vector3.Distance(fires, activeLabyrinth.bossPosition));
    }

    protected override void Frame()
    {
        if (pauseTime || !labyrinthActive || !setUpComplete || Hub.gameMode != GameMode.Labyrinth)
            return;
        bool isCheck = Time.Now >= nextCheckTime;
        if (isCheck)
        {
            nextCheckTime = Time.Now + CheckInterval;
            PerformRaycast();
        }
        walls!.Move(player.Position);
        if (!labyrinthStarted)
            return;
        BossCheck();
        PerformWalkNodeCheck();
        CheckBossEntranceProximity();
        if (isCheck)
        {
            UpdateHeaderProgress();
            DiscoverAround(player.Position);
            // During a boss fight, also clear the mist around the boss, so that the player can see where to run.
            if (Hub.IsInBossFight())
                DiscoverAround(activeLabyrinth!.bossPosition, BossSight);
        }
        DecreaseTimeLeft();
        CheckEventTriggers();
        CheckPlayerAirborne();
    }

    private void DecreaseTimeLeft()
    {
        const int minSecondsToExit = 10;
        if (activeLabyrinthEnded || playerController.IsDead || playerController.playerReviving)
            return;
        timeAccumulator += Time.Step;
        if (timeAccumulator >= 1)
        {
            timeAccumulator--;
            timeLeft = Math.Max(0, timeLeft - 1);
        }
        canExit = timeLeft > minSecondsToExit;
        if (timeLeft > 0)
            return;
        header.SetTimeRemainingText(0);
        FinishLabyrinth(exitedCallback: null, isTimeUp: true);
    }

    private void SetupEventTriggers()
    {
        eventTriggers.Clear();
        foreach (var (time, ranged, tough, elite) in (ReadOnlySpan<(int, int, int, int)>)
            [(570, 30, 5, 0), (510, 30, 5, 0), (450, 30, 5, 0), (405, 30, 5, 0), (375, 10, 5, 0), (315, 10, 5, 5), (270, 10, 25, 0), (225, 10, 5, 0),
                (165, 10, 5, 0)])
            eventTriggers.Add(
                new(time, () => SpawnEnemyWave(isAnimated: true, isAroundPlayer: true, ranged, meleeEnemyCount: 3, tough, elite, avoidPlayerStartPos: false)));
        foreach (int time in (ReadOnlySpan<int>)[300, 240, 180, 120, 60, 30])
            eventTriggers.Add(new(time, () => TimeLeftNotification(time)));
    }

    private void CheckEventTriggers()
    {
        foreach (var trigger in eventTriggers)
        {
            if (trigger.hasTriggered || trigger.triggerTime < timeLeft)
                continue;
            trigger.hasTriggered = true;
            trigger.onTrigger();
        }
    }

    private static void TimeLeftNotification(int secondsLeft)
    {
        string text = ST.Text("labyrinth_will_end_in", ST.FormatSeconds(secondsLeft, includeWeek: false, includeSeconds: true));
        UI.ShowAnimatedNotification(text, Theme.Current.Color("orange"));
        UI.AddNotification(text, NotificationType.System);
    }

    /// <summary>Spawns enemies of the current level. Does nothing during a boss fight.</summary>
    /// <param name="isAnimated">Whether the enemies appear one after another. Such waves are skipped while there are too many enemies.</param>
    public void SpawnEnemyWave(
        bool isAnimated, bool isAroundPlayer, int rangedEnemyCount, int meleeEnemyCount, int toughEnemyCount, int eliteEnemyCount, bool avoidPlayerStartPos)
    {
        const int maxEnemies = 134;
        const float minDistance = 1, maxDistance = 26, startRadius = 10, spawnInterval = 0.05f, puffSeconds = 2.5f, clearRadius = 5;
        if (!labyrinthActive || activeLabyrinthEnded || Hub.IsInBossFight() || isAnimated && ST.EnemyManager.GetActiveEnemyCount() > maxEnemies)
            return;
        if (isAnimated)
            UI.AddNotification($"<color=red>{ST.Text("enemy_wave_incoming")}</color>", NotificationType.System);
        var enemyPositions = ST.EnemyManager.activeEnemies.ConvertAll(enemy => enemy.Transform.Position);
        int index = 0;
        foreach (var (kind, count) in (ReadOnlySpan<(EternalRiftEnemyClass, int)>)
        [
            (EternalRiftEnemyClass.NormalRanged, rangedEnemyCount), (EternalRiftEnemyClass.NormalMelee, meleeEnemyCount),
            (EternalRiftEnemyClass.Tough, toughEnemyCount), (EternalRiftEnemyClass.Elite, eliteEnemyCount),
        ])
            for (int i = 0; i < count; i++, index++)
            {
                var type = Rng.Pick(Setting.enemies[kind]);
                var position = FreePosition();
                enemyPositions.Add(position);
                if (avoidPlayerStartPos && Vector3.Distance(position, playerStartPos) < startRadius)
                    continue;
                if (!isAnimated)
                {
                    Spawn(type, position);
                    continue;
                }
                // Clear the mist. It would hide the ground, and the enemies would seem to float.
                DiscoverAround(position, clearRadius);
                ST.ContentManager.InstantiatePrefabNonAsync("EnemyAppearVfx", position)?.Destroy(puffSeconds);
                this.CallAfter(() =>
                {
                    if (labyrinthActive && !activeLabyrinthEnded)
                        Spawn(type, position);
                }, index * spawnInterval);
            }

        // An enemy that appears inside another one would be pushed on top of it. Use the nearest free position instead.
        Vector3 FreePosition()
        {
            const float searchRadius = 9;
            var position = isAroundPlayer ? GetRandomWalkablePositionAround(player.Position, minDistance, maxDistance) : GetRandomSpawnPosition();
            return IsFree(position) ? position
                : PathService.Active?.Grid?.WalkableNodes.Where(node => Vector3.Distance(node.Position, position) < searchRadius && IsFree(node.Position))
                    .MinBy(node => Vector3.Distance(node.Position, position))?.Position ?? position;
        }

        bool IsFree(Vector3 position)
        {
            const float minSpacing = 1.8f;
            return !enemyPositions.Exists(other => Vector3.Distance(other, position) < minSpacing);
        }

        void Spawn(EnemyType type, Vector3 position) => ST.EnemyManager.InstantiateEnemy(
            type, position, Quaternion.Identity, ST.WorldManager.world, (int)Rng.Between(Definition.enemyLevelRange.X, Definition.enemyLevelRange.Y));
    }

    public Vector3 GetRandomSpawnPosition() => cachedRandomPositions.Count > 0 ? Rng.Pick(cachedRandomPositions) : playerStartPos;

    public Vector3 GetRandomWalkablePositionAround(Vector3 origin, float minDistanceFromOrigin, float maxDistanceFromOrigin)
    {
        if (cachedRandomPositions.Count == 0)
        {
            Log.Warning("No cached positions available. Returning the origin.");
            return origin;
        }
        for (int i = 0; i < cachedRandomPositions.Count; i++)
        {
            var position = Rng.Pick(cachedRandomPositions);
            float distance = Vector3.Distance(position, origin);
            if (distance >= minDistanceFromOrigin && distance <= maxDistanceFromOrigin)
                return position;
        }
        return Rng.Pick(cachedRandomPositions);
    }

    private void SpawnBoss()
    {
        var position = activeLabyrinth!.bossPosition;
        activeBoss = (EnemyBoss)ST.EnemyManager.InstantiateEnemy(
            Setting.enemies[EternalRiftEnemyClass.Boss][0], position,
            Rotations.Look((playerStartPos - position).Flat()), ST.WorldManager.world, Definition.bossLevel);
        if (!ST.SaveManager.playerProgressData.labyrinthData.completedLevels.ContainsKey(activeLabyrinthLevel))
            activeBoss.ProlongFirstFight();
        activeBoss.OnDeath += OnBossDeath;
    }

    private void BossCheck()
    {
        if (activeBoss.OrNull() is not { IsDead: false } boss)
            return;
        // If the player has bought the path to the boss, the arrow now leads from the fires to the boss, until the hero sees him.
        if (isLedToFires && Vector3.Distance(player.Position, activeLabyrinth!.bossCheckpointPos) < PointerController.ReachedAt)
        {
            isLedToFires = false;
            Hub.pointerController.AddPointer(boss.Transform, textAbove: ST.Text("boss"));
        }
        if (Vector3.Distance(boss.Transform.Position, player.Position) < BossSight)
        {
            boss.HideByDistance(false);
            Hub.pointerController.RemovePointer(boss.Transform);
        }
        // Don't reset the boss while the hero is on the platform. Since the boss moves around, the edge of the platform can be farther from him than
        // `BossSight`.
        else if (!activeLabyrinth!.IsOnPlatform(player.Position))
            boss.ResetBoss(dead: false);
    }

    private void OnBossDeath()
    {
        activeBoss!.OnDeath -= OnBossDeath;
        bossKilled++;
        RecordVictory();
        string text = ST.Text("boss_defeated_game_mode");
        UI.AddNotification($"<color=green>{text}</color>", NotificationType.System);
        UI.AddNotification(ST.Text("search_on_or_leave"), NotificationType.System);
        UI.ShowAnimatedNotification(text, ST.Good);
        this.CallAfter(OpenWayHome, WayHomeDelay);
    }

    /// <summary>Opens the portal home behind the defeated boss, as seen from the camera.</summary>
    private void OpenWayHome()
    {
        const float portalDistance = 5.5f;
        if (activeLabyrinthEnded || activeLabyrinth is not { } level)
            return;
        Hub.LootAllItemsOnGround();
        var away = (GameCamera.World.OrNull()?.Transform.Forward ?? Vector3.UnitZ).Flat().Unit();
        ST.ContentManager.InstantiatePrefabNonAsync("LabyrinthWayHome", level.OnTop(level.bossPosition + away * portalDistance), Rotations.Look(-away))
            ?.Transform.TweenScale(1, 0.6).From(0).Ease(Ease.OutBack);
    }

    /// <summary>When the hero comes near the two fires, sets his checkpoint there.</summary>
    private void CheckBossEntranceProximity()
    {
        const float checkpointRadius = 10;
        if (bossCheckpointSet || activeLabyrinthEnded || Vector3.Distance(player.Position, activeLabyrinth!.bossCheckpointPos) >= checkpointRadius)
            return;
        bossCheckpointSet = true;
        playerStartPos = activeLabyrinth.bossCheckpointPos;
        UseUpBoosts();
    }

    /// <summary>Removes the boosts from the save, because they have served their purpose. Otherwise the next run would get them again.</summary>
    private static void UseUpBoosts()
    {
        ST.SaveManager.playerProgressData.labyrinthData.boosts.Clear();
        ST.SaveManager.SaveAll_Local(isForced: true);
    }

    private static LabyrinthTile? TileOf(in Hit hit) => hit.Collider.Transform.Parent?.Get<LabyrinthTile>();

    /// <summary>Finds the blocks that hide the hero, and lets <see cref="LabyrinthWalls"/> lower all walls that are in the way.</summary>
    private void PerformRaycast()
    {
        const float castRadius = 1, castShare = 0.9f;
        if (GameCamera.World.OrNull() is not { } camera)
            return;
        hiddenTiles.Clear();
        Vector3 eye = camera.Transform.Position, toHero = player.Position - eye;
        float distance = toHero.Length();
        int count = Physics.SphereCastAll(eye, castRadius, toHero, raycastHits, distance * castShare, climbableLayer);
        for (int i = 0; i < count; i++)
            if (TileOf(raycastHits[i]) is { } tile && Vector3.Distance(raycastHits[i].Point, eye) < distance)
                hiddenTiles.Add(tile);
        walls!.Look(camera.Transform, player.Position, playerController.currentState == playerController.Climbing, hiddenTiles);
    }

    /// <summary>Clears the mist around a position, and between this position and the camera.</summary>
    private void DiscoverAround(Vector3 position, float sight = 13)
    {
        DiscoverWonders(position);
        // Vertical distances count less, so that walls are revealed as a whole.
        var flatten = new Vector3(1, 0.4f, 1);
        var toEye = ((GameCamera.World.OrNull()?.Transform.Position ?? position) - position) * flatten;
        float length = MathF.Max(1, toEye.LengthSquared());
        for (int i = undiscovered.Count - 1; i >= 0; i--)
        {
            var tile = undiscovered[i];
            var from = (tile.Transform.Position - position) * flatten;
            if (Vector3.DistanceSquared(from, toEye * Maths.Clamp01(Vector3.Dot(from, toEye) / length)) > sight * sight)
                continue;
            tile.Discover();
            undiscovered[i] = undiscovered[^1];
            undiscovered.RemoveAt(undiscovered.Count - 1);
        }
    }

    private void PerformWalkNodeCheck()
    {
        const float rayHeight = 2, rayLength = 10;
        if (walkedNodes >= activeLabyrinth!.maxWalkableNodes
            || !Physics.RayCast(player.Position + new Vector3(0, rayHeight, 0), -Vector3.UnitY, out var hit, rayLength, climbableLayer)
            || TileOf(hit) is not { isMarkedAsWalkedBefore: false } tile)
            return;
        walkedNodes++;
        tile.MarkWalked(player.Rotation);
    }

    private void OnTreasureChestOpened(TreasureChestGroundPickUpController chest) => treasuresLeft = Math.Max(0, treasuresLeft - 1);

    private void OnLabyrinthCurrencyRewardLoot(ItemDropController drop)
    {
        if (spawnedRewards.Remove(drop))
            rewardsLeft--;
    }
}
