using System.Numerics;

namespace Game;

/// <summary>Authored content by id or member, and copies of templates by name.</summary>
public partial class ContentDatabase : Component
{
    protected override void Created() => RootManager.gameContent = this;

    [NotBuilt]
    public string GetStatName(Stat stat)
    {
        NotBuilt.Report();
        return stat.ToString();
    }

    /// <summary>An amount of a stat as rich text.</summary>
    [NotBuilt]
    public string GetFormattedStatBonusText(Stat stat, float amount, bool includeIcon = true, bool justValue = false)
    {
        NotBuilt.Report();
        return $"{stat} {amount}";
    }

    /// <summary>A template by name; none with a warning when there is none.</summary>
    public SceneObject? GetPrefabNonAsync(string prefabName)
    {
        if (Templates.Exists(prefabName))
            return Templates.Get(prefabName);
        Log.Warning($"Prefab with name {prefabName} not found.");
        return null;
    }

    /// <summary>A copy of a template, at once. It goes below the world unless a parent is given.</summary>
    /// <param name="worldPosStay">With a place or rotation: it counts in the world, not below the parent.</param>
    public SceneObject? InstantiatePrefabNonAsync(
        string prefabName, Vector3? position = null, Quaternion? rotation = null, Transform? parent = null, bool worldPosStay = true)
    {
        if (GetPrefabNonAsync(prefabName) is not { } template)
            return null;
        parent = parent.OrNull() ?? RootManager.worldManager?.world;
        if (position is null && rotation is null)
            return template.Instantiate(parent);
        if (worldPosStay)
            return template.Instantiate(position ?? Vector3.Zero, rotation, parent);
        var made = template.Instantiate(position ?? Vector3.Zero, rotation);
        made.Transform.SetParent(parent, keepWorldPose: false);
        return made;
    }

    [NotBuilt]
    public GradePresentationData GetItemGradePresentationData(ItemRank rank)
    {
        NotBuilt.Report();
        return new();
    }

    /// <summary>Where the hero would wear the item; of two equal slots the free one.</summary>
    [NotBuilt]
    public EquipmentSlot GetAppropriateSlot(int itemId)
    {
        NotBuilt.Report();
        return EquipmentSlot.Weapon;
    }
}
