using System.Numerics;

namespace Game;

/// <summary>Templates for the visual effects, projectiles and followers of a mastery's talents. The file is named after the mastery.</summary>
[DataFolder("masterytemplates")]
public sealed class MasteryTemplates : DataAsset
{
    public List<TemplateReference> prefabs = [];

    /// <summary>
    /// Maps a key that talents use to a template with another key. Needed if the key itself belongs to a different template, such as an enemy's.
    /// </summary>
    public Dictionary<string, TemplateReference> renamed = [];

    public IEnumerable<(string Key, TemplateReference Template)> All =>
        [.. prefabs.Select(static template => (template.Key, template)), .. renamed.Select(static pair => (pair.Key, pair.Value))];
}

// Loads the templates of talents. Only those of the last two masteries are kept.
public partial class MasteryManager
{
    private const int MaxLoadedMasteries = 2;

    /// <summary>Seconds until a mastery's templates are unloaded. The last attacks of its talents may still need them.</summary>
    private const float UnloadDelay = 15;

    private readonly Dictionary<string, Loading<SceneObject>> templateLoads = [];

    /// <summary>
    /// Loads a mastery's templates, and pauses the game until they are loaded. Does nothing if they are loaded or if templates are already being loaded.
    /// </summary>
    public async Task LoadMasteryIfNecessary(WeaponMasteryType type)
    {
        if (loadingMastery || masteryCacheQueue.Contains(type))
            return;
        loadingMastery = true;
        var window = ST.UIManager.genericBlockerWindowPrefab.Alive() ? ST.UIManager.ShowGenericLoading() : null;
        Time.Stopped.Set(this, true);
        try
        {
            await LoadMasteryPrefabs(type);
            // The player may have equipped another weapon in the meantime.
            while (this.Alive() && type != activeMasteryCache)
            {
                type = activeMasteryCache;
                if (!masteryCacheQueue.Contains(type))
                    await LoadMasteryPrefabs(type);
            }
        }
        finally
        {
            loadingMastery = false;
            Time.Stopped.Set(this, false);
            if (window.Alive())
                window.Destroy();
        }
    }

    /// <summary>Loads the missing templates of a mastery. If two masteries are already loaded, the one that was loaded first will be unloaded.</summary>
    public async Task LoadMasteryPrefabs(WeaponMasteryType type)
    {
        if (Data.Find<MasteryTemplates>(type.ToString()) is not { } templates)
        {
            Log.Error($"[Mastery Manager] There are no templates for {type}.");
            return;
        }
        if (masteryCacheQueue.Count >= MaxLoadedMasteries)
        {
            var oldest = masteryCacheQueue.Dequeue();
            this.CallAfter(() => UnloadMasteryPrefabs(oldest), UnloadDelay);
        }
        await Task.WhenAll(templates.All.Where(entry => !loadedMasteryPrefabs.ContainsKey(entry.Key)).Select(entry => Load(entry.Key, entry.Template)));
        masteryCacheQueue.Enqueue(type);

        async Task Load(string key, TemplateReference reference)
        {
            if (!reference.IsValid)
            {
                Log.Error($"[Mastery Manager] The talent template {reference.Key} doesn't exist.");
                return;
            }
            var load = reference.Load();
            if (await load is { } template)
            {
                // Minions and beasts are actors, which don't fade.
                if (template.Get<QVFollower>() is null)
                    template.GetOrAdd<StepsBack>();
                loadedMasteryPrefabs[key] = template;
                templateLoads[key] = load;
            }
        }
    }

    /// <summary>Unloads a mastery's templates, except those that a loaded mastery uses. The mastery itself may have been loaded again.</summary>
    public void UnloadMasteryPrefabs(WeaponMasteryType type)
    {
        if (Data.Find<MasteryTemplates>(type.ToString()) is not { } unwanted)
            return;
        foreach (var (key, _) in unwanted.All)
            if (loadedMasteryPrefabs.ContainsKey(key) && !masteryCacheQueue.Any(loaded => Uses(loaded, key)))
            {
                loadedMasteryPrefabs.Remove(key);
                if (templateLoads.Remove(key, out var load))
                    load.Release();
            }
    }

    /// <summary>Creates an instance of a talent's template, or logs an error and returns null if the template isn't loaded.</summary>
    /// <param name="rotation">Null: the rotation of the template.</param>
    public SceneObject? InstantiateTalentPrefab(string key, Vector3 position, Quaternion? rotation = null, Transform? parent = null) =>
        GetTalentPrefab(key)?.Instantiate(position, rotation, parent);

    public SceneObject? GetTalentPrefab(string key)
    {
        if (loadedMasteryPrefabs.TryGetValue(key, out var template))
            return template;
        Log.Error($"[Mastery Manager] The talent template {key} isn't loaded.");
        return null;
    }

    private static bool Uses(WeaponMasteryType type, string key) =>
        Data.Find<MasteryTemplates>(type.ToString())?.All.Any(entry => entry.Key == key) == true;
}
