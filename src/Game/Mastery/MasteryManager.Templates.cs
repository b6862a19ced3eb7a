using System.Numerics;

namespace Game;

/// <summary>The templates that the talents of a mastery show. The file has the mastery's name.</summary>
[DataFolder("masterytemplates")]
public sealed class MasteryTemplates : DataAsset
{
    public List<TemplateReference> prefabs = [];

    /// <summary>Where an enemy or anything else has the talent's key already: that key, and the template that talents mean by it.</summary>
    public Dictionary<string, TemplateReference> renamed = [];

    public IEnumerable<(string Key, TemplateReference Template)> All =>
        [.. prefabs.Select(static template => (template.Key, template)), .. renamed.Select(static pair => (pair.Key, pair.Value))];
}

// Only the last two masteries' templates are held.
public partial class MasteryManager
{
    private const int MostLoaded = 2;

    /// <summary>Seconds for which a mastery's templates are kept after a change of weapon: the last blows of its talents still need them.</summary>
    private const float LastBlows = 15;

    private readonly Dictionary<string, Loading<SceneObject>> templateLoads = [];

    /// <summary>Loads what a mastery's talents show, behind the loading window, unless it is there or another load runs.</summary>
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
            // The weapon may have been changed again meanwhile.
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

    /// <summary>Loads the templates that are missing; the mastery that was loaded first makes room.</summary>
    public async Task LoadMasteryPrefabs(WeaponMasteryType type)
    {
        if (Data.Find<MasteryTemplates>(type.ToString()) is not { } wanted)
        {
            Log.Error($"[Mastery Manager] No templates are authored for {type}.");
            return;
        }
        if (masteryCacheQueue.Count >= MostLoaded)
        {
            var oldest = masteryCacheQueue.Dequeue();
            this.CallAfter(() => UnloadMasteryPrefabs(oldest), LastBlows);
        }
        await Task.WhenAll(wanted.All.Where(wish => !loadedMasteryPrefabs.ContainsKey(wish.Key)).Select(wish => Load(wish.Key, wish.Template)));
        masteryCacheQueue.Enqueue(type);

        async Task Load(string key, TemplateReference reference)
        {
            if (!reference.IsValid)
            {
                Log.Error($"[Mastery Manager] The talent template {reference.Key} does not exist.");
                return;
            }
            var load = reference.Load();
            if (await load is { } template)
                (loadedMasteryPrefabs[key], templateLoads[key]) = (template, load);
        }
    }

    /// <summary>Lets go of a mastery's templates, except those that a loaded one uses: another, or itself by now.</summary>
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

    /// <summary>A copy of a loaded template: a talent's effect, projectile or helper. None when it is not loaded.</summary>
    /// <param name="rotation">None: the template's own.</param>
    public SceneObject? InstantiateTalentPrefab(string key, Vector3 position, Quaternion? rotation = null, Transform? parent = null) =>
        GetTalentPrefab(key)?.Instantiate(position, rotation, parent);

    public SceneObject? GetTalentPrefab(string key)
    {
        if (loadedMasteryPrefabs.TryGetValue(key, out var template))
            return template;
        Log.Error($"[Mastery Manager] No talent template {key} is loaded.");
        return null;
    }

    private static bool Uses(WeaponMasteryType type, string key) =>
        Data.Find<MasteryTemplates>(type.ToString())?.All.Any(wish => wish.Key == key) == true;
}
