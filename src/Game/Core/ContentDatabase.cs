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

    /// <summary>A copy of a template, at once. It goes below the world unless a parent is given.</summary>
    [NotBuilt]
    public SceneObject? InstantiatePrefabNonAsync(
        string prefabName, Vector3? position = null, Quaternion? rotation = null, Transform? parent = null, bool worldPosStay = true)
    {
        NotBuilt.Report();
        return null;
    }

    [NotBuilt]
    public GradePresentationData GetItemGradePresentationData(ItemRank rank)
    {
        NotBuilt.Report();
        return new();
    }
}
