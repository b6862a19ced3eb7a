namespace Game;

/// <summary>The root of the loaded world, its enemy types and its spawners.</summary>
public partial class WorldManager : Component
{
    /// <summary>Everything that belongs to the loaded scene hangs below it. It goes with the scene, and the next one has its own.</summary>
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

    public List<Spawner> CurrentSpawners() => activeWorldSpawners;

    /// <summary>The old world is gone, the new one not yet there.</summary>
    public void OnOpenWorldEmptySceneLoaded() => activeWorldSpawners.Clear();

    /// <summary>Makes all types of the present world ready.</summary>
    public Task LoadWorldEnemyPrefabs() =>
        ST.EnemyManager.LoadEnemyPrefabList(worldTiedEnemies.enemiesTiedToWorld[ST.GameplayManager.GetWorldLevel()]);
}
