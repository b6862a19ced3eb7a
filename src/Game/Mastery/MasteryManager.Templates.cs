using System.Numerics;

namespace Game;

public partial class MasteryManager
{
    /// <summary>Loads what a mastery's talents show, behind the loading window, unless it is there or another load runs.</summary>
    [NotBuilt]
    public Task LoadMasteryIfNecessary(WeaponMasteryType type)
    {
        NotBuilt.Report();
        return Task.CompletedTask;
    }

    /// <summary>A copy of a loaded template: a talent's effect, projectile or helper. None when it is not loaded.</summary>
    /// <param name="rotation">None: the template's own.</param>
    public SceneObject? InstantiateTalentPrefab(string key, Vector3 position, Quaternion? rotation = null, Transform? parent = null) =>
        GetTalentPrefab(key)?.Instantiate(position, rotation, parent);

    public SceneObject? GetTalentPrefab(string key)
    {
        if (loadedMasteryPrefabs.TryGetValue(key, out var template))
            return template;
        ST.CustomDebugLogError($"[Mastery Manager] No talent template {key} is loaded.");
        return null;
    }
}
