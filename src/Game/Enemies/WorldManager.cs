namespace Game;

/// <summary>The root of the loaded world, its enemy types and its spawners.</summary>
public partial class WorldManager : Component
{
    /// <summary>Everything that belongs to the loaded world hangs below it.</summary>
    public Transform? world;

    [NotAuthored] public WorldEnemyConfig worldTiedEnemies = null!;

    [NotAuthored] public readonly List<Spawner> activeWorldSpawners = [];

    protected override void Created()
    {
        RootManager.worldManager = this;
        worldTiedEnemies = Data.Single<WorldEnemyConfig>();
    }

    public void AddSpawner(Spawner spawner)
    {
        if (!spawner.ignoreSaveData)
            activeWorldSpawners.Add(spawner);
    }

    public List<Spawner> CurrentSpawners() => activeWorldSpawners;

    /// <summary>The old world is gone, the new one not yet there.</summary>
    public void OnOpenWorldEmptySceneLoaded() => activeWorldSpawners.Clear();

    /// <summary>Makes all types of the present world ready.</summary>
    public async Task LoadWorldEnemyPrefabs()
    {
        int world = ST.GameplayManager.GetWorldLevel();
        ST.CustomDebugLog($"Loading the enemies of world {world}");
        await ST.EnemyManager.LoadEnemyPrefabList(worldTiedEnemies.enemiesTiedToWorld[world]);
    }
}
