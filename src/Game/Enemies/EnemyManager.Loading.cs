namespace Game;

// Loads the templates of enemies for a world or game mode, and unloads them afterward.
public partial class EnemyManager
{
    private static readonly EnemyType[] neverUnloadEnemyTypes = [EnemyType.LootGoblin];

    private readonly Dictionary<EnemyType, Enemy> loadedEnemyPrefabs = [];
    private readonly Dictionary<EnemyType, Loading<SceneObject>> handles = [];
    private readonly Dictionary<EnemyType, TaskCompletionSource<bool>> loadingEnemyPrefabsTasks = [];

    private async Task LoadPermanentTypes()
    {
        foreach (var type in neverUnloadEnemyTypes)
            await LoadEnemyPrefab(type);
    }

    /// <summary>Loads the template of an enemy type and of the types that it summons. Call this before <see cref="InstantiateEnemy"/>.</summary>
    public async Task LoadEnemyPrefab(EnemyType type)
    {
        if (loadedEnemyPrefabs.ContainsKey(type))
            return;
        if (loadingEnemyPrefabsTasks.TryGetValue(type, out var running))
        {
            await running.Task;
            return;
        }
        var source = loadingEnemyPrefabsTasks[type] = new();
        try
        {
            source.SetResult(await Load(type));
        }
        catch (Exception e)
        {
            Log.Exception(e, $"Loading {type} failed");
            source.SetException(e);
            throw;
        }
        finally
        {
            loadingEnemyPrefabsTasks.Remove(type);
        }
    }

    private async Task<bool> Load(EnemyType type)
    {
        if (!enemyPrefabs.addressableEnemies.TryGetValue(type, out var reference) || !Templates.Exists(reference.Key))
        {
            Log.Error($"There is no template for the enemy {type}.");
            return false;
        }
        var handle = Loader.Template(reference.Key);
        if ((await handle)?.Get<Enemy>() is not { } template)
        {
            Log.Error($"The template {reference.Key} has no Enemy component.");
            return false;
        }
        loadedEnemyPrefabs[type] = template;
        handles[type] = handle;
        if (template.GetTiedEnemyTypes() is { } minions)
            await LoadEnemyPrefabList(minions);
        return true;
    }

    public Task LoadEnemyPrefabList(List<EnemyType> types) => Task.WhenAll(types.Select(LoadEnemyPrefab));

    /// <summary>Removes all enemies and unloads their templates, except those of <see cref="neverUnloadEnemyTypes"/>.</summary>
    public void UnloadAllEnemyPrefabs()
    {
        Clear();
        foreach (var type in loadedEnemyPrefabs.Keys.ToList())
            UnloadEnemyType(type);
    }

    public void UnloadEnemyType(EnemyType type)
    {
        if (neverUnloadEnemyTypes.Contains(type) || !loadedEnemyPrefabs.Remove(type))
            return;
        handles.Remove(type, out var handle);
        handle?.Release();
    }
}
