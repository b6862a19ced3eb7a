namespace Game;

/// <summary>Perks of the skill tree.</summary>
[NotBuilt]
public partial class PathOfAscensionController : Component
{

    /// <summary>The colour has reached the level.</summary>
    [NotBuilt]
    public bool IsPerkActive(SkillTreeNodeType type, int level)
    {
        NotBuilt.Report();
        return false;
    }
}
