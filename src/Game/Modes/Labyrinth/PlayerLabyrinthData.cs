namespace Game;

/// <summary>Data about the labyrinth, as stored in the save.</summary>
public class PlayerLabyrinthData
{
    public int? lastPlayedLevel;

    /// <summary>Number of victories. The key is the level, starting from 1.</summary>
    public OrderedDictionary<int, int> completedLevels = [];

    /// <summary>Boosts that have been paid for but not used up. If the game is closed before the hero reaches the boss, the next run gets them.</summary>
    public List<LimitedUseageContent> boosts = [];

    /// <summary>Not used by the game: returns the highest level that has been won, or 1 if there is none.</summary>
    public int GetHighestLevel() => completedLevels.Count == 0 ? 1 : completedLevels.Keys.Max();

    /// <summary>Not used by the game: marks all levels below this one as won, for testing.</summary>
    public void SetHighestLevel(int level)
    {
        completedLevels.Clear();
        for (int i = 0; i < level; i++)
            completedLevels.Add(i, 5);
    }
}
