using System.Numerics;
using static Game.GameProgressConfig;

namespace Game;

// The start of a run, until the player is ready.
public partial class LabyrinthController
{
    private const float TileSize = 4;
    private const int GridSize = 59, FloorCount = 6, WalkSteps = 250;

    private readonly List<LabyrinthTile> tilePrefabs = [];
    private LabyrinthSceneReferences sceneReferences = null!;
    private SceneObject? loadingBlocker;

    public Task LoadLabyrinthPrefabs()
    {
        tilePrefabs.Clear();
        tilePrefabs.AddRange(Setting.tilePrefabsRefs.Select(static tile => Templates.Get(tile.Key)?.Get<LabyrinthTile>()).OfType<LabyrinthTile>());
        return Task.CompletedTask;
    }

    public void UnloadLabyrinthPrefabs() => tilePrefabs.Clear();

    public List<EnemyType> GetAllEnemiesForLevel(LabyrinthEnvironment environment) =>
        [.. GetLabyrinthData().GetEnvironmentSettings(environment).enemies.Values.SelectMany(static types => types), EnemyType.EternalRiftCrate];

    /// <summary>Locks the hero and protects him from damage, or releases him.</summary>
    public void SetPlayerState(bool isLocked)
    {
        if (isLocked)
            playerController.Suspend(this);
        else
            playerController.Release(this);
    }

    /// <summary>Creates the level while the loading screen is visible. Returns false if that fails.</summary>
    public async Task<bool> StartLabyrinth()
    {
        loadingBlocker = UI.ShowGenericLoading("");
        OnLabyrinthActivate.Raise();
        playerController.HoldBody(this, true);
        activeLabyrinthEnded = setUpComplete = false;
        Subscribe();
        header.SetLevelInfoText(activeLabyrinthLevel);
        SetupEventTriggers();
        ST.AudioManager.StopMusic();
        affixes = LabyrinthSettings.GetAffixesForLevel(activeLabyrinthLevel - 1);
        try
        {
            // Do the work in several frames. Otherwise the loading screen would freeze.
            await Later.Frame();
            sceneReferences = Scene.FindFirst<LabyrinthSceneReferences>() ?? throw new InvalidOperationException("The scene has no LabyrinthSceneReferences.");
            activeLabyrinth = new(TileSize, GridSize, GridSize, FloorCount, Environment, WalkSteps);
            playerStartPos = activeLabyrinth.playerStartPos;
            // At the hero's old position, the labyrinth may have a deadly abyss. Move him before it kills him.
            playerController.rb.Position = LandingPosition;
            SetUpSkyboxAndFog();
            await Later.Frame();
            await BuildTiles();
            await Later.Frame();
            FillRewardsAndTreasures();
            PlaceClimbingGear();
            await Later.Frame();
            UpdateGraph();
            await Later.Frame();
            SampleAndCacheRandomPositionsOnSurface();
        }
        catch (Exception e)
        {
            Log.Error(e.ToString());
            return false;
        }
        setUpComplete = true;
        timeLeft = LabyrinthSettings.labyrinthDuration;
        header.Object.Active = true;
        UpdateHeaderProgress();
        SpawnEnemyWave(
            isAnimated: false, isAroundPlayer: false, rangedEnemyCount: 60, meleeEnemyCount: 5, toughEnemyCount: 40, eliteEnemyCount: 8,
            avoidPlayerStartPos: true);
        SpawnBoss();
        this.CallAfter(LabOnboard, 1.5f);
        Hub.collectionRecorder.StartRecording();
        return true;
    }

    private void Unsubscribe()
    {
        Hub.OnTreasureChestOpened -= OnTreasureChestOpened;
        Hub.OnLabyrinthCurrencyRewardLoot -= OnLabyrinthCurrencyRewardLoot;
    }

    private void Subscribe()
    {
        Hub.OnTreasureChestOpened += OnTreasureChestOpened;
        Hub.OnLabyrinthCurrencyRewardLoot += OnLabyrinthCurrencyRewardLoot;
    }

    private void SetUpSkyboxAndFog()
    {
        var ground = sceneReferences.staticGroup.Get<Terrain>()!;
        ground.Repaint(ground.Land, Land.Parse(Setting.land));
        // Draw a seal on the ground where the boss waits.
        var boss = activeLabyrinth!.bossPosition;
        ground.Laid = new(boss.X, boss.Z, 14, 1.6f);
        if (Setting.environmentVfx.IsValid)
            Templates.Get(Setting.environmentVfx.Key)!.Instantiate(sceneReferences.vfxGroup);
    }

    private async Task BuildTiles()
    {
        const int tilesPerFrame = 120;
        const float clearRadius = 17;
        var group = sceneReferences.staticGroup.Transform;
        var level = activeLabyrinth!;
        walls = new(level);
        sceneReferences.staticGroup.Get<Terrain>()!.IsHidden = walls.Hides;
        int count = 0;
        foreach (var (cell, (low, high)) in level.columns)
            for (int floor = low; floor <= high; floor++)
            {
                var tile = Rng.Pick(tilePrefabs).Object.Instantiate(level.PointOf(cell, floor), Rotations.Yaw(90 * Rng.Index(4)), group).Get<LabyrinthTile>()!;
                if (floor < high)
                    tile.HideTopPart();
                // Keep the seal around the boss free of objects.
                if (Vector3.Distance(tile.Transform.Position, level.bossPosition) < clearRadius)
                    tile.Clear();
                tile.Veil();
                undiscovered.Add(tile);
                walls.Add(tile);
                if (++count % tilesPerFrame == 0)
                    await Later.Frame();
            }
        sceneReferences.staticGroup.Refresh();
        PlaceLandmarks();
        PlaceWonders();
        PlaceFarBlocks();
        DiscoverAround(playerStartPos);
    }

