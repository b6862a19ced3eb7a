namespace Game;

public partial class GameplayManager
{
    /// <summary>The active world, from 1.</summary>
    [NotBuilt]
    public int GetWorldLevel()
    {
        NotBuilt.Report();
        return Math.Max(1, activeWorldLevel);
    }

    /// <summary>Looks at the walls around the hero again, for the paths.</summary>
    [NotBuilt]
    public void ForceUpdateGraph() => NotBuilt.Report();
}
