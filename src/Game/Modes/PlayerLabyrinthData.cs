namespace Game;

/// <summary>What the save keeps of the labyrinth.</summary>
public class PlayerLabyrinthData
{
    public int? lastPlayedLevel;

    /// <summary>How often each level was completed.</summary>
    public OrderedDictionary<int, int> completedLevels = [];

    /// <summary>Paid for a run that has not come to its boss yet. If the game ends there, the next run has them.</summary>
    public List<LimitedUseageContent> boosts = [];

    /// <summary>1 before the first completion.</summary>
    public int GetHighestLevel() => completedLevels.Count == 0 ? 1 : completedLevels.Keys.Max();

    /// <summary>Opens the levels below the given one, for testers.</summary>
    public void SetHighestLevel(int level)
    {
        completedLevels.Clear();
        for (int i = 0; i < level; i++)
            completedLevels.Add(i, 5);
    }
}
