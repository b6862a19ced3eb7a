using System.Numerics;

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

    [NotBuilt]
    public void SetWorldLevel(int level)
    {
        NotBuilt.Report();
        activeWorldLevel = level;
    }

    public string GetWorldSceneName() => GetWorldSceneName(GetWorldLevel());

    public string GetWorldSceneName(int worldLevel) => "World" + worldLevel;

    [NotBuilt]
    public void PlayWorldMusic() => NotBuilt.Report();

    /// <summary>Safe ground near the hero's last place.</summary>
    [NotBuilt]
    public Vector3 GetValidPlayerSpawnPosition()
    {
        NotBuilt.Report();
        return ST.SaveManager.GetPlayerLastCheckpoint();
    }
}
