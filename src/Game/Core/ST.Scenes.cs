using System.Diagnostics;
using System.Globalization;

namespace Game;

public static partial class ST
{
    private const string emptySceneName = "EmptyScene";
    private static readonly Stopwatch stopwatch = new();
    private static readonly List<double> loadTimes = [];

    public enum AssetLoadType
    {
        EternalRift = 0,
        Labyrinth = 1,
        ClanRaid = 2,
        BossTower = 3,
        ProvingGrounds = 4,
    }

    public enum AssetLoadOperation
    {
        Load = 0,
        Unload = 1,
    }

    /// <summary>Assets of a game mode that must be loaded or released when the scene changes.</summary>
    public readonly record struct AssetLoad(AssetLoadType type, AssetLoadOperation operation, List<EnemyType>? enemiesToLoad = null);

    /// <summary>Whether the scene is being changed. Spawners, pathfinding and the map are paused during that time.</summary>
    public static bool IsSceneTransitioning { get; private set; }

    /// <summary>Raised when the old scene and the templates of the old game mode have been released, before the next scene is loaded.</summary>
    public static Event OnSceneTransition = new();

    public static Event OnSceneTransitionComplete = new();

    /// <summary>
    /// Changes the scene. An empty scene is loaded in between, so that the old content is released before the new content is loaded. Only one change can run at
    /// a time. Start the next one from <paramref name="onLoaded"/> or later.
    /// </summary>
    /// <param name="isExitingGameMode">Whether the hero returns from a game mode to the open world.</param>
    /// <exception cref="InvalidOperationException">The scene doesn't exist or can't be loaded. If it doesn't exist, nothing changes.</exception>
    public static async Task LoadSceneAsync(string sceneName, Action? onLoaded, AssetLoad? assetLoad = null, bool isExitingGameMode = false)
    {
        try
        {
            if (!Scene.Exists(sceneName))
                throw new InvalidOperationException($"There is no scene {sceneName}.");
            Log.Info("[timecheck] Time check for loading started");
            stopwatch.Restart();
            ST.GameplayManager.OrNull()?.CollectAll();
            IsSceneTransitioning = true;
            ST.AudioManager.OrNull()?.UnloadAllAudio();
            SetHeroIsSolid(false);
            await Load(emptySceneName);
            await OnEmptySceneLoaded(isExitingGameMode, assetLoad);
            OnSceneTransition.Raise();
            await Load(sceneName);
            await Later.LastStage();
            IsSceneTransitioning = false;
            OnSceneChangeEnd();
            onLoaded?.Invoke();
            OnSceneTransitionComplete.Raise();
            Log.Info(DescribeLoad());
        }
        catch (Exception e)
        {
            // The old scene must continue. Otherwise spawners and pathfinding would stay paused.
            IsSceneTransitioning = false;
            SetHeroIsSolid(true);
            Log.Error("Failed to load scene: " + e.Message);
            throw;
        }
    }

    private static async Task Load(string scene)
    {
        if (!await Scene.Load(scene))
            throw new InvalidOperationException($"The scene {scene} can't be loaded.");
    }

    private static void SetHeroIsSolid(bool isSolid)
    {
        if (Hero is not { } hero || !hero.rb.Alive())
            return;
        if (!isSolid)
            hero.SwitchState(hero.Standing);
        hero.HoldBody(nameof(LoadSceneAsync), !isSolid);
        hero.rb.DetectsCollisions = isSolid;
    }

    private static async Task OnEmptySceneLoaded(bool isExitingGameMode, AssetLoad? assetLoad)
    {
        var hub = ST.GameplayManager.OrNull();
        var world = ST.WorldManager.OrNull();
        var enemies = ST.EnemyManager.OrNull();
        bool isInOpenWorld = hub?.gameMode == GameMode.OpenWorld;
        if (isInOpenWorld)
            world?.OnOpenWorldEmptySceneLoaded();
        if (isExitingGameMode || isInOpenWorld)
        {
            enemies?.UnloadAllEnemyPrefabs();
            if (world is not null)
                await world.LoadWorldEnemyPrefabs();
        }
        if (assetLoad is not { } assets)
            return;
        if (hub is not null)
            await SwapModeTemplates(hub, assets);
        if (enemies is not null && assets.enemiesToLoad is { Count: > 0 } types)
            await enemies.LoadEnemyPrefabList(types);
    }

    /// <summary>Loads or releases the templates of the current game mode. When the hero leaves a mode, that mode is still the current one.</summary>
    private static Task SwapModeTemplates(GameplayManager hub, AssetLoad assets)
    {
        if (hub.ActiveMode is not { } mode || mode.Assets != assets.type)
            return Task.CompletedTask;
        if (assets.operation == AssetLoadOperation.Load)
            return mode.LoadTemplates();
        mode.UnloadTemplates();
        return Task.CompletedTask;
    }

    private static void OnSceneChangeEnd()
    {
        if (ST.GameplayManager.OrNull() is not { } hub)
            return;
        hub.ForceUpdateGraph();
        if (hub.gameMode == GameMode.OpenWorld)
        {
            if (hub.player.Alive())
                hub.regionController.OrNull()?.OnOpenWorldSceneLoaded();
            ST.QuestManager.OrNull()?.OnOpenWorldSceneLoaded();
        }
        SetHeroIsSolid(true);
    }

    private static string DescribeLoad()
    {
        double milliseconds = stopwatch.Elapsed.TotalMilliseconds;
        string comparison = loadTimes.Count == 0
            ? ""
            : $"which is {Difference(loadTimes[0])} than the first load, and {Difference(loadTimes[^1])} than the previous load.";
        loadTimes.Add(milliseconds);
        return string.Create(CultureInfo.InvariantCulture, $"[timecheck] scene loaded in {milliseconds:F2} ms, {comparison}");

        string Difference(double before)
        {
            double percent = (milliseconds - before) / before * 100;
            return string.Create(CultureInfo.InvariantCulture, $"{percent:F1}% {(percent >= 0 ? "longer" : "shorter")}");
        }
    }
}
