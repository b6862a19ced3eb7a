namespace Game;

public partial class LabyrinthController
{
    // What the game flow calls on the way into the labyrinth and out of it.

    [NotAuthored] public bool labyrinthActive;

    [NotBuilt]
    public Task LoadLabyrinthPrefabs()
    {
        NotBuilt.Report();
        return Task.CompletedTask;
    }

    [NotBuilt]
    public void UnloadLabyrinthPrefabs() => NotBuilt.Report();

    [NotBuilt]
    public List<EnemyType> GetAllEnemiesForLevel(LabyrinthEnvironment environment)
    {
        NotBuilt.Report();
        return [];
    }

    /// <summary>Locks the hero while the level is made, or frees him.</summary>
    [NotBuilt]
    public void SetPlayerState(bool isLocked) => NotBuilt.Report();

    /// <summary>Makes the level; false when that failed.</summary>
    [NotBuilt]
    public Task<bool> StartLabyrinth()
    {
        NotBuilt.Report();
        return Task.FromResult(false);
    }

    [NotBuilt]
    public void EndLabyrinth() => NotBuilt.Report();
}