    /// <summary>Places climbing gear next to the hero if he can't climb yet. Otherwise he couldn't reach the boss.</summary>
    private void PlaceClimbingGear()
    {
        const float gearOffset = 1.3f;
        if (!PlayerController.canClimb)
            Templates.Get("ClimbingGearFind")!.Instantiate(parent: sceneReferences.Transform).Transform.Position =
                playerStartPos + new Vector3(gearOffset, 0, gearOffset);
    }

    private void FillRewardsAndTreasures()
    {
        var level = activeLabyrinth!;
        bossKilled = normalTreasureCount = epicTreasureCount = normalRewardCount = bigRewardCount = crateCount = 0;
        foreach (var cell in level.treasureChestPositions)
        {
            bool hasRoomForNormal = normalTreasureCount < LabyrinthSettings.maxNormalTreasures,
                hasRoomForEpic = epicTreasureCount < LabyrinthSettings.maxEpicTreasures;
            if (!hasRoomForNormal && !hasRoomForEpic && bigRewardCount >= LabyrinthSettings.maxBigRewards)
                break;
            var position = level.OnTop(cell);
            if (Rng.Value >= LabyrinthSettings.labyrinthTreasureAppearChance)
            {
                if (bigRewardCount < LabyrinthSettings.maxBigRewards && PlaceReward(isBig: true, position))
                    bigRewardCount++;
                continue;
            }
            bool isEpic = Rng.Value < LabyrinthSettings.labyrinthTreasureUpgradeToEpicChance && hasRoomForEpic;
            if (!isEpic && !hasRoomForNormal)
                continue;
            Hub.SummonTreasureChestOnGround(position, isEpic);
            (epicTreasureCount, normalTreasureCount) = isEpic ? (epicTreasureCount + 1, normalTreasureCount) : (epicTreasureCount, normalTreasureCount + 1);
        }
        foreach (var cell in level.rewardPositions)
        {
            if (normalRewardCount >= LabyrinthSettings.maxNormalRewards)
                break;
            if (PlaceReward(isBig: false, level.OnTop(cell)))
                normalRewardCount++;
        }
        treasuresLeft = normalTreasureCount + epicTreasureCount;
        rewardsLeft = normalRewardCount + bigRewardCount;
    }

    /// <summary>
    /// Draws a random reward. If there is one, places it and returns true. Otherwise places a crate, unless there are enough of them, and returns false.
    /// </summary>
    private bool PlaceReward(bool isBig, Vector3 position)
    {
        const float dropHeight = 1.5f;
        if (LabyrinthSettings.GetLabyrinthReward(isBig, activeLabyrinthLevel, Rng.Value) is { } reward)
        {
            var drop = Hub.SpawnCurrency(reward.currencyType, reward.amount, position + new Vector3(0, dropHeight, 0), exactPos: true);
            drop.mustBeReached = true;
            spawnedRewards.Add(drop);
            return true;
        }
        if (crateCount < LabyrinthSettings.maxCrates)
        {
            crateCount++;
            ST.EnemyManager.InstantiateEnemy(EnemyType.EternalRiftCrate, position, Quaternion.Identity, parent: null, 1);
        }
        return false;
    }

    private static void UpdateGraph()
    {
        const int extraNodes = 90;
        if (PathService.Active is not { Grid: { } grid } paths)
            return;
        grid.NodeSize = TileSize / 2;
        grid.Center = new(TileSize * GridSize / 2, 0, TileSize * GridSize / 2);
        grid.Columns = grid.Rows = GridSize * 2 + extraNodes;
        paths.Scan();
    }

    private void SampleAndCacheRandomPositionsOnSurface()
    {
        const int sampleCount = 1000;
        const float maxOffset = 0.75f;
        cachedRandomPositions.Clear();
        if (PathService.Active?.Grid?.WalkableNodes is not { Count: > 0 } nodes)
            return;
        for (int i = 0; i < sampleCount; i++)
            cachedRandomPositions.Add(Rng.Pick(nodes).Position + new Vector3(Rng.Between(-maxOffset, maxOffset), 0, Rng.Between(-maxOffset, maxOffset)));
    }

    private void LabOnboard()
    {
        loadingBlocker.OrNull()?.Destroy();
        UI.UIPlayMode();
        var screen = Show<LabyrinthStartingUiController>("LabyrinthStartingUi");
        ModeStart.Appear(screen.canvasGroup, Title, activeLabyrinthLevel, screen.readyButton, () => GetReady(screen));
    }

    private static T Show<T>(string template) where T : Component =>
        ST.ContentManager.InstantiatePrefabNonAsync(template, parent: UI.OverlayCanvasRect)!.Get<T>()!;

    private void GetReady(LabyrinthStartingUiController screen)
    {
        screen.speedBoost.Begin();
        screen.revealBoss.Begin();
        ST.SaveManager.playerProgressData.UseLimit(LimitedUseageContent.Labyrinth);
        ST.SaveManager.ForcedRemoteAndLocalSave();
        affixes?.ForEach(Hub.affixController.StartAffix);
        ST.AudioManager.PlayMusic(Music);
        PlayerStartedLabyrinth();
    }

    private void PlayerStartedLabyrinth()
    {
        ReleaseHero();
        labyrinthStarted = canExit = true;
        this.CallAfter(
            () => UI.ShowAnimatedNotification(ST.Text("labyrinth_started", ST.FormatToMinutes(LabyrinthSettings.labyrinthDuration)), ST.Good), 1);
    }

    private void ReleaseHero()
    {
        SetPlayerState(false);
        playerController.EnableResImmunity();
    }
}
