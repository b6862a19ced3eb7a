namespace Game;

/// <summary>Stores the root object of the loaded world, its spawners, and the enemy types of each world.</summary>
public class WorldManager : Component
{
    /// <summary>
    /// Parent of all objects that belong to the loaded scene, or null before the first world has been created. It is destroyed together with its scene and
    /// created again on the next use.
    /// </summary>
    [NotAuthored]
    public Transform? world
    {
        get => field is null || field.Alive() ? field : field = SceneObject.Create("World").Transform;
        set;
    }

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

    internal void RemoveSpawner(Spawner spawner) => activeWorldSpawners.Remove(spawner);

    /// <summary>Not used by the game.</summary>
    public List<Spawner> CurrentSpawners() => activeWorldSpawners;

    /// <summary>Called after the old world has been unloaded and before the new one is loaded.</summary>
    public void OnOpenWorldEmptySceneLoaded() => activeWorldSpawners.Clear();

    /// <summary>Loads the templates of all enemies in the current world.</summary>
    public Task LoadWorldEnemyPrefabs() =>
        ST.EnemyManager.LoadEnemyPrefabList(worldTiedEnemies.enemiesTiedToWorld[ST.GameplayManager.GetWorldLevel()]);
}
